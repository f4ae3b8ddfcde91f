/*
 * Reads letters from text, one on a line, into strokes of cubic curves, and supplies the
 * arithmetic for evaluating, cutting and moving such curves. The first word of a line selects the
 * letter's place in the list; each further word is a step that starts at the pen's position and
 * leaves the pen at its own end. The horizontal extent is measured only after the last step, as it
 * depends on all strokes and dots. Lines carry four control points too, so the same functions
 * serve both.
 */
#include "letters.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <numbers>
#include <sstream>

Point Curve::at(double t) const
{
    const double s = 1 - t;
    return s * s * s * p[0] + 3 * s * s * t * p[1] + 3 * s * t * t * p[2] + t * t * t * p[3];
}

Point Curve::slope(double t) const
{
    const double s = 1 - t;
    return s * s * (p[1] - p[0]) + 2 * s * t * (p[2] - p[1]) + t * t * (p[3] - p[2]);
}

Curve Curve::part(double from, double to) const
{
    const double length = to - from;
    // Since slope is a third of the true one, length * slope is just the distance from an end to
    // its control point. Half of a line from 0 to 12 becomes 0, 2, 4, 6.
    return {{at(from), at(from) + length * slope(from), at(to) - length * slope(to), at(to)}, isLine};
}

void Curve::moveStart(Point to)
{
    // The control point moves along to keep the direction at this end; it must go first, while
    // p[0] still holds the old place.
    p[1] += to - p[0];
    p[0] = to;
}

void Curve::moveEnd(Point to)
{
    p[2] += to - p[3];
    p[3] = to;
}

Curve straight(Point from, Point to)
{
    return {{from, from + (to - from) / 3.0, to - (to - from) / 3.0, to}, true};
}

void addEllipse(Stroke& stroke, Point centre, double width, double height, double from, double to)
{
    constexpr double degree = std::numbers::pi / 180;
    // One piece spans at most 90 degrees, so 90 to 450 gives four. The small deduction stops a
    // rounding error from adding a piece.
    const int count = std::max(1, static_cast<int>(std::ceil(std::abs(to - from) / 90 - 1e-9)));
    // For a quarter circle, handle is about 0.552. It is negative when the angle falls, which
    // makes clockwise arcs work as well.
    const double step = (to - from) / count * degree, handle = 4.0 / 3 * std::tan(step / 4);
    const auto point = [=](double x, double y) { return Point(width * x, height * y); };
    for (int i = 0; i < count; ++i) {
        const double a = from * degree + i * step, b = a + step;
        const Point start = centre + point(std::cos(a), std::sin(a)), end = centre + point(std::cos(b), std::sin(b));
        stroke.push_back({{start, start + handle * point(-std::sin(a), std::cos(a)),
                           end - handle * point(-std::sin(b), std::cos(b)), end}});
    }
}

namespace {

std::vector<double> readNumbers(std::string text)
{
    std::replace(text.begin(), text.end(), ',', ' ');
    std::istringstream in(text);
    std::vector<double> numbers;
    for (double number; in >> number;)
        numbers.push_back(number);
    return numbers;
}

void addStep(Letter& letter, Stroke& stroke, Point& pen, const std::string& step)
{
    const char kind = step.front();
    const std::vector<double> v = readNumbers(std::isalpha(kind) || kind == '.' ? step.substr(1) : step);
    const auto lineTo = [&](Point to) {
        // Without a previous position, or when already there, the pen only moves; a line without
        // length would have no direction.
        if (!std::isnan(pen.real()) && std::abs(to - pen) > 0.01)
            stroke.push_back(straight(pen, to));
        pen = to;
    };
    if (kind == '.') {
        letter.dots.emplace_back(v[0], v[1]);
    } else if (kind == 'c') {
        // Starts at the pen, so an earlier step of the stroke must have placed it.
        stroke.push_back({{pen, Point(v[0], v[1]), Point(v[2], v[3]), Point(v[4], v[5])}});
        pen = stroke.back().p[3];
    } else if (kind == 'o') {
        Stroke arc;
        addEllipse(arc, {v[0], v[1]}, v[2], v[3], v[4], v[5]);
        lineTo(arc.front().p[0]);
        stroke.insert(stroke.end(), arc.begin(), arc.end());
        pen = arc.back().p[3];
    } else {
        lineTo({v[0], v[1]});
    }
}

void measure(Letter& letter)
{
    std::vector<double> reached;
    for (const Stroke& stroke : letter.strokes)
        for (const Curve& curve : stroke)
            for (int i = 0; i <= 32; ++i)
                reached.push_back(curve.at(i / 32.0).real());
    for (const Point& dot : letter.dots)
        reached.push_back(dot.real());
    // A letter without strokes and dots keeps begin and end at 0, so its width is just its free
    // space.
    if (reached.empty())
        return;
    letter.begin = *std::min_element(reached.begin(), reached.end());
    letter.end = *std::max_element(reached.begin(), reached.end());
}

Letter readLetter(std::istream& in)
{
    constexpr Point nowhere(NAN, NAN);
    Letter letter;
    in >> letter.left >> letter.right;
    // Stays empty if the letter has only dots, and is then removed below, so users can rely on
    // each stroke having a front.
    letter.strokes.emplace_back();
    Point pen = nowhere;
    for (std::string step; in >> step;) {
        if (step == "/") {
            letter.strokes.emplace_back();
            pen = nowhere;
        } else {
            addStep(letter, letter.strokes.back(), pen, step);
        }
    }
    // Dots are kept in a list of their own.
    std::erase_if(letter.strokes, [](const Stroke& stroke) { return stroke.empty(); });
    measure(letter);
    return letter;
}

} // namespace

std::vector<Letter> readLetters(const std::string& file)
{
    std::vector<Letter> letters(96);
    std::ifstream in(file);
    for (std::string text; std::getline(in, text);) {
        std::istringstream words(text);
        std::string name;
        if (!(words >> name) || name == "//")
            continue;
        // These two codes cannot be written as a visible word. Others stand for themselves: A is
        // 65 and goes to index 33.
        const int code = name == "space" ? ' ' : name == "delete" ? 127 : name[0];
        letters[code - ' '] = readLetter(words);
    }
    return letters;
}
