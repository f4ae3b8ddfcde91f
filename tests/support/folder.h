/*
 * Gives a test a scratch directory: the constructor makes it, the helpers take names relative to
 * it, and the destructor removes the whole tree.
 */
#pragma once

#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>

#include <unistd.h>

namespace test {

// A folder of the test's own, gone with it.
class Folder {
public:
    Folder()
    {
        // mkdtemp replaces the X characters in place, so this has to be a writable array.
        char name[] = "/tmp/zentor-test-XXXXXX";
        m_path = mkdtemp(name);
    }
    ~Folder() { std::filesystem::remove_all(m_path); }
    Folder(const Folder&) = delete;
    Folder& operator=(const Folder&) = delete;

    const std::string& path() const { return m_path; }
    bool has(const std::string& name) const { return std::filesystem::exists(m_path + "/" + name); }
    void write(const std::string& name, const std::string& contents) const
    {
        const std::filesystem::path path = m_path + "/" + name;
        // A name like "a/b.txt" needs the folder a first.
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path, std::ios::binary) << contents;
    }
    std::string read(const std::string& name) const
    {
        std::ifstream in(m_path + "/" + name, std::ios::binary);
        // A file that cannot be opened gives an empty string.
        return {std::istreambuf_iterator<char>(in), {}};
    }

private:
    std::string m_path;
};

} // namespace test
