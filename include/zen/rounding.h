#pragma once

// From real numbers to pixels. Values outside the range of int stop at its ends, and what is no number gives 0.

int ZenTruncate(double value); // towards zero
int ZenRound(double value);    // to the nearest, halves away from zero

inline int ZenTruncate(double value)
{
    constexpr double least = -2147483648.0, most = 2147483647.0;
    if (value > least && value < most) [[likely]]
        return static_cast<int>(value);
    return value != value ? 0 : value > 0 ? static_cast<int>(most) : static_cast<int>(least);
}

inline int ZenRound(double value)
{
    return ZenTruncate(value < 0 ? value - 0.5 : value + 0.5);
}
