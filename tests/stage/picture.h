#pragma once

#include "fixture.h"

#include <zen/hooks.h>
#include <zen/producer.h>

#include <functional>

// Compares whole windows: what is left behind anywhere shows.
class PictureTest : public StageTest {
protected:
    virtual ZenView* target() const { return stage; } // the window that is compared

    std::vector<test::Rgb> picture() { return picture(target()); }
    std::vector<test::Rgb> picture(ZenView* window)
    {
        window->isViewable(); // the server answers when it has drawn all
        return test::Screen().picture(window->drawable()).pixels;
    }

    // Returns what the window looks like when everything is drawn anew.
    std::vector<test::Rgb> freshPicture()
    {
        stage->drawAll(nullptr, 1);
        return picture();
    }

    // In one expression, freshPicture() might be called before picture(), and then nothing could differ.
    bool looksFresh()
    {
        const std::vector<test::Rgb> seen = picture();
        return seen == freshPicture();
    }
};

// Notes what is drawn, and where.
struct DrawingHook : ZenStageHook {
    void beforeDraw(const ZenCanvas* canvas, const Zen2dMatrix*, const Zen2dRegion* region) override
    {
        ++draws;
        drawnOn = canvas;
        area = region->box;
        if (action)
            action();
    }
    void afterCopy(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) override { ++copies; }
    unsigned long deletedByStage() const override { return 0; }

    int draws = 0, copies = 0;
    const ZenCanvas* drawnOn = nullptr;
    Zen2dRect area;
    std::function<void()> action;
};

// Draws a line across the window. Drawing the line once more erases it.
class LineProducer : public ZenProducer {
public:
    explicit LineProducer(ZenStage* stage) : ZenProducer(stage, nullptr) {}

    void expose2d(const Zen2dRegion* region) override
    {
        const ZenDrawingScope drawing(stage(), region);
        stage()->line(stage()->ghostMakeUp(), {0, 0}, {300, 200}, nullptr);
    }
};
