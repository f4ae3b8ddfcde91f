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
        test::Pointer().move(640, 512); // where a new server has it; an earlier test may have left it anywhere
    }

    // Opens a new director, for a display that the test has prepared or that has another depth.
    void start(int depth = 24)
    {
        director.reset();
        test::XServer::use(depth);
        director = std::make_unique<ZenDirector>("Test");
    }

    // The condition may reset the director.
    bool waitUntil(const std::function<bool()>& condition)
    {
        return test::waitUntil(condition, [this] {
            if (director)
                director->readAndDispatchEvents();
            if (director)
                ZenDispatchToTimers();
        });
    }

    // Handles all events that have arrived so far, like an application that was busy meanwhile.
    void dispatch()
    {
        director->queryPointer(); // once the server has answered, all events are here
        director->readAndDispatchEvents();
    }

    void runFor(int milliseconds)
    {
        const int begin = ZenGetTime();
        EXPECT_TRUE(waitUntil([=] { return ZenGetTime() - begin >= milliseconds; }));
    }

    std::unique_ptr<ZenDirector> director;
};
