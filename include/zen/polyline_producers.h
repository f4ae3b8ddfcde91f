#pragma once

#include <zen/select_producers.h>

#include <vector>

class Zen2dPolyline;
class Zen3dPolyline;

// Modes in which the user draws polylines and changes their points.

// Each press of button 1 places a point. Button 2 or 3 ends the line, and places a last point unless the pointer is
// still on the one before.
class ZenMakePolylineProducer : public ZenProducer {
public:
    explicit ZenMakePolylineProducer(ZenStage* stage, ZenProducer* previous = nullptr, unsigned long filled = 0,
                                     unsigned int layer = 0);
    explicit ZenMakePolylineProducer(ZenScene* scene, ZenProducer* previous = nullptr, unsigned long filled = 0,
                                     unsigned int layer = 0);
    ~ZenMakePolylineProducer() override;

    void expose2d(const Zen2dRegion* region) override;
    void expose3d(const Zen2dRegion* region) override;
    void abort() override; // the line stays, with its present points
    void init() override;
    const char* className() const override;

    virtual void addPoint(const Zen2dPoint& point, int position); // the line appears with its second point

    virtual void addPoint(const Zen3dPoint& point, int position); // the same in a scene

    Zen2dPolyline* line() const; // the line that is being drawn, or null
    Zen3dPolyline* line3d() const;

    unsigned long filled; // 1: fills polygons, but not in scenes
    unsigned int layer;

protected:
    virtual Zen3dPolyline* makeLine3d(unsigned int count, Zen3dPoint* points) const; // copies the points

private:
    unsigned long input(const ZenEvent& event) override;
    ZenPointedPlace placeUnder(const ZenEvent& event) const;
    Zen3dPoint placeInWorld(const ZenEvent& event) const;
    void place(const ZenPointedPlace& point);
    void add(const ZenPointedPlace& point);
    void show(ZenActor* line);
    void finish(const ZenEvent& event);
    void letGo();

    bool m_inProgress = false, m_hasLine = false;
    ZenWatch<ZenActor> m_line;
    ZenPointedPlace m_first, m_last, m_current;
};

// The same, but in a scene the line is a smooth curve through the points.
class ZenMakeSplinePathProducer : public ZenMakePolylineProducer {
public:
    using ZenMakePolylineProducer::ZenMakePolylineProducer;

    const char* className() const override;

protected:
    Zen3dPolyline* makeLine3d(unsigned int count, Zen3dPoint* points) const override;
};

// Drags out a rectangle, which becomes a polyline.
class ZenMakePolylineRectangleProducer : public ZenRectangleProducer {
public:
    explicit ZenMakePolylineRectangleProducer(ZenStage* stage, ZenProducer* previous = nullptr,
                                              unsigned long filled = 0, unsigned short layer = 0);
    explicit ZenMakePolylineRectangleProducer(ZenScene* scene, ZenProducer* previous = nullptr,
                                              unsigned long filled = 0, unsigned short layer = 0);

    const char* className() const override;
    void ghost2d(const ZenMakeUp* makeUp, const Zen2dRect& rect) override;
    void activate2d(const Zen2dRect& rect) override;
    void activate3d(const Zen2dRect& rect) override; // not supported: only reports this

    unsigned long filled;
    unsigned short layer;
};

// Changes selected polylines that are resizeable. Dragging a handle moves its point, a press of a cut button on the
// line inserts a point, and removeKey, pressed over a handle, removes its point.
class ZenEditPolylineProducer : public ZenProducer {
public:
    explicit ZenEditPolylineProducer(ZenStage* stage, ZenProducer* previous = nullptr);
    explicit ZenEditPolylineProducer(ZenScene* scene, ZenProducer* previous = nullptr);

    void expose2d(const Zen2dRegion* region) override;
    void expose3d(const Zen2dRegion* region) override;
    void abort() override;
    void init() override;
    const char* className() const override;

    virtual void activate2d(Zen2dPolyline* polyline, long index, const Zen2dPoint& point); // moves a point
    virtual void cut2d(Zen2dPolyline* polyline, long cutIndex, const Zen2dPoint& point);   // inserts one
    virtual void remove2d(Zen2dPolyline* polyline, long index);                            // two points always stay
    virtual void activate3d(Zen3dPolyline* polyline, long index, const Zen3dPoint& point);
    virtual void cut3d(Zen3dPolyline* polyline, long cutIndex, const Zen3dPoint& point);
    virtual void remove3d(Zen3dPolyline* polyline, long index);

    // The part of the line under a point of the window, for cut2d() or cut3d(); -1 for none.
    long getCutIndex(Zen2dPolyline* polyline, const Zen2dPoint& point, const Zen2dMatrix* matrix) const;
    long getCutIndex(Zen3dPolyline* polyline, const Zen2dPoint& point) const;

    ZenActor* current() const { return m_current.get(); } // whose point is dragged; null between gestures
    bool isEditing() const { return m_index != -1; }      // may still be true when the polyline is deleted

    unsigned long live = 0; // 1: the polyline changes during the drag; 0: its outline does
    unsigned short moveButtons = ZenButton1;
    unsigned short cutButtons = ZenButton2 | ZenButton3;
    short removeKey = 127; // Delete

private:
    unsigned long input(const ZenEvent& event) override;
    unsigned long press(const ZenEvent& event);
    unsigned long showPlace(const ZenEvent& event);
    unsigned long removeUnder(const ZenEvent& event);
    const char* polylineClass() const; // of the polylines that are edited
    long partUnder(const ZenEvent& event, ZenActor* polyline) const;
    ZenPointedPlace placeUnder(const ZenEvent& event) const;
    long count() const; // of the edited polyline's points
    ZenPointedPlace placeOf(long index) const;
    Zen3dPoint placeInSpace(const ZenEvent& event, const ZenActor* polyline, float depth) const;
    Zen3dPoint placeOnLine(const ZenEvent& event, const ZenActor* polyline) const;
    Zen2dPoint seen(const ZenPointedPlace& place) const;
    Zen3dPoint seenInSpace(Zen3dPoint place) const; // on the screen
    void follow(const ZenPointedPlace& place);
    void moveTo(ZenActor* polyline, long index, const ZenPointedPlace& place);
    void stop();

    ZenWatch<ZenActor> m_current;
    Zen2dPoint m_pointer;              // in the window
    long m_index = -1;                 // of the point that is dragged
    ZenPointedPlace m_place;           // where this point is, in the polyline's coordinates
    float m_depth = 0;                 // of this place, on the screen
    std::vector<Zen2dPoint> m_outline; // that point between its neighbours, in the window
};
