#pragma once

#include <zen/event.h>
#include <zen/geometry2d.h>

class Zen3dMatrix;
class ZenActor;
class ZenCast;
class ZenCursor;
class ZenDirector;
class ZenScene;
class ZenStage;
class ZenTheater;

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
    ZenProducer(ZenScene* scene, ZenProducer* previous); // works in 3D, once a theater has it
    virtual ~ZenProducer();
    ZenProducer(const ZenProducer&) = delete;
    ZenProducer& operator=(const ZenProducer&) = delete;

    virtual unsigned long input2d(const ZenEvent& event); // 1 when it used the event
    virtual unsigned long input3d(const ZenEvent& event);
    virtual void expose2d(const Zen2dRegion* region); // draws its ghost; null: without a clip
    virtual void expose3d(const Zen2dRegion* region);
    virtual void abort(); // drops what it was doing: another mode begins, or the window is hidden
    virtual void init();  // begins: it was installed
    virtual const char* className() const;
    virtual void setStage(ZenStage* stage); // with the producers that it is made of
    virtual void setTheater(ZenTheater* theater);
    virtual void setScene(ZenScene* scene); // to lend it one for an event: it is then nobody's

    ZenDirector* director() const;
    ZenStage* stage() const { return m_stage; }
    ZenProducer* previous() const { return m_previous; }
    void callPrevious();
    const Zen2dMatrix* toStage() const;               // the stage's transformer
    ZenTheater* theater() const { return m_theater; } // where it is in use
    ZenScene* scene() const { return m_scene; }
    const Zen3dMatrix* toScene(unsigned long invariant) const; // from the world to the window, and back
    const Zen3dMatrix* toWorld(unsigned long invariant) const;

    void markWatched() {} // there are few: each says that it dies

protected:
    // For modes that do the same in stages and in scenes. input2d() and input3d() come to input() unless overridden,
    // and a multiple click comes as a press that counts it.
    virtual unsigned long input(const ZenEvent& event);
    void expose(); // its ghost, without a clip
    ZenCast* cast() const;
    ZenActor* actorUnder(const ZenEvent& event, const char* className = nullptr) const;
    bool isHere(const ZenActor* actor) const; // it may be deleted or taken away in the middle of a gesture
    void setCursor(ZenCursor* cursor);        // null: the usual one

private:
    friend class ZenScene;
    friend class ZenStage;
    friend class ZenTheater;

    unsigned long answer(const ZenEvent& event);
    void leaveTheaters();
    static void forget(const ZenScene* scene);

    ZenStage* m_stage = nullptr;
    ZenScene* m_scene = nullptr;
    ZenTheater* m_theater = nullptr;
    ZenProducer* m_previous;
};
