/*
 * Checks what a stage tells its hooks and callbacks, and in which order. Hooks are told of
 * drawing, changed contents and resizing, and a batch of changes is told once, when it ends.
 * Callbacks are found by name, with the latest registration hiding earlier ones. Several tests
 * delete a hook, a callback or the stage from inside a call, to check that the stage copes with
 * it. The last test follows the highlight, which is shared by the stages of one director.
 */
#include "fixture.h"

#include <zen/hooks.h>
#include <zen/role.h>
#include <zen/table.h>

#include <gmock/gmock.h>

#include <functional>

namespace {

// Counts the calls, then runs the action, if there is one. An action may delete the stage, so
// nothing is done after it.
struct CountingHook : ZenStageHook {
    void contents() override
    {
        ++changes;
        if (action)
            action();
    }
    void beforeDraw(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) override { ++draws; }
    // The hook belongs to the test, often as a local variable, so the stage must not delete it.
    unsigned long deletedByStage() const override { return 0; }

    int changes = 0, draws = 0;
    std::function<void()> action;
};

TEST_F(StageTest, HooksHearOfChangesAsLongAsTheyAreInstalled)
{
    CountingHook hook;
    stage->install(&hook);
    // Installing the same hook again must not make it hear things twice, as the counts of 1 below
    // show.
    stage->install(&hook);
    ZenActor* const actor = addBox({0, 0, 10, 10});
    EXPECT_EQ(hook.changes, 1);
    EXPECT_EQ(hook.draws, 1);

    // This is a global switch, so it is put back right after the one drawing that the hook must
    // not hear of.
    ZenAllowHooksUpdated = 0;
    stage->drawAll(nullptr, 1);
    ZenAllowHooksUpdated = 1;
    EXPECT_EQ(hook.draws, 1);

    stage->remove(&hook);
    stage->remove(actor, 1);
    EXPECT_EQ(hook.changes, 1);
}

TEST_F(StageTest, ManyChangesOfOneBatchAreToldOnce)
{
    CountingHook hook;
    stage->install(&hook);
    // The plus signs turn both lambdas into function pointers of the same type, which the list
    // needs.
    for (const auto end :
         {+[](ZenStage* stage) { stage->flushDrawing(1); }, +[](ZenStage* stage) { stage->abortDrawing(); }}) {
        hook.changes = 0;
        stage->beginDrawing();
        ZenActor* const first = addBox({0, 0, 10, 10});
        addBox({20, 0, 10, 10})->setVisible(0);
        stage->remove(first, 1);
        // Two actors have been added, one hidden and one removed, but nothing is told before the
        // batch ends, whether by flushing or by aborting.
        EXPECT_EQ(hook.changes, 0);
        end(stage);
        EXPECT_EQ(hook.changes, 1);
    }
    stage->remove(&hook);
}

// The application may also switch redraws off.
TEST_F(StageTest, ADragIsToldWhenTheActorHasMoved)
{
    TestActor* const box = addBox({10, 10, 20, 20});
    Zen2dRect told;
    CountingHook hook;
    // Notes where the box is at the moment of the call. Had the hook been told before the move,
    // this would differ from the final rectangle.
    hook.action = [&] { told = box->rect; };
    stage->install(&hook);
    ZenMoveRole role;
    for (const unsigned long off : {0, 1}) {
        hook.changes = 0;
        ZenForgetUpdateDrawing(off);
        role.validate2d(box, stage, {30, 0});
        ZenForgetUpdateDrawing(0);
        EXPECT_EQ(told, box->rect);
        EXPECT_EQ(hook.changes, 1);
    }
}

TEST_F(StageTest, AHookIsToldEachStepOfADrawing)
{
    // Writes one word for each call, so that a single comparison checks both which calls came and
    // their order.
    struct Log : ZenStageHook {
        void beforeDraw(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) override { text += "before "; }
        void afterDraw(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) override { text += "after "; }
        void afterCopy(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) override { text += "copied "; }
        void invalidateActorCall(const ZenActor* actor) override { text += actor->getName() + std::string(" "); }
        void contents() override { text += "contents "; }
        void stageResized() override { text += "resized "; }
        unsigned long deletedByStage() const override { return 0; }
        std::string text;
    } log;
    TestActor* const actor = addBox({10, 10, 20, 20});
    actor->setName("box");
    // The order of the cases matters: double buffering stays on once it is set, so hiding the
    // actor in the last case ends with a copy, while the first case has none.
    const struct {
        std::function<void()> action;
        const char* log;
    } cases[] = {
        {[&] { actor->setSensitive(0); }, "box box before after "}, // the old place and the new one
        {[&] { stage->drawAll(nullptr, 1); }, "before after "},
        {[&] {
             stage->bufferedDraw({0, 0, 50, 50});
         },
         "before after copied "},
        {[&] {
             stage->handleResize(stage->bbox(), {100, 100, 400, 200});
         },
         "contents resized "},
        {[&] { stage->useDoubleBuffer(1); }, "before after copied "},
        {[&] { actor->setVisible(0); }, "box before after copied contents "},
    };
    stage->install(&log);
    for (const auto& c : cases) {
        log.text.clear();
        c.action();
        EXPECT_EQ(log.text, c.log);
    }
}

TEST_F(StageTest, AHookHasOneStage)
{
    ZenStage* const other = openStage({500, 100, 100, 100});
    CountingHook hook;
    stage->install(&hook);
    other->install(&hook);
    EXPECT_EQ(messages(), "ZenStage::install : Can't connect the same hook object twice.\n");
    // The hook was refused by this stage, so removing it here must leave its tie to the first
    // stage intact.
    other->remove(&hook);
    EXPECT_EQ(hook.stage(), stage);

    // Static, because a local class can't use the automatic variables of the function around it.
    static int living = 0;
    struct Owned : ZenStageHook {
        Owned() { ++living; }
        ~Owned() override { --living; }
    };
    // This hook doesn't override deletedByStage(), so the stage owns it and deletes it. The other
    // hook survives the stage and merely loses its pointer to it.
    stage->install(new Owned);
    EXPECT_EQ(living, 1);
    delete stage;
    EXPECT_EQ(living, 0) << "the usual one belongs to its stage";
    EXPECT_EQ(hook.stage(), nullptr);
}

TEST_F(StageTest, HooksMayRemoveEachOtherAndCloseTheStage)
{
    CountingHook first, third;
    auto* const second = new CountingHook;
    for (CountingHook* hook : {&first, second, &third})
        stage->install(hook);
    // The second hook would be next in line when the first one deletes it. The third must still be
    // told.
    first.action = [&] { delete second; };
    stage->contentsChanged();
    EXPECT_EQ(third.changes, 1);

    first.action = [&] { delete stage; };
    stage->contentsChanged();
    // Still 1: once the first hook has deleted the stage, the remaining hooks are not called any
    // more.
    EXPECT_EQ(third.changes, 1);
}

// Adds its name to the string when called, and a tilde with its name when destroyed, so the string
// shows the order of both. The string must outlive the recorder.
struct Recorder : ZenCallback {
    Recorder(std::string& calls, char name) : calls(calls), name(name) {}
    ~Recorder() override { calls += '~', calls += name; }
    unsigned long activate(ZenActor*) override
    {
        if (action)
            action();
        // This comes after the action, which may have removed the callback from the stage. The
        // object must therefore live until activate() has returned.
        calls += name;
        return static_cast<unsigned long>(name);
    }

