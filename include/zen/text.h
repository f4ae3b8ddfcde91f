#pragma once

#include <memory>

// A copy of a text, or none.
class ZenText {
public:
    ZenText(const char* text = nullptr); // a copy
    ZenText(const ZenText& other) : ZenText(other.get()) {}
    ZenText(ZenText&& other) noexcept = default;
    ZenText& operator=(ZenText other) noexcept // a copy: the other may be a part of the present text
    {
        m_text.swap(other.m_text);
        return *this;
    }

    char* get() const { return m_text.get(); }
    operator const char*() const { return m_text.get(); }
    const char* orEmpty() const { return m_text ? m_text.get() : ""; }

private:
    std::unique_ptr<char[]> m_text;
};
