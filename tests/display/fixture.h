#pragma once

#include <foundation/print2d.h>

#include <zen/director.h>
#include <zen/loop.h>

#include <support/pointer.h>
#include <support/wait.h>
#include <support/xserver.h>

#include <gtest/gtest.h>

#include <memory>

// A director on an X server of the test's own, and its event loop.
class DisplayTest : public testing::Test {
protected:
    DisplayTest()
    {
        start();
        test::Pointer().move(640, 512); // as on a new server: an earlier test may have left it anywhere
    }

    void start(int depth = 24) // anew: for a display that the test has prepared, or for another one
    {
        director.reset();
        test::XServer::use(depth);
        director = std::make_unique<ZenDirector>("Test");
    }

    // Callbacks may reset the director.
    bool waitUntil(const std::function<bool()>& condition)
    {
        return test::waitUntil(condition, [this] {
            if (director)
                director->readAndDispatchEvents();
            if (director)
                ZenDispatchToTimers();
        });
    }

    // Handles all that has happened so far, as an application does that was busy meanwhile.
    void dispatch()
    {
        director->queryPointer(); // once the server answers, all events are here
        director->readAndDispatchEvents();
    }

    void runFor(int milliseconds)
    {
        const int begin = ZenGetTime();
        EXPECT_TRUE(waitUntil([=] { return ZenGetTime() - begin >= milliseconds; }));
    }

    std::unique_ptr<ZenDirector> director;
};
