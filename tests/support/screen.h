#pragma once

#include <iosfwd>
#include <string>
#include <vector>

namespace test {

struct Rgb {
    int r = -1, g = -1, b = -1; // 0 to 255, or -1 where there is no colour
    bool operator==(const Rgb&) const = default;
};
std::ostream& operator<<(std::ostream& stream, Rgb colour);

struct Picture {
    int width = 0, height = 0;
    std::vector<Rgb> pixels; // row by row from the top

    Rgb at(int x, int y) const { return pixels.at(size_t(y) * size_t(width) + size_t(x)); }
    bool write(const std::string& fileName) const; // a PPM file, for people to look at
};

// Shows what a user sees on the screen. Where a window is covered, that is the other window. There is no colour outside
// the screen, and none in a window that the server does not have yet.
class Screen {
public:
    Rgb pixel(int x, int y) const;
    Rgb pixel(unsigned long window, int x, int y) const;
    Picture picture() const;
    Picture picture(unsigned long window) const;
    Picture picture(unsigned long window, int x, int y, int width, int height) const;
};

} // namespace test
