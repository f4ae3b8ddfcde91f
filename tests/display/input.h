#pragma once

#include "silent.h"

#include <zen/view.h>

#include <support/keyboard.h>
#include <support/pointer.h>

#include <string>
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

        // What the user did and where, like "press 10".
        std::vector<std::string> input() const
        {
            std::vector<std::string> input;
            for (const ZenEvent& event : events) {
                const char* type = event.type == ZenPointerMoved    ? "move "
                                   : event.type == ZenButtonDragged ? "drag "
                                   : event.type == ZenButtonDown    ? "press "
                                   : event.type == ZenButtonUp      ? "release "
                                   : event.type == ZenKeyDown       ? "key "
                                                                    : nullptr;
                if (type)
                    input.push_back(type + std::to_string(event.x));
            }
            return input;
        }
    };

    // Returns when the window is on the screen. The window has no frame, because there is no window manager.
    std::unique_ptr<Listener> open(const Zen2dRect& rect = {100, 100, 200, 100})
    {
        auto window = std::make_unique<Listener>();
        window->view = new ZenView(director.get(), rect, "Test", ZenOverrideRedirect, 1);
        window->view->onInput([](ZenView*, const ZenEvent& event,
                                 void* events) { static_cast<std::vector<ZenEvent>*>(events)->push_back(event); },
                              &window->events);
        EXPECT_TRUE(waitUntil([&] { return window->got(ZenMapped); }));
        dispatch(); // later events of the mapping, such as the first exposure, may still come
        window->events.clear();
        return window;
    }

    test::Pointer pointer;
    test::Keyboard keyboard;
};
