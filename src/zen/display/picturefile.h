#pragma once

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

// A file with a picture, looked for along the search path.
struct ZenPictureFile {
    ZenPictureFile(const ZenDirector& director, const char* wanted);

    bool isFound() const { return !path.empty(); }
    bool read(std::string& text); // all that is left; false when it cannot be read, as a folder or on a failing disk

    std::string name; // a copy: the name wanted may be the result of an earlier search, which ends with this one
    std::string path;
    std::ifstream in;
};
