/*
 * Works the ready-made roles with gestures of pointer and keyboard and checks what they do to
 * actors: callbacks called, inversion, new rectangles and the pixels left in the window. A test
 * gives a box a role, presses, drags and releases, then compares. The tests of outlines take
 * pictures of the whole window, since a line drawn once too often would remain somewhere. The last
 * tests deal with the lifetime of roles, which actors in several windows may share and which can
 * be registered under a name.
 */
#include "gestures.h"

#include <zen/grid.h>
#include <zen/role.h>

#include <support/xserver.h>

#include <functional>
#include <memory>

#include <X11/XKBlib.h>
#include <X11/keysym.h>

namespace {

// Lets a test give any lambda to an actor as its callback.
struct Action : ZenCallback {
    explicit Action(std::function<void()> action) : action(std::move(action)) {}
    unsigned long activate(ZenActor*) override
    {
        // The action may delete the actor that is being activated, so neither the actor nor a
        // member is used after it.
        action();
        return 1;
    }
    std::function<void()> action;
};

class RoleTest : public GestureTest {
protected:
    // All boxes made here count in the same variable, so a test sees that something was pressed,
    // but not which box.
    TestActor* add(const Zen2dRect& rect, const char* role)
    {
        TestActor* const box = addBox(rect);
        box->setRole(role);
        box->setCallback(new Action([this] { ++calls; }));
        return box;
    }

