#pragma once

#include "fixture.h"

#include <cstdio>
#include <string>

// A test of this class must print no message, least of all an error of the X server. It takes the messages that it
// expects with messages().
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
            std::printf("%s", (s_taken + printed).c_str()); // the messages belong to the report of the failure
        else
            EXPECT_EQ(printed, "");
    }

    static std::string messages() // printed since the last call
    {
        const std::string text = testing::internal::GetCapturedStdout();
        testing::internal::CaptureStdout();
        s_taken += text;
        return text;
    }

private:
    static inline std::string s_taken;
};
