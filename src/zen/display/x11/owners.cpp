// Which window a dialog belongs to. Window managers keep it above that one.

#include "display/manager.h"
#include "display/state.h"

#include <zen/view.h>
#include <zen/watch.h>

#include <algorithm>
#include <set>
#include <vector>

#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace {

// Those that the user has typed or clicked in, the last one last.
std::vector<ZenWatch<ZenView>>& usedWindows()
{
    static auto* const all = new std::vector<ZenWatch<ZenView>>;
    return *all;
}

ZenView* ownerOf(const ZenView* view)
{
    Window owner = None;
    XGetTransientForHint(view->director()->display(), view->drawable(), &owner);
    return static_cast<ZenView*>(view->director()->state().views.get(reinterpret_cast<void*>(owner)));
}

bool belongsTo(const ZenView* view, const ZenView* other)
{
    std::set<const ZenView*> passed; // an application may have made a ring
    while (view && view != other && passed.insert(view).second)
        view = ownerOf(view);
    return view == other;
}

} // namespace

void ZenNoteUse(ZenView* view)
{
    while (view->parent())
        view = view->parent();
    auto& used = usedWindows();
    if (view->properties() & ZenOverrideRedirect || (!used.empty() && used.back().get() == view))
        return;
    std::erase_if(used, [=](const auto& window) { return !window || window.get() == view; });
    used.emplace_back(view);
}

void ZenEndUse(const ZenView* view)
{
    if (usedWindows().empty() || usedWindows().back().get() != view)
        return;
    if (ZenView* const owner = ownerOf(view))
        ZenNoteUse(owner);
}

// Some window managers would minimise a dialog together with its owner.
void ZenView::belongToUsedWindow()
{
    if (m_ownerIsChosen)
        return;
    const auto& used = usedWindows();
    const auto owner = std::find_if(used.rbegin(), used.rend(), [this](const auto& window) {
        return window && window->director() == m_director && window->isShown() && !window->isIconified() &&
               !belongsTo(window.get(), this);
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
    m_ownerIsChosen = true;
}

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
