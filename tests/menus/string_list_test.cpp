/*
 * Drives a ZenStringList with simulated clicks, drags and keys and checks its selection,
 * scrolling, size, callbacks and saved form. Each test begins with makeList, which sets the shared
 * field list; rowY turns a visible row into a y coordinate for the input, and selected reads the
 * outcome back as text. Activation by a double click or Return is counted in calls, a choice in an
 * exclusive list in choices, which needs countChoices after makeList. Scrolling beyond the rows
 * runs by time, so such tests wait for the last item before they release the button.
 */
#include "gadgets/controls.h"

#include <zen/outline.h>
#include <zen/string_list.h>

namespace {

constexpr const char* kNames[] = {"Anna", "Ben", "Clara", "Dora", "Emil", "Fritz", "Gerd", "Hanna", "Ida", "Jan"};

class StringListTest : public ControlTest {
protected:
    // Makes a list in which four rows can be seen.
    ZenStringList* makeList(unsigned short count = 10)
    {
        // The height of a row is known only to a finished list, so a first one of height 0 is made
        // just to be asked and is deleted before the stage hears of it. The 4 added to the rows is
        // the frame, 2 above and 2 below.
        list = new ZenStringList(director.get(), {20, 20, 120, 0}, count, kNames, nullptr, ZenRight, 2, 4, nullptr);
        const unsigned int height = 4 * list->rowHeight() + 4;
        delete list;
        list =
            new ZenStringList(director.get(), {20, 20, 120, height}, count, kNames, nullptr, ZenRight, 2, 4, nullptr);
        return add(list);
    }

    // Gives a y inside a visible row, not of an item: 20 for the top of the list, 2 for its frame
    // and 4 to be clear of the row's edge. With rows of 16, row 2 is at 22 + 32 + 4 = 58. After
    // scrolling to item 6, row 0 shows item 6. Neither a zoom nor a moved list is taken into
    // account.
    int rowY(int row) const { return 22 + static_cast<int>(list->rowHeight()) * row + 4; }

    std::string selected() const
    {
        unsigned short count;
        // The array is the caller's to free, the labels in it are not. Without a selection the
        // array is null and count becomes 0, so the loop does not touch it and the text is empty.
        const std::unique_ptr<char*[]> labels(list->getSelections(count));
        std::string text;
        for (unsigned short i = 0; i < count; ++i)
            text += std::string(labels[i]) + ' ';
        return text;
    }

    // Hangs a counter on the present list, so list must be set and a newly made list needs its
    // own. The callback keeps a reference to the fixture's choices.
    void countChoices()
    {
        struct Count : ZenCallback {
            explicit Count(int& choices) : choices(choices) {}
            unsigned long activate(ZenActor*) override
            {
                ++choices;
                return 1;
            }
            int& choices;
        };
        list->setSecondaryCallback(new Count(choices));
    }

    ZenStringList* list = nullptr;
    int choices = 0;
};

} // namespace

TEST_F(StringListTest, HasWholeRows)
{
    makeList();
    const Zen2dRect box = list->bbox2d(nullptr);
    EXPECT_EQ(list->getLastVisibleItem(), 3);
    // Offers one pixel less than a fifth row needs, and the list stays at four; the next step
    // offers one pixel more and it takes the row. With rows of 16 the box is 68 high: 83 gives 68,
    // 85 gives 84.
    list->apply2d(ZenCompute2dMatrix(box, {20, 20, 120, box.h + list->rowHeight() - 1}));
    EXPECT_EQ(list->bbox2d(nullptr), box);
    list->apply2d(ZenCompute2dMatrix(box, {20, 20, 120, box.h + list->rowHeight() + 1}));
    EXPECT_EQ(list->bbox2d(nullptr).h, box.h + list->rowHeight());
    list->apply2d(ZenCompute2dMatrix(box, {20, 20, 10, box.h})); // the list is too narrow for its parts
    EXPECT_EQ(list->bbox2d(nullptr).w, 120u);

    list->showScrollBar(ZenVertical);
    const Zen2dRect bar = list->verticalScrollBar()->bbox2d(nullptr);
    EXPECT_EQ(bar.w, 16u);
    // The bar lies within the width of the list, whose right edge is 20 + 120.
    EXPECT_EQ(bar.right(), 140);
    EXPECT_EQ(bar.h, list->bbox2d(nullptr).h);
    list->fitToContents();
    EXPECT_EQ(list->rect().h, 10 * list->rowHeight() + 4);
}

