#pragma once

#include <X11/Xlib.h>

class ZenDirector;
struct ZenEvent;

// The code of a key, and the modifiers less those that the code speaks for.
void ParseKey(const ZenDirector* director, XKeyEvent* key, ZenEvent& event);

// Several keys may make one letter: an accent and a letter, or what follows the Compose key. True for a press that
// belongs to such a letter, which then comes as a press of its own, with the keycode 0.
bool ZenComposeKey(ZenDirector* director, XKeyEvent& press);
void ZenCloseInputMethod(ZenDirector* director);
