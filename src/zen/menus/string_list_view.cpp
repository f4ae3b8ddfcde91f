// Where the rows and bars of a list are, and how they look.

#include "display/clip_scope.h"
#include "foundation/place.h"
#include "stage/bracket.h"
#include "stage/fit_actor.h"
#include "stage/quiet.h"

#include <zen/canvas.h>
#include <zen/makeup.h>
#include <zen/stage.h>
#include <zen/string_list.h>

#include <algorithm>
#include <utility>

namespace {

constexpr unsigned int kBar = 16; // pixels on the screen, at any zoom
constexpr unsigned int kBetweenRows = 2;

// The sizes are unsigned, so std::min() keeps a box smaller than a bar from wrapping round: a
// width of 10 becomes 0, not a huge number.
Zen2dRect reduced(Zen2dRect rect, bool vertical, bool horizontal)
{
    rect.w -= vertical ? std::min(rect.w, kBar) : 0;
    rect.h -= horizontal ? std::min(rect.h, kBar) : 0;
    return rect;
}

const Zen2dMatrix* transformerOf(const ZenStage* stage)
{
    return stage ? stage->transformer() : nullptr;
}

} // namespace

Zen2dRect ZenStringList::bbox2d(const Zen2dMatrix* matrix) const
{
    return ZenTransformed(ZenTransformed(m_rect, &m_transformer), matrix);
}

void ZenStringList::setStage(ZenStage* stage)
{
    ZenReliefRectangle::setStage(stage);
    // Bars made before the list had a stage get it here; makeBar() does the same for bars made
    // later.
    for (ZenScrollBar* bar : {m_vertical.get(), m_horizontal.get()})
        if (bar)
            bar->setUserProperty(_inVirtualStage, stage);
}

// Only whole rows are shown. Their height is known as soon as there are items.
Zen2dRect ZenStringList::withWholeRows(Zen2dRect rect) const
{
    // The frame and the horizontal bar take their part first, and the rest is cut to a multiple of
    // the row height. With a thickness of 2, a horizontal bar and rows of 20, taken is 20, so a
    // height of 107 loses 87 % 20 = 7 and becomes 100.
    const unsigned int taken = 2u * m_thickness + (m_horizontal ? kBar : 0);
    if (m_itemHeight && rect.h >= taken + rowHeight())
        rect.h -= (rect.h - taken) % rowHeight();
    return rect;
}

void ZenStringList::place(const Zen2dRect& rect)
{
    m_rect = rect;
    // The new rect already says where the list is, so a matrix left from earlier changes must be
    // gone before internalUpdate() reads the box.
    m_transformer = Zen2dMatrix();
    internalUpdate();
    adjustScrollbar();
}

void ZenStringList::fitToContents()
{
    beginDrawing(1);
    // Has to come first, as the size below is made from the widest label and the row height. Five
    // rows of 20 with a thickness of 2 and a horizontal bar give a height of 100 + 4 + 16 = 120.
    computeMaxWidthHeight();
    const Zen2dPoint corner = bbox2d(nullptr);
    place({corner.x, corner.y, m_maxWidth + 2u * m_thickness + 1 + (m_vertical ? kBar : 0),
           rowHeight() * count() + 2u * m_thickness + (m_horizontal ? kBar : 0)});
    flushDrawing(1);
}

void ZenStringList::apply2d(const Zen2dMatrix& matrix)
{
    // Works on a copy, so that a size refused below leaves the list as it was. With a thickness of
    // 2 and a horizontal bar, a height of 20 is refused and 21 is accepted.
    Zen2dMatrix next = m_transformer;
    next.compose(matrix);
    const Zen2dRect size = ZenTransformed(m_rect, &next), whole = withWholeRows(size);
    const unsigned int frame = 2u * m_thickness;
    if (size.w < kBar || frame > size.h || (m_horizontal && size.h <= frame + kBar))
        return;
    // When rows were cut off, the composed matrix would give the wrong height, so one is computed
    // afresh from m_rect to the cut box.
    if (whole.h != size.h)
        next = ZenCompute2dMatrix(m_rect, whole);
    beginDrawing(1);
    m_transformer = next;
    internalUpdate();
    adjustScrollbar();
    flushDrawing(1);
}

