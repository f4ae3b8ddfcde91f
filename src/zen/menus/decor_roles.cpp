/*
 * Passes the events of a decoration on to moving, reshaping, the menu, a scroll bar or the title
 * bar. ZenDecorRole::input2d() tries them in a fixed order, in which a reshaping or an open menu
 * comes before the parts under the pointer. The title bar's role moves the decoration when the
 * label is dragged, and iconifies it when the button for that is released while still pressed.
 * Handlers may delete the decoration or the title, so watches are asked before these are used
 * again.
 */
#include "display/dispatch.h"
#include "foundation/place.h"

#include <zen/decor_roles.h>
#include <zen/scroll_bar.h>
#include <zen/stage.h>

#include <utility>

static const zeninitZenDecorTitleBarRole titleRegistration;
static const zeninitZenDecorRole registration;

// True for a press on the menu button of a title bar, if there is a menu to open. The subtype is
// tested before the cast.
unsigned long _ZenInMenuOfTitleBar(ZenActor* title, const ZenEvent& event, ZenStage* stage, ZenButtonMenuRole* menu)
{
    if (!menu->menu() || !title->isSubtypeOf("ZenDecorTitleBar") || event.type != ZenButtonDown)
        return 0;
    return static_cast<ZenDecorTitleBar*>(title)->partAt({event.x, event.y}, stage->transformer()) ==
           ZenDecorTitleBar::MenuButton;
}

ZenDecorTitleBarRole::ZenDecorTitleBarRole(ZenDecor* decor) : m_decor(decor) {}

const char* ZenDecorTitleBarRole::className() const
{
    return "DecorTitleBar";
}

void ZenDecorTitleBarRole::validate(ZenActor*, ZenStage*) {}

// Does nothing if the pressed part stays the same, so a drag within a button causes no redraws.
// Otherwise the box of the title is drawn again, not the whole stage.
void ZenDecorTitleBarRole::show(ZenDecorTitleBar* title, ZenDecorTitleBar::Part pressed, ZenStage* stage)
{
    if (title->pressed() == pressed)
        return;
    title->press(pressed);
    const Zen2dRegion area(title->bbox2d(stage->transformer()));
    stage->drawAll(&area, 1);
}

unsigned long ZenDecorTitleBarRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (!actor->isSubtypeOf("ZenDecorTitleBar"))
        return 0;
    if (event.type == ZenMultiClick)
        return input2d(actor, asPress(event), stage);
    auto* const title = static_cast<ZenDecorTitleBar*>(actor);
    const ZenDecorTitleBar::Part part = title->partAt({event.x, event.y}, stage->transformer());
    // A drag or release outside the title still passes while the decoration is being moved or a
    // part is pressed; otherwise the gesture could not end there.
    if (!m_isMoving && part == ZenDecorTitleBar::NoPart && title->pressed() == ZenDecorTitleBar::NoPart)
        return 0;
    auto* const decor = static_cast<ZenDecor*>(m_decor.get());
    switch (event.type) { // each redraw comes last: its hooks may delete the title, and this role with it
    case ZenButtonDown:
        if (part == ZenDecorTitleBar::NoPart)
            return 0;
        // The label starts a move, the other parts are just shown as pressed. From here m_move
        // gets the press, the drags and the release of the same gesture.
        m_isMoving = decor && part == ZenDecorTitleBar::LabelArea;
        if (m_isMoving)
            m_move.input2d(decor, event, stage);
        show(title, part, stage);
        return 1;
    case ZenButtonDragged:
        if (m_isMoving && decor)
            m_move.input2d(decor, event, stage);
        else if (title->pressed() == ZenDecorTitleBar::NoPart)
            return 0;
        else if (part != title->pressed()) // a pointer that comes back does not press the button again
            show(title, ZenDecorTitleBar::NoPart, stage);
        return 1;
    case ZenButtonUp: {
        // Leaving the button during a drag has set pressed() to NoPart, so a release after that
        // does not iconify. The part is cleared before iconify(), and nothing touches the title
        // afterwards.
        if (decor && title->pressed() == ZenDecorTitleBar::IconifyButton) {
            title->press(ZenDecorTitleBar::NoPart);
            decor->iconify(1);
            return 1;
        }
        const ZenWatch<ZenActor> exists(actor);
        if (std::exchange(m_isMoving, false) && decor)
            m_move.input2d(decor, event, stage);
        if (exists)
            show(title, ZenDecorTitleBar::NoPart, stage);
        if (exists)
            validate(title, stage);
        return 1;
    }
    case ZenFocusOut: // the release will not come
    case ZenUnmapped:
        m_isMoving = false;
        show(title, ZenDecorTitleBar::NoPart, stage);
        return 0;
    default:
        return 0;
    }
}

