/*
 * Checks how a decoration places its border, title bar, scroll bars and interior, and how presses
 * and drags on these parts resize, move, iconify or scroll it. The fixture starts with a bare
 * decoration of 300 by 200; the tests dress it, take a snapshot of its rectangles and compare
 * exact pixels. A press decides which part gets the drags that follow, until a release or a new
 * press ends the gesture. Decorations also go through a file and a copy and must look the same
 * afterwards.
 */
#include "gadgets/controls.h"

#include <zen/decor_roles.h>
#include <zen/dragger.h>
#include <zen/makeup.h>
#include <zen/outline.h>
#include <zen/popup_menu.h>
#include <zen/scroll_bar.h>
#include <zen/table.h>

namespace {

// A snapshot of the rectangles at the time of construction; build another one after a change to
// the decoration.
struct Places {
    explicit Places(const ZenDecor* decor)
    {
        all = decor->itemsSize(interior, horizontalBar, verticalBar, border, full, title);
    }
    Zen2dRect all, interior, horizontalBar, verticalBar, border, full, title;
};

class DecorTest : public ControlTest {
protected:
    DecorTest()
    {
        // Leaves 100 pixels free to the right and below, into which the tests drag and enlarge the
        // decoration.
        stage->resize(400, 300);
        dispatch();
        decor = add(new ZenDecor(director.get(), {0, 0, 300, 200}, nullptr));
    }

    void dress()
    {
        decor->showDecoration(7);
        decor->showTitleBar("Title", 22);
        decor->showScrollBars(1, 1, ZenBottom, ZenLeft, 16);
    }

    ZenDecor* decor;
};

} // namespace

TEST_F(DecorTest, PartsLieAroundTheInterior)
{
    EXPECT_EQ(Places(decor).interior, Zen2dRect(0, 0, 300, 200));
    dress();
    const Places places(decor);
    EXPECT_EQ(places.full, Zen2dRect(0, 0, 300, 200));
    EXPECT_EQ(places.border, Zen2dRect(5, 5, 290, 190));
    EXPECT_EQ(places.title, Zen2dRect(7, 7, 286, 22));
    // The border takes 7 pixels on each side: 300 - 14 - 16 for the bar gives a width of 270, and
    // 200 - 14 - 22 - 16 gives a height of 148.
    EXPECT_EQ(places.interior, Zen2dRect(7, 29, 270, 148));
    EXPECT_EQ(places.verticalBar, Zen2dRect(277, 29, 16, 148));
    EXPECT_EQ(places.horizontalBar, Zen2dRect(7, 177, 270, 16));
    EXPECT_EQ(decor->verticalScrollBar()->bbox2d(nullptr), places.verticalBar);
    EXPECT_EQ(decor->titleBar()->bbox2d(nullptr), places.title);

    EXPECT_FALSE(decor->showScrollBars(1, 1, ZenBottom, ZenLeft, 16)); // 0, because the bars stand there already
    // The last position is not the side where the vertical bar stands: with ZenLeft it stood at x
    // 277, on the right, and ZenRight puts it left of the interior, which therefore moves 16
    // pixels to x 23.
    EXPECT_TRUE(decor->showScrollBars(1, 1, ZenTop, ZenRight, 16));
    EXPECT_EQ(Places(decor).interior, Zen2dRect(23, 45, 270, 148));
    EXPECT_TRUE(decor->showScrollBars(0, 1, ZenTop, ZenRight, 16));
    EXPECT_FALSE(decor->horizontalScrollBar());
    EXPECT_TRUE(decor->hideScrollBars(1, 1));
    EXPECT_FALSE(decor->hideScrollBars(1, 1));

    stage->zoom({0, 0}, 2, 2);
    // Only the whole grows with the zoom, to 600 by 400; border and title keep their pixels, so
    // 600 - 14 = 586 and 400 - 14 - 22 = 364 remain.
    EXPECT_EQ(Places(decor).interior, Zen2dRect(7, 29, 586, 364)); // in the coordinates of the window
    EXPECT_EQ(Places(decor).full, Zen2dRect(0, 0, 300, 200));
}

