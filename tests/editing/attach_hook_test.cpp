/*
 * Tests a ZenAttachHook that the fixture installs on its stage: the marks it draws for the
 * attachments of a selected actor, and the arrow heads it finds under a point. A test sets the
 * attachments of the box with attach(), selects the box, and then compares whole pictures or
 * counts pixels through marksIn(). Pictures taken without a selection serve as the reference, for
 * an actor that is not selected shows no marks.
 */
#include <stage/gestures.h>

#include <zen/attach_hook.h>
#include <zen/select_producers.h>

#include <algorithm>

namespace {

class AttachHookTest : public GestureTest {
protected:
    AttachHookTest() { stage->install(hook); }

    // The sides get the distance 30 whatever their kind and wherever the box stands, so the marks
    // must follow the stored distance and not the real gap, which is 120 on the left. The stage is
    // drawn anew at the end so that later pictures show the new state.
    void attach(ZenActorAttachment left, ZenActorAttachment right, ZenActorAttachment top, ZenActorAttachment bottom,
                ZenActorAttachment width = ZenNotAttached)
    {
        box->setAttachment(ZenLeft, left, 30);
        box->setAttachment(ZenRight, right, 30);
        box->setAttachment(ZenTop, top, 30);
        box->setAttachment(ZenBottom, bottom, 30);
        box->setAttachment(ZenHorizontal, width, 0);
        stage->drawAll(nullptr, 1);
    }

    // Counts the pixels in a part of the window that are not of this colour.
    int marksIn(int x, int y, int width, int height, test::Rgb background = white)
    {
        stage->isViewable();
        const std::vector<test::Rgb> pixels = test::Screen().picture(stage->drawable(), x, y, width, height).pixels;
        return static_cast<int>(
            std::count_if(pixels.begin(), pixels.end(), [=](const test::Rgb& p) { return p != background; }));
    }

