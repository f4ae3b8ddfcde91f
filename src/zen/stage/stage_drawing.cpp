// Damage, and how a stage is redrawn. A change passes four stations:
//
// 1. The bracket: from beginDrawing() to flushDrawing(), damage is only collected. Ghosts vanish when the outermost
//    bracket opens, before anything looks different.
// 2. Its end. While an editing mode draws its feedback, the bracket stays open until the mode is done. The windows of
//    frames hear of their new sizes before it closes, so that what their hooks change is drawn with the rest.
// 3. The redraw: into the back buffer, if there is one, and from there to the window. A hidden window is not drawn. Its
//    buffer is behind then (`m_bufferIsBehind`), and the next exposure redraws everything.
// 4. What lies over the window and is in no buffer: the feedback of the editing mode, then ghosts. Hooks may begin more
//    redraws (`m_redraws`), so this waits for the last one, and covers what all have drawn (`m_redrawn`).

#include "display/hidden.h"
#include "display/state.h"
#include "display/whole.h"
#include "stage/bracket.h"
#include "stage/damage.h"
#include "stage/feedback.h"
#include "stage/frames.h"
#include "stage/quiet.h"

#include <zen/director.h>
#include <zen/ghost.h>
#include <zen/grid.h>
#include <zen/link_image.h>
#include <zen/producer.h>
#include <zen/report.h>
#include <zen/stage.h>
#include <zen/stage_layer.h>
#include <zen/watch.h>

#include <algorithm>
#include <optional>
#include <utility>

namespace {

// The stages of a director share one buffer, which only one of them may be using.
class BufferScope {
public:
    explicit BufferScope(ZenDirector* director) : m_director(director) { director->setDrawingBuffered(1); }
    ~BufferScope()
    {
        if (m_director)
            m_director->setDrawingBuffered(0);
    }
    BufferScope(const BufferScope&) = delete;
    BufferScope& operator=(const BufferScope&) = delete;

private:
    ZenWatch<ZenDirector> m_director;
};

bool isEmpty(const Zen2dRect& rect)
{
    return rect.w == 0 || rect.h == 0;
}

void fill(ZenCanvas* canvas, const ZenMakeUp* makeUp, const Zen2dRegion& region)
{
    for (unsigned short i = 0; i < region.count; ++i)
        canvas->rectangle(makeUp, region.rectangle(i), 1, nullptr);
}

// While this object exists, a bitmap stands for a part of a window, so that stipples and tiles begin where they begin
// in the window. The bitmap must have a clip: setting the clip tells contexts about this place.
class PartScope {
public:
    PartScope(const ZenBitmap* bitmap, const Zen2dPoint& origin) : m_state(bitmap->director()->state())
    {
        m_state.drawnPart = {bitmap, origin};
    }
    ~PartScope() { m_state.drawnPart = {}; }
    PartScope(const PartScope&) = delete;
    PartScope& operator=(const PartScope&) = delete;

private:
    ZenDirectorState& m_state;
};

// The transformer, followed by a move that brings a point of the window to the origin.
Zen2dMatrix shifted(const Zen2dMatrix* transformer, const Zen2dPoint& origin)
{
    Zen2dMatrix matrix = transformer ? *transformer : Zen2dMatrix();
    matrix.shift({-origin.x, -origin.y});
    return matrix;
}

} // namespace

// A back buffer also holds what the parent window hides, because nobody asks for a redraw when this comes into sight.
// Right after a resize, the buffer still has the old size of the window.
Zen2dRect ZenStage::drawnArea() const
{
    if (const ZenBitmap* const buffer = backBuffer())
        return ZenWholeOf(*buffer);
    return bboxVisible();
}

void ZenStage::beginDrawing()
{
    if (m_drawing++ > 0)
        return;
    m_damage.count = 0;
    ZenGhost::follow();
}

template<class Redraw>
void ZenStage::endDrawing(Redraw redraw)
{
    if (m_drawing == 0)
        ZenError("ZenStage::flushDrawing : 'beginDrawing' must be call before'flushDrawing'.\n");
    if (m_drawing == 1) {
        if (ZenFeedbackScope::delays(this)) // and closes the bracket later: hooks might delete the mode now
            return;
        if (!ZenTellFrames(this)) // a hook has closed this window
            return;
    }
    if (m_drawing) // a hook may have aborted the drawing
        --m_drawing;
    if (m_drawing > 0)
        return;
    const ZenWatch<ZenView> exists(this);
    if (m_damage.count && !isEmpty(m_damage.box))
        redraw();
    ZenGhost::follow();
    if (exists)
        drawingEnded();
}

