#pragma once

#include <zen/counted.h>

class Zen2dRegion;
class ZenActor;
class ZenDirector;
class ZenList;
class ZenView;
struct ZenEvent;
union _XEvent;

// The event loop. One thread: everything that follows is called back from a pass of the loop, and may enter the loop
// again through ZenDirector::readAndDispatchEvents().

void ZenPlay();                                  // passes for ever
unsigned long ZenDispatchToTimers();             // one pass without events and without waiting; 1
unsigned long ZenDispatchToDirector();           // the same
void ZenDispatchToWorkProcs();                   // each active work procedure once
unsigned long ZenDispatchEvent(_XEvent* xevent); // an event that the application read itself
unsigned long ZenInstanceDispatchEvent(const ZenDirector* director, _XEvent* xevent); // 0: no view has its window
void ZenViewManageEvent(ZenView* view, _XEvent* xevent);

int ZenGetTime();              // milliseconds, wrapping around: only differences mean something
ZenList* ZenGetAllDirectors(); // null before the first one
unsigned long ZenWindowsVersion();

// An action of the application's, shared by those that call it.
class ZenCallback : public ZenCounted {
public:
    virtual unsigned long activate(ZenActor* actor);
};

// Work between events. The loop calls it once in every pass while it is active, and does not wait as long as it says
// that more is to be done.
class ZenWorkProcedure : public ZenCallback {
public:
    virtual unsigned long doWork(ZenDirector* director);

    unsigned long active = 1;

private:
    friend class ZenWorkRound;

    unsigned long m_lastRound = 0; // in which the loop called it
};

// A descriptor is read by its callback whenever something has come, and at its end again and again until it is
// unregistered. One that turns out to be closed is let go and gets its error callback.
using ZenInputCallback = void (*)(int descriptor, void* data);
void ZenRegisterInput(int descriptor, ZenInputCallback read, void* data, ZenInputCallback error);
void ZenUnRegisterInput(int descriptor);

// Pointer motion and exposures that wait in the queue are gathered, so that windows keep up with the pointer.
extern unsigned long kro_compress_drag_events; // 1 at first
unsigned long ZenFastSkipMotionEvents();
void ZenFastSkipMotionEvents(unsigned long fast);
unsigned long ZenFastSkipMotionEvents(ZenView* view, ZenEvent& event); // 1 when the event was replaced by a later one
unsigned long ZenSkipMotionEvents(ZenView* view, ZenEvent& event, _XEvent* xevent);
void ZenCompressExposures(ZenView* view, Zen2dRegion& region, ZenEvent& event, _XEvent* xevent);
