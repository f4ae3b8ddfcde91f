/*
 * Reads back what the server displays, as RGB pixels. The overloads of pixel and picture end in
 * the one that takes a rectangle, which finds the window's place, copies that part of the root
 * window and decodes it by its depth. Parts without a colour stay at -1, so the result keeps the
 * size that was asked for.
 */
#include <support/place.h>
#include <support/screen.h>
#include <support/xserver.h>

#include <X11/Xlib.h>
#include <X11/Xutil.h>

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <ostream>

namespace test {
namespace {

// The server has 24 bits of true colour or a colormap of 256 cells.
std::vector<Rgb> colours(Display* display, Colormap colormap)
{
    XColor cells[256];
    for (unsigned i = 0; i < 256; ++i)
        cells[i].pixel = i;
    XQueryColors(display, colormap, cells, 256);
    std::vector<Rgb> result;
    // The server's channels have 16 bits: 0xffff becomes 255.
    for (const XColor& cell : cells)
        result.push_back({cell.red >> 8, cell.green >> 8, cell.blue >> 8});
    return result;
}

Rgb trueColour(unsigned long pixel)
{
    // Pixel 0x3366cc becomes 51, 102, 204.
    return {int(pixel >> 16 & 255), int(pixel >> 8 & 255), int(pixel & 255)};
}

} // namespace

std::ostream& operator<<(std::ostream& stream, Rgb colour)
{
    char text[40];
    std::snprintf(text, sizeof text, "rgb(%d, %d, %d)", colour.r, colour.g, colour.b);
    return stream << text;
}

bool Picture::write(const std::string& fileName) const
{
    std::ofstream file(fileName, std::ios::binary);
    file << "P6\n" << width << ' ' << height << "\n255\n";
    // A channel of -1 is written as byte 255, so places without a colour come out white.
    for (const Rgb& pixel : pixels)
        file << char(pixel.r) << char(pixel.g) << char(pixel.b);
    // Closing writes what is still buffered, so that the result covers those errors too.
    file.close();
    return file.good();
}

Rgb Screen::pixel(int x, int y) const
{
    return pixel(DefaultRootWindow(XServer::connection()), x, y);
}

Rgb Screen::pixel(unsigned long window, int x, int y) const
{
    return picture(window, x, y, 1, 1).at(0, 0);
}

Picture Screen::picture() const
{
    return picture(DefaultRootWindow(XServer::connection()));
}

Picture Screen::picture(unsigned long window) const
{
    const std::optional<Place> place = placeOf(window);
    return place ? picture(window, 0, 0, place->width, place->height) : Picture();
}

Picture Screen::picture(unsigned long window, int x, int y, int width, int height) const
{
    Picture result{width, height, std::vector<Rgb>(size_t(width) * size_t(height))};
    const std::optional<Place> place = placeOf(window);
    if (!place)
        return result;

    Display* display = XServer::connection();
    const int left = place->x + x, top = place->y + y;
    // XGetImage fails for a rectangle that leaves the screen, so it is clipped first. With left =
    // -20 and a width of 100, columns 0 to 79 are read, and column 0 lands at index 20 of its row.
    const int x1 = std::max(left, 0), x2 = std::min(left + width, DisplayWidth(display, 0));
    const int y1 = std::max(top, 0), y2 = std::min(top + height, DisplayHeight(display, 0));
    if (x1 >= x2 || y1 >= y2)
        return result;

    XImage* image = XGetImage(display, DefaultRootWindow(display), x1, y1, unsigned(x2 - x1), unsigned(y2 - y1),
                              AllPlanes, ZPixmap);
    // At depth 8 a pixel is an index into the window's own colormap.
    const std::vector<Rgb> cells = image->depth == 8 ? colours(display, place->colormap) : std::vector<Rgb>();
    for (int row = y1; row < y2; ++row)
        for (int column = x1; column < x2; ++column) {
            const unsigned long pixel = XGetPixel(image, column - x1, row - y1);
            result.pixels[size_t(row - top) * size_t(width) + size_t(column - left)] =
                cells.empty() ? trueColour(pixel) : cells[pixel];
        }
    XDestroyImage(image);
    return result;
}

} // namespace test
