/*
 * Tests what a stage holds: the order of actors in layers, links between actors, selection,
 * picking, names and roles, and who deletes what. Most tests fill the fixture's stage through
 * add() and link(), change it, and compare actorsOf() or selectionOf() with the expected order.
 * Many let a hook, a callback or a destructor change or close the stage in the middle of one of
 * its own calls, which then must not touch what is gone. TestActor::alive counts the actors that
 * exist and shows both leaks and double deletion.
 */
#include "fixture.h"

#include <zen/link_image.h>
#include <zen/role.h>
#include <zen/stage_layer.h>

#include <gmock/gmock.h>

#include <memory>
#include <random>
#include <vector>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Lists the actors layer by layer, each layer from its lowest actor up. objects() sets the count
// and gives an array that the caller frees, here through the unique_ptr. The returned vector is a
// snapshot and stays valid when the stage changes.
std::vector<ZenActor*> actorsOf(const ZenStage* stage)
{
    unsigned int count;
    const std::unique_ptr<ZenActor*[]> actors(stage->objects(count));
    return {actors.get(), actors.get() + count};
}

// The same for the selected actors, in the order of the selection and not of the layers.
std::vector<ZenActor*> selectionOf(const ZenStage* stage)
{
    unsigned int count;
    const std::unique_ptr<ZenActor*[]> actors(stage->selections(count));
    return {actors.get(), actors.get() + count};
}

class ContentsTest : public StageTest {
protected:
    // The counter is shared by all test actors, so each test starts it anew.
    ContentsTest() { TestActor::alive = 0; }
    ~ContentsTest() override
    {
        // Closes the windows that are still open, and their actors with them, before counting. So
        // each test of this fixture also fails if an actor leaks.
        director.reset();
        EXPECT_EQ(TestActor::alive, 0);
    }

    // The actors lie on top of each other because just their order matters in most tests. The
    // stage owns them.
    TestActor* add(unsigned int layer = 0) { return addBox({10, 10, 20, 20}, "red", layer); }
    // As an actor itself, a link has a layer of its own, which may differ from those of its ends,
    // and it may be the end of another link.
    ZenLinkImage* link(ZenActor* from, ZenActor* to, unsigned int layer = 0)
    {
        auto* const image = new ZenLinkImage(director.get(), from, to, 1, 1, nullptr);
        stage->append(image, layer);
        return image;
    }
};

TEST_F(ContentsTest, ActorsLieAsTheyWerePut)
{
    // Putting an actor into layer 2 also creates the layer below it: layer 1 exists and is empty,
    // layer 3 does not exist.
    TestActor *const b = add(), *const c = add(), *const top = add(2);
    TestActor* const a = new TestActor(director.get(), {}, "red");
    // insert() puts an actor at the bottom of its layer, append() on top.
    stage->insert(a, 0);
    EXPECT_THAT(actorsOf(stage), ElementsAre(a, b, c, top));
    EXPECT_EQ(top->layer(), 2);
    EXPECT_EQ(stage->layer(1, 0)->count(), 0u);
    EXPECT_EQ(stage->layer(3, 0), nullptr);

    // pop() swaps the actor with the topmost one of its layer and does not shift the others: a, b,
    // c becomes c, b, a. It answers 0 if the actor is already there. push() does the same with the
    // lowest one.
    EXPECT_EQ(stage->pop(a), 1ul);
    EXPECT_THAT(actorsOf(stage), ElementsAre(c, b, a, top)) << "the two change places";
    EXPECT_EQ(stage->pop(a), 0ul);
    EXPECT_EQ(stage->push(b), 1ul);
    EXPECT_THAT(actorsOf(stage), ElementsAre(b, c, a, top));
    EXPECT_EQ(stage->push(b), 0ul);

    // On a stage this moves the actor to the top of its new layer.
    c->setLayer(2);
    EXPECT_THAT(actorsOf(stage), ElementsAre(b, a, top, c));
    EXPECT_EQ(stage->remove(a, 1), 1ul);
    EXPECT_THAT(actorsOf(stage), ElementsAre(b, top, c));
}

