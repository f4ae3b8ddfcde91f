/*
 * Keeps the matrix that places an actor in the 3D world, and drops the actor's stored pictures
 * when they no longer match its look. The methods that change the matrix go through transform(),
 * which encloses the change in beginDrawing() and flushDrawing() and announces it before the
 * flush. An empty m_toWorld stands for the identity, so boxes need no mapping and write() has no
 * matrix to store. Two switches at the top are shared by the whole program; one of them decides
 * whether a changed makeup drops pictures.
 */
#include "stream/items.h"

#include <zen/actor3d.h>
#include <zen/scene.h>

static const zeninitZen3dActor registration("Zen3dActor", "ZenActor");

namespace {

unsigned long forcesImmediate = 0, followsMakeUps = 1;

}

void ZenForceImmediateMode(unsigned long force)
{
    forcesImmediate = force;
}

unsigned long ZenForceImmediateMode()
{
    return forcesImmediate;
}

// With 0, notifyOnMakeUpChanged() does nothing, and stored pictures stay until something else
// drops them.
void ZenUpdateDisplayListOnMakeUpChanged(unsigned long update)
{
    followsMakeUps = update;
}

unsigned long ZenUpdateDisplayListOnMakeUpChanged()
{
    return followsMakeUps;
}

Zen3dActor::Zen3dActor(ZenDirector* director, ZenMakeUp* makeUp) : ZenActorClass(director, makeUp) {}

// The copy has a matrix of its own but takes over no pictures, since each actor drops its own when
// it is destroyed.
Zen3dActor::Zen3dActor(const Zen3dActor& other) : ZenActorClass(other), m_toWorld(other.m_toWorld) {}

// Does not call leaveContainer(): derived classes do so while they still know their box. When a class of an application
// does not, ~ZenActor() has everything drawn again.
Zen3dActor::~Zen3dActor()
{
    dropPictures();
}

void Zen3dActor::notifyOnMakeUpChanged()
{
    if (followsMakeUps)
        takeAPicture();
}

void Zen3dActor::takeAPicture()
{
    // Without stored pictures nothing is out of date, so no redraw is started.
    if (m_pictures == decltype(m_pictures){})
        return;
    beginDrawing(1);
    dropPictures();
    flushDrawing(1);
}

void Zen3dActor::immediate(unsigned long immediate)
{
    if (immediate == isImmediate())
        return;
    // The new mode is set before takeAPicture(), whose flushDrawing() must already find it.
    ZenActor::immediate(immediate);
    takeAPicture();
}

Zen3dVolume Zen3dActor::inWorld(Zen3dVolume box, unsigned long inWorld) const
{
    if (inWorld && m_toWorld)
        m_toWorld->apply(box);
    return box;
}

// The scene is used only for a highlighted actor, and must not be null then.
const ZenMakeUp* Zen3dActor::makeUpIn(const ZenScene* scene) const
{
    return !isHighlighted() ? makeUp() : isInverted() ? scene->inverseHighlightMakeUp() : scene->highlightMakeUp();
}

template<class Change>
void Zen3dActor::transform(Change change)
{
    // Has to come before the change, while the actor still has its old box.
    beginDrawing(1);
    change();
    notifyOn3dMatrixChanged();
    flushDrawing(1);
}

void Zen3dActor::to3dWorld(const Zen3dMatrix* matrix)
{
    // A null matrix brings back the identity. The cast to void gives both branches the same type.
    transform([&] { matrix ? void(m_toWorld = *matrix) : m_toWorld.reset(); });
}

void Zen3dActor::rotateX(const double& degrees, unsigned long compose)
{
    // The first turn, move or scaling creates the matrix; later ones work on the one that is
    // there.
    transform([&] { (m_toWorld ? *m_toWorld : m_toWorld.emplace()).rotateX(degrees, compose); });
}

void Zen3dActor::rotateY(const double& degrees, unsigned long compose)
{
    transform([&] { (m_toWorld ? *m_toWorld : m_toWorld.emplace()).rotateY(degrees, compose); });
}

void Zen3dActor::rotateZ(const double& degrees, unsigned long compose)
{
    transform([&] { (m_toWorld ? *m_toWorld : m_toWorld.emplace()).rotateZ(degrees, compose); });
}

void Zen3dActor::rotate(const Zen3dPoint& from, const Zen3dPoint& to, const double& degrees, unsigned long compose)
{
    transform([&] { (m_toWorld ? *m_toWorld : m_toWorld.emplace()).rotate(from, to, degrees, compose); });
}

void Zen3dActor::translate(const float& x, const float& y, const float& z, unsigned long compose)
{
    transform([&] { (m_toWorld ? *m_toWorld : m_toWorld.emplace()).translate(x, y, z, compose); });
}

void Zen3dActor::scale(const float& x, const float& y, const float& z, unsigned long compose)
{
    transform([&] { (m_toWorld ? *m_toWorld : m_toWorld.emplace()).scale(x, y, z, compose); });
}

void Zen3dActor::build3dMatrix(const Zen3dPoint& centre, const Zen3dVector& translation, const double& ax,
                               const double& ay, const double& az, const Zen3dVector& scale)
{
    transform([&] { (m_toWorld ? *m_toWorld : m_toWorld.emplace()).build(centre, translation, ax, ay, az, scale); });
}

void Zen3dActor::write(ZenOStream& out) const
{
    ZenActor::write(out);
    out.writeComments("Zen3dActor class ...", 1);
    out.out() << out.tabulation() << "identity\t" << (m_toWorld ? "no" : "yes") << '\n';
    if (m_toWorld)
        out << *m_toWorld;
}

Zen3dActor::Zen3dActor(ZenIStream& in) : ZenActorClass(in)
{
    std::string isIdentity;
    // Mirrors write(): a matrix follows only after "no". If the item is missing or says something
    // else, m_toWorld stays empty.
    if (_ZenReadItem_(in, "identity", isIdentity) && isIdentity == "no")
        in >> m_toWorld.emplace();
}
