#include "foundation/file_in_folder.h"

#include <zen/files.h>

#include <support/folder.h>

#include <gtest/gtest.h>

#include <filesystem>
#include <string>

namespace {

class FilesTest : public testing::Test {
protected:
    FilesTest() { folder.write("inner/data", "text"); }

    const test::Folder folder;
};

} // namespace

TEST_F(FilesTest, AWritableFileIsLeftBehindAndKeepsItsText)
{
    const std::string fresh = folder.path() + "/fresh", data = folder.path() + "/inner/data";
    EXPECT_EQ(ZenFileExists(fresh.c_str()), 0u);
    EXPECT_EQ(ZenIsFileWritable(fresh.c_str(), 1), 1u);
    EXPECT_EQ(ZenFileExists(fresh.c_str()), 1u);
    EXPECT_EQ(std::filesystem::file_size(fresh), 0u);
    EXPECT_EQ(ZenIsFileWritable(data.c_str(), 1), 1u);
    EXPECT_EQ(std::filesystem::file_size(data), 4u);
}

TEST_F(FilesTest, AFileThatCannotBeWrittenIsReportedOnRequest)
{
    const std::string path = folder.path() + "/missing/%s";
    testing::internal::CaptureStdout();
    EXPECT_EQ(ZenIsFileWritable(path.c_str(), 0), 0u);
    EXPECT_EQ(ZenIsFileWritable(path.c_str(), 1), 0u);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "## Cannot open " + path + " for writing");
}

TEST_F(FilesTest, ANameIsJoinedToItsFolder)
{
    const std::string inner = folder.path() + "/inner";
    const auto length = static_cast<unsigned int>(inner.size());
    EXPECT_STREQ(ZenFileInDirectory((inner + ":/elsewhere").c_str(), length, "data"), (inner + "/data").c_str());
    EXPECT_STREQ(ZenFileInDirectory((inner + "/").c_str(), length + 1, "data"), (inner + "/data").c_str());
    EXPECT_EQ(ZenFileInDirectory(inner.c_str(), length, "missing"), nullptr);
    EXPECT_EQ(ZenFileInDirectory(inner.c_str(), 0, "data"), nullptr);
}

TEST_F(FilesTest, AFoundNameMayBeSearchedForAgain)
{
    const std::string inner = folder.path() + "/inner";
    const auto length = static_cast<unsigned int>(inner.size());
    const char* found = ZenFileInDirectory(inner.c_str(), length, "data");
    ASSERT_TRUE(found);
    EXPECT_EQ(ZenFileInDirectory(inner.c_str(), length, found), nullptr);
    EXPECT_STREQ(ZenFileInDirectory("/", 1, found), ("/" + inner + "/data").c_str());
}