TEST_F(ContentsTest, AStageMayLiveInWindowsOfOthers)
{
    const ZenView window(director.get(), {500, 100, 100, 100}, "Other", ZenOverrideRedirect, 1);
    void* const handle = reinterpret_cast<void*>(window.drawable());
    // The first stage makes its own window inside the foreign one; the second takes over a window
    // that already exists and makes none.
    ZenStage* const inside = new ZenStage(director.get(), handle, {10, 10, 50, 50}, 1);
    ZenStage* const adopted = new ZenStage(director.get(), reinterpret_cast<void*>(inside->drawable()));
    for (ZenStage* each : {inside, adopted}) {
        each->append(new TestActor(director.get(), {5, 5, 20, 20}, "red"), 0);
        EXPECT_TRUE(waitUntil([&] { return colourAt(each, 10, 10) == red; }));
        each->empty(1);
        EXPECT_NE(colourAt(each, 10, 10), red);
    }
    // The adopting stage goes first, as it uses the window of the other, and it must leave that
    // window open.
    delete adopted;
    EXPECT_TRUE(inside->isViewable());
    delete inside; // before the window around it is deleted
}

TEST_F(ContentsTest, AnActorIsInOnePlaceOnly)
{
    ZenStage* const other = openStage({500, 100, 100, 100});
    TestActor* const actor = add();
    // Appending an actor that is already here moves it and must not list it twice.
    stage->append(actor, 1);
    EXPECT_THAT(actorsOf(stage), ElementsAre(actor));
    other->append(actor, 0);
    EXPECT_THAT(actorsOf(stage), IsEmpty());
    EXPECT_EQ(actor->getStage(), other);
    // The actor now belongs to this stage and is deleted with it.
    delete other;
    EXPECT_EQ(TestActor::alive, 0);
}

TEST_F(ContentsTest, AHookMayPutAnActorThatLeavesIntoAThirdStage)
{
    struct Hook : ZenStageHook {
        explicit Hook(std::function<void()> act) : act(std::move(act)) {}
        void contents() override
        {
            // Takes the function out before calling it, so that a contents() caused by the
            // function itself finds an empty one and does not start over.
            std::exchange(act, [] {})();
        }
        std::function<void()> act;
    };
    ZenStage *const other = openStage({500, 100, 100, 100}), *const third = openStage({500, 250, 100, 100});
    TestActor* const actor = add();
    // Made with new and never deleted here: the stage owns a hook unless deletedByStage() says
    // otherwise.
    stage->install(new Hook([&] { third->append(actor, 0); }));
    // Leaving the first stage calls the hook, which puts the actor into the third. The append that
    // is still under way must see this and not list the actor in a second place.
    other->append(actor, 0);
    EXPECT_THAT(actorsOf(other), IsEmpty());
    EXPECT_THAT(actorsOf(third), ElementsAre(actor));
}

TEST_F(ContentsTest, AHookOfTheStageWithItsLinksMayCloseTheStageOfAnActor)
{
    struct Hook : ZenStageHook {
        explicit Hook(std::function<void()> act) : act(std::move(act)) {}
        void beforeDraw(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) override
        {
            std::exchange(act, [] {})();
        }
        std::function<void()> act;
    };
    ZenStage* const other = openStage({500, 100, 300, 200});
    TestActor *const a = add(), *const b = add();
    // The links lie on the stack, so they have to leave the stage when an end dies but must not be
    // deleted by it.
    ZenLinkImage one(director.get(), a, b, 0, 1, nullptr), two(director.get(), b, a, 0, 1, nullptr);
    other->append(&one, 0);
    other->append(&two, 0);
    // Runs while the other stage is redrawn without its links, in the middle of delete a, and
    // deletes the stage that a is leaving. The exchange clears the fixture's pointer, which is
    // checked below.
    other->install(new Hook([&] { delete std::exchange(stage, nullptr); }));
    delete a;
    EXPECT_FALSE(stage);
    EXPECT_THAT(actorsOf(other), IsEmpty());
    // A drawing begun for the removal must be ended, even though the first stage vanished
    // meanwhile.
    EXPECT_FALSE(other->isDrawing());
}