TEST_F(DecorTest, ANewTextOfItsTitleAppears)
{
    dress();
    for (const char* text : {"Other", "Third"}) {
        const std::vector<test::Rgb> before = picture();
        decor->titleBar()->setLabel(text);
        EXPECT_NE(picture(), before);
        expectNoTraces();
        stage->zoom({0, 0}, 1.2f, 1.2f);
    }
}

TEST_F(DecorTest, KeepsASmallestSize)
{
    dress();
    // One pixel below the smallest width the whole change is refused: the width stays at 300 and
    // is not raised to 52.
    for (const auto& [width, stays] : {std::pair{51u, 300u}, {52u, 52u}}) {
        decor->apply2d(ZenCompute2dMatrix(decor->bbox2d(nullptr), {0, 0, width, 200}));
        EXPECT_EQ(decor->bbox2d(nullptr).w, stays);
    }
    stage->drawAll(nullptr, 1); // there is hardly any room for the parts
    decor->fitToSize({10, 10, 200, 100});
    // The size given is that of the interior, the corner that of the whole: 10 + 7 = 17 and 10 + 7
    // + 22 = 39.
    EXPECT_EQ(Places(decor).interior, Zen2dRect(17, 39, 200, 100));
}

TEST_F(DecorTest, BordersResizeIt)
{
    decor->showDecoration(7);
    decor->showTitleBar("Title", 22);
    const struct {
        const char* what;
        int x, y;
        int position;
    } places[] = {{"a corner", 3, 3, ZenTop | ZenLeft},
                  {"a side", 30, 3, ZenTop},
                  {"the other side", 2, 100, ZenLeft},
                  {"the title", 100, 15, ZenNowhere},
                  {"the interior", 100, 100, ZenNowhere}};
    for (const auto& place : places) {
        const Zen2dDragger* const dragger = decor->dragger2d({place.x, place.y}, nullptr);
        EXPECT_EQ(dragger ? dragger->position : ZenNowhere, place.position) << place.what;
    }

    drag(298, 198);
    expectNoTraces();
    EXPECT_EQ(stage->cursor(), director->positionToCursor(static_cast<ZenPosition>(ZenBottom | ZenRight)));
    press(298, 198);
    // While a resize lasts, the title shows the size of the interior: 300 - 14 = 286 and 200 - 14
    // - 22 = 164.
    EXPECT_STREQ(decor->titleBar()->label(), "(286x164)");
    drag(348, 248);
    // The corner goes to the pointer itself, so the width is 348 and not 300 + 50.
    EXPECT_EQ(decor->bbox2d(nullptr), Zen2dRect(0, 0, 348, 248));
    EXPECT_STREQ(decor->titleBar()->label(), "(334x212)");
    drag(20, 20); // too small
    EXPECT_EQ(decor->bbox2d(nullptr), Zen2dRect(0, 0, 348, 248));
    release();
    EXPECT_STREQ(decor->titleBar()->label(), "Title");
    expectNoTraces();
    drag(100, 100);
    EXPECT_EQ(stage->cursor(), nullptr);
    decor->setResizeable(0);
    press(346, 246);
    drag(300, 220);
    release();
    EXPECT_EQ(decor->bbox2d(nullptr), Zen2dRect(0, 0, 348, 248));
}

TEST_F(DecorTest, AResizeEndsWithTheNextPressWhenItsReleaseWasLost)
{
    decor->showDecoration(7);
    decor->showTitleBar("Title", 22);
    ZenStage* const other = openStage({600, 100, 100, 100});
    press(298, 198);
    director->grab(other); // a menu that opens grabs the pointer, too
    // This release goes to the stage that holds the grab, so the decoration does not learn that
    // its resize is over.
    release();
    director->unGrab(other);
    // The press ends the old resize and also starts a move, which the drag below carries 20 and 30
    // pixels on.
    press(100, 15);
    EXPECT_STREQ(decor->titleBar()->label(), "Title");
    drag(120, 45);
    release();
    EXPECT_EQ(decor->bbox2d(nullptr), Zen2dRect(20, 30, 300, 200));
}

