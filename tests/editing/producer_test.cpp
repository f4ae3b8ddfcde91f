/*
 * Checks how a stage changes from one mode to another and what happens when modes, callbacks or
 * windows delete each other on the way. A test mode writes each press, abort and init into a log
 * owned by the fixture, and a hook on the stage adds the changes it is told of. Tests install or
 * push modes, send events and compare the log, so both the calls and their order count. Callbacks
 * can be given an action that runs once, in the middle of the change that called them.
 */
#include <stage/picture.h>

#include <support/pointer.h>

#include <zen/scene.h>

#include <gmock/gmock.h>

#include <string>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ProducerTest : public PictureTest {
protected:
    ProducerTest() : hook(*this) { stage->install(&hook); }

    // Empties the log too, so the next expectation covers just what happens after this call.
    std::vector<std::string> take() { return std::exchange(log, {}); }

    // Notes its calls, and may act during a press.
    class Mode : public ZenProducer {
    public:
        Mode(ProducerTest& test, const char* name, ZenProducer* previous = nullptr) :
            ZenProducer(test.stage, previous), m_test(test), m_name(name)
        {
        }

        // Counts every event as used. After an action that deletes this mode, nothing here touches
        // a member again.
        unsigned long input2d(const ZenEvent& event) override
        {
            if (event.type == ZenButtonDown)
                note("press", onPress);
            return 1;
        }
        void abort() override { note("abort", onAbort); }
        void init() override { note("init", onInit); }
        // While the destructor of the base class runs, this override is no longer in effect and
        // the name of the base class is used. That is why the log says "Producer -> none" when a
        // mode in use is deleted.
        const char* className() const override { return m_name; }

        std::function<void()> onPress, onAbort, onInit;

    private:
        // The entry is written first, so it comes before whatever the action causes. The action is
        // moved into a local variable: it runs once, and it stays alive even if it deletes the
        // mode that held it.
        void note(const char* what, std::function<void()>& action)
        {
            m_test.log.push_back(std::string(m_name) + ' ' + what);
            if (const auto once = std::exchange(action, nullptr))
                once();
        }

        ProducerTest& m_test;
        const char* m_name;
    };

    struct Hook : ZenStageHook {
        explicit Hook(ProducerTest& test) : test(test) {}
        void producer(ZenProducer* now, ZenProducer* before) override
        {
            const auto name = [](const ZenProducer* producer) { return producer ? producer->className() : "none"; };
            test.log.push_back(std::string(name(before)) + " -> " + name(now));
        }
        // The hook is a member of the fixture, so the stage must not delete it.
        unsigned long deletedByStage() const override { return 0; }

        ProducerTest& test;
    } hook;
    std::vector<std::string> log;
};

TEST_F(ProducerTest, AModeEndsAndTheOneBeforeItGoesOn)
{
    auto *const select = new Mode(*this, "Select"), *const link = new Mode(*this, "Link");
    TestActor* const actor = addBox({10, 10, 50, 50});
    stage->setFocus(actor);
    stage->setProducer(select);
    // A mode is initialised before the hook hears of the change.
    EXPECT_THAT(take(), ElementsAre("Select init", "none -> Select"));
    EXPECT_EQ(stage->getFocus(), nullptr);
    // Installing the mode that is already in use must not abort or initialise it again.
    stage->setProducer(select);
    EXPECT_THAT(take(), IsEmpty());

    stage->pushProducer(link);
    // Pushing aborts the mode in use, but neither calls init of the new one nor tells the hook.
    EXPECT_THAT(take(), ElementsAre("Select abort"));
    // The mode must not become its own predecessor here, or callPrevious() below would not lead
    // back to the first one.
    stage->pushProducer(link); // as if the user chose the same mode again in a menu
    take();
    // Goes back from within the handling of a press, while the mode that is being left is still on
    // the call stack.
    link->onPress = [&] { link->callPrevious(); };
    test::Pointer pointer;
    pointer.move(stage->drawable(), 20, 20);
    pointer.click();
    EXPECT_TRUE(waitUntil([&] { return stage->producer() == select; }));
    EXPECT_THAT(take(), ElementsAre("Link press", "Link abort", "Select init", "Link -> Select"));

    stage->setProducer(nullptr);
    EXPECT_THAT(take(), ElementsAre("Select abort", "Select -> none"));
}

