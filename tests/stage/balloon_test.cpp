/*
 * Moves a real pointer over a stage and watches the balloon that explains the actor below it.
 * Resting on an actor starts a delay, after which the director shows its one balloon; moving,
 * leaving, a second delay or switching balloons off ends it. Some tests skip the pointer and call
 * mapBalloon() to place the balloon themselves. The balloon is made on first use and then used
 * again, so several tests show it twice to catch what is left from the first time.
 */
#include "fixture.h"

#include "display/state.h"

#include <zen/balloon.h>
#include <zen/relief.h>
#include <zen/stage_layer.h>

#include <support/place.h>
#include <support/pointer.h>

#include <sstream>

namespace {

class BalloonTest : public StageTest {
protected:
    BalloonTest()
    {
        // Balloons come quickly and stay practically for good, so in most tests one goes because
        // of what the test does and not because its time is up.
        settings.balloonShowDelay = 20;
        settings.balloonHideDelay = 60'000;
        actor->setBalloonData("Paints the sheet", nullptr, ZenCentre, 2);
    }

    // The pointer is null until the first balloon is made.
    bool isUp() const { return settings.balloon && settings.balloon->isViewable(); }

    void rest() { runFor(60); } // longer than a balloon needs to appear

    // The move is dispatched at once, so the stage knows of it before the test goes on.
    void pointAt(ZenStage* window, int x, int y)
    {
        pointer.move(window->drawable(), x, y);
        dispatch();
    }

    // A reference into the director, so that a changed delay applies to the next balloon.
    ZenDirectorState& settings = director->state();
    // Covers 50 to 150 in both directions: a pointer at (60, 70) is on it, one at (10, 10) is not.
    TestActor* actor = addBox({50, 50, 100, 100});
    test::Pointer pointer;
};

} // namespace

TEST_F(BalloonTest, AppearsBesideAPointerThatRestsAndGoesWhenItMoves)
{
    pointAt(stage, 60, 70);
    ASSERT_TRUE(waitUntil([&] { return isUp(); }));
    const auto place = test::placeOf(settings.balloon->drawable());
    ASSERT_TRUE(place);
    // The window lies at (100, 100) on the screen and the balloon 15 to the right of and below the
    // pointer, hence at (175, 185).
    EXPECT_EQ(place->x, 100 + 60 + 15);
    EXPECT_EQ(place->y, 100 + 70 + 15);
    EXPECT_EQ(colourAt(settings.balloon, 4, 4), (test::Rgb{245, 222, 179})); // wheat

    // With the short delay the balloon could be back before the wait has noticed that it was gone.
    settings.balloonShowDelay = 60'000;
    pointer.move(stage->drawable(), 61, 70);
    EXPECT_TRUE(waitUntil([&] { return !isUp(); }));

    settings.balloonShowDelay = 20;
    pointer.move(stage->drawable(), 62, 70);
    EXPECT_TRUE(waitUntil([&] { return isUp(); }));
}

TEST_F(BalloonTest, NeedsThePointer)
{
    // Lies where a position of (0, 0) would fall, so a window that is shown and takes this for the
    // place of the pointer would bring up a balloon.
    addBox({0, 0, 20, 20})->setBalloonData("The corner", nullptr, ZenCentre, 2);
    pointer.move(900, 900);
    dispatch();
    stage->hide();
    dispatch();
    stage->show();
    EXPECT_TRUE(waitUntil([&] { return stage->isViewable(); }));
    // Checking at once would prove nothing, as no balloon could have appeared yet.
    rest();
    EXPECT_FALSE(isUp());
}

TEST_F(BalloonTest, DoesNotCoverWhereSomethingIsDropped)
{
    // Screen coordinates: (110, 110) is (10, 10) in the window, beside the actor. While the button
    // is down no balloon comes; its release is enough to bring one, without a further move.
    for (const Zen2dPoint& start : {Zen2dPoint(110, 110), Zen2dPoint(900, 900)}) { // in the window, and outside
        pointer.move(start.x, start.y);
        pointer.press();
        pointAt(stage, 60, 70);
        rest();
        EXPECT_FALSE(isUp()) << start.x;
        pointer.release();
        EXPECT_TRUE(waitUntil([&] { return isUp(); })) << start.x;
    }
}

