// Bitmaps of depth 1 in the text format that C programs include.

#include "display/picture_file.h"

#include <zen/canvas.h>
#include <zen/director.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <string>
#include <vector>

namespace {

// Reads a line like "#define picture_width 16". The first such line has the width and the second the height, whatever
// their names are.
bool readSide(std::istream& in, long& side)
{
    char line[256]; // only other kinds of files have longer lines
    return in.getline(line, sizeof line) && std::sscanf(line, "#define %*s %ld", &side) == 1;
}

// The text behind the line that declares the array. Before that line, a cursor's picture also defines its hot spot.
const char* firstByte(const char* text)
{
    for (bool isDefinition = true; isDefinition;) {
        text += std::strspn(text, " \t\r\n");
        isDefinition = std::strncmp(text, "#define", 7) == 0;
        text += std::strcspn(text, "\n");
    }
    return text;
}

} // namespace

ZenBitmap* ZenDirector::readAsciiBitmap(ZenCanvas* canvas, const char* name)
{
    ZenPictureFile file(*this, name);
    long width, height;
    if (!readSide(file.in, width) || !readSide(file.in, height) || !ZenIsBitmapSize(width, height))
        return nullptr;
    const Zen2dRect whole(0, 0, static_cast<unsigned int>(width), static_cast<unsigned int>(height));
    const std::size_t count = std::size_t((whole.w + 7) / 8) * whole.h;
    if (!ZenHasEnoughData(file.size, count))
        return nullptr;
    std::vector<unsigned char> bits(count); // missing bytes stay 0

    constexpr std::size_t longestHead = 4096, longestByte = 16; // usually about 100 and 5 characters
    std::string text;
    if (!file.read(text, longestHead + longestByte * bits.size()))
        return nullptr;
    constexpr const char* separators = " ,\t\r\n";
    const char* word = firstByte(text.c_str());
    for (unsigned char& byte : bits) {
        word += std::strspn(word, separators);
        byte = static_cast<unsigned char>(std::strtol(word, nullptr, 16));
        word += std::strcspn(word, separators);
    }

    auto* bitmap = new ZenBitmap(canvas, whole.w, whole.h, 1);
    bitmap->setBits(whole, bits.data(), bits.size(), 8, 1);
    bitmap->setName(file.name.c_str());
    return bitmap;
}
