#include "display/picturefile.h"

#include <zen/director.h>

#include <algorithm>

ZenPictureFile::ZenPictureFile(const ZenDirector& director, const char* wanted) : name(wanted ? wanted : "")
{
    if (const char* found = director.findInPath(name.c_str())) {
        path = found;
        in.open(path, std::ios::binary);
    }
}

bool ZenPictureFile::read(std::string& text)
{
    if (!in.is_open())
        return false;
    constexpr std::size_t block = 1 << 16;
    text.clear();
    while (in) {
        const std::size_t size = text.size();
        text.resize(size + std::max(size, block));
        in.read(text.data() + size, static_cast<std::streamsize>(text.size() - size));
        text.resize(size + static_cast<std::size_t>(in.gcount()));
    }
    return !in.bad();
}