TEST_F(StringListTest, ClicksSelectSeveralOrInAnExclusiveListOne)
{
    makeList();
    countChoices();
    click(60, rowY(1));
    click(60, rowY(3));
    EXPECT_EQ(selected(), "Ben Dora ");
    // Ben is selected already, so this click takes him out. The move stays in his row and must not
    // toggle him a second time.
    press(60, rowY(1));
    drag(61, rowY(1)); // the hand moves a little during a click
    release();
    EXPECT_EQ(selected(), "Dora ");
    // A list that allows several selections does not report choices to the secondary callback.
    EXPECT_EQ(choices, 0);
    expectNoTraces();
    drag(290, 190);
    expectNoTraces();
    // The factors are uneven, so that edges of rows can fall between pixels, where a highlight
    // that moves up and down could leave lines behind. The zoom must be off again before the
    // clicks below, because rowY does not know of it.
    stage->zoom({20, 20}, 1.3f, 1.7f);
    for (const int row : {0, 1, 2, 1, 0}) {
        drag(60, rowY(row));
        expectNoTraces();
    }
    drag(290, 190);
    expectNoTraces();
    stage->toStage(nullptr);
    stage->drawAll(nullptr, 1);

    list->exclusive(1);
    click(60, rowY(0));
    EXPECT_EQ(selected(), "Anna ");
    EXPECT_EQ(choices, 1);
    // In an exclusive list the selection follows the drag from Ben to Clara, and only the release
    // counts as a choice. The click on Clara that follows deselects her and counts too: Anna,
    // Clara and nobody make three.
    press(60, rowY(1));
    drag(60, rowY(2));
    release();
    EXPECT_EQ(selected(), "Clara ");
    click(60, rowY(2));
    EXPECT_EQ(selected(), "");
    EXPECT_EQ(choices, 3);
    EXPECT_EQ(calls, 0);

    click(60, rowY(1), 2); // a click with another button does not count for a double click
    director->setDoubleClickPeriod(1000);
    click(60, rowY(1));
    click(60, rowY(1));
    // The second click of a double click activates Ben and does not deselect him, as a separate
    // click would.
    EXPECT_EQ(selected(), "Ben ");
    EXPECT_EQ(calls, 1);
}

TEST_F(StringListTest, KeysStepThroughAnExclusiveListAndFindLetters)
{
    makeList();
    list->exclusive(1);
    countChoices();
    // Brings the pointer over the list without a press, so nothing is selected yet.
    drag(60, rowY(0));
    type(XK_Up); // selects the first item when none is selected
    type(XK_Down);
    EXPECT_EQ(selected(), "Ben ");
    for (int i = 0; i < 3; ++i)
        type(XK_Down);
    EXPECT_EQ(selected(), "Emil ");
    // Emil is item 4, and the list scrolls just far enough to show items 1 to 4. A letter, in
    // contrast, brings its item to the top row: Hanna is item 7, though only three items are left
    // from there on.
    EXPECT_EQ(list->firstItem(), 1);
    type("h");
    EXPECT_EQ(selected(), "Emil "); // capitals and small letters differ
    type("H");
    EXPECT_EQ(selected(), "Hanna ");
    EXPECT_EQ(list->firstItem(), 7);
    // One choice for the first Up, four for the Downs and one for H. The small h finds nothing and
    // does not count.
    EXPECT_EQ(choices, 6);
    expectNoTraces();
    type(XK_Return);
    EXPECT_EQ(calls, 1);

    // Without exclusive the same keys only scroll: Up goes from 7 to 6 and B puts Ben on top,
    // while Hanna stays selected.
    list->exclusive(0);
    type(XK_Up);
    EXPECT_EQ(list->firstItem(), 6);
    type("B");
    EXPECT_EQ(list->firstItem(), 1);
    EXPECT_EQ(selected(), "Hanna ");

    // There is no item to step to, find or activate, in either mode. Nothing is compared; the keys
    // just have to come back.
    list->empty();
    for (const unsigned long key : {XK_Up, XK_Down, XK_Return})
        type(key);
    list->exclusive(1);
    for (const unsigned long key : {XK_Up, XK_Down, XK_Return})
        type(key);
    type("A");
}

TEST_F(StringListTest, NoKeyHidesItemsThatThereIsRoomFor)
{
    // Four items fill the four rows exactly. Down would otherwise scroll by one, and D would put
    // Dora into the top row and push the others out of sight.
    makeList(4);
    for (const unsigned long exclusive : {0, 1}) {
        list->exclusive(exclusive);
        click(60, rowY(1));
        type(XK_Down);
        type("D");
        EXPECT_EQ(list->topRow(), 0);
    }
    EXPECT_EQ(selected(), "Dora ");
    type("A"); // in the top row
    EXPECT_EQ(selected(), "Anna ");
}

