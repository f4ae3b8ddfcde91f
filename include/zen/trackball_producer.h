#pragma once

#include <zen/counted.h>
#include <zen/producer.h>
#include <zen/trackball.h>
#include <zen/watch.h>

class ZenSpinProcedure;

// Turns the whole view of a scene about the origin of the world, as if a ball were behind the window.
class ZenTrackBallProducer : public ZenProducer {
public:
    ZenTrackBallProducer(ZenScene* scene, ZenProducer* previous);
    ~ZenTrackBallProducer() override;

    void expose3d(const Zen2dRegion* region) override;
    void abort() override;
    const char* className() const override;

    // Turns what the camera sees about a point before the eye.
    virtual void activate3d(const Zen3dPoint& centre, const Zen3dMatrix& rotation, const Zen3dMatrix& view);

    // With on 1, the view goes on turning after a drag, by the last step, while the producer is installed on a theater.
    void spin(unsigned long on, ZenDirector* director);
    unsigned long isSpinning() const;
    void pauseSpinning(); // the next call goes on

    unsigned long liveUpdate = 1;      // 0 turns the view only at the release, and shows the ball meanwhile
    unsigned long fastInteraction = 0; // 1 shows boxes during a drag
    unsigned short buttonMask;         // at first ZenButton2 | ZenButton3

private:
    friend class ZenSpinProcedure;

    unsigned long input(const ZenEvent& event) override;
    void turn(); // by the drag so far
    unsigned long step();

    ZenTrackBall m_ball;
    Zen3dMatrix m_view;  // at the press
    Zen3dPoint m_centre; // the origin of the world, as that view shows it
    bool m_drags = false;
    unsigned short m_pressed = 0; // the button of that drag
    ZenUse<ZenSpinProcedure> m_spin;
    ZenWatch<ZenDirector> m_spinDirector;
};
