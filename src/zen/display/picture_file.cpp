#include "display/picture_file.h"

#include <zen/director.h>

#include <algorithm>
#include <filesystem>

ZenPictureFile::ZenPictureFile(const ZenDirector& director, const char* wanted) : name(wanted ? wanted : "")
{
    if (const char* found = director.findInPath(name.c_str())) {
        path = found;
        std::error_code error;
        if (!std::filesystem::is_regular_file(path, error))
            return;
        size = std::filesystem::file_size(path, error);
        in.open(path, std::ios::binary);
    }
}

// Memory is taken only for what the file really has.
bool ZenPictureFile::read(std::string& text, std::size_t most)
{
    constexpr std::size_t block = 1 << 16;
    text.clear();
    while (in.is_open() && in && text.size() < most) {
        const std::size_t start = text.size();
        text.resize(std::min(most, start + std::max(start, block)));
        in.read(text.data() + start, static_cast<std::streamsize>(text.size() - start));
        text.resize(start + static_cast<std::size_t>(in.gcount()));
    }
    return in.is_open() && !in.bad();
}
