/*
 * Finds actors by their places in a tree of areas that are divided into quarters. An actor that
 * lies across the middle of an area stays there; the others go down. Adding, removing and looking
 * up follow the same way, given by the actor's box, so an actor must leave the tree before its box
 * changes and be added again afterwards. Searches choose quarters and boxes by place first and
 * then ask the actors themselves. Functions are called from a list gathered beforehand, not during
 * the walk.
 */
#include "foundation/place.h"
#include "stage/handles.h"
#include "stage/placed_actors.h"

#include <zen/indexed_set.h>
#include <zen/makeup.h>
#include <zen/outline.h>
#include <zen/report.h>

#include <climits>
#include <cmath>
#include <utility>
#include <vector>

// A place is divided when its number of actors reaches the capacity. Indexed sets use this one if
// they are given zero.
unsigned int ZenDefaultQuadtreeMax = 40;

// If set, add and remove do not look for the actor first. Callers must then make sure that they
// add no actor twice and remove none that is absent.
static int trustsCallers = 0;

void ZenSetOptimizeMode(int on)
{
    trustsCallers = on;
}

int ZenGetOptimizeMode()
{
    return trustsCallers;
}

namespace {

// The first four values are indices into Place::quarters, and None ends loops over them, so the
// order matters.
enum Quarter { LeftTop, RightTop, LeftBottom, RightBottom, None };

// The area of the tree doubles to reach an actor, so it may become larger than any rectangle.
struct Area {
    long long x = 0, y = 0, w = 0, h = 0;

    // All edges belong to the area, so an actor that ends exactly at the border does not make the
    // tree grow.
    bool contains(long long px, long long py) const { return x <= px && px <= x + w && y <= py && py <= y + h; }

    Zen2dRect toRect() const
    {
        // Limits the edges, not the size, so that an edge in range stays exact: x -3000000000 with
        // w 4000000000 gives the left edge -2147483648, and the right edge remains 1000000000.
        const auto inRange = [](long long edge) { return std::clamp<long long>(edge, INT_MIN, INT_MAX); };
        const long long left = inRange(x), top = inRange(y);
        return {static_cast<int>(left), static_cast<int>(top), inRange(x + w) - left, inRange(y + h) - top};
    }

    // Ends the dividing when many actors lie at the same place, which no quarter could separate.
    bool isSmallest() const { return w < 6 || h < 6; }

    Quarter quarterOf(const Zen2dRect& box) const // None if the box lies across the middle
    {
        const long long cx = x + w / 2, cy = y + h / 2;
        // Touching the middle is not lying across it. In an area from 0 to 100, a box from 40 to
        // 50 is left, one from 50 to 60 is right, and one from 40 to 60 gives None.
        const bool right = box.x >= cx, left = box.x + static_cast<long long>(box.w) <= cx;
        const bool across = box.y < cy && cy < box.y + static_cast<long long>(box.h);
        if (isSmallest() || across || (!left && !right))
            return None;
        if (box.y < cy)
            return right ? RightTop : LeftTop;
        return right ? RightBottom : LeftBottom;
    }

    Quarter quarterOf(const Zen2dPoint& point) const
    {
        if (isSmallest())
            return None;
        const bool left = point.x < x + w / 2;
        if (point.y < y + h / 2)
            return left ? LeftTop : RightTop;
        return left ? LeftBottom : RightBottom;
    }

    Area quarter(Quarter quarter) const
    {
        const bool right = quarter == RightTop || quarter == RightBottom;
        const bool bottom = quarter == LeftBottom || quarter == RightBottom;
        // The right and bottom quarters get the odd unit: a width of 101 becomes 50 and 51, so no
        // strip is left out.
        return {right ? x + w / 2 : x, bottom ? y + h / 2 : y, right ? w - w / 2 : w / 2, bottom ? h - h / 2 : h / 2};
    }
};

} // namespace

struct ZenQuadtree::Place {
    explicit Place(const Area& area) : area(area) {}

    const Place* placeFor(const Zen2dRect& box) const // null if this place does not exist yet
    {
        const Place* place = this;
        while (place && place->isSplit) {
            const Quarter quarter = place->area.quarterOf(box);
            // An actor across the middle can only be here, not further down.
            if (quarter == None)
                break;
            place = place->quarters[quarter].get();
        }
        return place;
    }

