/*
 * Opens a popup menu when its button or a matching key is pressed, and passes the events to the
 * menu for as long as it is open.
 */
#include "display/dispatch.h"
#include "display/key_codes.h"
#include "menus/pop_stage.h"

#include <zen/menu_bar.h>
#include <zen/watch.h>

static const zeninitZenButtonMenuRole registration;

ZenButtonMenuRole::ZenButtonMenuRole(ZenPopupMenu* menu) :
    ZenPressRole(ZenButton1, AfterRelease::Restored), m_menu(menu)
{
}

ZenButtonMenuRole::~ZenButtonMenuRole() = default;

const char* ZenButtonMenuRole::className() const
{
    return "ButtonMenuRole";
}

unsigned long ZenButtonMenuRole::input(ZenActor* actor, const ZenEvent& event, const Place& place)
{
    if (ZenIsOfWheel(event))
        return 0;
    // Noted before the event is handled, because the menu may close during it and the result still
    // depends on the earlier state.
    const bool wasOpen = m_menu && m_menu->isShown();
    const bool isKey = ZenPressesButton(event);
    // A choice in the menu may delete the actor, so release() is called only if it still exists.
    const ZenWatch<ZenActor> exists(actor);
    if (wasOpen && event.type == ZenUnmapped) {
        m_menu->hide();
    } else if (wasOpen) {
        ZenPassToMenu(m_menu.get(), event);
    } else if (isKey || (event.type == ZenButtonDown && answersTo(event))) {
        if (m_menu)
            m_menu->show({event.rootX, event.rootY}, 0);
        if (isKey && m_menu && m_menu->isShown()) // without a pressed button, the menu has to grab the pointer
            m_menu->window()->grab(m_menu->window()->cursor());
        if (inverts)
            arm(actor);
        return 1;
    }
    const bool isEnd = event.type == ZenButtonUp || event.type == ZenKeyUp;
    const bool restored = isEnd && exists && release(actor, place);
    return restored || (wasOpen && event.type != ZenKeyUp);
}
