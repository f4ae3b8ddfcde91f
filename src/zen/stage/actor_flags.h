/*
 * Combines actor flags, given as bit numbers, into one constant mask.
 */
#pragma once

#include <zen/actor.h>

template<class... Flags>
constexpr unsigned int ZenBits(Flags... flags)
{
    return ((1u << flags) | ...);
}
