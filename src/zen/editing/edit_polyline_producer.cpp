/*
 * Lets the user move, insert and remove the points of a polyline, on a stage or in a scene.
 * press() finds or inserts a point and keeps the polyline and index in m_current and m_index;
 * drags pass through follow(), which stores the new place and an outline, and the release hands
 * the place to moveTo(). Changes go through the activate, cut and remove methods, which work on
 * either kind of polyline through shared templates. Since the application may delete things during
 * such calls, the code asks again afterwards whether the producer and the polyline are still
 * there.
 */
#include "editing/gesture.h"
#include "stage/handles.h"

#include <zen/director.h>
#include <zen/polyline.h>
#include <zen/polyline3d.h>
#include <zen/polyline_producers.h>
#include <zen/report.h>

#include <algorithm>

namespace {

// The cast is unchecked: the actor must have been found by polylineClass() and the producer must
// work on a stage. solid() needs a scene in the same way.
Zen2dPolyline* flat(ZenActor* polyline)
{
    return static_cast<Zen2dPolyline*>(polyline);
}

Zen3dPolyline* solid(ZenActor* polyline)
{
    return static_cast<Zen3dPolyline*>(polyline);
}

template<class Polyline>
bool hasPoint(const Polyline* polyline, long index)
{
    return index >= 0 && index < static_cast<long>(polyline->count());
}

template<class Polyline, class Point>
void movePoint(ZenCast* cast, Polyline* polyline, long index, const Point& point)
{
    // The index may come from an earlier event, and the polyline may have lost points since then.
    // Such a move is ignored.
    if (!hasPoint(polyline, index))
        return;
    const ZenContentsBracket bracket(cast);
    polyline->setPoint(static_cast<unsigned int>(index), point);
}

// The index that a new point in a part of the line gets. A part of an open line has the index of the point where it
// begins, a part of a filled polyline the index of the point where it ends.
long indexInside(const Zen2dPolyline* polyline, long part)
{
    // Between points 1 and 2, an open line has part 1 and the new point gets index 2; a filled
    // polyline has part 2, and the new point gets index 2 as well.
    return polyline->filled() ? part : part + 1;
}

long indexInside(const Zen3dPolyline*, long part)
{
    return part + 1;
}

template<class Polyline, class Point>
void insertPoint(ZenCast* cast, Polyline* polyline, long part, const Point& point)
{
    if (!hasPoint(polyline, part))
        return;
    const ZenContentsBracket bracket(cast);
    polyline->add(point, static_cast<int>(indexInside(polyline, part)));
}

template<class Polyline>
void removePoint(ZenCast* cast, Polyline* polyline, long index)
{
    if (!hasPoint(polyline, index))
        return;
    std::vector points(polyline->points(), polyline->points() + polyline->count());
    // A line needs two points, so the last two cannot be removed; the bell tells the user.
    if (points.size() == 2)
        return cast->director()->bell(0);
    points.erase(points.begin() + index);
    const ZenContentsBracket bracket(cast);
    polyline->setPoints(static_cast<unsigned int>(points.size()), points.data(), 0);
}

} // namespace

ZenEditPolylineProducer::ZenEditPolylineProducer(ZenStage* stage, ZenProducer* previous) : ZenProducer(stage, previous)
{
}

ZenEditPolylineProducer::ZenEditPolylineProducer(ZenScene* scene, ZenProducer* previous) : ZenProducer(scene, previous)
{
}

unsigned long ZenEditPolylineProducer::input(const ZenEvent& event)
{
    const ZenFeedbackScope scope;
    // Comes before the events are told apart, so that none of them works on a polyline that has
    // gone.
    if (isEditing() && !isHere(m_current.get()))
        stop();

    switch (event.type) {
    case ZenButtonDown:
        stop(); // in case the last release was lost
        return ZenShowFeedback(this) ? press(event) : 1;
    case ZenButtonDragged: {
        if (!isEditing())
            return 0;
        {
            // The block ends this change of the feedback before moveTo() alters the polyline.
            const ZenFeedbackChange change(this);
            m_pointer = {event.x, event.y};
            follow(placeUnder(event));
        }
        if (live && ZenShowFeedback(this) && isHere(m_current.get()))
            moveTo(m_current.get(), m_index, m_place);
        return 1;
    }
    case ZenButtonUp: {
        if (!isEditing())
            return 0;
        // Copies, because stop() clears both members before the move is made.
        const ZenWatch<ZenActor> polyline(m_current);
        const long index = m_index;
        // The pointer may have moved since the last drag.
        const bool isElsewhere = stage() && m_pointer != Zen2dPoint(event.x, event.y);
        // A release at the last known position keeps m_place. A mere click on a handle therefore
        // leaves the point where it was and does not pull it to the grid.
        const ZenPointedPlace place = isElsewhere ? placeUnder(event) : m_place;
        stop();
        if (ZenShowFeedback(this) && isHere(polyline.get()))
            moveTo(polyline.get(), index, place);
        return 1;
    }
    case ZenPointerMoved:
        // A motion without a button means that the drag is over, even if its release was lost.
        stop();
        return showPlace(event);
    case ZenKeyDown:
        return event.code == removeKey ? removeUnder(event) : 0;
    default:
        return 0;
    }
}

