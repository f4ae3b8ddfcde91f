/*
 * Turns presses, drags and keys on a ZenMenuBar into submenus that open and close, and passes
 * other input on to the open menu. input2d() sorts the events; press(), handleKey() and dragging
 * lead to open(), which gives up the focus, takes the input and lets change() swap one submenu for
 * another. While a menu is open, its callback merely records the choice in the bar; finish()
 * closes the menus before doChosen() runs the real callback. Steps that may delete the bar are
 * guarded by ZenOutlive() or a ZenWatch.
 */
#include "display/dispatch.h"
#include "display/key_codes.h"
#include "menus/pop_stage.h"
#include "stage/outlive.h"

#include <zen/director.h>
#include <zen/menu_bar.h>
#include <zen/table.h>
#include <zen/watch.h>

static const zeninitZenMenuBarRole registration;

namespace {

const ZenKey* barKey()
{
    // Looked up on the first call and then kept, so that setting, reading and removing the
    // property use the same key.
    static const ZenKey* const key = ZenGetKey("G_menuBar", 1);
    return key;
}

// Takes the place of an item's own callback, which has to wait until all menus are closed.
class _ZenPopupCallback : public ZenCallback {
public:
    explicit _ZenPopupCallback(ZenMenuBar* bar) : m_bar(bar) {}

    // Records the menu in the bar instead of acting. The first menu that reports an item with a
    // callback wins; later reports find chosenMenu() set and change nothing. doChosen() reads the
    // record once the menus are closed.
    unsigned long activate(ZenActor* actor) override
    {
        auto* const menu = static_cast<ZenPopupMenu*>(actor);
        const ZenMenuItem* const item = menu->selectedItem() < 0 ? nullptr : menu->getItem(menu->selectedItem());
        auto* const bar = static_cast<ZenMenuBar*>(m_bar.get());
        const bool isFirst = bar && !bar->chosenMenu(); // the innermost menu comes first, and its choice counts
        if (isFirst && item && (item->callbackName || item->callback))
            bar->setChosenMenu(menu);
        return 1;
    }

private:
    // Watched, because the menus keep this callback and may outlive the bar; activate() then does
    // nothing.
    ZenWatch<ZenActor> m_bar;
};

// Replaces the callback of the menu and, by recursion, of its submenus at any depth, so that a
// choice in a nested menu reaches the same bar.
void installOn(ZenPopupMenu* menu, ZenCallback* callback)
{
    menu->setCallback(callback);
    for (unsigned short i = 0; i < menu->count(); ++i)
        if (ZenPopupMenu* const next = menu->getItem(i)->menu())
            installOn(next, callback);
}

void call(ZenCallback* callback, ZenPopupMenu* menu)
{
    if (const ZenUse<ZenCallback> used = callback)
        used->activate(menu);
}

// Runs the recorded choice. The menu's own callback name comes first, then the item's callback,
// then the item's callback name; one of them at most is called.
void doChosen(ZenStage* stage, ZenMenuBar* bar)
{
    ZenPopupMenu* const menu = bar->chosenMenu();
    if (!menu)
        return;
    // Cleared before the callback runs, so that a callback that gets back here does not run the
    // same choice twice. The bar is stored with the menu, where the callback can find it by
    // ZenGetMenuBar().
    bar->setChosenMenu(nullptr);
    ZenSetMenuBar(menu, bar);
    ZenMenuItem* const item = menu->selectedItem() < 0 ? nullptr : menu->getItem(menu->selectedItem());
    if (const ZenKey* const name = menu->getCallbackName())
        call(stage->getCallback(name->name), menu);
    else if (const ZenUse<ZenMenuItemCallback> action = item ? item->callback : nullptr)
        action->activate(menu, item);
    else if (item && item->callbackName)
        call(stage->getCallback(item->callbackName->name), menu);
}

} // namespace

void ZenSetMenuBar(ZenPopupMenu* menu, ZenMenuBar* bar)
{
    if (bar)
        menu->setUserProperty(barKey(), bar);
    else if (menu->hasUserProperty(barKey()))
        menu->removeUserProperty(barKey());
}

ZenMenuBar* ZenGetMenuBar(const ZenPopupMenu* menu)
{
    return static_cast<ZenMenuBar*>(menu->getUserProperty(barKey()));
}

const char* ZenMenuBarRole::className() const
{
    return "MenuBar";
}

