// The font of a broad pen: outlines, and the triangles that fill them.

#include "display/vector_font.h"
#include "fonts.h"
#include "outline.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iostream>
#include <numeric>
#include <sstream>

namespace {

using Element = _ZenFontBezier_::Point;

// Labels are filled at one height only. At that height, curves become the number of lines that the triangles count on.
constexpr double kLabelUnit = 0.1 / kCapLine;

Element element(int code, Point p)
{
    const auto hundredths = [](double x) { return static_cast<float>(std::round(x * 100) / 100); };
    return {code, hundredths(p.real()), hundredths(p.imag())};
}

// The number of lines that a curve becomes depends on how its label is turned, but the triangles need a fixed number.
// So curves are halved until each half always becomes the same number of lines.
void addCurve(std::vector<Element>& elements, const Curve& curve)
{
    if (curve.isLine) {
        elements.push_back(element(_ZenFontBezier_::kLine, curve.p[3]));
        return;
    }
    const auto lines = [&](Point turn) {
        Element control[4];
        for (int i = 0; i < 4; ++i) {
            const Point p = curve.p[i] * turn * kLabelUnit;
            control[i] = {0, static_cast<float>(p.real()), static_cast<float>(p.imag())};
        }
        return std::max(3.0, 0.9 * _ZenBezierSteps_(4, control));
    };
    std::vector<double> counts;
    for (int angle = 0; angle < 180; angle += 5)
        counts.push_back(lines(std::polar(1.0, angle * 3.14159 / 180)));
    const auto [fewest, most] = std::minmax_element(counts.begin(), counts.end());
    if (std::floor(*fewest * 0.99) != std::floor(*most * 1.01) && *most * 1.01 >= 4) {
        addCurve(elements, curve.part(0, 0.5));
        addCurve(elements, curve.part(0.5, 1));
        return;
    }
    elements.push_back(element(4, curve.p[1]));
    elements.push_back(element(_ZenFontBezier_::kLine, curve.p[2]));
    elements.push_back(element(_ZenFontBezier_::kLine, curve.p[3]));
}

// Returns three indices of points for each triangle of a contour, whose last point is the first one again. The result
// is empty when the contour crosses itself.
std::vector<unsigned int> triangles(const Zen3dPoint* points, unsigned int count)
{
    const auto point = [=](unsigned int i) { return Point(points[i].x, points[i].y); };
    const auto turn = [=](unsigned int a, unsigned int b, unsigned int c) {
        return cross(point(b) - point(a), point(c) - point(a));
    };
    std::vector<unsigned int> rest(count - 1), found;
    std::iota(rest.begin(), rest.end(), 0);
    while (rest.size() > 2) {
        // Cut off the corner that makes the fullest triangle: splinters look bad.
        std::array<unsigned int, 3> best{};
        double fullness = -1;
        for (std::size_t i = 0; i < rest.size(); ++i) {
            const unsigned int a = rest[(i + rest.size() - 1) % rest.size()], b = rest[i];
            const unsigned int c = rest[(i + 1) % rest.size()];
            const bool isCorner =
                turn(a, b, c) >= 0 && std::none_of(rest.begin(), rest.end(), [=](unsigned int p) {
                    return p != a && p != b && p != c && turn(a, b, p) >= 0 && turn(b, c, p) >= 0 && turn(c, a, p) >= 0;
                });
            const double full = turn(a, b, c) / (std::norm(point(c) - point(a)) + 1e-12);
            if (isCorner && full > fullness) {
                best = {a, b, c};
                fullness = full;
            }
        }
        if (fullness < 0)
            return {};
        found.insert(found.end(), best.begin(), best.end());
        std::erase(rest, best[1]);
    }
    return found;
}

std::vector<Element> elementsOf(const Letter& letter, Point origin, double scale)
{
    std::vector<Element> elements;
    for (Stroke& outline : outlinesOf(letter)) {
        for (Curve& curve : outline)
            for (Point& p : curve.p)
                p = (p - origin) * scale;
        elements.push_back(element(_ZenFontBezier_::kNewContour, outline.front().p[0]));
        for (const Curve& curve : outline)
            addCurve(elements, curve);
    }
    return elements;
}

} // namespace

bool writeBroadFont(const std::string& file, const std::vector<Letter>& letters)
{
    // The pen goes beyond the stroke by half its width at either end.
    constexpr double scale = kCapLine / (kCapLine + 2 * kHalfPen);
    std::vector<Glyph> glyphs;
    std::vector<Element> elements;
    std::ostringstream lists;
    std::size_t indexCount = 0;
    bool isWhole = true;
    for (const Letter& letter : letters) {
        // Broad letters stand closer together.
        const double left = 1.2 + letter.left * 0.6, right = 1.2 + letter.right * 0.6;
        std::vector<Element> own = elementsOf(letter, {letter.begin - kHalfPen - left, -kHalfPen}, scale);
        const double width = std::round((left + letter.width() + right + 2 * kHalfPen) * scale * 100) / 100;
        glyphs.push_back({elements.size(), own.size(), width});
        elements.insert(elements.end(), own.begin(), own.end());

        lists << std::count_if(own.begin(), own.end(),
                               [](const Element& e) { return e.code == _ZenFontBezier_::kNewContour; });
        for (Element& e : own) {
            e.x *= static_cast<float>(kLabelUnit);
            e.y *= static_cast<float>(kLabelUnit);
        }
        ZenWalkContours(own.data(), own.size(), 0, [&](const Zen3dPoint* points, unsigned int count) {
            const std::vector<unsigned int> indices = triangles(points, count);
            lists << ' ' << indices.size();
            for (const unsigned int index : indices)
                lists << ' ' << index;
            indexCount += 1 + indices.size();
            if (indices.empty()) {
                std::cerr << "An outline of " << char(' ' + glyphs.size() - 1) << " crosses itself.\n";
                isWhole = false;
            }
            return false;
        });
        lists << '\n';
    }
    std::ofstream out(file);
    writeHead(out, "Bezier", "Stencil", glyphs, elements.size(), 1, " 0");
    for (const Element& e : elements)
        out << e.code << ' ' << e.x << ' ' << e.y << '\n';
    out << indexCount << '\n' << lists.str();
    return isWhole;
}
