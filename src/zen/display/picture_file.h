#pragma once

#include <cstddef>
#include <fstream>
#include <string>

class ZenDirector;

// No picture gets more pixels than this, whatever a file says.
constexpr unsigned long kMaxPixels = 1ul << 26;

constexpr bool isPictureSize(long width, long height)
{
    return width > 0 && height > 0 &&
           static_cast<unsigned long>(height) <= kMaxPixels / static_cast<unsigned long>(width);
}

constexpr unsigned long kLongestBitmapSide = 32767; // X has no larger pixmaps

constexpr bool isBitmapSize(long width, long height)
{
    constexpr long longest = kLongestBitmapSide;
    return isPictureSize(width, height) && width <= longest && height <= longest;
}

// Whether a file has enough of a picture. One that ends early is shown as far as it goes, but a few bytes do not get
// the room for millions of pixels.
constexpr bool hasEnough(std::size_t present, std::size_t whole)
{
    return whole <= 1 << 16 || present >= whole / 16;
}

// A file with a picture, looked for along the search path. Devices, pipes and folders are none.
struct ZenPictureFile {
    ZenPictureFile(const ZenDirector& director, const char* wanted);

    bool isFound() const { return !path.empty(); }
    bool read(std::string& text, std::size_t most); // what comes next; false when it cannot be read

    std::string name; // a copy: the name wanted may be the result of an earlier search, which ends with this one
    std::string path;
    std::size_t size = 0;
    std::ifstream in;
};
