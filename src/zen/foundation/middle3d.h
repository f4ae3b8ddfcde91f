/*
 * Computes the centre of a volume as its origin plus half its size.
 */
#pragma once

#include <zen/geometry3d.h>

inline Zen3dPoint ZenMiddleOf(const Zen3dVolume& volume)
{
    return volume.origin + volume.size * 0.5f;
}
