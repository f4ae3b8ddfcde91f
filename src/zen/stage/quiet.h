#pragma once

#include <zen/actor.h>
#include <zen/hooks.h>

#include <utility>

// While this object exists, a switch of the library is off.
class ZenSwitchedOff {
public:
    explicit ZenSwitchedOff(unsigned long& which) : m_switch(which), m_before(std::exchange(which, 0ul)) {}
    ~ZenSwitchedOff() { m_switch = m_before; }
    ZenSwitchedOff(const ZenSwitchedOff&) = delete;
    ZenSwitchedOff& operator=(const ZenSwitchedOff&) = delete;

private:
    unsigned long &m_switch, m_before;
};

// While this object exists, no hook is told of changed contents.
class ZenQuietContents : ZenSwitchedOff {
public:
    ZenQuietContents() : ZenSwitchedOff(ZenAllowCallContentsChanged) {}
};

// While this object exists, changes of actors cause no redraw. These objects may be nested: drawing one stage may draw
// another for the first time.
class ZenUndamaged {
public:
    ZenUndamaged() : m_before(ZenForgetUpdateDrawing()) { ZenForgetUpdateDrawing(1); }
    ~ZenUndamaged() { ZenForgetUpdateDrawing(m_before); }
    ZenUndamaged(const ZenUndamaged&) = delete;
    ZenUndamaged& operator=(const ZenUndamaged&) = delete;

private:
    unsigned long m_before;
};
