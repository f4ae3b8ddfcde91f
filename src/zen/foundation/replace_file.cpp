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

// Makes an empty file beside another one and returns its name, or an empty name when the folder takes none.
std::string makeNeighbour(const std::string& name)
{
    constexpr int kTries = 10000; // programs that were killed may have left many such files
    for (int i = 0; i < kTries; ++i) {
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

// The new file until it takes the place of the old one. If it never does, it is deleted, also after an exception.
class Draft {
public:
    explicit Draft(const std::string& target) : m_name(makeNeighbour(target)) {}
    ~Draft()
    {
        if (!m_name.empty())
            unlink(m_name.c_str());
    }
    Draft(const Draft&) = delete;
    Draft& operator=(const Draft&) = delete;

    const std::string& name() const { return m_name; }
    bool replace(const std::string& target)
    {
        if (std::rename(m_name.c_str(), target.c_str()) != 0)
            return false;
        m_name.clear(); // another program may use it from now on
        return true;
    }

private:
    std::string m_name;
};

// Without this, a power cut could leave an empty file under the name of the old one.
bool waitForDisk(const std::string& name)
{
    const int descriptor = open(name.c_str(), O_WRONLY | O_CLOEXEC);
    const bool isStored = fsync(descriptor) == 0 || errno == EINVAL; // not every file system offers it
    close(descriptor);
    return isStored;
}

} // namespace

bool ZenReplaceFile(const char* name, const std::function<void(std::ostream&)>& write)
{
    if (!name)
        return false;
    std::error_code error;
    std::string target = std::filesystem::canonical(name, error); // the file that a symbolic link leads to
    if (error)
        target = name;

    struct stat before;
    const bool exists = stat(target.c_str(), &before) == 0;
    if (exists && (!S_ISREG(before.st_mode) || access(target.c_str(), W_OK) != 0))
        return writeTo(target, write); // a device, a pipe, or a file that cannot be written
    Draft draft(target);
    const std::string& fresh = draft.name();
    if (fresh.empty())
        return writeTo(target, write); // the folder takes no new file, but the old one may be writable
    if (exists) {
        // The new file gets the owner and the group of the old one. Only root may change the owner, so the others keep
        // at least the group.
        if (chown(fresh.c_str(), before.st_uid, before.st_gid) != 0)
            std::ignore = chown(fresh.c_str(), static_cast<uid_t>(-1), before.st_gid);
        chmod(fresh.c_str(), before.st_mode & 07777);
    }
    return writeTo(fresh, write) && waitForDisk(fresh) && draft.replace(target);
}