    std::string& calls;
    char name;
    std::function<void()> action;
};

TEST_F(StageTest, ACallbackNameMeansWhatWasRegisteredLast)
{
    std::string calls;
    TestActor* const actor = addBox({0, 0, 10, 10});
    // With 1 the key is created if it is missing; with 0, as further down, it is only looked up.
    actor->setCallbackName(ZenGetKey("ok", 1));
    // Clears the string first, so that it holds just what happened since the latest call.
    const auto call = [&] {
        calls.clear();
        return stage->callCallback(actor);
    };
    EXPECT_EQ(call(), 0ul);
    actor->setCallback(new Recorder(calls, 'o')); // a callback of the actor's own
    EXPECT_EQ(call(), 'o');
    stage->registerCallback("ok", new Recorder(calls, 'a'));
    stage->registerCallback("ok", new Recorder(calls, 'b'));
    // A callback registered under the name goes before the actor's own one, and the later
    // registration before the earlier.
    EXPECT_EQ(call(), 'b');

    stage->registerCallback("ok", nullptr);
    // The first letter is from the call above, the rest from the destruction of that recorder. The
    // null callback takes its place and still hides the earlier one, so the actor's own is called
    // until the name is removed once.
    EXPECT_EQ(calls, "b~b");
    EXPECT_EQ(call(), 'o');
    EXPECT_EQ(stage->removeCallback("ok"), 1ul);
    EXPECT_EQ(call(), 'a') << "what was hidden is back";

    static_cast<Recorder*>(stage->getCallback("ok"))->action = [&] { stage->removeCallback("ok"); };
    EXPECT_EQ(call(), 'a');
    EXPECT_EQ(calls, "a~a") << "it was still there while it ran";
    EXPECT_EQ(stage->removeCallback("ok"), 0ul);
    EXPECT_EQ(stage->removeCallback("never heard of"), 0ul);
    // Trying to remove an unknown name must not create a key for it.
    EXPECT_EQ(ZenGetKey("never heard of", 0), nullptr);
    // Done before the string is cleared, so that nothing the actor's own callback writes can mix
    // with what is expected at the end.
    stage->remove(actor, 1);

    calls.clear();
    stage->registerCallback("ok", new Recorder(calls, 'c'));
    delete stage;
    EXPECT_EQ(calls, "~c") << "it goes with its window";
}

TEST_F(StageTest, OnlyOneActorOfADirectorIsHighlighted)
{
    ZenStage* const other = openStage({500, 100, 100, 100});
    TestActor *const a = addBox({0, 0, 10, 10}), *const b = addBox({20, 0, 10, 10});
    TestActor* const c = new TestActor(director.get(), {0, 0, 10, 10}, "red");
    other->append(c, 0);
    for (ZenActor* actor : {a, b, c})
        actor->allowHighlight(1);
    // Lists the highlighted actors of both stages, so a second highlight left behind anywhere
    // would show as an extra letter.
    const auto highlighted = [&] {
        return std::string(a->isHighlighted() ? "a" : "") + (b->isHighlighted() ? "b" : "") +
               (c->isHighlighted() ? "c" : "");
    };
    stage->setHighlighted({}, a);
    EXPECT_EQ(highlighted(), "a");
    stage->setHighlighted({}, b);
    EXPECT_EQ(highlighted(), "b");
    a->setSensitive(0);
    stage->setHighlighted({}, a);
    // An insensitive actor can't take the highlight, and the attempt leaves it where it was.
    EXPECT_EQ(highlighted(), "b");
    other->setHighlighted({}, c);
    EXPECT_EQ(highlighted(), "c");
    stage->handleHighlight(0);
    stage->setHighlighted({}, b);
    // With highlighting switched off for this stage, the request highlights nothing here, and the
    // actor in the other window loses its highlight too.
    EXPECT_EQ(highlighted(), "");
    other->setHighlighted({}, c);
    delete other;
    // The director must not keep a pointer to the deleted stage.
    EXPECT_EQ(director->highlightedStage(), nullptr);
}

} // namespace
