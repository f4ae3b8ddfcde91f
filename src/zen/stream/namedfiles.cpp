#include "stream/namedfiles.h"

#include <zen/director.h>

#include <filesystem>

bool ZenMayRead(const ZenDirector& director, const std::string& name)
{
    const char* path = director.findInPath(name.c_str());
    std::error_code error;
    return !path || std::filesystem::is_regular_file(path, error); // what is no file may be known by name
}
