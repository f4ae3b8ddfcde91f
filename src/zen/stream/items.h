#pragma once

#include "foundation/lexis.h"

#include <zen/stream.h>

// Reads the tag before a value. When another tag stands there, `message` is printed together with that tag.
bool ZenReadTag(ZenIStream& in, const char* tag, const char* message);

constexpr const char* kBadData = "ZenIStream : Bad data.";

// Reads a tag and its values. Returns false only for a wrong tag: after a damaged number, reading fails at the next
// tag.
template<class... Values>
bool ZenReadField(ZenIStream& in, const char* tag, const char* message, Values&... values)
{
    if (!ZenReadTag(in, tag, message))
        return false;
    ZenReadValues(in.in(), values...);
    return true;
}

// An item is a tag and a value. When another tag stands there, these functions report the tag, leave the value unread
// and return 0.
unsigned long _ZenReadItem_(ZenIStream& in, const char* tag);
unsigned long _ZenReadItem_(ZenIStream& in, const char* tag, std::string& word); // may also be a quoted name
unsigned long _ZenReadItem_(ZenIStream& in, const char* tag, unsigned long& number);
unsigned long _ZenReadItem_(ZenIStream& in, const char* tag, long& number);
unsigned long _ZenReadItemBoolean_(ZenIStream& in, const char* tag, unsigned long& yes); // "yes" or "no"
