#include "foundation/replace_file.h"

#include <zen/report.h>

#include <algorithm>
#include <cerrno>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <string_view>
#include <tuple>
#include <utility>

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

// The new file until it takes the place of the old one. If it never does, and is not kept, it is deleted, also after an
// exception.
class Draft {
public:
    explicit Draft(const std::string& target) : m_name(makeNeighbour(target)) {}
    ~Draft() { remove(); }
    Draft(const Draft&) = delete;
    Draft& operator=(const Draft&) = delete;

    const std::string& name() const { return m_name; }
    std::string keep() { return std::exchange(m_name, {}); }
    void remove()
    {
        if (!m_name.empty())
            unlink(keep().c_str());
    }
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

// Whether the last call failed because the folder is closed to new files, or does not let go of the old one. The file
// itself may be writable all the same. A full disk is no such reason: some file systems need room even for that.
bool isFolderClosed()
{
    constexpr int reasons[] = {EACCES, EPERM, ENAMETOOLONG, EROFS, EBUSY}; // the last two: a file that is a mount point
    return std::find(std::begin(reasons), std::end(reasons), errno) != std::end(reasons);
}

// Writes over the old file once the whole text is known. What goes beyond its end comes first: if the disk is full, it
// is cut off again, and the old text is still there.
//
// Some file systems need free room also for what lies before it, and a snapshot may share that of the old text. So the
// old text is written over itself first, which does no harm if it fails, and gives the file room of its own. Should the
// new text fail in the middle, the emptied file has room for the old one.
//
// The draft has the new text meanwhile, in case the program ends, and is kept if the old text cannot be put back.
bool overwrite(const std::string& name, const std::function<void(std::ostream&)>& write, Draft& draft)
{
    std::ostringstream out;
    write(out);
    const int file = open(name.c_str(), O_RDWR | O_CLOEXEC);
    if (file < 0)
        return false;
    const auto put = [=](std::string_view text, std::size_t place) {
        while (!text.empty()) {
            const ssize_t written = pwrite(file, text.data(), text.size(), static_cast<off_t>(place));
            if (written <= 0)
                return false;
            text.remove_prefix(static_cast<std::size_t>(written));
            place += static_cast<std::size_t>(written);
        }
        return fsync(file) == 0 || errno == EINVAL;
    };
    const auto cut = [=](std::size_t length) { return ftruncate(file, static_cast<off_t>(length)) == 0; };
    const off_t length = lseek(file, 0, SEEK_END); // -1 if that fails
    std::string old(static_cast<std::size_t>(std::max<off_t>(length, 0)), '\0');
    const std::string_view text = out.view(), start = text.substr(0, old.size()), rest = text.substr(start.size());

    const bool isKnown = out.good() && pread(file, old.data(), old.size(), 0) == length;
    const bool hasRoom = isKnown && put(rest, start.size()) && put(old, 0);
    const bool isStored = hasRoom && put(start, 0) && (text.size() >= old.size() || cut(text.size()));
    if (isKnown && !hasRoom) {
        draft.remove(); // the last block may need room of its own
        cut(old.size());
    } else if (hasRoom && !isStored && !(cut(0) && put(old, 0))) {
        const std::string kept = draft.keep();
        ZenError("ZenReplaceFile : %s is damaged%s%s.\n", name.c_str(), kept.empty() ? "" : ", the new text is in ",
                 kept.c_str());
    }
    close(file);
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
    const bool exists = lstat(target.c_str(), &before) == 0;
    if (exists && (!S_ISREG(before.st_mode) || access(target.c_str(), W_OK) != 0))
        return writeTo(target, write); // a device, a pipe, a link without a file, or a file that cannot be written
    Draft draft(target);
    const std::string& fresh = draft.name();
    if (fresh.empty())
        return isFolderClosed() && (exists ? overwrite(target, write, draft) : writeTo(target, write));
    if (exists) {
        // The new file gets the owner and the group of the old one. Only root may change the owner, so the others keep
        // at least the group.
        if (chown(fresh.c_str(), before.st_uid, before.st_gid) != 0)
            std::ignore = chown(fresh.c_str(), static_cast<uid_t>(-1), before.st_gid);
        chmod(fresh.c_str(), before.st_mode & 07777);
    }
    if (!writeTo(fresh, write) || !waitForDisk(fresh))
        return false;
    const auto copy = [&](std::ostream& out) { out << std::ifstream(fresh, std::ios::binary).rdbuf(); };
    return draft.replace(target) || (isFolderClosed() && overwrite(target, copy, draft));
}
