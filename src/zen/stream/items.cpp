/*
 * Reads tagged values from a text record. The readers that fill a value check for the record's end
 * before they ask for the tag, so a short record leaves the caller's value alone and still counts
 * as read. The reader of a tag alone makes no such check and fails at the closing brace, without a
 * message.
 */
#include "stream/items.h"

#include <zen/report.h>

bool ZenIsLacking(ZenIStream& in)
{
    in.nextItem();
    return ZenIsRecordEnd(in.in());
}

void ZenSkipEnd(ZenIStream& in)
{
    if (ZenIsLacking(in))
        ZenReadEnd(in.in());
}

bool ZenReadTag(ZenIStream& in, const char* tag, const char* message)
{
    in.nextItem();
    const std::string word = ZenReadWord(in.in()); // "}" where the record lacks the item
    return word == tag || (word != "}" && ZenError("%s (%s %s)\n", message, tag, word.c_str()));
}

unsigned long _ZenReadItem_(ZenIStream& in, const char* tag)
{
    return ZenReadTag(in, tag, "ZenIStream: Definition error");
}

unsigned long _ZenReadItem_(ZenIStream& in, const char* tag, std::string& word)
{
    if (ZenIsLacking(in))
        return 1;
    if (!_ZenReadItem_(in, tag))
        return 0;
    word = ZenReadName(in.in());
    return 1;
}

unsigned long _ZenReadItem_(ZenIStream& in, const char* tag, unsigned long& number)
{
    return ZenReadField(in, tag, "ZenIStream: Definition error.", number);
}

unsigned long _ZenReadItem_(ZenIStream& in, const char* tag, long& number)
{
    return ZenReadField(in, tag, "ZenIStream: Definition error.", number);
}

unsigned long _ZenReadItemBoolean_(ZenIStream& in, const char* tag, unsigned long& yes)
{
    // The word starts from the present value, so a lacking item survives the way through text: 0
    // becomes "no" and then 0 again, while any other number comes back as 1.
    std::string word = yes ? "yes" : "no";
    if (!_ZenReadItem_(in, tag, word))
        return 0;
    if (word != "yes" && word != "no")
        return ZenError("## ZenIStream: Definition error (bool).\n");
    yes = word == "yes";
    return 1;
}
