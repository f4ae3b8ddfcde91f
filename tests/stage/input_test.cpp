/*
 * Sends events to a stage and checks who receives them: a producer, the actor that takes all
 * input, has the focus or lies under the pointer, or an accelerator. The actors share one role
 * that logs each event with its actor, so a test sends events, takes the log and compares the
 * order across actors. Most tests hand events straight to the stage; a few press real keys and
 * must wait for the server. Further tests let callbacks move the focus or delete actors, the stage
 * and the director while an event is being handled.
 */
#include "fixture.h"

#include <zen/accelerator.h>
#include <zen/producer.h>
#include <zen/role.h>
#include <zen/stage_layer.h>

#include <support/keyboard.h>
#include <support/pointer.h>

#include <functional>
#include <string>
#include <vector>

#include <X11/keysym.h>

namespace {

using Log = std::vector<std::pair<const ZenActor*, ZenEventType>>;

// One instance serves all actors of a test. It can run an action once, at a chosen type of event,
// to disturb the stage while it is handling input.
struct NotingRole : ZenRole {
    unsigned long input2d(ZenActor* actor, const ZenEvent& event, ZenStage*) override
    {
        // Logged before the action runs, because the action may delete the actor.
        log.emplace_back(actor, event.type);
        // The action is taken out before it is called, so events that it causes itself do not
        // start it again. A test can also tell from the empty member that it ran.
        if (event.type == actsOn && action)
            std::exchange(action, nullptr)();
        return answer;
    }
    const char* className() const override { return "Noting"; }
    // While this is 0, the stage reports entering and leaving but not the moves in between.
    unsigned long allowPointerMoved() const override { return motion; }

    Log take() { return std::exchange(log, {}); }

    Log log;
    // An answer of 1 marks the event as used; with 0 it goes on to the accelerators.
    unsigned long answer = 1, motion = 0;
    ZenEventType actsOn = ZenOtherEvent;
    std::function<void()> action;
};

// Counts in a variable of the test, so the number can still be read after the accelerator is
// deleted, and several accelerators may share one counter.
struct NotingAccelerator : ZenAccelerator {
    NotingAccelerator(ZenEventType type, unsigned short code, int& uses) : ZenAccelerator(type, code, 0), uses(uses) {}
    void input2d(ZenStage*, const ZenEvent&) override { ++uses; }

    int& uses;
};

class StageInputTest : public StageTest {
protected:
    TestActor* add(const Zen2dRect& rect)
    {
        TestActor* const box = addBox(rect);
        box->setRole(&role);
        return box;
    }

    // Does not pass through the server's queue: when it returns, the stage has handled the event
    // and the log is complete.
    void send(ZenEventType type, int x = 0, int y = 0, unsigned short code = 0, unsigned short modifiers = 0)
    {
        stage->handleInput(eventAt({x, y}, type, code, modifiers));
    }
    // 9 is the ASCII code of the tab character. A release alone is enough to move the focus.
    void tab(unsigned short modifiers = 0) { send(ZenKeyUp, 0, 0, 9, modifiers); }

