// How links look in scenes.

#include "foundation/middle3d.h"
#include "scene3d/seen.h"

#include <zen/label3d.h>
#include <zen/link_image3d.h>
#include <zen/pick.h>
#include <zen/scene.h>
#include <zen/scratch.h>
#include <zen/stream.h>

static const zeninitZen3dLinkImage registration("Zen3dLinkImage", "ZenLinkImage");

namespace {

// How deep the search for an end is. Links may end at other links.
int routeLevel = 0;

// Links meet a label at its anchor, and any other actor in its middle.
Zen3dPoint meetingPoint(const ZenActor* actor)
{
    if (const auto* const label = dynamic_cast<const Zen3dLabel*>(actor)) {
        Zen3dPoint place = label->place();
        if (label->to3dWorld())
            label->to3dWorld()->apply(place);
        return place;
    }
    return ZenMiddleOf(actor->bbox3d(1));
}

} // namespace

void ZenLinkImage::computeInWorld(Zen3dPoint& from, Zen3dPoint& to) const
{
    from = meetingPoint(this->from());
    to = meetingPoint(this->to());
}

Zen3dPoint* ZenLinkImage::getLink3dPoints(unsigned int& count, const ZenScene*) const
{
    count = 0;
    if (!from() || !to() || routeLevel == mostLevels)
        return nullptr;
    ++routeLevel;
    Zen3dPoint start, end;
    computeInWorld(start, end);
    --routeLevel;
    count = 2;
    Zen3dPoint* const points = ZenAllocLink3dPoints(count);
    points[0] = start;
    points[1] = end;
    return points;
}

void ZenLinkImage::draw3d(const ZenScene* scene) const
{
    unsigned int count = 0;
    const Zen3dPoint* const points = getLink3dPoints(count, scene);
    if (count >= 2)
        scene->line(makeUp(), points[0], points[1]);
}

Zen3dVolume ZenLinkImage::bbox3d(unsigned long) const
{
    unsigned int count = 0;
    const Zen3dPoint* const points = getLink3dPoints(count, nullptr);
    return count < 2 ? Zen3dVolume() : Zen3dVolume(points[0], {}).extendBy(points[1]);
}

unsigned long ZenLinkImage::contains3d(const Zen2dPoint& point, const ZenScene* scene) const
{
    unsigned int count = 0;
    const Zen3dPoint* const points = getLink3dPoints(count, scene);
    return count < 2 ? 0 : ZenPick3dLine(point, points[0], points[1], scene, this);
}

Zen3dLinkImage::Zen3dLinkImage(const Zen3dLinkImage& other) : ZenActorClass(other) {}

Zen3dLinkImage::~Zen3dLinkImage()
{
    leaveContainer();
}

void Zen3dLinkImage::write(ZenOStream& out) const
{
    ZenLinkImage::write(out);
    out.writeComments("Zen3dLinkImage class ...", 1);
}

// The matrix alone does not tell where a scene shows an invariant actor, so a link to one may be anywhere.
void Zen3dLinkImage::bboxToScene(Zen2dRegion& region, const Zen3dMatrix* matrix, unsigned long withHandles) const
{
    if (!hasInvariantEnd())
        return ZenLinkImage::bboxToScene(region, matrix, withHandles);
    region = Zen2dRegion(kEverywhere);
}

// bbox3d() knows no scene and uses the ends as they were seen last. This call updates these ends.
void Zen3dLinkImage::draggerDraw3d(const ZenScene* scene) const
{
    unsigned int count = 0;
    getLink3dPoints(count, scene);
    ZenLinkImage::draggerDraw3d(scene);
}

Zen3dPoint* Zen3dLinkImage::getLink3dPoints(unsigned int& count, const ZenScene* scene) const
{
    Zen3dPoint* const points = ZenLinkImage::getLink3dPoints(count, scene);
    if (count < 2 || !hasInvariantEnd())
        return points;
    if (scene) {
        const auto asSeen = [scene](const ZenActor* end, Zen3dPoint point) {
            if (end->isInvariant()) {
                scene->invariantToScreen().apply(point);
                scene->screenToWorld().apply(point);
            }
            return point;
        };
        m_seenFrom = asSeen(from(), points[0]);
        m_seenTo = asSeen(to(), points[1]);
    }
    points[0] = m_seenFrom;
    points[1] = m_seenTo;
    return points;
}