// Overridden functions may open a dialog, and meanwhile the window behind it must be up to date and work.
TEST_F(StringListTest, OverridesRunWhileNothingIsDrawn)
{
    // Writes down the calls in order: + for select, - for unSelect, ! for doIt and ? for doSelect.
    // A call during drawing leaves "drawing, " instead and so spoils the comparison. The first two
    // pass on to ZenListRole, since the list's real selection is needed for the later steps. The
    // role must outlive the lists that use it.
    struct Role : ZenListRole {
        void note(const ZenStage* stage, const char* what) { seen += stage->isDrawing() ? "drawing, " : what; }
        void select(ZenStage* stage, ZenStringList* list, unsigned short index) override
        {
            note(stage, "+");
            ZenListRole::select(stage, list, index);
        }
        void unSelect(ZenStage* stage, ZenStringList* list, unsigned short index) override
        {
            note(stage, "-");
            ZenListRole::unSelect(stage, list, index);
        }
        void doIt(ZenStage* stage, ZenStringList*) override { note(stage, "!"); }
        void doSelect(ZenStage* stage, ZenStringList*) override { note(stage, "?"); }
        std::string seen;
    } role;
    for (const bool exclusive : {false, true}) {
        makeList()->exclusive(exclusive);
        list->setRole(&role);
        role.seen.clear();
        // A long period makes the two clicks a pair even on a slow machine. It goes back to 0
        // before the press, which must not count as one more click of the series.
        director->setDoubleClickPeriod(10000);
        click(60, rowY(1));
        click(60, rowY(1));
        director->setDoubleClickPeriod(0);
        press(60, rowY(2));
        drag(60, rowY(3));
        drag(60, rowY(4) + 60);
        EXPECT_TRUE(waitUntil([&] { return list->isSelected(9) != 0; }));
        release();
        for (const unsigned long key : {XK_Up, XK_Down, XK_Return})
            type(key);
        type("B");
        // Without exclusive: + and +! for the double click, eight + for Clara to Jan, ! for
        // Return; Up, Down and B only scroll. With it: +? and +!? for the double click, eight -+
        // for the drag and ? at its release, -+? each for Up, Down and B, and ! for Return.
        EXPECT_EQ(role.seen, exclusive ? "+?+!?-+-+-+-+-+-+-+-+?-+?-+?!-+?" : "++!++++++++!");
        stage->remove(list, 1);
    }
}

TEST_F(StringListTest, ADragBeyondTheRowsScrollsToTheEnd)
{
    makeList();
    press(60, rowY(2));
    // The pointer jumps from Clara's row to below the list and is never in Dora's, so she is
    // missing from the selection. The scrolling then selects each item that comes up, from Emil
    // on, and stops at the last full page, 10 - 4 = 6.
    drag(60, rowY(4) + 60);
    EXPECT_TRUE(waitUntil([&] { return list->isSelected(9) != 0; }));
    EXPECT_EQ(list->firstItem(), 6);
    release();
    EXPECT_EQ(selected(), "Clara Emil Fritz Gerd Hanna Ida Jan ");

    press(60, rowY(3));
    drag(60, rowY(4) + 20);
    stage->remove(list, 1); // this also ends the scrolling
    release();
}

TEST_F(StringListTest, ItsBarsScroll)
{
    makeList();
    list->showScrollBar(ZenVertical);
    list->showScrollBar(ZenHorizontal);
    list->hideScrollBar(ZenHorizontal);
    // The bar counts in items: 10 in all, of which 4 are seen, so its greatest value is 6.
    EXPECT_EQ(list->verticalScrollBar()->max(), 10);
    EXPECT_EQ(list->verticalScrollBar()->sliderSize(), 4);
    const Zen2dRect bar = list->verticalScrollBar()->bbox2d(nullptr);
    click(bar.x + 8, bar.bottom() - 6);
    EXPECT_EQ(list->firstItem(), 1);
    press(bar.x + 8, bar.y + 24);
    drag(60, bar.bottom() + 40); // the scroll bar goes on with what the press has begun
    release();
    EXPECT_EQ(list->firstItem(), 6);
    EXPECT_EQ(selected(), "");
    expectNoTraces();
    list->ensureVisible(2);
    EXPECT_EQ(list->verticalScrollBar()->value(), 2);
    director->setDoubleClickPeriod(1000); // quick clicks on an arrow count as single clicks
    click(bar.x + 8, bar.bottom() - 6);
    click(bar.x + 8, bar.bottom() - 6);
    EXPECT_EQ(list->firstItem(), 4);
}

