/*
 * Shows a small window with a label, a bitmap or both for the actor under the pointer, after a
 * delay. What to show hangs on the actor as a user property. An event starts the director's one
 * timer, which keeps a copy of the event; when it fires, it finds the actor, asks it for an offset
 * and lets the director fill, place and show one reused window. The timer then runs once more to
 * hide that window. A cast that closes suspends the timer, which thereby drops its pointers to
 * stage, theater and scene.
 */
#include "display/dispatch.h"
#include "display/state.h"
#include "stage/balloon_data.h"

#include <zen/balloon.h>
#include <zen/makeup.h>
#include <zen/outline.h>
#include <zen/relief.h>
#include <zen/theater.h>

#include <utility>

namespace {

constexpr ZenPosition kNoPosition = ZenRight; // the answers of an actor without a balloon
constexpr unsigned short kNoSpace = 2;

const ZenKey* balloonKey()
{
    static const ZenKey* const key = ZenGetKey("BalloonKey", 1);
    return key;
}

} // namespace

// The result is good only until the next ZenSetBalloon for this actor, which deletes it.
const ZenBalloonData* ZenBalloonOf(const ZenActor* actor)
{
    return static_cast<const ZenBalloonData*>(actor->getUserProperty(balloonKey()));
}

// A balloon with neither label nor bitmap is no balloon: the property is removed. The old data are
// deleted last, when the actor no longer refers to them, so `data` may even be the old object
// itself.
void ZenSetBalloon(ZenActor* actor, const ZenBalloonData& data)
{
    const ZenBalloonData* const before = ZenBalloonOf(actor);
    if (data.label || data.bitmap)
        actor->setUserProperty(balloonKey(), new ZenBalloonData(data));
    else if (before)
        actor->removeUserProperty(balloonKey());
    delete before;
}

void ZenActor::setBalloonData(const char* label, ZenBitmap* bitmap, ZenPosition position, unsigned short space)
{
    ZenSetBalloon(this, {label, bitmap, position, space});
}

const char* ZenActor::getBalloonLabel() const
{
    const ZenBalloonData* const data = ZenBalloonOf(this);
    return data ? data->label.get() : nullptr;
}

ZenBitmap* ZenActor::getBalloonBitmap() const
{
    const ZenBalloonData* const data = ZenBalloonOf(this);
    return data ? static_cast<ZenBitmap*>(data->bitmap) : nullptr;
}

ZenPosition ZenActor::getBalloonLabelBitmapPosition() const
{
    const ZenBalloonData* const data = ZenBalloonOf(this);
    return data ? data->position : kNoPosition;
}

unsigned short ZenActor::getBalloonLabelBitmapSpace() const
{
    const ZenBalloonData* const data = ZenBalloonOf(this);
    return data ? data->space : kNoSpace;
}

// So far away, the pointer does not cover the balloon.
Zen2dPoint ZenActor::beforeMappingBalloon(const Zen2dPoint&)
{
    return {15, 15};
}

void ZenDirector::setBalloonMakeUp(ZenMakeUp* makeUp)
{
    if (!makeUp)
        return;
    // The new make-up is taken before the old one is released, so setting the same one again
    // cannot drop its last use in between.
    makeUp->use();
    std::exchange(m_state->balloonMakeUp, makeUp)->release();
}

void ZenDirector::showBalloon(unsigned long enable)
{
    m_state->balloonsEnabled = enable;
    hideBalloon();
    if (!enable) // a balloon may be about to appear
        suspendBalloonTimer();
}

