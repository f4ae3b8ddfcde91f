#pragma once

#include <zen/event.h>

// Keys that act instead of writing a character. Keys without any character have a ZenKeyCode.
constexpr unsigned short ZenTabKey = '\t';
constexpr unsigned short ZenReturnKey = '\r';
constexpr unsigned short ZenDeleteKey = 127;

constexpr unsigned short ZenWithControl(char letter) // the code of a capital letter's key, pressed with Control
{
    return static_cast<unsigned short>(letter - '@');
}

// Shift, Control and their like, which only change what other keys mean.
inline bool ZenIsModifierKey(unsigned short code)
{
    constexpr unsigned short first = 562, last = 571;                 // on all keyboards
    constexpr unsigned short firstRare = 0xFFE1, lastRare = 0xFFEE;   // X symbols, as of the Windows key
    constexpr unsigned short firstLevel = 0xFE01, lastLevel = 0xFE13; // of the third characters of keys, as AltGr
    constexpr unsigned short modeSwitch = 0xFF7E;
    const auto isIn = [=](unsigned short from, unsigned short to) { return from <= code && code <= to; };
    return isIn(first, last) || isIn(firstRare, lastRare) || isIn(firstLevel, lastLevel) || code == modeSwitch;
}

inline bool ZenPressesButton(const ZenEvent& event) // as a click does
{
    return event.type == ZenKeyDown && (event.code == ' ' || event.code == ZenReturnKey);
}
