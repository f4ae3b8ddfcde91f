#pragma once

#include <zen/attributes.h>
#include <zen/counted.h>
#include <zen/geometry2d.h>
#include <zen/hooks.h>

#include <vector>

class ZenMakeUp;
struct ZenMark;

// Shows how the selected actors of a stage follow a resize. A line from a side of an actor to the edge of the window
// stands for a fixed distance, a spring for an elastic one. Where a side has both, an arrow head with the distance
// stands between them.
class ZenAttachHook : public ZenStageHook {
public:
    explicit ZenAttachHook(unsigned long frame = 0); // 1: also draws a frame around the visible area
    ~ZenAttachHook() override;

    void afterDraw(const ZenCanvas* canvas, const Zen2dMatrix* transformer, const Zen2dRegion* region) override;
    void afterCopy(const ZenCanvas* buffer, const Zen2dMatrix* transformer, const Zen2dRegion* region) override;
    void invalidateActorCall(const ZenActor* actor) override;

    void init(); // makes the makeups, once the hook is installed

    // What the hook draws after each redraw. For applications that draw on the stage themselves, after init().
    void drawFrame();
    void drawAttachment(const ZenActor* actor);

    // The selected actor whose arrow head is under a point of the window, and the side of the arrow head. The cursor
    // changes there.
    ZenActor* onFixedElasticPoint(ZenPosition& side, const Zen2dPoint& point) const;

private:
    std::vector<ZenMark> marks() const;
    void show(Zen2dRegion redrawn);

    unsigned long m_frame;
    ZenUse<ZenMakeUp> m_markerMakeUp, m_springMakeUp, m_lineMakeUp;
    std::vector<ZenMark> m_shown; // what the window shows now
};
