/*
 * Drives a combo box with clicks, drags and keys and checks its text, whether its list is open and
 * how many calls it made. The fixture puts one box on the stage, and its helpers turn the number
 * of an item into a point on the list, a window of its own that opens next to the box. Locate an
 * item after the list has opened or scrolled, since its row depends on the first item shown.
 */
#include "gadgets/controls.h"

#include <zen/combo_box.h>
#include <zen/font.h>

#include <X11/Xlib.h>

namespace {

// The tests count on this order: Medium is item 2, so one Down gives Large (3) and a second gives
// Huge (4).
constexpr const char* kSizes[] = {"Tiny", "Small", "Medium", "Large", "Huge", "Endless"};

class ComboBoxTest : public ControlTest {
protected:
    ComboBoxTest()
    {
        box = add(
            new ZenComboBox(director.get(), {20, 20, 140, 24}, "Medium", 6, kSizes, nullptr, ZenRight, 4, 2, nullptr));
        box->setVisibleItems(4);
    }

    void clickArrow() { click(152, 32); }

    Zen2dPoint rowOf(int item) const // in coordinates of the stage
    {
        // Scrolling shifts the rows: when item 1 comes first, item 3 is row 2.
        const int row = item - box->list()->firstItem();
        // 44 is the lower edge of the box, where the list begins, and 6 more pixels get past the
        // list's border into the row.
        return {60, 44 + 6 + row * static_cast<int>(box->list()->rowHeight())};
    }
    void clickItem(int item)
    {
        const Zen2dPoint row = rowOf(item);
        click(row.x, row.y);
    }

    ZenComboBox* box;
};

} // namespace

TEST_F(ComboBoxTest, AClickOnTheArrowShowsTheChoices)
{
    clickArrow();
    ASSERT_TRUE(box->isOpen());
    const Zen2dRect window = box->listStage()->bbox();
    // The stage stands at (100, 100), so the window begins at 100 + 20 and 100 + 44; the last 4
    // pixels are the list's border, 2 above the rows and 2 below.
    EXPECT_EQ(window, Zen2dRect(120, 144, 140, 4 * box->list()->rowHeight() + 4));
    EXPECT_STREQ(box->list()->getSelection(), "Medium");
    clickItem(3);
    EXPECT_FALSE(box->isOpen());
    EXPECT_STREQ(box->getText(), "Large");
    EXPECT_EQ(calls, 1);

    clickArrow();
    clickArrow();
    EXPECT_FALSE(box->isOpen());
    expectNoTraces();
    director->setDoubleClickPeriod(1000);
    for (const bool opens : {true, false, true}) {
        clickArrow();
        EXPECT_EQ(box->isOpen(), opens);
    }
    // The loop left the list open, so the first click closes it and the second opens it for the
    // click outside.
    director->setDoubleClickPeriod(0);
    clickArrow();
    clickArrow();
    click(280, 10); // outside the box and its list
    EXPECT_FALSE(box->isOpen());
    EXPECT_STREQ(box->getText(), "Large");
    EXPECT_EQ(calls, 1);

    clickArrow();
    stage->setFocus(nullptr);
    EXPECT_FALSE(box->isOpen());

    press(152, 32); // opens the list and chooses in one gesture
    const Zen2dPoint small = rowOf(1);
    drag(small.x, small.y);
    release();
    EXPECT_STREQ(box->getText(), "Small");
    EXPECT_EQ(calls, 2);
}

TEST_F(ComboBoxTest, APressBesideItsListClosesItAndReachesAGadget)
{
    auto* const field = add(new ZenTextField(director.get(), {180, 20, 100, 24}, "", 2, nullptr));
    auto* const other =
        add(new ZenComboBox(director.get(), {180, 60, 100, 24}, "Tiny", 6, kSizes, nullptr, ZenRight, 4, 2, nullptr));
    add(new ZenReliefLabel(director.get(), {180, 100, 100, 24}, "Button", nullptr, ZenCentre, 2, 0, nullptr));
    // ASSERT_TRUE leaves only the lambda: a list that fails to open is reported, but the test goes
    // on after the call.
    const auto expectOnePress = [&](int x, int y) {
        clickArrow();
        ASSERT_TRUE(box->isOpen());
        click(x, y);
        EXPECT_FALSE(box->isOpen());
    };
    expectOnePress(230, 32);
    type("mine");
    EXPECT_STREQ(field->getText(), "mine");
    expectOnePress(120, 32); // behind the text of the box itself
    type("s");
    EXPECT_STREQ(box->getText(), "Mediums");
    expectOnePress(230, 112);
    EXPECT_EQ(calls, 1);
    expectOnePress(272, 72);
    EXPECT_TRUE(other->isOpen());
}

