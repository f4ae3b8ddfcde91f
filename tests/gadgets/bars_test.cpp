/*
 * Drives scroll bars, thumb wheels and sliders with pointer and keyboard input and checks their
 * values, callbacks, pictures and saved form. A test adds a control, sends events with press(),
 * drag(), release() or type(), and then reads the control or the number of calls. Held arrows
 * repeat as time passes, so such tests wait for a condition or let the program run for a while.
 * Callbacks may delete the control or even the director, after which only the counter can be
 * asked.
 */
#include "controls.h"

#include <zen/slider.h>
#include <zen/thumb_wheel.h>
#include <zen/toggle.h>
#include <zen/watch.h>

#include <regex>

namespace {

class BarsTest : public ControlTest {
protected:
    // The bar is 100 by 16 pixels at (20, 20), lying or standing. Inside a margin of 2 its arrows
    // are 12 pixels square, so for a lying bar (28, 28) and (112, 28) are the centres of the two
    // arrows. A new bar has the range 0 to 100, the value 25 and a slider size of 50, on which the
    // numbers in the tests below rest.
    ZenScrollBar* addBar(ZenPosition orientation = ZenHorizontal)
    {
        const bool lies = orientation == ZenHorizontal;
        return add(
            new ZenScrollBar(director.get(), {20, 20, lies ? 100u : 16u, lies ? 16u : 100u}, orientation, 2, nullptr));
    }
};

} // namespace

TEST_F(BarsTest, ValuesStayInTheRange)
{
    // Exchanged limits are put in order, and a range without length gets length 1. The slider size
    // is kept between 1 and the length of the range, and the value may not exceed max - size: 95
    // with a size of 50 becomes 100 - 50 = 50.
    const struct {
        long min, max, value, size;
        long isMin, isMax, isValue, isSize;
    } cases[] = {{10, 0, 5, 3, 0, 10, 5, 3},
                 {4, 4, 9, 0, 4, 5, 4, 1},
                 {0, 100, 95, 50, 0, 100, 50, 50},
                 {0, 100, -3, 500, 0, 100, 0, 100}};
    ZenScrollBar* const bar = addBar();
    for (const auto& c : cases) {
        bar->setValues(c.min, c.max, c.value, c.size);
        EXPECT_EQ(bar->min(), c.isMin);
        EXPECT_EQ(bar->max(), c.isMax);
        EXPECT_EQ(bar->value(), c.isValue);
        EXPECT_EQ(bar->sliderSize(), c.isSize);
    }
}

TEST_F(BarsTest, TheThumbShowsWhereTheValueIs)
{
    for (const ZenPosition orientation : {ZenHorizontal, ZenVertical}) {
        ZenScrollBar* const bar = addBar(orientation);
        const bool lies = orientation == ZenHorizontal;
        Zen2dRect first, trough, second, thumb;
        bar->computeBBox(first, trough, second, thumb, nullptr);
        EXPECT_EQ(first, Zen2dRect(22, 22, 12, 12));
        EXPECT_EQ(second, lies ? Zen2dRect(106, 22, 12, 12) : Zen2dRect(22, 106, 12, 12));
        // The room for the thumb is the 68 pixels from 36 to 104. Half the range gives it 68 * 50
        // / 100 = 34 pixels, and the value 25 puts it 17 pixels in, at 53.
        EXPECT_EQ(thumb, lies ? Zen2dRect(53, 22, 34, 12) : Zen2dRect(22, 53, 12, 34));
        EXPECT_EQ(bar->positionToValue({36, 36}, nullptr), 0);
        EXPECT_EQ(bar->positionToValue({104, 104}, nullptr), 100);
        bar->setValues(0, 60000, 60000, 10); // there is always a thumb to drag
        bar->computeBBox(first, trough, second, thumb, nullptr);
        // In proportion the thumb would be far less than a pixel long, but it keeps 8. Places are
        // then reckoned over the room left beside it, so its last start, 96, stands for the
        // greatest value, 60000 - 10.
        EXPECT_EQ(thumb, lies ? Zen2dRect(96, 22, 8, 12) : Zen2dRect(22, 96, 12, 8));
        EXPECT_EQ(bar->positionToValue({96, 96}, nullptr), 59990);
    }
}

