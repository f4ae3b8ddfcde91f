#pragma once

class ZenDirector;
class ZenView;
struct ZenEvent;
union _XEvent;

// Gives a key to the view where the user types, which need not be the view under the pointer.
void ZenDeliverKey(ZenView* pointed, const ZenEvent& key);

void ZenNoteClick(ZenView* view); // the next keys of its window go there first

// The view that the server should have sent the key to, or null when the key concerns nobody.
ZenView* ZenAddresseeOf(ZenView* view, const _XEvent& xevent, const ZenEvent& key);

// Tab and Return act when they are released, but quick typists press the next key before that. This key belongs to
// where Tab or Return lead, so they are released first, and the new press is put back. False when neither of them is
// held.
bool ZenReleaseHeldKey(const ZenDirector* director, _XEvent& next);
