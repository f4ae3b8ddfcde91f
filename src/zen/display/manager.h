#pragma once

#include <zen/geometry2d.h>

#include <optional>

class ZenView;

// The one around it that the window manager knows, or its own.
unsigned long ZenManagedWindow(const ZenView* view);

// How far the frame of a window reaches beyond it. None when no window manager has taken it.
struct ZenFrameWidths {
    int left, right, top, bottom;
};
std::optional<ZenFrameWidths> ZenFrameAround(const ZenView* view);

// What a window covers on the screen together with its frame. One that is still to come will be like that of the window
// to which this one belongs.
Zen2dRect ZenPlaceWithFrame(const ZenView* view);

// The user types or clicks in this view: dialogs that open now belong to its window. Once that has closed, they belong
// to the one that it belonged to itself.
enum class ZenUseOf { Keys, Pointer };
void ZenNoteUse(ZenView* view, ZenUseOf what);
void ZenEndUse(ZenView* window);
void ZenListUnused(ZenView* window); // a new one: dialogs that open before the user has done anything belong to the first

// The view, which must be on the screen, gets the keys. Some window managers else give them to the window under the
// pointer.
void ZenTakeKeys(const ZenView* view);
