#pragma once

#include <algorithm>
#include <istream>
#include <string>

// All that is left of a file, in one piece.
inline std::string ZenContentsOf(std::istream& in)
{
    std::string text;
    constexpr std::size_t block = 1 << 18;
    while (in) {
        const std::size_t size = text.size();
        text.resize(size + std::max(size, block));
        in.read(text.data() + size, static_cast<std::streamsize>(text.size() - size));
        text.resize(size + static_cast<std::size_t>(in.gcount()));
    }
    return text;
}
