#pragma once

#include "foundation/lexis.h"

#include <zen/stream.h>

// The tag before a value. Another one is reported behind the message.
bool ZenReadTag(ZenIStream& in, const char* tag, const char* message);

constexpr const char* kBadData = "ZenIStream : Bad data.";

// A tag and its values. It answers for the tag alone: after a damaged number, it is the next tag that cannot be read.
template<class... Values>
bool ZenReadField(ZenIStream& in, const char* tag, const char* message, Values&... values)
{
    if (!ZenReadTag(in, tag, message))
        return false;
    ZenReadValues(in.in(), values...);
    return true;
}

// An item is a tag and a value. On another tag they report it, leave the value unread and return 0.
unsigned long _ZenReadItem_(ZenIStream& in, const char* tag);
unsigned long _ZenReadItem_(ZenIStream& in, const char* tag, std::string& word); // or a name
unsigned long _ZenReadItem_(ZenIStream& in, const char* tag, unsigned long& number);
unsigned long _ZenReadItem_(ZenIStream& in, const char* tag, long& number);
unsigned long _ZenReadItemBoolean_(ZenIStream& in, const char* tag, unsigned long& yes); // "yes" or "no"
