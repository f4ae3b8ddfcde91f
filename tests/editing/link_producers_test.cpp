/*
 * Plays the mode that makes a link by dragging from one actor to another. A press on an actor
 * starts the link, the drag selects the actor under the pointer as its end, and the release makes
 * the link and gives the stage back to the mode passed at construction, here idle. The tests cover
 * finished drags with three kinds of link, drags without a valid start or end, and events that cut
 * a drag short.
 */
#include <stage/gestures.h>

#include <zen/link_image.h>
#include <zen/link_producers.h>

#include <gmock/gmock.h>

#include <X11/keysym.h>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class LinkProducerTest : public GestureTest {
protected:
    LinkProducerTest() : idle(new ZenProducer(stage, nullptr)), make(new ZenMakeLinkProducer(stage, idle))
    {
        stage->setProducer(make);
    }

    // Declared before make, because members are initialised in this order and make is given idle.
    ZenProducer* idle;
    ZenMakeLinkProducer* make;
    TestActor *const a = addBox({20, 20, 40, 40}), *const b = addBox({200, 20, 40, 40}, "blue"),
                     *const c = addBox({200, 130, 40, 40});
};

TEST_F(LinkProducerTest, ADragLinksTwoActors)
{
    auto* const one = new ZenMakeOneLinkProducer(stage, idle);
    one->orientation = ZenVertical;
    const std::pair<ZenMakeLinkProducer*, const char*> kinds[] = {
        {make, "ZenLinkImage"},
        {one, "ZenOneLinkImage"},
        {new ZenMakeDoubleLinkProducer(stage, idle), "ZenDoubleLinkImage"}};
    for (const auto& [producer, className] : kinds) {
        SCOPED_TRACE(className);
        producer->oriented = 0;
        producer->layer = 2;
        // Needed in each turn, as a finished link has put idle back.
        stage->setProducer(producer);
        press(30, 30);
        EXPECT_THAT(stage->selectionList(), ElementsAre(a));
        drag(120, 90);
        EXPECT_TRUE(looksFresh());
        drag(210, 30);
        EXPECT_THAT(stage->selectionList(), ElementsAre(a, b)) << "where it would end";
        drag(210, 140);
        EXPECT_THAT(stage->selectionList(), ElementsAre(a, c));
        release();
        EXPECT_THAT(stage->selectionList(), IsEmpty());
        EXPECT_EQ(stage->producer(), idle) << "one link, and the last mode goes on";

        ASSERT_EQ(stage->fromLinksCardinal(a), 1u);
        ZenLinkImage* const link = stage->linkFrom(a, 0);
        EXPECT_EQ(link->to(), c);
        EXPECT_STREQ(link->className(), className);
        EXPECT_EQ(link->layer(), 2);
        EXPECT_FALSE(link->oriented());
        EXPECT_TRUE(looksFresh());
        // The next turn again expects exactly one link from a.
        stage->remove(link, 1);
    }
}

TEST_F(LinkProducerTest, NotEveryPlaceIsAnEnd)
{
    struct Choosy : ZenMakeLinkProducer {
        using ZenMakeLinkProducer::ZenMakeLinkProducer;
        unsigned long acceptFrom(ZenActor* actor) override { return actor != refused; }
        unsigned long acceptTo(ZenActor* actor) override { return actor != refused; }
        ZenActor* refused = nullptr;
    } choosy(stage, idle);
    choosy.refused = c;
    // Runs level from (60, 40) to (200, 40), so the cases at (100, 40) press or release on the
    // link itself.
    auto* const link = new ZenLinkImage(director.get(), a, b, 0, 1, nullptr);
    stage->append(link, 0);
    const struct {
        const char* what;
        Zen2dPoint from, to;
        // Whether the press starts a link. If it does, the release hands over to idle even when no
        // link comes of it; if not, choosy stays in charge.
        bool begins;
    } cases[] = {
        {"from nowhere", {100, 150}, {210, 30}, false},
        {"from a link", {100, 40}, {210, 30}, false},
        {"from one that is refused", {210, 140}, {210, 30}, false},
        {"to nowhere", {30, 30}, {100, 150}, true},
        {"to a link", {30, 30}, {100, 40}, true},
        {"to one that is refused", {30, 30}, {210, 140}, true},
        {"back to its start", {30, 30}, {40, 40}, true},
    };
    for (const auto& tried : cases) {
        SCOPED_TRACE(tried.what);
        stage->setProducer(&choosy);
        press(tried.from.x, tried.from.y);
        // Leaves the start first, so that the last case really comes back to it.
        drag(150, 100);
        drag(tried.to.x, tried.to.y);
        release();
        EXPECT_EQ(stage->cardinal(), 4u);
        EXPECT_THAT(stage->selectionList(), IsEmpty());
        EXPECT_EQ(stage->producer(), tried.begins ? idle : &choosy);
        EXPECT_TRUE(looksFresh());
    }
}

TEST_F(LinkProducerTest, NothingStaysOfALinkThatIsGivenUp)
{
    TestActor *from, *to;
    // The lambdas hold from, to and make by reference, so they act on the ones made afresh in
    // their turn.
    const std::pair<const char*, std::function<void()>> events[] = {
        {"another button", [&] { pointer.press(3), dispatch(), drag(150, 90), release(3); }},
        {"the start is deleted", [&] { stage->remove(from, 1); }},
        {"the end is deleted", [&] { stage->remove(to, 1); }},
        {"another mode", [&] { stage->setProducer(idle); }},
        {"the mode is deleted", [&] { delete make; }},
        {"the window is closed",
         [&] {
             // Has to stay last: idle was made for the stage that is deleted here, and a further
             // turn would use it with the new one.
             delete std::exchange(stage, openStage({100, 100, 300, 200}));
         }},
    };
    for (const auto& [what, happens] : events) {
        SCOPED_TRACE(what);
        // Deletes the a, b and c of the fixture as well, so from here on only from and to may be
        // used.
        stage->empty(1);
        from = addBox({20, 20, 40, 40}), to = addBox({200, 20, 40, 40});
        stage->setProducer(make = new ZenMakeLinkProducer(stage, idle));
        press(30, 30);
        drag(210, 30);
        happens();
        // The rest of the gesture still arrives after the event and must not bring the link back.
        drag(120, 100);
        release();
        EXPECT_TRUE(looksFresh());
    }
}

} // namespace