TEST_F(ComboBoxTest, IsFittedToAllOfItsText)
{
    box->fitToContents();
    const ZenComboBox made(director.get(), Zen2dPoint(20, 20), "Medium", 6, kSizes, nullptr, ZenRight, 4, 2, nullptr);
    EXPECT_EQ(made.rect(), box->rect());
    Zen2dRect title, field, text;
    box->itemBBox(title, field, text, nullptr);
    EXPECT_GT(text.w, box->makeUp()->font()->bbox("Medium", 0, 0).w); // there is also room for the cursor
}

TEST_F(ComboBoxTest, TheOpenWindowFollowsTheHeightOfItsRows)
{
    clickArrow();
    box->setFont(director->font("12x24"));
    dispatch();
    EXPECT_EQ(box->listStage()->bbox().h, box->list()->bbox2d(nullptr).h);
    EXPECT_EQ((box->list()->bbox2d(nullptr).h - 4) % box->list()->rowHeight(), 0u);
}

TEST_F(ComboBoxTest, ShowsAsManyChoicesAsItWasToldTo)
{
    for (const unsigned short thickness : {0, 2, 5}) {
        box->setThickness(thickness);
        clickArrow();
        EXPECT_EQ(box->list()->getLastVisibleItem() - box->list()->topRow(), 3) << thickness;
        clickArrow();
    }
}

TEST_F(ComboBoxTest, ItsBarScrollsWithoutAChoice)
{
    clickArrow();
    const Zen2dRect bar = box->list()->verticalScrollBar()->bbox2d(nullptr);
    // The bar's rectangle is relative to the list, so the list's corner (20, 44) is added; 6
    // pixels above its end lies the arrow that scrolls one item on.
    click(20 + bar.x + 8, 44 + bar.bottom() - 6);
    EXPECT_EQ(box->list()->firstItem(), 1);
    press(20 + bar.x + 8, 44 + bar.y + static_cast<int>(bar.h) / 2);
    drag(60, 44 + 6); // the pointer is over an item
    release();
    EXPECT_EQ(box->list()->firstItem(), 0);
    EXPECT_TRUE(box->isOpen());
    EXPECT_EQ(calls, 0);
}

TEST_F(ComboBoxTest, KeysTypeOrChoose)
{
    click(120, 32);
    type(" X");
    EXPECT_STREQ(box->getText(), "Medium X");
    EXPECT_FALSE(box->isOpen());
    box->setText("Medium");
    type(XK_Down);
    ASSERT_TRUE(box->isOpen());
    EXPECT_STREQ(box->list()->getSelection(), "Large");
    type(XK_Down);
    // This is row 0, at (60, 50), however far the list has scrolled; pointing at it must not
    // replace Huge, which the keys chose.
    const Zen2dPoint first = rowOf(box->list()->firstItem());
    drag(first.x, first.y);
    type(XK_Return);
    EXPECT_FALSE(box->isOpen());
    EXPECT_STREQ(box->getText(), "Huge");

    type(XK_Up);
    move(280, 10); // outside the box and its list
    type(XK_Return);
    EXPECT_STREQ(box->getText(), "Large");

    // No item has this text, so the list opens with its first item merely proposed, and Return
    // must not take it.
    box->setText("My own");
    for (const unsigned long key : {XK_Shift_L, XK_Escape}) {
        clickArrow();
        type(key);
        type(XK_Return);
        EXPECT_STREQ(box->getText(), "My own") << "nothing was chosen";
    }
}

TEST_F(ComboBoxTest, OpensAboveItselfAtTheEndOfTheScreen)
{
    const auto screen = static_cast<int>(director->rootCanvas()->height());
    // The box then begins 40 pixels above the end of the screen and has only 16 below it, too few
    // for four rows, so the list's lower edge must meet the box's upper one.
    stage->move({100, screen - 60});
    dispatch();
    clickArrow();
    EXPECT_EQ(box->listStage()->bbox().bottom(), screen - 60 + 20);
}

