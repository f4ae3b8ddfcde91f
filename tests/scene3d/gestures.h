/*
 * Lets a test use a scene by hand, with real pointer and key events sent to its window. Each
 * gesture is built from move, press and release, which dispatch after every event, so events
 * cannot pile up and be answered together.
 */
#pragma once

#include "world.h"

#include <support/keyboard.h>
#include <support/pointer.h>

#include <vector>

// Real presses, drags and keys in a scene. When one of these returns, the library has answered it.
class SceneGestureTest : public WorldTest {
protected:
    // With a period of 0, quick clicks of a test at one place do not turn into a double click.
    SceneGestureTest() { director->setDoubleClickPeriod(0); }

    void move(int x, int y)
    {
        pointer.move(scene->window()->drawable(), x, y);
        dispatch();
    }

    void press(int x, int y, int button = 1)
    {
        move(x, y);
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
    // The way needs at least one place. The pointer goes to the first one again after the press,
    // so a way of a single place is a press without a real movement.
    void drag(const std::vector<Zen2dPoint>& way, int button = 1)
    {
        press(way[0].x, way[0].y, button);
        for (const Zen2dPoint& place : way)
            move(place.x, place.y);
        release(button);
    }
    void type(unsigned long key, std::initializer_list<unsigned long> modifiers = {})
    {
        keyboard.type(key, modifiers);
        dispatch();
    }

    std::vector<test::Rgb> picture()
    {
        scene->window()->isViewable(); // the server answers when it has drawn all
        return test::Screen().picture(scene->window()->drawable()).pixels;
    }

    static void expectNear(const Zen3dPoint& point, const Zen3dPoint& wanted, float distance = 0.03f)
    {
        EXPECT_LT((point - wanted).length(), distance) << point.x << ' ' << point.y << ' ' << point.z;
    }

    test::Pointer pointer;
    test::Keyboard keyboard;
};
