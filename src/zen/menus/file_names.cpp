/*
 * Works on file names as text: it brings the names of folders into one form, splits paths and
 * matches patterns. Only _ZenIsDirectory_() asks the file system, so ".." removes the component
 * before it even if that is a symbolic link. Folder names end with '/', so a file name can be
 * appended directly.
 */
#include "menus/file_names.h"

#include <sys/stat.h>

// Goes from the end to the front. For "/a/b/../.." the two ".." raise `up` to 2, then "b" and "a"
// are dropped, and "/" remains. It stops at the first component that stays, so "/a/../b" gives
// "/a/../b/".
std::string _ZenNormalizeDirectory_(std::string name)
{
    if (name.empty())
        return name;
    unsigned int up = 0; // how many more components have to go
    while (!name.empty()) {
        const std::size_t slash = name.find_last_of('/');
        const std::size_t start = slash == std::string::npos ? 0 : slash + 1;
        const std::string_view last = std::string_view(name).substr(start);
        if (last == "..")
            ++up;
        else if (!last.empty() && last != ".") {
            if (up == 0)
                return name + '/';
            --up;
        } else if (last.empty() && up == 0 && start != 0)
            return name;
        // Cuts the component together with the slash before it, so the name gets shorter on each
        // turn and the loop ends.
        name.resize(slash == std::string::npos ? 0 : slash);
    }
    return "/";
}

ZenPathParts _ZenSplitPath_(const std::string& path)
{
    // Without a slash the directory is empty and the whole path is the name.
    const std::size_t slash = path.find_last_of('/');
    const std::size_t start = slash == std::string::npos ? 0 : slash + 1;
    return {path.substr(0, start), path.substr(start)};
}

bool _ZenIsDirectory_(const std::string& path)
{
    // stat() follows symbolic links, so a link to a folder counts as one. If it fails, the answer
    // is false.
    struct stat info;
    return stat(path.c_str(), &info) == 0 && S_ISDIR(info.st_mode);
}

bool _ZenMatchPattern_(std::string_view name, std::string_view pattern)
{
    // After a mismatch, only the last star has to take more characters: everything before it has found its place.
    std::size_t n = 0, p = 0, star = std::string_view::npos, taken = 0;
    while (n < name.size()) {
        if (p < pattern.size() && pattern[p] == '*') {
            star = p++;
            taken = n;
        } else if (p < pattern.size() && (pattern[p] == '?' || pattern[p] == name[n])) {
            ++n;
            ++p;
        } else if (star != std::string_view::npos) {
            // For "abab" and "*ab" the first "ab" fits, but the name goes on. The star then takes
            // one character, then two, and the second "ab" fits at the end.
            p = star + 1;
            n = ++taken;
        } else
            return false;
    }
    // The name is used up; what is left of the pattern may only be stars, which can stand for
    // nothing.
    return pattern.find_first_not_of('*', p) == std::string_view::npos;
}
