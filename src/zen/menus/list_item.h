#pragma once

#include <zen/file_bitmap.h>
#include <zen/stream.h>
#include <zen/text.h>

// The line of a record that has one of the choices in a list. What else it says follows before its end.
void ZenWriteListItem(ZenOStream& out, const char* label, const ZenFileBitmap& bitmap);
bool ZenReadListItem(ZenIStream& in, const char* className, ZenText& label, ZenFileBitmap& bitmap);
