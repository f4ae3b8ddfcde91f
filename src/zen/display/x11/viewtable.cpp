// The views of a director, by window.

#include "display/state.h"

#include <zen/view.h>

#include <cstring>

#include <X11/Xlib.h>

namespace {

// Walks the buckets in table order, so when several views pass the test, the one returned depends
// on the hashing and not on which was added first. The test must not add or remove views, because
// the walk goes on from the same item afterwards.
template<class Test>
ZenView* firstView(const ZenHashTable& views, Test test)
{
    for (unsigned long i = 0; i < views.bucketCount(); ++i)
        if (const ZenAList* bucket = views.bucket(i))
            for (const ZenAListItem* item = bucket->first; item; item = item->next)
                if (ZenView* view = static_cast<ZenView*>(item->value); test(view))
                    return view;
    return nullptr;
}

void* key(unsigned long window)
{
    return reinterpret_cast<void*>(window);
}

} // namespace

// Of two views that share a window, the first one has its events.
void ZenDirector::addView(ZenView* view)
{
    if (!m_state->views.get(key(view->drawable())))
        m_state->views.put(key(view->drawable()), view);
}

void ZenDirector::removeView(ZenView* view)
{
    // A later view on a shared window has no entry of its own, and must not take away that of the
    // first. The lookup needs the drawable the view was added with, so this has to run before the
    // drawable is reset.
    if (m_state->views.get(key(view->drawable())) == view)
        m_state->views.remove(key(view->drawable()));
}

// The view may be gone: only its address counts.
unsigned long ZenDirector::findView(ZenView* wanted) const
{
    return firstView(m_state->views, [&](const ZenView* view) { return view == wanted; }) != nullptr;
}

ZenView* ZenDirector::view(const char* name) const
{
    return firstView(m_state->views,
                     [&](const ZenView* view) { return name && view->name() && std::strcmp(view->name(), name) == 0; });
}

ZenView* ZenDirector::view(const Zen2dPoint& screenPosition) const
{
    Display* const display = m_state->display;
    const Window root = DefaultRootWindow(display);
    Window deepest = root, child = root;
    // Goes down one level per round, for example from the root to a frame and then to the view
    // inside it, until no child contains the point.
    while (child) {
        deepest = child;
        int x, y;
        if (!XTranslateCoordinates(display, root, deepest, screenPosition.x, screenPosition.y, &x, &y, &child))
            break;
    }
    // Null if the innermost window has no view, even when a window around it has one.
    return static_cast<ZenView*>(m_state->views.get(key(deepest)));
}

ZenCursor* ZenDirector::positionToCursor(ZenPosition position)
{
    static constexpr struct {
        int position;
        const char* name;
    } kCursors[] = {
        {ZenLeft, "left_side"},
        {ZenRight, "right_side"},
        {ZenTop, "top_side"},
        {ZenBottom, "bottom_side"},
        {ZenTop | ZenLeft, "top_left_corner"},
        {ZenBottom | ZenLeft, "bottom_left_corner"},
        {ZenTop | ZenRight, "top_right_corner"},
        {ZenBottom | ZenRight, "bottom_right_corner"},
        {ZenCross, "cross"},
        {ZenDotBox, "dotbox"},
    };
    // Corners match only as the exact combination of both sides; other values get the default
    // cursor.
    for (const auto& side : kCursors)
        if (side.position == position)
            return cursor(side.name);
    return defaultCursor();
}

const char* ZenDirector::systemName() const
{
    return "x11";
}

void* _ZenSystem = &_ZenSystem;

void* ZenGetSystem()
{
    return _ZenSystem;
}
