/*
 * Loads letters from text files in two formats, strokes or outlines, and answers questions about
 * them. The constructors of ZenVectorialFont settle the format and call read(), which builds one
 * of the two descriptions. Building one takes the head and the glyph table through readHead(),
 * then the points and, for outlines, the triangles, and checks the result. The font name doubles
 * as the mark of success: without it, read() drops the description, and the accessors then answer
 * zero or null.
 */
#include "display/vector_font.h"

#include "foundation/lexis.h"

#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/font.h>
#include <zen/report.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <fstream>
#include <limits>

namespace {

constexpr struct Format {
    const char* firstLine;
    const char *name, *nameInside; // at the beginning of a sentence, and within one
    bool hasShear;
} kHershey{"# Hershey Font Description :", "Hershey", "hershey", false},
    kBezier{"# Bezier Font Description :", "Bezier", "Bezier", true};

// Equal addresses settle the matter before any characters are compared, as when a caller passes
// back the pointer that fontName() gave. A name that was not read matches nothing.
unsigned long isSame(const std::optional<std::string>& own, const char* text)
{
    return own && (own->c_str() == text || *own == text);
}

void skipLine(std::istream& in)
{
    in.ignore(std::numeric_limits<std::streamsize>::max(), '\n');
}

// Reads a file up to the points and returns their number. A font whose name could not be read has no points.
unsigned long readHead(std::ifstream& in, ZenFontDescription& font, const char* file, const Format& format)
{
    if (!file)
        return 0;
    // Stored before the name of the font, so whoever finds fontName set, such as refuse(), may
    // rely on fileName too.
    font.fileName = file;
    in.open(file);
    if (!in)
        return ZenError("%s font : Can't open file : %s.\n", format.name, file);
    if (!ZenReadLine(in).starts_with(format.firstLine))
        return ZenError("%s font : Not a %s file : %s.\n", format.name, format.nameInside, file);
    // From here on the description counts as usable, even if this line is empty. Damage found
    // later must go through refuse() to take that back.
    font.fontName = ZenReadLine(in);

    in.imbue(std::locale::classic()); // the application's locale may have decimal commas
    unsigned long glyphCount = 0, pointCount = 0;
    in >> glyphCount >> pointCount >> font.topLine >> font.capLine >> font.bottomLine >> font.fourthLine;
    // Hershey files have no such column, and their shear stays 0.
    if (format.hasShear)
        in >> font.shear;
    in >> font.height;
    skipLine(in);
    // The table ends with the stream, however large a count the file claims. A glyph is stored
    // before the stream is tested, so a table cut short leaves one bad entry; the stream stays
    // failed, and the constructors refuse the font for that.
    for (ZenGlyph glyph{}; in && font.glyphs.size() < glyphCount; skipLine(in)) {
        in >> glyph.firstPoint >> glyph.pointCount >> glyph.centre >> glyph.width;
        // A width of 12 in a font of height 32 gives 0.375. The height has not been checked yet;
        // the constructors refuse a font where it is not above 0.
        glyph.relativeWidth = glyph.width / font.height;
        font.glyphs.push_back(glyph);
    }
    const auto [narrowest, widest] = std::minmax_element(
        font.glyphs.begin(), font.glyphs.end(), [](const ZenGlyph& a, const ZenGlyph& b) { return a.width < b.width; });
    // A font without glyphs keeps 0 for both widths.
    if (widest != font.glyphs.end()) {
        font.minWidth = narrowest->width;
        font.maxWidth = widest->width;
    }
    return pointCount;
}

// Subtracts where a sum of first point and count could overflow. Of 100 points, a glyph that
// starts at 90 may have 10, so 20 fail. The first comparison has to come first, or the difference
// itself would wrap around.
bool areGlyphsWithin(const ZenFontDescription& font, unsigned long pointCount)
{
    return std::all_of(font.glyphs.begin(), font.glyphs.end(), [=](const ZenGlyph& glyph) {
        return glyph.firstPoint <= pointCount && glyph.pointCount <= pointCount - glyph.firstPoint;
    });
}

// A damaged font loses its name and is not used, so that nobody reads beyond its points.
void refuse(ZenFontDescription& font, const Format& format)
{
    ZenError("%s font : Damaged file : %s.\n", format.name, font.fileName->c_str());
    font.fontName.reset();
}

// Checks that the codes of a letter lead exactly to its end. A curve of n control points borrows
// the first from the element before it and so takes up n - 1 elements. Codes 2, 4 and two more
// elements end at 4, which is right for four elements, while a count of three would cut the curve
// short. The glyph must already lie within the points.
bool isOutline(const _ZenFontBezier_& font, const ZenGlyph& glyph)
{
    unsigned long i = 0;
    while (i < glyph.pointCount) {
        const int code = font.points[glyph.firstPoint + i].code;
        if (code < _ZenFontBezier_::kLine || code > _ZenFontBezier_::kMaxControlPoints)
            return false;
        const bool isCurve = code > _ZenFontBezier_::kNewContour;
        // The first control point would lie before the letter.
        if (isCurve && i == 0)
            return false;
        i += isCurve ? code - 1 : 1;
    }
    return i == glyph.pointCount;
}

// False when a triangle names a point that no contour can have.
bool readTriangles(std::istream& in, _ZenFontBezier_& font)
{
    unsigned long total = 0;
    in >> total;
    // Beyond this test the total is not used, as each glyph brings its own counts. If the number
    // itself cannot be read, this also returns true, but the stream has failed and the constructor
    // refuses the font.
    if (total == 0)
        return true;
    for (ZenGlyph& glyph : font.glyphs) {
        // If the first glyph has one contour with 6 indices, the list holds the 6 and then the
        // indices, and the next glyph begins at 7.
        glyph.firstContour = font.indices.size();
        in >> glyph.contourCount;
        for (unsigned short contour = 0; in && contour < glyph.contourCount; ++contour) {
            unsigned short count = 0;
            in >> count;
            font.indices.push_back(count);
            for (unsigned short index; count && in >> index; --count) {
                // Triangles number the points of a contour after its curves have become lines, and
                // ZenWalkContours() has room for just so many.
                if (index >= _ZenFontBezier_::kMaxContourPoints)
                    return false;
                font.indices.push_back(index);
            }
        }
    }
    return true;
}

} // namespace

