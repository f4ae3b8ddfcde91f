#pragma once

#include <X11/Xlib.h>

class ZenDirector;
struct ZenEvent;

// Sets the event's code, and clears modifiers that have already changed the character: 'A' comes without Shift.
void ParseKey(const ZenDirector* director, XKeyEvent* key, ZenEvent& event);

// Some letters take several keys: an accent and a letter, or what follows the Compose key. True for a press that is
// part of such a letter. The complete letter then comes as another press, with the keycode 0.
bool ZenComposeKey(ZenDirector* director, XKeyEvent& press);
void ZenCloseInputMethod(ZenDirector* director);
