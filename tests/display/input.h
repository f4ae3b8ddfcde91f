#pragma once

#include "silent.h"

#include <zen/view.h>

#include <support/keyboard.h>
#include <support/pointer.h>

#include <vector>

// Windows that remember what was done to them.
class InputTest : public SilentDisplayTest {
protected:
    struct Listener {
        ZenView* view;
        std::vector<ZenEvent> events;

        bool got(ZenEventType type) const
        {
            for (const ZenEvent& event : events)
                if (event.type == type)
                    return true;
            return false;
        }
    };

    // On the screen once this returns, without a frame: there is no window manager.
    std::unique_ptr<Listener> open(const Zen2dRect& rect = {100, 100, 200, 100})
    {
        auto window = std::make_unique<Listener>();
        window->view = new ZenView(director.get(), rect, "Test", ZenOverrideRedirect, 1);
        window->view->onInput([](ZenView*, const ZenEvent& event,
                                 void* events) { static_cast<std::vector<ZenEvent>*>(events)->push_back(event); },
                              &window->events);
        EXPECT_TRUE(waitUntil([&] { return window->got(ZenMapped); }));
        window->events.clear();
        return window;
    }

    test::Pointer pointer;
    test::Keyboard keyboard;
};