TEST_F(ContentsTest, AnActorThatIsPutElsewhereKeepsItsLinksAndItsLife)
{
    struct Hook : ZenStageHook {
        // Notes the smallest number of actors seen at any change. If moving were done by removing
        // and adding, the count would drop to 2 for a moment.
        void contents() override { least = std::min(least, stage()->cardinal()); }
        unsigned long deletedByStage() const override { return 0; }
        unsigned int least = 100;
    } hook;
    TestActor *const a = add(), *const b = add();
    ZenLinkImage* const image = link(a, b);
    a->setSelected(1);
    stage->install(&hook);
    // Changes the layer within the same stage. The link and the selection must survive, which
    // taking the actor out would not allow.
    stage->append(a, 2);
    EXPECT_THAT(actorsOf(stage), ElementsAre(b, image, a));
    // Goes below a in layer 2 and so leaves the overall order as it was.
    stage->insert(image, 2);
    stage->append(b, 0);
    EXPECT_THAT(actorsOf(stage), ElementsAre(b, image, a));
    EXPECT_EQ(hook.least, 3u);
    EXPECT_EQ(stage->linkFrom(a, 0), image);
    EXPECT_EQ(stage->toLinksCardinal(b), 1u);
    EXPECT_THAT(selectionOf(stage), ElementsAre(a));

    EXPECT_EQ(stage->makeLayer(a, 5), 1ul);
    EXPECT_EQ(a->layer(), 5);
    delete a;
    EXPECT_THAT(actorsOf(stage), ElementsAre(b));
    // Deleting an end took the link off the stage without deleting it, so this is left to the
    // test.
    delete image;
    stage->remove(&hook);
}

TEST_F(ContentsTest, ADestructorMayMoveActorsOutOfAStageThatIsEmptied)
{
    // Calls a function of the test from its destructor. It leaves the stage first, so the stage no
    // longer lists it when the function changes the contents.
    struct Saver : TestActor {
        using TestActor::TestActor;
        ~Saver() override
        {
            leaveContainer();
            save();
        }
        std::function<void()> save;
    };
    ZenStage* const other = openStage({500, 100, 100, 100});
    auto* const saver = new Saver(director.get(), {0, 0, 10, 10}, "red");
    stage->append(saver, 0);
    TestActor *const moved = add(), *const kept = add(), *const deleted = add();
    // Runs while the stage is being emptied and touches actors that are due for deletion: one goes
    // elsewhere, one comes back in another layer, one goes elsewhere and is deleted there. The
    // emptying must not work from an outdated list.
    saver->save = [&] {
        other->append(moved, 0);
        stage->append(kept, 3);
        other->append(deleted, 0);
        delete deleted;
    };
    stage->empty(1);
    EXPECT_THAT(actorsOf(other), ElementsAre(moved));
    // An actor that is appended again during the emptying counts as new and stays.
    EXPECT_THAT(actorsOf(stage), ElementsAre(kept));
    EXPECT_EQ(TestActor::alive, 2);
}

