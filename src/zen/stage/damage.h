#pragma once

#include <zen/geometry2d.h>

// Adds to the damage of a stage or a scene. With more rectangles than this, testing the actors against each of them
// would cost more than it saves.
inline void ZenAddDamage(Zen2dRegion& damage, const Zen2dRect& rect)
{
    constexpr unsigned short most = 32;
    if (damage.count && damage.rectangle(0).contains(rect))
        return; // common when many actors change: extendBy() comes to the same, but more slowly
    damage.extendBy(rect);
    if (damage.count > most)
        damage = Zen2dRegion(damage.box);
}
