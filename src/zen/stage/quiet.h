#pragma once

#include <zen/actor.h>
#include <zen/hooks.h>

#include <utility>

// While it lives, no hook is told of changed contents.
class ZenQuietContents {
public:
    ZenQuietContents() : m_before(std::exchange(ZenAllowCallContentsChanged, 0ul)) {}
    ~ZenQuietContents() { ZenAllowCallContentsChanged = m_before; }
    ZenQuietContents(const ZenQuietContents&) = delete;
    ZenQuietContents& operator=(const ZenQuietContents&) = delete;

private:
    unsigned long m_before;
};

// While it lives, changes of actors damage nothing. A stage may be drawn for the first time while another one is.
class ZenUndamaged {
public:
    ZenUndamaged() : m_before(ZenForgetUpdateDrawing()) { ZenForgetUpdateDrawing(1); }
    ~ZenUndamaged() { ZenForgetUpdateDrawing(m_before); }
    ZenUndamaged(const ZenUndamaged&) = delete;
    ZenUndamaged& operator=(const ZenUndamaged&) = delete;

private:
    unsigned long m_before;
};