    void put(ZenActor* actor, const Zen2dRect& box, unsigned int capacity)
    {
        Place* place = this;
        for (;; place = &place->makeQuarter(place->area.quarterOf(box))) {
            // Each place on the way counts the actor, so the count of the root is that of the
            // whole tree.
            ++place->count;
            if (!place->isSplit || place->area.quarterOf(box) == None)
                break;
        }
        place->actors.append(actor, box);
        // With a capacity of 40, the 40th actor divides the place.
        if (!place->isSplit && place->count >= capacity && !place->area.isSmallest())
            place->split(capacity);
    }

    bool take(const ZenActor* actor, const Zen2dRect& box)
    {
        // Lowered on the way down, before it is known whether the actor is there. The caller must
        // have checked that, or know it.
        --count;
        const Quarter quarter = isSplit ? area.quarterOf(box) : None;
        if (quarter == None)
            return actors.remove(actor, box);
        std::unique_ptr<Place>& place = quarters[quarter];
        if (!place)
            return false;
        const bool taken = place->take(actor, box);
        // Empty quarters are dropped. Without any quarter, the place gathers actors again until it
        // reaches the capacity.
        if (!place->count) {
            place.reset();
            isSplit = std::any_of(std::begin(quarters), std::end(quarters), [](const auto& left) { return !!left; });
        }
        return taken;
    }

    void collect(std::vector<ZenActor*>& found) const
    {
        for (const ZenPlacedActors::Entry& entry : actors.entries())
            if (entry.actor)
                found.push_back(entry.actor);
        for (const std::unique_ptr<Place>& quarter : quarters)
            if (quarter)
                quarter->collect(found);
    }

    template<class Touches, class Test>
    void collect(std::vector<ZenActor*>& found, const Zen2dRegion& region, Touches touches, Test test) const
    {
        const Zen2dRect whole = area.toRect();
        // Everything in a place that lies wholly in the region is taken without a test. This saves
        // most of the work when a large part is redrawn.
        if (region.contains(whole))
            return collect(found);
        if (!region.intersects(whole))
            return;
        actors.apply(touches, [&](ZenActor* actor) {
            if (test(actor))
                found.push_back(actor);
        });
        for (const std::unique_ptr<Place>& quarter : quarters)
            if (quarter)
                quarter->collect(found, region, touches, test);
    }

    // A line can be hit from beside it, even across the border of a quarter. The quarter that contains the point comes
    // first.
    template<class Touches, class Test>
    ZenActor* first(const Zen2dPoint& point, const ZenPlacedActors::Area& near, Touches touches, Test test) const
    {
        // Actors kept at this place come before those in its quarters, whatever the order in which
        // they were added.
        ZenActor* found = actors.first(touches, test);
        const Quarter own = area.quarterOf(point);
        if (!found && own != None && quarters[own])
            found = quarters[own]->first(point, near, touches, test);
        // The other quarters are asked only if the surroundings of the point reach into them, and
        // only until an actor is found.
        for (int i = LeftTop; i < None && !found; ++i)
            if (i != own && quarters[i] && near.touches(quarters[i]->area.toRect()))
                found = quarters[i]->first(point, near, touches, test);
        return found;
    }

    Area area;
    std::unique_ptr<Place> quarters[4];
    ZenPlacedActors actors; // actors that fit into no quarter, or all actors before the split
    unsigned int count = 0; // including the quarters
    // Also true if all actors lie across the middle and no quarter exists. Otherwise each further
    // actor would divide the place again.
    bool isSplit = false;

private:
    Place& makeQuarter(Quarter quarter) // if it is missing
    {
        std::unique_ptr<Place>& place = quarters[quarter];
        if (!place)
            place = std::make_unique<Place>(area.quarter(quarter));
        return *place;
    }

    void split(unsigned int capacity)
    {
        isSplit = true;
        // The list is taken out first, because actors across the middle go back into it. The count
        // stays, since all of them remain at or below this place; a quarter that gets too many is
        // divided in turn.
        const ZenPlacedActors all = std::exchange(actors, {});
        for (const ZenPlacedActors::Entry& entry : all.entries()) {
            if (!entry.actor)
                continue;
            const Zen2dRect box = entry.actor->bbox2d(nullptr);
            const Quarter quarter = area.quarterOf(box);
            if (quarter == None)
                actors.append(entry.actor, box);
            else
                makeQuarter(quarter).put(entry.actor, box, capacity);
        }
    }
};