TEST_F(ProducerTest, AModeOfASceneIsRefused)
{
    ZenScene scene(director.get(), {0, 0, 50, 50}, 1, nullptr);
    Mode* const before = new Mode(*this, "Select");
    Mode strange(*this, "Rotate");
    stage->setProducer(before);
    // A producer belongs to a stage or to a scene. This one is built for the stage, then moved to
    // the scene, and both ways of installing it must fail without a callback.
    strange.setStage(nullptr);
    strange.setScene(&scene);
    take();
    stage->setProducer(&strange);
    stage->pushProducer(&strange);
    EXPECT_EQ(stage->producer(), before);
    EXPECT_THAT(take(), IsEmpty());
    EXPECT_EQ(messages(), "ZenStage::setProducer : Must be a stage producer.\n"
                          "ZenStage::pushProducer : Must be a stage producer.\n");
}

TEST_F(ProducerTest, CallbacksMayDeleteAndInstallModes)
{
    struct Modes {
        Mode *a, *b, *c;
    };
    // In each case A is in use, gets a press and is then replaced by B, while one callback
    // interferes. The expected log shows where the change stops: if B is deleted during A's abort,
    // no init follows; if B hands on to C from its init, the hook hears of "B -> C" alone.
    const struct {
        const char* what;
        std::function<void(ZenStage*, const Modes&)> prepare;
        std::vector<std::string> log;
    } cases[] = {
        {"deletes itself at a press",
         [](ZenStage*, const Modes& m) { m.a->onPress = [=] { delete m.a; }; },
         {"A press", "Producer -> none", "B init", "none -> B"}},
        {"deletes itself when aborted",
         [](ZenStage*, const Modes& m) { m.a->onAbort = [=] { delete m.a; }; },
         {"A press", "A abort", "Producer -> none", "B init", "none -> B"}},
        {"deletes the next one when aborted",
         [](ZenStage*, const Modes& m) { m.a->onAbort = [=] { delete m.b; }; },
         {"A press", "A abort"}},
        {"deletes the last one at its start",
         [](ZenStage*, const Modes& m) { m.b->onInit = [=] { delete m.a; }; },
         {"A press", "A abort", "B init", "none -> B"}},
        {"deletes itself at its start",
         [](ZenStage*, const Modes& m) { m.b->onInit = [=] { delete m.b; }; },
         {"A press", "A abort", "B init", "Producer -> none"}},
        {"has nothing to do and hands on",
         [](ZenStage* window, const Modes& m) { m.b->onInit = [=] { window->setProducer(m.c); }; },
         {"A press", "A abort", "B init", "B abort", "C init", "B -> C"}},
        {"closes the window",
         [](ZenStage* window, const Modes& m) { m.a->onAbort = [=] { delete window; }; },
         {"A press", "A abort"}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // The hook leaves the old window before the next is opened. As this uses the stage of the
        // round before, the case that closes the window has to stay last.
        stage->remove(&hook);
        stage = openStage({500, 100, 200, 100});
        const Modes modes{new Mode(*this, "A"), new Mode(*this, "B"), new Mode(*this, "C")};
        stage->setProducer(modes.a);
        // The hook comes after A is installed and take() drops A's own init, so each log begins
        // with the press.
        stage->install(&hook);
        take();
        c.prepare(stage, modes);
        ZenEvent press;
        press.type = ZenButtonDown;
        stage->handleInput(press);
        stage->setProducer(modes.b);
        EXPECT_EQ(take(), c.log);
    }
}

TEST_F(ProducerTest, ADeletedModeIsNoLongerInUse)
{
    ZenStage* const other = openStage({500, 100, 100, 100});
    auto *const select = new Mode(*this, "Select"), *const link = new Mode(*this, "Link", select),
                *const line = new Mode(*this, "Line", link);
    // Being adopted twice must not make the stage hold on to the mode after it is deleted. The
    // mode that had it as predecessor then goes back one step further.
    stage->adopt(link); // adopts the same producer a second time
    delete link;
    EXPECT_EQ(line->previous(), select);

    stage->setProducer(line);
    // The mode is in use in one window but now belongs to another. When its owner goes, the first
    // window must forget it.
    line->setStage(other);
    delete other;
    EXPECT_EQ(stage->producer(), nullptr);

    ZenProducer a(static_cast<ZenStage*>(nullptr), nullptr), b(static_cast<ZenStage*>(nullptr), nullptr);
    // Pushing a, b and a again makes each the predecessor of the other. Looking for a director
    // along this ring has to end with null instead of going round for ever.
    for (ZenProducer* producer : {&a, &b, &a})
        stage->pushProducer(producer);
    EXPECT_EQ(b.director(), nullptr) << "each goes back to the other";
    ZenEvent press;
    press.type = ZenButtonDown;
    stage->handleInput(press);
}

} // namespace
