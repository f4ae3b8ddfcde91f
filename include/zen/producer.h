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

// An editing mode. While a producer is installed on a stage, it gets the events in place of the actors, and draws its
// own feedback over the window. A producer belongs to the stage that it is made for, which deletes it with itself.
//
// Meanwhile, text fields in this window get no keys, not even with the focus. The stage's takeInput(field) gives all
// events to a field, and takeInput(nullptr) gives them back to the producer.
//
// Feedback is drawn with the stage's ghostMakeUp(), so that drawing it again erases it. The stage calls expose2d() at
// the end of each redraw, for the part that was redrawn; the producer calls it before and after each change of the
// feedback. All calls between two changes must draw the same: draw from what the producer remembers, not from actors
// that others may change.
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
    ZenProducer(ZenStage* stage, ZenProducer* previous); // callPrevious() brings the previous one back
    ZenProducer(ZenScene* scene, ZenProducer* previous); // theater->setProducer() then installs it
    virtual ~ZenProducer();
    ZenProducer(const ZenProducer&) = delete;
    ZenProducer& operator=(const ZenProducer&) = delete;

    virtual unsigned long input2d(const ZenEvent& event); // 1 when the event was used
    virtual unsigned long input3d(const ZenEvent& event);
    virtual void expose2d(const Zen2dRegion* region); // draws the feedback; null: without a clip
    virtual void expose3d(const Zen2dRegion* region);
    virtual void abort(); // ends the gesture: another mode begins, or the window is hidden while a button is held
    virtual void init();  // called when it is installed
    virtual const char* className() const;
    virtual void setStage(ZenStage* stage); // also of the producers that it consists of
    virtual void setTheater(ZenTheater* theater);
    virtual void setScene(ZenScene* scene); // does not make the scene its owner

    ZenDirector* director() const;
    ZenStage* stage() const { return m_stage; }
    ZenProducer* previous() const { return m_previous; }
    void callPrevious();
    const Zen2dMatrix* toStage() const;               // the stage's transformer
    ZenTheater* theater() const { return m_theater; } // where it is installed
    ZenScene* scene() const { return m_scene; }
    const Zen3dMatrix* toScene(unsigned long invariant) const; // from the world to the window, and back
    const Zen3dMatrix* toWorld(unsigned long invariant) const;

    void markWatched() {} // does nothing: every producer tells when it is deleted

protected:
    // For modes that do the same in stages and in scenes. Unless they are overridden, input2d() and input3d() call
    // input(), with a multiple click as a press that has its count.
    virtual unsigned long input(const ZenEvent& event);
    void expose(); // draws the feedback without a clip
    ZenCast* cast() const;
    ZenActor* actorUnder(const ZenEvent& event, const char* className = nullptr) const;
    bool isHere(const ZenActor* actor) const; // others may delete or remove it during a gesture
    void setCursor(ZenCursor* cursor);        // null: the usual one

private:
    friend class ZenScene;
    friend class ZenStage;
    friend class ZenTheater;

    unsigned long answer(const ZenEvent& event);
    void watchButtons(const ZenEvent& event);
    void leaveTheaters();
    static void forget(const ZenScene* scene);

    ZenStage* m_stage = nullptr;
    ZenScene* m_scene = nullptr;
    ZenTheater* m_theater = nullptr;
    ZenProducer* m_previous;
    bool m_holdsButton = false; // pressed in the window, and not released there
};
