/*
 * Stores callbacks under names and holds a use of each one until its entry is removed. An actor's
 * callback is looked up by name first, and the actor's own callback is taken if that gives none.
 */
#include <zen/actor.h>
#include <zen/hooks.h>
#include <zen/loop.h>
#include <zen/table.h>

ZenNamedCallbacks::~ZenNamedCallbacks()
{
    clear();
}

void ZenNamedCallbacks::clear()
{
    while (m_callbacks.first) {
        ZenCallback* const callback = static_cast<ZenCallback*>(m_callbacks.first->value);
        // The entry goes before the release, so the table does not keep a callback that may be
        // gone.
        m_callbacks.remove(m_callbacks.first->key);
        if (callback)
            callback->release();
    }
}

void ZenNamedCallbacks::registerCallback(const char* name, ZenCallback* callback)
{
    const ZenKey* const key = ZenGetKey(name, 1);
    if (callback) {
        callback->use();
        m_callbacks.insert(key, callback);
        return;
    }
    ZenCallback* const before = static_cast<ZenCallback*>(m_callbacks.get(key));
    if (before)
        m_callbacks.remove(key);
    m_callbacks.insert(key, nullptr); // also hides older callbacks of this name
    if (before)
        before->release();
}

ZenCallback* ZenNamedCallbacks::getCallback(const char* name) const
{
    const ZenKey* const key = ZenGetKey(name, 0);
    return key ? static_cast<ZenCallback*>(m_callbacks.get(key)) : nullptr;
}

unsigned long ZenNamedCallbacks::removeCallback(const char* name)
{
    // A null key means that the name is unknown, so there is nothing to look up or remove.
    const ZenKey* const key = ZenGetKey(name, 0);
    ZenCallback* const callback = key ? static_cast<ZenCallback*>(m_callbacks.get(key)) : nullptr;
    // The result comes from the table, not from the callback, so removing a null entry can succeed
    // too.
    const unsigned long removed = key && m_callbacks.remove(key);
    if (callback)
        callback->release();
    return removed;
}

unsigned long ZenNamedCallbacks::callCallback(ZenActor* actor) const
{
    const ZenKey* const name = actor->getCallbackName();
    // Holds a use during the call, so the callback survives its own removal. A null entry leads to
    // the actor's own callback.
    ZenUse<ZenCallback> callback = name ? static_cast<ZenCallback*>(m_callbacks.get(name)) : nullptr;
    if (!callback)
        callback = actor->getCallback();
    return callback ? callback->activate(actor) : 0; // the callback may remove itself from the stage
}
