#pragma once

#include <array>
#include <complex>
#include <string>
#include <vector>

using Point = std::complex<double>;

inline double cross(Point a, Point b)
{
    return a.real() * b.imag() - a.imag() * b.real();
}

// A cubic curve, or a line.
struct Curve {
    Point at(double t) const;
    Point slope(double t) const; // a third of the true slope
    Point direction(double t) const { return slope(t) / std::abs(slope(t)); }
    Curve part(double from, double to) const;
    void moveStart(Point to);
    void moveEnd(Point to);

    std::array<Point, 4> p;
    bool isLine = false;
};

using Stroke = std::vector<Curve>;

Curve straight(Point from, Point to);
void addEllipse(Stroke& stroke, Point centre, double width, double height, double from, double to); // angles in degrees

// What the pen draws for a letter. Capitals stand on the line 0.
constexpr double kCapLine = 21, kTopLine = 25, kBottomLine = -7;

struct Letter {
    double width() const { return end - begin; }

    double left = 0, right = 0; // the free space beside the letter
    std::vector<Stroke> strokes;
    std::vector<Point> dots;
    double begin = 0, end = 0; // the left and the right end of the strokes
};

std::vector<Letter> readLetters(const std::string& file); // for the codes 32 to 127
