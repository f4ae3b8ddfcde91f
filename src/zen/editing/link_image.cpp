/*
 * Draws a link as a line between the boxes of two actors, with an arrow head if it is oriented,
 * and keeps it attached to them. Each link holds two End records. The ends that meet at one actor
 * form a doubly linked list, whose head is a user property of that actor, and meet() is what
 * changes these lists. The line itself is not stored: drawing, box and hit test compute it anew
 * through route(). If an end is null the route is empty, and the link is invisible.
 */
#include "editing/link_routes.h"
#include "stream/items.h"

#include <zen/canvas.h>
#include <zen/link_image.h>
#include <zen/makeup.h>
#include <zen/outline.h>
#include <zen/report.h>
#include <zen/stage.h>
#include <zen/stream.h>
#include <zen/table.h>

#include <algorithm>
#include <ostream>

static zeninitZenLinkImage registration("ZenLinkImage", "ZenActor");

namespace {

// How deep the search for an end is. Links may end at other links, and each level may double the work.
int routeLevel = 0;

const ZenKey* endsKey()
{
    static const ZenKey* const key = ZenGetKey("P_ends", 1);
    return key;
}

} // namespace

ZenLinkImage::ZenLinkImage(ZenDirector* director, ZenActor* from, ZenActor* to, unsigned long oriented, float position,
                           ZenMakeUp* makeUp) :
    ZenActorClass(director, makeUp),
    m_oriented(oriented), m_position(position)
{
    connect(from, to);
}

ZenLinkImage::ZenLinkImage(const ZenLinkImage& other) :
    ZenActorClass(other), m_oriented(other.m_oriented), m_position(other.m_position)
{
    connect(other.from(), other.to());
}

void ZenLinkImage::connect(ZenActor* from, ZenActor* to)
{
    meet(m_from, from);
    meet(m_to, to);
    setResizeable(0);
    setMoveable(0);
    setProperty(ZenLinkFlag);
}

ZenLinkImage::ZenLinkImage(ZenIStream& in) : ZenActorClass(in), m_oriented(0), m_position(0)
{
    setProperty(ZenLinkFlag); // ZenActor ignores this flag in files, so that only links have it
    in >> m_oriented >> m_position;
    m_position = std::clamp(m_position, -1.0f, 2.0f); // an arrow further off may lie outside the range of coordinates
    if (ZenIsLacking(in))
        return;
    const std::string key = ZenReadWord(in.in());
    if (key != "fromTo") {
        ZenError("ZenLinkImage : Bad key (%s %s) \n", key.c_str(), "fromTo");
        return;
    }
    // The order is that of write(). A link that has returned before this point has no ends and
    // shows nothing.
    meet(m_from, in.readIndex());
    meet(m_to, in.readIndex());
}

ZenLinkImage::~ZenLinkImage()
{
    // The link leaves its container while its ends are still set, because stages and theaters find
    // it by them.
    leaveContainer();
    meet(m_from, nullptr);
    meet(m_to, nullptr);
}

void ZenLinkImage::write(ZenOStream& out) const
{
    ZenActor::write(out);
    out.writeComments("ZenLinkImage class ...", 1);
    out << m_oriented << m_position;
    out.out() << out.tabulation() << "fromTo\t";
    out.writeIndex(from());
    out.writeIndex(to());
    out.out() << '\n';
}

void ZenLinkImage::map(void (*function)(ZenActor*, void*), void* data)
{
    for (ZenActor* end : {from(), to()})
        if (end)
            function(end, data);
}

void ZenLinkImage::mapReferences(void (*function)(ZenActor*, void*), void* data)
{
    map(function, data);
}

// Moves an end from the list of its present actor to the head of the list of another; either actor
// may be null. An end without a previous one is the head, so its removal has to store the next end
// in the property. If the list is B, A and B goes, A becomes the head and its previous end is
// null.
void ZenLinkImage::meet(End& end, ZenActor* actor)
{
    if (end.actor) {
        if (end.next)
            end.next->previous = end.previous;
        if (end.previous)
            end.previous->next = end.next;
        else
            end.actor->setUserProperty(endsKey(), end.next);
    }
    // The head is read after the end has left its old list. Read earlier, it could be this same
    // end, which would then be its own successor.
    end = {this, actor, nullptr, endsAt(actor)};
    if (end.next)
        end.next->previous = &end;
    if (actor)
        actor->setUserProperty(endsKey(), &end);
}

ZenLinkImage::End* ZenLinkImage::endsAt(const ZenActor* actor)
{
    return actor ? static_cast<End*>(actor->getUserProperty(endsKey())) : nullptr;
}

