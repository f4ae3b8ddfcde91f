#pragma once

class ZenDirector;
class ZenView;
struct ZenEvent;

ZenView* ZenViewOf(const ZenDirector* director, unsigned long window); // null when it is no view's
ZenView* ZenWindowOf(ZenView* view);                                   // that has no parent
ZenView* ZenReceiverOf(ZenView* view); // of its input: the view that holds the director's grab, or else this one
ZenEvent ZenSeenFrom(const ZenView* view, const ZenEvent& event); // in the coordinates of another view
void ZenRecordAndDeliver(ZenView* view, ZenEvent& event);
bool ZenEndHold(const ZenDirector* director); // that ZenHoldUntilRelease() has begun; false if there was none
