#pragma once

#include <zen/event.h>

// Keys that act instead of writing a character. Keys without any character have a ZenKeyCode.
constexpr unsigned short ZenTabKey = '\t';
constexpr unsigned short ZenReturnKey = '\r';

inline bool ZenPressesButton(const ZenEvent& event) // as a click does
{
    return event.type == ZenKeyDown && (event.code == ' ' || event.code == ZenReturnKey);
}