TEST_F(DecorTest, GesturesEndWithTheirWindow)
{
    decor->showDecoration(7);
    decor->showTitleBar("Title", 22);
    press(298, 198);
    drag(348, 248);
    releaseWhileHidden();
    dispatch();
    EXPECT_STREQ(decor->titleBar()->label(), "Title");

    press(100, 15);
    drag(110, 15);
    releaseWhileHidden();
    dispatch();
    EXPECT_EQ(decor->titleBar()->pressed(), ZenDecorTitleBar::NoPart);
    expectNoTraces();
}

TEST_F(DecorTest, TheTitleMovesAndIconifiesIt)
{
    decor->showTitleBar("Title", 22);
    press(100, 10);
    drag(140, 50);
    release();
    EXPECT_EQ(decor->bbox2d(nullptr), Zen2dRect(40, 40, 300, 200));

    // After the move the title begins at (40, 40) and ends at 40 + 300 = 340; the button lies 33
    // pixels before that end.
    const int y = 50, iconify = 340 - 33;
    press(iconify, y);
    EXPECT_EQ(decor->titleBar()->pressed(), ZenDecorTitleBar::IconifyButton);
    drag(100, y); // the user leaves the button before the release
    EXPECT_EQ(decor->titleBar()->pressed(), ZenDecorTitleBar::NoPart);
    release();
    expectNoTraces();
    EXPECT_FALSE(decor->isIconified());
    click(iconify, y);
    ASSERT_TRUE(decor->isIconified());
    EXPECT_EQ(decor->bbox2d(nullptr), Zen2dRect(10, 10, 100, 50));
    EXPECT_STREQ(static_cast<ZenReliefLabel*>(decor->icon())->label(), "ZenDecor");
    press(50, 30);
    drag(150, 130);
    release();
    EXPECT_EQ(decor->bbox2d(nullptr), Zen2dRect(110, 110, 100, 50));
    director->setDoubleClickPeriod(1000);
    click(150, 130);
    click(150, 130);
    EXPECT_FALSE(decor->isIconified());
    // The decoration returns to its own place; moving the icon did not shift it.
    EXPECT_EQ(decor->bbox2d(nullptr), Zen2dRect(40, 40, 300, 200));
    expectNoTraces();
}

TEST_F(DecorTest, TheBarThatWasPressedKeepsTheDrag)
{
    dress();
    ZenScrollBar* const bar = decor->verticalScrollBar();
    bar->setValues(0, 100, 0, 20);
    stage->drawAll(nullptr, 1);
    press(285, 50); // on the thumb of the scroll bar
    drag(100, 300); // far below the scroll bar
    // The thumb takes 20 of the 100, so 80 is the largest value however far the pointer goes;
    // leaving the bar sideways does not end the drag.
    EXPECT_EQ(bar->value(), 80);
    release();
    expectNoTraces();
    drag(100, 60);
    EXPECT_EQ(bar->value(), 80);
    EXPECT_EQ(decor->bbox2d(nullptr), Zen2dRect(0, 0, 300, 200));
}

TEST_F(DecorTest, TheLeftButtonOpensAMenuThatTheApplicationGave)
{
    decor->showTitleBar("Title", 22);
    auto* const role = static_cast<ZenDecorRole*>(ZenGetRole("Decor"));
    const char* const labels[] = {"Close"};
    auto* const menu = new ZenPopupMenu(director.get(), 1, labels, 2, nullptr);
    role->menuRole()->setMenu(menu);
    press(10, 10);
    EXPECT_TRUE(menu->isShown());
    release();
    EXPECT_FALSE(menu->isShown());
    // The role is found by name and does not belong to this decoration, so the menu would
    // otherwise stay in it for other tests.
    role->menuRole()->setMenu(nullptr);
}

