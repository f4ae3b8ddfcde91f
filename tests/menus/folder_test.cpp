/*
 * Drives a ZenFolder through simulated clicks and keys as well as direct calls, and checks its
 * selection, geometry, labels, drawing and saved form. The fixture puts a folder with three labels
 * on the stage before each test. Clicks take their place from indexBBox, so they follow the tabs,
 * and calls tells how often the folder has reported a selection.
 */
#include "gadgets/controls.h"

#include <zen/folder.h>
#include <zen/outline.h>

namespace {

constexpr const char* kLabels[] = {"Chapter", "Notes", "Index"};

class FolderTest : public ControlTest {
protected:
    FolderTest()
    {
        folder = add(new ZenFolder(director.get(), {20, 10, 240, 170}, nullptr));
        folder->setLabels(3, kLabels);
    }

    void clickTab(unsigned short index)
    {
        const Zen2dRect tab = folder->indexBBox(index, nullptr);
        click(tab.x + 12, tab.y + 20);
    }

    ZenFolder* folder;
};

} // namespace

TEST_F(FolderTest, AClickOnATabSelectsIt)
{
    clickTab(1);
    EXPECT_EQ(folder->selectedIndex(), 1);
    EXPECT_EQ(calls, 1);
    clickTab(1);
    click(60, 60); // a place on the page
    EXPECT_EQ(calls, 1);
    const Zen2dRect tab = folder->indexBBox(2, nullptr);
    // Neither this nor the x selects tab 2. The space does, which brings calls from 1 to 2.
    drag(tab.x + 12, tab.y + 20);
    type("x");
    EXPECT_EQ(folder->selectedIndex(), 1);
    type(" ");
    EXPECT_EQ(folder->selectedIndex(), 2);
    EXPECT_EQ(calls, 2);
    expectNoTraces();
    clickTab(0);
    drag(tab.x + 12, tab.y + 20);
    expectNoTraces();
    drag(60, 60);
    expectNoTraces();
    calls = 0;
    folder->showIndex(0);
    clickTab(1);
    EXPECT_EQ(calls, 0);
}

TEST_F(FolderTest, TabsLieBesideTheWorkArea)
{
    const Zen2dRect first = folder->indexBBox(0, nullptr), second = folder->indexBBox(1, nullptr);
    // The last column inside the folder is 20 + 240 - 1 = 259, so the tabs end at its right edge.
    EXPECT_EQ(first.right(), 259);
    EXPECT_EQ(second.y - first.y, static_cast<int>(first.h) - 8);
    const Zen2dRect area = folder->workArea(nullptr);
    EXPECT_LT(area.right(), first.x);
    folder->showIndex(0);
    EXPECT_EQ(folder->workArea(nullptr).w, area.w + first.w);
    folder->showIndex(1);
    EXPECT_EQ(folder->pointToPosition({first.x + 2, second.y + 4}), 0); // a place that both tabs cover

    ZenFolder small(director.get(), {5, 5, 10, 10}, nullptr);
    EXPECT_EQ(small.workArea(nullptr), Zen2dRect());
    small.setLabels(3, kLabels);
    small.fitToContents();
    // Three tabs with two overlaps of 8 take 3 * h - 16 rows, and the folder adds 2.
    EXPECT_EQ(small.rect(), Zen2dRect(5, 5, 2 * first.w + 18, 3 * first.h - 16 + 2));
    const Zen2dRect fitted = small.rect();
    small.removeLabel(2);
    small.fitToContents();
    EXPECT_EQ(small.rect(), fitted);
}

TEST_F(FolderTest, LabelsComeAndGo)
{
    folder->selectIndex(2);
    folder->selectIndex(3);
    EXPECT_EQ(folder->selectedIndex(), 2);
    folder->removeLabel(2);
    stage->drawAll(nullptr, 1); // no tab is selected
    // The labels go from Chapter, Notes to Notes, Notes and then to Notes, Notes, Last. The source
    // here is a string the folder itself handed out.
    folder->setLabel(0, folder->getLabel(1));
    folder->addLabel("Last");
    unsigned short count;
    folder->setLabels(3, folder->getLabels(count)); // sets the folder's own labels again
    EXPECT_EQ(count, 3);
    EXPECT_STREQ(folder->getLabel(0), "Notes");
    EXPECT_STREQ(folder->getLabel(2), "Last");
    EXPECT_FALSE(folder->getLabel(3));
    EXPECT_EQ(folder->selectedIndex(), 0);
    folder->empty();
    EXPECT_EQ(folder->pointToPosition({250, 30}), -1);
}

TEST_F(FolderTest, CanBeDrawnInAnySize)
{
    stage->setBackground(director->color("red", 0));
    for (const Zen2dRect& rect : {Zen2dRect(20, 10, 18, 170), {20, 10, 240, 9}, {20, 10, 40, 170}, {20, 10, 240, 40}}) {
        // The box is asked for anew in each round, so the matrix leads from the last size to the
        // next. The point tested below, 16 across and 4 down, lies inside even the box that is 18
        // wide and the one that is 9 high.
        folder->apply2d(ZenCompute2dMatrix(folder->bbox2d(nullptr), rect));
        stage->drawAll(nullptr, 1);
        EXPECT_NE(colourAt(rect.x + 16, rect.y + 4), red);
    }
}

TEST_F(FolderTest, ComesBackFromAFile)
{
    folder->maxIndexChar(4);
    folder->selectIndex(1);
    const std::vector<test::Rgb> before = picture();
    ASSERT_TRUE(saveAndRead(folder));
    EXPECT_EQ(picture(), before);
    EXPECT_EQ(folder->selectedIndex(), 1);
    const std::unique_ptr<ZenFolder> copy(static_cast<ZenFolder*>(folder->copy()));
    EXPECT_EQ(copy->selectedIndex(), 1);
    EXPECT_STREQ(copy->getLabel(2), "Index");

    std::ostringstream file;
    stage->save(file);
    std::string text = file.str();
    // Both words have four letters, so only the key of this one item changes.
    text.replace(text.find("item\t\"Index\""), 4, "iten");
    std::istringstream damaged(text);
    stage->empty(1);
    stage->read(damaged, -1);
    EXPECT_NE(messages().find("ZenFolder::ZenFolder : Bad key (iten item).\n"), std::string::npos);
}
