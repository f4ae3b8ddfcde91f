// The 3D settings of every actor, and what actors without a place in space answer: they show nothing in 3D scenes, and
// are never hit there.

#include <zen/actor.h>
#include <zen/dragger.h>

const Zen3dMatrix ZenActor::_identity;
// One dragger of each kind serves all actors. The getters return the shared object, so a caller
// must not delete it, and what it sets there is seen by the next user.
Zen3dDragger* ZenActor::_default3dDragger = new Zen3dDragger;
Zen3dLineDragger* ZenActor::_line3dDragger = new Zen3dLineDragger;
Zen3dTrackBallDragger* ZenActor::_trackBall3dDragger = new Zen3dTrackBallDragger;
Zen3dPlaneDragger* ZenActor::_plane3dDragger = new Zen3dPlaneDragger;

Zen3dDragger* ZenActor::getDefault3dDragger() const
{
    return _default3dDragger;
}

Zen3dLineDragger* ZenActor::get3dLineDragger() const
{
    return _line3dDragger;
}

void ZenActor::immediate(unsigned long immediate)
{
    // Sets the flag only. Unlike the setters that go through changeFlag(), this one and
    // set3dFastFaceRendering() do not redraw the actor.
    setFlag(ZenImmediateFlag, immediate);
}

void ZenActor::set3dFastFaceRendering(unsigned long fast)
{
    setFlag(ZenFastFacesFlag, fast);
}

void ZenActor::setZBuffer(unsigned long on)
{
    changeFlag(ZenZBufferFlag, on, 0);
}

void ZenActor::setInvariant(unsigned long invariant)
{
    // The 1 passes the links on to invalidate() too, while the Z buffer and the light pass 0.
    changeFlag(ZenInvariantFlag, invariant, 1);
}

void ZenActor::lightOn(unsigned long on)
{
    changeFlag(ZenLightFlag, on, 0);
}

void ZenActor::textureOn(unsigned long on)
{
    if (isTextureOn() == on)
        return;
    beginDrawing(0);
    setFlag(ZenTextureFlag, on);
    // The flag is set before this call, so that an override sees the new state, and the redraw
    // follows, so that it can show the new picture.
    takeAPicture();
    flushDrawing(0);
}

void ZenActor::trackBallSelection(unsigned long selected)
{
    // An actor that is not selected shows no handles, so the flag changes without a redraw.
    if (isSelected()) // the handles of the actor change
        changeFlag(ZenTrackBallFlag, selected, 0);
    else
        setFlag(ZenTrackBallFlag, selected);
}

const Zen3dMatrix* ZenActor::to3dWorld() const
{
    // Null means that there is no matrix, and callers have to expect it.
    return nullptr;
}

void ZenActor::to3dWorld(const Zen3dMatrix*) {}
// The transformations do nothing here, so a caller may apply them to a mixed set of actors without
// asking which of them have a place in space.
void ZenActor::rotateX(const double&, unsigned long) {}
void ZenActor::rotateY(const double&, unsigned long) {}
void ZenActor::rotateZ(const double&, unsigned long) {}
void ZenActor::rotate(const Zen3dPoint&, const Zen3dPoint&, const double&, unsigned long) {}
void ZenActor::translate(const float&, const float&, const float&, unsigned long) {}
void ZenActor::scale(const float&, const float&, const float&, unsigned long) {}
void ZenActor::build3dMatrix(const Zen3dPoint&, const Zen3dVector&, const double&, const double&, const double&,
                             const Zen3dVector&)
{
}
void ZenActor::notifyOn3dMatrixChanged() {}
void ZenActor::takeAPicture() {}

void ZenActor::draw3d(const ZenScene*) const {}

Zen3dVolume ZenActor::bbox3d(unsigned long) const
{
    return {};
}

Zen3dPoint* ZenActor::userDraggerVertex3d(unsigned int& count, unsigned long) const
{
    // The count is set even though there is no array, so a loop over it ends at once and does not
    // touch the null pointer.
    count = 0;
    return nullptr;
}

void ZenActor::userDraggerDraw3d(const ZenScene*) const {}

Zen3dDragger* ZenActor::userDragger3d(const Zen2dPoint&, const Zen3dMatrix*, const Zen3dMatrix*)
{
    // Null means that no dragger of the actor's own is at this point.
    return nullptr;
}