// Splits the list, in window pixels, into the items, which are returned, and the bars; a missing
// bar gets a size of zero. A list of 100 by 80 with both bars gives items of 84 by 64, a vertical
// bar of 16 by 64 and a horizontal one of 84 by 16. The corner between the bars belongs to
// neither, and draw2d() fills it.
Zen2dRect ZenStringList::partsOnWindow(Zen2dRect& vertical, Zen2dRect& horizontal) const
{
    const Zen2dRect all = bbox2d(transformerOf(getStage()));
    const Zen2dRect items = reduced(all, m_vertical != nullptr, m_horizontal != nullptr);
    const unsigned int across = std::min(all.w, kBar), down = std::min(all.h, kBar); // a list may be smaller than a bar
    vertical = {all.right() - static_cast<int>(across), all.y, m_vertical ? across : 0, m_vertical ? items.h : 0};
    horizontal = {all.x, all.bottom() - static_cast<int>(down), m_horizontal ? items.w : 0, m_horizontal ? down : 0};
    return items;
}

// Maps the parts back through the stage's matrix, so that a bar drawn with that matrix is 16
// pixels thick again.
void ZenStringList::computeBBox(Zen2dRect& items, Zen2dRect& vertical, Zen2dRect& horizontal) const
{
    items = partsOnWindow(vertical, horizontal);
    for (Zen2dRect* part : {&items, &vertical, &horizontal})
        *part = ZenTransformedBack(*part, transformerOf(getStage()));
}

void ZenStringList::internalUpdate()
{
    if (!m_vertical && !m_horizontal)
        return;
    Zen2dRect items, vertical, horizontal;
    computeBBox(items, vertical, horizontal);
    if (m_vertical)
        ZenFitActor(m_vertical.get(), vertical);
    if (m_horizontal)
        ZenFitActor(m_horizontal.get(), horizontal);
}

std::unique_ptr<ZenScrollBar> ZenStringList::makeBar(ZenPosition orientation)
{
    auto bar = std::make_unique<ZenScrollBar>(director(), Zen2dRect(), orientation, 2, makeUp());
    bar->border(0);
    if (getStage())
        bar->setUserProperty(_inVirtualStage, getStage());
    return bar;
}

void ZenStringList::makeBars(bool vertical, bool horizontal)
{
    if (vertical && !m_vertical)
        m_vertical = makeBar(ZenVertical);
    if (horizontal && !m_horizontal)
        m_horizontal = makeBar(ZenHorizontal);
    internalUpdate();
    adjustScrollbar();
}

void ZenStringList::showScrollBar(ZenPosition orientation)
{
    beginDrawing(1);
    makeBars(orientation == ZenVertical, orientation == ZenHorizontal);
    flushDrawing(1);
}

void ZenStringList::hideScrollBar(ZenPosition orientation)
{
    beginDrawing(1);
    if (orientation == ZenVertical)
        m_vertical.reset();
    if (orientation == ZenHorizontal)
        m_horizontal.reset();
    // A bar that stays gets longer, since the other one no longer takes its 16 pixels, so it is
    // placed again before its values are set.
    internalUpdate();
    adjustScrollbar();
    flushDrawing(1);
}

void ZenStringList::adjustScrollbar()
{
    Zen2dRect vertical, horizontal;
    // Remembered so that followZoom() can tell whether the room for items has changed since the
    // values were last set.
    m_shown = partsOnWindow(vertical, horizontal);
    const ZenBracket bracket(visibleStage());
    if (m_vertical) {
        const unsigned short rows = rowsShown();
        m_vertical->setValues(0, count(), topRow(), rows);
        m_vertical->setIncrement(1);
        m_vertical->setPageIncrement(rows);
    }
    if (m_horizontal) {
        m_horizontal->setValues(0, long(m_maxWidth) + 2l * m_thickness + 1, static_cast<long>(m_offset), m_shown.w);
        m_horizontal->setIncrement(1);
        m_horizontal->setPageIncrement(m_shown.w / 2);
        setOffset(static_cast<unsigned long>(m_horizontal->value())); // keeps the labels within reach of the bar
    }
}

// Scrolling.

unsigned short ZenStringList::rowsShown() const
{
    Zen2dRect vertical, horizontal;
    const unsigned int height = partsOnWindow(vertical, horizontal).h, frame = 2u * m_thickness;
    // The last row needs no gap below it, so one gap is added before dividing: with a frame of 4
    // and rows of 20, a height of 82 gives (78 + 2) / 20 = 4 rows. The test keeps the unsigned
    // difference from wrapping.
    return static_cast<unsigned short>(height > frame ? (height - frame + kBetweenRows) / rowHeight() : 0);
}

unsigned short ZenStringList::topRow() const
{
    if (m_items.empty())
        return 0;
    // m_firstItem is the row asked for, and it is limited here without being changed. With ten
    // items, room for four and m_firstItem at 8, the top row is 6 while m_fillsRows is set and 8
    // otherwise. With no room for a row, last would equal count(), so count() - 1 is a limit too.
    const int last = m_fillsRows ? std::max(count() - rowsShown(), 0) : count() - 1;
    return static_cast<unsigned short>(std::min<int>({m_firstItem, last, count() - 1}));
}

