#pragma once

#include <zen/actor_class.h>
#include <zen/point_list.h>

// A line through points, or with `filled` the polygon between them. When it is selected, each point has a handle.
class Zen2dPolyline : public ZenActorClass<Zen2dPolyline, ZenActor> {
public:
    // With copy 0, the polyline uses the caller's array, which must exist as long as the polyline.
    Zen2dPolyline(ZenDirector* director, unsigned int count, Zen2dPoint* points, unsigned long copy,
                  unsigned long filled, ZenMakeUp* makeUp);
    Zen2dPolyline(ZenDirector* director, const Zen2dRect& rect, unsigned long filled, ZenMakeUp* makeUp);
    Zen2dPolyline(const Zen2dPolyline& other); // with points of its own
    explicit Zen2dPolyline(ZenIStream& in);
    ~Zen2dPolyline() override;

    void write(ZenOStream& out) const override;
    Zen2dPoint* draggerVertex2d(unsigned int& count, const Zen2dMatrix* matrix) const override;
    void draggerDraw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;
    Zen2dDragger* dragger2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;
    void apply2d(const Zen2dMatrix& matrix) override;
    Zen2dRect bbox2d(const Zen2dMatrix* matrix) const override;
    Zen2dRect paintedBox(const Zen2dMatrix* matrix) const override;
    unsigned long contains2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const override;

    virtual void computeBBox(); // after a change of the caller's array

    unsigned int count() const { return m_points.size(); }
    Zen2dPoint* points() const { return m_points.data(); }
    unsigned long filled() const { return m_filled; }

    // What is under a point of the window: the result of ZenPointInPolyline(), or of ZenPointInPolygon() for a filled
    // polyline.
    int partUnder(const Zen2dPoint& point, const Zen2dMatrix* matrix) const;

    void setPoints(unsigned int count, Zen2dPoint* points, unsigned long keepArray); // 1: as with copy 0
    void setPoint(unsigned int index, const Zen2dPoint& point);
    void add(const Zen2dPoint& point, int position); // before the point there; -1: at the end

private:
    void fitBox();

    ZenPointList<Zen2dPoint> m_points;
    Zen2dRect m_box;
    Zen2dRect m_extent;     // of the points, as they were fitted last: it may be flat
    bool m_appends = false; // one point behind those that are in the box
    unsigned long m_filled;
};

using zeninitZen2dPolyline = ZenClassRegistration<Zen2dPolyline>;

// Room for the handles of a polyline, valid until the next call.
Zen2dPoint* ZenAllocPolylineDraggerPoints(unsigned int count);
