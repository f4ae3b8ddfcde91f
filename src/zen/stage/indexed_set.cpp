/*
 * An actor that keeps other actors in a quadtree, so that drawing in a clip and finding the actor
 * at a point need not ask them all. Work on the whole set goes through the tree's apply. The box
 * around the actors is cached in m_bbox, without a matrix, and is transformed when somebody asks
 * for it.
 */
#include "display/whole.h"
#include "foundation/place.h"
#include "stream/items.h"

#include <zen/canvas.h>
#include <zen/indexed_set.h>
#include <zen/link_image.h>
#include <zen/report.h>

static zeninitZenIndexedSet registration("ZenIndexedSet", "ZenActor");

namespace {

// Lets the tree call a lambda.
template<class Action>
void call(ZenActor* actor, void* action)
{
    (*static_cast<Action*>(action))(actor);
}

void deleteActorsIn(ZenActor* actor, void*)
{
    // The tree's destructor does not delete actors, so inner sets are emptied first, while they
    // can still be reached. Then empty(1) deletes the actors of this set, including those inner
    // sets.
    if (const auto set = dynamic_cast<ZenIndexedSet*>(actor)) {
        set->map(deleteActorsIn, nullptr);
        set->tree()->empty(1);
    }
}

} // namespace

ZenIndexedSet::ZenIndexedSet(ZenDirector* director, unsigned short capacity, ZenMakeUp* makeUp) :
    ZenActorClass(director, makeUp), m_tree(capacity ? capacity : ZenDefaultQuadtreeMax, nullptr)
{
}

// A copy starts with an empty tree of the default capacity; the actors of the other set are not
// taken over.
ZenIndexedSet::ZenIndexedSet(const ZenIndexedSet& other) : ZenActorClass(other), m_tree(ZenDefaultQuadtreeMax, nullptr)
{
}

ZenIndexedSet::ZenIndexedSet(ZenIStream& in) : ZenActorClass(in), m_tree(ZenDefaultQuadtreeMax, nullptr)
{
    unsigned int count = 0;
    in >> count;
    // The count is already lowered inside the loop, hence the + 1 in the message: if 5 actors are
    // announced and 2 were read, count is 2 and 3 are missing.
    while (count-- && in.in().good()) {
        if (ZenIsLacking(in)) {
            ZenError("ZenIndexedSet : %u actors are missing.\n", count + 1);
            break;
        }
        ZenActor* const actor = in.read();
        if (!actor)
            break;
        // Nobody would tell this link that its ends are deleted.
        if (auto* const link = dynamic_cast<ZenLinkImage*>(actor)) {
            link->setFrom(nullptr);
            link->setTo(nullptr);
        }
        m_tree.add(actor);
    }
    computeBBox();
}

ZenIndexedSet::~ZenIndexedSet()
{
    leaveContainer();
}

ZenActor* ZenIndexedSet::read(ZenIStream& in)
{
    auto* const set = new ZenIndexedSet(in);
    in.nextItem();
    if (in.in().peek() != '}') // the stream will refuse the set: only the set knows the actors that it has read
        deleteActorsIn(set, nullptr);
    return set;
}

void ZenIndexedSet::write(ZenOStream& out) const
{
    ZenActor::write(out);
    // The reading constructor expects the number before the actors.
    out << m_tree.count();
    m_tree.apply([](ZenActor* actor, void* stream) { static_cast<ZenOStream*>(stream)->write(actor); }, &out);
}

void ZenIndexedSet::map(void (*function)(ZenActor*, void*), void* data)
{
    m_tree.apply(function, data);
}

void ZenIndexedSet::draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const
{
    auto draw = [&](const ZenActor* actor) { actor->draw2d(canvas, matrix); };
    const Zen2dRegion whole(ZenWholeOf(*canvas));
    const Zen2dRegion* clip = canvas->getClip();
    if (!clip && canvas->drawable()) // a window or a bitmap shows nothing outside its own area
        clip = &whole;
    // The first argument is the clip turned back into places of the tree and selects quarters; the
    // second stays in window coordinates for the test of each actor.
    if (clip)
        m_tree.applyIntersect(m_tree.placesOf(*clip, matrix), *clip, call<decltype(draw)>, &draw, matrix);
    else
        m_tree.apply(call<decltype(draw)>, &draw);
}

void ZenIndexedSet::apply2d(const Zen2dMatrix&) {} // the actors stay where they are

Zen2dRect ZenIndexedSet::bbox2d(const Zen2dMatrix* matrix) const
{
    // A width of zero counts as not computed, so an empty set computes its box at each call.
    if (!m_bbox.w)
        computeBBox();
    return ZenTransformed(m_bbox, matrix);
}

Zen2dRect ZenIndexedSet::paintedBox(const Zen2dMatrix* matrix) const
{
    Zen2dRect box = bbox2dToStage(matrix);
    if (!m_bbox.w && !m_bbox.h)
        return box;
    return box.extendBy(ZenAreaInWindow(m_bbox, matrix)).grown(m_tree.reach()); // the window may be turned
}

unsigned long ZenIndexedSet::contains2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    return whichContains(point, matrix) != nullptr;
}

ZenActor* ZenIndexedSet::whichContains(const Zen2dPoint& point, const Zen2dMatrix* matrix) const
{
    return m_tree.contains(ZenTransformedBack(point, matrix), point, matrix);
}

void ZenIndexedSet::computeBBox() const
{
    // Without this reset the box could only grow, even after actors have left.
    m_bbox.w = m_bbox.h = 0;
    m_tree.apply([](ZenActor* actor, void* box) { static_cast<Zen2dRect*>(box)->extendBy(actor->bbox2d(nullptr)); },
                 &m_bbox);
}
