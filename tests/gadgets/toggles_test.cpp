/*
 * Drives toggles, clusters and buttons with pictures by pointer events, and checks what they then
 * draw and which state they hold. A test adds one gadget near the upper left corner of the stage,
 * clicks or moves to fixed pixels, and compares colours, whole pictures or the number of
 * callbacks. Moving to (290, 190) takes the pointer off the gadget, so the same pixel can be
 * looked at with and without the highlight. Some tests also save the gadget and read it back,
 * after which the picture has to be the same.
 */
#include "controls.h"

#include <zen/cluster.h>
#include <zen/icon_states.h>
#include <zen/toggle.h>

#include <algorithm>

namespace {

class TogglesTest : public ControlTest {
protected:
    bool shows(const test::Rgb& colour)
    {
        const std::vector<test::Rgb> all = picture();
        return std::find(all.begin(), all.end(), colour) != all.end();
    }
    // Makes a picture of a single colour, so that one pixel of a button tells which picture it
    // shows. Drawing has to lie between prepare and end.
    ZenBitmap* filled(const char* colour)
    {
        auto* const bitmap = new ZenBitmap(director->rootCanvas(), 12, 12, director->depth());
        bitmap->prepare(nullptr);
        bitmap->rectangle(director->makeUpForeground(director->defaultMakeUp(), director->color(colour, 0)),
                          {0, 0, 12, 12}, 1, nullptr);
        bitmap->end();
        return bitmap;
    }
};

} // namespace

TEST_F(TogglesTest, AMarkShowsThatAToggleIsOn)
{
    for (const bool diamond : {false, true}) {
        ZenToggle* toggle =
            add(new ZenToggle(director.get(), Zen2dPoint(20, 20), "Wrap lines", nullptr, ZenRight, 2, 4, nullptr));
        toggle->useDiamond(diamond);
        const test::Rgb mark = diamond ? blue : red;
        // The whole picture is searched, so this works only while nothing else has the colour of
        // the mark. The check before the click makes sure of that.
        EXPECT_FALSE(shows(mark));
        click(30, 28);
        EXPECT_TRUE(toggle->isInverted());
        EXPECT_TRUE(shows(mark));
        EXPECT_EQ(calls, 1);

        // With the pointer away and no focus, the picture depends on the state of the toggle alone
        // and can be compared after reading.
        drag(290, 190);
        stage->setFocus(nullptr);
        const std::vector<test::Rgb> on = picture();
        ASSERT_TRUE(saveAndRead(toggle));
        EXPECT_EQ(picture(), on);
        toggle->invert();
        EXPECT_FALSE(shows(mark));
        // The next toggle takes the same place and the counter is shared, so both start afresh.
        // Otherwise the second round would count 2 calls.
        stage->empty(1);
        calls = 0;
    }
}

TEST_F(TogglesTest, EachOfManyQuickClicksCounts)
{
    // So long a period makes all three clicks fall within it. They must still count singly: on,
    // off, on.
    director->setDoubleClickPeriod(30000);
    const ZenToggle* const toggle =
        add(new ZenToggle(director.get(), Zen2dPoint(20, 20), "Wrap lines", nullptr, ZenRight, 2, 4, nullptr));
    for (int i = 0; i < 3; ++i)
        click(30, 28);
    EXPECT_EQ(calls, 3);
    EXPECT_TRUE(toggle->isInverted());
}

TEST_F(TogglesTest, AClusterLeavesTheClicksInsideToItsGadgets)
{
    ZenCluster* cluster =
        add(new ZenCluster(director.get(), {20, 20, 200, 100}, "Options", nullptr, ZenCentre, 2, 4, nullptr));
    // The cluster covers x 20 to 219 and y 20 to 119, but only its title and lines are hit. The
    // point (200, 20) is in the top row, yet right of the title and above the line.
    const struct {
        const char* what;
        Zen2dPoint point;
        bool hit;
    } cases[] = {{"the title", {40, 25}, true},         {"the left edge", {21, 70}, true},
                 {"inside", {100, 70}, false},          {"the lower edge", {100, 119}, true},
                 {"above the frame", {200, 20}, false}, {"outside", {250, 70}, false}};
    for (const auto& c : cases)
        EXPECT_EQ(cluster->contains2d(c.point, nullptr), c.hit) << c.what;
    EXPECT_FALSE(cluster->getRole());
    const std::vector<test::Rgb> before = picture();
    ASSERT_TRUE(saveAndRead(cluster));
    EXPECT_EQ(picture(), before);
}

