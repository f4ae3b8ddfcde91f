#pragma once

class ZenDirector;
class ZenView;
struct ZenEvent;
union _XEvent;

// A key passes two stations, which typing.cpp explains. This is the first one, or null when the key concerns nobody.
ZenView* ZenAddresseeOf(ZenView* view, const _XEvent& xevent, const ZenEvent& key);

// Tab and Return act when they are released, but quick typists press the next key before that. This key belongs to
// where Tab or Return lead, so they are released first, and the new press is put back. False when neither of them is
// held.
bool ZenReleaseHeldKey(const ZenDirector* director, _XEvent& next);

// From the first station to the second, whose handlers get the key.
void ZenDeliverKey(ZenView* pointed, const ZenEvent& key);

void ZenNoteClick(ZenView* view); // the next keys of its window go there first
