#include "display/dispatch.h"
#include "display/key_codes.h"
#include "menus/pop_stage.h"
#include "stage/outlive.h"

#include <zen/director.h>
#include <zen/popup_menu.h>
#include <zen/table.h>

#include <utility>

static const zeninitZenPopupMenuRole registration;

const char* ZenPopupMenuRole::className() const
{
    return "Popup";
}

void ZenPopupMenuRole::select(ZenStage* stage, ZenPopupMenu* menu, unsigned short index)
{
    const ZenMenuItem* const item = menu->getItem(index);
    ZenPopupMenu* const next = item ? item->menu() : nullptr;
    if (!next)
        return;
    const Zen2dRect box = menu->itemBBox(index, stage->transformer()), window = stage->globalBBox();
    next->computeBBox(); // the items may have changed since the menu was shown
    const int width = static_cast<int>(next->bbox2d(nullptr).w);
    int x = window.x + box.right();
    if (x + width > stage->director()->screenWidth())
        x = window.x + box.x - width;
    if (ZenOutlive(stage, next, [=] { next->show({x, window.y + box.y}, 0); }))
        ZenSetMenu(menu, next);
}

void ZenPopupMenuRole::unSelect(ZenStage*, ZenPopupMenu* menu, unsigned short index)
{
    const ZenMenuItem* const item = menu->getItem(index);
    if (!item || !item->menu())
        return;
    item->menu()->hide();
    ZenSetMenu(menu, nullptr);
}

unsigned long ZenPopupMenuRole::isSelectable(const ZenMenuItem* item) const
{
    return item && item->isSelectable();
}

short ZenPopupMenuRole::selectNext(ZenPopupMenu* menu)
{
    return menu->selectNext();
}

short ZenPopupMenuRole::selectPrevious(ZenPopupMenu* menu)
{
    return menu->selectPrevious();
}

void ZenPopupMenuRole::doIt(ZenStage* stage, ZenPopupMenu* menu)
{
    ZenMenuItem* const item = menu->selectedItem() < 0 ? nullptr : menu->getItem(menu->selectedItem());
    if (!isSelectable(item))
        return;
    if (menu->getCallbackName() || menu->getCallback()) {
        stage->callCallback(menu);
    } else if (const ZenUse<ZenMenuItemCallback> action = item->callback) {
        action->activate(menu, item);
    } else if (item->callbackName) {
        const ZenUse<ZenCallback> named = stage->getCallback(item->callbackName->name);
        if (named)
            named->activate(menu);
    }
}

// Returns whether the menu still exists: an application's own unSelect() may delete it.
bool ZenPopupMenuRole::clear(ZenStage* stage, ZenPopupMenu* menu)
{
    const short before = menu->selectedItem();
    return before < 0 ||
           ZenOutlive(stage, menu, [=, this] { unSelect(stage, menu, static_cast<unsigned short>(before)); });
}

void ZenPopupMenuRole::choose(ZenStage* stage, ZenPopupMenu* menu, short index)
{
    if (!clear(stage, menu))
        return;
    if (index >= 0 && !isSelectable(menu->getItem(index)))
        index = -1;
    if (index < 0 || ZenOutlive(stage, menu, [=, this] { select(stage, menu, static_cast<unsigned short>(index)); }))
        menu->setSelectedItem(index);
}

// An open menu may cover the menu that has opened it. The pointer is then in the open menu.
void ZenPopupMenuRole::drag(ZenStage* stage, ZenPopupMenu* menu, const ZenEvent& event)
{
    const Zen2dPoint point(event.x, event.y);
    const Zen2dMatrix* const transformer = stage->transformer();
    if (ZenHasOpenMenu(menu) && (ZenIsOverOpenMenu(menu, event) || !menu->bbox2d(transformer).contains(point)))
        return ZenSendMenuEvent(menu, event);
    if (menu->selectedItem() < 0 && ZenIsStillAtPress(event, stage->director()))
        return;
    const short index = menu->pointToPosition(point, transformer);
    if (menu->itemBBox(index, transformer).contains(point)) {
        if (index == menu->selectedItem())
            return;
        m_clicked = nullptr;
        choose(stage, menu, index);
    } else if (menu->selectedItem() >= 0 && !ZenHasOpenMenu(menu)) { // the pointer is not on its way to an open menu
        choose(stage, menu, -1);
    }
}

