/*
 * Builds and searches the director's list of folders, a single string with colons between them.
 * initPath fills it from the environment, the resources and the data folder, and findInPath tries
 * the folders from left to right, so the first match wins. The path may also be absent, which
 * differs from empty: then names are tried as they stand.
 */
#include "display/state.h"
#include "foundation/file_in_folder.h"

#include <zen/files.h>

#include <cstdlib>
#include <cstring>
#include <filesystem>

#include <dlfcn.h>

namespace {

// For "/d" this gives "/d/morxzen:/d/texture:" and so on, in the order of searching.
std::string foldersIn(const std::string& data)
{
    std::string path;
    for (const char* folder : {"morxzen", "texture", "material", "vfont", "icons", "zen"})
        path += (path.empty() ? "" : ":") + data + "/" + folder;
    return path;
}

// The data folder of an installed library, found from the place of the library itself. Empty when there is no such
// folder.
std::string installedData()
{
    // Its address lies within this library, which is how dladdr finds the file.
    static const char here = 0;
    Dl_info library;
    std::error_code error;
    if (!dladdr(&here, &library))
        return {};
    const std::filesystem::path file = std::filesystem::canonical(library.dli_fname, error);
    if (error)
        return {};
    return std::filesystem::canonical(file.parent_path() / ZENTOR_DATA_FROM_LIBRARY, error);
}

} // namespace

void ZenDirector::initPath()
{
    // Each prepended part goes before the earlier ones. With ZENPATH=/a, a ZenPath resource of /b
    // and the initial ".", the path is "/b:/a:.". The folders of ZENHOME go before all these, but
    // installed data goes last and is used only without ZENHOME.
    if (const char* folders = std::getenv("ZENPATH"))
        prependToPath(folders);
    if (const char* folders = resource("ZenPath", nullptr))
        prependToPath(folders);
    if (const char* home = std::getenv("ZENHOME"))
        prependToPath(foldersIn(std::string(home) + "/data").c_str());
    else if (const std::string data = installedData(); !data.empty())
        appendToPath(foldersIn(data).c_str());
}

const char* ZenDirector::path() const
{
    return m_state->path ? m_state->path->c_str() : nullptr;
}

void ZenDirector::setPath(const char* path)
{
    if (path)
        m_state->path = std::string(path);
    else
        m_state->path.reset();
}

void ZenDirector::appendToPath(const char* path)
{
    if (!m_state->path)
        setPath(path);
    else if (path)
        m_state->path->append(":").append(path);
}

void ZenDirector::prependToPath(const char* path)
{
    if (!m_state->path)
        setPath(path);
    else if (path)
        m_state->path = std::string(path) + ":" + *m_state->path;
}

char* ZenDirector::findInPath(const char* name) const
{
    if (!name || !*name)
        return nullptr;
    // The result is then the caller's own pointer and not a new string.
    if (!m_state->path || *name == '/')
        return ZenFileExists(name) ? const_cast<char*>(name) : nullptr;

    const char* folder = m_state->path->c_str();
    while (true) {
        // In "a:bc" the first length is 1, and a step of 2 leads to "bc".
        const std::size_t length = std::strcspn(folder, ":");
        if (char* found = ZenFileInDirectory(folder, static_cast<unsigned int>(length), name))
            return found;
        if (folder[length] == '\0')
            return nullptr;
        folder += length + 1;
    }
}