// Hooks of the stage may delete any of the links.
void ZenLinkImage::leave(ZenActor* actor)
{
    // The head is fetched anew in each round, since removing one link may delete others in the
    // list as well.
    while (End* const end = endsAt(actor)) {
        ZenLinkImage* const link = end->link;
        if (ZenCast* const cast = link->home()) // the actor itself may be in no cast, but in an indexed set
            cast->remove(link, 0);
        // An end that is still the head belongs to a link that still exists, so it is detached
        // here. Otherwise the loop would meet it again without end.
        if (endsAt(actor) == end)
            link->meet(*end, nullptr);
    }
}

void ZenLinkImage::setFrom(ZenActor* actor)
{
    reconnect(m_from, actor);
}

void ZenLinkImage::setTo(ZenActor* actor)
{
    reconnect(m_to, actor);
}

// Stages and theaters find links by their ends, so the link is taken out before an end changes.
void ZenLinkImage::reconnect(End& end, ZenActor* actor)
{
    if (actor == end.actor)
        return;
    ZenCast* const cast = home();
    beginDrawing(1);
    if (cast)
        cast->removeLink(this);
    meet(end, actor);
    if (cast)
        cast->addLink(this);
    flushDrawing(1);
}

void ZenLinkImage::setOriented(unsigned long oriented)
{
    change(m_oriented, oriented);
}

void ZenLinkImage::setPosition(float position)
{
    change(m_position, position);
}

// An end that is a link itself comes back here through bbox2d, and routeLevel counts this nesting.
// Links that end at each other would recurse for ever; at mostLevels the search fails instead and
// the route is empty.
bool ZenLinkImage::findEnds(Zen2dRect& from, Zen2dRect& to, const Zen2dMatrix* matrix) const
{
    if (!this->from() || !this->to() || routeLevel == mostLevels)
        return false;
    ++routeLevel;
    from = this->from()->bbox2d(matrix);
    to = this->to()->bbox2d(matrix);
    --routeLevel;
    return true;
}

Zen2dPoint* ZenLinkImage::getLink2dPoints(unsigned int& count, const Zen2dMatrix* matrix) const
{
    Zen2dRect from, to;
    // Both boxes are complete before the route is built: an end that is a link computes its own
    // route for its box, and that uses the same array of points.
    count = findEnds(from, to, matrix) ? 2 : 0;
    return count ? ZenStraightRoute(from, to) : nullptr;
}

ZenLinkImage::Route ZenLinkImage::withArrow(Route route) const
{
    // The arrow follows the last segment, so at least two points are needed. route() checks this
    // before it calls here.
    if (m_oriented)
        ZenComputeArrow(route.points[route.count - 2], route.points[route.count - 1], m_position, route.arrow);
    return route;
}

ZenLinkImage::Route ZenLinkImage::route(const Zen2dMatrix* matrix) const
{
    Route route;
    route.points = getLink2dPoints(route.count, matrix);
    return route.count < 2 ? Route() : withArrow(route);
}

void ZenLinkImage::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    const Route shown = route(matrix);
    if (!shown.count)
        return;
    canvas->polyLine(makeUp(), shown.count, shown.points, 0, nullptr);
    if (m_oriented)
        canvas->polyLine(makeUp(), 3, shown.arrow, 1, nullptr);
}

Zen2dRect ZenLinkImage::bbox2d(const Zen2dMatrix* matrix) const
{
    const Route shown = route(matrix);
    if (!shown.count)
        return {};
    Zen2dRect box(shown.points[0].x, shown.points[0].y, 0, 0);
    for (unsigned int i = 1; i < shown.count; ++i)
        box.extendBy(shown.points[i]);
    if (m_oriented)
        for (const Zen2dPoint& corner : shown.arrow)
            box.extendBy(corner);
    return box;
}

// Includes the width of the line: the box of a horizontal or vertical link has no area.
Zen2dRect ZenLinkImage::bbox2dToStage(const Zen2dMatrix* matrix) const
{
    const Zen2dRect box = ZenActor::bbox2dToStage(matrix);
    if (!from() || !to())
        return box;
    // Half the line lies on either side of the path, and one more is added for the edge: a width
    // of 4 grows the box by 3.
    return box.grown(makeUp()->lineWidth() / 2 + 1);
}

unsigned long ZenLinkImage::contains2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    if (dragger2d(point, matrix))
        return 1;
    Route shown = route(matrix);
    if (!shown.count)
        return 0;
    return (m_oriented && ZenPointInPolygon(point, 3, shown.arrow) != -1) ||
           ZenPointInPolyline(point, shown.count, shown.points) != -1;
}
