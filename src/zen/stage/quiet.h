#pragma once

#include <zen/actor.h>
#include <zen/hooks.h>

#include <utility>

// While this object exists, no hook is told of changed contents.
class ZenQuietContents {
public:
    ZenQuietContents() : m_before(std::exchange(ZenAllowCallContentsChanged, 0ul)) {}
    ~ZenQuietContents() { ZenAllowCallContentsChanged = m_before; }
    ZenQuietContents(const ZenQuietContents&) = delete;
    ZenQuietContents& operator=(const ZenQuietContents&) = delete;

private:
    unsigned long m_before;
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