TEST_F(BarsTest, ArrowsRepeatWhileTheyAreHeld)
{
    ZenScrollBar* const bar = addBar();
    // A slider size of 96 leaves 4 as the greatest value, where the repeat has to stop.
    bar->setValues(0, 100, 0, 96);
    press(112, 28);
    EXPECT_EQ(bar->value(), 1);
    EXPECT_TRUE(waitUntil([&] { return bar->value() == 4; }));
    // Each step calls once, the first at the press itself and three more by repeating.
    EXPECT_EQ(calls, 4);
    release();
    press(28, 28);
    release();
    EXPECT_EQ(bar->value(), 3);
    // Long enough for a repeat that survived the release to show itself.
    runFor(300);
    EXPECT_EQ(bar->value(), 3);
}

TEST_F(BarsTest, EachOfManyQuickClicksCounts)
{
    // With so long a period the later clicks all count as parts of a multiple click, and each must
    // still move the bar one step, from 25 to 30.
    director->setDoubleClickPeriod(30000);
    const ZenScrollBar* const bar = addBar();
    for (int i = 0; i < 5; ++i)
        click(112, 28);
    EXPECT_EQ(bar->value(), 30);
}

TEST_F(BarsTest, ACallbackMayRunALoopOfItsOwn)
{
    addBar();
    onCall = [&](ZenActor*) {
        // The release is handled in here, before the handling of the press has returned. The bar
        // must notice that afterwards and not begin to repeat, since no other release will come to
        // stop it.
        pointer.release();
        dispatch();
    };
    press(112, 28);
    runFor(500);
    EXPECT_EQ(calls, 1);
}

TEST_F(BarsTest, ARepeatEndsWithThePressHoweverThatEnds)
{
    const struct {
        const char* what;
        std::function<void()> end;
    } ends[] = {{"another button", [&] { click(112, 28, 3); }},
                {"the focus moves on, and with it the release", [&] { type(XK_Tab), release(); }},
                {"the bar is deleted", [&] { stage->empty(1); }},
                {"the window is hidden", [&] { stage->hide(), release(), stage->show(); }}};
    for (const auto& end : ends) {
        ZenScrollBar* const bar = addBar();
        // Tab needs a second control to which the focus can move.
        add(new ZenSlider(director.get(), {20, 100, 100, 16}, ZenHorizontal, 2, nullptr));
        press(112, 28);
        // The press alone gives 26, so a greater value proves that the repeat is running.
        EXPECT_TRUE(waitUntil([&] { return bar->value() > 26; })) << end.what;
        end.end();
        // Steps that were already under way may still arrive in this time; only calls after it
        // count as a failure. The calls are compared and not the value because one of the endings
        // deletes the bar.
        runFor(250);
        const int before = calls;
        runFor(300);
        EXPECT_EQ(calls, before) << end.what;
        // Some endings leave the button down, which would spoil the next round.
        pointer.release();
        dispatch();
        stage->empty(1);
    }
}

TEST_F(BarsTest, ACallbackMayDeleteTheBarThatCallsIt)
{
    // A place on an arrow, and one on the trough.
    for (const Zen2dPoint& place : {Zen2dPoint(112, 28), Zen2dPoint(40, 28)}) {
        addBar();
        // The bar is gone when its callback returns, so nothing in it may be touched after that,
        // neither for the rest of the press nor at the release. Each place must give exactly one
        // call.
        onCall = [&](ZenActor* bar) { delete bar; };
        press(place.x, place.y);
        release();
        EXPECT_EQ(stage->cardinal(), 0u);
    }
    EXPECT_EQ(calls, 2);
    addBar();
    // Here the director itself goes while a press is still being handled.
    onCall = [&](ZenActor*) { director.reset(); };
    press(112, 28);
    EXPECT_FALSE(director);
}

