#pragma once

#include <zen/list.h>
#include <zen/watch.h>

#include <vector>

// Calls the hooks of a stage or a theater in the order in which they were installed. A hook may remove others, and
// delete the owner of the list.
template<class Hook, class Owner, class Tell>
void ZenTellHooks(const ZenList& hooks, Owner* owner, Tell tell)
{
    if (!hooks.first)
        return;
    if (!hooks.first->next)
        return tell(*static_cast<Hook*>(hooks.first->value));

    std::vector<Hook*> installed;
    for (const ZenLink* link = hooks.first; link; link = link->next)
        installed.push_back(static_cast<Hook*>(link->value));
    const ZenWatch<Owner> exists(owner);
    for (Hook* hook : installed) {
        if (!exists)
            return;
        if (hooks.find(hook))
            tell(*hook);
    }
}

// Takes each object off the list before the action, which may delete this object and others.
template<class T, class Action>
void ZenTakeEach(ZenList& list, Action action)
{
    while (list.first) {
        T* const object = static_cast<T*>(list.first->value);
        list.remove(object);
        action(object);
    }
}