    int calls = 0;
};

TEST_F(RoleTest, ButtonsAndTogglesAnswerWhereTheyAreLeftAndEntered)
{
    // The number is how often one gesture calls the callback. The key gestures first move the
    // pointer onto the box, because without a focus keys go to the actor below it.
    const struct {
        const char* what;
        std::function<void()> gesture;
        int calls;
    } cases[] = {
        {"a click", [&] { press(20, 20), release(); }, 1},
        {"off and back", [&] { press(20, 20), drag(100, 20), drag(30, 30), release(); }, 1},
        {"let go elsewhere", [&] { press(20, 20), drag(100, 20), release(); }, 0},
        {"another mouse button", [&] { press(20, 20, 3), release(3); }, 0},
        {"space", [&] { drag(20, 20), type(XK_space); }, 1},
        {"return", [&] { drag(20, 20), type(XK_Return); }, 1},
        {"another key", [&] { drag(20, 20), type(XK_a); }, 0},
    };
    for (const char* role : {"Button", "Toggle"}) {
        for (const auto& c : cases) {
            SCOPED_TRACE(std::string(role) + ", " + c.what);
            TestActor* const box = add({10, 10, 50, 50}, role);
            calls = 0;
            c.gesture();
            EXPECT_EQ(calls, c.calls);
            // After one effective gesture a toggle stays inverted and a button does not. The name
            // is compared as a string, since comparing two char pointers would compare addresses.
            EXPECT_EQ(box->isInverted(), role == std::string("Toggle") && c.calls);
            // The same gesture again switches a toggle back and doubles the count.
            c.gesture();
            EXPECT_EQ(calls, 2 * c.calls);
            EXPECT_FALSE(box->isInverted());
            stage->remove(box, 1);
        }
    }
}

TEST_F(RoleTest, APressedButtonIsInvertedUnderThePointer)
{
    const TestActor* const box = add({10, 10, 50, 50}, "Button");
    press(20, 20);
    EXPECT_TRUE(box->isInverted());
    // The inversion shows whether letting go now would count, so it ends outside the box and comes
    // back inside.
    drag(100, 20);
    EXPECT_FALSE(box->isInverted());
    drag(20, 20);
    EXPECT_TRUE(box->isInverted());
    release();
    EXPECT_FALSE(box->isInverted());
}

TEST_F(RoleTest, AKeyThatIsReleasedElsewherePressesNothing)
{
    const TestActor* const first = add({10, 10, 50, 50}, "Button");
    const TestActor* const second = add({100, 10, 50, 50}, "Button");

    // No mouse button is held, so this only moves the pointer.
    drag(20, 20);
    hold(XK_space);
    EXPECT_TRUE(first->isInverted());
    drag(120, 20);
    letGo(XK_space);
    EXPECT_EQ(calls, 0) << "without a focus the keys go where the pointer is";
    // The release went to the other button, so the first one must notice by itself that its press
    // is over.
    EXPECT_FALSE(first->isInverted());

    type(XK_Tab);
    ASSERT_EQ(stage->getFocus(), first);
    hold(XK_space);
    drag(200, 20);
    EXPECT_TRUE(first->isInverted()) << "in focus it need not be under the pointer";
    // Moves the focus while the space key is still down. The second button then gets a release
    // without having seen the press, and must not count it.
    type(XK_Tab);
    ASSERT_EQ(stage->getFocus(), second);
    letGo(XK_space);
    EXPECT_EQ(calls, 0);
    EXPECT_FALSE(first->isInverted());
    EXPECT_FALSE(second->isInverted());
}

TEST_F(RoleTest, AHeldKeyPressesAButtonOnce)
{
    Display* const server = test::XServer::connection();
    // The repeat rate belongs to the whole server, so it is saved here and put back at the end.
    // One millisecond for delay and interval makes repeats come at once.
    unsigned int delay, interval;
    XkbGetAutoRepeatRate(server, XkbUseCoreKbd, &delay, &interval);
    XkbSetAutoRepeatRate(server, XkbUseCoreKbd, 1, 1);
    int presses = 0;
    // Counts the key presses that reach the stage, repeats included, to show that the key really
    // was repeated.
    stage->onInput(
        [](ZenView*, const ZenEvent& event, void* count) { *static_cast<int*>(count) += event.type == ZenKeyDown; },
        &presses);
    add({10, 10, 50, 50}, "Button");
    drag(20, 20);
    hold(XK_space);
    EXPECT_TRUE(waitUntil([&] { return presses > 3; }));
    // Nothing is called while the key is held; the release makes the one call.
    EXPECT_EQ(calls, 0);
    letGo(XK_space);
    EXPECT_EQ(calls, 1);
    XkbSetAutoRepeatRate(server, XkbUseCoreKbd, delay, interval);
}

TEST_F(RoleTest, ACallbackMayDeleteTheButtonAndItsWindow)
{
    for (const char* role : {"Button", "Toggle"}) {
        TestActor* const box = add({10, 10, 50, 50}, role);
        // Replaces the counting callback, so the box is deleted while its own role is still
        // handling the release.
        box->setCallback(new Action([&] { delete box; }));
        press(20, 20);
        release();
        EXPECT_EQ(TestActor::alive, 0);

        ZenStage* const other = openStage({500, 100, 100, 100});
        TestActor* const closing = new TestActor(director.get(), {10, 10, 50, 50}, "red");
        other->append(closing, 0);
        closing->setRole(role);
        closing->setCallback(new Action([&] { delete other; }));
        // The gestures of the fixture are meant for its own stage, so the pointer is placed in the
        // other window by hand.
        pointer.move(other->drawable(), 20, 20);
        pointer.click();
        dispatch();
        // The pointer is only looked up and not followed, since the window should be gone.
        EXPECT_FALSE(director->findView(other));
    }
    TestActor* const quit = add({10, 10, 50, 50}, "Button");
    quit->setCallback(new Action([this] { director.reset(); }));
    pointer.move(stage->drawable(), 20, 20);
    pointer.click();
    EXPECT_TRUE(waitUntil([this] { return !director; }));
}

TEST_F(RoleTest, MovesActorsByDragging)
{
    const auto outline = std::make_unique<ZenMoveRole>();
    // Now only an outline follows the pointer, and the actor itself moves at the release.
    outline->direct = 0;
    // The pointer goes from (20, 20) to (55, 32), so by 35 and 12, and a box at 10 comes to 45 and
    // 22. A grid of 20 turns this into 40 and 20, which gives 50 and 30. At half size the way
    // counts double, 70 and 24, which gives 80 and 34.
    const struct {
        const char* what;
        ZenRole* role;
        int gridStep;
        float zoom;
        Zen2dRect expected;
    } cases[] = {
        {"directly", ZenGetRole("Move"), 0, 1, {45, 22, 50, 50}},
        {"by its outline", outline.get(), 0, 1, {45, 22, 50, 50}},
        {"along a grid", ZenGetRole("Move"), 20, 1, {50, 30, 50, 50}},
        {"in a zoomed window", outline.get(), 0, 0.5f, {80, 34, 50, 50}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        if (c.gridStep)
            stage->setGrid(new ZenStageGrid(director->defaultMakeUp(), {}, c.gridStep, c.gridStep, 0, 1, 1, 1));
        if (c.zoom != 1)
            stage->zoom({0, 0}, c.zoom, c.zoom);
        TestActor* const box = addBox({10, 10, 50, 50});
        box->setRole(c.role);
        press(20, 20);
        drag(90, 25);
        drag(55, 32);
        // In the middle of the drag, the box is still at its old place exactly if its role moves
        // an outline.
        EXPECT_EQ(box->rect == Zen2dRect(10, 10, 50, 50), c.role == outline.get());
        release();
        EXPECT_EQ(box->rect, c.expected);
        // After the release the pointer no longer takes the box along.
        drag(100, 100);
        EXPECT_EQ(box->rect, c.expected);

        box->setMoveable(0);
        // This point lies on the box in each case; in the zoomed window it stands for (100, 60).
        press(50, 30);
        drag(100, 100);
        release();
        EXPECT_EQ(box->rect, c.expected);
        stage->remove(box, 1);
        // The grid and the zoom would otherwise last into the next case.
        stage->setGrid(nullptr);
        stage->toStage(nullptr);
    }
}

// Outlines that follow a drag are drawn with exclusive or, so drawing them twice erases them.
TEST_F(RoleTest, OutlinesLeaveNothingBehind)
{
    const auto move = std::make_unique<ZenMoveRole>();
    move->direct = 0;
    for (ZenRole* role : {static_cast<ZenRole*>(move.get()), ZenGetRole("Reshape")}) {
        SCOPED_TRACE(role->className());
        const int button = role->buttons;
        TestActor *const box = addBox({10, 10, 50, 50}), *const next = addBox({150, 100, 20, 20});
        for (TestActor* actor : {box, next})
            actor->setRole(role);
        const auto before = picture();

        press(20, 20, button);
        // Already taken with the button down, as a press may change the window before anything is
        // dragged.
        const auto pressed = picture();
        drag(90, 90);
        EXPECT_NE(picture(), pressed);
        drag(20, 20);
        EXPECT_EQ(picture(), pressed);
        drag(90, 90);
        type(XK_Tab); // the other actor gets the focus and with it the rest of the drag
        drag(100, 100);
        release(button);
        // The first picture was taken without a focus, so the focus must go before the comparison.
        stage->setFocus(nullptr);
        EXPECT_EQ(picture(), before);

        press(20, 20, button);
        drag(90, 90);
        releaseWhileHidden(button);
        stage->setFocus(nullptr);
        // The window has been hidden and is drawn again only when the server asks for it, so this
        // has to wait.
        EXPECT_TRUE(waitUntil([&] { return picture() == before; }));
        // Getting the rest of a drag that began elsewhere must not move or reshape this actor.
        EXPECT_EQ(next->rect, Zen2dRect(150, 100, 20, 20));
        // The exclusive or of the outline must not stay behind in the actor's own make-up.
        EXPECT_EQ(box->makeUp()->mode(), ZenDrawCopy);
        stage->empty(1);
    }
}

TEST_F(RoleTest, OutlinesStayWholeWhateverChangesBelowThem)
{
    const auto move = std::make_unique<ZenMoveRole>();
    move->direct = 0;
    // Set anew for each case; the lambdas below hold references to these variables and so use the
    // actors of the current case.
    TestActor *box, *clock;
    // Changes the colour with update drawing switched off, so the actor and what the window shows
    // may differ for a while.
    const auto paintQuietly = [&](const char* colour) {
        ZenForgetUpdateDrawing(1);
        box->setForeground(director->color(colour, 0));
        ZenForgetUpdateDrawing(0);
    };
    const std::pair<const char*, std::function<void()>> changes[] = {
        {"a redraw", [&] { clock->invert(); }},
        {"a redraw that erases nothing", [&] { stage->draw(clock, 0); }},
        {"a batch that stays open", [&] { stage->beginDrawing(), clock->invert(); }},
        {"the actor itself", [&] { box->setForeground(director->color("blue", 0)); }},
        {"the actor itself for a moment", [&] { paintQuietly("blue"), clock->invert(), paintQuietly("red"); }},
        {"another view", [&] { stage->zoom({}, 0.5f, 0.5f); }},
        {"the actor is deleted", [&] { delete box; }},
        {"the actor leaves", [&] { stage->remove(box, 0), stage->append(box, 0); }},
    };
    for (ZenRole* role : {static_cast<ZenRole*>(move.get()), ZenGetRole("Reshape")}) {
        for (const auto& [what, change] : changes) {
            SCOPED_TRACE(std::string(role->className()) + ", " + what);
            box = addBox({10, 10, 50, 50}), clock = addBox({60, 60, 50, 50}, "green");
            box->setRole(role);
            press(20, 20, role->buttons);
            // A moved outline now starts at (65, 75) and so lies across the second box, which is
            // what most of the changes redraw.
            drag(75, 85);
            change();
            drag(80, 90);
            drag(20, 21);
            // One of the changes opens a batch and leaves it open; its drawing has to reach the
            // window before the pictures are compared.
            if (stage->isDrawing())
                stage->flushDrawing(1);
            release(role->buttons);
            stage->setFocus(nullptr);
            // Kept before the full redraw, which would wipe out any traces of the outline.
            const auto shown = picture();
            stage->drawAll(nullptr, 1);
            EXPECT_EQ(shown, picture());
            stage->empty(1);
            stage->toStage(nullptr);
        }
    }
}

// The distance from the centre to the pointer becomes half of the new size. The centre is (35,
// 25), and (55, 45) is 20 away in both directions, so the box becomes 40 by 40 and starts at (15,
// 5).
TEST_F(RoleTest, ReshapesActorsAroundTheirCentres)
{
    TestActor* const box = add({10, 10, 50, 30}, "Reshape");
    press(15, 15, 2);
    drag(55, 45);
    release(2);
    EXPECT_EQ(box->rect, Zen2dRect(15, 5, 40, 40));
    // Exactly on the centre, where both distances are 0 and the box would get no size at all.
    press(35, 25, 2);
    release(2);
    EXPECT_EQ(box->rect, Zen2dRect(15, 5, 40, 40)) << "a click on the centre does not make it vanish";
    stage->zoom({0, 0}, 2, 2);
    press(40, 40, 2);
    // At double size this is (65, 30) on the stage, 30 and 5 from the centre, which gives 60 by
    // 10.
    drag(130, 60);
    release(2);
    EXPECT_EQ(box->rect, Zen2dRect(5, 20, 60, 10));
}

// Counts its living instances in a variable of the test. The name is kept as a bare pointer, so it
// has to outlive the role; the tests pass literals.
struct OwnRole : ZenRole {
    explicit OwnRole(const char* name, int& alive) : name(name), alive(alive) { ++alive; }
    ~OwnRole() override { --alive; }
    const char* className() const override { return name; }

    const char* name;
    int& alive;
};

TEST_F(RoleTest, HooksHearOfWhatTheUserMovesAndReshapes)
{
    struct Hook : ZenStageHook {
        void contents() override { ++changes; }
        // The hook is a local variable, so the stage must not delete it.
        unsigned long deletedByStage() const override { return 0; }
        int changes = 0;
    } hook;
    TestActor* const box = addBox({10, 10, 50, 50});
    stage->install(&hook);
    for (const char* name : {"Move", "Reshape"}) {
        ZenRole* const role = ZenGetRole(name);
        box->setRole(role);
        hook.changes = 0;
        press(20, 20, role->buttons);
        drag(30, 30);
        release(role->buttons);
        // One report for the whole gesture, not one for each step of the drag.
        EXPECT_EQ(hook.changes, 1) << name;
    }
}

TEST_F(RoleTest, ADeletedRoleIsTakenFromAllWhoHaveIt)
{
    int alive = 0;
    ZenStage* const other = openStage({500, 100, 100, 100});
    auto* const role = new OwnRole("Own", alive);
    // Only now can setRole() find the role by its name.
    ZenRegisterRoleInstance(role);
    TestActor *const a = add({10, 10, 50, 50}, "Own"), *const b = add({100, 10, 50, 50}, "Button");
    TestActor* const c = new TestActor(director.get(), {10, 10, 50, 50}, "red");
    // An actor in a second window, since the deleted role has to be taken from the actors of all
    // stages and not just of one.
    other->append(c, 0);
    c->setRole("Own");
    ASSERT_EQ(c->getRole(), role);
    delete role;
    EXPECT_EQ(a->getRole(), nullptr);
    EXPECT_EQ(c->getRole(), nullptr);
    EXPECT_EQ(b->getRole(), ZenGetRole("Button"));
    EXPECT_EQ(ZenGetRole("Own"), nullptr);
}

TEST_F(RoleTest, ADirectorTakesRolesAlongThatNobodyElseCanFind)
{
    int alive = 0;
    // Only this actor knows the role, so it has to go together with the director.
    addBox({10, 10, 50, 50})->setRole(new OwnRole("Unregistered", alive));
    auto* const registered = new OwnRole("Registered", alive);
    ZenRegisterRoleInstance(registered);
    addBox({10, 10, 50, 50})->setRole(registered);
    director.reset();
    // The unregistered role is gone. The registered one remains, because it can still be found by
    // its name.
    EXPECT_EQ(alive, 1);
    EXPECT_EQ(ZenGetRole("Registered"), registered);
    // The director left this one alone, so the test deletes it and thereby also frees its name.
    delete registered;
}

} // namespace
