#pragma once

#include <zen/geometry2d.h>

#include <optional>

class ZenView;

// The X window that the window manager manages: the view's own, or one around it.
unsigned long ZenManagedWindow(const ZenView* view);

// How far the window manager's frame reaches beyond a window on each side. Nothing when the window has no frame.
struct ZenFrameWidths {
    int left, right, top, bottom;
};
std::optional<ZenFrameWidths> ZenFrameAround(const ZenView* view);

// The area of the screen that a window covers together with its frame. A window that has no frame yet will get one like
// that of its owner.
Zen2dRect ZenPlaceWithFrame(const ZenView* view);

// The user types or clicks in this window, so new dialogs belong to it. When it closes, its own owner takes its place,
// also for dialogs that are open.
void ZenNoteUse(ZenView* window);
void ZenAddUnusedWindow(ZenView* window); // until the user uses one, dialogs belong to the first

// Gives the keyboard to a view, which must be on the screen. Without this, some window managers give the keys to the
// window under the pointer.
void ZenTakeKeys(const ZenView* view);
bool ZenHasKeys(const ZenView* view); // or a window in it, perhaps a text field of another toolkit
