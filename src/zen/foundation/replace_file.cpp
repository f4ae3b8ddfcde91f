#include "foundation/replace_file.h"

#include <filesystem>
#include <fstream>
#include <tuple>

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

namespace {

bool writeTo(const std::string& name, const std::function<void(std::ostream&)>& write)
{
    std::ofstream out(name, std::ios::binary);
    if (out)
        write(out);
    out.close();
    return out.good();
}

// The name of a new, empty file beside the other one; empty when there can be none.
std::string makeNeighbour(const std::string& name)
{
    for (int i = 0; i < 100; ++i) {
        const std::string neighbour = name + ".new" + std::to_string(i);
        const int descriptor = open(neighbour.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
        if (descriptor >= 0) {
            close(descriptor);
            return neighbour;
        }
        if (errno != EEXIST)
            break;
    }
    return {};
}

} // namespace

bool ZenReplaceFile(const std::string& name, const std::function<void(std::ostream&)>& write)
{
    std::error_code error;
    std::string target = std::filesystem::canonical(name, error); // where a symbolic link leads
    if (error)
        target = name;

    struct stat before;
    const bool exists = stat(target.c_str(), &before) == 0;
    if (exists && (!S_ISREG(before.st_mode) || access(target.c_str(), W_OK) != 0))
        return writeTo(target, write); // a device or a pipe, or one that fails
    const std::string fresh = makeNeighbour(target);
    if (fresh.empty())
        return writeTo(target, write); // nothing new may appear in the folder, yet the file itself may change
    if (exists) {
        // It stays whose it is: root may give a file away, others may give it to a group of theirs.
        if (chown(fresh.c_str(), before.st_uid, before.st_gid) != 0)
            std::ignore = chown(fresh.c_str(), static_cast<uid_t>(-1), before.st_gid);
        chmod(fresh.c_str(), before.st_mode & 07777);
    }
    if (writeTo(fresh, write) && std::rename(fresh.c_str(), target.c_str()) == 0)
        return true;
    unlink(fresh.c_str());
    return false;
}