// Row n has the weights for a curve of n + 1 control points, so the last row serves
// kMaxControlPoints. A higher limit needs more rows here.
const long _ZenFontBezier_::_coefficients[8][10] = {
    {1},
    {1, 1},
    {1, 2, 1},
    {1, 3, 3, 1},
    {1, 4, 6, 4, 1},
    {1, 5, 10, 10, 5, 1},
    {1, 6, 15, 20, 15, 6, 1},
    {1, 7, 21, 35, 35, 21, 7, 1},
};

unsigned long ZenFontDescription::matchName(const char* name) const
{
    return isSame(fontName, name);
}

unsigned long ZenFontDescription::matchFile(const char* name) const
{
    return isSame(fileName, name);
}

_ZenFontHershey_::_ZenFontHershey_(const char* file)
{
    std::ifstream in;
    const unsigned long pointCount = readHead(in, *this, file, kHershey);
    for (Point point; points.size() < pointCount && in >> point.x >> point.y;)
        points.push_back(point);
    points.push_back({kPenUp, kPenUp}); // in case the last letter has no end
    // A missing name means that readHead() has reported the trouble already. The height must be
    // positive because the line accessors divide by it.
    if (fontName && (in.fail() || !(height > 0) || !areGlyphsWithin(*this, pointCount)))
        refuse(*this, kHershey);
}