// A point that is inserted here can be dragged at once.
unsigned long ZenEditPolylineProducer::press(const ZenEvent& event)
{
    // The cut methods below may end in the deletion of this producer; no member may be touched
    // before this has been asked.
    const ZenWatch<ZenProducer> exists(this);
    if (event.code & cutButtons && event.count < 2) { // a double click inserts one point
        ZenActor* const polyline = actorUnder(event, polylineClass());
        if (!polyline)
            return 0;
        // Any other polyline under the pointer gets no new point, and the press goes on to look
        // for a handle.
        if (polyline->isSelected() && polyline->isResizeable()) {
            const long part = partUnder(event, polyline);
            if (part == -1)
                return 0;
            // Must be set before count(), which reads the polyline from it.
            m_current = polyline;
            const long before = count();
            if (stage())
                cut2d(flat(polyline), part, ZenPointed(stage(), event));
            else
                cut3d(solid(polyline), part, placeOnLine(event, polyline));
            if (exists && isHere(m_current.get()) && count() > before) // the application may refuse the point
                m_index = stage() ? indexInside(flat(polyline), part) : indexInside(solid(polyline), part);
        }
    }
    if (!exists || !cast())
        return 1;
    const bool inserts = isEditing();
    if (!inserts) {
        const ZenGrabbed grabbed =
            event.code & (moveButtons | cutButtons) ? ZenGrab(this, event, polylineClass()) : ZenGrabbed();
        // A handle with a negative index stands for no point, so its actor is not kept.
        m_current = grabbed.index < 0 ? nullptr : grabbed.actor;
        m_index = grabbed.index;
        if (!isEditing())
            return 0;
    }
    m_pointer = {event.x, event.y};
    // In a scene the point keeps this depth on the screen for the whole drag, because the pointer
    // gives only two coordinates.
    m_depth = stage() ? 0 : seenInSpace(placeOf(m_index).inWorld).z;
    follow(inserts && stage() ? placeUnder(event) : placeOf(m_index)); // the new point goes on to the grid
    // follow() leaves the outline empty if the index is past the last point; then there is nothing
    // to drag.
    if (m_outline.empty()) {
        m_index = -1;
        return 0;
    }
    setCursor(director()->positionToCursor(ZenCross));
    expose();
    return 1;
}

unsigned long ZenEditPolylineProducer::showPlace(const ZenEvent& event)
{
    // A handle goes before the line below it, so the cursor announces a move there and not a cut.
    const bool isOnHandle = bool(ZenGrab(this, event, polylineClass()));
    ZenActor* const polyline = isOnHandle ? nullptr : actorUnder(event, polylineClass());
    const bool isOnLine = polyline && polyline->isSelected();
    const long part = isOnLine ? partUnder(event, polyline) : -1;
    // A part of -1 means that the pointer is on no part. The event still counts as used on a
    // selected line that cannot be cut here.
    const bool canCut = isOnLine && (stage() ? hasPoint(flat(polyline), part) : part != -1);
    setCursor(isOnHandle ? director()->positionToCursor(ZenCross)
              : canCut   ? director()->positionToCursor(ZenDotBox)
                         : nullptr);
    return isOnHandle || isOnLine;
}

unsigned long ZenEditPolylineProducer::removeUnder(const ZenEvent& event)
{
    const ZenGrabbed grabbed = ZenGrab(this, event, polylineClass());
    if (!grabbed)
        return 0;
    const ZenWatch<ZenActor> polyline(grabbed.actor);
    // Any feedback is finished before the points change. The key counts as used even if the
    // polyline has gone meanwhile.
    if (!ZenFinish(this) || !isHere(polyline.get()))
        return 1;
    if (stage())
        remove2d(flat(polyline.get()), grabbed.index);
    else
        remove3d(solid(polyline.get()), grabbed.index);
    return 1;
}

const char* ZenEditPolylineProducer::polylineClass() const
{
    return stage() ? "Zen2dPolyline" : "Zen3dPolyline";
}

long ZenEditPolylineProducer::partUnder(const ZenEvent& event, ZenActor* polyline) const
{
    const Zen2dPoint pointer(event.x, event.y);
    return stage() ? getCutIndex(flat(polyline), pointer, toStage()) : getCutIndex(solid(polyline), pointer);
}

long ZenEditPolylineProducer::getCutIndex(Zen2dPolyline* polyline, const Zen2dPoint& point,
                                          const Zen2dMatrix* matrix) const
{
    return polyline->partUnder(point, matrix);
}

