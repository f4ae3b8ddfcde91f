#pragma once

#include <functional>
#include <iosfwd>

// Writes a file. An older file of the same name is replaced only when the new one is complete and on the disk. In a
// closed folder, the old file itself is written over if there is room for the new text. Without a name, nothing is
// written.
bool ZenReplaceFile(const char* name, const std::function<void(std::ostream&)>& write);
