#pragma once

#include "stage/gestures.h"

#include <functional>
#include <sstream>

#include <X11/keysym.h>

// Tests of gadgets in a window, used with a real mouse and keyboard. The gadgets count the calls of their callback.
class ControlTest : public GestureTest {
protected:
    ControlTest() { move(290, 190); }

    template<class Gadget>
    Gadget* add(Gadget* gadget)
    {
        struct Count : ZenCallback {
            explicit Count(ControlTest* test) : test(test) {}
            unsigned long activate(ZenActor* actor) override
            {
                ++test->calls;
                if (test->onCall)
                    test->onCall(actor);
                return 1;
            }
            ControlTest* test;
        };
        gadget->setCallback(new Count(this));
        stage->append(gadget, 0);
        return gadget;
    }

    template<class Gadget>
    Gadget* saveAndRead(Gadget*& gadget) // the gadget that was read takes the place of the saved one
    {
        std::stringstream file;
        stage->save(file);
        stage->empty(1);
        EXPECT_TRUE(stage->read(file, -1));
        stage->drawAll(nullptr, 1);
        unsigned int count = 0;
        const std::unique_ptr<ZenActor*[]> actors(stage->objects(count));
        EXPECT_EQ(count, 1u);
        return gadget = count ? dynamic_cast<Gadget*>(actors[0]) : nullptr;
    }

    void expectNoTraces() // all parts that were drawn one by one look as in a complete redraw
    {
        EXPECT_TRUE(looksFresh());
    }

    int calls = 0;
    std::function<void(ZenActor*)> onCall;
};
