#pragma once

#include <zen/event.h>

// The characters of keys that do something. Other keys have a ZenKeyCode.
constexpr unsigned short ZenTabKey = '\t';
constexpr unsigned short ZenReturnKey = '\r';

inline bool ZenPressesButton(const ZenEvent& event) // as a click does
{
    return event.type == ZenKeyDown && (event.code == ' ' || event.code == ZenReturnKey);
}