TEST_F(BarsTest, TheThumbFollowsThePointer)
{
    ZenScrollBar* const bar = addBar();
    press(60, 28);
    EXPECT_EQ(calls, 0);
    // 17 of the 68 pixels stand for 25 of the range, so the value goes from 25 to 50, the
    // greatest.
    drag(60 + 17, 28);
    EXPECT_EQ(bar->value(), 50);
    drag(290, 190);
    EXPECT_EQ(bar->value(), 50);
    // The thumb is placed by the distance from where it was pressed. The long way out to 290 must
    // leave nothing behind: 17 pixels to the left of the press is 0.
    drag(60 - 17, 28);
    EXPECT_EQ(bar->value(), 0);
    release();
    // Without a button held the pointer no longer moves the thumb.
    drag(100, 28);
    EXPECT_EQ(bar->value(), 0);
    // The key moves the bar by its slider size, from 0 to 50.
    type(XK_Right);
    EXPECT_EQ(bar->value(), 50);
    type(XK_Down);
    EXPECT_EQ(bar->value(), 50);

    add(new ZenSlider(director.get(), {20, 100, 100, 16}, ZenHorizontal, 2, nullptr));
    press(77, 28);
    type(XK_Tab); // the focus moves on, and with it the release
    release();
    // The thumb now starts at 70, so this is the trough. A bar that still believed its thumb to be
    // held, having missed the release, would follow the next drag.
    press(40, 28);
    const long before = bar->value();
    drag(70, 28);
    EXPECT_EQ(bar->value(), before) << "the trough was pressed";
}

TEST_F(BarsTest, ThePartUnderThePointerIsLit)
{
    addBar();
    const std::vector<test::Rgb> plain = picture();
    // One place on each arrow and one on the thumb.
    for (const int x : {28, 60, 112}) {
        drag(x, 28);
        EXPECT_NE(picture(), plain) << x;
    }
    drag(40, 28); // the trough is never highlighted
    EXPECT_EQ(picture(), plain);
    drag(60, 28);
    // No further motion arrives in the window, so the light has to go out because the pointer
    // left. That happens in its own time, hence the wait.
    pointer.move(5, 5); // outside the window
    EXPECT_TRUE(waitUntil([&] { return picture() == plain; }));
}

TEST_F(BarsTest, NothingStaysLitOrMovesWhereOnlyAPartIsRedrawn)
{
    for (const ZenPosition orientation : {ZenHorizontal, ZenVertical}) {
        const bool lies = orientation == ZenHorizontal;
        ZenThumbWheel* const wheel = add(
            new ZenThumbWheel(director.get(), {20, 20, lies ? 120u : 16u, lies ? 16u : 120u}, orientation, 2, nullptr));
        wheel->arrows(1); // the arrows leave no room for the drum
        const std::vector<test::Rgb> plain = picture();
        // Both arrows and the middle between them; moving away from each must bring back the very
        // same picture.
        for (const int place : {28, 80, 135}) {
            drag(lies ? place : 28, lies ? 28 : place);
            drag(290, 190);
            EXPECT_EQ(picture(), plain) << place;
        }
        // The wheel is redrawn with another thickness before it is hidden, so that clearing its
        // place has to cover the new look too.
        wheel->setThickness(0);
        stage->drawAll(nullptr, 1);
        wheel->setVisible(0);
        expectNoTraces();
        stage->remove(wheel, 1);
    }

    ZenScrollBar* const bar = addBar();
    for (int value = 0; value <= 50; value += 7) {
        bar->setValue(value);
        stage->drawAll(nullptr, 1);
        for (int x = 40; x < 100; x += 13) {
            // Strips 9 pixels wide and 13 apart cut through the thumb at different places for each
            // value, so a part drawn on its own must fit what a full drawing left around it.
            stage->bufferedDraw(Zen2dRect(x, 10, 9, 40));
            expectNoTraces();
        }
    }
}

