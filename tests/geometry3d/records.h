#pragma once

#include "geometry3d/arrays.h"

#include <zen/polygon.h>
#include <zen/stream.h>

#include <memory>
#include <sstream>

// What a stream writes of these, one after the other.
template<class... Items>
std::string textOf(const Items&... items)
{
    std::ostringstream text;
    ZenOStream out(text);
    (out << ... << items);
    return text.str();
}

// A text and its reader.
class Reading {
public:
    explicit Reading(std::string text) : m_text(std::move(text)), m_in(nullptr, m_text) {}

    template<class Item>
    std::unique_ptr<Item> read()
    {
        Item* item = nullptr;
        m_in >> item;
        return std::unique_ptr<Item>(item);
    }
    std::string rest() // up to the next white space
    {
        std::string word;
        m_text >> word;
        return word;
    }
    ZenIStream& in() { return m_in; }

private:
    std::istringstream m_text;
    ZenIStream m_in;
};

template<class Item>
std::unique_ptr<Item> readFrom(const std::string& text)
{
    return Reading(text).read<Item>();
}