void ZenStage::flushDrawing(unsigned long erase)
{
    endDrawing([=, this] { drawAll(&m_damage, erase); });
}

void ZenStage::flushAtOnce()
{
    endDrawing([this] {
        if (backBuffer() || director()->isDrawingBuffered())
            return drawAll(&m_damage, 1);
        Zen2dRegion damage = m_damage;
        damage.translate(-1, -1); // focus frames and thin lines lie one pixel outside the boxes of their actors
        damage.grow(2, 2);
        bufferedDraw(damage);
    });
}

void ZenStage::abortDrawing()
{
    m_bufferIsBehind |= m_damage.count != 0;
    m_damage.count = 0;
    m_drawing = 0;
    ZenGhost::follow();
    drawingEnded();
}

void ZenStage::invalidate(const Zen2dRect& rect)
{
    if (!rect.w && !rect.h)
        return;
    // The box of a line may have no width or height.
    const Zen2dRect seen(rect.x, rect.y, std::max(rect.w, 1u), std::max(rect.h, 1u));
    if (seen.intersects(drawnArea()))
        ZenAddDamage(m_damage, seen);
}

void ZenStage::invalidate(const Zen2dRegion& region)
{
    for (unsigned short i = 0; i < region.count; ++i)
        invalidate(region.rectangle(i));
}

// Links of a hidden actor may be visible, and follow this actor like any other.
void ZenStage::invalidate(const ZenActor* actor, unsigned long links)
{
    const bool isAllDamaged = m_damage.count && m_damage.rectangle(0).contains(ZenWholeOf(*this));
    if (isAllDamaged && !m_hooks.first)
        return;
    const auto invalidateSeen = [this](const ZenActor* seen) {
        const Zen2dRect box = seen->paintedBox(transformer());
        seen == getFocus() ? invalidateFramed(box) : invalidate(box);
    };
    const bool isSeen = isVisible(const_cast<ZenActor*>(actor));
    if (isSeen)
        invalidateSeen(actor);
    if (links)
        for (ZenLinkImage* link : followersOf(actor))
            if (isVisible(link)) {
                invalidateSeen(link);
                invalidateActorCall(link);
            }
    if (isSeen)
        invalidateActorCall(actor);
}

void ZenStage::draw(ZenActor* actor, unsigned long erase)
{
    if (m_drawing)
        return invalidate(actor, 1);
    const Zen2dRegion region(actor->paintedBox(transformer()));
    drawAll(&region, erase);
}

void ZenStage::drawAll(const Zen2dRegion* region, unsigned long erase)
{
    if (isDying())
        return;
    const Zen2dRect all = drawnArea();
    if (region && !region->intersects(all))
        return;
    if (m_drawing)
        return region ? invalidate(*region) : invalidate(all);
    if (region && ZenIsHidden(this)) {
        m_bufferIsBehind = true;
        return;
    }

    Zen2dRegion area(all);
    const bool isWhole = !region || region->contains(all);
    if (isWhole)
        m_bufferIsBehind = false;
    if (region) { // the focus frame lies one pixel outside its actor
        area = *region;
        area.translate(-1, -1);
        area.grow(2, 2);
        area.intersection(all);
    }
    const Zen2dRegion* const clip = isWhole ? nullptr : &area;
    const ZenWatch<ZenView> exists(this);
    beginRedraw();
    paint(area, clip, erase);
    if (exists)
        endRedraw(clip);
}

// Changes of actors cause no further redraw here. Otherwise, a hook that changes an actor would be called for ever.
void ZenStage::paint(const Zen2dRegion& area, const Zen2dRegion* clip, unsigned long erase)
{
    const ZenUndamaged undamaged;
    ZenCanvas* const canvas = backBuffer() ? static_cast<ZenCanvas*>(backBuffer()) : this;

    // The producer draws its ghost again after the redraw. Remains of the old ghost would spoil the new one, so the
    // window is erased first.
    if (canvas == this && (erase || m_producer)) {
        clip ? this->erase(area, 0) : this->erase(0);
    } else if (canvas != this && erase) {
        canvas->prepare(nullptr);
        fill(canvas, backgroundMakeUp(), area);
        canvas->end();
    }

    const ZenWatch<ZenView> exists(this);
    beforeDraw(canvas, transformer(), &area);
    if (!exists || canvas != (backBuffer() ? static_cast<ZenCanvas*>(backBuffer()) : this))
        return; // a hook has exchanged the buffer, which redraws everything
    canvas->prepare(clip);
    drawContents(canvas, transformer(), area);
    canvas->end();
    afterDraw(canvas, transformer(), &area);
    if (exists && backBuffer()) {
        copyBackBuffer(area, nullptr);
        afterCopy(backBuffer(), transformer(), &area);
    }
}

