/*
 * Tests the producer that edits menus by dragging: a menu dropped onto a label or an item becomes
 * its submenu, other actors give their text or a copy of themselves, and a double click takes a
 * submenu out again. The fixture lays out a bar and two popup menus on the stage as plain actors
 * and then installs the producer. dragTo() leaves the button pressed, so tests can look at the
 * stage in mid-drag and must call release() themselves.
 */
#include <stage/gestures.h>

#include <zen/menu_bar.h>
#include <zen/menu_producer.h>
#include <zen/table.h>

namespace {

class MenuProducerTest : public GestureTest {
protected:
    MenuProducerTest()
    {
        static const char* const labels[] = {"File", "Edit", "Help"};
        static const char* const items[] = {"One", "Two", "Three"};
        bar = new ZenMenuBar(director.get(), Zen2dRect(0, 0, 300, 28), 3, labels, 2, nullptr);
        menu = new ZenPopupMenu(director.get(), 3, items, 2, nullptr);
        other = new ZenPopupMenu(director.get(), 2, items, 2, nullptr);
        stage->append(bar, 0);
        put(menu, 20, 90);
        put(other, 200, 90);
        stage->setProducer(new ZenMenuProducer(stage));
    }

    // Moves the corner of the actor's box to (x, y) wherever it was before: from (5, 5) to (20,
    // 90) the shift is (15, 85).
    void put(ZenActor* actor, int x, int y)
    {
        stage->append(actor, 0);
        const Zen2dRect box = actor->bbox2d(nullptr);
        actor->apply2d(Zen2dMatrix(Zen2dPoint(x - box.x, y - box.y)));
    }

    // Serves bars and menus alike. The stage's transformer is applied, so the point is right in a
    // zoomed view, too.
    template<class Menu>
    Zen2dPoint middleOf(const Menu* menu, unsigned short index)
    {
        const Zen2dRect box = menu->itemBBox(index, stage->transformer());
        return {box.x + static_cast<int>(box.w / 2), box.y + static_cast<int>(box.h / 2)};
    }
    void dragTo(Zen2dPoint from, Zen2dPoint to)
    {
        press(from.x, from.y);
        drag((from.x + to.x) / 2, (from.y + to.y) / 2);
        drag(to.x, to.y);
    }
    void doubleClick(Zen2dPoint at)
    {
        // With 5000 even slow presses count as a pair. The period goes back to 0 at the end so
        // that later single presses do not.
        director->setDoubleClickPeriod(5000);
        press(at.x, at.y);
        release();
        press(at.x, at.y);
        release();
        director->setDoubleClickPeriod(0);
    }
    // The last of the stage's objects is the one on top. Gives null if that is no popup menu or
    // the stage is empty. Only the array is freed here, not the actors.
    ZenPopupMenu* topmostMenu()
    {
        unsigned int count;
        const std::unique_ptr<ZenActor*[]> actors(stage->objects(count));
        return count ? dynamic_cast<ZenPopupMenu*>(actors[count - 1]) : nullptr;
    }

    ZenMenuBar* bar;
    ZenPopupMenu *menu, *other;
};

} // namespace

TEST_F(MenuProducerTest, AMenuDraggedOntoALabelIsTheMenuOfTheLabel)
{
    // Selected first, to show that the selection does not go along into the label.
    menu->setSelected(1);
    const auto before = picture();
    dragTo(middleOf(menu, 0), middleOf(bar, 1));
    EXPECT_NE(picture(), before) << "an arrow follows the pointer";
    EXPECT_TRUE(looksFresh()) << "also over a redraw";
    stage->drawAll(nullptr, 1);
    release();
    EXPECT_EQ(bar->subMenu(1), menu);
    EXPECT_NE(menu->getStage(), stage);
    EXPECT_FALSE(menu->isSelected());
    EXPECT_TRUE(looksFresh()) << "nothing of the arrow is left";

    // Without the producer the same press works the bar and opens the new menu.
    stage->setProducer(nullptr);
    const Zen2dPoint label = middleOf(bar, 1);
    press(label.x, label.y);
    EXPECT_TRUE(menu->isShown());
    release();
}

TEST_F(MenuProducerTest, AMenuDraggedOntoAnItemOpensFromThere)
{
    dragTo(middleOf(menu, 0), middleOf(other, 1));
    release();
    const ZenPopupMenu* const opened = other->getItem(1)->menu();
    ASSERT_TRUE(opened);
    EXPECT_STREQ(opened->getItem(2)->label(), "Three");
    // Only the bar and the other menu are left, so the dragged one is no longer an actor on the
    // stage.
    EXPECT_EQ(stage->cardinal(), 2u);
    EXPECT_FALSE(other->getItem(0)->menu());
}

