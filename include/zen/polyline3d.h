#pragma once

#include <zen/actor3d.h>
#include <zen/point_list.h>

// An open line through points. When it is selected, each point has a handle.
class Zen3dPolyline : public ZenActorClass<Zen3dPolyline, Zen3dActor> {
public:
    // With copy 0, the polyline uses the caller's array, which must exist as long as the polyline.
    Zen3dPolyline(ZenDirector* director, unsigned int count, Zen3dPoint* points, unsigned long copy, ZenMakeUp* makeUp);
    Zen3dPolyline(const Zen3dPolyline& other); // with points of its own
    explicit Zen3dPolyline(ZenIStream& in);
    ~Zen3dPolyline() override;

    void write(ZenOStream& out) const override;
    void draw3d(const ZenScene* scene) const override;
    Zen3dVolume bbox3d(unsigned long inWorld) const override;
    unsigned long contains3d(const Zen2dPoint& point, const ZenScene* scene) const override;
    Zen3dPoint* draggerVertex3d(unsigned int& count, unsigned long inWorld) const override;
    void draggerDraw3d(const ZenScene* scene) const override;
    Zen3dDragger* dragger3d(const Zen2dPoint& point, const Zen3dMatrix* toScreen,
                            const Zen3dMatrix* fromScreen) override;

    virtual void setPoints(unsigned int count, Zen3dPoint* points, unsigned long keepArray); // 1: as with copy 0
    virtual void setPoint(unsigned int index, const Zen3dPoint& point);
    virtual void add(const Zen3dPoint& point, int position); // before the point there; -1: at the end
    virtual void computeBBox();                              // after a change of the caller's array

    unsigned int count() const { return m_points.size(); }
    Zen3dPoint* points() const { return m_points.data(); }

protected:
    void setBox(const Zen3dVolume& box);

private:
    Zen3dVolume m_box;
    ZenPointList<Zen3dPoint> m_points;
    bool m_appends = false; // one point behind those that are in the box
};

using zeninitZen3dPolyline = ZenClassRegistration<Zen3dPolyline>;

// Room for the handles of a polyline, valid until the next call.
Zen3dPoint* ZenAlloc3dPolylineDraggerPoints(unsigned int count);
