#pragma once

#include <string>
#include <string_view>

// The name of a folder, with a '/' at its end. Resolves "." and ".." at the end of the name: "/usr/lib/.." gives
// "/usr/".
std::string _ZenNormalizeDirectory_(std::string name);

struct ZenPathParts {
    std::string directory, name;
};
ZenPathParts _ZenSplitPath_(const std::string& path); // splits behind the last '/'

bool _ZenIsDirectory_(const std::string& path);
bool _ZenMatchPattern_(std::string_view name, std::string_view pattern); // with the wildcards * and ?