unsigned long ZenDirector::mapBalloon(ZenActor* actor, const Zen2dPoint& screenPosition)
{
    const ZenBalloonData* const data = ZenBalloonOf(actor);
    if (!data)
        return 0;
    // Hidden first, so that the window does not change its contents and place in view.
    hideBalloon();
    if (!m_state->balloon)
        m_state->balloon = new ZenBalloonStage(this);
    // The window must have its contents before it is placed, because setBalloon gives it the size
    // that the limits below depend on.
    ZenBalloonStage* const balloon = m_state->balloon;
    balloon->setBalloon(data->label.get(), data->bitmap, data->position, data->space);

    // On a screen 1000 wide, a balloon of 120 may start at 880 at most, so one asked for at 950
    // moves left to 880. The casts keep the subtraction signed.
    const int rightmost = screenWidth() - static_cast<int>(balloon->width());
    const int lowest = screenHeight() - static_cast<int>(balloon->height());
    balloon->move({std::min(screenPosition.x, rightmost), std::min(screenPosition.y, lowest)});
    balloon->show();
    balloon->raise();
    return 1;
}

// Called for every event of every stage, so the server gets a request only if there is a balloon to hide.
void ZenDirector::hideBalloon()
{
    if (m_state->balloon && m_state->balloon->isShown())
        m_state->balloon->hide();
}

void ZenDirector::runBalloonTimer(ZenStage* stage, const ZenEvent& event)
{
    if (!m_state->balloonsEnabled)
        return;
    hideBalloon();
    awaitBalloon(stage, nullptr, nullptr, event, m_state->balloonShowDelay);
}

// In a scene, a balloon follows the pointer.
void ZenDirector::runBalloonTimer(ZenTheater* theater, ZenScene* scene, const ZenEvent& event)
{
    constexpr unsigned int kFollowDelay = 50; // milliseconds
    if (!m_state->balloonsEnabled)
        return;
    // While the pointer moves, a balloon in view stays there and is placed anew after the short
    // delay. Any other event hides it, and the full delay applies.
    const bool follows = event.type == ZenPointerMoved && m_state->balloon && m_state->balloon->isShown();
    if (!follows)
        hideBalloon();
    awaitBalloon(nullptr, theater, scene, event, follows ? kFollowDelay : m_state->balloonShowDelay);
}

void ZenDirector::awaitBalloon(ZenStage* stage, ZenTheater* theater, ZenScene* scene, const ZenEvent& event,
                               unsigned int delay)
{
    if (!m_state->balloonTimer)
        m_state->balloonTimer = new ZenBalloonTimer(this);
    // Either a stage or a theater with its scene is set, and the other is null. The event is
    // stored because it is needed only when the delay is over.
    ZenBalloonTimer* const timer = m_state->balloonTimer;
    timer->m_stage = stage;
    timer->m_theater = theater;
    timer->m_scene = scene;
    timer->m_event = event;
    // The next activation is to show a balloon, not to hide one.
    timer->m_shown = 0;
    timer->m_hideDelay = m_state->balloonHideDelay;
    timer->run(0, static_cast<int>(delay));
}

void ZenDirector::suspendBalloonTimer()
{
    ZenBalloonTimer* const timer = m_state->balloonTimer;
    if (!timer)
        return;
    hideBalloon();
    timer->suspend();
    // A stage or theater may be about to close, so the timer must not keep a pointer to it.
    timer->forget();
}

ZenBalloonTimer::ZenBalloonTimer(ZenDirector* director) : ZenTimer(director, 1, 0) {}

ZenBalloonTimer::~ZenBalloonTimer()
{
    // The director makes a new timer when it next needs one, instead of using this deleted one.
    director()->state().balloonTimer = nullptr;
}

// Leaves the event and the hide delay alone, because activate() still uses them after this call.
void ZenBalloonTimer::forget()
{
    m_stage = nullptr;
    m_theater = nullptr;
    m_scene = nullptr;
    m_shown = 0;
}

ZenActor* ZenBalloonTimer::pointed() const
{
    // These coordinates are relative to the window of the event; the root coordinates serve only
    // to place the balloon.
    const Zen2dPoint pointer(m_event.x, m_event.y);
    if (m_stage)
        return m_stage->contains(pointer, nullptr, 0, nullptr);
    return m_theater ? m_theater->contains(pointer, m_scene, 0, nullptr, 0) : nullptr;
}