void ZenStage::drawContents(ZenCanvas* canvas, const Zen2dMatrix* matrix, const Zen2dRegion& region)
{
    const ZenUndamaged undamaged;
    if (m_grid)
        m_grid->draw(canvas, matrix, region);
    for (const auto& [number, layer] : layers())
        if (const auto* const own = static_cast<const ZenStageLayer*>(layer); own->isVisible())
            own->draw(canvas, matrix, &region);
    drawFocus(canvas, matrix);
}

// Redraws the focus frame when it appears or vanishes.
void ZenStage::redrawFocus()
{
    ZenActor* const focus = getFocus();
    if (!focus)
        return;
    beginDrawing();
    invalidateFocus(focus);
    flushDrawing(1);
}

void ZenStage::invalidateFocus(const ZenActor* actor)
{
    Zen2dRegion frame;
    actor->computeFocusRegion2d(frame, transformer());
    for (unsigned short i = 0; i < frame.count; ++i)
        invalidateFramed(frame.rectangle(i));
}

// The focus frame lies one pixel outside its actor, and a redraw reaches one pixel beyond the damage. If the actor
// itself cannot be seen, as at the edge of the window, the frame is added to the damage.
void ZenStage::invalidateFramed(const Zen2dRect& rect)
{
    const bool isSeen = rect.w && rect.h && rect.intersects(drawnArea());
    invalidate(isSeen ? rect : rect.grown(1));
}

void ZenStage::drawFocus(ZenCanvas* canvas, const Zen2dMatrix* matrix)
{
    ZenActor* const focus = getFocus();
    if (focus && !m_producer && isVisible(focus))
        focus->drawFocus2d(canvas, canvas->director()->defaultMakeUp(), matrix);
}

void ZenStage::copyBackBuffer(const Zen2dRegion& region, const Zen2dRegion* clip)
{
    prepare(clip);
    const Zen2dRect all = drawnArea();
    for (unsigned short i = 0; i < region.count; ++i) {
        Zen2dRect rect = region.rectangle(i);
        rect.intersection(all);
        if (!isEmpty(rect))
            bitblit(backgroundMakeUp(), backBuffer(), rect, rect, 0, nullptr);
    }
    end();
}

void ZenStage::beginRedraw()
{
    if (m_redraws++ == 0)
        ZenGhost::follow();
}

// Draws again what lies over the window and is never in a buffer, such as ghosts. If a hook has redrawn other parts
// meanwhile, all parts wait for the last redraw: a ghost that is drawn twice in the same place vanishes.
void ZenStage::endRedraw(const Zen2dRegion* clip)
{
    --m_redraws;
    Zen2dRegion all;
    if (m_redraws || m_redrawn.count) {
        const Zen2dRegion drawn = clip ? *clip : Zen2dRegion(drawnArea());
        for (unsigned short i = 0; i < drawn.count; ++i)
            m_redrawn.append(drawn.rectangle(i));
        if (m_redraws)
            return;
        clip = &(all = std::exchange(m_redrawn, Zen2dRegion()));
    }
    const ZenWatch<ZenView> exists(this);
    if (m_producer)
        exposeProducer(clip);
    if (!exists)
        return;
    ZenGhost::follow();
    ZenTellFrames(this);
}

// What the producer changes meanwhile is drawn afterwards. The feedback of that redraw changes nothing more, or a
// producer that shows a measure in a label would never end.
void ZenStage::exposeProducer(const Zen2dRegion* clip)
{
    const ZenWatch<ZenView> exists(this);
    const bool isAgain = std::exchange(m_exposesProducer, true);
    {
        std::optional<ZenUndamaged> undamaged;
        if (isAgain)
            undamaged.emplace();
        const ZenBracket changes(this);
        const ZenFeedbackDrawing feedback;
        const ZenDrawingScope drawing(this, clip);
        m_producer->expose2d(clip);
    }
    if (exists)
        m_exposesProducer = isAgain;
}

