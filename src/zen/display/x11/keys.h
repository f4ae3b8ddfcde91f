#pragma once

#include <X11/Xlib.h>

struct ZenEvent;

// The code of a key, and the modifiers less those that the code speaks for.
void ParseKey(XKeyEvent* key, ZenEvent& event);
