#pragma once

#include "fixture.h"

#include <cstdio>
#include <string>

// The test does nothing that is worth a message, least of all an error of the X server, unless it takes the message
// with messages().
class SilentDisplayTest : public DisplayTest {
protected:
    SilentDisplayTest()
    {
        s_taken.clear();
        testing::internal::CaptureStdout();
    }
    ~SilentDisplayTest() override
    {
        director.reset();
        const std::string printed = testing::internal::GetCapturedStdout();
        if (HasFailure())
            std::printf("%s", (s_taken + printed).c_str()); // with the report of the failure
        else
            EXPECT_EQ(printed, "");
    }

    static std::string messages() // since the last call
    {
        const std::string text = testing::internal::GetCapturedStdout();
        testing::internal::CaptureStdout();
        s_taken += text;
        return text;
    }

private:
    static inline std::string s_taken;
};
