// Bitmaps of depth 1 in the text format that C programs include.

#include <zen/canvas.h>
#include <zen/director.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <string>
#include <vector>

namespace {

constexpr int kLargestSide = 32767; // of the X server's pictures

// "#define picture_width 16": the first one is the width and the second the height, whatever they are called.
bool readSide(std::istream& in, int& side)
{
    std::string line;
    return std::getline(in, line) && std::sscanf(line.c_str(), "#define %*s %d", &side) == 1 && side >= 1 &&
           side <= kLargestSide;
}

} // namespace

ZenBitmap* ZenDirector::readAsciiBitmap(ZenCanvas* canvas, const char* name)
{
    const char* path = findInPath(name);
    if (!path)
        return nullptr;
    std::ifstream in(path);
    int width, height;
    if (!readSide(in, width) || !readSide(in, height))
        return nullptr;

    std::string declaration;
    in >> std::ws;
    std::getline(in, declaration);
    std::vector<unsigned char> bits(static_cast<std::size_t>((width + 7) / 8) * static_cast<std::size_t>(height));
    std::string word;
    for (unsigned char& byte : bits) { // missing ones stay 0
        if (!(in >> word))
            break;
        byte = static_cast<unsigned char>(std::strtol(word.c_str(), nullptr, 16));
    }

    const Zen2dRect whole(0, 0, static_cast<unsigned int>(width), static_cast<unsigned int>(height));
    auto* bitmap = new ZenBitmap(canvas, whole.w, whole.h, 1);
    bitmap->setBits(whole, bits.data(), bits.size(), 8, 1);
    bitmap->setName(name);
    return bitmap;
}