_ZenFontBezier_::_ZenFontBezier_(const char* file)
{
    std::ifstream in;
    const unsigned long pointCount = readHead(in, *this, file, kBezier);
    for (Point point; points.size() < pointCount && in >> point.code >> point.x >> point.y;)
        points.push_back(point);
    if (!fontName)
        return;
    // The order matters: isOutline() reads points by number, so the stream must have delivered all
    // of them and the glyphs must lie within them before it runs.
    const bool isSound =
        readTriangles(in, *this) && !in.fail() && height > 0 && areGlyphsWithin(*this, pointCount) &&
        std::all_of(glyphs.begin(), glyphs.end(), [this](const ZenGlyph& glyph) { return isOutline(*this, glyph); });
    if (!isSound)
        refuse(*this, kBezier);
}

// The count grows with the square root of the size. With four control points and a root of the
// summed squares of 100, the result is sqrt(3 * 100 / 3) = 10; a letter four times as large gets
// 20.
double _ZenBezierSteps_(unsigned int count, const _ZenFontBezier_::Point* control)
{
    double squares = 0; // squared lengths of the control polygon's sides, in a scene of 756 x 715 pixels
    for (unsigned int i = 1; i < count; ++i) {
        const double x = 756.0 * (control[i].x - control[i - 1].x), y = 715.0 * (control[i].y - control[i - 1].y);
        squares += x * x + y * y;
    }
    return std::sqrt((count - 1) * std::sqrt(squares) / 3);
}

// Writes steps - 1 points, for which the caller must have room. With 4 steps, t is 0.25, 0.5 and
// 0.75; with 1 step nothing is written. The count may not exceed the rows of _coefficients.
Zen3dPoint* _ZenBezierPoints_(unsigned int steps, unsigned int count, const _ZenFontBezier_::Point* control, float z,
                              Zen3dPoint* points)
{
    const unsigned int degree = count - 1;
    for (unsigned int i = 1; i < steps; ++i) {
        const double t = static_cast<double>(i) / steps;
        double x = 0, y = 0;
        for (unsigned int j = 0; j <= degree; ++j) {
            // The weights of all control points add up to 1. For three of them at t = 0.5 they are
            // 0.25, 0.5 and 0.25.
            const double weight =
                _ZenFontBezier_::_coefficients[degree][j] * std::pow(1 - t, degree - j) * std::pow(t, j);
            x += weight * control[j].x;
            y += weight * control[j].y;
        }
        *points++ = {static_cast<float>(x), static_cast<float>(y), z};
    }
    return points;
}

// Shared by all fonts. A font takes a number only once it has loaded, so failed files use none up.
long ZenVectorialFont::_indexFontGenerator = 0;

ZenVectorialFont::ZenVectorialFont(ZenDirector* director, const char* file) : ZenResource(director, file)
{
    const char* found = director->findInPath(file);
    if (!found) {
        ZenError("ZenVectorialFont::ZenVectorialFont: Can't open file : %s.\n", file);
        return;
    }
    const std::string path = found;
    std::ifstream in(path);
    if (!in) {
        ZenError("ZenVectorialFont::ZenVectorialFont: Can't open file : %s.\n", path.c_str());
        return;
    }
    // Only looks at the first line to learn the format; read() opens the file again from its
    // beginning.
    const std::string line = ZenReadLine(in);
    if (line.starts_with(kHershey.firstLine))
        read(path.c_str(), 1);
    else if (line.starts_with(kBezier.firstLine))
        read(path.c_str(), 0);
    else
        ZenError("ZenVectorialFont::ZenVectorialFont: Not a Hershey or Bezier file.\n");
}

ZenVectorialFont::ZenVectorialFont(ZenDirector* director, const char* file, unsigned long hershey) :
    ZenResource(director, file)
{
    // The caller names the format here. If it is the wrong one, readHead() rejects the first line
    // and the font stays without a description.
    if (const char* path = director->findInPath(file))
        read(path, hershey);
}

ZenVectorialFont::~ZenVectorialFont()
{
    director()->remove(this);
}

