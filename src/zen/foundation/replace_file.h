#pragma once

#include <functional>
#include <iosfwd>
#include <string>

// Writes a file. An older file of the same name is replaced only when the new one is complete and on the disk.
bool ZenReplaceFile(const std::string& name, const std::function<void(std::ostream&)>& write);
