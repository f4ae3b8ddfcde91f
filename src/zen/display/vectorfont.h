#pragma once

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
    static constexpr long kLine = 1, kNewContour = 2, kMaxControlPoints = 8;
    static constexpr unsigned int kMaxContourPoints = 500; // when its curves have become lines
    struct Point {
        long code; // one of the first two, or how many control points the curve has that starts at the point before
        float x, y;
    };

    explicit _ZenFontBezier_(const char* file);

    std::vector<Point> points;
    std::vector<unsigned short> indices; // for each contour a count and as many of its points, three for a triangle

    static const long _coefficients[8][10]; // row n: the binomial coefficients of n
};
