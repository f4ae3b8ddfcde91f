#include "display/dialogs.h"
#include "display/state.h"
#include "foundation/table_items.h"

#include <zen/balloon.h>
#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/cursor.h>
#include <zen/font.h>
#include <zen/image.h>
#include <zen/light.h>
#include <zen/line_style.h>
#include <zen/loop.h>
#include <zen/makeup.h>
#include <zen/messages.h>
#include <zen/pattern.h>
#include <zen/role.h>
#include <zen/texture.h>
#include <zen/theater.h>
#include <zen/timer.h>
#include <zen/view.h>
#include <zen/watch.h>

#include <utility>

namespace {

// Members remove themselves from the list when they die, and may delete others as well.
template<class T>
void deleteAll(const ZenMembers<T>& members)
{
    while (!members.empty())
        delete members.front();
}

template<class Font>
void deleteAll(const ZenNameTable<Font>& table)
{
    for (Font* font : table.objects())
        delete font;
}

// Views delete their children, and their callbacks may delete any other view.
template<class Action>
void forEachView(const ZenHashTable& views, Action action)
{
    std::vector<std::pair<void*, void*>> entries;
    ZenForEachItem(views,
                   [&](const ZenAListItem& item) { entries.emplace_back(const_cast<void*>(item.key), item.value); });
    for (const auto& [window, view] : entries)
        if (views.get(window) == view)
            action(static_cast<ZenView*>(view));
}

// Registered roles are kept, because the next director uses them, too.
void deleteRoles(ZenMembers<ZenRole>& roles)
{
    while (!roles.empty()) {
        ZenRole* const role = roles.front();
        roles.remove(role);
        if (role != ZenGetRole(role->className()))
            delete role;
    }
}

} // namespace

ZenDirector::~ZenDirector()
{
    if (!m_state->closed) {
        m_state->pick = {};
        m_state->path.reset();
        close();
    }
    if (m_watched)
        ZenWatchLink::died(this);
}

void ZenDirector::close()
{
    ZenDirectorState& state = *m_state;
    if (state.closed)
        return;
    state.closed = true;
    ZenCancelDialogs(this);

    // From here on the callbacks of dying windows find no translations and no X resources of the application.
    state.messages.reset();
    for (ZenTimer* timer : std::vector<ZenTimer*>(state.timers.begin(), state.timers.end()))
        if (state.timers.contains(timer))
            timer->suspend();
    delete state.screenBuffer;
    delete state.otherBuffer;
    state.applicationName.clear();

    closeResources();
    systemClose();
    state.grabs.empty();
}

void ZenDirector::releaseWorkProcedures()
{
    while (!m_state->workProcedures.empty())
        remove(m_state->workProcedures.front());
}

void ZenDirector::closeResources()
{
    ZenDirectorState& state = *m_state;
    deleteRoles(state.roles);
    releaseWorkProcedures();
    closeContext();                                 // drivers want this before the last window with a texture closes
    for ([[maybe_unused]] const int round : {1, 2}) // callbacks of the first round may have opened others
        forEachView(state.views, [](ZenView* view) {
            if (!view->isAMenu() && !view->parent())
                delete view;
        });
    delete std::exchange(state.balloon, nullptr);
    ZenReleaseDialogs(this);
    ZenReleaseMenus(this);
    forEachView(state.views, [](ZenView* view) { view->leaveDirector(); }); // views that somebody else deletes
    deleteAll(state.theaters);
    releaseWorkProcedures(); // callbacks may have added new procedures
    while (!state.timers.empty())
        delete *state.timers.begin();

    // Makeups are deleted first, because they use most other resources. Those of actors that outlive the director are
    // kept.
    for (ZenMakeUp* const own : {state.defaultMakeUp, state.wideMakeUp, state.balloonMakeUp})
        own->release();
    for (ZenMakeUp* makeUp : state.makeUps.makeUps())
        makeUp->uses() > 0 ? makeUp->leaveDirector() : delete makeUp;
    deleteAll(state.fonts);
    deleteAll(state.vectorialFonts);
    deleteAll(state.lineStyles);
    deleteAll(state.patterns);
    deleteAll(state.cursors);
    while (!state.bitmaps.empty()) {
        ZenBitmap* const bitmap = state.bitmaps.front();
        bitmap->locks() ? bitmap->leaveDirector() : delete bitmap;
    }
    while (!state.colorIndex.all().empty())
        delete state.colorIndex.all().begin()->second;
    for (ZenTexture* texture : state.textures.textures())
        delete texture;
    deleteAll(state.images);
    deleteAll(state.environments);
}