TEST_F(ContentsTest, ALinkGoesWithEitherEnd)
{
    const struct {
        const char* what;
        bool selected, deleted;
    } cases[] = {
        {"plain", false, false}, {"selected", true, false}, {"the end is deleted by the application", true, true}};
    for (const auto& [what, selected, deleted] : cases) {
        SCOPED_TRACE(what);
        TestActor *const a = add(), *const b = add(1), *const c = add();
        ZenLinkImage *const first = link(a, b), *const second = link(b, c, 2);
        // Does not touch b but ends at first, so it has to go when first goes with b.
        ZenLinkImage* const onLink = link(first, c, 1);
        // A link from b to itself counts at both ends, hence the 2 links from b below, and must be
        // removed just once.
        link(b, b);
        EXPECT_EQ(stage->fromLinksCardinal(b), 2u);
        EXPECT_EQ(stage->toLinksCardinal(c), 2u);
        EXPECT_EQ(stage->linkTo(c, 0), onLink) << "the latest first";
        EXPECT_EQ(stage->linkFrom(a, 0), first);
        if (selected)
            for (ZenActor* actor : {static_cast<ZenActor*>(first), static_cast<ZenActor*>(second)})
                actor->setSelected(1);
        if (deleted) {
            // Deletes the links themselves; deleting b alone would just take them off the stage.
            stage->removeLinks(b, 1);
            delete b;
        } else {
            stage->remove(b, 1);
        }
        EXPECT_THAT(actorsOf(stage), ElementsAre(a, c));
        EXPECT_THAT(selectionOf(stage), IsEmpty());
        EXPECT_EQ(stage->fromLinksCardinal(a), 0u);
        EXPECT_EQ(stage->toLinksCardinal(c), 0u);
        // Leaves an empty stage to the next case.
        stage->empty(1);
    }
}

TEST_F(ContentsTest, LinksMayEndAtLinks)
{
    TestActor *const a = add(), *const b = add();
    // The loop gives link(b, a), then link(a, first), then link(first, second) and so on. The
    // exchange moves both ends on by one.
    ZenActor *last = a, *beforeLast = b;
    // Each link ends at the two before it, so there are countless ways back to the first actor.
    for (int i = 0; i < 1000; ++i)
        beforeLast = std::exchange(last, link(beforeLast, last));
    // The number of ways grows like the Fibonacci numbers, so both this call and the removal have
    // to visit each link once instead of following each way.
    a->apply2d(Zen2dMatrix(Zen2dPoint(50, 0)));
    stage->remove(a, 1);
    EXPECT_THAT(actorsOf(stage), ElementsAre(b));

    TestActor* const c = add();
    ZenLinkImage *const one = link(b, c), *const two = link(one, c);
    // Now each of the two links ends at the other. Moving c and removing one of them must come to
    // an end in spite of the circle.
    one->setFrom(two);
    c->apply2d(Zen2dMatrix(Zen2dPoint(50, 0)));
    stage->remove(two, 1);
    EXPECT_THAT(actorsOf(stage), ElementsAre(b, c));
}

TEST_F(ContentsTest, LinksLetGoOfEndsInOtherLayers)
{
    // Spreads ends and links so that in either order of clearing the layers some link outlives an
    // end for a while: the link in layer 0 ends at one in layer 3, which in turn starts at an
    // actor in layer 0.
    const auto fill = [&] {
        TestActor *const a = add(), *const b = add(1);
        link(link(a, b, 3), b, 0);
        link(a, a, 2);
    };
    fill();
    stage->empty(1);
    EXPECT_EQ(TestActor::alive, 0);
    fill();
    stage->layer(0, 0)->empty(1);
    // The actor that is left is b, in layer 1.
    EXPECT_EQ(stage->cardinal(), 1u) << "all links ended in the bottom layer";
    fill();
    delete stage;
    EXPECT_EQ(TestActor::alive, 0);
}

TEST_F(ContentsTest, ManyActorsKeepTheirOrderWhoeverComesAndGoes)
{
    // The fixed seed gives the same sequence in each run, so a failure can be repeated.
    std::minstd_rand random(1);
    std::vector<ZenActor*> expected;
    // One drawing around all 3000 steps, given up at the end, as the picture does not matter here.
    stage->beginDrawing();
    for (int round = 0; round < 60; ++round) {
        // In the first 12 of 20 rounds half of the steps add and a quarter remove, about 12 actors
        // more per round. In the other 8 half of them remove, about 25 fewer. The stage thus fills
        // and empties again three times.
        const bool grows = round % 20 < 12;
        for (int step = 0; step < 50; ++step) {
            const auto kind = random() % (grows ? 8 : 4);
            if (kind >= 4 || expected.empty()) {
                auto* const actor = new TestActor(director.get(), {}, "red");
                // Odd kinds add on top, even ones at the bottom, and the vector follows in the
                // same way.
                kind % 2 ? stage->append(actor, 0) : stage->insert(actor, 0);
                expected.insert(kind % 2 ? expected.end() : expected.begin(), actor);
                continue;
            }
            const auto any = expected.begin() + random() % expected.size();
            if (kind == 0) {
                stage->pop(*any);
                // pop() and push() swap two actors, so the model does too; rotating the vector
                // would give another order.
                std::iter_swap(any, expected.end() - 1);
            } else if (kind == 1) {
                stage->push(*any);
                std::iter_swap(any, expected.begin());
            } else {
                stage->remove(*any, 1);
                expected.erase(any);
            }
        }
        ASSERT_EQ(actorsOf(stage), expected);
    }
    stage->abortDrawing();
}

