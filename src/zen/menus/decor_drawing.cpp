// How a decoration looks, lights up and offers its border.

#include "foundation/place.h"
#include "stage/bracket.h"
#include "stage/handles.h"
#include "stage/quiet.h"

#include <zen/canvas.h>
#include <zen/decor_roles.h>
#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/scroll_bar.h>
#include <zen/stage.h>

#include <algorithm>

namespace {

constexpr unsigned int kGripWidth = 3;

} // namespace

void ZenDecor::drawFocus2d(ZenCanvas*, const ZenMakeUp*, const Zen2dMatrix*) const {}

void ZenDecor::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    if (m_iconified && m_icon)
        return m_icon->draw2d(canvas, matrix);
    {
        const ZenUndamaged undamaged; // calls no hooks, which may delete anything: an application may be printing
        const_cast<ZenDecor*>(this)->internalUpdate(); // bars have the same width under any matrix
    }
    const Zen2dRect all = ZenTransformed(ZenTransformed(m_rect, &m_matrix), matrix);
    const ZenDrawMode mode = makeUp()->mode();
    // In these modes a second drawing erases the first, and overlapping parts would cancel each
    // other, so only the outline is drawn.
    if (mode == ZenDrawXor || mode == ZenDrawEquivalence) {
        canvas->rectangle(makeUp(), all, 0, nullptr);
        return;
    }
    ZenMakeUp* const outline = director()->defaultMakeUp();
    if (m_outerRelief)
        m_outerRelief->draw2d(canvas, matrix);
    if (m_innerRelief) {
        m_innerRelief->draw2d(canvas, matrix);
        // Leaves the last line of the bevel for the outline drawn below: a thickness of 2 shrinks
        // the rectangle by 1.
        const int bevel = std::max(m_innerRelief->thickness() - 1, 0);
        const Zen2dRect inside = m_innerRelief->bbox2d(matrix).grown(-bevel);
        // In a very small decoration the inner rectangle may reach beyond the whole, and is then
        // neither filled nor outlined.
        const bool fits = all.contains(inside);
        if (fits && m_verticalBar && m_horizontalBar) // also fills the corner between the bars
            m_horizontalBar->fillWithFace(canvas, inside);
        else if (fits && m_innerRelief->isHighlighted()) // the interior does not light up
            m_innerRelief->fillWithFace(canvas, inside);
        if (m_title)
            m_title->draw2d(canvas, matrix);
        if (fits)
            canvas->rectangle(outline, inside, 0, nullptr);
        // The marks are as deep as the border less its bevel: a width of 4 and a thickness of 2
        // leave 2.
        if (m_borderWidth >= 4)
            drawGrips(canvas, all);
        // The outline comes after the reliefs and marks, which would otherwise cover it.
        canvas->rectangle(outline, all, 0, nullptr);
    } else if (m_title) {
        m_title->draw2d(canvas, matrix);
    }
    for (const ZenScrollBar* bar : {m_horizontalBar.get(), m_verticalBar.get()})
        if (bar)
            bar->draw2d(canvas, matrix);
}

// Marks on the border. The part between a mark and a corner drags this corner.
void ZenDecor::drawGrips(ZenCanvas* canvas, const Zen2dRect& all) const
{
    // With a whole 300 wide at x = 0 and grips of 20, the upper and lower marks stand at 20 and
    // 280. The outer relief can be used unchecked, because it exists whenever the inner one does.
    const int g = m_gripSize, far = static_cast<int>(m_borderWidth) - m_innerRelief->thickness();
    const auto band = static_cast<unsigned int>(far);
    for (const int x : {all.x + g, all.right() - g})
        for (const int y : {all.y, all.bottom() - far})
            m_innerRelief->drawRelief(canvas, {x, y, kGripWidth, band}, all, m_outerRelief->isHighlighted());
    for (const int y : {all.y + g, all.bottom() - g})
        for (const int x : {all.x, all.right() - far})
            m_innerRelief->drawRelief(canvas, {x, y, band, kGripWidth}, all, m_outerRelief->isHighlighted());
}

