/*
 * Tests the mode in which an actor is attached to the sides of its window, through a menu under
 * button 3 or by dragging an arrow head. The fixture makes a select producer the stage's producer
 * and switches on the attachment mode that belongs to it; choose() then presses on the box, moves
 * over the menu and releases. The tests read the attachments back from the box, and later ones
 * delete the actor, the window or the mode while such a step is still running.
 */
#include <stage/gestures.h>

#include <zen/attach_producer.h>
#include <zen/popup_menu.h>
#include <zen/select_producers.h>

#include "menus/pop_stage.h"

#include <X11/Xlib.h>

namespace {

class AttachProducerTest : public GestureTest {
protected:
    AttachProducerTest()
    {
        stage->setProducer(select);
        box->setSelected(1);
        attachment->on(1);
    }

    // The item's box is relative to the menu's window, so the place of that window is added to get
    // a point on the screen. Events are handled at once because a submenu has to be open before
    // the pointer can go to its items.
    void pointAt(const ZenPopupMenu* menu, unsigned short item)
    {
        const Zen2dRect box = menu->itemBBox(item, nullptr), window = menu->window()->bbox();
        pointer.move(window.x + box.x + 10, window.y + box.y + 8);
        dispatch();
    }
    ZenPopupMenu* choices(unsigned short item) { return attachment->menu()->getItem(item)->menu(); }
    void choose(unsigned short item, int choice = -1) // from the menu that opens on the box
    {
        press(130, 90, 3);
        ASSERT_TRUE(attachment->menu()->isShown());
        pointAt(attachment->menu(), item);
        if (choice >= 0)
            pointAt(choices(item), static_cast<unsigned short>(choice));
        release(3);
        EXPECT_FALSE(attachment->menu()->isShown());
    }

    ZenSelectProducer* select = new ZenSelectProducer(stage);
    ZenAttachmentProducer* attachment = select->attachment();
    TestActor* box = addBox({120, 10, 140, 100}); // 40 pixels from the right side of the window
};

} // namespace

TEST_F(AttachProducerTest, TheMenuAttachesASide)
{
    enum { Left, Right, Top, Bottom, Width = 5, Height };
    // The gaps on the left, right, top and bottom are 120, 40, 10 and 200 - 110 = 90. A fixed side
    // takes the whole gap, such as 40 on the right; a side both fixed and elastic takes the 10 at
    // the top but only 25 of the 90 at the bottom.
    const struct {
        unsigned short item;
        int choice;
        ZenPosition side;
        ZenActorAttachment kind;
        unsigned long distance;
    } cases[] = {{Right, 1, ZenRight, ZenFixed, 40},
                 {Right, 2, ZenRight, ZenElastic, 0},
                 {Right, 0, ZenRight, ZenNotAttached, 0},
                 {Top, 3, ZenTop, ZenFixedAndElastic, 10},
                 {Bottom, 3, ZenBottom, ZenFixedAndElastic, 25},
                 {Left, 1, ZenLeft, ZenFixed, 120},
                 {Width, 1, ZenHorizontal, ZenElastic, 0},
                 {Height, 1, ZenVertical, ZenElastic, 0},
                 {Height, 0, ZenVertical, ZenNotAttached, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.item << ' ' << c.choice);
        choose(c.item, c.choice);
        EXPECT_EQ(box->getAttachment(c.side), c.kind);
        if (c.kind == ZenFixed || c.kind == ZenFixedAndElastic) {
            EXPECT_EQ(box->getAttachmentDistance(c.side), c.distance);
        }
    }

    attachment->initMenu(box);
    for (unsigned short i = 0; i < 4; ++i)
        EXPECT_EQ(choices(Left)->getItem(i)->checked, i == 1);
    EXPECT_TRUE(choices(Width)->getItem(1)->checked);
    EXPECT_FALSE(attachment->menu()->getItem(8)->checked);

    choose(8);
    unsigned short mask;
    EXPECT_EQ(ZenComputeAttachs(box, mask), 0u);
    attachment->initMenu(box);
    EXPECT_TRUE(attachment->menu()->getItem(8)->checked);
}

TEST_F(AttachProducerTest, WhatThePointerOnlyPassedIsNotChosen)
{
    press(130, 90, 3);
    pointAt(attachment->menu(), 0);
    pointAt(choices(0), 2);
    pointAt(attachment->menu(), 1);
    pointAt(choices(1), 1);
    release(3);
    EXPECT_EQ(box->getAttachment(ZenLeft), ZenNotAttached);
    EXPECT_EQ(box->getAttachment(ZenRight), ZenFixed);

    press(130, 90, 3);
    stage->setProducer(nullptr);
    EXPECT_FALSE(attachment->menu()->isShown()) << "nobody would close it any more";
    release(3);
}

TEST_F(AttachProducerTest, TheMenuGoesWithItsWindow)
{
    press(130, 90, 3);
    ASSERT_TRUE(attachment->menu()->isShown());
    stage->hide();
    EXPECT_TRUE(waitUntil([this] { return !attachment->menu()->isShown(); }));
    release(3);
}

