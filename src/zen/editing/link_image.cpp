#include "stream/lexis.h"

#include <zen/canvas.h>
#include <zen/link_image.h>
#include <zen/makeup.h>
#include <zen/outline.h>
#include <zen/report.h>
#include <zen/scratch.h>
#include <zen/stage.h>
#include <zen/stream.h>

#include <algorithm>
#include <cstdlib>
#include <ostream>

ZenClassInfo* ZenLinkImage::_classInfo = nullptr;
static zeninitZenLinkImage registration("ZenLinkImage", "ZenActor");

namespace {

int routeLevel = 0; // how many links look for their ends: each level may double the work

Zen2dPoint leftOf(const Zen2dRect& r)
{
    return {r.x, r.y + static_cast<int>(r.h / 2)};
}
Zen2dPoint rightOf(const Zen2dRect& r)
{
    return {r.right(), r.y + static_cast<int>(r.h / 2)};
}
Zen2dPoint topOf(const Zen2dRect& r)
{
    return {r.x + static_cast<int>(r.w / 2), r.y};
}
Zen2dPoint bottomOf(const Zen2dRect& r)
{
    return {r.x + static_cast<int>(r.w / 2), r.bottom()};
}
Zen2dPoint centreOf(const Zen2dRect& r)
{
    return {r.x + static_cast<int>(r.w / 2), r.y + static_cast<int>(r.h / 2)};
}

void route(const Zen2dRect& from, const Zen2dRect& to, Zen2dPoint* points)
{
    const auto lead = [points](const Zen2dPoint& start, const Zen2dPoint& end) {
        points[0] = start;
        points[1] = end;
    };
    if (to.x >= from.right())
        lead(rightOf(from), leftOf(to));
    else if (from.x >= to.right())
        lead(leftOf(from), rightOf(to));
    else if (from.y >= centreOf(to).y)
        lead(topOf(from), bottomOf(to));
    else if (to.y >= from.bottom())
        lead(bottomOf(from), topOf(to));
    else
        lead(centreOf(from), centreOf(to));
}

} // namespace

ZenLinkImage::ZenLinkImage(ZenDirector* director, ZenActor* from, ZenActor* to, unsigned long oriented, float position,
                           ZenMakeUp* makeUp) :
    ZenActor(director, makeUp),
    m_from(from), m_to(to), m_oriented(oriented), m_position(position)
{
    setResizeable(0);
    setMoveable(0);
    setProperty(ZenLinkFlag);
}

ZenLinkImage::ZenLinkImage(const ZenLinkImage& other) :
    ZenActor(other), m_from(other.m_from), m_to(other.m_to), m_oriented(other.m_oriented), m_position(other.m_position)
{
    setResizeable(0);
    setMoveable(0);
    setProperty(ZenLinkFlag);
}

ZenLinkImage::ZenLinkImage(ZenIStream& in) : ZenActor(in), m_from(nullptr), m_to(nullptr), m_oriented(0), m_position(0)
{
    setProperty(ZenLinkFlag); // which no other class may take from a file
    in >> m_oriented >> m_position;
    m_position = std::clamp(m_position, -1.0f, 2.0f); // further off, an arrow may lie outside all coordinates
    in.nextItem();
    const std::string key = ZenReadWord(in.in());
    if (key != "fromTo") {
        ZenError("ZenLinkImage : Bad key (%s %s) \n", key.c_str(), "fromTo");
        return;
    }
    m_from = in.readIndex();
    m_to = in.readIndex();
}

ZenLinkImage::~ZenLinkImage()
{
    leaveContainer();
}

ZenActor* ZenLinkImage::read(ZenIStream& in)
{
    return new ZenLinkImage(in);
}

ZenActor* ZenLinkImage::copy() const
{
    return new ZenLinkImage(*this);
}

ZenClassInfo* ZenLinkImage::classInfo() const
{
    return _classInfo;
}

