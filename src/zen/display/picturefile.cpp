#include "display/picturefile.h"

#include <zen/director.h>

#include <algorithm>
#include <filesystem>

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
    std::error_code error;
    const std::uintmax_t size = std::filesystem::file_size(path, error);
    std::size_t room = error ? block : std::max(size + 1, block); // meets the end of most files at once
    text.clear();
    while (in) {
        const std::size_t start = text.size();
        text.resize(start + room);
        in.read(text.data() + start, static_cast<std::streamsize>(room));
        text.resize(start + static_cast<std::size_t>(in.gcount()));
        room = std::max(text.size(), block);
    }
    return !in.bad();
}
