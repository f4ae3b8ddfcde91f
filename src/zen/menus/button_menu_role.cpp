#include "menus/pop_stage.h"

#include <zen/menu_bar.h>
#include <zen/watch.h>

static const zeninitZenButtonMenuRole registration;

ZenButtonMenuRole::ZenButtonMenuRole(ZenPopupMenu* menu) : m_menu(menu) {}

ZenButtonMenuRole::~ZenButtonMenuRole() = default;

const char* ZenButtonMenuRole::className() const
{
    return "ButtonMenuRole";
}

void ZenButtonMenuRole::validate(ZenActor* actor, ZenStage* stage)
{
    stage->callCallback(actor);
}

bool ZenButtonMenuRole::restore(ZenActor* actor, ZenStage* stage)
{
    if (!inverts || !m_inverted)
        return false;
    m_inverted = false;
    actor->invert();
    validate(actor, stage);
    return true;
}

unsigned long ZenButtonMenuRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (m_menu && m_menu->isShown()) {
        const ZenWatch<ZenActor> exists(actor);
        ZenPassToMenu(m_menu.get(), event);
        const bool isEnd = event.type == ZenButtonUp || event.type == ZenKeyUp;
        const bool restored = isEnd && exists && restore(actor, stage);
        return restored || event.type != ZenKeyUp;
    }
    const bool isKey = event.type == ZenKeyDown && (event.code == ' ' || event.code == '\r');
    if (!isKey && !(event.type == ZenButtonDown && answersTo(event)))
        return 0;
    if (inverts && !m_inverted) {
        m_inverted = true;
        actor->invert();
    }
    if (m_menu)
        m_menu->show({event.rootX, event.rootY}, 0);
    return 1;
}
