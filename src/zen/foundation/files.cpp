#include "foundation/file_in_folder.h"

#include <zen/files.h>
#include <zen/report.h>

#include <cstdio>
#include <string>
#include <unistd.h>

unsigned long ZenFileExists(const char* path)
{
    return access(path, R_OK) == 0;
}

unsigned long ZenIsFileWritable(const char* path, unsigned long report)
{
    if (std::FILE* file = std::fopen(path, "a")) {
        std::fclose(file);
        return 1;
    }
    return report ? ZenError("## Cannot open %s for writing", path) : 0;
}

char* ZenFileInDirectory(const char* folder, unsigned int length, const char* name)
{
    // Changes only when a file was found: `name` may be an earlier result, which the caller looks for in one folder
    // after another.
    static std::string& found = *new std::string;

    if (length == 0)
        return nullptr;
    std::string path(folder, folder[length - 1] == '/' ? length - 1 : length);
    path.append("/").append(name);
    if (!ZenFileExists(path.c_str()))
        return nullptr;
    found.swap(path);
    return found.data();
}
