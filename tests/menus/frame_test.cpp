/*
 * Checks a ZenFrame, an actor on the stage that carries an inner window with a stage of its own.
 * The fixture gives each test one frame with decoration, title and two scroll bars, and keeps the
 * inner stage in inside. Tests change the frame or the stage around it, let dispatch work off the
 * events, and then compare boxes, bar values and the colours seen at single points. Saving can
 * involve two files, the outer stage's text and the file named by the frame for its contents. Each
 * call of messages returns only what has been reported since the last one.
 */
#include "gadgets/controls.h"

#include <zen/frame.h>
#include <zen/link_image.h>
#include <zen/outline.h>
#include <zen/scroll_bar.h>
#include <zen/stage_layer.h>

#include <support/folder.h>

#include <stdexcept>

namespace {

class FrameTest : public ControlTest {
protected:
    FrameTest()
    {
        stage->resize(400, 300);
        dispatch();
        frame = new ZenFrame(director.get(), {0, 0, 300, 200}, 1, nullptr);
        frame->showDecoration(7);
        frame->showTitleBar("Title", 22);
        frame->showScrollBars(1, 1, ZenBottom, ZenLeft, 16);
        add(frame);
        inside = frame->getInteriorStage();
        inside->followSize(0);
    }

    TestActor* addInside(const Zen2dRect& rect, const char* colour = "red")
    {
        auto* const box = new TestActor(director.get(), rect, colour);
        inside->append(box, 0);
        return box;
    }

    std::string boxFile() // returns the file of another window that holds a box
    {
        ZenStage* const other = openStage({500, 100, 300, 200});
        other->append(new TestActor(director.get(), {0, 0, 20, 20}, "red"), 0);
        std::ostringstream text;
        other->save(text);
        delete other;
        return text.str();
    }

    ZenFrame* frame;
    ZenStage* inside;
};

} // namespace

TEST_F(FrameTest, HasAWindowInItsInterior)
{
    ASSERT_TRUE(inside);
    // The decoration takes 7 on each side, the title 22 and each bar 16. That leaves 300 - 14 - 16
    // = 270 across and 200 - 14 - 22 - 16 = 148 down, starting at 7 and 7 + 22 = 29. Other numbers
    // below rest on the same sums.
    EXPECT_EQ(inside->bbox(), Zen2dRect(7, 29, 270, 148));
    addInside({0, 0, 20, 20});
    dispatch();
    EXPECT_EQ(colourAt(10, 32), red);

    frame->apply2d(ZenCompute2dMatrix({0, 0, 300, 200}, {10, 10, 320, 220}));
    EXPECT_EQ(inside->bbox(), Zen2dRect(17, 39, 290, 168));
    frame->hide();
    dispatch();
    EXPECT_NE(colourAt(20, 50), red);
    frame->show();
    dispatch();
    EXPECT_EQ(colourAt(20, 50), red);
    frame->iconify(1);
    EXPECT_FALSE(inside->isShown());
    frame->iconify(0);
    EXPECT_TRUE(inside->isShown());
    frame->setVisible(0);
    EXPECT_FALSE(inside->isShown());
    frame->setVisible(1);
    EXPECT_TRUE(inside->isShown());

    stage->translate(5, 6); // the inner window moves with the stage around it
    EXPECT_EQ(inside->bbox(), Zen2dRect(22, 45, 290, 168));
    stage->zoom({0, 0}, 2, 2);
    // The frame's box is zoomed to (30, 32, 640, 440), but decoration, title and bars keep their
    // thickness: 30 + 7 = 37, 32 + 29 = 61, 640 - 30 = 610 and 440 - 52 = 388.
    EXPECT_EQ(inside->bbox(), Zen2dRect(37, 61, 610, 388));
    stage->toStage(nullptr);

    const std::unique_ptr<ZenFrame> copy(static_cast<ZenFrame*>(frame->copy()));
    EXPECT_FALSE(copy->getInteriorStage()); // the copy is on no stage, so it has no inner window
    stage->beginDrawing();
    // There is hardly any room for the parts.
    frame->apply2d(ZenCompute2dMatrix(frame->bbox2d(nullptr), {0, 0, 52, 52}));
    stage->flushDrawing(1);
    dispatch();
    EXPECT_EQ(inside->bbox().w, 22u);
}

