#pragma once

#include <zen/counted.h>

class Zen2dRegion;
class ZenActor;
class ZenDirector;
class ZenList;
class ZenView;
struct ZenEvent;
union _XEvent;

// The event loop, which runs in one thread and calls everything else: handlers, callbacks, timers and work procedures.
// Any of them may enter the loop again, through ZenDirector::readAndDispatchEvents().

void ZenPlay();                                  // runs for ever
unsigned long ZenDispatchToTimers();             // due timers and work procedures, without waiting; returns 1
unsigned long ZenDispatchToDirector();           // the same
void ZenDispatchToWorkProcs();                   // calls each active work procedure once
unsigned long ZenDispatchEvent(_XEvent* xevent); // an event that the application read itself
unsigned long ZenInstanceDispatchEvent(const ZenDirector* director, _XEvent* xevent); // 0: no view has its window
void ZenViewManageEvent(ZenView* view, _XEvent* xevent);

int ZenGetTime();              // milliseconds, wrapping around: only differences mean something
ZenList* ZenGetAllDirectors(); // null before the first one
unsigned long ZenWindowsVersion();

// An action of the application. Several actors may share one callback.
class ZenCallback : public ZenCounted {
public:
    virtual unsigned long activate(ZenActor* actor);
};

// Work between events. The loop calls each active work procedure once in every pass, and does not wait for events while
// doWork() returns 1.
class ZenWorkProcedure : public ZenCallback {
public:
    virtual unsigned long doWork(ZenDirector* director);

    unsigned long active = 1;

private:
    friend class ZenWorkRound;

    unsigned long m_lastRound = 0; // in which it was last called
};

// Calls `read` whenever there is something to read. At the end of a file that is always so: unregister the descriptor
// then. A descriptor that was closed is unregistered, and `error` is called.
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
