#include "stream/named_files.h"

#include <zen/director.h>

#include <filesystem>

bool ZenMayRead(const ZenDirector& director, const std::string& name)
{
    const char* path = director.findInPath(name.c_str());
    if (!path)
        return true; // the director may know the name without a file
    std::error_code error;
    const std::filesystem::file_status status = std::filesystem::status(path, error);
    return is_regular_file(status) || is_directory(status); // reading a folder fails at once, which does no harm
}
