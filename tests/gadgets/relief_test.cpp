/*
 * Draws small relief boxes and diamonds on a black canvas of 8 by 7 pixels and compares them with
 * pictures written as rows of letters. Each letter is one pixel: w for the outline, y for the
 * face, r for the lit and b for the shaded bevel, and a dot for the untouched canvas. One helper
 * serves both shapes, because it takes the method that draws them as a parameter.
 */
#include "display/drawing.h"

namespace {

// Boxes with a yellow face and a white outline, lit in red and shaded in blue.
class ReliefTest : public DrawingTest {
protected:
    using Shape = void (ZenCanvas::*)(const ZenMakeUp*, const ZenMakeUp*, const ZenMakeUp*, const ZenMakeUp*,
                                      const Zen2dRect&, unsigned short, unsigned long, const Zen2dMatrix*) const;

    std::string draw(Shape shape, const Zen2dRect& rect, unsigned short thickness, unsigned long border,
                     const Zen2dMatrix* matrix = nullptr)
    {
        const auto canvas = black(8, 7);
        ((*canvas).*shape)(paint("white"), paint("yellow"), paint("red"), paint("blue"), rect, thickness, border,
                           matrix);
        return picture(*canvas);
    }

    static constexpr Shape box = &ZenCanvas::reliefRectangle, diamond = &ZenCanvas::reliefDiamond;
};

} // namespace

TEST_F(ReliefTest, ABoxIsLitFromTheTopLeft)
{
    // The top row and the left column are lit over their whole length, so the top right and bottom
    // left corners are red.
    EXPECT_EQ(draw(box, {1, 1, 6, 5}, 1, 0),
              rows({"........", ".rrrrrr.", ".ryyyyb.", ".ryyyyb.", ".ryyyyb.", ".rbbbbb.", "........"}));
    // The outline is part of the thickness: of the 2 pixels one is white and one is left for the
    // bevel.
    EXPECT_EQ(draw(box, {0, 0, 8, 7}, 2, 1),
              rows({"wwwwwwww", "wrrrrrrw", "wryyyybw", "wryyyybw", "wryyyybw", "wrbbbbbw", "wwwwwwww"}));
    // The matrix doubles the rectangle to 8 by 6, but the bevel keeps its single pixel.
    const Zen2dMatrix twice(2, 2);
    EXPECT_EQ(draw(box, {0, 0, 4, 3}, 1, 0, &twice),
              rows({"rrrrrrrr", "ryyyyyyb", "ryyyyyyb", "ryyyyyyb", "ryyyyyyb", "rbbbbbbb", "........"}));
}

TEST_F(ReliefTest, ABoxTooSmallForItsBevelsIsFlat)
{
    // Two bevels of 2 need all 4 columns, so the box has only its face and loses even the outline
    // it asked for. At a width of 5, below, one column of face remains and the bevels appear.
    EXPECT_EQ(draw(box, {1, 1, 4, 6}, 2, 1),
              rows({"........", ".yyyy...", ".yyyy...", ".yyyy...", ".yyyy...", ".yyyy...", ".yyyy..."}));
    EXPECT_EQ(draw(box, {1, 1, 5, 6}, 2, 0),
              rows({"........", ".rrrrr..", ".rrrrb..", ".rrybb..", ".rrybb..", ".rrbbb..", ".rbbbb.."}));
}

TEST_F(ReliefTest, ADiamondStandsInItsRectangle)
{
    EXPECT_EQ(draw(diamond, {0, 0, 6, 6}, 1, 0),
              rows({"........", "..rr....", ".ryyr...", "byyyyb..", ".byyb...", "..bb....", "........"}));
    // The outline runs from 0 to 6 and so reaches one pixel beyond the six of the rectangle.
    EXPECT_EQ(draw(diamond, {0, 0, 6, 6}, 1, 1),
              rows({"...w....", "..wrw...", ".wyyrw..", "wyyyybw.", ".wyybw..", "..wbw...", "...w...."}));
    // Without bevels the face fills exactly the pixels that face and bevels covered together in
    // the first diamond.
    EXPECT_EQ(draw(diamond, {0, 0, 6, 6}, 0, 0),
              rows({"........", "..yy....", ".yyyy...", "yyyyyy..", ".yyyy...", "..yy....", "........"}));
}
