/*
 * Checks the readers of the two vector font formats, first with small files written on the spot,
 * good and damaged, then with fonts from the data folder. A font that could not be read is
 * recognised by its missing fontName. For filled letters the test walks the contours of each glyph
 * and compares the area of the triangles with the area inside the outline, at several angles.
 */
#include "display/vector_font.h"
#include "fixture.h"

#include <zen/font.h>

#include <support/folder.h>

#include <gmock/gmock.h>

#include <cmath>
#include <numbers>

namespace {

std::string dataFile(const std::string& name)
{
    // ZENHOME must be set, as a string cannot be made from a null pointer.
    return std::string(std::getenv("ZENHOME")) + "/data/vfont/" + name;
}

class VectorFontFile : public testing::Test {
protected:
    const char* write(const std::string& text) const
    {
        folder.write("font", text);
        return path.c_str();
    }

    const test::Folder folder;
    // Declared after folder because it is built from it. The pointer that write() returns points
    // into this string and stays valid for the whole test.
    const std::string path = folder.path() + "/font";
};

// The signed area of the triangle between the origin, a and b: (1, 0) and (0, 1) give 0.5, the
// reverse order -0.5. Summed along a closed outline, these add up to the area inside.
double area(const Zen3dPoint& a, const Zen3dPoint& b)
{
    return (double(a.x) * b.y - double(a.y) * b.x) / 2;
}

// Returns the points of a letter, turned and moved like the text of a label at the height at which letters are filled.
std::vector<_ZenFontBezier_::Point> placed(const _ZenFontBezier_& font, const ZenGlyph& glyph, double degrees)
{
    const auto first = font.points.begin() + static_cast<long>(glyph.firstPoint);
    std::vector<_ZenFontBezier_::Point> elements(first, first + static_cast<long>(glyph.pointCount));
    const double scale = 0.1 / font.height, angle = degrees * std::numbers::pi / 180;
    for (_ZenFontBezier_::Point& p : elements) {
        // Both coordinates are kept first, because p.x is overwritten before p.y is computed from
        // it.
        const double x = p.x * scale, y = p.y * scale;
        p.x = static_cast<float>(2 + x * std::cos(angle) - y * std::sin(angle));
        p.y = static_cast<float>(1 + x * std::sin(angle) + y * std::cos(angle));
    }
    return elements;
}

} // namespace

TEST_F(VectorFontFile, StrokesAreRead)
{
    // The last number of a letter's line is its width: 10, 4 and 7 give the largest and the
    // smallest. The second letter's relative width is 4 / 40, and its points begin at number 1, so
    // the next one is 4 -21. A pair of -64 ends each letter.
    const _ZenFontHershey_ font(write("# Hershey Font Description : anything\n"
                                      "Three letters\n"
                                      "3 7 30 21 -10 0 40 ignored\n"
                                      "0 1 5 10 ignored\n1 3 2 4\n4 3 3 7\n"
                                      "-64 -64  0 0 4 -21 -64 -64\n1 2 3 4 -64 -64\n"));
    ASSERT_TRUE(font.fontName);
    EXPECT_EQ(*font.fontName, "Three letters");
    EXPECT_EQ(font.maxWidth, 10);
    EXPECT_EQ(font.minWidth, 4);
    EXPECT_EQ(font.shear, 0);
    EXPECT_FLOAT_EQ(font.glyphs[1].relativeWidth, 0.1f);
    EXPECT_EQ(font.points[font.glyphs[1].firstPoint + 1].y, -21);
    EXPECT_TRUE(font.matchName(font.fontName->c_str()));
    EXPECT_FALSE(font.matchName("Three"));
}