TEST_F(AttachProducerTest, AFixedSideKeepsItsPlaceHoweverTheWindowIsSeen)
{
    const auto dragBorder = [this](unsigned int width) { // resizes the window as a user does
        XResizeWindow(director->display(), stage->drawable(), width, 200);
        EXPECT_TRUE(waitUntil([=, this] { return stage->width() == width; }));
    };
    const Zen2dMatrix views[] = {{0.5f, 0, 0, 0.5f, 60, 40}, {1, 0, 0, 1, -50, 20}};
    for (const Zen2dMatrix& view : views)
        for (const unsigned short side : {0, 1}) {
            SCOPED_TRACE(testing::Message() << (&view - views) << ' ' << side);
            stage->toStage(&view);
            stage->drawAll(nullptr, 1);
            const Zen2dRect seen = box->bbox2d(&view);
            press(seen.x + 10, seen.y + 10, 3);
            pointAt(attachment->menu(), side);
            pointAt(choices(side), 1);
            release(3);
            dragBorder(400);
            // Fixed on the right, the box follows the growth of the window: 120 + 400 - 300 = 220.
            // The scale 0.5 of the first view does not enter into this, since the rectangle is in
            // the actor's own coordinates.
            EXPECT_EQ(box->rect, Zen2dRect(side ? 220 : 120, 10, 140, 100));
            dragBorder(300);
            EXPECT_EQ(box->rect, Zen2dRect(120, 10, 140, 100));
            box->removeAttachments();
        }
}

TEST_F(AttachProducerTest, AnActorThatSticksOutIsAttachedAtTheEdge)
{
    box->apply2d(Zen2dMatrix(Zen2dPoint(60, 0)));
    press(200, 50, 3);
    pointAt(attachment->menu(), 1);
    pointAt(choices(1), 1);
    release(3);
    EXPECT_EQ(box->getAttachment(ZenRight), ZenFixed);
    // The box ends at x 320, 20 beyond the window, and the distance is unsigned, so the negative
    // gap has to become 0.
    EXPECT_EQ(box->getAttachmentDistance(ZenRight), 0u);
}

TEST_F(AttachProducerTest, AnArrowHeadIsDraggedWithinItsGap)
{
    attachment->activate2d(box, ZenRight, ZenFixedAndElastic, 20);
    const auto distance = [this] { return box->getAttachmentDistance(ZenRight); };
    // The head for the distance 20 ends at x 280, so this press is on it. What counts is the way
    // from here: 277 to 262 adds 15 and gives 35. Going to 200 would give 97 and stops at the gap
    // of 40; going to 299 would give -2 and stops at 0.
    press(277, 60);
    drag(262, 62);
    EXPECT_EQ(distance(), 35u);
    EXPECT_TRUE(looksFresh());
    drag(200, 62);
    EXPECT_EQ(distance(), 40u);
    drag(299, 62);
    EXPECT_EQ(distance(), 0u);
    release();
    drag(250, 70);
    EXPECT_EQ(distance(), 0u);
    EXPECT_EQ(box->rect, Zen2dRect(120, 10, 140, 100)) << "it did not move";

    attachment->on(0);
    press(130, 90);
    drag(120, 90);
    release();
    EXPECT_EQ(box->rect.x, 110);
    const auto off = picture();
    press(130, 90, 3);
    release(3);
    EXPECT_EQ(picture(), off);
}

TEST_F(AttachProducerTest, ARedrawMayEndTheModeItsActorOrTheWindow)
{
    ZenStage* const first = stage;
    // Set by each of the ways just before the step that should redraw. The hook clears it as it
    // runs, so the victim is deleted once, and a flag still set afterwards shows that nothing was
    // drawn.
    bool ends = false;
    // The last way clears select before the deletion begins, so a redraw meanwhile that ends the
    // mode finds null and does not delete it twice.
    const std::pair<const char*, std::function<void()>> ways[] = {
        {"a choice", [&] { press(130, 90, 3), pointAt(attachment->menu(), 8), ends = true, release(3); }},
        {"a drag", [&] { press(277, 60), ends = true, drag(262, 62), release(); }},
        {"off", [&] { ends = true, attachment->on(0); }},
        {"its deletion", [&] { ends = true, delete std::exchange(select, nullptr); }},
    };
    const std::pair<const char*, std::function<void()>> victims[] = {
        {"the window", [&] { delete std::exchange(stage, nullptr); }},
        {"the actor", [&] { delete box; }},
        {"the mode", [&] { delete select; }},
    };
    for (const auto& [victim, end] : victims)
        for (const auto& [what, act] : ways) {
            SCOPED_TRACE(testing::Message() << what << " ends " << victim);
            stage = openStage({100, 100, 300, 200});
            box = addBox({120, 10, 140, 100});
            box->setSelected(1);
            stage->setProducer(select = new ZenSelectProducer(stage));
            attachment = select->attachment();
            attachment->on(1);
            attachment->activate2d(box, ZenRight, ZenFixedAndElastic, 20);
            DrawingHook hook;
            hook.action = [&ends, &end = end] {
                if (std::exchange(ends, false))
                    end();
            };
            stage->install(&hook);
            act();
            EXPECT_FALSE(ends);
            // This also holds when the hook has already deleted the window, as stage is null then.
            // The hook is destroyed only after the stage on which it is installed.
            delete std::exchange(stage, first);
        }
}

TEST_F(AttachProducerTest, AnOwnModeMayDeleteTheActorThatItDetaches)
{
    struct Mode : ZenAttachmentProducer {
        using ZenAttachmentProducer::ZenAttachmentProducer;
        // Reached when item 8 detaches the sides. The actor is gone when this returns, so the
        // caller must not touch it again and must still bring its drawing to an end.
        void activate2d(ZenActor* actor, ZenPosition, ZenActorAttachment, unsigned long) override { delete actor; }
    };
    box->setAttachment(ZenRight, ZenFixed, 40);
    stage->setProducer(attachment = new Mode(stage));
    attachment->on(1);
    choose(8);
    EXPECT_EQ(stage->isDrawing(), 0u);
    EXPECT_EQ(colourAt(130, 90), white);
}
