// Makes the vector fonts of data/vfont from the strokes in letters.txt.

#include "fonts.h"

#include <cmath>
#include <iostream>

void writeHead(std::ostream& out, const char* kind, const char* name, const std::vector<Glyph>& glyphs,
               std::size_t pointCount, double unit, const char* shear)
{
    out << "# " << kind << " Font Description :\n" << name << '\n' << glyphs.size() << ' ' << pointCount;
    // Heights are scaled like the points: a unit of 10 gives 250, 210, -70 and 0.
    for (const double height : {kTopLine, kCapLine, kBottomLine, 0.0})
        out << ' ' << height * unit;
    // No space is put before shear, so text passed there must begin with one, or it would run into
    // the number before it.
    out << shear << ' ' << kCapLine * unit << '\n';
    // The third number is half the width, rounded down: 87 for a width of 175.
    for (const Glyph& glyph : glyphs)
        out << glyph.first << ' ' << glyph.count << ' ' << std::floor(glyph.width / 2) << ' ' << glyph.width << '\n';
}

int main(int argc, char** argv)
{
    if (argc != 3) {
        std::cerr << "usage: makefonts letters.txt folder\n";
        return 1;
    }
    const std::string folder = argv[2];
    const std::vector<Letter> letters = readLetters(argv[1]);
    writeFineFont(folder + "/SimpRoma.her", letters);
    return writeBroadFont(folder + "/Stencil.bez", letters) ? 0 : 1;
}