void ZenStringList::setFirstItem(unsigned short index)
{
    // While m_fillsRows was set, topRow() may have given another row than m_firstItem, so the same
    // index still needs a redraw.
    const bool isFixed = !std::exchange(m_fillsRows, false);
    if (index == m_firstItem && isFixed)
        return;
    m_firstItem = m_items.empty() ? index : std::min<unsigned short>(index, count() - 1);
    bufferedDraw(1);
}

void ZenStringList::setOffset(unsigned long pixels)
{
    pixels = std::min<unsigned long>(pixels, m_maxWidth);
    // adjustScrollbar() sends the horizontal bar's value through here whenever it runs, so an
    // unchanged offset must not cause a redraw.
    if (pixels == m_offset)
        return;
    m_offset = pixels;
    bufferedDraw(1);
}

unsigned short ZenStringList::getLastVisibleItem() const
{
    return static_cast<unsigned short>(topRow() + std::max<int>(rowsShown(), 1) - 1);
}

void ZenStringList::ensureVisible(unsigned short index)
{
    const unsigned short first = topRow(), last = getLastVisibleItem();
    if (index >= first && index <= last)
        return;
    const ZenBracket bracket(visibleStage());
    // Scrolls no further than needed: with rows 3 to 7 shown, index 9 gives 3 + 9 - 7 = 5, so 9
    // becomes the last row. setFirstItem() leaves the bar alone, hence the call below.
    setFirstItem(index < first ? index : static_cast<unsigned short>(first + index - last));
    adjustScrollbar();
}

// Places.

long ZenStringList::pointToPosition(const Zen2dPoint& point) const
{
    const Zen2dRect all = bbox2d(transformerOf(getStage()));
    Zen2dRect rows = reduced(all, m_vertical != nullptr, m_horizontal != nullptr);
    rows.x += m_thickness + 1;
    rows.y += m_thickness;
    if (!rows.contains(point))
        return -1;
    // With row 3 on top and rows of 20, a point 45 pixels down gives 3 + 2 = 5. Below the last
    // item the result can be count() or more, so compare it with count() before using it as an
    // index, as setHighlighted() does.
    return topRow() + (long(point.y) - rows.y) / static_cast<long>(rowHeight());
}

Zen2dRect ZenStringList::rowOnWindow(unsigned short index) const
{
    Zen2dRect vertical, horizontal;
    Zen2dRect rows = partsOnWindow(vertical, horizontal);
    rows.x += m_thickness + 1;
    rows.y += m_thickness;
    // Computed in signed numbers, because a row scrolled off the top lies at a negative distance.
    // The intersection then keeps the box within the list.
    const long top = rows.y + static_cast<long>(rowHeight()) * (long(index) - topRow());
    return Zen2dRect(rows.x, ZenPlace(0, top).y, rows.w, m_itemHeight).intersection(rows);
}

void ZenStringList::itemBBox(unsigned short index, Zen2dRect& box) const
{
    box = ZenTransformedBack(rowOnWindow(index), transformerOf(getStage()));
}

// Redraws.

void ZenStringList::bufferedDraw(unsigned short part)
{
    // Part 0 is the whole list, 2 the vertical bar and 3 the horizontal one; other values, such as
    // the 1 used when scrolling, mean the items.
    Zen2dRect vertical, horizontal;
    const Zen2dRect items = partsOnWindow(vertical, horizontal);
    redrawNow(part == 0 ? bbox2d(transformerOf(getStage())) : part == 2 ? vertical : part == 3 ? horizontal : items);
}

void ZenStringList::itemBufferedDraw(unsigned short index)
{
    redrawNow(rowOnWindow(index));
}

unsigned long ZenStringList::setHighlighted(unsigned long on, const Zen2dPoint& pointer, unsigned long redraw)
{
    ZenActor::setHighlighted(on, pointer, 0);
    const long item = on ? pointToPosition(pointer) : -1, before = std::exchange(m_highlightedItem, item);
    unsigned long changed = item != before;
    const ZenBracket bracket(redraw ? visibleStage() : nullptr);
    for (ZenScrollBar* bar : {m_vertical.get(), m_horizontal.get()})
        if (bar) {
            const bool isPointed = on && bar->bbox2d(transformerOf(getStage())).contains(pointer);
            changed |= bar->setHighlighted(isPointed, pointer, redraw);
        }
    // The row that was left loses its outline and the new one gets it. Here -1 means no row, and
    // the test against count() drops a place below the last item.
    for (const long row : {before, item})
        if (redraw && item != before && row >= 0 && row < count())
            itemBufferedDraw(static_cast<unsigned short>(row));
    return changed;
}

