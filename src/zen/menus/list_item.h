#pragma once

#include <zen/file_bitmap.h>
#include <zen/stream.h>
#include <zen/text.h>

// The line of a record that holds one item of a list. Classes may write more at the end of this line.
void ZenWriteListItem(ZenOStream& out, const char* label, const ZenFileBitmap& bitmap);
bool ZenReadListItem(ZenIStream& in, const char* className, ZenText& label, ZenFileBitmap& bitmap);
