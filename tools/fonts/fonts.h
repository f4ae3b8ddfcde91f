#pragma once

#include "letters.h"

#include <ostream>

struct Glyph {
    unsigned long first, count; // of its points
    double width;
};

// The lines before the points. The unit is that of the letters in the font's own.
void writeHead(std::ostream& out, const char* kind, const char* name, const std::vector<Glyph>& glyphs,
               std::size_t pointCount, double unit, const char* shear);

void writeFineFont(const std::string& file, const std::vector<Letter>& letters);
bool writeBroadFont(const std::string& file, const std::vector<Letter>& letters); // false when one cannot be filled