TEST_F(FrameTest, TakesItsWindowAlong)
{
    addInside({0, 0, 20, 20});
    stage->remove(frame, 0);
    dispatch();
    EXPECT_EQ(colourAt(10, 32), white);
    ZenStage* const other = openStage({500, 100, 300, 200});
    other->append(frame, 0);
    dispatch();
    // The old pointer is still good here, as the frame brings its inner stage along instead of
    // making a new one.
    EXPECT_EQ(inside->parent(), other);
    EXPECT_EQ(colourAt(other, 10, 32), red);
    stage->append(frame, 0);
    stage->remove(frame, 0);
    delete stage; // the actors in the frame belong to the frame, not to this stage
    // From here on stage has to name a window that still exists.
    stage = other;
    stage->append(frame, 0);
    dispatch();
    EXPECT_EQ(colourAt(10, 32), red);
}

TEST_F(FrameTest, ItsWindowStandsWhereTheFrameStands)
{
    addInside({0, 0, 270, 148});
    auto* const other = new ZenFrame(director.get(), {50, 50, 200, 100}, 1, nullptr);
    stage->append(other, 0);
    other->getInteriorStage()->append(new TestActor(director.get(), {0, 0, 200, 100}, "blue"), 0);
    // The point (100, 100) lies in the inner windows of both frames, and each is filled there with
    // its own colour, so the colour tells which window is in front.
    const auto seen = [this] {
        dispatch();
        return colourAt(100, 100);
    };
    EXPECT_EQ(seen(), blue);
    stage->pop(frame);
    EXPECT_EQ(seen(), red);
    stage->push(frame);
    EXPECT_EQ(seen(), blue);
    frame->setLayer(1);
    EXPECT_EQ(seen(), red);
    stage->layer(1, 0)->setVisible(0);
    stage->drawAll(nullptr, 1);
    EXPECT_EQ(seen(), blue);
    // Switching the frame off and on must not bring its window back while the frame's layer is
    // hidden.
    frame->setVisible(0);
    frame->setVisible(1);
    EXPECT_EQ(seen(), blue);
    stage->layer(1, 0)->setVisible(1);
    stage->drawAll(nullptr, 1);
    EXPECT_EQ(seen(), red);
}