    // Goes before the stage and the director of the base class, since members of a derived class
    // are destroyed first.
    NotingRole role;
};

TEST_F(StageInputTest, APressGivesTheFocusAndWithItWhatFollows)
{
    TestActor* const a = add({10, 10, 50, 50});
    TestActor* const b = add({100, 10, 50, 50});
    send(ZenButtonDown, 20, 20, 1);
    EXPECT_EQ(role.take(), (Log{{a, ZenFocusIn}, {a, ZenButtonDown}}));
    send(ZenButtonDragged, 120, 20);
    send(ZenButtonUp, 120, 20, 1);
    send(ZenKeyDown, 120, 20, 'x');
    // The pointer is over b by now, but a has the focus and keeps the drag, the release and the
    // key.
    EXPECT_EQ(role.take(), (Log{{a, ZenButtonDragged}, {a, ZenButtonUp}, {a, ZenKeyDown}}));
    send(ZenButtonDown, 120, 20, 1);
    EXPECT_EQ(role.take(), (Log{{a, ZenFocusOut}, {b, ZenFocusIn}, {b, ZenButtonDown}}));
    send(ZenMultiClick, 20, 20, 1);
    // Unlike a single press, a multiple click goes to the actor under the pointer without moving
    // the focus, which stays with b.
    EXPECT_EQ(role.take(), (Log{{a, ZenMultiClick}}));

    send(ZenButtonDown, 200, 150, 1); // there is no actor at this place
    EXPECT_EQ(stage->getFocus(), nullptr);
    send(ZenButtonUp, 120, 20, 1);
    // The release over b is not logged: b has lost the focus, and no actor took the press before
    // it.
    EXPECT_EQ(role.take(), (Log{{b, ZenFocusOut}}));
    send(ZenKeyDown, 20, 20, 'x'); // without a focus, the actor under the pointer gets the key
    EXPECT_EQ(role.take(), (Log{{a, ZenKeyDown}}));
}

// A button's own callback may make the button insensitive.
TEST_F(StageInputTest, AnActorInFocusThatIsPutToSleepGetsNoMoreKeys)
{
    TestActor* const actor = add({10, 10, 50, 50});
    int unused = 0;
    // Counts the keys that the actor does not get, which shows that they are passed on and not
    // lost.
    stage->add(new NotingAccelerator(ZenKeyDown, ' ', unused));
    stage->setFocus(actor);
    send(ZenKeyDown, 0, 0, ' ');
    role.take();
    actor->setSensitive(0);
    send(ZenKeyUp, 0, 0, ' '); // this release belongs to the press before
    EXPECT_EQ(role.take(), (Log{{actor, ZenKeyUp}}));
    send(ZenKeyDown, 0, 0, ' ');
    actor->setSensitive(1);
    actor->setVisible(0);
    send(ZenKeyDown, 0, 0, ' ');
    EXPECT_EQ(role.take(), Log());
    EXPECT_EQ(unused, 2);
    actor->setVisible(1);
    send(ZenKeyDown, 0, 0, ' ');
    // The key arrives without another setFocus(), so the actor had kept the focus while it was
    // insensitive and hidden.
    EXPECT_EQ(role.take(), (Log{{actor, ZenKeyDown}}));
}

TEST_F(StageInputTest, WithoutFocusAPressKeepsItsActorUntilTheRelease)
{
    TestActor* const a = add({10, 10, 50, 50});
    add({100, 10, 50, 50});
    // From here on a press no longer gives the focus, so the stage has to remember the pressed
    // actor in another way.
    stage->handleFocus(0);
    send(ZenButtonDown, 20, 20, 1);
    // A second button goes to the actor below it, but the drag and the release of the first button
    // still belong to a.
    send(ZenButtonDown, 120, 20, 2, ZenButton1);
    send(ZenButtonDragged, 120, 20);
    send(ZenButtonUp, 120, 20, 1);
    EXPECT_EQ(stage->getFocus(), nullptr);
    const Log log = role.take();
    ASSERT_EQ(log.size(), 4u);
    EXPECT_EQ(log[0].first, a);
    EXPECT_NE(log[1].first, a);
    EXPECT_EQ(log[2], std::make_pair(static_cast<const ZenActor*>(a), ZenButtonDragged));
    EXPECT_EQ(log[3], std::make_pair(static_cast<const ZenActor*>(a), ZenButtonUp));
}

TEST_F(StageInputTest, ThePointerEntersAndLeavesActors)
{
    TestActor* const a = add({10, 10, 50, 50});
    TestActor* const b = add({60, 10, 50, 50});
    send(ZenPointerMoved, 20, 20);
    send(ZenPointerMoved, 22, 20);
    // The second move stays within a and leaves no trace, because the role does not ask for moves.
    EXPECT_EQ(role.take(), (Log{{a, ZenEnterActor}}));
    role.motion = 1;
    send(ZenPointerMoved, 24, 20);
    EXPECT_EQ(role.take(), (Log{{a, ZenPointerMoved}}));
    send(ZenPointerMoved, 80, 20);
    // The move that crosses the border at x = 60 is reported as leaving and entering only,
    // although the role now asks for moves.
    EXPECT_EQ(role.take(), (Log{{a, ZenLeaveActor}, {b, ZenEnterActor}}));
    b->setSensitive(0);
    send(ZenPointerMoved, 82, 20);
    // b is told that the pointer has left although it is insensitive, so nothing that it began on
    // entering stays open.
    EXPECT_EQ(role.take(), (Log{{b, ZenLeaveActor}}));
}

TEST_F(StageInputTest, OneActorMayTakeAllInput)
{
    add({10, 10, 50, 50});
    TestActor* const taking = add({100, 10, 50, 50});
    stage->takeInput(taking);
    role.answer = 0;
    send(ZenPointerMoved, 20, 20);
    tab();
    // The pointer was over the other box, and Tab went to the actor as an ordinary key instead of
    // moving the focus.
    EXPECT_EQ(role.take(), (Log{{taking, ZenPointerMoved}, {taking, ZenKeyUp}}));
    stage->remove(taking, 1);
    send(ZenPointerMoved, 20, 20);
    // The stage must forget the removed actor; the move then reaches the box under the pointer.
    EXPECT_EQ(role.take().size(), 1u);
}

TEST_F(StageInputTest, TabGoesThroughTheActorsInTheOrderOfReading)
{
    // Added in another order than expected below, so that position decides: first by row, then
    // from left to right.
    TestActor* const last = add({10, 100, 20, 20});
    TestActor* const second = add({100, 10, 20, 20});
    TestActor* const first = add({10, 10, 20, 20});
    addBox({50, 10, 20, 20}); // this box has no role
    add({60, 10, 20, 20})->setSensitive(0);
    TestActor* const hidden = add({70, 10, 20, 20});
    // Hidden through its layer, not by its own setting; Tab has to look at both.
    hidden->setLayer(1);
    stage->layer(1, 0)->setVisible(0);

    // The fourth step goes round from the last actor to the first.
    for (TestActor* next : {first, second, last, first}) {
        tab();
        EXPECT_EQ(stage->getFocus(), next);
    }
    for (TestActor* next : {last, second, first}) {
        tab(ZenShiftModifier);
        EXPECT_EQ(stage->getFocus(), next);
    }
    stage->setFocus(nullptr);
    tab(ZenShiftModifier);
    // Without a focus there is nothing to go back from, and even the backward key starts at the
    // first actor.
    EXPECT_EQ(stage->getFocus(), first);
}

TEST_F(StageInputTest, TabAlsoPassesActorsAtTheSamePoint)
{
    // Two actors share a corner, so position alone cannot order them. Three steps must still reach
    // three different actors and not stay with one of the pair.
    std::set<ZenActor*> missed = {add({10, 10, 20, 20}), add({10, 10, 30, 30}), add({50, 10, 20, 20})};
    for (int i = 0; i < 3; ++i) {
        tab();
        missed.erase(stage->getFocus());
    }
    EXPECT_TRUE(missed.empty());
}

TEST_F(StageInputTest, RealKeysMoveTheFocus)
{
    TestActor* const a = add({10, 10, 50, 50});
    TestActor* const b = add({100, 10, 50, 50});
    TestActor* const c = add({200, 10, 50, 50});
    test::Pointer pointer;
    test::Keyboard keyboard;
    // The pointer rests in the window but on no actor, so the keys come to this stage and none of
    // the boxes takes them.
    pointer.move(stage->drawable(), 200, 150);
    for (TestActor* next : {a, b, c}) {
        keyboard.type(XK_Tab);
        EXPECT_TRUE(waitUntil([&] { return stage->getFocus() == next; }));
    }
    keyboard.type(XK_Tab, {XK_Shift_L});
    EXPECT_TRUE(waitUntil([&] { return stage->getFocus() == b; }));

    for (const unsigned long key : {XK_Shift_L, XK_Tab}) // the keys are also released in this order
        keyboard.press(key);
    for (const unsigned long key : {XK_Shift_L, XK_Tab})
        keyboard.release(key);
    // Waits for any change and compares afterwards, so that a step in the wrong direction is
    // reported at once.
    EXPECT_TRUE(waitUntil([&] { return stage->getFocus() != b; }));
    // Shift is already up when Tab is released, yet the focus goes back to a. A direction read at
    // the release would have led on to c.
    EXPECT_EQ(stage->getFocus(), a);
}

TEST_F(StageInputTest, AHeldTabGoesOnAndOn)
{
    TestActor* const a = add({10, 10, 50, 50});
    TestActor* const b = add({100, 10, 50, 50});
    TestActor* const c = add({200, 10, 50, 50});
    test::Pointer pointer;
    test::Keyboard keyboard;
    pointer.move(stage->drawable(), 200, 150);
    keyboard.press(XK_Tab);
    // There is a single press; the further steps come from the key repeat of the server.
    for (TestActor* next : {a, b, c, a})
        EXPECT_TRUE(waitUntil([&] { return stage->getFocus() == next; }));
}

TEST_F(StageInputTest, ARoleMayMoveTheFocusWhileItMoves)
{
    TestActor* const a = add({10, 10, 50, 50});
    TestActor* const b = add({100, 10, 50, 50});
    TestActor* const c = add({200, 10, 50, 50});
    stage->setFocus(a);
    role.take();
    role.actsOn = ZenFocusIn;
    role.action = [&] { stage->setFocus(c); };
    stage->setFocus(b);
    // The call with b is still under way when the action sets c, and it must not put b back when
    // it goes on.
    EXPECT_EQ(stage->getFocus(), c);
    EXPECT_EQ(role.take().back(), std::make_pair(static_cast<const ZenActor*>(b), ZenFocusOut));
}

// An actor's answer to an event may delete the actor itself, other actors and the window.
TEST_F(StageInputTest, CallbacksMayDeleteActorsAndTheStage)
{
    // Each case names the event during which something is deleted. The action gets the window, the
    // actor a that is used first and the actor b that is used next.
    const struct {
        const char* what;
        ZenEventType on;
        std::function<void(ZenStage*, TestActor*, TestActor*)> action;
    } cases[] = {
        {"the pressed one", ZenButtonDown, [](ZenStage*, TestActor* a, TestActor*) { delete a; }},
        {"itself in focus", ZenFocusIn, [](ZenStage*, TestActor* a, TestActor*) { delete a; }},
        {"the next in focus", ZenFocusOut, [](ZenStage*, TestActor*, TestActor* b) { delete b; }},
        {"the last in focus", ZenFocusOut, [](ZenStage*, TestActor* a, TestActor*) { delete a; }},
        {"the entered one", ZenLeaveActor, [](ZenStage*, TestActor*, TestActor* b) { delete b; }},
        {"all", ZenLeaveActor, [](ZenStage* window, TestActor*, TestActor*) { window->empty(1); }},
        {"the stage at a press", ZenButtonDown, [](ZenStage* window, TestActor*, TestActor*) { delete window; }},
        {"the stage in focus", ZenFocusIn, [](ZenStage* window, TestActor*, TestActor*) { delete window; }},
        {"the stage out of focus", ZenFocusOut, [](ZenStage* window, TestActor*, TestActor*) { delete window; }},
        {"the stage when entered", ZenEnterActor, [](ZenStage* window, TestActor*, TestActor*) { delete window; }},
        {"the stage when left", ZenLeaveActor, [](ZenStage* window, TestActor*, TestActor*) { delete window; }},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // Each case gets a stage of its own, since the one before may have been deleted.
        stage = openStage({500, 100, 200, 100});
        TestActor* const a = add({10, 10, 50, 50});
        TestActor* const b = add({100, 10, 50, 50});
        role.actsOn = c.on;
        role.action = [&, window = stage] { c.action(window, a, b); };
        // These steps cause each event named above: entering and pressing a, leaving it for b,
        // then pressing b, which takes the focus from a. The director is asked before each step
        // because the stage pointer may already be dangling.
        for (const auto& [type, x] : {std::pair(ZenPointerMoved, 20),
                                      {ZenButtonDown, 20},
                                      {ZenPointerMoved, 120},
                                      {ZenButtonDown, 120},
                                      {ZenButtonUp, 120}})
            if (director->findView(stage))
                send(type, x, 20, 1);
        // Shows that the deletion did take place, so a case cannot pass because its event never
        // came.
        EXPECT_EQ(role.action, nullptr);
        if (director->findView(stage))
            delete stage;
    }
    EXPECT_EQ(TestActor::alive, 0);
}

TEST_F(StageInputTest, TheDirectorMayGoWithinACallback)
{
    // The role is a member of the fixture and was not made with new, so it must not be deleted
    // that way.
    ZenRegisterRoleInstance(&role); // the director deletes roles that are not registered
    add({10, 10, 50, 50});
    role.actsOn = ZenButtonDown;
    // The director goes while handleInput() of its stage is still on the call stack.
    role.action = [this] { director.reset(); };
    send(ZenButtonDown, 20, 20, 1);
    EXPECT_EQ(director, nullptr);
}

TEST_F(StageInputTest, AcceleratorsGetWhatNobodyElseUses)
{
    add({10, 10, 50, 50});
    int presses = 0, keys = 0;
    stage->add(new NotingAccelerator(ZenButtonDown, 1, presses));
    stage->add(new NotingAccelerator(ZenKeyDown, 'x', keys));
    stage->add(new NotingAccelerator(ZenKeyDown, 'x', presses)); // the accelerator before this one takes the key
    send(ZenButtonDown, 20, 20, 1);
    EXPECT_EQ(presses, 0);
    role.answer = 0;
    send(ZenButtonDown, 20, 20, 1);
    send(ZenKeyDown, 0, 0, 'x');
    EXPECT_EQ(presses, 1);
    EXPECT_EQ(keys, 1);

    stage->deleteAccelerators(ZenKeyDown, 'y', 0);
    // A code of 0 stands for any code, so both accelerators for 'x' go, while the call with 'y'
    // above matched neither.
    stage->deleteAccelerators(ZenKeyDown, 0, 0);
    send(ZenKeyDown, 0, 0, 'x');
    send(ZenButtonDown, 20, 20, 1);
    // The count rises by one, from the mouse button. A remaining second accelerator for 'x' would
    // have made it 3.
    EXPECT_EQ(presses, 2);
    EXPECT_EQ(keys, 1);
    stage->removeAccelerators(1);
    send(ZenButtonDown, 20, 20, 1);
    EXPECT_EQ(presses, 2);
}

TEST_F(StageInputTest, AProducerComesBeforeTheActors)
{
    struct Editor : ZenProducer {
        explicit Editor(ZenStage* stage) : ZenProducer(stage, nullptr) {}
        // Uses presses and lets everything else pass, so both ways out of the producer are tested.
        unsigned long input2d(const ZenEvent& event) override { return event.type == ZenButtonDown; }
    } editor(stage);
    TestActor* const actor = add({10, 10, 50, 50});
    int uses = 0;
    stage->add(new NotingAccelerator(ZenButtonDown, 1, uses));
    stage->add(new NotingAccelerator(ZenButtonUp, 1, uses));
    stage->setProducer(&editor);
    send(ZenButtonDown, 20, 20, 1);
    EXPECT_EQ(uses, 0);
    send(ZenButtonUp, 20, 20, 1);
    // What the producer refuses goes to the accelerators, not to the actor, whose log stays empty
    // to the end.
    EXPECT_EQ(uses, 1);
    send(ZenPointerMoved, 20, 20);
    // The stage still keeps track of the actor under the pointer, although its role hears nothing.
    EXPECT_EQ(stage->getHighlighted(), actor);
    EXPECT_TRUE(role.log.empty());
    stage->setCursor(director->cursor("wait"));
    send(ZenLeaveWindow, 400, 20);
    EXPECT_EQ(stage->getHighlighted(), nullptr);
    EXPECT_EQ(stage->cursor(), nullptr);
}

} // namespace
