/*
 * A straight 3D segment kept as just two end points, with overrides through which a scene draws,
 * bounds, hits and drags it as it does other 3D actors, and a stream constructor and write() for
 * storing it.
 */
#pragma once

#include <zen/actor3d.h>

// A segment whose ends can be dragged while it is selected.
class Zen3dLine : public ZenActorClass<Zen3dLine, Zen3dActor> {
public:
    Zen3dLine(ZenDirector* director, const Zen3dPoint& from, const Zen3dPoint& to, ZenMakeUp* makeUp);
    Zen3dLine(const Zen3dLine& other);
    explicit Zen3dLine(ZenIStream& in);
    ~Zen3dLine() override;

    void write(ZenOStream& out) const override;
    void draw3d(const ZenScene* scene) const override;
    Zen3dVolume bbox3d(unsigned long inWorld) const override;
    unsigned long contains3d(const Zen2dPoint& point, const ZenScene* scene) const override;
    Zen3dPoint* draggerVertex3d(unsigned int& count, unsigned long inWorld) const override; // valid until the next call
    void draggerDraw3d(const ZenScene* scene) const override;
    Zen3dDragger* dragger3d(const Zen2dPoint& point, const Zen3dMatrix* toScreen,
                            const Zen3dMatrix* fromScreen) override;

    // The arguments may be this line's own ends, as in setLine(line.to(), line.from()): storing
    // the first then changes what the second refers to.
    void setLine(const Zen3dPoint& from, const Zen3dPoint& to);
    // Refers to the member itself, so it shows later changes and ends with the line; copy the
    // point to keep an old value.
    const Zen3dPoint& from() const { return m_from; }
    const Zen3dPoint& to() const { return m_to; }

private:
    Zen3dPoint m_from, m_to;
};

using zeninitZen3dLine = ZenClassRegistration<Zen3dLine>;
