#pragma once

#include <zen/geometry3d.h>

#include <cstddef>

// Transforms the points of `from` into `to`, with exactly the results of matrix.apply(). The two may be the same array.
void ZenMapPoints(const Zen3dMatrix& matrix, const Zen3dPoint* from, Zen3dPoint* to, std::size_t count);