TEST_F(BarsTest, WheelsTurnRoundAndRound)
{
    // The face of the wheel is 100 pixels long.
    ZenThumbWheel* const wheel = add(new ZenThumbWheel(director.get(), {20, 20, 112, 30}, ZenHorizontal, 2, nullptr));
    // Whole turns are dropped until the value lies between 0 and 360, and 360 itself stays.
    // -3600000015 is ten million turns back and 15 more, so it becomes 345; it does not fit into
    // 32 bits.
    const struct {
        long value, is;
    } cases[] = {{370, 10}, {-30, 330}, {360, 360}, {725, 5}, {-3600000015, 345}};
    for (const auto& c : cases) {
        wheel->setValue(c.value);
        EXPECT_EQ(wheel->value(), c.is) << c.value;
    }
    wheel->setValue(90);
    EXPECT_FLOAT_EQ(wheel->angle(), 90);
    press(40, 35);
    // The face shows half a turn, so 50 of its 100 pixels turn the wheel by 90.
    drag(90, 35);
    release();
    EXPECT_EQ(wheel->value(), 180);
    // The key c switches between going round and stopping at the limits, and x shows the arrows.
    // That is why 370 now ends at 360 and not at 10, until c is typed again.
    type(XK_c);
    type(XK_x);
    EXPECT_TRUE(wheel->arrows());
    wheel->setValue(370);
    EXPECT_EQ(wheel->value(), 360);

    type(XK_c);
    wheel->setValue(354);
    press(117, 35); // on the wheel's arrow
    // From 354 the arrow has to pass 360 to get to 3.
    EXPECT_TRUE(waitUntil([&] { return wheel->value() == 3; }));
    release();
}

TEST_F(BarsTest, KnobsComeToThePointer)
{
    ZenSlider* const slider = add(new ZenSlider(director.get(), {20, 20, 120, 16}, ZenHorizontal, 2, nullptr));
    // The middle of the knob can travel from 32 to 128, 96 pixels for 0 to 100, so 80 gives 48 /
    // 96 = 50. A click farther out, at 21, counts as one at the end.
    const struct {
        int x, value;
    } cases[] = {{32, 0}, {80, 50}, {128, 100}, {21, 0}};
    for (const auto& c : cases) {
        click(c.x, 28);
        EXPECT_EQ(slider->value(), c.value) << c.x;
    }
    EXPECT_EQ(calls, 4);
    type(XK_Right);
    EXPECT_EQ(slider->value(), 1);
    slider->setValues(100, 0, 150, 500);
    int min, max, value;
    unsigned long half;
    slider->getValues(min, max, value, half);
    // The limits have been exchanged, the value 150 held at the upper one and 500 cut down to the
    // length of the range.
    EXPECT_EQ(std::tie(min, max, value, half), std::make_tuple(0, 100, 100, 100ul));
    slider->setValues(5, 5, 5); // the knob is wider than its groove and there is no range, so the slider does nothing
    click(60, 28);
    EXPECT_EQ(slider->value(), 5);
}

