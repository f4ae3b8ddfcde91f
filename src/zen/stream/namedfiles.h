#pragma once

#include <string>

class ZenDirector;

// Whether a text may have this picture or font read. It can name any path, and a device or a pipe might never end.
bool ZenMayRead(const ZenDirector& director, const std::string& name);
