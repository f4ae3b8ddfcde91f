#pragma once

class ZenDirector;
class ZenView;
class Zen2dPoint;
struct ZenEvent;
union _XEvent;

// Null when no view has the window.
ZenView* ZenViewOf(const ZenDirector* director, unsigned long window);
ZenView* ZenViewIn(const ZenView* window, const Zen2dPoint& place); // the innermost one
ZenView* ZenWindowOf(ZenView* view);                                // that has no parent
ZenView* ZenReceiverOf(ZenView* view); // of its input: the view that holds the director's grab, or else this one
ZenEvent ZenSeenFrom(const ZenView* view, const ZenEvent& event); // in the coordinates of another view
void ZenRecordAndDeliver(ZenView* view, ZenEvent& event);

// Presses: see presses.cpp.
ZenView* ZenPressedAt(const ZenDirector* director, const Zen2dPoint& place); // with all lists closed; may be null
void ZenTakePress(ZenView* view, unsigned long time, bool isOfWheel);        // that the server has sent elsewhere
void ZenLosePointer(const ZenView* vanished, unsigned long request);         // the server takes it from what is hidden

// Leads what the user has done while the program was busy: see late_input.cpp.
void ZenLeadLateInput(const ZenDirector* director, _XEvent& event);
// Takes the last event of this type and window that can be reached. False when it is this one.
bool ZenSkipToLast(const ZenDirector* director, _XEvent& event);
