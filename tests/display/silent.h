#pragma once

#include "fixture.h"

#include <string>

// The test does nothing that is worth a message, least of all an error of the X server, unless it takes the message
// with messages().
class SilentDisplayTest : public DisplayTest {
protected:
    SilentDisplayTest() { testing::internal::CaptureStdout(); }
    ~SilentDisplayTest() override
    {
        director.reset();
        EXPECT_EQ(testing::internal::GetCapturedStdout(), "");
    }

    static std::string messages() // since the last call
    {
        const std::string text = testing::internal::GetCapturedStdout();
        testing::internal::CaptureStdout();
        return text;
    }
};