TEST_F(VectorFontFile, DamagedFilesAreRefused)
{
    const std::string hershey = "# Hershey Font Description :\nName\n", bezier = "# Bezier Font Description :\nName\n";
    const struct {
        const char* what;
        std::string text;
    } files[] = {
        {"cut short in the points", hershey + "1 3 25 21 -7 0 21\n0 3 1 2\n0 0 1"},
        {"cut short in the letters", hershey + "9 0 25 21 -7 0 21\n0 0 1 2\n"},
        {"text for a number", hershey + "1 1 25 21 -7 0 21\n0 one 1 2\n0 0\n"},
        {"a letter beyond the points", hershey + "1 1 25 21 -7 0 21\n0 2 1 2\n0 0\n"},
        {"a letter that begins beyond them", hershey + "1 1 25 21 -7 0 21\n18446744073709551615 2 1 2\n0 0\n"},
        {"no height", hershey + "1 1 25 21 -7 0 0\n0 1 1 2\n0 0\n"},
        {"a curve from nowhere", bezier + "1 3 25 21 -7 0 0 21\n0 3 1 2\n3 0 0 1 1 1 1 2 2\n0\n"},
        {"a curve that leaves its letter", bezier + "1 3 25 21 -7 0 0 21\n0 2 1 2\n1 0 0 3 1 1 1 2 2\n0\n"},
        {"a curve of nine points",
         bezier + "1 9 25 21 -7 0 0 21\n0 9 1 2\n1 0 0 9 1 1 1 2 2 1 3 3 1 4 4 1 5 5 1 6 6 1 7 7 1 8 8\n0\n"},
        {"a triangle of a point that no contour has", bezier + "1 1 25 21 -7 0 0 21\n0 1 1 2\n1 0 0\n4 1 3 0 1 500\n"},
        {"triangles cut short", bezier + "1 1 25 21 -7 0 0 21\n0 1 1 2\n1 0 0\n4 1 3 0 1"},
    };
    for (const auto& [what, text] : files) {
        testing::internal::CaptureStdout();
        const bool isBezier = text.starts_with(bezier);
        const char* file = write(text);
        EXPECT_FALSE(isBezier ? _ZenFontBezier_(file).fontName : _ZenFontHershey_(file).fontName) << what;
        EXPECT_THAT(testing::internal::GetCapturedStdout(), testing::HasSubstr("Damaged file : " + path)) << what;
    }
}

TEST(VectorFont, TheFineLettersHaveStrokesOfModestLength)
{
    const _ZenFontHershey_ font(dataFile("SimpRoma.her").c_str());
    ASSERT_EQ(font.glyphs.size(), 96u);
    for (std::size_t i = 0; i < font.glyphs.size(); ++i) {
        int length = 0;
        const _ZenFontHershey_::Point* p = &font.points[font.glyphs[i].firstPoint];
        for (; p->x != _ZenFontHershey_::kPenUp || p->y != _ZenFontHershey_::kPenUp; ++p) {
            // A pen-up in x alone ends a stroke and restarts the count; in both coordinates it
            // ends the letter.
            length = p->x == _ZenFontHershey_::kPenUp ? 0 : length + 1;
            EXPECT_LE(length, 50) << char(' ' + i);
        }
    }
}

// The triangles refer to points that are made from the curves, so the number of these points must be right.
TEST(VectorFont, TrianglesFillTheBroadLettersHoweverTheyAreTurned)
{
    const _ZenFontBezier_ font(dataFile("Stencil.bez").c_str());
    ASSERT_EQ(font.glyphs.size(), 96u);
    for (const ZenGlyph& glyph : font.glyphs)
        for (const double degrees : {0, 30, 45, 90, 200}) {
            const auto elements = placed(font, glyph, degrees);
            const unsigned short* list = &font.indices[glyph.firstContour];
            int contours = 0;
            ZenWalkContours(elements.data(), elements.size(), 0, [&](const Zen3dPoint* points, unsigned int count) {
                // No closing edge is added, so the last point of a contour must repeat the first.
                // The sum has to be positive, which means that contours run counterclockwise.
                double outline = 0, filled = 0;
                for (unsigned int i = 1; i < count; ++i)
                    outline += area(points[i - 1], points[i]);
                // Each contour has a list of its own: the number of indices, then three for each
                // triangle. For 3 0 1 2 the end is four entries on, where the next contour's list
                // begins and where the loop leaves the pointer.
                const unsigned short* const end = list + 1 + *list;
                for (++list; list < end; list += 3)
                    for (int i = 0; i < 3; ++i)
                        filled += area(points[list[i]], points[list[(i + 1) % 3]]);
                EXPECT_GT(outline, 0) << "a letter seen from behind";
                EXPECT_NEAR(filled / outline, 1, 0.01) << char(' ' + (&glyph - &font.glyphs[0])) << ' ' << degrees;
                ++contours;
                return false;
            });
            // Catches a walk that stops early or finds a contour too many.
            EXPECT_EQ(contours, glyph.contourCount);
        }
}
