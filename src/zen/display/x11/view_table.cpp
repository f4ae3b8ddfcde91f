// The views of a director, by window.

#include "display/state.h"
#include "display/x11/expected_error.h"
#include "display/x11/route.h"
#include "foundation/table_items.h"

#include <zen/view.h>

#include <cstring>

#include <X11/Xlib.h>
#include <X11/Xproto.h>

namespace {

void* key(unsigned long window)
{
    return reinterpret_cast<void*>(window);
}

} // namespace

// If two views share a window, the first one gets the events.
void ZenDirector::addView(ZenView* view)
{
    if (!m_state->views.get(key(view->drawable())))
        m_state->views.put(key(view->drawable()), view);
}

void ZenDirector::removeView(ZenView* view)
{
    if (m_state->views.get(key(view->drawable())) == view)
        m_state->views.remove(key(view->drawable()));
}

// Only compares addresses, since the view may be deleted already.
unsigned long ZenDirector::findView(ZenView* wanted) const
{
    return ZenFindItem(m_state->views, [=](const ZenAListItem& item) { return item.value == wanted; }) != nullptr;
}

ZenView* ZenDirector::view(const char* name) const
{
    const ZenAListItem* const found = ZenFindItem(m_state->views, [=](const ZenAListItem& item) {
        const char* const own = static_cast<const ZenView*>(item.value)->name();
        return name && own && std::strcmp(own, name) == 0;
    });
    return found ? static_cast<ZenView*>(found->value) : nullptr;
}

namespace {

constexpr int kMostSearches = 10;

// A window may vanish during the search, such as the frame of a dialog that has just been answered. Then the place
// belongs to what was below it, and the search begins again.
ZenView* innermost(const ZenDirector* director, Window outermost, const Zen2dPoint& place)
{
    Display* const display = director->display();
    const ZenExpectedError vanished(X_TranslateCoords);
    Window deepest = outermost, child = outermost;
    for (int searches = kMostSearches; child && searches;) {
        deepest = child;
        int x, y;
        if (!XTranslateCoordinates(display, DefaultRootWindow(display), deepest, place.x, place.y, &x, &y, &child)) {
            child = deepest == outermost ? None : outermost;
            --searches;
        }
    }
    return ZenViewOf(director, deepest);
}

} // namespace

ZenView* ZenViewIn(const ZenView* window, const Zen2dPoint& place)
{
    return innermost(window->director(), window->drawable(), place);
}

ZenView* ZenDirector::view(const Zen2dPoint& screenPosition) const
{
    return innermost(this, DefaultRootWindow(m_state->display), screenPosition);
}
