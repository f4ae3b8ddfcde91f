#pragma once

#include "picture.h"

#include <support/keyboard.h>
#include <support/pointer.h>

// Real presses, drags and keys in a window. When one of these returns, the library has answered it.
class GestureTest : public PictureTest {
protected:
    GestureTest()
    {
        director->setDoubleClickPeriod(0);
        pointer.move(stage->drawable(), 250, 150);
        dispatch();
    }

    void press(int x, int y, int button = 1)
    {
        pointer.move(stage->drawable(), x, y);
        dispatch();
        pointer.press(button);
        dispatch();
    }
    void drag(int x, int y)
    {
        pointer.move(stage->drawable(), x, y);
        dispatch();
    }
    void release(int button = 1)
    {
        pointer.release(button);
        dispatch();
    }
    void hold(unsigned long key)
    {
        keyboard.press(key);
        dispatch();
    }
    void letGo(unsigned long key)
    {
        keyboard.release(key);
        dispatch();
    }
    void type(unsigned long key)
    {
        hold(key);
        letGo(key);
    }

    test::Pointer pointer;
    test::Keyboard keyboard;
};
