// An actor's name, role, engine and callbacks. Few actors have all of them, so each is stored only if it is set.

#include "foundation/copy_text.h"

#include <zen/actor.h>
#include <zen/director.h>
#include <zen/loop.h>
#include <zen/role.h>
#include <zen/table.h>

namespace {

// Each key is the name under which one property is stored in the actor. The strings have to stay
// distinct, because two equal ones would make two properties overwrite each other.
struct Keys {
    ZenKey* name = ZenGetKey("P_name", 1);
    ZenKey* role = ZenGetKey("P_baheviour", 1);
    ZenKey* engine = ZenGetKey("P_engine", 1);
    ZenKey* callback = ZenGetKey("P_callback", 1);
    ZenKey* secondaryCallback = ZenGetKey("SP_callback", 1);
    ZenKey* callbackName = ZenGetKey("P_cname", 1);
    ZenKey* secondaryCallbackName = ZenGetKey("SP_cname", 1);
};

// The keys are fetched on the first call and not during static initialisation, so other files may
// use these methods from their own static objects.
const Keys& keys()
{
    static const Keys keys;
    return keys;
}

void store(ZenActor* actor, const ZenKey* key, void* value)
{
    if (value)
        actor->setUserProperty(key, value);
    else
        actor->removeUserProperty(key);
}

// The property holds one use of its callback: use() when it is stored, release() when it is
// replaced or cleared. Storing the same callback again returns early and leaves the count as it
// is.
void storeCallback(ZenActor* actor, const ZenKey* key, ZenCallback* callback)
{
    auto* const before = static_cast<ZenCallback*>(actor->getUserProperty(key));
    if (callback == before)
        return;
    if (callback)
        callback->use();
    // The new callback is stored before the old one is released, so the property does not point to
    // a released callback at any time.
    store(actor, key, callback);
    if (before)
        before->release();
}

} // namespace

// The flag says whether there is a value. Most actors have none, and need no search.
void ZenActor::storeFlagged(ZenActorFlag flag, const ZenKey* key, void* value)
{
    // Flag and property have to change together, because getFlagged() trusts the flag and does not
    // search when it is off. A null value clears both.
    setFlag(flag, value != nullptr);
    store(this, key, value);
}

void* ZenActor::getFlagged(ZenActorFlag flag, const ZenKey* key) const
{
    return getProperty(flag) ? getUserProperty(key) : nullptr;
}

// The actor owns a copy of the name. A pointer from getName() is valid only until the next call
// that changes the name.
void ZenActor::setName(const char* name)
{
    char* const before = getName();
    if (!before && !name)
        return;
    storeFlagged(ZenNamedFlag, keys().name, name ? ZenCopyText(name) : nullptr);
    delete[] before; // last, because `name` may point to the old name
}

char* ZenActor::getName() const
{
    return static_cast<char*>(getFlagged(ZenNamedFlag, keys().name));
}

void ZenActor::setRole(ZenRole* role)
{
    // The director is told of each change, so remove() and add() stay paired: setting the same
    // role twice calls add(), remove() and add().
    if (ZenRole* before = getRole())
        director()->remove(before);
    if (role)
        director()->add(role);
    storeFlagged(ZenRoleFlag, keys().role, role);
}

void ZenActor::setRole(const char* name)
{
    // A null name and an empty name both take the role away.
    setRole(name && *name ? ZenGetRole(name) : nullptr);
}

ZenRole* ZenActor::getRole() const
{
    return static_cast<ZenRole*>(getFlagged(ZenRoleFlag, keys().role));
}

const char* ZenActor::defaultRole() const
{
    return nullptr;
}

void ZenActor::setEngine(ZenEngine* engine)
{
    // Only the pointer is stored. The destructor of the actor deletes the engine that is set at
    // that time, but replacing an engine here does not delete the one before.
    storeFlagged(ZenEngineFlag, keys().engine, engine);
}

ZenEngine* ZenActor::getEngine() const
{
    return static_cast<ZenEngine*>(getFlagged(ZenEngineFlag, keys().engine));
}

void ZenActor::setCallback(ZenCallback* callback)
{
    storeCallback(this, keys().callback, callback);
}

ZenCallback* ZenActor::getCallback() const
{
    // Callbacks have no flag, so each call searches the properties.
    return static_cast<ZenCallback*>(getUserProperty(keys().callback));
}

void ZenActor::setSecondaryCallback(ZenCallback* callback)
{
    storeCallback(this, keys().secondaryCallback, callback);
}

ZenCallback* ZenActor::getSecondaryCallback() const
{
    return static_cast<ZenCallback*>(getUserProperty(keys().secondaryCallback));
}

void ZenActor::setCallbackName(ZenKey* name)
{
    storeFlagged(ZenCallbackNameFlag, keys().callbackName, name);
}

ZenKey* ZenActor::getCallbackName() const
{
    return static_cast<ZenKey*>(getFlagged(ZenCallbackNameFlag, keys().callbackName));
}

void ZenActor::setSecondaryCallbackName(ZenKey* name)
{
    storeFlagged(ZenSecondaryCallbackNameFlag, keys().secondaryCallbackName, name);
}

ZenKey* ZenActor::getSecondaryCallbackName() const
{
    return static_cast<ZenKey*>(getFlagged(ZenSecondaryCallbackNameFlag, keys().secondaryCallbackName));
}