// Runs in two turns. The first looks for an actor and shows its balloon, and the second, after the
// hide delay, takes it away and ends the wait.
void ZenBalloonTimer::activate()
{
    if (m_shown) {
        director()->suspendBalloonTimer();
        return;
    }
    // The search needs the stage or theater, so it comes before forget().
    ZenActor* const actor = pointed();
    forget();
    if (!actor)
        return director()->hideBalloon(); // a balloon may have followed the pointer up to here
    // The actor is asked before its balloon is looked up, so it can still set, change or remove
    // the balloon in this call. With the usual offset, a pointer at 300 puts the balloon at 315.
    const Zen2dPoint offset = actor->beforeMappingBalloon({m_event.x, m_event.y});
    if (!ZenBalloonOf(actor))
        return director()->hideBalloon();
    // During a drag, a balloon would cover the place where something is to be dropped. The timer runs on even so: the
    // loop of an application may wait for it.
    if (!ZenIsHeld(director(), ZenAnyButton))
        director()->mapBalloon(actor, {m_event.rootX + offset.x, m_event.rootY + offset.y});
    m_shown = 1; // last, because showing a window resets this timer
    run(0, static_cast<int>(m_hideDelay));
}

// The size of 1 by 1 only serves until setBalloon fits the window to its label. Override-redirect
// keeps the window manager from placing or decorating it.
ZenBalloonStage::ZenBalloonStage(ZenDirector* director) :
    ZenStage(director, Zen2dRect(0, 0, 1, 1), "Balloon", ZenOverrideRedirect, 0)
{
}

ZenBalloonStage::~ZenBalloonStage() = default;

const char* ZenBalloonStage::className() const
{
    return "ZenBalloonStage";
}

// A closing director deletes all windows except menus. It deletes the balloon separately.
unsigned long ZenBalloonStage::isAMenu() const
{
    return 1;
}

void ZenBalloonStage::handleInput(const ZenEvent& event)
{
    // Input that reaches the balloon itself hides it too; other events are ignored here.
    if (ZenIsUserInput(event.type))
        hide();
}

void ZenBalloonStage::setBalloon(const char* label, ZenBitmap* bitmap, ZenPosition position, unsigned short space)
{
    constexpr unsigned short kThickness = 1;
    constexpr unsigned int kMargin = 4;

    ZenMakeUp* const makeUp = director()->balloonMakeUp();
    setBackground(makeUp->background()); // visible until the label is drawn
    // Up to the flush at the end, changes are only collected, so the label does not appear half
    // updated.
    beginDrawing();
    // The label is made once and then reused, so each property that the constructor takes from the
    // arguments must also be set in the other branch.
    if (!m_label) {
        m_label = new ZenReliefLabel(director(), Zen2dPoint(), label, bitmap, position, kThickness, space, makeUp);
        append(m_label, 0);
    } else {
        m_label->setLabel(label);
        m_label->setBitmap(bitmap);
        m_label->setAlignement(position);
        m_label->setLabelBitmapSpace(space);
        if (makeUp != m_label->makeUp()) {
            m_label->setMakeUp(makeUp);
            m_label->computeMakeUps();
        }
    }
    // The margin is added to a freshly fitted box at every call, so it does not pile up. A label
    // of 80 by 20 is stretched to 84 by 24 from the same corner, and the window takes that size.
    m_label->fitToContents();
    const Zen2dRect fitted = m_label->bbox2d(nullptr);
    const Zen2dRect roomy(fitted.x, fitted.y, fitted.w + kMargin, fitted.h + kMargin);
    m_label->apply2d(ZenCompute2dMatrix(fitted, roomy));
    resize(roomy.w, roomy.h);
    flushDrawing(1);
}
