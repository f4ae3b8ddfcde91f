#pragma once

#include <cmath>
#include <limits>

// From real numbers to pixels. Values outside the range of int stop at its ends, and NaN gives 0.

// Towards zero.
inline int ZenTruncate(double value)
{
    constexpr double limit = 2147483648.0;
    if (std::fabs(value) < limit) [[likely]]
        return static_cast<int>(value);
    return value != value ? 0 : value > 0 ? std::numeric_limits<int>::max() : std::numeric_limits<int>::min();
}

// To the nearest, halves away from zero. There is no branch on the sign, which a processor could not predict.
inline int ZenRound(double value)
{
    return ZenTruncate(value + std::copysign(0.5, value));
}