TEST_F(MenuProducerTest, OtherActorsGiveTheirTextOrTheirLooks)
{
    auto* const label =
        new ZenReliefLabel(director.get(), Zen2dPoint(), "A longer name", nullptr, ZenRight, 2, 0, nullptr);
    put(label, 20, 50);
    TestActor* const box = addBox({150, 50, 30, 20});

    const Zen2dPoint place(30, 55);
    dragTo(place, middleOf(bar, 0));
    release();
    unsigned short count;
    EXPECT_STREQ(bar->getLabels(count)[0], "A longer name");
    EXPECT_EQ(label->getStage(), stage);

    dragTo({160, 60}, middleOf(bar, 1)); // not allowed here: the bell rings
    release();
    EXPECT_STREQ(bar->getLabels(count)[1], "Edit");

    // The box has no text, so a label of the bar refuses it, but an item of a menu can show a copy
    // of it. The original stays on the stage.
    dragTo({160, 60}, middleOf(menu, 1));
    release();
    ASSERT_EQ(menu->getItem(1)->kind(), ZenMenuItem::Actor);
    EXPECT_NE(menu->getItem(1)->actor(), box);
    EXPECT_EQ(box->getStage(), stage);
    const Zen2dRect item = menu->itemBBox(1, nullptr);
    EXPECT_EQ(colourAt(item.x + 10, item.y + 10), red);
}

TEST_F(MenuProducerTest, WithoutATargetNothingHappens)
{
    const auto before = picture();
    // The ends are the item itself, another item of the same menu and an empty place, and none of
    // them takes the menu.
    const Zen2dPoint item = middleOf(menu, 0), ends[] = {item, middleOf(menu, 2), {150, 60}};
    for (const Zen2dPoint& end : ends) {
        dragTo(item, end);
        release();
        EXPECT_EQ(picture(), before);
    }
    press(item.x, item.y);
    drag(100, 60);
    // The dragged menu is deleted in mid-drag, so the motion and the release that follow must not
    // use it any more.
    stage->remove(menu, 1);
    const Zen2dPoint label = middleOf(bar, 0);
    drag(label.x, label.y);
    release();
    EXPECT_FALSE(bar->subMenu(0));
    EXPECT_TRUE(looksFresh());
}

TEST_F(MenuProducerTest, ADoubleClickPullsAMenuOut)
{
    // Places are compared through the same matrix that the stage uses, so a menu has to appear
    // where the user sees the label.
    const Zen2dMatrix zooms[] = {Zen2dMatrix(), Zen2dMatrix(1, 0, 0, 1, 0, 20)};
    for (const Zen2dMatrix& zoom : zooms) {
        stage->toStage(&zoom);
        static const char* const items[] = {"A", "B"};
        auto* const made = new ZenPopupMenu(director.get(), 2, items, 2, nullptr);
        made->setCallbackName(ZenGetKey("act", 1));
        bar->setSubMenu(0, made);
        doubleClick(middleOf(bar, 0));
        EXPECT_FALSE(bar->subMenu(0));
        ZenPopupMenu* const pulled = topmostMenu();
        ASSERT_TRUE(pulled);
        EXPECT_STREQ(pulled->getItem(1)->label(), "B");
        EXPECT_EQ(pulled->getCallbackName(), ZenGetKey("act", 1));
        const Zen2dRect label = bar->itemBBox(0, &zoom), box = pulled->bbox2d(&zoom);
        EXPECT_EQ(Zen2dPoint(box), Zen2dPoint(label.x, label.bottom()));

        const unsigned int count = stage->cardinal();
        doubleClick(middleOf(bar, 0));
        EXPECT_EQ(stage->cardinal(), count) << "there is no menu any more";

        // The 1 asks for a copy, so the pulled menu itself can be deleted right after.
        menu->getItem(1)->setMenu(pulled, 1);
        stage->remove(pulled, 1);
        menu->computeBBox();
        const Zen2dRect item = menu->itemBBox(1, &zoom);
        doubleClick(middleOf(menu, 1));
        EXPECT_FALSE(menu->getItem(1)->menu());
        ZenPopupMenu* const second = topmostMenu();
        ASSERT_TRUE(second && second != other);
        EXPECT_EQ(Zen2dPoint(second->bbox2d(&zoom)), Zen2dPoint(item.right(), item.y));
        // Lets the next round start with the same actors.
        stage->remove(second, 1);
    }
}
