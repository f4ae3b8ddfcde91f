/*
 * Shows several series as one actor, each with its own make-up. The parts are kept in a list that
 * owns the series, and a part is addressed by its place in that list. Copying and reading both go
 * through addSeries(), so its rules on duplicates and missing make-up hold there too. Changes to
 * the list are wrapped in beginDrawing() and flushDrawing(), because they can alter the box of the
 * actor.
 */
#include "foundation/lexis.h"
#include "scene3d/nearest_hit.h"

#include <zen/scene.h>
#include <zen/shape_set3d.h>
#include <zen/stream.h>

#include <algorithm>

static const zeninitZen3dShapeSet registration("Zen3dShapeSet", "Zen3dActor");

Zen3dShapeSet::Zen3dShapeSet(ZenDirector* director, ZenMakeUp* makeUp) : ZenActorClass(director, makeUp) {}

Zen3dShapeSet::Zen3dShapeSet(const Zen3dShapeSet& other) : ZenActorClass(other)
{
    for (const Part& part : other.m_parts)
        addSeries(part.series->copy(), part.makeUp);
}

Zen3dShapeSet::Zen3dShapeSet(ZenIStream& in) : ZenActorClass(in)
{
    unsigned int count = 0;
    in >> count;
    for (unsigned int i = 0; i < count; ++i) {
        // With 1000 parts announced but a closing brace after the third, three are kept and the
        // loop ends.
        if (const char next = ZenSkipToItem(in.in()); next == '}' || next == 0)
            break; // a damaged file may announce any number of shapes
        ZenMakeUp* makeUp = nullptr;
        ZenSeries* series = nullptr;
        in >> makeUp >> series;
        addSeries(series, makeUp);
    }
}

Zen3dShapeSet::~Zen3dShapeSet()
{
    leaveContainer();
}

void Zen3dShapeSet::write(ZenOStream& out) const
{
    Zen3dActor::write(out);
    out.writeComments("Zen3dShapeSet class ...", 1);
    out << seriesCardinal();
    for (const Part& part : m_parts)
        out << part.makeUp << *part.series;
}

// Takes ownership of the series. Without a make-up, the part gets the one the actor has at this
// moment; a later change of the actor's make-up does not alter that choice.
void Zen3dShapeSet::addSeries(ZenSeries* series, ZenMakeUp* makeUp)
{
    const auto isSame = [=](const Part& part) { return part.series.get() == series; };
    // A series already in the list is ignored. Two parts owning the same object would delete it
    // twice.
    if (std::any_of(m_parts.begin(), m_parts.end(), isSame))
        return;
    beginDrawing(1);
    m_parts.push_back({std::unique_ptr<ZenSeries>(series), makeUp ? makeUp : this->makeUp()});
    takeAPicture();
    flushDrawing(1);
}

void Zen3dShapeSet::removeSeries(unsigned int number)
{
    if (number >= m_parts.size())
        return;
    beginDrawing(1);
    // Later parts move down by one: after part 1 of three is removed, the former part 2 answers to
    // number 1.
    m_parts.erase(m_parts.begin() + number);
    takeAPicture();
    flushDrawing(1);
}

void Zen3dShapeSet::empty()
{
    if (m_parts.empty())
        return;
    beginDrawing(1);
    m_parts.clear();
    takeAPicture();
    flushDrawing(1);
}

void Zen3dShapeSet::setSeriesMakeUp(unsigned int number, ZenMakeUp* makeUp)
{
    if (number >= m_parts.size())
        return;
    // The box depends on the series alone, so a new make-up leaves it as it is.
    m_parts[number].makeUp = makeUp ? makeUp : this->makeUp();
    dropPictures();
}

ZenMakeUp* Zen3dShapeSet::getSeriesMakeUp(unsigned int number) const
{
    return number < m_parts.size() ? static_cast<ZenMakeUp*>(m_parts[number].makeUp) : makeUp();
}

void Zen3dShapeSet::draw3d(const ZenScene* scene) const
{
    // While the actor is highlighted, the make-up for the scene replaces that of each part.
    for (const Part& part : m_parts)
        scene->series(isHighlighted() ? makeUpIn(scene) : part.makeUp, part.series.get(), nullptr, nullptr);
    if (m_parts.empty())
        scene->box(makeUpIn(scene), {});
}

Zen3dVolume Zen3dShapeSet::bbox3d(unsigned long inWorld) const
{
    if (m_parts.empty())
        return {};
    // Starting from the first box keeps the result to the boxes of the parts. Extending it by
    // itself in the first round changes nothing.
    Zen3dVolume box = m_parts.front().series->bbox3d();
    for (const Part& part : m_parts)
        box.extendBy(part.series->bbox3d());
    return Zen3dActor::inWorld(box, inWorld);
}

unsigned long Zen3dShapeSet::contains3d(const Zen2dPoint& point, const ZenScene* scene) const
{
    // A set without parts cannot be hit, although draw3d() draws a box for it.
    if (m_parts.empty() || !ZenActor::contains3d(point, scene))
        return 0;
    ZenNearestHit nearest(scene);
    for (const Part& part : m_parts)
        if (ZenPickAs(*part.series, *part.makeUp, point, scene, this))
            nearest.take(this);
    return nearest ? 1 : 0;
}
