#pragma once

#include <zen/attributes.h>
#include <zen/counted.h>
#include <zen/geometry2d.h>
#include <zen/hooks.h>

#include <vector>

class ZenMakeUp;
struct ZenMark;

// Shows over a stage how its selected actors follow a resize: a line from an attached side to the edge of the window
// keeps its length, a spring stretches. Where one is both, an arrow head with the distance stands between the two.
class ZenAttachHook : public ZenStageHook {
public:
    explicit ZenAttachHook(unsigned long frame = 0); // 1: also a frame around all that can be seen
    ~ZenAttachHook() override;

    void afterDraw(const ZenCanvas* canvas, const Zen2dMatrix* transformer, const Zen2dRegion* region) override;
    void afterCopy(const ZenCanvas* buffer, const Zen2dMatrix* transformer, const Zen2dRegion* region) override;
    void invalidateActorCall(const ZenActor* actor) override;

    void init(); // makes its makeups, once it has a stage

    // For drawing of one's own on its stage, after init(): what it draws by itself after each redraw.
    void drawFrame();
    void drawAttachment(const ZenActor* actor);

    // The selected actor whose arrow head is under a point of the window, and on which of its sides. The cursor tells
    // the user.
    ZenActor* onFixedElasticPoint(ZenPosition& side, const Zen2dPoint& point) const;

private:
    std::vector<ZenMark> marks() const;
    void show(Zen2dRegion redrawn);

    unsigned long m_frame;
    ZenUse<ZenMakeUp> m_markerMakeUp, m_springMakeUp, m_lineMakeUp;
    std::vector<ZenMark> m_shown; // over the window
};