// The rectangle is only where the tree starts, as add enlarges the area when an actor lies
// outside.
ZenQuadtree::ZenQuadtree(unsigned int capacity, Zen2dRect* rect) :
    m_root(std::make_unique<Place>(rect ? Area{rect->x, rect->y, rect->w, rect->h}
                                        : Area{-100000, -100000, 200000, 200000})),
    m_capacity(capacity)
{
}

ZenQuadtree::~ZenQuadtree() = default;

Zen2dRect ZenQuadtree::rect() const
{
    return m_root->area.toRect();
}

unsigned int ZenQuadtree::count() const
{
    return m_root->count;
}

unsigned long ZenQuadtree::add(ZenActor* actor)
{
    const Zen2dRect box = actor->bbox2d(nullptr);
    if (!trustsCallers && insideP(actor)) {
        return static_cast<unsigned long>(ZenError("Quadtree::add: %s [%d %d %d %d] Already in quadtree\n",
                                                   actor->className(), box.x, box.y, static_cast<int>(box.w),
                                                   static_cast<int>(box.h)));
    }
    const long long right = box.x + static_cast<long long>(box.w), bottom = box.y + static_cast<long long>(box.h);
    // Stretching a divided area would move its middle, and actors would no longer be where their
    // boxes lead. So a divided root grows by doubling, once for each of two opposite corners,
    // while an undivided one is simply stretched: from -100000 to 100000, a box that ends at
    // 150010 makes it 250010 wide.
    if (m_root->isSplit) {
        growTo(box.x, box.y);
        growTo(right, bottom);
    } else {
        Area& area = m_root->area;
        const long long x = std::min<long long>(area.x, box.x), y = std::min<long long>(area.y, box.y);
        area = {x, y, std::max(area.x + area.w, right) - x, std::max(area.y + area.h, bottom) - y};
    }
    const Zen2dRect painted = actor->paintedBox(nullptr);
    // The farthest that an added actor paints beyond its box, on any side: a box at x 10 painted
    // from x 7 gives 3. Removing actors does not lower it, so searches may look a little too far,
    // but not too near.
    m_reach = std::max({m_reach, box.x - painted.x, box.y - painted.y, painted.right() - box.right(),
                        painted.bottom() - box.bottom()});
    m_root->put(actor, box, m_capacity);
    return 1;
}

// The area doubles towards the point until it contains the point. The old root becomes a quarter of the new one.
void ZenQuadtree::growTo(long long x, long long y)
{
    const bool toLeft = m_root->area.x >= x, upwards = m_root->area.y >= y;
    // An area from 0 to 100 that must reach 250 becomes 200 wide, then 400.
    while (!m_root->area.contains(x, y)) {
        const Area& old = m_root->area;
        auto root = std::make_unique<Place>(
            Area{toLeft ? old.x - old.w : old.x, upwards ? old.y - old.h : old.y, 2 * old.w, 2 * old.h});
        // The new root must count the actors it takes over, and be divided, or searches by box
        // would not go down to them.
        root->count = m_root->count;
        root->isSplit = true;
        root->quarters[upwards ? (toLeft ? RightBottom : LeftBottom) : (toLeft ? RightTop : LeftTop)] =
            std::move(m_root);
        m_root = std::move(root);
    }
}

unsigned long ZenQuadtree::remove(ZenActor* actor)
{
    const Zen2dRect box = actor->bbox2d(nullptr);
    if (!trustsCallers && !insideP(actor)) {
        return static_cast<unsigned long>(ZenError("Quadtree::remove: Object %s [%d %d %d %d] not in quadtree \n",
                                                   actor->className(), box.x, box.y, static_cast<int>(box.w),
                                                   static_cast<int>(box.h)));
    }
    return m_root->take(actor, box);
}

unsigned long ZenQuadtree::insideP(const ZenActor* actor) const
{
    const Zen2dRect box = actor->bbox2d(nullptr);
    // Looks only where the actor's present box leads, which is quick but misses an actor whose box
    // has changed.
    const Place* const place = m_root->placeFor(box);
    return place && place->actors.holds(actor, box);
}

