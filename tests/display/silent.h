#pragma once

#include "fixture.h"

// The test does nothing that is worth a message, least of all an error of the X server.
class SilentDisplayTest : public DisplayTest {
protected:
    SilentDisplayTest() { testing::internal::CaptureStdout(); }
    ~SilentDisplayTest() override
    {
        director.reset();
        EXPECT_EQ(testing::internal::GetCapturedStdout(), "");
    }
};
