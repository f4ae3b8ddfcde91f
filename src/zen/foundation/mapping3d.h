#pragma once

#include <zen/geometry3d.h>

#include <cstddef>

// Writes to `to` what matrix.apply() makes of each point of `from`, to the last bit. The two may be the same array.
void ZenMapPoints(const Zen3dMatrix& matrix, const Zen3dPoint* from, Zen3dPoint* to, std::size_t count);
