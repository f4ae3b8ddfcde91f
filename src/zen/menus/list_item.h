#pragma once

#include <zen/stream.h>
#include <zen/text.h>

class ZenBitmap;

// The line of a record that has one of the choices in a list. What else it says follows before its end.
void ZenWriteListItem(ZenOStream& out, const char* label, const ZenBitmap* bitmap);
bool ZenReadListItem(ZenIStream& in, const char* className, ZenText& label, ZenUse<ZenBitmap>& bitmap);
