// How a stage and its actors follow the size of the window.

#include "display/whole.h"
#include "stage/attachments.h"

#include <zen/outline.h>
#include <zen/stage.h>
#include <zen/watch.h>

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

float ratio(unsigned long now, unsigned long before)
{
    return static_cast<float>(now) / static_cast<float>(before);
}

// The length that the factor has turned into `now`, or 0 if no whole length gives exactly this factor.
unsigned int lengthBefore(unsigned int now, float factor)
{
    const double length = std::round(now / static_cast<double>(factor));
    if (!(length >= 1 && length <= std::numeric_limits<unsigned short>::max())) // the greatest length of a window
        return 0;
    const auto before = static_cast<unsigned int>(length);
    return ratio(now, before) == factor ? before : 0;
}

std::array<unsigned long, 10> attachmentsOf(const ZenActor* actor)
{
    std::array<unsigned long, 10> attachments{};
    auto next = attachments.begin();
    for (ZenPosition side : {ZenLeft, ZenTop, ZenRight, ZenBottom, ZenHorizontal, ZenVertical})
        *next++ = actor->getAttachment(side);
    for (ZenPosition side : {ZenLeft, ZenTop, ZenRight, ZenBottom})
        *next++ = actor->getAttachmentDistance(side);
    return attachments;
}

} // namespace

void ZenStage::handleResize(const Zen2dRect& from, const Zen2dRect& to)
{
    const ZenBitmap* const buffer = backBuffer();
    const bool renewsBuffer = buffer && (buffer->width() != to.w || buffer->height() != to.h);
    ZenView::handleResize(to, to); // only stores the new size: callbacks come after the actors

    if (from.w != to.w || from.h != to.h) {
        const ZenWatch<ZenView> exists(this);
        if (m_followsSize) {
            beginDrawing();
            applyResize(ratio(to.w, from.w), ratio(to.h, from.h));
            if (renewsBuffer) // everything is drawn again below
                m_damage.count = 0;
            flushContents();
        }
        if (exists)
            callResize(from, to);
        if (exists)
            stageResized();
        if (!exists)
            return;
    }
    // The application may have resized the window: `from` is then equal to `to`, but the buffer is not renewed yet.
    if (renewsBuffer)
        drawAll(nullptr, 1);
}

void ZenStage::applyResize(float sx, float sy)
{
    struct Factors {
        ZenStage* stage;
        float x, y;
    } factors{this, sx, sy};
    beginDrawing();
    apply(
        [](ZenActor* actor, void* data) {
            const Factors& by = *static_cast<Factors*>(data);
            by.stage->applyResize(actor, by.x, by.y);
        },
        &factors);
    flushDrawing(1);
}

// Each resize rounds, and dragging the border of a window causes hundreds of resizes. So that errors don't add up, an
// actor is computed from its place before the first resize, until somebody moves the actor or changes its attachments.
void ZenStage::applyResize(ZenActor* actor, float sx, float sy)
{
    unsigned short sides = 0;
    if (!ZenComputeAttachs(actor, sides)) {
        m_followers.erase(actor);
        return;
    }
    const Zen2dRect window = ZenWholeOf(*this);
    const Zen2dRect before(0, 0, lengthBefore(window.w, sx), lengthBefore(window.h, sy));
    const Zen2dRect box = actor->bbox2d(nullptr);
    const auto attachments = attachmentsOf(actor);

    Follower follower = m_followers[actor];
    if (before.w && before.h && follower.window == before && follower.box == box &&
        follower.attachments == attachments) {
        sx = ratio(window.w, follower.firstWindow.w);
        sy = ratio(window.h, follower.firstWindow.h);
    } else {
        follower = {box, before, box, window, attachments};
    }
    Zen2dRect target = follower.first;
    _ZenResizeByAttachments_(actor, sx, sy, follower.first, target, window);
    if (target != box)
        actor->apply2d(ZenCompute2dMatrix(box, target));

    follower.box = actor->bbox2d(nullptr);
    follower.window = follower.firstWindow.w && follower.firstWindow.h ? window : Zen2dRect();
    m_followers[actor] = follower;
}
