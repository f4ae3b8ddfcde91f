/*
 * Turns the name of a cursor into its glyph number in the X cursor font. The table's order carries
 * the numbers, so a name that is moved, added or left out shifts those behind it; the assertion
 * checks only the count.
 */
#include "display/x11/cursor_shapes.h"

#include <X11/cursorfont.h>

#include <cstddef>
#include <cstring>
#include <iterator>

namespace {

// The shapes in the order of the font. Each shape has two glyphs; the second is the mask.
// clang-format off
constexpr const char* kShapes[] = {
    "x_cursor", "arrow", "based_arrow_down", "based_arrow_up", "boat", "bogosity", "bottom_left_corner",
    "bottom_right_corner", "bottom_side", "bottom_tee", "box_spiral", "center_ptr", "circle", "clock", "coffee_mug",
    "cross", "cross_reverse", "crosshair", "diamond_cross", "dot", "dotbox", "double_arrow", "draft_large",
    "draft_small", "draped_box", "exchange", "fleur", "gobbler", "gumby", "hand1", "hand2", "heart", "icon",
    "iron_cross", "left_ptr", "left_side", "left_tee", "leftbutton", "ll_angle", "lr_angle", "man", "middlebutton",
    "mouse", "pencil", "pirate", "plus", "question_arrow", "right_ptr", "right_side", "right_tee", "rightbutton",
    "rtl_logo", "sailboat", "sb_down_arrow", "sb_h_double_arrow", "sb_left_arrow", "sb_right_arrow", "sb_up_arrow",
    "sb_v_double_arrow", "shuttle", "sizing", "spider", "spraycan", "star", "target", "tcross", "top_left_arrow",
    "top_left_corner", "top_right_corner", "top_side", "top_tee", "trek", "ul_angle", "umbrella", "ur_angle",
    "watch", "xterm"
};
// clang-format on
static_assert(2 * std::size(kShapes) == XC_num_glyphs);

} // namespace

int CursorShape(const char* name)
{
    // An alias that the table doesn't have, so it is answered first. The name must not be null, as
    // strcmp reads it.
    if (std::strcmp(name, "default") == 0)
        return XC_left_ptr;
    for (std::size_t i = 0; i < std::size(kShapes); ++i)
        if (std::strcmp(name, kShapes[i]) == 0)
            return static_cast<int>(2 * i);
    // Zero can't mean failure, since it is the glyph of "x_cursor".
    return -1;
}