TEST_F(ContentsTest, ForgottenActorsOutliveTheStage)
{
    // The test owns these actors although the stage lists them. The link is declared last and so
    // dies before its ends.
    const std::unique_ptr<TestActor> a(add()), b(add(1));
    const std::unique_ptr<ZenLinkImage> between(link(a.get(), b.get()));
    a->setSelected(1);
    // With 0 the actors are let go but not deleted.
    stage->empty(0);
    EXPECT_EQ(stage->cardinal(), 0u);
    EXPECT_THAT(selectionOf(stage), IsEmpty());
    delete stage;
    EXPECT_EQ(a->getStage(), nullptr);
}

TEST_F(ContentsTest, ManyActorsGoTogether)
{
    TestActor *const a = add(), *const b = add(), *const stays = add();
    ZenLinkImage* const between = link(a, b);
    ZenLinkImage* const onLink = link(between, stays);
    // Null entries are allowed and skipped.
    ZenActor* actors[] = {a, onLink, nullptr, between, b};
    EXPECT_EQ(stage->remove(actors, 5, 1), 1ul);
    // Both links go with a, and their entries are cleared so that they are not deleted a second
    // time. The entries of a and b keep addresses that are no longer valid and may just be
    // compared.
    EXPECT_THAT(actors, ElementsAre(a, nullptr, nullptr, nullptr, b));
    EXPECT_THAT(actorsOf(stage), ElementsAre(stays));
}

TEST_F(ContentsTest, NothingRemembersARemovedActor)
{
    TestActor* const actor = add();
    actor->allowHighlight(1);
    // Gives the stage three separate pointers to the actor: as focus, as highlighted actor and as
    // receiver of input.
    stage->setFocus(actor);
    stage->setHighlighted({}, actor);
    stage->takeInput(actor);
    ASSERT_EQ(stage->getFocus(), actor);
    ASSERT_EQ(stage->getHighlighted(), actor);
    delete actor;
    EXPECT_EQ(stage->getFocus(), nullptr);
    EXPECT_EQ(stage->getHighlighted(), nullptr);
    ZenEvent key;
    key.type = ZenKeyDown;
    // There is no getter to ask who takes the input, so a key is sent instead; it must not reach
    // the deleted actor.
    stage->handleInput(key);
}