TEST_F(TogglesTest, PicturesShowTheStateOfAButton)
{
    ZenIconStates* icon = add(new ZenIconStates(director.get(), {20, 20, 30, 30}, "", filled("white"), filled("red"),
                                                filled("green"), filled("blue"), ZenCentre, 2, 0, nullptr));
    const auto face = [&] { return colourAt(35, 35); };
    EXPECT_EQ(face(), white);
    drag(35, 35);
    EXPECT_EQ(face(), green);
    click(35, 35);
    EXPECT_EQ(face(), blue);
    drag(290, 190);
    EXPECT_EQ(face(), red);
    EXPECT_EQ(calls, 1);

    drag(35, 35);
    icon->allowHighlight(0); // removes the highlight now, because nothing would remove it later
    EXPECT_EQ(face(), red);
    icon->allowHighlight(1);

    // Leaving and entering again puts the highlight back before the icon is copied and saved.
    drag(290, 190);
    drag(35, 35);
    delete icon->copy(); // the copy is made while the pointer is on the icon
    ASSERT_TRUE(saveAndRead(icon));
    messages(); // drops the messages about bitmaps without a name, which a file cannot hold
}

TEST_F(TogglesTest, WhereAPictureIsMissingTheOtherOfItsStateShows)
{
    constexpr test::Rgb gray{190, 190, 190}, sunken{165, 165, 165}; // the colours of the button itself
    // A null picture is one that is not given. When the button is on and under the pointer, the
    // inverted picture goes before the highlighted one: with white, red and green but no fourth,
    // it shows red.
    const struct {
        const char *what, *normal, *inverted, *highlighted, *both;
        test::Rgb off, offLit, on, onLit;
    } cases[] = {
        {"two pictures", "white", "red", nullptr, nullptr, white, white, red, red},
        {"none for an inverted one under the pointer", "white", "red", "green", nullptr, white, green, red, red},
        {"none for a highlighted one", "white", "red", nullptr, "blue", white, white, red, blue},
        {"on only under the pointer", "white", nullptr, nullptr, "blue", white, white, blue, blue},
        {"one that is on", nullptr, "red", nullptr, nullptr, gray, white, red, red},
        {"one under the pointer", nullptr, nullptr, "green", nullptr, gray, green, sunken, green},
        {"one for both", "white", "red", "red", "blue", white, red, red, blue},
    };
    const auto picture = [this](const char* colour) { return colour ? filled(colour) : nullptr; };
    for (const auto& c : cases) {
        ZenIconStates* const icon =
            add(new ZenIconStates(director.get(), {20, 20, 30, 30}, "", picture(c.normal), picture(c.inverted),
                                  picture(c.highlighted), picture(c.both), ZenCentre, 2, 0, nullptr));
        const auto expect = [&](int x, test::Rgb shown) {
            drag(x, 35);
            EXPECT_EQ(colourAt(35, 35), shown) << c.what;
        };
        // The second click switches the icon off again, so the second round starts like the first
        // and shows that no picture was lost on the way.
        for (int i = 0; i < 2; ++i) {
            expect(290, c.off);
            expect(35, c.offLit);
            click(35, 35);
            expect(35, c.onLit);
            expect(290, c.on);
            click(35, 35);
        }
        stage->remove(icon, 1);
    }
}

TEST_F(TogglesTest, AFrameIsAsThickAsItsLines)
{
    stage->drawAll(nullptr, 1);
    const std::vector<test::Rgb> empty = picture();
    auto* const cluster =
        add(new ZenCluster(director.get(), {20, 20, 200, 100}, "", nullptr, ZenCentre, 2, 4, nullptr));
    // A wide frame, a new background and a thin frame follow each other, and hiding the cluster
    // must then clear the pixels of all of them.
    cluster->setLineWidth(9);
    cluster->setBackground(director->color("red", 0));
    cluster->setLineWidth(1);
    cluster->setVisible(0);
    EXPECT_EQ(picture(), empty);
}
