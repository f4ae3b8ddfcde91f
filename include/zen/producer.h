#pragma once

#include <zen/event.h>
#include <zen/geometry2d.h>

class ZenDirector;
class ZenStage;

// An editing mode: while it is installed on a stage it gets the events in place of the actors, and draws its own
// feedback over the window, best with the stage's ghostMakeUp(). It belongs to the stage that it is made for, which
// deletes it with itself.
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

    ZenDirector* director() const;
    ZenStage* stage() const { return m_stage; }
    void setStage(ZenStage* stage);
    ZenProducer* previous() const { return m_previous; }
    void callPrevious();
    const Zen2dMatrix* toStage() const; // the stage's transformer

    void markWatched() {} // there are few: each says that it dies

private:
    friend class ZenStage;

    ZenStage* m_stage;
    ZenProducer* m_previous;
};
