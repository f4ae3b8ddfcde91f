#include "display/whole.h"
#include "editing/attachment_marks.h"
#include "foundation/place.h"
#include "stage/quiet.h"

#include <zen/attach_hook.h>
#include <zen/director.h>
#include <zen/makeup.h>
#include <zen/stage.h>

#include <algorithm>
#include <iterator>
#include <utility>

namespace {

// Asks the actors for their flag: an actor that is drawn as selected for the first time is not in the stage's selection
// list yet.
std::vector<const ZenActor*> selectedOn(ZenStage* stage)
{
    std::vector<const ZenActor*> selected;
    stage->apply(
        [](ZenActor* actor, void* found) {
            if (actor->isSelected() && actor->getStage()->isVisible(actor))
                static_cast<std::vector<const ZenActor*>*>(found)->push_back(actor);
        },
        &selected);
    return selected;
}

// The area of the marks that differ. Marks that both lists share at their beginning and end are left out.
Zen2dRegion differenceOf(const ZenMarks& before, const ZenMarks& now)
{
    const auto [firstBefore, firstNow] = std::mismatch(before.begin(), before.end(), now.begin(), now.end());
    const auto [lastBefore, lastNow] = std::mismatch(before.rbegin(), std::reverse_iterator(firstBefore), now.rbegin(),
                                                     std::reverse_iterator(firstNow));
    Zen2dRegion area;
    const auto add = [&area](const ZenMark& mark) { area.extendBy(mark.box()); };
    std::for_each(firstBefore, lastBefore.base(), add);
    std::for_each(firstNow, lastNow.base(), add);
    return area;
}

} // namespace

ZenAttachHook::ZenAttachHook(unsigned long frame) : m_frame(frame) {}

ZenAttachHook::~ZenAttachHook() = default;

void ZenAttachHook::init()
{
    if (!stage() || m_markerMakeUp)
        return;
    ZenDirector* const director = stage()->director();
    ZenMakeUp* makeUp = director->makeUpFont(director->defaultMakeUp(), director->font("%helvetica-14-IB"));
    m_lineMakeUp = makeUp;
    if (m_frame)
        makeUp = director->makeUpFillStyle(director->makeUpPattern(makeUp, director->pattern("gray")), ZenFillStippled);
    m_markerMakeUp = director->makeUpForeground(makeUp, director->color("red", 0));
    m_springMakeUp = director->makeUpLineWidth(director->makeUpForeground(makeUp, director->color("yellow", 0)), 2);
}

void ZenAttachHook::drawFrame()
{
    ZenMarks marks;
    ZenAddFrameMarks(marks, stage(), m_markerMakeUp);
    for (const ZenMark& mark : marks)
        mark.draw(stage());
}

void ZenAttachHook::drawAttachment(const ZenActor* actor)
{
    ZenMarks marks;
    ZenAddAttachmentMarks(marks, stage(), actor, {m_markerMakeUp, m_springMakeUp, m_lineMakeUp});
    for (const ZenMark& mark : marks)
        mark.draw(stage());
}

// In a stage with a buffer, afterCopy() shows the marks.
void ZenAttachHook::afterDraw(const ZenCanvas* canvas, const Zen2dMatrix*, const Zen2dRegion* region)
{
    if (canvas == stage())
        show(*region);
}

// The stage's own buffer holds the whole window. Any other buffer holds a part of the window, which `transformer` moves
// to the origin of the buffer.
void ZenAttachHook::afterCopy(const ZenCanvas* buffer, const Zen2dMatrix* transformer, const Zen2dRegion* region)
{
    if (!stage())
        return;
    Zen2dRegion part = region ? *region : Zen2dRegion(ZenWholeOf(*stage()));
    if (buffer != stage()->hasDoubleBuffer()) {
        const Zen2dPoint origin = ZenTransformed(Zen2dPoint(), stage()->transformer());
        const Zen2dPoint there = ZenTransformed(Zen2dPoint(), transformer);
        part.translate(origin.x - there.x, origin.y - there.y);
    }
    show(part);
}

// Marks may be visible where their actor is outside the window and not drawn.
void ZenAttachHook::invalidateActorCall(const ZenActor* actor)
{
    if (!actor->isSelected())
        return;
    init();
    ZenMarks marks;
    ZenAddAttachmentMarks(marks, stage(), actor, {m_markerMakeUp, m_springMakeUp, m_lineMakeUp});
    for (const ZenMark& mark : marks)
        stage()->invalidate(mark.box());
}

ZenMarks ZenAttachHook::marks() const
{
    ZenMarks marks;
    if (m_frame)
        ZenAddFrameMarks(marks, stage(), m_markerMakeUp);
    for (const ZenActor* actor : selectedOn(stage()))
        ZenAddAttachmentMarks(marks, stage(), actor, {m_markerMakeUp, m_springMakeUp, m_lineMakeUp});
    return marks;
}

// Draws marks only where the window has been redrawn: elsewhere a producer's ghost may lie over them. Where marks have
// changed, the stage redraws their area first.
void ZenAttachHook::show(Zen2dRegion redrawn)
{
    init();
    ZenMarks marks = this->marks();
    const Zen2dRegion changed = differenceOf(m_shown, marks);
    if (changed.count) {
        const ZenSwitchedOff noHooks(ZenAllowHooksUpdated);
        stage()->drawAll(&changed, 1);
        for (unsigned short i = 0; i < changed.count; ++i)
            redrawn.append(changed.rectangle(i).grown(1)); // the stage draws one more pixel on each side
    }
    m_shown = std::move(marks);

    stage()->prepare(&redrawn);
    for (const ZenMark& mark : m_shown)
        if (redrawn.intersects(mark.box()))
            mark.draw(stage());
    stage()->end();
}

ZenActor* ZenAttachHook::onFixedElasticPoint(ZenPosition& side, const Zen2dPoint& point) const
{
    side = ZenNowhere;
    if (!stage())
        return nullptr;
    for (ZenActor* actor : stage()->selectionList()) {
        if (!stage()->isVisible(actor))
            continue;
        side = ZenArrowHeadUnder(point, stage(), actor);
        if (!side)
            continue;
        const bool isAcross = side == ZenLeft || side == ZenRight;
        stage()->setCursor(stage()->director()->cursor(isAcross ? "sb_h_double_arrow" : "sb_v_double_arrow"));
        return actor;
    }
    stage()->setCursor(nullptr);
    return nullptr;
}