TEST_F(BalloonTest, GoesByItselfAfterAWhile)
{
    settings.balloonHideDelay = 50;
    pointAt(stage, 60, 70);
    ASSERT_TRUE(waitUntil([&] { return isUp(); }));
    EXPECT_TRUE(waitUntil([&] { return !isUp(); }));
    // The pointer still rests on the actor, and this must not bring the balloon back.
    rest();
    EXPECT_FALSE(isUp());
}

TEST_F(BalloonTest, OnlyActorsWithSomethingToSayHaveOne)
{
    pointAt(stage, 10, 10);
    rest();
    actor->setBalloonData(nullptr, nullptr, ZenCentre, 2);
    pointAt(stage, 60, 70);
    rest();
    // None was even made, since the first pointer position hit no actor and at the second the
    // actor had nothing to say.
    EXPECT_FALSE(settings.balloon);
    EXPECT_FALSE(director->mapBalloon(actor, {0, 0}));
}

TEST_F(BalloonTest, NoBalloonAppearsWhileBalloonsAreOff)
{
    // Leaves time to switch balloons off while one is pending, yet is shorter than rest().
    settings.balloonShowDelay = 40;
    pointAt(stage, 60, 70);
    director->showBalloon(0); // while a balloon waits to appear
    rest();
    pointer.move(stage->drawable(), 62, 70);
    rest();
    EXPECT_FALSE(isUp());

    director->showBalloon(1);
    pointer.move(stage->drawable(), 60, 70);
    EXPECT_TRUE(waitUntil([&] { return isUp(); }));
    director->showBalloon(0);
    // Checked without waiting: switching off hides a visible balloon before the call returns.
    EXPECT_FALSE(isUp());
}

TEST_F(BalloonTest, GoesWhenThePointerLeavesTheWindow)
{
    settings.balloonShowDelay = 40;
    pointAt(stage, 60, 70);
    pointer.move(600, 600); // while a balloon waits to appear
    rest();
    EXPECT_FALSE(isUp());
    pointer.move(stage->drawable(), 60, 70);
    ASSERT_TRUE(waitUntil([&] { return isUp(); }));
    pointer.move(600, 600);
    EXPECT_TRUE(waitUntil([&] { return !isUp(); }));
}

TEST_F(BalloonTest, StaysOnTheScreen)
{
    // Just 5 pixels are left in either direction, so the balloon has to be shifted until its edges
    // meet those of the screen.
    ASSERT_TRUE(director->mapBalloon(actor, {director->screenWidth() - 5, director->screenHeight() - 5}));
    const Zen2dRect box = settings.balloon->bbox();
    EXPECT_EQ(box.right(), director->screenWidth());
    EXPECT_EQ(box.bottom(), director->screenHeight());
}

TEST_F(BalloonTest, LiesAboveEveryWindow)
{
    constexpr test::Rgb wheat{245, 222, 179};
    // The window opened at the end of the first round covers (400, 400). In the second round the
    // balloon that is used again must come to lie above it.
    for (int i = 0; i < 2; ++i) {
        director->mapBalloon(actor, {400, 400});
        EXPECT_TRUE(waitUntil([&] { return colourAt(settings.balloon, 4, 4) == wheat; }));
        director->hideBalloon();
        openStage({350, 350, 200, 200});
    }
}

