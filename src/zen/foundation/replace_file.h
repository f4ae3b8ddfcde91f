#pragma once

#include <functional>
#include <iosfwd>
#include <string>

// Writes a file anew. One that stands there already is lost only once the new one is whole.
bool ZenReplaceFile(const std::string& name, const std::function<void(std::ostream&)>& write);
