/*
 * Holds the director's search path as one string with colons between the folders, and looks files
 * up in it. The path is optional: after setPath(nullptr) there is none, and findInPath tests the
 * bare name, as it does for names that begin with a slash.
 */
#include "display/state.h"
#include "foundation/files.h"

#include <zen/files.h>

#include <cstring>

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
    if (m_state->path)
        m_state->path->append(":").append(path);
    else
        setPath(path);
}

void ZenDirector::prependToPath(const char* path)
{
    if (m_state->path)
        m_state->path = std::string(path) + ":" + *m_state->path;
    else
        setPath(path);
}

char* ZenDirector::findInPath(const char* name) const
{
    if (!name || !*name)
        return nullptr;
    if (!m_state->path || *name == '/')
        return ZenFileExists(name) ? const_cast<char*>(name) : nullptr;

    const char* folder = m_state->path->c_str();
    while (true) {
        // The folder is passed with its length since it ends at a colon, not at a null character.
        // The last one ends the search.
        const std::size_t length = std::strcspn(folder, ":");
        if (char* found = ZenFileInDirectory(folder, static_cast<unsigned int>(length), name))
            return found;
        if (folder[length] == '\0')
            return nullptr;
        folder += length + 1;
    }
}
