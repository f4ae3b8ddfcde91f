/*
 * Keeps the callbacks of a view and runs them when something happens to it. The handle functions
 * do the view's own work first, such as erasing or taking over a new size, and then pass on to the
 * call functions, which run the lists in m_handlers. Since a callback may delete the view, that
 * call comes last.
 */
#include "display/view_handlers.h"

#include "display/dispatch.h"

#include <zen/watch.h>

#include <algorithm>
#include <vector>

void ZenView::onExpose(ExposeCallback function, void* data)
{
    m_handlers->expose.add(function, data);
}

void ZenView::onResize(ResizeCallback function, void* data)
{
    m_handlers->resize.add(function, data);
}

void ZenView::onInput(InputCallback function, void* data)
{
    m_handlers->input.add(function, data);
}

void ZenView::onQuit(QuitCallback function, void* data)
{
    m_handlers->quit.add(function, data);
}

void ZenView::onDestroy(DestroyCallback function, void* data)
{
    m_handlers->destroy.add(function, data);
}

void ZenView::removeExpose(ExposeCallback function)
{
    m_handlers->expose.remove(function);
}

void ZenView::removeResize(ResizeCallback function)
{
    m_handlers->resize.remove(function);
}

void ZenView::removeInput(InputCallback function)
{
    m_handlers->input.remove(function);
}

void ZenView::removeQuit(QuitCallback function)
{
    m_handlers->quit.remove(function);
}

void ZenView::removeDestroy(DestroyCallback function)
{
    m_handlers->destroy.remove(function);
}

// Each of these functions may delete the view.

void ZenView::callExpose(const Zen2dRegion* region)
{
    m_handlers->expose.call(this, region);
}

void ZenView::callResize(const Zen2dRect& from, const Zen2dRect& to)
{
    m_handlers->resize.call(this, from, to);
}

void ZenView::callInput(const ZenEvent& event)
{
    m_handlers->input.call(this, event);
}

void ZenView::callQuit()
{
    m_handlers->quit.call(this);
}

void ZenView::callDestroy()
{
    m_handlers->destroy.call(this);
}

void ZenView::handleExpose(const Zen2dRegion* region)
{
    // A view with a back buffer or with Zen3dView set is not erased here.
    const bool clears = !m_backBuffer && !(m_properties & Zen3dView);
    if (clears && region)
        erase(*region, 0);
    else if (clears)
        erase(0);
    callExpose(region);
}

void ZenView::handleResize(const Zen2dRect& from, const Zen2dRect& to)
{
    if (m_shown)
        m_frameCorner.reset();
    // Reads m_frameCorner, so the reset above must come first. The old position stays only while
    // the view waits for its frame and either has a corner noted or was moved while hidden.
    if (!waitsForFrame() || !(m_frameCorner || m_movedWhileHidden)) // a maximised window gets its own place back
        m_position = to;
    m_width = to.w;
    m_height = to.h;
    if (m_backBuffer && (m_backBuffer->width() != m_width || m_backBuffer->height() != m_height)) {
        useBitmap(0);
        useBitmap(1);
    }
    // A mere move, say from x 10 to x 50 at the same size, calls nobody.
    if (from.w != to.w || from.h != to.h)
        callResize(from, to);
}

void ZenView::handleInput(const ZenEvent& event)
{
    callInput(event);
}

// Drops a decision while the same view is already in one of the same or a later step, for instance
// when a quit callback leads to another quit. An earlier step under way does not block a later
// one.
void ZenDecideOnce(ZenView* view, ZenDecision step, const std::function<void()>& decide)
{
    struct Pending {
        ZenWatch<ZenView> view;
        ZenDecision step;
    };
    static auto* const pending = new std::vector<Pending>; // the innermost decision is the last
    if (std::any_of(pending->begin(), pending->end(),
                    [=](const Pending& p) { return p.view.get() == view && p.step >= step; }))
        return;
    pending->push_back({ZenWatch<ZenView>(view), step});
    // May delete the view, so what follows touches only the list. Nested decisions have removed
    // their own entries by then, and the last one is ours again.
    decide();
    pending->pop_back();
}

void ZenView::handleQuit()
{
    ZenDecideOnce(this, ZenDecision::Taken, [this] { callQuit(); });
}

void ZenView::handleDestroy()
{
    callDestroy();
}