void ZenPopupMenuRole::press(ZenStage* stage, ZenPopupMenu* menu, const ZenEvent& event)
{
    const Zen2dPoint point(event.x, event.y);
    const short index = menu->pointToPosition(point, stage->transformer());
    if (!ZenIsOverOpenMenu(menu, event) && menu->itemBBox(index, stage->transformer()).contains(point)) {
        m_clicked = menu->getItem(index);
        m_wasOpen = index == menu->selectedItem() && ZenHasOpenMenu(menu);
        if (!m_wasOpen) // the keyboard may have selected the item
            choose(stage, menu, index);
    } else if (ZenHasOpenMenu(menu)) {
        if (ZenOutlive(stage, menu, [&] { ZenSendMenuEvent(menu, event); }) && !ZenHasOpenMenu(menu))
            menu->setSelectedItem(-1); // the release may reach the item
    } else {
        menu->hide();
        menu->setSelectedItem(-1);
    }
}

// A click on an item that has a menu opens that menu, and the next click closes it. Only a menu that stands in a window
// closes the other one at once, because it would not hear of a click elsewhere. A release outside all menus chooses
// nothing.
void ZenPopupMenuRole::release(ZenStage* stage, ZenPopupMenu* menu, const ZenEvent& event)
{
    const bool isInOpenMenu = ZenIsOverOpenMenu(menu, event);
    const Zen2dPoint point(event.x, event.y);
    const bool isHere = !isInOpenMenu && menu->bbox2d(stage->transformer()).contains(point);
    const short before = menu->selectedItem();
    if (!isHere && !ZenOutlive(stage, menu, [&] { ZenSendMenuEvent(menu, event); }))
        return;
    if (menu->selectedItem() != before) // an action there has opened this menu again
        return;
    const ZenMenuItem* const clicked = std::exchange(m_clicked, nullptr);
    if (ZenHasOpenMenu(menu) && menu->isShown()) {
        if (!isHere) // the click was in the open menu
            return;
        const short index = menu->pointToPosition(point, stage->transformer());
        if (clicked && clicked == menu->getItem(static_cast<unsigned short>(index))) {
            if (m_wasOpen)
                choose(stage, menu, -1);
            return;
        }
    }
    ZenPopStage::firstOf(menu)->hide(); // an open menu would take the input of a dialog that the action opens
    if (isHere || isInOpenMenu)
        doIt(stage, menu);
    else
        menu->setSelectedItem(-1);
}

unsigned long ZenPopupMenuRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (!actor->isSubtypeOf("ZenPopupMenu") || ZenIsOfWheel(event))
        return 0;
    if (event.type == ZenMultiClick)
        return input2d(actor, asPress(event), stage);
    auto* const menu = static_cast<ZenPopupMenu*>(actor);
    switch (event.type) {
    case ZenButtonDragged:
        drag(stage, menu, event);
        return 1;
    case ZenButtonDown:
        press(stage, menu, event);
        return 1;
    case ZenButtonUp:
        release(stage, menu, event);
        return 1;
    case ZenKeyUp:
        return 1;
    case ZenKeyDown:
        break;
    default:
        return 0;
    }

    if (event.code == ZenReturnKey) {
        menu->hide();
        doIt(stage, menu);
        return 1;
    }
    if (event.code != ZenKeyDownArrow && event.code != ZenKeyUpArrow)
        return 0;
    short next = -1;
    const auto step = [&] { next = event.code == ZenKeyDownArrow ? selectNext(menu) : selectPrevious(menu); };
    if (clear(stage, menu) && ZenOutlive(stage, menu, step) && next >= 0)
        select(stage, menu, static_cast<unsigned short>(next));
    return 1;
}