    ZenAttachHook* hook = new ZenAttachHook;
    TestActor* box = addBox({120, 80, 60, 40});
};

TEST_F(AttachHookTest, ShowsHowASelectedActorFollowsItsWindow)
{
    const auto bare = picture();
    attach(ZenFixed, ZenElastic, ZenNotAttached, ZenFixedAndElastic, ZenElastic);
    EXPECT_EQ(picture(), bare) << "it is not selected";

    box->setSelected(1);
    // The box is 40 high from y 80, so the line runs along its middle at about y 100. Exactly 90
    // marks in 90 columns is what a line one pixel thick gives, without a gap.
    EXPECT_EQ(marksIn(20, 98, 90, 5), 90) << "a line to the left";
    EXPECT_GT(marksIn(0, 94, 8, 13), 30) << "with an arrow at the edge";
    EXPECT_GT(marksIn(190, 96, 90, 4), 20) << "a spring to the right";
    EXPECT_EQ(marksIn(140, 0, 20, 70), 0) << "nothing upwards";
    EXPECT_GT(marksIn(143, 163, 14, 8), 30) << "an arrow 30 above the lower edge";
    EXPECT_GT(marksIn(157, 150, 20, 15), 10) << "with this number";
    EXPECT_EQ(colourAt(150, 163).r + colourAt(150, 163).g, 0) << "pointing to the actor";
    EXPECT_GT(marksIn(130, 94, 40, 13, red), 30) << "a spring across the actor";

    box->setSelected(0);
    EXPECT_EQ(picture(), bare);
    stage->remove(hook);
    delete hook;
}

// The marks also go when a producer draws over the same window.
TEST_F(AttachHookTest, NothingOfItStaysWhereItWas)
{
    auto* const select = new ZenSelectProducer(stage);
    stage->setProducer(select);
    const Zen2dMatrix zooms[] = {Zen2dMatrix(), Zen2dMatrix(0.4f, 0, 0, 0.4f, 60, 40)};
    for (const Zen2dMatrix& zoom : zooms)
        for (const unsigned long doubleBuffer : {0ul, 1ul})
            for (const unsigned long direct : {0ul, 1ul}) {
                SCOPED_TRACE(testing::Message() << &zoom - zooms << doubleBuffer << direct);
                stage->toStage(&zoom);
                stage->useDoubleBuffer(doubleBuffer);
                select->move()->direct = direct;
                attach(ZenFixedAndElastic, ZenFixedAndElastic, ZenElastic, ZenFixed, ZenElastic);
                // The middle of the box: 120 + 60 / 2 and 80 + 40 / 2. Under the second zoom it is
                // seen at 0.4 * 150 + 60 = 120 and 0.4 * 100 + 40 = 80, and the press has to go
                // there.
                Zen2dPoint grip(150, 100);
                zoom.apply(grip);
                press(grip.x, grip.y);
                drag(grip.x + 13, grip.y + 17);
                EXPECT_TRUE(looksFresh());
                box->invert(); // this redraws the box below the outline
                drag(grip.x + 23, grip.y - 20);
                release();
                EXPECT_TRUE(looksFresh());
                stage->deSelect();
                const auto bare = picture();
                EXPECT_EQ(bare, freshPicture());
                // The hook is off for the next picture, so a mark left over in the earlier one
                // would make the two differ. It must be back for the next round.
                stage->remove(hook);
                EXPECT_EQ(bare, freshPicture()) << "nothing of it is left";
                stage->install(hook);
                stage->remove(box, 1);
                box = addBox({120, 80, 60, 40});
            }
}

TEST_F(AttachHookTest, ActorsOutsideTheViewShowTheirMarksAndHiddenOnesDoNot)
{
    stage->setProducer(new ZenSelectProducer(stage));
    const auto bare = picture();
    box->apply2d(Zen2dMatrix(Zen2dPoint(300, 0)));
    attach(ZenFixed, ZenNotAttached, ZenNotAttached, ZenNotAttached);
    const auto empty = picture();
    EXPECT_NE(empty, bare);
    box->setSelected(1);
    // The box now begins at x 420 in a window 300 wide, yet its line to the left edge still
    // crosses the view.
    EXPECT_EQ(marksIn(20, 98, 90, 5), 90);
    press(20, 20), release();
    EXPECT_EQ(picture(), empty);

    box->apply2d(Zen2dMatrix(Zen2dPoint(-300, 0)));
    box->setSelected(1);
    box->setVisible(0);
    EXPECT_EQ(picture(), empty);
}

TEST_F(AttachHookTest, StaysOutOfWhatIsNotDrawnAnew)
{
    stage->setProducer(new LineProducer(stage)); // the producer's line crosses the spring that lies across the actor
    for (const unsigned long doubleBuffer : {0ul, 1ul}) {
        stage->useDoubleBuffer(doubleBuffer);
        attach(ZenFixed, ZenFixed, ZenFixed, ZenFixed, ZenElastic);
        box->setSelected(1);
        const auto before = picture();
        stage->bufferedDraw(Zen2dRect(70, 45, 20, 15));
        EXPECT_EQ(picture(), before) << doubleBuffer;
    }
}

TEST_F(AttachHookTest, FindsTheArrowHeadUnderThePointer)
{
    attach(ZenFixedAndElastic, ZenFixedAndElastic, ZenFixedAndElastic, ZenFixed);
    // The distance 30 puts the outer ends of the heads at x 30, x 270 and y 30, so x 33 is on the
    // left head and x 28 beyond it. The point at y 167 is on the head at the bottom, but that side
    // is only fixed and so is not found.
    const struct {
        Zen2dPoint point;
        ZenPosition side;
        const char* cursor;
    } cases[] = {
        {{33, 104}, ZenLeft, "sb_h_double_arrow"}, {{267, 96}, ZenRight, "sb_h_double_arrow"},
        {{155, 32}, ZenTop, "sb_v_double_arrow"},  {{150, 167}, ZenNowhere, nullptr},
        {{28, 104}, ZenNowhere, nullptr},
    };
    for (const bool isSelected : {false, true}) {
        box->setSelected(isSelected);
        for (const auto& c : cases) {
            // Starts with a value that no case expects, which shows that the hook writes the side
            // even when it finds nothing.
            ZenPosition side = ZenCentre;
            const bool isFound = isSelected && c.side;
            EXPECT_EQ(hook->onFixedElasticPoint(side, c.point), isFound ? box : nullptr);
            EXPECT_EQ(side, isSelected ? c.side : ZenNowhere);
            EXPECT_EQ(stage->cursor(), isFound ? director->cursor(c.cursor) : nullptr);
        }
    }
}

} // namespace
