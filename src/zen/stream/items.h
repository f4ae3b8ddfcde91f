#pragma once

#include "foundation/lexis.h"

#include <zen/stream.h>

// Whether the record has no more items. What it lacks at its end keeps its default: an older version of the class did
// not have it yet.
bool ZenIsLacking(ZenIStream& in);
void ZenSkipEnd(ZenIStream& in); // if it is here: what comes behind a damaged block is found then

// Reads the tag before a value. When another tag stands there, `message` is printed together with that tag.
bool ZenReadTag(ZenIStream& in, const char* tag, const char* message);

constexpr const char* kBadData = "ZenIStream : Bad data.";

// Reads a tag and its values, which stay as they are where the record lacks them. Returns false only for a wrong tag:
// after a damaged number, reading fails at the next tag.
template<class... Values>
bool ZenReadField(ZenIStream& in, const char* tag, const char* message, Values&... values)
{
    if (ZenIsLacking(in))
        return true;
    if (!ZenReadTag(in, tag, message))
        return false;
    ZenReadValues(in.in(), values...);
    return true;
}

// An item is a tag and a value. When another tag stands there, these functions report the tag, leave the value unread
// and return 0. A value that the record lacks stays as it is, and the result is 1.
unsigned long _ZenReadItem_(ZenIStream& in, const char* tag); // only the tag: 0 where the record lacks it
unsigned long _ZenReadItem_(ZenIStream& in, const char* tag, std::string& word); // may also be a quoted name
unsigned long _ZenReadItem_(ZenIStream& in, const char* tag, unsigned long& number);
unsigned long _ZenReadItem_(ZenIStream& in, const char* tag, long& number);
unsigned long _ZenReadItemBoolean_(ZenIStream& in, const char* tag, unsigned long& yes); // "yes" or "no"