TEST_F(FrameTest, AFrameInFrontIsSeenWhole)
{
    frame->hideScrollBars(1, 1);
    inside->setBackground(director->color("red", 0));
    auto* const front = new ZenFrame(director.get(), {50, 60, 200, 100}, 1, nullptr);
    front->showTitleBar("Front", 22);
    stage->append(front, 0);
    front->getInteriorStage()->setBackground(director->color("blue", 0));
    stage->drawAll(nullptr, 1);

    const auto box = [&](ZenFrame* of) { return of->bbox2d(stage->transformer()); };
    const auto moveBy = [](ZenFrame* which, int x, int y) { which->apply2d(Zen2dMatrix(Zen2dPoint(x, y))); };
    const auto resize = [](ZenFrame* which, const Zen2dRect& to) {
        which->apply2d(ZenCompute2dMatrix(which->bbox2d(nullptr), to));
    };
    // Each step starts from what the step before has left, so their order matters. For example,
    // frame covers front when it goes to layer 1, until front follows it there and lies above it
    // again.
    const struct {
        const char* what;
        std::function<void()> change;
        bool isInFront = true;
    } steps[] = {
        {"from the start", [] {}},
        {"moved", [&] { moveBy(front, 30, 20); }},
        {"above one that moves", [&] { moveBy(frame, 10, 10); }},
        {"resized",
         [&] {
             resize(front, {40, 50, 150, 90});
         }},
        {"above one that is resized",
         [&] {
             resize(frame, {0, 0, 320, 220});
         }},
        {"pushed below", [&] { stage->push(front); }, false},
        {"popped up", [&] { stage->pop(front); }},
        {"in another layer", [&] { frame->setLayer(1); }, false},
        {"in that layer, too", [&] { front->setLayer(1); }},
        {"scrolled", [&] { stage->translate(12, 7); }},
        {"zoomed",
         [&] {
             stage->zoom({0, 0}, 1.25f, 1.25f);
         }},
        {"an icon",
         [&] {
             front->iconify(1);
             moveBy(front, 40, 50);
         }},
        {"out of the icon again", [&] { front->iconify(0); }},
        {"hidden", [&] { front->setVisible(0); }, false},
        {"shown", [&] { front->setVisible(1); }},
    };
    for (const auto& step : steps) {
        step.change();
        dispatch();
        dispatch(); // draws what has come into sight
        const Zen2dRect top = box(front);
        // The point in the title is red only if frame's interior shows where front should be. The
        // point 3 to the left must be red after each step, since front may not cover or spoil
        // anything beyond its box.
        const test::Rgb title = colourAt(top.x + 15, top.y + 15), beside = colourAt(top.x - 3, top.y + 15);
        EXPECT_EQ(title != red, step.isInFront) << step.what;
        EXPECT_EQ(beside, red) << step.what;
        EXPECT_EQ(colourAt(top.x + 15, top.y + 40) == blue, step.isInFront && !front->isIconified()) << step.what;
        expectNoTraces();
    }

    const Zen2dRect before = front->bbox2d(nullptr), title = box(front);
    drag({{title.x + 80, title.y + 10}, {title.x + 100, title.y + 10}});
    EXPECT_GT(front->bbox2d(nullptr).x, before.x); // dragged by its title, which lies above the other frame's inside

    stage->remove(front, 1);
    dispatch();
    // The box in title was taken before the drag. The point 50 to the right of its edge lies under
    // front both before and after that short move, so red there means that the removal has
    // uncovered the frame below.
    EXPECT_EQ(colourAt(title.x + 50, title.y + 10), red);
}

TEST_F(FrameTest, AHiddenInteriorIsCrossedOut)
{
    frame->apply2d(Zen2dMatrix(Zen2dPoint(30, 20)));
    frame->hide();
    dispatch();
    const Zen2dRect hidden = inside->bbox();
    EXPECT_EQ(colourAt(hidden.x, hidden.y), (test::Rgb{0, 0, 0}));
    expectNoTraces();
}

TEST_F(FrameTest, IsFirstDrawnIntoABuffer)
{
    for (const bool doubleBuffer : {true, false}) {
        stage->empty(1);
        stage->useDoubleBuffer(doubleBuffer);
        // While layer 1 is hidden, adding the frame draws nothing, which leaves the first drawing
        // to bufferedDraw. The pointer inside still belongs to the fixture's earlier frame and
        // must not be used in this test.
        stage->layer(1, 1)->setVisible(0);
        frame = new ZenFrame(director.get(), {0, 0, 300, 200}, 1, nullptr);
        frame->showScrollBars(1, 1, ZenBottom, ZenLeft, 16);
        stage->append(frame, 1);
        stage->layer(1, 1)->setVisible(1);
        stage->bufferedDraw(Zen2dRect(0, 0, 300, 200));
        stage->drawAll(nullptr, 1);
        EXPECT_EQ(messages(), "") << doubleBuffer;
    }
}

