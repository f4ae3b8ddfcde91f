#pragma once

#include <zen/actor3d.h>
#include <zen/dragger_role.h>
#include <zen/series.h>

#include <memory>

// A disc in a scene on which the user chooses a colour. The hues lie around the disc, with white in the middle, and the
// intensity sets how bright all colours are. A cursor marks the chosen colour. Dragging the cursor calls the callback
// at each step.
class ZenColorWheel : public ZenActorClass<ZenColorWheel, Zen3dActor> {
public:
    ZenColorWheel(ZenDirector* director, ZenMakeUp* makeUp);
    ZenColorWheel(const ZenColorWheel& other); // with the cursor in the middle, as after reading
    explicit ZenColorWheel(ZenIStream& in);
    ~ZenColorWheel() override;

    const char* defaultRole() const override;
    void write(ZenOStream& out) const override;
    void bboxToScene(Zen2dRegion& region, const Zen3dMatrix* matrix, unsigned long withHandles) const override;
    void drawStructure(const ZenScene* scene) override; // without a recorded picture: the mark depends on the viewer
    void draw3d(const ZenScene* scene) const override;
    Zen3dVolume bbox3d(unsigned long inWorld) const override;
    unsigned long contains3d(const Zen2dPoint& point, const ZenScene* scene) const override;
    Zen3dPoint* userDraggerVertex3d(unsigned int& count, unsigned long inWorld) const override; // until the next call
    void userDraggerDraw3d(const ZenScene* scene) const override;
    Zen3dDragger* userDragger3d(const Zen2dPoint& point, const Zen3dMatrix* toScreen,
                                const Zen3dMatrix* fromScreen) override;

    void init(); // makes the disc, with full intensity
    ZenRGB getColorWheel() const;
    void setColorWheel(const ZenRGB& color); // greys have no place on the disc, and change nothing
    float intensity() const { return m_intensity; }
    void setIntensity(float intensity);       // from 0 to 1
    void setCursor(const Zen3dPoint& cursor); // in the wheel's coordinates: within 1 of the middle, with z 0

private:
    void makeDisc();

    std::unique_ptr<ZenSeries> m_disc;
    float m_intensity = 1;
    Zen3dPoint m_cursor;
};

// "ColorWheel": drags the cursor, which stays on the disc.
class ZenColorWheelRole : public Zen3dDraggerRole {
public:
    unsigned long input3d(ZenActor* actor, const ZenEvent& event, ZenTheater* theater, ZenScene* scene) override;
    const char* className() const override;
    unsigned long allowPointerMoved() const override;
    void activate3d(const Zen3dPoint& point, const long& index, ZenActor* actor) const override;
};

using zeninitZenColorWheel = ZenClassRegistration<ZenColorWheel>;
using zeninitZenColorWheelRole = ZenRoleRegistration<ZenColorWheelRole>;