TEST_F(DecorTest, ComesBackFromAFile)
{
    dress();
    decor->showScrollBars(1, 1, ZenTop, ZenRight, 12);
    decor->showTitleBar("A \"title\"", 22);
    decor->titleBar()->setFont(director->font("-adobe-new century schoolbook-bold-r-normal--14-*-*-*-*-*-iso8859-1"));
    const ZenUse<ZenMakeUp> look = decor->titleBar()->makeUp();
    decor->showTitleBar(decor->titleBar()->label(), 30);
    EXPECT_EQ(decor->titleBar()->makeUp(), look);
    EXPECT_NE(look->font(), director->defaultFont());
    decor->setDecorationColor(director->color("steel blue", 1));
    decor->icon(new ZenReliefLabel(director.get(), {5, 5, 60, 40}, "Icon", nullptr, ZenCentre, 2, 0, nullptr));
    decor->apply2d(Zen2dMatrix(Zen2dPoint(20, 30)));
    const Zen2dRect place = decor->bbox2d(nullptr), interior = Places(decor).interior;
    stage->drawAll(nullptr, 1);
    const std::vector<test::Rgb> before = picture();
    ASSERT_TRUE(saveAndRead(decor));
    EXPECT_EQ(picture(), before);
    EXPECT_EQ(decor->bbox2d(nullptr), place);
    EXPECT_EQ(Places(decor).interior, interior);
    EXPECT_STREQ(decor->titleBar()->label(), "A \"title\"");

    std::unique_ptr<ZenDecor> copy(static_cast<ZenDecor*>(decor->copy()));
    EXPECT_EQ(Places(copy.get()).interior, interior);
    EXPECT_EQ(copy->titleBar()->makeUp(), decor->titleBar()->makeUp());

    decor->hideTitleBar(); // the border keeps its own colour without a title
    stage->drawAll(nullptr, 1);
    const std::vector<test::Rgb> untitled = picture();
    ASSERT_TRUE(saveAndRead(decor));
    EXPECT_EQ(picture(), untitled);
    copy.reset(static_cast<ZenDecor*>(decor->copy()));
    stage->empty(1);
    // release() gives the copy to the stage, so that it is not deleted twice.
    stage->append(decor = copy.release(), 0);
    EXPECT_EQ(picture(), untitled);
    decor->iconify(1);
    ASSERT_TRUE(saveAndRead(decor));
    EXPECT_TRUE(decor->isIconified());
    // The icon keeps its own place; the earlier shift by (20, 30) applied to the open decoration
    // only.
    EXPECT_EQ(decor->bbox2d(nullptr), Zen2dRect(5, 5, 60, 40));
}

TEST_F(DecorTest, AnIconThatAFileLeavesOutIsReplacedByTheDecorationItself)
{
    std::stringstream file;
    stage->save(file);
    std::string text = file.str();
    const std::string isOpen = "ulData\t0"; // the first number after the place in the record
    // The search begins at the rectangle so that no earlier number is changed; if the text is not
    // found, replace() throws and the test fails.
    text.replace(text.find(isOpen, text.find("rect2d")), isOpen.size(), "ulData\t1");
    stage->empty(1);
    std::istringstream in(text);
    ASSERT_TRUE(stage->read(in, -1));
    stage->drawAll(nullptr, 1);
    unsigned int count = 0;
    const std::unique_ptr<ZenActor*[]> actors(stage->objects(count));
    ASSERT_EQ(count, 1u);
    // Reading made a new object, so the pointer from the fixture must not be used any more.
    decor = static_cast<ZenDecor*>(actors[0]);
    EXPECT_TRUE(decor->isIconified());
    EXPECT_EQ(decor->bbox2d(nullptr), Zen2dRect(0, 0, 300, 200));
    press(100, 100);
    drag(120, 130);
    release();
    EXPECT_EQ(decor->bbox2d(nullptr), Zen2dRect(20, 30, 300, 200));
}
