// Bitmaps of depth 1 in the text format that C programs include.

#include <zen/canvas.h>
#include <zen/director.h>

#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <iterator>
#include <string>
#include <vector>

namespace {

constexpr long kLargestSide = 32767; // of the X server's pictures

// "#define picture_width 16": the first one is the width and the second the height, whatever they are called.
bool readSide(std::istream& in, unsigned int& side)
{
    char line[256]; // a longer one belongs to another kind of file
    long number;
    if (!in.getline(line, sizeof line) || std::sscanf(line, "#define %*s %ld", &number) != 1 || number < 1 ||
        number > kLargestSide)
        return false;
    side = static_cast<unsigned int>(number);
    return true;
}

// Up to the line of the first bytes. A pointer's picture also defines its hot spot.
void skipDeclaration(std::istream& in)
{
    std::string line;
    do
        std::getline(in >> std::ws, line);
    while (line.starts_with("#define"));
}

} // namespace

ZenBitmap* ZenDirector::readAsciiBitmap(ZenCanvas* canvas, const char* name)
{
    const char* path = findInPath(name);
    if (!path)
        return nullptr;
    std::ifstream in(path);
    Zen2dRect whole;
    if (!readSide(in, whole.w) || !readSide(in, whole.h))
        return nullptr;
    skipDeclaration(in);

    const std::string text(std::istreambuf_iterator<char>(in), {});
    constexpr const char* separators = " ,\t\r\n";
    const char* word = text.c_str();
    std::vector<unsigned char> bits(std::size_t((whole.w + 7) / 8) * whole.h); // missing ones stay 0
    for (unsigned char& byte : bits) {
        word += std::strspn(word, separators);
        byte = static_cast<unsigned char>(std::strtol(word, nullptr, 16));
        word += std::strcspn(word, separators);
    }

    auto* bitmap = new ZenBitmap(canvas, whole.w, whole.h, 1);
    bitmap->setBits(whole, bits.data(), bits.size(), 8, 1);
    bitmap->setName(name);
    return bitmap;
}
