#pragma once

#include <zen/stage.h>
#include <zen/timer.h>

class ZenReliefLabel;

// The small window that says what the actor under the pointer is for. Each director has one balloon, made when it is
// first needed.
class ZenBalloonStage : public ZenStage {
public:
    explicit ZenBalloonStage(ZenDirector* director);
    ~ZenBalloonStage() override;

    const char* className() const override;
    unsigned long isAMenu() const override;
    void handleInput(const ZenEvent& event) override;

    void setBalloon(const char* label, ZenBitmap* bitmap, ZenPosition position, unsigned short space);

private:
    ZenReliefLabel* m_label = nullptr;
};

// Shows the balloon when the pointer has rested, and hides it again after a while.
class ZenBalloonTimer : public ZenTimer {
public:
    explicit ZenBalloonTimer(ZenDirector* director);
    ~ZenBalloonTimer() override;
    void activate() override;

private:
    friend class ZenDirector;

    void forget();
    ZenActor* pointed() const;

    // Where the last event was: in a stage, or in a theater that a scene shows.
    ZenStage* m_stage = nullptr;
    ZenTheater* m_theater = nullptr;
    ZenScene* m_scene = nullptr;
    ZenEvent m_event;
    unsigned long m_shown = 0;
    unsigned int m_hideDelay = 0; // milliseconds
};