TEST_F(StringListTest, NarrowerLabelsComeBackIntoSight)
{
    makeList()->showScrollBar(ZenHorizontal);
    // Takes the pointer off the list, so that no highlight gets into the pictures that are
    // compared.
    drag(290, 190);
    const auto before = picture();
    list->addLabel("A label that is much wider than the list", nullptr);
    list->setOffset(100);
    list->adjustScrollbar();
    EXPECT_EQ(list->horizontalScrollBar()->value(), 100);
    EXPECT_FALSE(picture() == before);
    // Without the wide label there is nothing left to scroll to, so the offset of 100 has to go
    // back as well, or the short labels would stay out of sight.
    list->removeLabel(10);
    EXPECT_TRUE(picture() == before);
}

TEST_F(StringListTest, CanBeScrolledToItsEndsAtAnyZoom)
{
    makeList()->showScrollBar(ZenVertical);
    list->showScrollBar(ZenHorizontal);
    list->addLabel("A label that is much wider than the list", nullptr);
    list->apply2d(ZenCompute2dMatrix(list->bbox2d(nullptr), {20, 20, 120, 130}));
    const long wide = list->horizontalScrollBar()->max();
    for (const float factor : {1.f, 0.75f, 1.3f}) {
        stage->zoom({20, 20}, factor, factor);
        for (const ZenScrollBar* bar : {list->verticalScrollBar(), list->horizontalScrollBar()}) {
            Zen2dRect firstArrow, trough, secondArrow, thumb;
            // The parts of a bar depend on the zoom, so they are asked for anew each time. The
            // press takes the thumb near its corner, and the drag leads beyond the end of either
            // bar.
            bar->computeBBox(firstArrow, trough, secondArrow, thumb, stage->transformer());
            press(thumb.x + 2, thumb.y + 2);
            drag(290, 190);
            release();
        }
        const Zen2dRect box = list->bbox2d(stage->transformer());
        // What is hidden on the left and what is seen make up the whole width; 16 is the vertical
        // bar, which covers part of the box. With a box of 120 and a maximum of 254, the end is at
        // offset 150.
        EXPECT_EQ(static_cast<long>(list->offset() + box.w) - 16, wide) << factor;
        EXPECT_EQ(list->getLastVisibleItem(), 10) << factor;
        expectNoTraces();
        stage->toStage(nullptr);
        list->setFirstItem(0);
        list->setOffset(0);
        list->adjustScrollbar();
    }
    list->setOffset(static_cast<unsigned long>(wide));
    list->adjustScrollbar();
    // Asking for the whole width is more than can be scrolled, so the file is compared with the
    // offset read back here.
    const unsigned long end = list->offset();
    ASSERT_TRUE(saveAndRead(list));
    EXPECT_EQ(list->offset(), end);
}

TEST_F(StringListTest, HasWholeRowsFromItsFirstItemOn)
{
    makeList();
    const Zen2dRect whole = list->bbox2d(nullptr);
    // The list starts empty and one pixel too low for a fifth row. As it grows to ten items, the
    // top row must become 10 - 4 = 6, with the last item whole.
    ZenStringList* const log = add(new ZenStringList(director.get(), {160, 20, 120, whole.h + list->rowHeight() - 1}, 0,
                                                     nullptr, nullptr, ZenRight, 2, 4, nullptr));
    for (const char* name : kNames) {
        log->addLabel(name, nullptr);
        log->ensureVisible(log->count() - 1);
    }
    EXPECT_EQ(log->bbox2d(nullptr).h, whole.h);
    EXPECT_EQ(log->topRow(), 6);
}

TEST_F(StringListTest, RowsFollowItsLook)
{
    makeList();
    ZenBitmap* const ring = director->readBitmap(director->rootCanvas(), "spiral.xpm");
    const std::vector<const ZenBitmap*> rings(10, ring);
    list->apply2d(Zen2dMatrix(1, 2.5f));
    list->setLabels(10, kNames, rings.data());
    list->showScrollBar(ZenVertical);
    const unsigned int beside = list->rowHeight();
    list->labelBitmapPosition(ZenTop);
    const unsigned int above = list->rowHeight();
    EXPECT_GT(above, beside);
    list->labelBitmapSpace(9);
    // The space between label and bitmap was 4 from the constructor, and with the bitmap on top it
    // adds to the height: 9 - 4 = 5.
    EXPECT_EQ(list->rowHeight(), above + 5);
    list->setThickness(7);
    const unsigned int rows = list->bbox2d(nullptr).h - 14;
    EXPECT_EQ(rows % list->rowHeight(), 0u);
    EXPECT_EQ(list->verticalScrollBar()->sliderSize(), rows / list->rowHeight());
    expectNoTraces();
}

