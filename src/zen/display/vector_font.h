#pragma once

#include <zen/geometry3d.h>
#include <zen/rounding.h>

#include <algorithm>
#include <iterator>
#include <optional>
#include <string>
#include <vector>

// The contents of vector font files. Coordinates are in units of the font: x from the left edge of the letter, y up
// from the baseline.

struct ZenGlyph {
    unsigned long firstPoint, pointCount;
    float centre, width;
    float relativeWidth;             // divided by the height of the font
    unsigned long firstContour = 0;  // where the letter's triangles begin in the index lists
    unsigned short contourCount = 0; // only contours that have triangles
};

struct ZenFontDescription {
    std::optional<std::string> fileName, fontName; // without a font name the file could not be used
    std::vector<ZenGlyph> glyphs;                  // from character 32 on
    float topLine = 0, capLine = 0, bottomLine = 0, fourthLine = 0;
    float shear = 0;
    float height = 0;
    float maxWidth = 0, minWidth = 0;

    unsigned long matchName(const char* name) const;
    unsigned long matchFile(const char* name) const;
};

// Letters made of strokes. A stroke ends where x is kPenUp, and the letter where y is kPenUp as well.
class _ZenFontHershey_ : public ZenFontDescription {
public:
    static constexpr short kPenUp = -64;
    struct Point {
        short x, y;
    };

    explicit _ZenFontHershey_(const char* file); // null gives an empty description

    std::vector<Point> points;
};

// Letters made of outlines, which can be filled.
class _ZenFontBezier_ : public ZenFontDescription {
public:
    static constexpr int kLine = 1, kNewContour = 2, kMaxControlPoints = 8;
    static constexpr unsigned int kMaxContourPoints = 500; // after curves have become lines
    struct Point {
        int code; // kLine, kNewContour, or the number of control points of a curve that begins at the point before
        float x, y;
    };

    explicit _ZenFontBezier_(const char* file);

    std::vector<Point> points;
    std::vector<unsigned short> indices; // for each contour a count, then so many point numbers, three for a triangle

    static const long _coefficients[8][10]; // row n: the binomial coefficients of n
};

// These two functions turn a curve of a letter into lines. Triangles in font files refer to the ends of these lines by
// number, so a change here requires that the font files are made anew.
double _ZenBezierSteps_(unsigned int count, const _ZenFontBezier_::Point* control); // the approximate number of lines
Zen3dPoint* _ZenBezierPoints_(unsigned int steps, unsigned int count, const _ZenFontBezier_::Point* control, float z,
                              Zen3dPoint* points); // only those between the ends; returns the end of the array

// Calls `take` with each contour of a letter, its curves turned into lines, until `take` returns true. The elements are
// those of the font, scaled and moved to their place: larger letters get finer lines. Returns 0, or the number of
// points of a contour that has too many.
template<class Take>
unsigned int ZenWalkContours(const _ZenFontBezier_::Point* elements, unsigned long count, float z, Take take)
{
    static Zen3dPoint contour[_ZenFontBezier_::kMaxContourPoints];
    Zen3dPoint* end = contour;
    const auto length = [&] { return static_cast<unsigned int>(end - contour); };
    for (const _ZenFontBezier_::Point *p = elements, *last = elements + count; p < last;) {
        if (p->code > _ZenFontBezier_::kNewContour) {
            const unsigned int controls = p->code;
            const unsigned int steps = std::max(controls, 1u + ZenTruncate(0.9 * _ZenBezierSteps_(controls, p - 1)));
            if (length() + steps > std::size(contour))
                return length() + steps;
            end = _ZenBezierPoints_(steps, controls, p - 1, z, end);
            p += controls - 2;
        } else if (p->code == _ZenFontBezier_::kNewContour) {
            if (length() >= 3 && take(contour, length()))
                return 0;
            end = contour;
        }
        if (length() == std::size(contour))
            return length() + 1;
        *end++ = {p->x, p->y, z};
        ++p;
    }
    if (length() >= 3)
        take(contour, length());
    return 0;
}