// Fills only the half of the place that fits the producer, the stage point or the point in space.
// In a scene it reads m_current, which must be set.
ZenPointedPlace ZenEditPolylineProducer::placeUnder(const ZenEvent& event) const
{
    return stage() ? ZenPointedPlace{ZenPointedOnGrid(stage(), event), {}}
                   : ZenPointedPlace{{}, placeInSpace(event, m_current.get(), m_depth)};
}

long ZenEditPolylineProducer::count() const
{
    return stage() ? flat(m_current.get())->count() : solid(m_current.get())->count();
}

ZenPointedPlace ZenEditPolylineProducer::placeOf(long index) const
{
    // An index past the end gives an empty place; a negative one must not be passed.
    if (index >= count())
        return {};
    return stage() ? ZenPointedPlace{flat(m_current.get())->points()[index], {}}
                   : ZenPointedPlace{{}, solid(m_current.get())->points()[index]};
}

Zen2dPoint ZenEditPolylineProducer::seen(const ZenPointedPlace& place) const
{
    return stage() ? ZenTransformed(place.onStage, toStage()) : seenInSpace(place.inWorld).to2dPoint();
}

// Remembers the outline as it is drawn, because the polyline may change before the outline is erased.
void ZenEditPolylineProducer::follow(const ZenPointedPlace& place)
{
    m_place = place;
    m_outline.clear();
    if (m_index >= count()) {
        ZenError("ZenEditPolylineProducer::%s : Internal error.\n", stage() ? "expose2d" : "expose3d");
        return;
    }
    // The outline is the moved point with its neighbours, as far as they exist: points 1, 2 and 3
    // for index 2 of 5, but 0 and 1 for index 0.
    for (long i = std::max(m_index - 1, 0l); i < std::min(m_index + 2, count()); ++i)
        m_outline.push_back(seen(i == m_index ? place : placeOf(i)));
}

void ZenEditPolylineProducer::expose2d(const Zen2dRegion* region)
{
    // With `live`, the polyline itself follows the pointer and needs no outline. Two points are
    // the least that the lines below can use.
    if (!isEditing() || live || m_outline.size() < 2)
        return;
    const ZenDrawingScope drawing(stage(), region);
    const ZenMakeUp* const ghost = stage()->ghostMakeUp();
    stage()->polyLine(ghost, static_cast<unsigned int>(m_outline.size()), m_outline.data(), 0, nullptr);
    // The moved point comes first in the outline if its index is 0, and otherwise second, after
    // its neighbour.
    stage()->rectangle(ghost, ZenHandleAt(m_outline[m_index > 0]), 1, nullptr);
}

void ZenEditPolylineProducer::stop()
{
    if (!isEditing())
        return;
    const ZenFeedbackScope scope;
    // Has to come before the members are cleared, since expose2d() does nothing when no point is
    // being edited.
    expose();
    m_current = nullptr;
    m_index = -1;
    setCursor(nullptr);
}

void ZenEditPolylineProducer::abort()
{
    stop();
    setCursor(nullptr); // stop() leaves the cursor that showPlace() has set
}

void ZenEditPolylineProducer::init()
{
    stop();
}

const char* ZenEditPolylineProducer::className() const
{
    return "EditPolyline";
}

void ZenEditPolylineProducer::moveTo(ZenActor* polyline, long index, const ZenPointedPlace& place)
{
    // The place has only one valid half, so the choice here must be the same as in placeUnder()
    // and placeOf().
    if (stage())
        activate2d(flat(polyline), index, place.onStage);
    else
        activate3d(solid(polyline), index, place.inWorld);
}

void ZenEditPolylineProducer::activate2d(Zen2dPolyline* polyline, long index, const Zen2dPoint& point)
{
    movePoint(cast(), polyline, index, point);
}

void ZenEditPolylineProducer::activate3d(Zen3dPolyline* polyline, long index, const Zen3dPoint& point)
{
    movePoint(cast(), polyline, index, point);
}

void ZenEditPolylineProducer::cut2d(Zen2dPolyline* polyline, long cutIndex, const Zen2dPoint& point)
{
    // An index that is not a point of the polyline changes nothing; press() notices this because
    // the count has not grown.
    insertPoint(cast(), polyline, cutIndex, point);
}

void ZenEditPolylineProducer::cut3d(Zen3dPolyline* polyline, long cutIndex, const Zen3dPoint& point)
{
    insertPoint(cast(), polyline, cutIndex, point);
}

void ZenEditPolylineProducer::remove2d(Zen2dPolyline* polyline, long index)
{
    removePoint(cast(), polyline, index);
}

void ZenEditPolylineProducer::remove3d(Zen3dPolyline* polyline, long index)
{
    removePoint(cast(), polyline, index);
}
