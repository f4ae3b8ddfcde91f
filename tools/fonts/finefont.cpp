// The font of a fine pen: strokes as they are drawn.

#include "display/vector_font.h"
#include "fonts.h"

#include <cmath>
#include <fstream>
#include <sstream>

namespace {

constexpr double kUnit = 10; // the format has whole numbers only; with the letters' own unit, curves would be angular

// Returns how many lines it takes to stay this close to the curve.
int lineCount(const Curve& curve)
{
    constexpr double distance = 0.04;
    const auto& p = curve.p;
    const double bend = std::max(std::abs(p[0] - 2.0 * p[1] + p[2]), std::abs(p[1] - 2.0 * p[2] + p[3]));
    // Cut into n equal steps of t, a cubic strays from its chords by at most 0.75 * bend / n². A
    // bend of 2 gives the root of 37.5, about 6.1, so 7 lines.
    return curve.isLine ? 1 : static_cast<int>(std::ceil(std::sqrt(0.75 * bend / distance)));
}

class PointList {
public:
    void put(Point p)
    {
        m_text << std::lround(p.real() * kUnit) << ' ' << std::lround(p.imag() * kUnit) << "  ";
        ++m_count;
    }
    void liftPen(int y)
    {
        // A lifted pen takes up an entry like a point, so it must be counted too, or the index of
        // each later glyph would be off.
        m_text << _ZenFontHershey_::kPenUp << ' ' << y << '\n';
        ++m_count;
    }
    unsigned long count() const { return m_count; }
    std::string text() const { return m_text.str(); }

private:
    std::ostringstream m_text;
    unsigned long m_count = 0;
};

// Takes its own copy of the letter, because the dots are added to it as small round strokes.
void putLetter(PointList& points, Letter letter)
{
    for (const Point& dot : letter.dots)
        addEllipse(letter.strokes.emplace_back(), dot, 0.7, 0.7, 90, 450);
    // Puts the leftmost point `left` units from zero: with begin -3 and left 2, origin is -5 and
    // that point lands on 2.
    const double origin = letter.begin - letter.left;
    for (const Stroke& stroke : letter.strokes) {
        if (&stroke != &letter.strokes.front())
            points.liftPen(0);
        points.put(stroke.front().p[0] - origin);
        // Starts at 1, since a curve's start is already there as the end of the one before.
        for (const Curve& curve : stroke)
            for (int i = 1, count = lineCount(curve); i <= count; ++i)
                points.put(curve.at(static_cast<double>(i) / count) - origin);
    }
    points.liftPen(_ZenFontHershey_::kPenUp);
}

} // namespace

void writeFineFont(const std::string& file, const std::vector<Letter>& letters)
{
    PointList points;
    std::vector<Glyph> glyphs;
    for (const Letter& letter : letters) {
        const unsigned long first = points.count();
        putLetter(points, letter);
        const double width = std::round((letter.left + letter.width() + letter.right) * kUnit);
        glyphs.push_back({first, points.count() - first, width});
    }
    std::ofstream out(file);
    // The head states the total number of points, so all letters are converted before anything is
    // written.
    writeHead(out, "Hershey", "Simple Roman", glyphs, points.count(), kUnit, "");
    out << points.text();
}