void ZenVectorialFont::read(const char* path, unsigned long hershey)
{
    if (hershey) {
        m_hershey = std::make_unique<_ZenFontHershey_>(path);
        m_description = m_hershey.get();
    } else {
        m_bezier = std::make_unique<_ZenFontBezier_>(path);
        m_description = m_bezier.get();
    }
    // m_description points into whichever of the two objects was built, so on failure it must be
    // cleared together with them.
    if (m_description->fontName) {
        m_index = _indexFontGenerator++;
        return;
    }
    m_description = nullptr;
    m_hershey.reset();
    m_bezier.reset();
}

void* ZenVectorialFont::internal(const ZenCanvas* canvas) const
{
    return handle(canvas,
                  [this](ZenCanvas* maker) { maker->makeVectorialFont(const_cast<ZenVectorialFont*>(this), name()); });
}

unsigned long ZenVectorialFont::remove(const ZenCanvas* canvas)
{
    takeRealisation(canvas);
    return 0;
}

const char* ZenVectorialFont::fontName() const
{
    // The optional needs no test of its own, since read() keeps only descriptions that have a font
    // name.
    return m_description ? m_description->fontName->c_str() : nullptr;
}

const char* ZenVectorialFont::fileName() const
{
    return m_description ? m_description->fileName->c_str() : nullptr;
}

unsigned long ZenVectorialFont::match(const char* fontName) const
{
    return m_description && m_description->matchName(fontName);
}

float ZenVectorialFont::height() const
{
    return m_description ? m_description->height : 0;
}

float ZenVectorialFont::maxWidth() const
{
    return m_description ? m_description->maxWidth : 0;
}

float ZenVectorialFont::minWidth() const
{
    return m_description ? m_description->minWidth : 0;
}

float ZenVectorialFont::topLine() const
{
    // This and the next two lines are fractions of the height, unlike the widths, which stay in
    // units of the font. A top line of 24 at height 32 gives 0.75.
    return m_description ? m_description->topLine / m_description->height : 0;
}

float ZenVectorialFont::capLine() const
{
    return m_description ? m_description->capLine / m_description->height : 0;
}

float ZenVectorialFont::bottomLine() const
{
    return m_description ? m_description->bottomLine / m_description->height : 0;
}

float ZenVectorialFont::halfLine() const
{
    // With the top at 0.75 and the bottom at -0.25, the middle is 0.25.
    return bottomLine() + (topLine() - bottomLine()) * 0.5f;
}

float ZenVectorialFont::shear() const
{
    return m_description ? m_description->shear : 0;
}

float ZenVectorialFont::width(char character) const
{
    if (!m_description)
        return static_cast<float>(ZenError("ZenVectorialFont::width : Invalid font. \n"));
    const ZenGlyph* found = glyph(character, "width");
    return found ? found->width : 0;
}

float ZenVectorialFont::center(char character) const
{
    if (!m_description)
        return static_cast<float>(ZenError("ZenVectorialFont::center : Invalid font.\n"));
    const ZenGlyph* found = glyph(character, "center");
    return found ? found->centre : 0;
}

// Needs a description, which width() and center() test for first. Their names go into the
// messages.
const ZenGlyph* ZenVectorialFont::glyph(char character, const char* caller) const
{
    // Glyphs start at character 32, so 'A', which is 65, has index 33. Without the cast,
    // characters above 127 could be negative; with it, 233 becomes 201 and is turned away as too
    // large.
    const int index = static_cast<unsigned char>(character) - 32;
    if (index < 0 || index > 127)
        ZenError("ZenVectorialFont::%s : Not ascii value (%c).\n", caller, character);
    else if (static_cast<std::size_t>(index) >= m_description->glyphs.size())
        ZenError("ZenVectorialFont::%s : Value exceeds max. of font.\n", caller);
    else
        return &m_description->glyphs[index];
    return nullptr;
}
