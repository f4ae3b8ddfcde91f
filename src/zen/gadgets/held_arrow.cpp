/*
 * press() moves the thumb once, draws the arrow as pressed and leaves the repetition to a timer,
 * which release() deletes after drawing the arrow again. The callback may delete the stage and the
 * bar or call release(), so the watches are tested after it and before anything else is touched.
 */
#include "gadgets/held_arrow.h"
#include "display/dispatch.h"
#include "gadgets/lengthwise.h"

#include <zen/decor.h>
#include <zen/loop.h>
#include <zen/stage.h>
#include <zen/timer.h>

#include <utility>

namespace {

constexpr unsigned int kFirstPeriod = 200, kFaster = 10; // milliseconds

bool step(ZenStage* stage, ZenScrollBar* bar, ZenScrollBar::Part arrow)
{
    return ZenMoveTo(stage, bar,
                     bar->value() + (arrow == ZenScrollBar::FirstArrow ? -bar->increment() : bar->increment()));
}

void adjustDecorationOf(const ZenActor* bar)
{
    if (auto* const decor = ZenDecor::_inDecor ? bar->getUserProperty(ZenDecor::_inDecor) : nullptr)
        static_cast<ZenDecor*>(decor)->adjust();
}

} // namespace

class ZenHeldArrow::Repeat : public ZenTimer {
public:
    Repeat(ZenStage* stage, ZenScrollBar* bar, ZenScrollBar::Part arrow, Changed changed, bool pointerHolds) :
        ZenTimer(stage->director(), 1, 0), m_stage(stage), m_bar(bar), m_arrow(arrow), m_changed(std::move(changed)),
        m_pointerHolds(pointerHolds)
    {
        run(0, kFirstPeriod);
    }

    void activate() override
    {
        if (!m_bar || !m_stage)
            return;
        // A button that is no longer down ends the repetition even without a call to release().
        if (m_pointerHolds && !(m_stage->isShown() && ZenIsHeld(director(), ZenButton1)))
            return showReleased();
        auto* const bar = static_cast<ZenScrollBar*>(m_bar.get());
        const ZenWatch<ZenTimer> exists(this);
        if (!step(m_stage.get(), bar, m_arrow))
            return;
        m_changed(m_stage.get(), bar);
        // The callback may have called release(), which deletes this timer, so exists is tested
        // before any member.
        if (!exists || !m_bar || !m_stage)
            return;
        adjustDecorationOf(bar);
        // The periods go 200, 190, 180 and so on down to 10, where they stay. At the end of the
        // bar no further run is set.
        if (exists && m_bar && !bar->isAtEnd(m_arrow))
            run(0, static_cast<int>(period() > kFaster ? period() - kFaster : period()));
    }

    void showReleased()
    {
        if (m_bar && m_stage)
            static_cast<ZenScrollBar*>(m_bar.get())->bufferedDraw(m_arrow);
    }

private:
    ZenWatch<ZenStage> m_stage;
    ZenWatch<ZenActor> m_bar;
    ZenScrollBar::Part m_arrow;
    Changed m_changed;
    bool m_pointerHolds; // false while a recording is played
};

void ZenHeldArrow::press(ZenStage* stage, ZenScrollBar* bar, ZenScrollBar::Part arrow, Changed changed)
{
    release();
    // Read before the callback, during which the button may go up.
    const bool pointerHolds = ZenIsHeld(stage->director(), ZenButton1);
    m_isHeld = true;
    if (!step(stage, bar, arrow) || !ZenOutlive(stage, bar, [&] { changed(stage, bar); }))
        return;
    if (!m_isHeld || m_repeat) // an event loop in the callback has got the release, or another press
        return;
    // The bar is inverted just for this one drawing of the arrow.
    bar->invert();
    if (!ZenOutlive(stage, bar, [=] { bar->bufferedDraw(arrow); }))
        return;
    bar->invert();
    m_repeat = new Repeat(stage, bar, arrow, std::move(changed), pointerHolds);
}

void ZenHeldArrow::release()
{
    m_isHeld = false;
    auto* const repeat = static_cast<Repeat*>(m_repeat.get());
    if (!repeat)
        return;
    // Cleared before the drawing, so that a nested release() finds no timer to delete a second
    // time.
    m_repeat = nullptr;
    const ZenWatch<ZenTimer> exists(repeat);
    repeat->showReleased();
    if (exists)
        delete repeat;
}