TEST_F(BarsTest, AllComeBackFromAFileAsTheyWere)
{
    ZenScrollBar* bar = addBar(ZenVertical);
    // These differ from what a new bar has, so a value lost on the way to the file and back would
    // be noticed.
    bar->setValues(-5, 50, 7, 11);
    std::vector<test::Rgb> before = picture();
    ASSERT_TRUE(saveAndRead(bar));
    EXPECT_EQ(bar->value(), 7);
    EXPECT_EQ(picture(), before);
    stage->empty(1);

    ZenThumbWheel* wheel = add(new ZenThumbWheel(director.get(), {20, 20, 30, 150}, ZenVertical, 2, nullptr));
    wheel->arrows(1);
    wheel->setValue(355);
    before = picture();
    ASSERT_TRUE(saveAndRead(wheel));
    EXPECT_EQ(wheel->value(), 355);
    EXPECT_EQ(picture(), before);
    stage->empty(1);

    ZenSlider* slider = add(new ZenSlider(director.get(), Zen2dPoint(5, 5), 150, ZenVertical, 2, nullptr));
    // Given a place and a length, the slider picks its own thickness of 16.
    EXPECT_EQ(slider->rect(), Zen2dRect(5, 5, 16, 150));
    slider->setValues(10, 15, 13); // the knob is longer than the range
    before = picture();
    ASSERT_TRUE(saveAndRead(slider));
    EXPECT_EQ(slider->value(), 13);
    EXPECT_EQ(picture(), before);
}

TEST_F(BarsTest, DamagedValuesAreBroughtIntoTheRange)
{
    add(new ZenThumbWheel(director.get(), {20, 20, 150, 30}, ZenHorizontal, 2, nullptr));
    add(new ZenSlider(director.get(), {20, 60, 120, 16}, ZenHorizontal, 2, nullptr));
    add(new ZenToggle(director.get(), {20, 80, 120, 16}, "Toggle", nullptr, ZenRight, 2, 4, nullptr));
    add(new ZenScrollBar(director.get(), {20, 110, 120, 16}, ZenHorizontal, 2, nullptr));
    std::ostringstream file;
    stage->save(file);

    // Three successive lines hold the lower limit, the upper limit and the value, as int or long,
    // and a ulData line holds a size. The dot does not match a line break, so each part stops at
    // the end of its line. In the replacements the group is written with two digits because digits
    // follow: "$010" is group 1 and then 0, whereas "$10" would mean group 10.
    const std::regex limitsAndValue("(\t[il]Data\t).*(\n\t[il]Data\t).*(\n\t[il]Data\t).*"), size("(\tulData\t).*");
    const struct {
        const char* what;
        std::string min, max, value;
    } cases[] = {{"no range", "0", "0", "0"},
                 {"exchanged limits", "2000000000", "-2000000000", "-7"},
                 {"a value below the range", "-7", "100", "-2000000000"},
                 {"a value above the range", "-7", "100", "2000000000"}};
    for (const auto& c : cases)
        for (const char* const newSize : {"$010", "$012000000000"}) {
            SCOPED_TRACE(c.what);
            std::string text = std::regex_replace(file.str(), size, newSize);
            text = std::regex_replace(text, limitsAndValue, "$01" + c.min + "$02" + c.max + "$03" + c.value);
            stage->empty(1);
            std::istringstream damaged(text);
            stage->read(damaged, -1);
            unsigned int count;
            // This frees only the array; the actors in it still belong to the stage.
            const std::unique_ptr<ZenActor*[]> actors(stage->objects(count));
            ASSERT_EQ(count, 4u);
            // The actors come in the order of adding, so these are the thumb wheel and the scroll
            // bar. A wheel is a ZenScrollBar too, and both must widen a range of 0 to 0, hence the
            // strict comparison of their limits.
            for (const int i : {0, 3}) {
                const auto* const bar = dynamic_cast<ZenScrollBar*>(actors[i]);
                EXPECT_LT(bar->min(), bar->max());
                EXPECT_LE(bar->min(), bar->value());
                EXPECT_LE(bar->value(), bar->max());
            }
            int min, max, value;
            unsigned long half;
            dynamic_cast<ZenSlider*>(actors[1])->getValues(min, max, value, half);
            EXPECT_LE(min, value);
            EXPECT_LE(value, max);

            // Values that look right must also survive use, where a range without length could end
            // in a division by zero. The four heights hit the wheel, the slider, the toggle and
            // the scroll bar in turn.
            stage->drawAll(nullptr, 1);
            for (const int y : {35, 68, 88, 118})
                click(60, y);
        }
    EXPECT_EQ(messages(), "");
}