void ZenQuadtree::empty(unsigned long del)
{
    // The tree is already empty, with the same area, when the actors are deleted, so nothing that
    // happens meanwhile meets the old places. Without del, the actors live on outside the tree.
    const std::unique_ptr<Place> old = std::exchange(m_root, std::make_unique<Place>(m_root->area));
    if (!del)
        return;
    std::vector<ZenActor*> actors;
    old->collect(actors);
    for (const ZenActor* actor : actors)
        delete actor;
}

void ZenQuadtree::apply(void (*function)(ZenActor*, void*), void* data) const
{
    // The function may add or take out actors, because it does not run while the places are being
    // walked.
    std::vector<ZenActor*> actors;
    m_root->collect(actors);
    for (ZenActor* actor : actors)
        function(actor, data);
}

template<class Test>
void ZenQuadtree::apply(const Zen2dRegion& region, const Zen2dRegion& clip, void (*function)(ZenActor*, void*),
                        void* data, const Zen2dMatrix* matrix, Test test) const
{
    // The region decides about whole quarters, while these places, made from the clip, sort out
    // single boxes before the costlier test. The region must therefore be in the coordinates of
    // the tree and the clip in those of the window.
    const Zen2dRegion places = placesOf(clip, matrix);
    const std::vector<ZenPlacedActors::Area> near(&places.rectangle(0), &places.rectangle(0) + places.count);
    const auto touches = [&near](const ZenPlacedActors::Area& box) {
        return std::any_of(near.begin(), near.end(),
                           [&](const ZenPlacedActors::Area& area) { return area.touches(box); });
    };
    std::vector<ZenActor*> actors;
    m_root->collect(actors, region, touches, test);
    for (ZenActor* actor : actors)
        function(actor, data);
}

void ZenQuadtree::applyIntersect(const Zen2dRegion& region, const Zen2dRegion& clip, void (*function)(ZenActor*, void*),
                                 void* data, const Zen2dMatrix* matrix) const
{
    apply(region, clip, function, data, matrix,
          [&](const ZenActor* actor) { return actor->intersects2d(clip, matrix) != 0; });
}

void ZenQuadtree::applyInside(const Zen2dRegion& region, const Zen2dRegion& clip, void (*function)(ZenActor*, void*),
                              void* data, const Zen2dMatrix* matrix) const
{
    apply(region, clip, function, data, matrix,
          [&](const ZenActor* actor) { return actor->inside2d(clip, matrix) != 0; });
}

ZenActor* ZenQuadtree::contains(const Zen2dPoint& point, const Zen2dPoint& windowPoint, const Zen2dMatrix* matrix) const
{
    // The point becomes a rectangle without size and then grows by the reach, so that a line is
    // found from beside it. The tree is searched with places, but the actors are asked with the
    // window point and the matrix.
    const ZenPlacedActors::Area near = placesOf(Zen2dRect(windowPoint.x, windowPoint.y, 0, 0), matrix);
    const auto touches = [&near](const ZenPlacedActors::Area& box) { return near.touches(box); };
    const auto test = [&](const ZenActor* actor) { return actor->contains2d(windowPoint, matrix) != 0; };

    return m_root->first(point, near, touches, test);
}

// Handles, wide lines and the tolerance of thin lines reach beyond an actor's box. With a matrix, the result is larger
// by one unit, because rounding loses up to one unit, which may be many pixels.
Zen2dRect ZenQuadtree::placesOf(const Zen2dRect& part, const Zen2dMatrix* matrix) const
{
    // Added in window units, before the matrix is undone. The root is rounded up: a tolerance of
    // 10 has the root 3.16 and adds 4.
    const int reach = m_reach + kHandleReach + static_cast<int>(std::ceil(std::sqrt(ZenGetDeltaLine())));
    return ZenAreaShownIn(part.grown(reach), matrix).grown(matrix != nullptr);
}

Zen2dRegion ZenQuadtree::placesOf(const Zen2dRegion& clip, const Zen2dMatrix* matrix) const
{
    Zen2dRegion region;
    // Each rectangle is turned back and grown by itself, so an empty clip gives an empty region.
    for (unsigned short i = 0; i < clip.count; ++i)
        region.extendBy(placesOf(clip.rectangle(i), matrix));
    return region;
}
