#pragma once

#include "stream/line.h"
#include "stream/plain.h"

// Writes a line with a tag and a value, which ZenReadField() reads. Some records stand in columns, with a wider gap.
template<class Value>
void ZenWriteField(const ZenOStream& out, const char* tag, const Value& value, const char* gap = "\t")
{
    ZenPrintPlain(ZenLine(out) << tag << gap, value) << '\n';
}
