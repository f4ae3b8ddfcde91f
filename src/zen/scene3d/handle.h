#pragma once

#include "scene3d/seen.h"

#include <zen/dragger.h>
#include <zen/makeup.h>

#include <algorithm>
#include <cmath>

class ZenActor;

// The handles of the box around an actor: one at each of the eight corners, and two on each axis.
constexpr unsigned int kBoxHandles = 14;
void ZenPlaceBoxHandles(const Zen3dVolume& box, Zen3dPoint* handles);

// The makeup of an actor's handles, which is that of its scene. Of several scenes, the one with the largest handles.
const ZenMakeUp* ZenHandleMakeUp(const ZenActor* actor);

// Whether the scene shows a handle of the actor there that can be dragged.
bool ZenHasHandleAt(const ZenActor* actor, const Zen2dPoint& point, const ZenScene* scene);

// Handles behind the viewer cannot be seen, although a matrix mirrors their places into the window.
inline bool ZenIsBeforeViewer(const Zen3dPoint& place, const Zen3dMatrix* toScreen)
{
    Zen4dPoint seen = place.to4dPoint();
    if (toScreen)
        toScreen->apply(seen);
    return seen.w > 0;
}

// Searches the handle under the pointer, and prepares the dragger for this handle.
class ZenHandleSearch {
public:
    ZenHandleSearch(const ZenMakeUp* makeUp, const Zen2dPoint& pointer, const Zen3dMatrix* toScreen,
                    const Zen3dMatrix* fromScreen) :
        m_size(makeUp->markerSize()),
        m_pointer(pointer), m_toScreen(toScreen), m_fromScreen(fromScreen)
    {
    }

    Zen3dPoint seen(Zen3dPoint place) const
    {
        if (m_toScreen)
            m_toScreen->apply(place);
        return place;
    }

    bool hits(const Zen3dPoint& handle) const
    {
        if (!ZenIsBeforeViewer(handle, m_toScreen))
            return false;
        const Zen2dPoint place = ZenPixelOf(seen(handle));
        return Zen2dRect(place.x - static_cast<int>(m_size.w / 2), place.y - static_cast<int>(m_size.h / 2),
                         m_size.w - 1, m_size.h - 1)
                   .contains(m_pointer) != 0;
    }

    // For a handle that is dragged along the line to another one. When both are at the same place on the screen, the
    // pointer cannot say where on the line the handle should be: such a handle is never hit.
    bool hits(const Zen3dPoint& handle, const Zen3dPoint& other) const
    {
        const Zen3dVector way = seen(other) - seen(handle);
        return hits(handle) && std::max(std::fabs(way.x), std::fabs(way.y)) >= static_cast<float>(m_size.w);
    }

    Zen3dDragger* grab(Zen3dDragger* dragger, ZenPosition position, long index, const Zen3dPoint& handle) const
    {
        dragger->toScreen = m_toScreen;
        dragger->fromScreen = m_fromScreen;
        dragger->position = position;
        dragger->index = index;
        dragger->vertex = handle;
        dragger->depth = seen(handle).z;
        return dragger;
    }

    Zen3dDragger* grab(Zen3dLineDragger* line, ZenPosition position, long index, const Zen3dPoint& handle,
                       const Zen3dPoint& fixedEnd) const
    {
        line->handleEnd = handle;
        line->fixedEnd = fixedEnd;
        line->handleEndOnScreen = seen(handle);
        line->fixedEndOnScreen = seen(fixedEnd);
        line->span = Zen3dVolume(fixedEnd, {});
        line->span.extendBy(handle);
        return grab(line, position, index, handle);
    }

private:
    const Zen2dRect m_size;
    const Zen2dPoint m_pointer;
    const Zen3dMatrix* const m_toScreen;
    const Zen3dMatrix* const m_fromScreen;
};