TEST_F(ContentsTest, TheTopmostFittingActorIsPicked)
{
    TestActor *const below = addBox({0, 0, 100, 100}), *const above = addBox({50, 50, 100, 100});
    TestActor* const higher = addBox({80, 80, 10, 10}, "blue", 1);
    const auto at = [&](int x, int y) { return stage->contains({x, y}, nullptr, 0, nullptr); };
    EXPECT_EQ(at(85, 85), higher);
    EXPECT_EQ(at(60, 60), above);
    EXPECT_EQ(at(250, 10), nullptr);

    // An invisible layer and an actor that cannot be selected are both passed over, so the search
    // at (85, 85) goes down to the lowest one.
    stage->layer(1, 0)->setVisible(0);
    above->setSelectable(0);
    EXPECT_EQ(at(85, 85), below);
    below->setRole(ZenGetRole("Button"));
    above->setSelectable(1);
    // With 1 as the third argument an actor without a role is passed over, though it lies on top.
    EXPECT_EQ(stage->contains({85, 85}, nullptr, 1, nullptr), below);
    EXPECT_EQ(stage->contains({85, 85}, nullptr, 0, "ZenLinkImage"), nullptr);

    const Zen2dMatrix twice(2, 0, 0, 2, 0, 0);
    // Under this matrix (90, 90) is (45, 45) for the actors, which lies outside the upper one, as
    // that begins at 50.
    EXPECT_EQ(stage->contains({90, 90}, &twice, 0, nullptr), below);
    stage->toStage(&twice);
    EXPECT_EQ(at(90, 90), below);

    EXPECT_EQ(stage->containsDragger({100, 100}, nullptr, 0, nullptr), nullptr);
    above->setSelected(1);
    // The corner (50, 50) now appears at (100, 100), and a handle is found there once the actor is
    // selected.
    EXPECT_EQ(stage->containsDragger({100, 100}, nullptr, 0, nullptr), above);
}

TEST_F(ContentsTest, TheSelectionKeepsItsOrder)
{
    TestActor *const a = add(), *const b = add();
    b->setSelected(1);
    a->setSelected(1);
    TestActor* const c = new TestActor(director.get(), {}, "red");
    // Selected before it has a stage, so it joins the selection when it is appended.
    c->setSelected(1);
    stage->append(c, 0);
    // It is already selected and keeps its place.
    stage->makeSelected(b);
    EXPECT_THAT(selectionOf(stage), ElementsAre(b, a, c));
    EXPECT_EQ(stage->selection(1), a);
    EXPECT_EQ(stage->selection(3), nullptr);
    // The boxes reach from 0, where the empty one lies, to 30; the handles add 4 on each side: 4 +
    // 30 + 4 = 38.
    EXPECT_EQ(stage->bboxSelections(nullptr), Zen2dRect(-4, -4, 38, 38)) << "with their handles";

    // The function may delete any of the selected actors.
    stage->applyToSelections(
        [](ZenActor* actor, void* second) {
            // The call for b deletes a, which would be next. The walk must go on with c, for which
            // the comparison fails, so nothing more is removed.
            if (ZenActor* const selected = actor->getStage()->selection(1); selected == second)
                actor->getStage()->remove(selected, 1);
        },
        a);
    EXPECT_THAT(selectionOf(stage), ElementsAre(b, c));
    stage->deSelect();
    EXPECT_THAT(selectionOf(stage), IsEmpty());
    EXPECT_FALSE(b->isSelected());
}

TEST_F(ContentsTest, AFunctionMayCloseTheStageThatItIsAppliedTo)
{
    add();
    add();
    // The first call deletes the stage and both actors, so apply() must stop there and not go on
    // to the second one.
    stage->apply([](ZenActor* actor, void*) { delete actor->getStage(); }, nullptr);
    EXPECT_EQ(TestActor::alive, 0);
}

