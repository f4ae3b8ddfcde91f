/*
 * Provides a window on the screen and simple coloured boxes to put into it. A test adds boxes,
 * lets the library draw, and then reads pixels back from the window or looks at the counters that
 * the boxes keep. The boxes can also be saved and read, since their class is registered under its
 * name.
 */
#pragma once

#include "../display/silent.h"

#include <zen/actor_class.h>
#include <zen/canvas.h>
#include <zen/color.h>
#include <zen/makeup.h>
#include <zen/stage.h>
#include <zen/stream.h>

#include <support/screen.h>

#include <string>

// A filled rectangle that counts how often it is drawn.
class TestActor : public ZenActorClass<TestActor, ZenActor> {
public:
    TestActor(ZenDirector* director, const Zen2dRect& rect, const char* colour) :
        ZenActorClass(director, director->makeUpForeground(director->defaultMakeUp(), director->color(colour, 0))),
        rect(rect)
    {
        ++alive;
    }
    // A copy counts as one more living actor, but its draws start at 0 and its default role is
    // null, because neither is copied.
    TestActor(const TestActor& other) : ZenActorClass(other), rect(other.rect) { ++alive; }
    // Reads in the order in which write() writes: first the part of the base class, then the
    // rectangle.
    explicit TestActor(ZenIStream& in) : ZenActorClass(in)
    {
        ++alive;
        in >> rect;
    }
    ~TestActor() override
    {
        // Called here because the base destructor could no longer reach the overrides of this
        // class, such as bbox2d().
        leaveContainer();
        --alive;
    }

    void write(ZenOStream& out) const override
    {
        ZenActor::write(out);
        out << rect;
    }
    Zen2dRect bbox2d(const Zen2dMatrix* matrix) const override
    {
        // Works on a copy, since apply() changes the rectangle it is given.
        Zen2dRect box = rect;
        if (matrix)
            matrix->apply(box);
        return box;
    }
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override
    {
        ++draws;
        canvas->rectangle(makeUp(), rect, 1, matrix);
    }
    void apply2d(const Zen2dMatrix& matrix) override
    {
        // The rectangle must change between these two calls, so that both its old and its new
        // place are repainted.
        beginDrawing(1);
        matrix.apply(rect);
        flushDrawing(1);
    }
    const char* defaultRole() const override { return roleByDefault; }

    Zen2dRect rect;
    const char* roleByDefault = nullptr;
    mutable int draws = 0;

    // Tests use this to see whether a box has been deleted without touching the box.
    static inline int alive = 0;
};

// Being inline, this is one object for the whole program, however many files include the header.
inline const ZenClassRegistration<TestActor> testActorRegistration("TestActor", "ZenActor");

inline ZenEvent eventAt(const Zen2dPoint& point, ZenEventType type, unsigned short code, unsigned short modifiers)
{
    // Only the five fields below are set here; a test that depends on another one must set it
    // itself.
    ZenEvent event;
    event.x = point.x;
    event.y = point.y;
    event.type = type;
    event.code = code;
    event.modifiers = modifiers;
    return event;
}

// A stage of 300 x 200 on the screen, white and without a frame.
class StageTest : public SilentDisplayTest {
protected:
    StageTest() : stage(openStage({100, 100, 300, 200})) {}

    ZenStage* openStage(const Zen2dRect& rect) // returns when the window is on the screen
    {
        // The window manager leaves an override-redirect window alone, so it gets the requested
        // place and size.
        ZenStage* const opened = new ZenStage(director.get(), rect, "Test", ZenOverrideRedirect, 1);
        opened->setBackground(director->color("white", 0));
        bool exposed = false;
        opened->onExpose(noteExposure, &exposed);
        EXPECT_TRUE(waitUntil([&] { return exposed; }));
        dispatch(); // handles the other events of a new window
        // The callback holds the address of a local variable, so it must be gone before this
        // function returns.
        opened->removeExpose(noteExposure);
        return opened;
    }

    TestActor* addBox(const Zen2dRect& rect, const char* colour = "red", unsigned int layer = 0)
    {
        TestActor* const box = new TestActor(director.get(), rect, colour);
        stage->append(box, layer);
        return box;
    }

    test::Rgb colourAt(int x, int y) { return colourAt(stage, x, y); }
    test::Rgb colourAt(ZenStage* window, int x, int y)
    {
        window->isViewable(); // the server answers when it has drawn all
        return test::Screen().pixel(window->drawable(), x, y);
    }

    static constexpr test::Rgb white{255, 255, 255}, red{255, 0, 0}, green{0, 255, 0}, blue{0, 0, 255};

    ZenStage* stage; // the director deletes it

private:
    static void noteExposure(ZenView*, const Zen2dRegion*, void* exposed) { *static_cast<bool*>(exposed) = true; }
};
