#pragma once

// No picture file gets more pixels than this, whatever its header says.
constexpr unsigned long kMaxPixels = 1ul << 26;

constexpr bool isPictureSize(long width, long height)
{
    return width > 0 && height > 0 &&
           static_cast<unsigned long>(height) <= kMaxPixels / static_cast<unsigned long>(width);
}
