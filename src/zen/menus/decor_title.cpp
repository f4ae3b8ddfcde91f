/*
 * Draws the title bar of a decoration, with a menu button at the left, two buttons at the right
 * and the label between them, and tells which part lies at a point. The layout comes from
 * itemsSize() alone: draw2d() and partAt() both ask it, so what is seen and what is hit agree. The
 * pressed part is kept in m_pressed and changes the relief that drawPart() gives it.
 */
#include "foundation/place.h"

#include <zen/canvas.h>
#include <zen/decor_roles.h>
#include <zen/makeup.h>
#include <zen/messages.h>
#include <zen/stage.h>
#include <zen/stream.h>

static const zeninitZenDecorTitleBar registration("ZenDecorTitleBar", "ZenReliefLabel");

ZenDecorTitleBar::ZenDecorTitleBar(const ZenDecorTitleBar& other) : ZenActorClass(other) {}

ZenDecorTitleBar::ZenDecorTitleBar(ZenIStream& in) : ZenActorClass(in) {}

ZenDecorTitleBar::~ZenDecorTitleBar()
{
    // Done here because the object is still a whole ZenDecorTitleBar; once the base destructor
    // runs, it no longer is.
    leaveContainer();
}

void ZenDecorTitleBar::write(ZenOStream& out) const
{
    ZenReliefLabel::write(out);
    out.writeComments("ZenDecorTitleBar class", 1);
}

const char* ZenDecorTitleBar::defaultRole() const
{
    return "DecorTitleBar";
}

void ZenDecorTitleBar::flushDrawing(unsigned long links)
{
    ZenReliefLabel::flushDrawing(links);
    // The stage is null whenever getStage() gives one, so the direct redraw is for a title that
    // has no stage there but is visible on one.
    if (const ZenStage* const stage = getStage() ? nullptr : visibleStage())
        redrawNow(bbox2d(stage->transformer()));
}

void ZenDecorTitleBar::itemsSize(Zen2dRect& menu, Zen2dRect& iconify, Zen2dRect& right, Zen2dRect& label,
                                 const Zen2dMatrix* matrix) const
{
    const Zen2dRect all = bbox2d(matrix);
    // Signed, so that sums with coordinates, which may be negative, stay out of unsigned
    // arithmetic.
    const int side = static_cast<int>(m_buttonSize);
    // With buttons of 20 and a bar from 0 to 200, the menu starts at 0, the label at 20 with a
    // width of 140, iconify at 160 and the right button at 180.
    menu = {all.x, all.y, m_buttonSize, all.h};
    right = {all.right() - side, all.y, m_buttonSize, all.h};
    iconify = {all.right() - 2 * side, all.y, m_buttonSize, all.h};
    // The widths are unsigned, so a bar no wider than three buttons gets a label of width 0
    // instead of a huge one.
    label = {all.x + side, all.y, all.w > 3 * m_buttonSize ? all.w - 3 * m_buttonSize : 0, all.h};
}

ZenDecorTitleBar::Part ZenDecorTitleBar::partAt(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    Zen2dRect menu, iconify, right, label;
    itemsSize(menu, iconify, right, label, matrix);
    // In a bar narrower than three buttons the rectangles overlap, and this order decides. At a
    // width of 50 with buttons of 20, iconify starts at 10, but a point at 15 is still the menu
    // button.
    return menu.contains(point)      ? MenuButton
           : right.contains(point)   ? RightButton
           : iconify.contains(point) ? IconifyButton
           : label.contains(point)   ? LabelArea
                                     : NoPart;
}

void ZenDecorTitleBar::drawPart(ZenCanvas* canvas, const Zen2dRect& all, const Zen2dRect& rect, Part part) const
{
    // A part that sticks out of a narrow bar is left out, not clipped.
    if (!all.contains(rect))
        return;
    const bool isPressed = part == m_pressed;
    // A pressed part swaps its light and dark edges, which makes it look pushed in.
    ZenMakeUp *const top = m_relief[isPressed ? Dark : Light], *const bottom = m_relief[isPressed ? Light : Dark];
    ZenMakeUp* const face = isHighlighted() ? top : static_cast<ZenMakeUp*>(m_relief[isPressed ? Sunken : Face]);
    canvas->reliefRectangle(makeUp(), face, top, bottom, rect, m_thickness, border(), nullptr);
}

// Each button shows a box with a shadow at its lower right.
void ZenDecorTitleBar::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    const Zen2dRect all = bbox2d(matrix);
    Zen2dRect menu, iconify, right, label;
    itemsSize(menu, iconify, right, label, matrix);
    const struct {
        Part part;
        const Zen2dRect& rect;
        int left, top, w, h; // of the box, seen from the middle of the button
    } buttons[] = {{MenuButton, menu, -9, -2, 15, 4},
                   {RightButton, right, -8, -8, 15, 15},
                   {IconifyButton, iconify, -2, -2, 4, 3}};
    for (const auto& button : buttons) {
        drawPart(canvas, all, button.rect, button.part);
        // A right button of 20 that starts at 180 has its box at 180 + 10 - 8 = 182; the box is 15
        // wide, so the shadow stands at 197.
        const int x = button.rect.x + static_cast<int>(m_buttonSize / 2) + button.left;
        const int y = all.y + static_cast<int>(all.h / 2) + button.top;
        const Zen2dRect box(x, y, static_cast<unsigned int>(button.w), static_cast<unsigned int>(button.h));
        // The shadow lies one pixel beyond the box on both sides, so it needs room as well.
        if (!all.contains(Zen2dRect(x, y, box.w + 1, box.h + 1)))
            continue;
        canvas->rectangle(makeUp(), box, 0, nullptr);
        const int shadowX = x + button.w, shadowY = y + button.h;
        // The shadow starts a little behind the corner of the box: for the menu's box of 15 by 4
        // by 2 pixels both ways, for the small one of 4 by 3 by 1.
        canvas->line(makeUp(), {x + (button.w > 4 ? 2 : 1), shadowY}, {shadowX, shadowY}, nullptr);
        canvas->line(makeUp(), {shadowX, y + (button.h > 4 ? 3 : button.h > 3 ? 2 : 1)}, {shadowX, shadowY}, nullptr);
    }
    if (3 * m_buttonSize >= all.w || !all.contains(label))
        return;
    drawPart(canvas, all, label, LabelArea);
    // Both edges are taken off the label. The comparison comes before the shrinking, so the clip
    // rectangle keeps a width and height above 0.
    const unsigned int bevels = 2u * m_thickness;
    if (bevels < label.w && bevels < label.h && this->label() && *this->label())
        canvas->clipString(makeUp(), label.grown(-m_thickness), ZenGetMessage(director(), this->label()), 0,
                           alignement(), 1, nullptr);
}
