#pragma once

#include <zen/event.h>
#include <zen/geometry2d.h>

class ZenDirector;
class ZenStage;

// An editing mode: while it is installed on a stage it gets the events in place of the actors, and draws its own
// feedback over the window. It belongs to the stage that it is made for, which deletes it with itself.
//
// What follows the pointer is drawn with the stage's ghostMakeUp(): a second time erases it. The stage calls expose2d()
// at the end of each redraw, for the part that was redrawn; the producer calls it around each change of its own.
// Between the two it has to draw the same, so from what the producer remembers, not from actors that others may change.
//
//     void Line::expose2d(const Zen2dRegion* region)
//     {
//         const ZenDrawingScope drawing(stage(), region);
//         stage()->line(stage()->ghostMakeUp(), m_start, m_end, nullptr);
//     }
//     ...
//     expose2d(nullptr); // erases the line
//     m_end = pointer;
//     expose2d(nullptr);
class ZenProducer {
public:
    ZenProducer(ZenStage* stage, ZenProducer* previous); // the previous one takes over again with callPrevious()
    virtual ~ZenProducer();
    ZenProducer(const ZenProducer&) = delete;
    ZenProducer& operator=(const ZenProducer&) = delete;

    virtual unsigned long input2d(const ZenEvent& event); // 1 when it used the event
    virtual void expose2d(const Zen2dRegion* region);     // draws its ghost; null: without a clip
    virtual void abort();                                 // drops what it was doing
    virtual void init();                                  // begins: it was installed
    virtual const char* className() const;
    virtual void setStage(ZenStage* stage); // with the producers that it is made of

    ZenDirector* director() const;
    ZenStage* stage() const { return m_stage; }
    ZenProducer* previous() const { return m_previous; }
    void callPrevious();
    const Zen2dMatrix* toStage() const; // the stage's transformer

    void markWatched() {} // there are few: each says that it dies

private:
    friend class ZenStage;

    ZenStage* m_stage;
    ZenProducer* m_previous;
};