void ZenStage::handleExpose(const Zen2dRegion* region)
{
    const ZenWatch<ZenView> exists(this);
    callExpose(region);
    if (!exists)
        return;
    if (!backBuffer())
        return drawAll(region, 1);
    if (m_bufferIsBehind)
        return drawAll(nullptr, 1);
    beginRedraw();
    copyBackBuffer(region ? *region : Zen2dRegion(drawnArea()), region);
    afterCopy(backBuffer(), transformer(), region);
    if (exists)
        endRedraw(region);
}

void ZenStage::setBackground(ZenColor* color)
{
    ZenView::setBackground(color);
    m_bufferIsBehind = true;
}

void ZenStage::invalidateAll()
{
    invalidate(ZenWholeOf(*this));
}

void ZenStage::useDoubleBuffer(unsigned long on)
{
    useBitmap(on);
    redrawWindow();
}

void ZenStage::redrawWindow()
{
    beginDrawing();
    invalidateAll();
    flushDrawing(1);
}

void ZenStage::bufferedDraw(const Zen2dRect& rect)
{
    Zen2dRect part = rect;
    part.intersection(drawnArea());
    if (isDying() || isEmpty(part))
        return;
    if (director()->isDrawingBuffered()) {
        ZenError("ZenStage::bufferedDraw : Internal error (1).\n");
        return;
    }
    if (ZenIsHidden(this)) {
        m_bufferIsBehind = true;
        return;
    }
    const BufferScope buffering(director());
    const ZenWatch<ZenView> exists(this);
    beginRedraw();

    const Zen2dRect local(0, 0, part.w, part.h);
    const Zen2dRegion localRegion(local), region(part);
    const Zen2dMatrix matrix = shifted(transformer(), part);
    ZenBitmap* const buffer = ZenScreenBuffer(*this, part.w, part.h);
    beforeDraw(buffer, &matrix, &localRegion);
    if (!exists)
        return;
    {
        const PartScope drawn(buffer, part);
        drawInto(buffer, matrix, localRegion);
    }
    afterDraw(buffer, &matrix, &localRegion);
    if (!exists)
        return;

    prepare(nullptr);
    bitblit(director()->defaultMakeUp(), buffer, local, part, 0, nullptr);
    end();
    afterCopy(buffer, &matrix, &localRegion);
    if (!exists)
        return;
    if (ZenBitmap* const back = backBuffer()) {
        back->prepare(nullptr);
        back->bitblit(director()->defaultMakeUp(), buffer, local, part, 0, nullptr);
        back->end();
        afterCopy(back, &matrix, &region);
    }
    if (exists)
        endRedraw(&region);
}

void ZenStage::bufferedDraw(const Zen2dRegion& region)
{
    const ZenWatch<ZenView> exists(this);
    for (unsigned short i = 0; exists && i < region.count; ++i)
        bufferedDraw(region.rectangle(i));
}

void ZenStage::bufferedDraw(ZenBitmap* bitmap, const Zen2dPoint& origin)
{
    Zen2dRect part(origin.x, origin.y, static_cast<unsigned int>(bitmap->width()),
                   static_cast<unsigned int>(bitmap->height()));
    part.intersection(bboxVisible());
    if (isEmpty(part))
        return;
    if (director()->isDrawingBuffered()) {
        ZenError("ZenStage::bufferedDraw : Internal error (2).\n");
        return;
    }
    const BufferScope buffering(director());
    if (const ZenBitmap* const back = m_bufferIsBehind ? nullptr : backBuffer()) {
        bitmap->prepare(nullptr);
        bitmap->bitblit(backgroundMakeUp(), back, part, {0, 0}, 0, nullptr);
        bitmap->end();
    } else {
        const PartScope drawn(bitmap, part);
        drawInto(bitmap, shifted(transformer(), part), Zen2dRegion(Zen2dRect(0, 0, part.w, part.h)));
    }
}

void ZenStage::drawInto(ZenBitmap* bitmap, const Zen2dMatrix& matrix, const Zen2dRegion& region)
{
    bitmap->prepare(&region);
    fill(bitmap, backgroundMakeUp(), region);
    drawContents(bitmap, &matrix, region);
    bitmap->end();
}
