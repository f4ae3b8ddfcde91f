#pragma once

#include "letters.h"

#include <ostream>

struct Glyph {
    unsigned long first, count; // the glyph's points in the list of all points
    double width;
};

// Writes what stands before the points in a font's file. `unit` is the number of font units in one unit of the letters.
void writeHead(std::ostream& out, const char* kind, const char* name, const std::vector<Glyph>& glyphs,
               std::size_t pointCount, double unit, const char* shear);

void writeFineFont(const std::string& file, const std::vector<Letter>& letters);
// False when a letter cannot be filled.
bool writeBroadFont(const std::string& file, const std::vector<Letter>& letters);
