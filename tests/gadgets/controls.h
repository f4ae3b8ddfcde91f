#pragma once

#include "stage/fixture.h"

#include <support/keyboard.h>
#include <support/pointer.h>

#include <functional>
#include <sstream>

#include <X11/keysym.h>

// Gadgets in a window, used with a real mouse and keyboard. Each counts its calls.
class ControlTest : public StageTest {
protected:
    ControlTest()
    {
        director->setDoubleClickPeriod(0);
        drag(290, 190);
    }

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
    Gadget* saveAndRead(Gadget*& gadget) // in place of the one that was saved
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

    void drag(int x, int y)
    {
        pointer.move(stage->drawable(), x, y);
        dispatch();
    }
    void press(int x, int y, int button = 1)
    {
        drag(x, y);
        pointer.press(button);
        dispatch();
    }
    void release(int button = 1)
    {
        pointer.release(button);
        dispatch();
    }
    void click(int x, int y, int button = 1)
    {
        press(x, y, button);
        release(button);
    }
    void type(unsigned long key, std::initializer_list<unsigned long> modifiers = {})
    {
        keyboard.type(key, modifiers);
        dispatch();
    }
    void type(const char* text)
    {
        keyboard.type(text);
        dispatch();
    }

    std::vector<test::Rgb> picture()
    {
        stage->isViewable(); // the server answers when it has drawn all
        return test::Screen().picture(stage->drawable()).pixels;
    }

    void expectNoTraces() // of what was drawn piece by piece
    {
        const std::vector<test::Rgb> seen = picture();
        stage->drawAll(nullptr, 1);
        EXPECT_TRUE(picture() == seen);
    }

    test::Pointer pointer;
    test::Keyboard keyboard;
    int calls = 0;
    std::function<void(ZenActor*)> onCall;
};
