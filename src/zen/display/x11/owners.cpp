// Finds the window that a dialog belongs to. Window managers keep the dialog above this window.

#include "display/manager.h"
#include "display/state.h"

#include <zen/view.h>
#include <zen/watch.h>

#include <algorithm>
#include <set>

#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace {

// Asks the X server for the hint, so it also finds an owner that the application has set itself.
// Without a hint, None is looked up.
ZenView* ownerOf(const ZenView* view)
{
    Window owner = None;
    XGetTransientForHint(view->director()->display(), view->drawable(), &owner);
    return static_cast<ZenView*>(view->director()->state().views.get(reinterpret_cast<void*>(owner)));
}

bool belongsTo(const ZenView* view, const ZenView* other)
{
    std::set<const ZenView*> passed; // an application may have made windows own each other in a ring
    // A window belongs to itself. In a ring of A and B, a search for C passes both, meets A again
    // and ends with false.
    while (view && view != other && passed.insert(view).second)
        view = ownerOf(view);
    return view == other;
}

} // namespace

// The list runs from the least to the most recently used window. Removing the window first keeps
// it from being listed twice.
void ZenNoteUse(ZenView* window)
{
    auto& used = window->director()->state().usedWindows;
    std::erase_if(used, [=](const auto& u) { return !u || u.get() == window; });
    used.emplace_back(window);
}

void ZenAddUnusedWindow(ZenView* window)
{
    auto& used = window->director()->state().usedWindows;
    std::erase_if(used, [=](const auto& u) { return !u || u.get() == window; });
    // At the front, the window is the last choice of belongToUsedWindow, which searches from the
    // back.
    used.emplace(used.begin(), window);
}

void ZenView::endUse()
{
    const auto& used = m_director->state().usedWindows;
    // Has to be read before ZenAddUnusedWindow moves the window to the front. The list must not be
    // empty here.
    const bool wasLast = used.back().get() == this;
    ZenAddUnusedWindow(this);
    if (ZenView* const owner = wasLast ? ownerOf(this) : nullptr; owner && owner->isShown())
        ZenNoteUse(owner);
    // Shown windows that this one owns look for another owner. ZenView::hide has already marked
    // this window as hidden, so they can't choose it again.
    for (const auto& other : used)
        if (ZenView* const window = other.get(); window && window->isShown() && ownerOf(window) == this)
            window->belongToUsedWindow();
}

// Minimised windows are passed over, because some window managers would minimise the dialog with its owner.
void ZenView::belongToUsedWindow()
{
    if (m_ownerIsChosen)
        return;
    const auto& used = m_director->state().usedWindows;
    // Leaving out this window and those that belong to it prevents a ring. If C looks for an owner
    // in the list A, B, C and B belongs to C, it gets A.
    const auto owner = std::find_if(used.rbegin(), used.rend(), [this](const auto& known) {
        const ZenView* const window = known.get();
        return window && window->isShown() && !(window->properties() & ZenOverrideRedirect) && !window->isIconified() &&
               !belongsTo(window, this);
    });
    if (owner != used.rend())
        XSetTransientForHint(m_director->display(), m_drawable, ZenManagedWindow(owner->get()));
    else
        XDeleteProperty(m_director->display(), m_drawable, XA_WM_TRANSIENT_FOR);
}

void ZenView::setTopMost(ZenView* other)
{
    if (!m_drawable || !other || !other->drawable())
        return;
    XSetTransientForHint(m_director->display(), m_drawable, ZenManagedWindow(other));
    // From now on belongToUsedWindow leaves this owner alone.
    m_ownerIsChosen = true;
}

// With a frame of 4 on the left and right, a view at x 100 with width 200 gives x 96 and width
// 208. While the view has no frame of its own, that of its owner serves as an estimate for the
// size, and the position stays.
Zen2dRect ZenPlaceWithFrame(const ZenView* view)
{
    Zen2dRect place = view->bbox();
    std::optional<ZenFrameWidths> frame = ZenFrameAround(view);
    if (frame)
        place = {place.x - frame->left, place.y - frame->top, place.w, place.h};
    else if (const ZenView* const owner = ownerOf(view))
        frame = ZenFrameAround(owner);
    if (frame) {
        place.w += static_cast<unsigned int>(frame->left + frame->right);
        place.h += static_cast<unsigned int>(frame->top + frame->bottom);
    }
    return place;
}
