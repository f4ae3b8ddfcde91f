/*
 * Reads a shape's record in a fixed order: begin() takes the opening brace and the readOnly flag,
 * value() one named parameter at a time, end() the closing brace. Callers chain the calls with &&
 * and run end() only when all went well.
 */
#pragma once

#include "stream/field.h"
#include "stream/items.h"

#include <zen/report.h>
#include <zen/shapes.h>
#include <zen/stream.h>

// Reads the record of a shape: one line for each parameter. The caller stops at the first line that is wrong.
class ZenShapeReader {
public:
    ZenShapeReader(ZenIStream& in, const char* name) : m_in(in), m_name(name) {}

    bool begin(unsigned long& readOnly)
    {
        m_in.nextItem();
        if (const char separator = ZenReadSeparator(m_in.in()); separator != '{')
            return ZenError("%s : ZenIStream : Bad separator (%c %c).\n", m_name, separator, '{');
        if (ZenIsLacking(m_in))
            return true;
        if (!key("readOnly"))
            return false;
        const std::string answer = ZenReadWord(m_in.in());
        if (answer != "yes" && answer != "no")
            return ZenError("%s: ZenIStream : Bad boolean value (%s %s). \n", m_name, answer.c_str(), "readOnly");
        readOnly = answer == "yes";
        return true;
    }

    template<class Value>
    bool value(const char* name, Value& value)
    {
        // When ZenIsLacking() holds, the value stays as it was and the result is still true, so
        // the caller goes on to end().
        return ZenIsLacking(m_in) || (key(name) && ZenReadValues(m_in.in(), value));
    }

    void end()
    {
        m_in.nextItem();
        if (const char separator = ZenReadEnd(m_in.in()); separator != '}')
            ZenError("%s : ZenIStream : Bad end separator (%c %c).\n", m_name, separator, '}');
    }

    ZenIStream& in() const { return m_in; }

private:
    bool key(const char* name)
    {
        m_in.nextItem();
        const std::string word = ZenReadWord(m_in.in());
        // The word is used up even when it is wrong, so a caller cannot try another key in its
        // place.
        return word == name || ZenError("%s: ZenIStream : Bad key (%s %s). \n", m_name, word.c_str(), name);
    }

    ZenIStream& m_in;
    const char* const m_name;
};