// A window of messages may close itself in this way when its last message is gone.
TEST_F(ContentsTest, AHookMayCloseTheStageThatBecomesEmpty)
{
    // Closes the stage from within the call that took its last actor, either directly or by
    // deleting the whole director. Nothing of the stage may be used after that.
    struct Closer : ZenStageHook {
        void contents() override
        {
            if (stage()->cardinal() == 0)
                program ? program->reset() : delete stage();
        }
        // The hook lies on the stack, so the closing stage must not delete it.
        unsigned long deletedByStage() const override { return 0; }
        std::unique_ptr<ZenDirector>* program = nullptr;
    };
    // Different ways to lose the last actor; each has to return properly although its stage is
    // gone.
    const std::pair<const char*, void (*)(ZenStage*)> cases[] = {
        {"one by one",
         [](ZenStage* closed) {
             // A copy, because the stage cannot be asked once the last of them is deleted.
             const std::vector<ZenActor*> actors = actorsOf(closed);
             for (ZenActor* actor : {actors[2], actors[1], actors[0]})
                 delete actor;
         }},
        {"emptied", [](ZenStage* closed) { closed->empty(1); }},
        {"a layer", [](ZenStage* closed) { closed->layer(0, 0)->empty(1); }},
        {"cut",
         [](ZenStage* closed) {
             closed->apply([](ZenActor* actor, void*) { actor->setSelected(1); }, nullptr);
             closed->cut();
         }},
    };
    for (const auto& [what, clear] : cases) {
        SCOPED_TRACE(what);
        ZenStage* const closed = openStage({500, 100, 100, 100});
        // A second director, so that deleting it leaves the fixture's own alone.
        auto other = std::make_unique<ZenDirector>("other");
        ZenStage* const last = new ZenStage(other.get(), {500, 100, 100, 100}, "Last", ZenOverrideRedirect, 1);
        for (ZenStage* window : {closed, last}) {
            for (int i = 0; i < 3; ++i)
                window->append(new TestActor(window->director(), {10 * i, 10, 20, 20}, "red"), 0);
            Closer hook;
            hook.program = window == last ? &other : nullptr;
            window->install(&hook);
            clear(window);
            // The closed stage must have let go of the hook, which outlives it.
            EXPECT_EQ(hook.stage(), nullptr);
            EXPECT_EQ(TestActor::alive, 0);
        }
    }
}

TEST_F(ContentsTest, NewActorsGetTheRoleOfTheirClass)
{
    // A role of the actor's own goes before the default of its class, and a default that names no
    // role gives none.
    const struct {
        const char* byDefault;
        ZenRole *own, *expected;
    } cases[] = {{"Button", nullptr, ZenGetRole("Button")},
                 {"Button", ZenGetRole("Toggle"), ZenGetRole("Toggle")},
                 {nullptr, nullptr, nullptr},
                 {"No such role", nullptr, nullptr}};
    for (const auto& [byDefault, own, expected] : cases) {
        TestActor* const actor = new TestActor(director.get(), {}, "red");
        actor->roleByDefault = byDefault;
        actor->setRole(own);
        // The default takes effect when the actor is put on a stage, so it has to be set before.
        stage->append(actor, 0);
        EXPECT_EQ(actor->getRole(), expected) << (byDefault ? byDefault : "none");
    }
}

TEST_F(ContentsTest, TheLowestActorOfANameIsFound)
{
    // The upper one is added first, so the answer depends on the layer and not on age.
    TestActor *const top = add(1), *const bottom = add();
    top->setName("ok");
    bottom->setName("ok");
    EXPECT_EQ(stage->object("ok"), bottom);
    // Names are compared with regard to case.
    EXPECT_EQ(stage->object("OK"), nullptr);
}

TEST(Closing, TheUsualExitCallbackEndsTheProgram)
{
    const auto close = [] {
        auto* const director = new ZenDirector("Test");
        auto* const window = new ZenStage(director, {100, 100, 300, 200}, "Test", 0, 1);
        window->onExit(new ZenExitCallback);
        window->handleQuit();
    };
    test::XServer::use();
    // Runs the function in a child process, since it is expected to end the process with code 0.
    EXPECT_EXIT(close(), testing::ExitedWithCode(0), "");
}

TEST_F(ContentsTest, ClosingTheWindowIsUpToTheExitCallback)
{
    struct Closer : ZenExitCallback {
        void exit(ZenStage* stage) override
        {
            // The stage holds this callback, so the callback has to survive its own call until it
            // returns.
            delete stage;
            ++calls; // the hook still exists, although only the deleted stage held it
        }
        int calls = 0;
    };
    add();
    bool asked = false;
    stage->onQuit([](ZenView*, void* data) { *static_cast<bool*>(data) = true; }, &asked);
    stage->handleQuit();
    // Without an exit callback the function is called and the stage stays open; it is used again
    // right below.
    EXPECT_TRUE(asked);
    stage->onExit(new Closer);
    stage->handleQuit();
    EXPECT_EQ(TestActor::alive, 0);
}

} // namespace
