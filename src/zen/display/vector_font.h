#pragma once

#include <zen/geometry3d.h>
#include <zen/rounding.h>

#include <algorithm>
#include <iterator>
#include <optional>
#include <string>
#include <vector>

// What the files of vector fonts hold, for whoever draws their letters. Units are the font's own, with x from the left
// edge of the letter and y from the baseline up.

struct ZenGlyph {
    unsigned long firstPoint, pointCount;
    float centre, width;
    float relativeWidth;             // to the height of the font
    unsigned long firstContour = 0;  // where its triangles begin in the index lists
    unsigned short contourCount = 0; // that have triangles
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

// Letters of strokes. Where x is kPenUp a stroke ends; where y is too, the letter.
class _ZenFontHershey_ : public ZenFontDescription {
public:
    static constexpr short kPenUp = -64;
    struct Point {
        short x, y;
    };

    explicit _ZenFontHershey_(const char* file); // null gives an empty description

    std::vector<Point> points;
};

// Letters of outlines, which may be filled.
class _ZenFontBezier_ : public ZenFontDescription {
public:
    static constexpr int kLine = 1, kNewContour = 2, kMaxControlPoints = 8;
    static constexpr unsigned int kMaxContourPoints = 500; // when its curves have become lines
    struct Point {
        int code; // one of the first two, or how many control points the curve has that starts at the point before
        float x, y;
    };

    explicit _ZenFontBezier_(const char* file);

    std::vector<Point> points;
    std::vector<unsigned short> indices; // for each contour a count and as many of its points, three for a triangle

    static const long _coefficients[8][10]; // row n: the binomial coefficients of n
};

// The lines that stand for a curve of a letter. The triangles of a font name their ends by number, so these two may not
// change without the fonts.
double _ZenBezierSteps_(unsigned int count, const _ZenFontBezier_::Point* control); // about how many lines
Zen3dPoint* _ZenBezierPoints_(unsigned int steps, unsigned int count, const _ZenFontBezier_::Point* control, float z,
                              Zen3dPoint* points); // without the ends of the curve; returns the end of the points

// Hands out the contours of a letter, curves made lines, until `take` answers true. The elements are those of the font,
// already in their place: the larger the letter, the finer the lines. Returns 0, or how many points a contour has that
// has too many.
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