TEST_F(FrameTest, BarsShowAndMoveTheContents)
{
    const ZenScrollBar *const vertical = frame->verticalScrollBar(), *const horizontal = frame->horizontalScrollBar();
    EXPECT_EQ(vertical->sliderSize(), 148); // the inside is empty
    EXPECT_EQ(vertical->max(), 148);
    addInside({-50, -20, 400, 300});
    EXPECT_EQ(vertical->max(), 300);
    // The value tells how far the contents begin before the window's edge, so a top of -20 gives
    // 20. It can grow to max less the visible part, 300 - 148 = 152, which is where the held
    // button stops below.
    EXPECT_EQ(vertical->value(), 20);
    EXPECT_EQ(vertical->pageIncrement(), 74);
    EXPECT_EQ(vertical->increment(), 14);
    EXPECT_EQ(horizontal->max(), 400);
    EXPECT_EQ(horizontal->value(), 50);

    const Zen2dRect bar = vertical->bbox2d(nullptr);
    click(bar.x + 8, bar.bottom() - 6); // scrolls one step down
    EXPECT_EQ(vertical->value(), 34);
    EXPECT_EQ(inside->contentsBBox(inside->transformer()).y, -34);
    press(bar.x + 8, bar.bottom() - 6); // goes on scrolling while the button is held
    EXPECT_TRUE(waitUntil([&] { return vertical->value() == 300 - 148; }));
    EXPECT_EQ(inside->contentsBBox(inside->transformer()).y, -vertical->value());
    release();
    inside->translate(0, vertical->value());
    EXPECT_EQ(vertical->value(), 0);
    expectNoTraces();

    frame->hideScrollBars(1, 0);
    inside->translate(0, -10);
    EXPECT_EQ(vertical->value(), 10);
    frame->hideScrollBars(0, 1);
    inside->translate(0, -10);
    frame->showScrollBars(0, 1, ZenBottom, ZenLeft, 16);
    // The bar that is shown again takes up the movement made while it was hidden. It is fetched
    // anew, because vertical was taken before the hiding.
    EXPECT_EQ(frame->verticalScrollBar()->value(), 20);
    frame->apply2d(ZenCompute2dMatrix(frame->bbox2d(nullptr), {0, 0, 300, 250}));
    EXPECT_EQ(frame->verticalScrollBar()->sliderSize(), 214);
}

TEST_F(FrameTest, BarsAreDrawnWhenTheyChange)
{
    DrawingHook hook;
    stage->install(&hook);
    addInside({10, 10, 20, 20});
    // The small box fits into the interior and leaves the bars as they are. The next one reaches
    // down to 410, beyond the visible 148, and the changed bar costs one drawing.
    EXPECT_EQ(hook.draws, 0);
    addInside({10, 10, 20, 400});
    EXPECT_EQ(hook.draws, 1);
    expectNoTraces();
}

TEST_F(FrameTest, BarsFollowTheContentsInAZoomedWindow)
{
    stage->zoom({0, 0}, 1.2f, 0.9f);
    addInside({0, 0, 500, 60}, "blue");
    dispatch();
    expectNoTraces();
}

// The server may tell of an earlier size after the window has got a new one.
TEST_F(FrameTest, BarsFollowAWindowThatIsPutRightWhileItIsDrawn)
{
    addInside({0, 0, 400, 400});
    inside->followSize(1);
    for (const unsigned long buffered : {0, 1}) {
        stage->useDoubleBuffer(buffered);
        const Zen2dRect size = inside->bbox();
        // Reports half the size, although the window has kept its own. The wrong report must not
        // stick, with or without buffering.
        inside->handleResize(size, {size.x, size.y, size.w / 2, size.h / 2});
        dispatch();
        EXPECT_EQ(inside->bbox(), size);
        expectNoTraces();
    }
}

TEST_F(FrameTest, ComesBackFromAFileWithItsContents)
{
    const test::Folder folder;
    const std::string contents = folder.path() + "/inside.zen";
    addInside({0, 0, 20, 20});
    frame->file(contents.c_str());
    frame->useDoubleBuffer(1);
    ASSERT_TRUE(saveAndRead(frame));
    EXPECT_TRUE(folder.has("inside.zen"));
    inside = frame->getInteriorStage();
    ASSERT_TRUE(inside);
    EXPECT_EQ(inside->cardinal(), 1u);
    EXPECT_TRUE(inside->hasDoubleBuffer());
    EXPECT_EQ(inside->bbox(), Zen2dRect(7, 29, 270, 148));
    dispatch();
    EXPECT_EQ(colourAt(10, 32), red);

    frame->file("");
    EXPECT_EQ(frame->file(), nullptr);
    frame->file(contents.c_str());

    // Reading another file into the stage leaves the frame's contents as they are.
    inside->empty(1);
    folder.write("box", boxFile());
    EXPECT_TRUE(stage->read((folder.path() + "/box").c_str(), -1));
    // The file inside.zen still holds the one box, so a count of 0 shows that this read has not
    // loaded it again.
    EXPECT_EQ(inside->cardinal(), 0u);
}

