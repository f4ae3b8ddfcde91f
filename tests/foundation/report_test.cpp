/*
 * Checks that error messages reach standard output unchanged and without delay, and that the date
 * has a fixed form and follows the local time zone.
 */
#include <zen/report.h>

#include <support/folder.h>

#include <gmock/gmock.h>

#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <string>

TEST(Report, ErrorsArePrintedAsGivenAndFailTheCaller)
{
    testing::internal::CaptureStdout();
    // The % inside the argument must survive, so the finished text may not be used as a format
    // again.
    EXPECT_EQ(ZenError("Reader::read: %s: line %d\n", "100%s", 7), 0);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "Reader::read: 100%s: line 7\n");
}

TEST(Report, WhatWasSaidIsInTheFileWhenASignalEndsTheProgram)
{
    const test::Folder folder;
    const std::string log = folder.path() + "/log";
    // SIGKILL leaves no chance to flush, and output to a file is normally held back in a buffer.
    // The text is there only if ZenError() flushes it itself.
    EXPECT_EXIT(
        {
            std::freopen(log.c_str(), "w", stdout);
            ZenError("No more memory.\n");
            raise(SIGKILL);
        },
        testing::KilledBySignal(SIGKILL), "");
    EXPECT_EQ(folder.read("log"), "No more memory.\n");
}

TEST(Report, TheDateFitsAFileHeader)
{
    const std::string date = ZenDate();
    EXPECT_THAT(date, testing::MatchesRegex("[A-Z][a-z]+ [A-Z][a-z]+ [ 0-9][0-9] [0-9:]+ [0-9]+"));
    EXPECT_EQ(date.size(), 24u);
}

TEST(Report, TheDateFollowsTheTimeZone)
{
    setenv("TZ", "UTC0", 1);
    const std::string utc = ZenDate();
    // POSIX counts offsets westwards, so FAR-12 is twelve hours ahead of UTC and the text differs
    // at any time of day.
    setenv("TZ", "FAR-12", 1);
    EXPECT_NE(ZenDate(), utc);
    unsetenv("TZ");
}