const char* ZenDecorRole::className() const
{
    return "Decor";
}

unsigned long ZenDecorRole::allowPointerMoved() const
{
    return 1;
}

// Finds the scroll bar that has to get an event. A press goes to the bar under the pointer and is
// remembered in m_pressedBar. Drags, releases and events that lose the release go to that bar
// wherever the pointer is, and other events go by position.
ZenScrollBar* ZenDecorRole::barFor(ZenDecor* decor, const ZenEvent& event, ZenStage* stage)
{
    ZenScrollBar* const bars[] = {decor->horizontalScrollBar(), decor->verticalScrollBar()};
    // A press beside both bars leaves m_pressedBar null, so the drags after it reach no bar even
    // when the pointer crosses one.
    const bool followsPress = event.type == ZenButtonDragged || event.type == ZenButtonUp || losesRelease(event);
    if (event.type == ZenButtonDown)
        m_pressedBar = nullptr;
    for (ZenScrollBar* const bar : bars) {
        const bool isUnder = bar && bar->bbox2d(stage->transformer()).contains(Zen2dPoint(event.x, event.y));
        // The null test has to come first: a missing bar would otherwise equal an empty
        // m_pressedBar.
        if (!bar || !(followsPress ? m_pressedBar.get() == bar : isUnder))
            continue;
        if (event.type == ZenButtonDown)
            m_pressedBar = bar;
        return bar;
    }
    return nullptr;
}

unsigned long ZenDecorRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (!actor->isSubtypeOf("ZenDecor") || ZenIsOfWheel(event))
        return 0;
    auto* const decor = static_cast<ZenDecor*>(actor);
    const ZenWatch<ZenActor> exists(decor);
    if (event.type == ZenButtonDown || event.type == ZenMultiClick)
        m_reshape.stop(); // the release went to another window
    // stop() may have put a title back, and hooks of that redraw can delete the decoration. The
    // event then counts as handled.
    if (!exists)
        return 1;
    // Has to come before a multi-click is turned into a press below: on an icon the multi-click
    // opens the decoration, while other events go to m_move.
    if (decor->isIconified()) {
        if (event.type != ZenMultiClick)
            return m_move.input2d(decor, event, stage);
        if (decor->bbox2d(stage->transformer()).contains(Zen2dPoint(event.x, event.y)))
            decor->iconify(0);
        return 0;
    }
    if (event.type == ZenMultiClick)
        return input2d(actor, asPress(event), stage);
    // Motion without a button concerns just the borders and their cursor, so the title and the
    // scroll bars are not asked.
    if (event.type == ZenPointerMoved || event.type == ZenEnterActor || event.type == ZenLeaveActor)
        return m_reshape.input2d(decor, event, stage);

    if (m_reshape.isReshaping() && (event.type == ZenButtonDragged || event.type == ZenButtonUp))
        return m_reshape.input2d(decor, event, stage); // even if the pointer is over the title

    ZenDecorTitleBar* const title = decor->titleBar();
    // An open menu comes before the scroll bars and the title, so it gets drags and releases even
    // when the pointer is over one of those.
    if (title && m_menu.menu() && m_menu.menu()->isShown())
        return m_menu.input2d(title, event, stage);
    if (ZenScrollBar* const bar = barFor(decor, event, stage); bar && bar->getRole()) {
        // An event that the bar refuses ends here and does not go on to the border. After an
        // accepted one the decoration adjusts itself, unless the handler has deleted it.
        if (!bar->getRole()->input2d(bar, event, stage))
            return 0;
        if (exists)
            decor->adjust();
        return 1;
    }
    if (title && title->getRole()) {
        // Asked before the title's own role, which would take a press on the menu button as a
        // press on any other part.
        if (_ZenInMenuOfTitleBar(title, event, stage, &m_menu))
            return m_menu.input2d(title, event, stage);
        // What the title does not take, such as a press on none of its parts, goes on to the
        // borders.
        if (title->getRole()->input2d(title, event, stage) || !exists)
            return 1;
    }
    return m_reshape.input2d(decor, event, stage);
}
