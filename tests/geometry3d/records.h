#pragma once

#include "geometry3d/arrays.h"

#include <zen/polygon.h>
#include <zen/stream.h>

#include <memory>
#include <sstream>

// Returns what a stream writes for these items.
template<class... Items>
std::string textOf(const Items&... items)
{
    std::ostringstream text;
    ZenOStream out(text);
    (out << ... << items);
    return text.str();
}

// Reads a text.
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
    std::string rest() // returns the text up to the next white space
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