void ZenLinkImage::write(ZenOStream& out) const
{
    ZenActor::write(out);
    out.writeComments("ZenLinkImage class ...", 1);
    out << m_oriented << m_position;
    out.out() << out.tabulation() << "fromTo\t";
    out.writeIndex(m_from);
    out.writeIndex(m_to);
    out.out() << '\n';
}

void ZenLinkImage::map(void (*function)(ZenActor*, void*), void* data)
{
    for (ZenActor* end : {m_from, m_to})
        if (end)
            function(end, data);
}

void ZenLinkImage::mapReferences(void (*function)(ZenActor*, void*), void* data)
{
    map(function, data);
}

// The stage knows links by their ends.
template<class Change>
void ZenLinkImage::reconnect(Change change)
{
    ZenStage* const stage = getStage();
    beginDrawing(1);
    if (stage)
        stage->removeLink(this);
    change();
    if (stage)
        stage->addLink(this);
    flushDrawing(1);
}

void ZenLinkImage::setFrom(ZenActor* actor)
{
    if (actor != m_from)
        reconnect([&] { m_from = actor; });
}

void ZenLinkImage::setTo(ZenActor* actor)
{
    if (actor != m_to)
        reconnect([&] { m_to = actor; });
}

void ZenLinkImage::setOriented(unsigned long oriented)
{
    if (oriented == m_oriented)
        return;
    beginDrawing(1);
    m_oriented = oriented;
    flushDrawing(1);
}

void ZenLinkImage::setPosition(float position)
{
    if (position == m_position)
        return;
    beginDrawing(1);
    m_position = position;
    flushDrawing(1);
}

Zen2dPoint* ZenLinkImage::getLink2dPoints(unsigned int& count, const Zen2dMatrix* matrix) const
{
    count = 0;
    if (!m_from || !m_to || routeLevel == mostLevels)
        return nullptr;
    ++routeLevel;
    const Zen2dRect from = m_from->bbox2d(matrix), to = m_to->bbox2d(matrix);
    --routeLevel;
    count = 2;
    Zen2dPoint* const points = ZenAllocLinkPoints(count);
    route(from, to, points);
    return points;
}

void ZenLinkImage::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    unsigned int count;
    const Zen2dPoint* const points = getLink2dPoints(count, matrix);
    if (count < 2)
        return;
    canvas->polyLine(makeUp(), 2, points, 0, nullptr);
    if (!m_oriented)
        return;
    Zen2dPoint arrow[3];
    ZenComputeArrow(points[0], points[1], m_position, arrow);
    canvas->polyLine(makeUp(), 3, arrow, 1, nullptr);
}

Zen2dRect ZenLinkImage::bbox2d(const Zen2dMatrix* matrix) const
{
    unsigned int count;
    const Zen2dPoint* const points = getLink2dPoints(count, matrix);
    if (count < 2)
        return {};
    const Zen2dPoint &a = points[0], &b = points[1];
    Zen2dRect box(a.x, a.y, 0, 0);
    box.extendBy(b);
    if (m_oriented) {
        Zen2dPoint arrow[3];
        ZenComputeArrow(a, b, m_position, arrow);
        for (const Zen2dPoint& corner : arrow)
            box.extendBy(corner);
    }
    return box;
}

// What the line covers: a level or upright one has a box without any area.
Zen2dRect ZenLinkImage::bbox2dToStage(const Zen2dMatrix* matrix) const
{
    const Zen2dRect box = ZenActor::bbox2dToStage(matrix);
    if (!m_from || !m_to)
        return box;
    return box.grown(makeUp()->lineWidth() / 2 + 1);
}

unsigned long ZenLinkImage::contains2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    if (dragger2d(point, matrix))
        return 1;
    unsigned int count;
    const Zen2dPoint* const points = getLink2dPoints(count, matrix);
    if (count < 2)
        return 0;
    if (m_oriented) {
        Zen2dPoint arrow[3];
        ZenComputeArrow(points[0], points[1], m_position, arrow);
        if (ZenPointInPolygon(point, 3, arrow) != -1)
            return 1;
    }
    return ZenPointInLine(point, points[0], points[1]);
}
