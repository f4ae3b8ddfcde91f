// Drawing on paper: the same shapes as in a window.

#include "display/pixels.h"
#include "display/whole.h"
#include "foundation/place.h"
#include "images/grey.h"

#include <zen/color.h>
#include <zen/director.h>
#include <zen/font.h>
#include <zen/makeup.h>
#include <zen/pattern.h>
#include <zen/postscript.h>

#include <cstring>
#include <ostream>

namespace {

// The number of points after which polyLine() begins a new path.
constexpr unsigned int kLongestPath = 1000; // the limit of old interpreters

std::ostream& operator<<(std::ostream& out, const Zen2dPoint& point)
{
    return out << point.x << ' ' << point.y;
}

void appendHex(std::string& text, unsigned char byte)
{
    constexpr char digits[] = "0123456789ABCDEF";
    text += digits[byte >> 4];
    text += digits[byte & 15];
}

// Writes a picture as rows of bits. The leftmost pixel is the highest bit.
template<class IsSet>
std::string hexBits(unsigned int width, unsigned int height, IsSet isSet)
{
    // Each row starts with a new byte, and unused bits at its end stay 0. A row of 10 pixels with
    // only the first set becomes 8000.
    std::string text = "<\n";
    for (unsigned int y = 0; y < height; ++y) {
        for (unsigned int x = 0; x < width; x += 8) {
            unsigned char byte = 0;
            for (unsigned int bit = 0; bit < 8 && x + bit < width; ++bit)
                if (isSet(x + bit, y))
                    byte = static_cast<unsigned char>(byte | 0x80 >> bit);
            appendHex(text, byte);
        }
        text += '\n';
    }
    return text + ">\n";
}

// Two digits for each pixel, without brackets, because the program reads them straight from the
// document. The line break at the start separates them from the operator that does so.
std::string hexGreys(const ZenPixels& pixels, unsigned int width, unsigned int height)
{
    std::string text = "\n";
    for (unsigned int y = 0; y < height; ++y) {
        for (unsigned int x = 0; x < width; ++x) {
            unsigned char red, green, blue;
            pixels.rgb(x, y, red, green, blue);
            appendHex(text, ToGrey(red, green, blue));
        }
        text += '\n';
    }
    return text;
}

void writeColor(std::ostream& out, const ZenColor* color)
{
    out << color->red() << ' ' << color->green() << ' ' << color->blue() << " setrgbcolor ";
}

// PostScript wants the two factors of x first and then those of y, hence m21 before m12. There is
// no flip as in setTransformer(), since this matrix is added to a page that is already flipped.
void writeMatrix(std::ostream& out, const Zen2dMatrix& matrix)
{
    float m11, m12, m21, m22, x0, y0;
    matrix.getValues(m11, m12, m21, m22, x0, y0);
    out << '[' << m11 << ' ' << m21 << ' ' << m12 << ' ' << m22 << ' ' << x0 << ' ' << y0 << "]concat ";
}

} // namespace

// PostScript clips can only get smaller, so each clip has a graphics state of its own, which ends before the next clip.
void ZenPSCanvas::closeClip() const
{
    // The flag falls even without a document, so that a clip is never closed twice.
    if (m_hasClip && m_out)
        *m_out << " rc\n";
    m_hasClip = false;
}

// The old clip ends in any case. A null region, one without rectangles or one with an empty box
// means no clip at all. The region is remembered even when there is no document to write it to.
void ZenPSCanvas::setClip(const Zen2dRegion* region)
{
    closeClip();
    m_clip.count = 0;
    if (!region || !region->count || !region->box.w || !region->box.h)
        return;
    m_clip = *region;
    if (!m_out)
        return;
    *m_out << " sc n ";
    // All rectangles go into one path, so the clip is their union. Width and height come before
    // the corner, as everywhere with `rect` here.
    for (unsigned short i = 0; i < region->count; ++i) {
        const Zen2dRect& rect = region->rectangle(i);
        *m_out << rect.w << ' ' << rect.h << ' ' << static_cast<const Zen2dPoint&>(rect) << " rect\n";
    }
    *m_out << " clip\n";
    m_hasClip = true;
}

// Finishes the path that the caller has just written, either filled in the style of the makeup or
// as an outline.
void ZenPSCanvas::endPath(const ZenMakeUp* makeUp, unsigned long filled) const
{
    if (filled)
        fill(makeUp);
    else
        *m_out << "s\n";
}