TEST_F(FrameTest, ItsFileHasAsManyDigitsAsTheOneAroundIt)
{
    const test::Folder folder;
    frame->file((folder.path() + "/inside.zen").c_str());
    TestActor *const from = addInside({0, 0, 20, 20}), *const to = addInside({50, 0, 20, 20});
    inside->append(new ZenLinkImage(director.get(), from, to, 1, 1 / 3.0f, nullptr), 0);
    // The float nearest to 1 / 3 shows its error in nine digits but not in six. The precision is
    // set on the outer text alone, so the inner file must have taken it over from there.
    for (const auto& [precision, position] : {std::pair(9, "\t0.333333343\n"), std::pair(6, "\t0.333333\n")}) {
        std::ostringstream text;
        text.precision(precision);
        stage->save(text);
        EXPECT_THAT(folder.read("inside.zen"), testing::HasSubstr(position));
    }
}

TEST_F(FrameTest, FilesHaveSixDigitsAgainAfterAnActorHasThrown)
{
    struct Unfinished : TestActor {
        using TestActor::TestActor;
        void write(ZenOStream&) const override { throw std::runtime_error("unfinished"); }
    };
    const test::Folder folder;
    frame->file((folder.path() + "/inside.zen").c_str());
    auto* const unfinished = new Unfinished(director.get(), {0, 0, 20, 20}, "red");
    inside->append(unfinished, 0);
    std::ostringstream text;
    text.precision(9);
    // The exception leaves the save while nine digits are in force. The later save of inside must
    // still write six. The throwing actor has to go before that, or it would throw again.
    EXPECT_THROW(stage->save(text), std::runtime_error);
    delete unfinished;

    TestActor *const from = addInside({0, 0, 20, 20}), *const to = addInside({50, 0, 20, 20});
    inside->append(new ZenLinkImage(director.get(), from, to, 1, 1 / 3.0f, nullptr), 0);
    inside->save((folder.path() + "/copy.zen").c_str());
    EXPECT_THAT(folder.read("copy.zen"), testing::HasSubstr("\t0.333333\n"));
}

TEST_F(FrameTest, AFileThatContainsItselfEnds)
{
    const test::Folder folder;
    const std::string file = folder.path() + "/itself";
    frame->file(file.c_str());
    std::stringstream text;
    stage->save(text);
    // This has to follow the save, which writes the frame's contents to the same path. The file
    // now describes a stage with a frame whose contents are that very file. Reading stops at the
    // inner mention with one message and still succeeds.
    folder.write("itself", text.str());
    stage->empty(1);
    EXPECT_TRUE(stage->read(file.c_str(), -1));
    EXPECT_EQ(stage->cardinal(), 1u);
    EXPECT_EQ(messages(), "ZenStage::read : " + file + " contains itself.\n");
}

TEST_F(FrameTest, OverwritesNoFileThatIsNotAWindows)
{
    const test::Folder folder;
    const std::string letter = folder.path() + "/letter";

    // The application names the file.
    frame->file(letter.c_str());
    std::stringstream file;
    // None of these texts begins with "% Zentor", though two begin with a percent sign, so a look
    // at the first character would not be enough.
    for (const char* text :
         {"Dear Anna", "%!PS-Adobe-3.0\n%%Title: A letter\n", "% A letter\n\\documentclass{letter}\n"}) {
        folder.write("letter", text);
        stage->save(file);
        EXPECT_EQ(folder.read("letter"), text);
        EXPECT_EQ(messages(), "ZenFrame::saveFile : " + letter + " is no window's file.\n");
    }
    folder.write("letter", "");
    for (int i = 0; i < 2; ++i) { // the first round finds an empty file, and the second round finds the frame's own
        stage->save(file);
        EXPECT_TRUE(folder.read("letter").starts_with("% Zentor"));
        EXPECT_EQ(messages(), "");
    }

    // A text from outside names the file, such as one in the clipboard.
    const std::string made = folder.path() + "/made";
    std::string text = file.str();
    // The stream has gathered the text of five saves, and find meets the first mention of the
    // name. The frame now gets its file name from the text that is read, not from the application,
    // and a save must not create such a file.
    text.replace(text.find(letter), letter.size(), made);
    std::istringstream pasted(text);
    stage->empty(1);
    EXPECT_TRUE(stage->read(pasted, -1));
    messages();
    stage->save(file);
    EXPECT_FALSE(folder.has("made"));
}