TEST_F(BalloonTest, IsAsLargeAsWhatItSaysNow)
{
    ZenBitmap* const bitmap = new ZenBitmap(director->rootCanvas(), 30, 20, director->depth());
    actor->setBalloonData(nullptr, bitmap, ZenCentre, 2);
    for (int i = 0; i < 2; ++i) { // the first call makes the balloon, the second uses it again
        director->mapBalloon(actor, {400, 400});
        EXPECT_EQ(settings.balloon->bbox(), Zen2dRect(400, 400, 30 + 4 + 4, 20 + 4 + 4));
    }
    // The actor already holds this bitmap, so it must not be lost while the old data is replaced
    // by the new.
    actor->setBalloonData("A text that is much longer than the picture", bitmap, ZenCentre, 2);
    EXPECT_EQ(bitmap->locks(), 2u); // the balloon still shows it
    director->mapBalloon(actor, {400, 400});
    // The balloon was 38 wide for the bitmap alone and must grow for the text.
    EXPECT_GT(settings.balloon->width(), 100u);
}

TEST_F(BalloonTest, TakesANewMakeupAtOnce)
{
    // Makes the balloon with the old make-up, so that the later call has to change an existing
    // one.
    director->mapBalloon(actor, {400, 400});
    director->setBalloonMakeUp(director->makeUpBackground(director->balloonMakeUp(), director->color("blue", 0)));
    // Null leaves the present make-up, so blue is still expected.
    director->setBalloonMakeUp(nullptr);
    director->mapBalloon(actor, {400, 400});
    ASSERT_TRUE(waitUntil([&] { return colourAt(settings.balloon, 4, 4) == blue; }));
}

TEST_F(BalloonTest, AnswersForActorsWithoutOne)
{
    EXPECT_STREQ(actor->getBalloonLabel(), "Paints the sheet");
    EXPECT_EQ(actor->getBalloonLabelBitmapPosition(), ZenCentre);
    // The new text is a part of the present one.
    actor->setBalloonData(actor->getBalloonLabel() + 7, nullptr, ZenLeft, 9);
    // Skipping the 7 characters of "Paints " gives a pointer into the actor's own string, which
    // must be copied before it is freed.
    EXPECT_STREQ(actor->getBalloonLabel(), "the sheet");
    EXPECT_EQ(actor->getBalloonLabelBitmapSpace(), 9);

    // With neither text nor bitmap nothing is stored, not even the ZenLeft and 9 given here; the
    // getters answer with their defaults.
    actor->setBalloonData(nullptr, nullptr, ZenLeft, 9);
    EXPECT_EQ(actor->getBalloonLabel(), nullptr);
    EXPECT_EQ(actor->getBalloonBitmap(), nullptr);
    EXPECT_EQ(actor->getBalloonLabelBitmapPosition(), ZenRight);
    EXPECT_EQ(actor->getBalloonLabelBitmapSpace(), 2);
}

TEST_F(BalloonTest, ABitmapThatCannotBeSavedGivesNoBalloonAfterReading)
{
    actor->setBalloonData(nullptr, new ZenBitmap(director->rootCanvas(), 30, 20, director->depth()), ZenCentre, 2);
    std::stringstream file;
    stage->save(file);
    stage->empty(1);
    ASSERT_TRUE(stage->read(file, -1));
    // The old actor was deleted when the stage was emptied, so the one just read has to be fetched
    // from its layer.
    EXPECT_FALSE(director->mapBalloon(stage->layer(0, 0)->actor(0), {400, 400}));
}

TEST_F(BalloonTest, GoesWithTheWindowThatItExplains)
{
    ZenStage* const other = openStage({500, 100, 200, 200});
    auto* const box = new TestActor(director.get(), {0, 0, 200, 200}, "blue");
    other->append(box, 0);
    box->setBalloonData("Other", nullptr, ZenCentre, 2);
    pointAt(other, 60, 70);
    ASSERT_TRUE(waitUntil([&] { return isUp(); }));
    delete other;
    // The box dies with its stage, and its balloon must be gone by the time the delete is done.
    EXPECT_FALSE(isUp());
}

TEST_F(BalloonTest, AClickOnItHidesIt)
{
    director->mapBalloon(actor, {400, 400});
    ASSERT_TRUE(waitUntil([&] { return isUp(); }));
    // No button is pressed: the pointer just moves onto the balloon, which begins at (400, 400).
    pointer.move(405, 405);
    EXPECT_TRUE(waitUntil([&] { return !isUp(); }));
}