// Shows the submenu below its label, or above it if it would pass the lower edge of the screen.
// With a window at y 800, a label from 5 to 30, a menu 200 high and a screen of 1000, y is 830 at
// first; 1030 is too low, so the menu goes to 605.
void ZenMenuBarRole::select(ZenStage* stage, ZenMenuBar* bar, unsigned short index)
{
    ZenPopupMenu* const menu = bar->subMenu(index);
    if (!menu)
        return;
    const Zen2dRect window = stage->globalBBox(), label = bar->itemBBox(index, stage->transformer());
    const Zen2dRect size = menu->bbox2d(nullptr);
    const int screen = stage->director()->screenHeight();
    int y = label.bottom() + window.y;
    if (y + static_cast<int>(size.h) > screen)
        y = label.y + window.y - static_cast<int>(size.h);
    if (!ZenOutlive(stage, menu, [=] { menu->show({label.x + window.x, y}, 0); }))
        return;
    ZenSetMenu(bar, menu);
    // Installed at each opening, since the items and submenus may have changed since the last one.
    installOn(menu, new _ZenPopupCallback(bar));
}

void ZenMenuBarRole::unSelect(ZenStage*, ZenMenuBar* bar, unsigned short index)
{
    if (ZenPopupMenu* const menu = bar->subMenu(index)) {
        menu->hide();
        ZenSetMenu(bar, nullptr);
    }
}

// An application's own unSelect() and select() may close the bar, or delete it.
void ZenMenuBarRole::change(ZenStage* stage, ZenMenuBar* bar, short index)
{
    const auto staysOpen = [=](auto step) { return ZenOutlive(stage, bar, step) && bar->hasInput(); };
    const short before = bar->selectedItem();
    if (before >= 0 && !staysOpen([=, this] { unSelect(stage, bar, static_cast<unsigned short>(before)); }))
        return;
    if (index >= 0 && !staysOpen([=, this] { select(stage, bar, static_cast<unsigned short>(index)); }))
        return;
    bar->setSelectedItem(index);
}

// An open bar needs no focus, since it takes all input. Callbacks thus find the focus where the user was typing.
void ZenMenuBarRole::giveFocusBack(ZenStage* stage, ZenMenuBar* bar)
{
    if (stage->getFocus() != bar)
        return;
    // The earlier actor gets the focus only if it still exists, is in this stage, sensitive and
    // visible. Otherwise the stage is left without a focus.
    ZenActor* const before = m_focusBefore.get();
    const bool canHaveIt = before && before->getStage() == stage && before->isSensitive() && stage->isVisible(before);
    stage->setFocus(canHaveIt ? before : nullptr);
}

// The focus goes before the input is taken, because input2d() answers ZenFocusOut by closing the
// bar. The old choice is cleared too, or the callback of the menus would take no new one.
void ZenMenuBarRole::open(ZenStage* stage, ZenMenuBar* bar, short index)
{
    if (!ZenOutlive(stage, bar, [=, this] { giveFocusBack(stage, bar); }))
        return;
    m_closed = -1;
    bar->setChosenMenu(nullptr);
    bar->takeInput();
    change(stage, bar, index);
}

// Hides the open submenu first, if there is one, and then ends the bar's input, unless the bar was
// deleted on the way.
void ZenMenuBarRole::close(ZenStage* stage, ZenMenuBar* bar)
{
    const short before = bar->selectedItem();
    const auto clear = [=, this] { unSelect(stage, bar, static_cast<unsigned short>(before)); };
    if (before < 0 || ZenOutlive(stage, bar, clear))
        bar->closeMenus();
}

void ZenMenuBarRole::finish(ZenStage* stage, ZenMenuBar* bar)
{
    if (!ZenOutlive(stage, bar, [=, this] { close(stage, bar); }))
        return;
    // Shows the closed menus on the screen before a callback that may take long. The bar is not
    // used after doChosen(), as the callback may delete it.
    stage->director()->flush();
    doChosen(stage, bar);
}

void ZenMenuBarRole::press(ZenStage* stage, ZenMenuBar* bar, const ZenEvent& event)
{
    const Zen2dPoint point(event.x, event.y);
    const short index = bar->pointToPosition(point, stage->transformer());
    // Tested before the labels, because an open menu may cover them.
    if (ZenIsOverOpenMenu(bar, event)) {
        ZenSendMenuEvent(bar, event);
    } else if (!bar->bbox2d(stage->transformer()).contains(point)) {
        if (!bar->hasInput()) // on a handle of the selected bar
            return;
        if (ZenOutlive(stage, bar, [=, this] { close(stage, bar); })) // nobody was asked: the program clicks by itself
            stage->handleInput(event);
    } else if (index >= 0 && index == bar->selectedItem()) { // the bar keeps the input until the release
        // Keeps a drag on this label from opening it again at once. If label 2 was closed,
        // dragging over 2 does nothing; dragging to 3 calls open(), which resets m_closed, so
        // going back to 2 opens it again.
        m_closed = index;
        change(stage, bar, -1);
    } else { // also beside the labels: the pointer may be dragged to a label
        const ZenWatch<ZenActor> exists(bar);
        const bool opens = !bar->hasInput();
        open(stage, bar, -1);
        if (!exists || !bar->hasInput())
            return;
        if (opens)
            ZenGoOnTyping(stage);
        // Selected without opening the submenu yet, so that the callback can tell which label was
        // pressed. The submenu opens only if the callback leaves this label selected.
        bar->setSelectedItem(index);
        if (exists)
            stage->callCallback(bar); // the callback may fill the menu
        if (exists && index >= 0 && index == bar->selectedItem())
            select(stage, bar, static_cast<unsigned short>(index));
    }
}