TEST_F(FrameTest, FramesChangePlacesBelowTheWindowsThatCoverThem)
{
    auto* const other = new ZenFrame(director.get(), {0, 0, 200, 150}, 1, nullptr);
    stage->append(other, 0);
    inside->setBackground(director->color("red", 0));
    other->getInteriorStage()->setBackground(director->color("green", 0));
    ZenView cover(stage, {50, 50, 20, 20}, 0u, 1);
    cover.setBackground(director->color("blue", 0));
    // Erasing repaints the windows one after the other, covered ones included, so a wrong stacking
    // order would show. The two interiors share the point (100, 100), and cover lies above both at
    // (60, 60).
    const auto expect = [&](test::Rgb front) {
        for (ZenView* view : {static_cast<ZenView*>(inside), static_cast<ZenView*>(other->getView()), &cover})
            view->erase(0);
        EXPECT_EQ(colourAt(100, 100), front);
        EXPECT_EQ(colourAt(60, 60), blue);
    };
    dispatch();
    expect(green);
    stage->push(other);
    expect(red);
    stage->pop(other);
    expect(green);
}

TEST_F(FrameTest, CannotGoIntoItsOwnWindow)
{
    auto* const inner = new ZenFrame(director.get(), {10, 10, 100, 80}, 1, nullptr);
    inside->append(inner, 0);
    // Neither the frame's interior nor the one nested in it may take the frame in. Each refusal
    // needs a message of its own and must leave the frame on its stage.
    for (ZenStage* window : {inside, inner->getInteriorStage()}) {
        window->append(frame, 0);
        EXPECT_NE(messages(), "");
        EXPECT_EQ(frame->getStage(), stage);
    }
    frame->invert(); // the frame is still drawn
    addInside({200, 10, 10, 10});
    EXPECT_EQ(inside->cardinal(), 2u);
}

TEST_F(FrameTest, AHookMayTakeItAwayWhileItIsResized)
{
    struct Hook : ZenStageHook {
        explicit Hook(std::function<void()> act) : act(std::move(act)) {}
        void stageResized() override
        {
            // An empty action takes the place of act before act runs, so another resize caused by
            // the action does not start it again. The temporary that exchange returns lives to the
            // end of the statement and keeps the running action alive, whatever happens to the
            // member.
            std::exchange(act, [] {})();
        }
        std::function<void()> act;
    };
    ZenStage* const other = openStage({500, 100, 300, 200});
    // The case that deletes the frame has to come last, since each round begins by putting the
    // frame back on stage.
    const struct {
        const char* what;
        std::function<void()> act;
    } cases[] = {{"off its window", [&] { stage->remove(frame, 0); }},
                 {"into another one", [&] { other->append(frame, 0); }},
                 {"for good", [&] { delete std::exchange(frame, nullptr); }}};
    for (const auto& [what, act] : cases) {
        SCOPED_TRACE(what);
        stage->append(frame, 0);
        frame->getInteriorStage()->install(new Hook(act));
        const Zen2dRect box = frame->bbox2d(nullptr);
        // Narrowing the frame by 20 resizes its inner window, which calls the hook in the middle
        // of apply2d. The frame may be gone afterwards, so the rest of the round looks only at the
        // two stages, whose drawing must have been ended.
        frame->apply2d(ZenCompute2dMatrix(box, {0, 0, box.w - 20, box.h}));
        EXPECT_FALSE(stage->isDrawing());
        EXPECT_FALSE(other->isDrawing());
        dispatch();
        EXPECT_EQ(colourAt(10, 10), white);
    }
}
