#pragma once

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