void ZenPSCanvas::polyLine(const ZenMakeUp* makeUp, const unsigned int count, const Zen2dPoint* points,
                           unsigned long filled, const Zen2dMatrix* matrix) const
{
    // The makeup is pushed even when there are no points.
    if (!begin(makeUp) || count == 0)
        return;
    points = ZenTransformedPoints(count, points, matrix);
    Zen2dPoint last = points[0];
    *m_out << "n " << last << " mt ";
    unsigned int written = 1;
    for (unsigned int i = 1; i < count; ++i) {
        // Repeated points add nothing to the shape and do not count towards the limit.
        if (points[i] == last)
            continue;
        // Ends the path after 1000 points and goes on from the last one, so the line has no gap.
        // This waits for the next different point, so no empty piece is left at the end. A filled
        // shape cannot be cut, because each piece would be filled by itself.
        if (!filled && written % kLongestPath == 0)
            *m_out << "s\n" << last << " mt ";
        last = points[i];
        *m_out << last << " lt ";
        ++written;
    }
    endPath(makeUp, filled);
}

void ZenPSCanvas::points(const ZenMakeUp* makeUp, const unsigned int count, const Zen2dPoint* points,
                         const Zen2dMatrix* matrix) const
{
    if (!begin(makeUp) || count == 0)
        return;
    points = ZenTransformedPoints(count, points, matrix);
    *m_out << "n ";
    // Each point is a square of one unit. They are filled together in the plain colour, without
    // the patterns and tiles of fill().
    for (unsigned int i = 0; i < count; ++i)
        *m_out << "1 1 " << points[i] << " rect\n";
    *m_out << " fill\n";
}

void ZenPSCanvas::arc(const ZenMakeUp* makeUp, const Zen2dRect& ellipse, const float from, const float to,
                      unsigned long filled, const Zen2dMatrix* matrix) const
{
    if (!begin(makeUp))
        return;
    const Zen2dRect rect = ZenTransformed(ellipse, matrix);
    // The arc is part of a circle with radius 1, stretched to the ellipse. Half sizes of at least
    // 1 keep the scale from being 0, which could not be inverted. The old matrix waits on the
    // stack and is set again before the outline is drawn, so the line width is not stretched too.
    const unsigned int halfWidth = std::max(rect.w / 2, 1u), halfHeight = std::max(rect.h / 2, 1u);
    *m_out << "n matrix currentmatrix " << rect.x + static_cast<int>(halfWidth) << ' '
           << rect.y + static_cast<int>(halfHeight) << " t " << halfWidth << ' ' << halfHeight << " scale ";
    // Starting at the centre makes the filled shape a slice. Without this, the fill would join the
    // two ends of the arc directly.
    if (filled && makeUp->arcMode() == ZenArcPieSlice)
        *m_out << "0 0 mt ";
    // As in a window, the arc goes clockwise when `to` is smaller than `from`, and is one turn at most.
    const long start = ZenTruncate(from), extent = std::clamp(ZenTruncate(to) - start, -360l, 360l);
    *m_out << "1 -1 scale  0 0 1 " << start << ' ' << start + extent << (extent < 0 ? " arcn" : " arc")
           << " setmatrix\n";
    endPath(makeUp, filled);
}

void ZenPSCanvas::bezier(const ZenMakeUp* makeUp, unsigned int count, const Zen2dPoint* control, unsigned long filled,
                         const Zen2dMatrix* matrix) const
{
    // One point makes no curve, and then not even the makeup is pushed.
    if (count < 2 || !begin(makeUp))
        return;
    control = ZenTransformedPoints(count, control, matrix);
    *m_out << "n " << control[0] << "  mt ";
    const auto curve = [this](const Zen2dPoint& first, const Zen2dPoint& second, const Zen2dPoint& end) {
        *m_out << first << ' ' << second << ' ' << end << "  curveto ";
    };
    // Point 0 is the start, and each curve takes three more: 7 points give two curves with nothing
    // left. 6 points give one curve and leave two points for the cases below.
    unsigned int i = 1;
    for (; i + 2 < count; i += 3)
        curve(control[i], control[i + 1], control[i + 2]);
    const unsigned int left = count - i;
    // With one point left, both control points are that point. With two left, they are those two.
    if (filled && count > 2 && left) // as in a window, the last curve leads back to the start
        curve(control[i], control[count - 1], control[0]);
    else if (left == 1)
        *m_out << control[i] << "  lt ";
    else if (left == 2)
        curve(control[i], control[i], control[i + 1]);
    endPath(makeUp, filled);
}

// The corner and size are transformed first, so the result is still an upright rectangle.
void ZenPSCanvas::rectangle(const ZenMakeUp* makeUp, const Zen2dRect& rect, unsigned long filled,
                            const Zen2dMatrix* matrix) const
{
    if (!begin(makeUp))
        return;
    const Zen2dRect place = ZenTransformed(rect, matrix);
    *m_out << "n " << place.w << ' ' << place.h << ' ' << static_cast<const Zen2dPoint&>(place) << " rect ";
    endPath(makeUp, filled);
}