Zen2dDragger* ZenDecor::dragger2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    // A selected decoration offers the general draggers instead of its border.
    if (isSelected())
        return ZenActor::dragger2d(point, matrix);
    if (!m_innerRelief)
        return nullptr;
    Zen2dRect interior, horizontalBar, verticalBar, border, full, title;
    itemsSize(interior, horizontalBar, verticalBar, border, full, title);
    border = ZenTransformed(border, matrix);
    full = ZenTransformed(full, matrix);
    // Only the band between the two rectangles can be dragged. They are equal if the border is too
    // thin to take any room.
    if (!full.contains(point) || border.contains(point) || border == full)
        return nullptr;

    const unsigned int g = m_gripSize, t = m_innerRelief->thickness();
    // This counts the bands of both sides and is wider than one of them, which does no harm:
    // points within the inner rectangle have been turned away above. A border of 6 with a
    // thickness of 2 gives 4 + 4 + 2 = 10.
    const unsigned int across = full.w - border.w + t, down = full.h - border.h + t;
    const int left = full.x, top = full.y, right = full.right(), bottom = full.bottom(), corner = static_cast<int>(g);
    // Below twice the grip size the edges vanish and only corners remain; the unsigned difference
    // would wrap around.
    const unsigned int w = full.w > 2 * g ? full.w - 2 * g : 0, h = full.h > 2 * g ? full.h - 2 * g : 0;
    const struct {
        Zen2dRect zone;
        int position;
    } zones[] = {{{left, top, g, g}, ZenTop | ZenLeft},
                 {{left, bottom - corner, g, g}, ZenBottom | ZenLeft},
                 {{right - corner, top, g, g}, ZenTop | ZenRight},
                 {{right - corner, bottom - corner, g, g}, ZenBottom | ZenRight},
                 {{left, top + corner, across, h}, ZenLeft},
                 {{right - static_cast<int>(across), top + corner, across, h}, ZenRight},
                 {{left + corner, top, w, down}, ZenTop},
                 {{left + corner, bottom - static_cast<int>(down), w, down}, ZenBottom}};
    // The first zone that contains the point wins, and its index is handed on, so the order of the
    // table matters.
    for (long i = 0; const auto& [zone, position] : zones) {
        if (zone.contains(point))
            return ZenHandOut(matrix, static_cast<ZenPosition>(position), i, point);
        ++i;
    }
    return nullptr;
}

// Only the bands around the interior are redrawn, because the interior may be a window.
unsigned long ZenDecor::setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw)
{
    // Asks for no redrawing here, nor from the reliefs, title and icon below, because that is done
    // at the end for just the areas concerned. The bars redraw themselves.
    ZenActor::setHighlighted(on, pointer, 0);
    ZenStage* const stage = getStage();
    unsigned long barsChanged = 0, frameChanged = 0, iconChanged = 0;
    const ZenBracket bracket(redraw ? stage : nullptr);
    for (ZenScrollBar* bar : {m_horizontalBar.get(), m_verticalBar.get()})
        if (bar)
            barsChanged |= bar->setHighlighted(on, pointer, redraw);
    for (ZenReliefRectangle* part :
         {m_innerRelief.get(), m_outerRelief.get(), static_cast<ZenReliefRectangle*>(m_title.get())})
        if (part)
            frameChanged |= part->setHighlighted(on, pointer, 0);
    if (m_icon)
        iconChanged = m_icon->setHighlighted(on, pointer, 0);
    // Parts that cannot be seen do not count as changed. Without a stage all three values become
    // 0, so the stage is not null where it is used below.
    frameChanged = stage && !m_iconified ? frameChanged : 0;
    barsChanged = stage && !m_iconified ? barsChanged : 0;
    iconChanged = stage && m_iconified && redraw ? iconChanged : 0;
    if (redraw && iconChanged)
        stage->invalidate(bbox2d(stage->transformer()));
    else if (redraw && frameChanged)
        invalidateFrame(stage);
    return barsChanged || frameChanged || iconChanged;
}

void ZenDecor::invalidateFrame(ZenStage* stage) const
{
    Zen2dRect in, horizontalBar, verticalBar, border, full, title;
    // Both rectangles are in the coordinates of the stage, as its invalidation needs them.
    const Zen2dRect all = itemsSize(in, horizontalBar, verticalBar, border, full, title).grown(1);
    in = in.grown(1);
    // An interior that reaches beyond the whole gives an empty band: from 25 to 20 is 0, where an
    // unsigned difference would be huge.
    const auto size = [](int from, int to) { return static_cast<unsigned int>(std::max(to - from, 0)); };
    const Zen2dRect bands[] = {{all.x, all.y, all.w, size(all.y, in.y)},
                               {all.x, in.bottom(), all.w, size(in.bottom(), all.bottom())},
                               {all.x, in.y, size(all.x, in.x), in.h},
                               {in.right(), in.y, size(in.right(), all.right()), in.h}};
    for (const Zen2dRect& band : bands)
        stage->invalidate(band);
}