TEST_F(StringListTest, AWideHighlightLeavesNothingBehind)
{
    makeList()->setLineWidth(6);
    for (int row = 0; row < 4; ++row) {
        move(40, rowY(row));
        // Checked at each row, since the next move could paint over what the last one left.
        EXPECT_TRUE(looksFresh()) << row;
    }
}

TEST_F(StringListTest, ItemsComeAndGo)
{
    makeList(3);
    list->insertLabel(1, "Arno", nullptr);
    // A position beyond the end appends, so Zoe becomes item 4. A search begins at the given
    // position: from 1 on, Anna at 0 is not found.
    list->insertLabel(100, "Zoe", nullptr);
    EXPECT_EQ(list->count(), 5);
    EXPECT_STREQ(list->getLabel(1), "Arno");
    EXPECT_EQ(list->getPosition("Zoe", 0), 4);
    EXPECT_EQ(list->getPosition("Anna", 1), -1);
    EXPECT_EQ(list->getPosition(nullptr, 0), -1);
    ZenBitmap* const ring = director->readBitmap(director->rootCanvas(), "spiral.xpm");
    list->setLabel(0, "Anne", ring);
    EXPECT_FALSE(list->getBitmap(0)); // the item had no bitmap before
    unsigned short count;
    // The labels passed in belong to the list itself, so it must not free the old ones before it
    // has taken over the new.
    list->setLabels(2, list->getLabels(count), nullptr); // sets the list's own labels again
    EXPECT_STREQ(list->getLabel(0), "Anne");
    EXPECT_STREQ(list->getLabel(1), "Arno");

    list->setLabels(10, kNames, nullptr);
    list->setFirstItem(8);
    list->setLabels(5, kNames, nullptr); // the list scrolls back, so that all rows are used
    EXPECT_EQ(list->pointToPosition({60, rowY(0)}), 1);
    list->empty();
    for (const char* name : kNames)
        list->addLabel(name, nullptr);
    EXPECT_EQ(list->pointToPosition({60, rowY(0)}), 6);
    list->setFirstItem(8); // an application may scroll beyond the last full page
    EXPECT_EQ(list->pointToPosition({60, rowY(0)}), 8);
    list->setLabels(2, kNames, nullptr);
    EXPECT_EQ(list->pointToPosition({60, rowY(0)}), 0);
    list->setSelectedItem(0, 1);
    list->setSelectedItem(1, 1);
    // Removes the selected items themselves, not just their marks; here these are the last two.
    list->removeSelections();
    EXPECT_EQ(list->count(), 0);
    EXPECT_FALSE(list->getSelection());
    EXPECT_FALSE(list->getSelections(count));
    EXPECT_EQ(count, 0);
}

TEST_F(StringListTest, ComesBackFromAFile)
{
    makeList();
    ZenBitmap* const ring = director->readBitmap(director->rootCanvas(), "spiral.xpm");
    // The quotation marks in the label must survive the quoting in the file.
    list->insertLabel(3, "A \"ring\"", ring);
    list->showScrollBar(ZenVertical);
    list->setFirstItem(2);
    list->adjustScrollbar();
    list->setSelectedItem(3, 1);
    list->apply2d(Zen2dMatrix(Zen2dPoint(30, 10)));
    drag(290, 190);
    const std::vector<test::Rgb> before = picture();
    ASSERT_TRUE(saveAndRead(list));
    EXPECT_EQ(picture(), before);
    EXPECT_STREQ(list->getBitmap(3)->name(), "spiral.xpm");
    EXPECT_EQ(selected(), "A \"ring\" ");
    const std::unique_ptr<ZenStringList> copy(static_cast<ZenStringList*>(list->copy()));
    EXPECT_EQ(copy->bbox2d(nullptr), list->bbox2d(nullptr));
    EXPECT_EQ(copy->firstItem(), 2);
    // A copy takes over the size and the scrolled place, but not the selection.
    EXPECT_FALSE(copy->getSelection());

    std::ostringstream file;
    stage->save(file);
    std::string text = file.str();
    // Spoils the keyword of one item and leaves the rest of the file whole, so that reading gets
    // as far as the items.
    text.replace(text.find("item\t\"Dora\""), 4, "iten");
    std::istringstream damaged(text);
    stage->empty(1);
    stage->read(damaged, -1);
    EXPECT_NE(messages().find("ZenStringList::ZenStringList : Bad key (iten item).\n"), std::string::npos);
}