// Expects the place and the scale to be set. `beforeShow` is PostScript that runs while the string
// lies on the stack, and it must leave the string there.
void ZenPSCanvas::show(const char* text, int length, const char* beforeShow) const
{
    // A length of 0 or less means that the text ends at its zero byte.
    const std::size_t count = length > 0 ? static_cast<std::size_t>(length) : std::strlen(text);
    std::string escaped;
    for (std::size_t i = 0; i < count; ++i) {
        // strchr() also finds the terminator, so a zero byte inside the text would get a backslash
        // without the first test.
        if (text[i] && std::strchr("$(){}\\", text[i]))
            escaped += '\\';
        escaped += text[i];
    }
    *m_out << '(' << escaped << ')' << beforeShow << "kroshow g\n";
}

void ZenPSCanvas::string(const ZenMakeUp* makeUp, const Zen2dPoint& point, const char* text, int length,
                         ZenPosition position, int, const Zen2dMatrix* matrix) const
{
    if (!begin(makeUp))
        return;
    // The page has y downwards, which would turn the letters upside down. The scale written after
    // the start point sets them upright.
    const Zen2dPoint start = ZenTransformed(point, matrix);
    *m_out << " G " << start << " mt 1 -1 scale";
    // Moves the start back by half the width or all of it. For a text 40 wide that is 20 when
    // centred and 40 when it ends at the point.
    show(text, length,
         position == ZenCentre  ? "dup stringwidth pop -2 div 0 rmt "
         : position == ZenRight ? "dup stringwidth pop -1 mul 0 rmt "
                                : "");
}

// The matrix moves the top left corner of the text to its place.
void ZenPSCanvas::string(const ZenMakeUp* makeUp, const Zen2dMatrix& matrix, const char* text, int length,
                         const Zen2dRegion*) const
{
    if (!begin(makeUp))
        return;
    *m_out << " G ";
    // In the coordinates of the matrix, the top of the text is at 0. PostScript starts at the
    // baseline, so the start moves down by the distance that bbox() gives as a negative y.
    writeMatrix(*m_out, matrix);
    *m_out << "0 " << -makeUp->font()->bbox(text, length, 1).y << " mt 1 -1 scale ";
    show(text, length, "");
}

// Limits a colour picture to its mask. The corner of the rectangle is the origin of the current coordinates.
void ZenPSCanvas::clipToMask(const ZenBitmap& bitmap, const Zen2dRect& rect) const
{
    // Only a mask of one bit can limit a picture, and pictures of one bit are not limited. Without
    // a clip nothing is written at all.
    const ZenBitmap* mask = bitmap.mask();
    if (!mask || mask->depth() != 1 || bitmap.depth() == 1)
        return;
    // Where the mask does not reach, the picture is cut off.
    Zen2dRect part = rect;
    part.intersection(ZenWholeOf(*mask));
    const ZenPixels pixels(*mask, part);
    *m_out << "n ";
    for (unsigned int y = 0; pixels && y < part.h; ++y) {
        for (unsigned int x = 0; x < part.w; ++x) {
            // Joins set pixels that lie side by side into one rectangle, which keeps the path
            // short. The row 0110 gives a single rectangle of width 2 at x 1. The outer loop then
            // steps over the clear pixel that ended the run.
            const unsigned int start = x;
            while (x < part.w && pixels.value(x, y))
                ++x;
            if (x > start)
                *m_out << x - start << " 1 " << start << ' ' << y << " rect\n";
        }
    }
    *m_out << "clip ";
}

// Draws a picture with its top left corner at the origin of the current coordinates.
void ZenPSCanvas::picture(const ZenMakeUp* makeUp, const ZenBitmap& bitmap, const Zen2dRect& rect,
                          unsigned long transparent) const
{
    // Nothing has been written yet when the pixels cannot be read, so the caller can close its
    // part as usual.
    const ZenPixels pixels(bitmap, rect);
    if (!pixels)
        return;
    // The mask is written in pixels, so it has to come before the scale that makes the whole
    // picture one unit wide and high.
    clipToMask(bitmap, rect);
    *m_out << rect.w << ' ' << rect.h << " scale\n";
    // A picture of one bit paints its set pixels in the current colour. Unless it is transparent,
    // the background is painted under it first. Deeper pictures are written as greys, one string
    // of `rect.w` bytes for each row.
    if (bitmap.depth() == 1) {
        if (!transparent) {
            *m_out << "G n 1 1 0 0 rect ";
            writeColor(*m_out, makeUp->background());
            *m_out << "fill g\n";
        }
        *m_out << rect.w << ' ' << rect.h << " true[" << rect.w << " 0 0 " << rect.h << " 0 0]\n"
               << hexBits(rect.w, rect.h, [&](unsigned int x, unsigned int y) { return pixels.value(x, y) != 0; })
               << "imagemask ";
        return;
    }
    *m_out << "/st " << rect.w << " string def\n"
           << rect.w << ' ' << rect.h << " 8[" << rect.w << " 0 0 " << rect.h
           << " 0 0]{currentfile st readhexstring pop}image" << hexGreys(pixels, rect.w, rect.h);
}

