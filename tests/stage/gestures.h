/*
 * Moves a pointer and presses buttons and keys, and dispatches the resulting events after each
 * step, so that a test can check the outcome at once. The longer gestures are built from move(),
 * press() and release().
 */
#pragma once

#include "picture.h"

#include <support/keyboard.h>
#include <support/pointer.h>

#include <vector>

// Real presses, drags and keys in a window. When one of these returns, the library has answered it.
class GestureTest : public PictureTest {
protected:
    // With a period of 0, two quick clicks in a test don't become a double click. The pointer is
    // moved to a fixed place so that each test starts alike.
    GestureTest()
    {
        director->setDoubleClickPeriod(0);
        pointer.move(stage->drawable(), 250, 150);
        dispatch();
    }

    void move(int x, int y)
    {
        pointer.move(target()->drawable(), x, y);
        dispatch();
    }
    void press(int x, int y, int button = 1)
    {
        move(x, y);
        pointer.press(button);
        dispatch();
    }
    void drag(int x, int y) { move(x, y); } // used between a press and a release
    void release(int button = 1)
    {
        pointer.release(button);
        dispatch();
    }
    // Unlike hideAndShow(), this doesn't wait until the window is visible again.
    void releaseWhileHidden(int button = 1)
    {
        stage->hide();
        stage->isViewable(); // the server answers when it has hidden the window
        release(button);
        stage->show();
    }
    void hideAndShow()
    {
        stage->hide();
        dispatch();
        stage->show();
        EXPECT_TRUE(waitUntil([&] { return stage->isViewable() != 0; }));
        dispatch();
    }
    void click(int x, int y, int button = 1)
    {
        press(x, y, button);
        release(button);
    }
    // Needs at least one place. The button goes down at the first and up at the last.
    void drag(const std::vector<Zen2dPoint>& way, int button = 1)
    {
        press(way[0].x, way[0].y, button);
        for (const Zen2dPoint& place : way)
            move(place.x, place.y);
        release(button);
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

    test::Pointer pointer;
    test::Keyboard keyboard;
};
