/*
 * Draws stages in windows that have another depth than the director's own. The window is made
 * directly with Xlib and handed to the stage. One test compares single pixels, and then the whole
 * window with a full redraw, with and without a double buffer; the other deletes an OpenGL view
 * just as drawing begins.
 */
#include "picture.h"

#include <zen/relief.h>

// After the others: it defines None, Bool and Status as macros.
#include <X11/Xutil.h>

namespace {

// A stage in a window of 32 bits, as another toolkit may have made it.
ZenStage* openDeepStage(ZenDirector* director)
{
    Display* const display = director->display();
    XVisualInfo visual;
    // Without such a visual the function returns null, and the tests stop at their first
    // assertion.
    if (!XMatchVisualInfo(display, DefaultScreen(display), 32, TrueColor, &visual))
        return nullptr;
    XSetWindowAttributes attributes{};
    // A window whose depth differs from its parent's needs its own colormap and border pixel; with
    // the inherited ones XCreateWindow fails with BadMatch. The border pixel is 0 from the
    // initialisation above.
    attributes.colormap = XCreateColormap(display, DefaultRootWindow(display), visual.visual, AllocNone);
    // Keeps the window manager from moving or framing the window.
    attributes.override_redirect = True;
    const Window window = XCreateWindow(display, DefaultRootWindow(display), 100, 400, 300, 200, 0, 32, InputOutput,
                                        visual.visual, CWColormap | CWBorderPixel | CWOverrideRedirect, &attributes);
    XMapWindow(display, window);
    return new ZenStage(director, reinterpret_cast<void*>(window));
}

} // namespace

TEST_F(PictureTest, AWindowOfAnotherDepthIsDrawnInItsOwn)
{
    ZenStage* const deep = openDeepStage(director.get());
    ASSERT_TRUE(deep);
    deep->setBackground(director->color("white", 0));
    deep->drawAll(nullptr, 1);

    auto* const box = new TestActor(director.get(), {10, 10, 20, 20}, "red");
    deep->append(box, 0);
    // Made in the depth of the director and not of the window, so blue appears only if the stage
    // converts the pixels.
    auto* const picture = new ZenBitmap(director->rootCanvas(), 20, 20, director->depth());
    const auto inBlue = director->makeUpForeground(director->defaultMakeUp(), director->color("blue", 0));
    picture->rectangle(inBlue, {0, 0, 20, 20}, 1, nullptr);
    deep->append(new ZenReliefLabel(director.get(), {100, 100, 40, 40}, "", picture, ZenCentre, 2, 0, nullptr), 0);
    for (const unsigned long doubleBuffer : {0, 1}) {
        SCOPED_TRACE(doubleBuffer);
        deep->useDoubleBuffer(doubleBuffer);
        // The box goes to x = 40 and then to 70, so the points below lie at 35 and 45, then at 65
        // and 75.
        box->apply2d(Zen2dMatrix(Zen2dPoint(30, 0)));
        deep->bufferedDraw(Zen2dRect(0, 0, 300, 200));
        EXPECT_EQ(colourAt(deep, box->rect.x - 5, 15), white);
        EXPECT_EQ(colourAt(deep, box->rect.x + 5, 15), red);
        EXPECT_EQ(colourAt(deep, 120, 120), blue);
        // The class name is needed because the local bitmap hides the function.
        const auto seen = PictureTest::picture(deep);
        deep->drawAll(nullptr, 1);
        EXPECT_EQ(seen, PictureTest::picture(deep));
    }
}

TEST_F(PictureTest, AnOpenGlWindowMayCloseWhileAWindowOfAnotherDepthIsDrawn)
{
    struct Closer : ZenStageHook {
        explicit Closer(ZenView* view) : view(view) {}
        void beforeDraw(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) override
        {
            // The pointer is cleared at the first drawing, so later ones delete null, which does
            // nothing.
            delete std::exchange(view, nullptr);
        }
        ZenView* view;
    };
    ZenStage* const deep = openDeepStage(director.get());
    ASSERT_TRUE(deep);
    deep->setBackground(director->color("white", 0));
    deep->install(new Closer(new ZenView(director.get(), {0, 0, 50, 50}, "3D", Zen3dView, 1)));
    deep->bufferedDraw(Zen2dRect(0, 0, 300, 200));
    EXPECT_EQ(colourAt(deep, 15, 15), white);
}
