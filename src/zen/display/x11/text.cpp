/*
 * Draws text at a point that a matrix may have moved, shifts it for right or centred alignment,
 * and marks a mnemonic; the letters themselves are not turned or scaled.
 */
#include "display/x11/latin1.h"
#include "foundation/place.h"

#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/font.h>
#include <zen/makeup.h>

#include <cstring>

void ZenCanvas::string(const ZenMakeUp* makeUp, const Zen2dPoint& point, const char* text, int length,
                       ZenPosition position, int mnemonic, const Zen2dMatrix* matrix) const
{
    const GC context = testClip(makeUp);
    const ZenRasterFont* font = makeUp->font();
    if (!context || !font)
        return;
    if (length < 1)
        length = static_cast<int>(std::strlen(text));

    Zen2dPoint start = ZenTransformed(point, matrix);
    if (position == ZenRight || position == ZenCentre) {
        // A text 101 pixels wide starts 101 to the left of the point when right-aligned, and 50
        // when centred.
        const int width = static_cast<int>(font->bbox(text, length, 1).w);
        start.x -= position == ZenRight ? width : width / 2;
    }
    ZenDrawLatin1(m_director->display(), m_drawable, context, static_cast<XFontSet>(font->internal(this)), start.x,
                  start.y, text, length);

    if (mnemonic < 1 || mnemonic > length)
        return;
    const int left = mnemonic == 1 ? 0 : static_cast<int>(font->bbox(text, mnemonic - 1, 0).w);
    int mark = static_cast<int>(font->bbox(text, mnemonic, 0).w) - left;
    if (mark == 0)
        return;
    // The mnemonic is marked by up to three lines below the character, as far as the font reaches down. Each line is
    // half as long as the line above.
    const int descent = font->extents().bottom();
    // With a mark 9 pixels wide and a descent of 3, the rows get 9, 4 and 2; with a descent of 0,
    // the first row is still drawn.
    for (int row = 1; row == 1 || (row <= 3 && row <= descent); ++row) {
        const Zen2dPoint from(start.x + left, start.y + row);
        // The point has been through the matrix already, so line() gets none.
        line(makeUp, from, Zen2dPoint(from.x + mark, from.y), nullptr);
        mark = std::max(mark / 2, 1);
    }
}