// Rows, labels and bars have the same size at any zoom, so the zoom changes how many rows there is room for.
void ZenStringList::followZoom()
{
    const ZenUndamaged undamaged;
    Zen2dRect vertical, horizontal;
    const Zen2dRect shown = partsOnWindow(vertical, horizontal);
    // Done at each drawing, as the boxes of the bars in stage coordinates depend on the zoom; the
    // values are set again only when the size in pixels differs.
    internalUpdate();
    if (shown.w != m_shown.w || shown.h != m_shown.h)
        adjustScrollbar();
}

void ZenStringList::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    // The bars must fit the current zoom before they are drawn below, so this const method has to
    // change the list.
    const_cast<ZenStringList*>(this)->followZoom();
    const Zen2dRect all = bbox2d(matrix), box = reduced(all, m_vertical != nullptr, m_horizontal != nullptr);
    canvas->reliefRectangle(makeUp(), m_relief[Face], m_relief[Dark], m_relief[Light], box, m_thickness, 0, nullptr);

    // Leaves out the frame and one more pixel at the left and right: a width of 100 with a
    // thickness of 2 gives 94.
    const Zen2dRect rows(box.x + m_thickness + 1, box.y + m_thickness,
                         box.w > 2u * m_thickness + 2 ? box.w - 2u * m_thickness - 2 : 0,
                         box.h > 2u * m_thickness ? box.h - 2u * m_thickness : 0);
    if (const ZenClipScope inner(canvas, rows); inner)
        drawItems(canvas, rows, inner.clip());
    for (const ZenScrollBar* bar : {m_horizontal.get(), m_vertical.get()})
        if (bar)
            bar->draw2d(canvas, matrix);
    if (m_vertical && m_horizontal)
        canvas->rectangle(m_relief[Face], {box.right(), box.bottom(), all.w - box.w, all.h - box.h}, 1, nullptr);
}

void ZenStringList::drawItems(ZenCanvas* canvas, const Zen2dRect& area, const Zen2dRegion& clip) const
{
    ZenMakeUp* const text = isSensitive() ? makeUp() : grayMakeUp();
    const int offset = static_cast<int>(m_offset);
    int y = area.y;
    // Stops before a row that would be cut off at the bottom.
    for (unsigned short i = topRow(); i < count() && y + static_cast<int>(m_itemHeight) <= area.bottom();
         ++i, y += static_cast<int>(rowHeight())) {
        const Item& item = m_items[i];
        const Zen2dRect row = Zen2dRect(area.x, y, area.w, m_itemHeight).intersection(area);
        // The outline of a highlighted row reaches half a line outside it, so the row is grown by
        // that much before it is skipped as outside the clip.
        if (!row.grown(makeUp()->lineWidth() / 2).intersects(clip.box))
            continue;
        // Moves the left edge and keeps the right one: x 10 and width 80 with an offset of 30
        // become x -20 and width 110, both ending at 90.
        const Zen2dRect shifted(row.x - offset, row.y, row.w + static_cast<unsigned int>(offset), row.h);
        if (item.selected)
            canvas->rectangle(m_relief[Sunken], shifted, 1, nullptr);
        const char* const label = shownText(item);
        if (item.bitmap)
            canvas->clipStringBitmap(text, shifted, label, item.bitmap, 0, 0, m_position, ZenLeft,
                                     m_position == ZenLeft, m_space, 1, nullptr);
        else
            canvas->clipString(text, shifted, label, 0, ZenLeft, 1, nullptr);
        // Uses row, not shifted, so the outline stays in place while the labels scroll.
        if (isHighlighted() && i == m_highlightedItem)
            canvas->rectangle(m_relief[Light], row, 0, nullptr);
    }
}

void ZenStringList::drawButton(ZenCanvas* canvas, const Zen2dRect& rect, bool lit) const
{
    canvas->reliefRectangle(makeUp(), m_relief[lit ? Light : Face], m_relief[Light], m_relief[Dark], rect, m_thickness,
                            0, nullptr);
    const int side = static_cast<int>(std::min(rect.w, rect.h));
    if (side <= 3)
        return;
    const int x = rect.x + static_cast<int>(rect.w / 2) - side / 2,
              y = rect.y + static_cast<int>(rect.h / 2) - side / 2;
    // A button of 30 by 20 with a thickness of 2 has a side of 20, centred at x 5, and a margin of
    // 16 / 3 = 5. The arrow then runs from (10, 5) and (20, 5) down to (15, 15).
    const int margin = (side - 2 * m_thickness) / 3;
    const Zen2dPoint arrow[] = {
        {x + margin, y + margin}, {x + side - margin, y + margin}, {x + side / 2, y + side - margin}};
    canvas->polyLine(makeUp(), 3, arrow, 1, nullptr);
}