void ZenMenuBarRole::handleKey(ZenStage* stage, ZenMenuBar* bar, const ZenEvent& event)
{
    const int count = bar->count();
    const bool isRight = event.code == ZenKeyRightArrow;
    if (isRight || event.code == ZenKeyLeftArrow) {
        if (count == 0)
            return;
        // Without a selection the start lies just outside the labels. Of three labels, Right gives
        // (-1 + 1) % 3 = 0 and Left (3 + 2) % 3 = 2. Left adds count - 1 instead of subtracting 1,
        // which would make the sum negative at label 0.
        const int from = bar->selectedItem() < 0 ? (isRight ? -1 : count) : bar->selectedItem();
        open(stage, bar, static_cast<short>((from + (isRight ? 1 : count - 1)) % count));
    } else if (event.code == ZenKeyUpArrow || event.code == ZenKeyDownArrow || event.code == ZenReturnKey) {
        ZenSendMenuEvent(bar, event);
    }
}

unsigned long ZenMenuBarRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (!actor->isSubtypeOf("ZenMenuBar") || ZenIsOfWheel(event))
        return 0;
    if (event.type == ZenMultiClick)
        return input2d(actor, asPress(event), stage);
    auto* const bar = static_cast<ZenMenuBar*>(actor);
    const Zen2dPoint point(event.x, event.y);
    const bool isInside = bar->bbox2d(stage->transformer()).contains(point);
    switch (event.type) {
    case ZenButtonDown:
        press(stage, bar, event);
        return 1;
    case ZenButtonDragged:
        if (!isInside || ZenIsOverOpenMenu(bar, event)) {
            ZenSendMenuEvent(bar, event);
            return 1;
        }
        if (!ZenOutlive(stage, bar, [=] { stage->setHighlighted({0, 0}, nullptr); }))
            return 1;
        // Opens a label only when the pointer gets to another one; each drag event on the open
        // label would otherwise close and show its menu again.
        if (const short index = bar->pointToPosition(point, stage->transformer());
            index >= 0 && index != bar->selectedItem() && index != m_closed)
            open(stage, bar, index);
        return 1;
    case ZenPointerMoved: // the open bar gets this wherever the pointer is
        stage->setHighlighted(point, isInside ? bar : nullptr);
        return 1;
    case ZenButtonUp: {
        // A click on a label leaves its menu open, even if the menu is so long that it covers the label.
        const ZenPopupMenu* const menu = ZenGetMenu(bar);
        if (isInside && (!ZenIsOverOpenMenu(bar, event) ||
                         (menu->selectedItem() < 0 && ZenIsStillAtPress(event, stage->director())))) {
            // No menu is open after a press beside the labels, on a label without a submenu or on
            // the label that was open, so the release ends the bar's input.
            if (!menu)
                close(stage, bar);
            return 1;
        }
        const ZenWatch<ZenActor> exists(bar);
        ZenSendMenuEvent(bar, event);
        if (exists && !ZenHasOpenMenu(bar)) // a click may have opened a further menu
            finish(stage, bar);
        return 1;
    }
    case ZenKeyDown:
        handleKey(stage, bar, event);
        return 1;
    // Return works in two halves: its press goes to the open menu in handleKey(), and its release
    // closes the menus and runs the choice.
    case ZenKeyUp:
        if (event.code == ZenReturnKey)
            finish(stage, bar);
        return 1;
    case ZenFocusIn:
        m_focusBefore = stage->getFocus(); // the actor that loses the focus now
        return 1;
    // Closing a submenu unmaps its window, which must not close the bar. The loss of the stage's
    // own window does.
    case ZenUnmapped:
        if (event.window != stage->drawable()) // the window of a menu
            return 1;
        [[fallthrough]];
    case ZenFocusOut:
        close(stage, bar);
        return 1;
    default:
        return 0;
    }
}
