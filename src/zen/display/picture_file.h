#pragma once

#include <cstddef>
#include <fstream>
#include <string>

class ZenDirector;

// No picture gets more pixels than this, whatever a file says.
constexpr unsigned long kMaxPixels = 1ul << 26;

constexpr bool ZenIsPictureSize(long width, long height)
{
    return width > 0 && height > 0 &&
           static_cast<unsigned long>(height) <= kMaxPixels / static_cast<unsigned long>(width);
}

constexpr unsigned long kLongestBitmapSide = 32767; // X has no larger pixmaps

constexpr bool ZenIsBitmapSize(long width, long height)
{
    constexpr long longest = kLongestBitmapSide;
    return ZenIsPictureSize(width, height) && width <= longest && height <= longest;
}

// Whether a file has enough data for a picture. A file that ends early is shown as far as it goes, but a few bytes must
// not claim the memory for millions of pixels.
constexpr bool ZenHasEnoughData(std::size_t present, std::size_t whole)
{
    return whole <= 1 << 16 || present >= whole / 16;
}

// A picture file, found along the search path. Devices, pipes and folders are refused.
struct ZenPictureFile {
    ZenPictureFile(const ZenDirector& director, const char* wanted);

    bool isFound() const { return !path.empty(); }
    bool read(std::string& text, std::size_t most); // the next bytes; false when they cannot be read

    std::string name; // a copy: `wanted` may be the result of an earlier search, which is valid only until the next one
    std::string path;
    std::size_t size = 0;
    std::ifstream in;
};