TEST_F(ComboBoxTest, GivesTheInputBackWhenItGoes)
{
    add(new ZenReliefLabel(director.get(), {200, 100, 80, 30}, "Button", nullptr, ZenCentre, 2, 0, nullptr));
    clickArrow();
    // The list is still open here; if it kept hold of the pointer, the click would not reach the
    // button. The 0 keeps the box alive for the append below.
    stage->remove(box, 0);
    click(240, 110);
    EXPECT_EQ(calls, 1);
    stage->append(box, 0);
    clickArrow();
    EXPECT_TRUE(box->isOpen());
    stage->remove(box, 1);
    click(240, 110);
    EXPECT_EQ(calls, 2);
}

TEST_F(ComboBoxTest, StaysClosedWhenAHookTakesItAway)
{
    struct Taking : ZenStageHook {
        explicit Taking(ZenComboBox* box) : box(box) {}
        void afterDraw(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) override
        {
            if (box->getStage())
                box->getStage()->remove(box, 0);
        }
        ZenComboBox* box;
    };
    // Once removed with 0, the box no longer belongs to the stage, so the test has to delete it.
    const std::unique_ptr<ZenComboBox> owned(box);
    move(152, 32);
    stage->install(new Taking(box)); // which hears of the new focus
    press(152, 32);
    EXPECT_EQ(box->getStage(), nullptr);
    EXPECT_FALSE(box->isOpen());
    EXPECT_EQ(stage->inputActor(), nullptr); // or no other gadget would answer any more
}

TEST_F(ComboBoxTest, ClosesWithItsWindow)
{
    clickArrow();
    ASSERT_TRUE(box->isOpen());
    stage->hide();
    // The news that the window is hidden comes as an event, so the closing has to be waited for.
    EXPECT_TRUE(waitUntil([&] { return !box->isOpen(); }));
    stage->show();
    dispatch();
    clickArrow();
    EXPECT_TRUE(box->isOpen());
}

TEST_F(ComboBoxTest, ComesBackFromAFile)
{
    box->setLabel("Size");
    const std::vector<test::Rgb> before = picture();
    ASSERT_TRUE(saveAndRead(box));
    EXPECT_EQ(picture(), before);
    EXPECT_EQ(box->cardinal(), 6);
    EXPECT_STREQ(box->getLabel(5), "Endless");
    const std::unique_ptr<ZenComboBox> copy(static_cast<ZenComboBox*>(box->copy()));
    EXPECT_STREQ(copy->getLabel(5), "Endless");

    std::ostringstream file;
    stage->save(file);
    std::string text = file.str();
    // Only the key is spoilt, four letters for four; if the record is not found, replace() throws
    // and the test fails. The message names the key that was read before the one expected.
    text.replace(text.find("item\t\"Large\""), 4, "iten");
    std::istringstream damaged(text);
    stage->empty(1);
    stage->read(damaged, -1);
    EXPECT_NE(messages().find("ZenComboBox::ZenComboBox : Bad key (iten item).\n"), std::string::npos);
}

TEST_F(ComboBoxTest, TakesTheChoiceThatWasOnlyProposed)
{
    box->setText("Other");
    clickArrow();
    clickItem(0); // the list has opened with this item selected
    EXPECT_STREQ(box->getText(), "Tiny");
    box->setText("Other");
    clickArrow();
    type("T");
    type(XK_Return);
    EXPECT_STREQ(box->getText(), "Tiny");
    clickArrow();
    type(XK_Down);
    clickItem(1);
    EXPECT_STREQ(box->getText(), "Small");
    EXPECT_EQ(calls, 3);
}

TEST_F(ComboBoxTest, OpensAgainAfterItsListWasDestroyed)
{
    clickArrow();
    XDestroyWindow(test::XServer::connection(), box->listStage()->drawable());
    // Xlib buffers requests, so without the flush the server might not hear of this one before the
    // wait ends.
    XFlush(test::XServer::connection());
    EXPECT_TRUE(waitUntil([this] { return !box->isOpen(); }));
    clickArrow();
    EXPECT_TRUE(box->isOpen());
    clickItem(3);
    EXPECT_STREQ(box->getText(), "Large");
    EXPECT_EQ(messages(), "");
}