void ZenPSCanvas::bitblit(const ZenMakeUp* makeUp, const ZenCanvas* source, const Zen2dRect& rect,
                          const Zen2dPoint& point, unsigned long transparent, const Zen2dMatrix* matrix) const
{
    // Only bitmaps have pixels that can be written here. Other sources are passed over before the
    // makeup is touched.
    if (!source->isABitmap() || !begin(makeUp))
        return;
    const Zen2dPoint corner = ZenTransformed(point, matrix);
    Zen2dRect part = rect;
    // The part outside the source is dropped, and the corner moves along with what is left. With
    // rect.x -5 and a target x of 20, the part starts at 0 and is drawn at 25.
    part.intersection(ZenWholeOf(*source));
    if (!part.w || !part.h)
        return;
    *m_out << "G " << corner.x + part.x - rect.x << ' ' << corner.y + part.y - rect.y << " t ";
    picture(makeUp, static_cast<const ZenBitmap&>(*source), part, transparent);
    *m_out << "g\n";
}

void ZenPSCanvas::bitblit(const ZenMakeUp* makeUp, const Zen2dMatrix& matrix, const ZenCanvas* source,
                          unsigned long transparent, const Zen2dRegion*) const
{
    if (!source->isABitmap() || !begin(makeUp))
        return;
    *m_out << "G ";
    // The matrix alone places the picture, which is drawn whole from its own top left corner.
    writeMatrix(*m_out, matrix);
    picture(makeUp, static_cast<const ZenBitmap&>(*source), ZenWholeOf(*source), transparent);
    *m_out << "g\n";
}

// Picks tiles, a pattern or the plain colour for the current path. A tiled style without a fitting
// tile falls back to the plain colour. The default pattern counts only when the style is not 0. A
// fill rule of 0 means even-odd in all three ways.
void ZenPSCanvas::fill(const ZenMakeUp* makeUp) const
{
    const ZenFillStyle style = makeUp->fillStyle();
    const ZenBitmap* tile = makeUp->colorPattern();
    if (style == ZenFillTiled && tile && tile->depth() == m_depth) // as in a window, tiles must have the canvas's depth
        fillWithTiles(makeUp);
    else if (style != ZenFillTiled && makeUp->pattern() && (style || makeUp->pattern() != m_director->defaultPattern()))
        fillWithPattern(makeUp);
    else
        *m_out << (makeUp->fillRule() ? " fill\n" : " eofill\n");
}

void ZenPSCanvas::fillWithPattern(const ZenMakeUp* makeUp) const
{
    const ZenPattern* pattern = makeUp->pattern();
    const auto width = static_cast<unsigned int>(pattern->width()),
               height = static_cast<unsigned int>(pattern->height());
    // Rows of the pattern are padded to whole bytes. At a width of 10 a row has 2 bytes, so pixel
    // 9 of row 1 is in byte 3, under the mask 0x40.
    const unsigned int rowSize = (width + 7) / 8;
    *m_out << " G ";
    // With this style the gaps of the pattern show the background colour, so that is filled in
    // first. With the others they keep what is already on the page.
    if (makeUp->fillStyle() == ZenFillSolid) {
        writeColor(*m_out, makeUp->background());
        *m_out << (makeUp->fillRule() ? "fill g G " : "eofill g G ");
    }
    *m_out << "{ " << width << ' ' << height << " true[1 0 0 1 0 0]\n"
           << hexBits(
                  width, height,
                  [&](unsigned int x, unsigned int y) { return pattern->bits()[y * rowSize + x / 8] & 0x80 >> x % 8; })
           << "imagemask}\n"
           << width << ' ' << height << (makeUp->fillRule() ? " false" : " true") << " fillpat g\n";
}

void ZenPSCanvas::fillWithTiles(const ZenMakeUp* makeUp) const
{
    const ZenBitmap& tile = *makeUp->colorPattern();
    const Zen2dRect whole = ZenWholeOf(tile);
    const ZenPixels pixels(tile, whole);
    // If the tile cannot be read, nothing is written and the shape stays unfilled. Otherwise its
    // greys are sent ahead of the fill, since they must directly follow the operator that reads
    // them.
    if (!pixels)
        return;
    *m_out << whole.w << ' ' << whole.h << " readpattern" << hexGreys(pixels, whole.w, whole.h) << "G { " << whole.w
           << ' ' << whole.h << " 8[1 0 0 1 0 0]{p}image}\n"
           << whole.w << ' ' << whole.h << (makeUp->fillRule() ? " false" : " true") << " fillpat g\n";
}
