// What changes of an actor do to the window that shows it.

#include "fixture.h"

#include <zen/watch.h>

namespace {

// An actor of an application whose author has not read all of the header.
class CarelessActor : public ZenActor {
public:
    // There is no destructor here, so once that of ZenActor runs, bbox2d() of this class can no
    // longer be called. The stage has to clear the picture without asking the actor where it was.
    CarelessActor(ZenDirector* director, const Zen2dRect& rect) : ZenActor(director, nullptr), m_rect(rect) {}
    Zen2dRect bbox2d(const Zen2dMatrix*) const override { return m_rect; }
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override
    {
        canvas->rectangle(makeUp(), m_rect, 1, matrix);
    }

private:
    Zen2dRect m_rect;
};

} // namespace

using ActorOnStageTest = StageTest;

TEST_F(ActorOnStageTest, EveryChangeThatCanBeSeenRedrawsItAndNothingElse)
{
    ZenRasterFont* const font = director->font("%courier-14-B");
    // The cases run in order on one box, and each starts from what the former ones left: "shown"
    // needs "hidden" before it. A change that cannot be seen, or that sets what is already set,
    // must not draw.
    struct {
        const char* what;
        std::function<void(ZenActor*)> change;
        int draws;
    } const cases[] = {
        {"colour", [&](auto* a) { a->setForeground(director->color("blue", 0)); }, 1},
        {"font", [&](auto* a) { a->setFont(font); }, 1},
        {"selected", [](auto* a) { a->setSelected(1); }, 1},
        {"in focus", [](auto* a) { a->setFocus(1); }, 1},
        {"asleep", [](auto* a) { a->setSensitive(0); }, 1},
        {"inverted", [](auto* a) { a->invert(); }, 1},
        {"hidden", [](auto* a) { a->setVisible(0); }, 0},
        {"shown", [](auto* a) { a->setVisible(1); }, 1},
        {"to another layer", [](auto* a) { a->setLayer(2); }, 1},
        {"fixed", [](auto* a) { a->setMoveable(0); }, 0},
        {"the same colour", [&](auto* a) { a->setForeground(a->makeUp()->foreground()); }, 0},
    };
    TestActor* const box = addBox({10, 10, 40, 40});
    TestActor* const distant = addBox({200, 100, 40, 40}, "green");
    // Putting the actor on the stage may have drawn it, so counting starts here.
    distant->draws = 0;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        box->draws = 0;
        c.change(box);
        EXPECT_EQ(box->draws, c.draws);
    }
    EXPECT_EQ(distant->draws, 0);
}

TEST_F(ActorOnStageTest, ADeletedActorLeavesNoPictureBehind)
{
    TestActor* const box = addBox({10, 10, 40, 40});
    auto* const careless = new CarelessActor(director.get(), {100, 10, 40, 40});
    stage->append(careless, 0);
    // Makes sure that there are pictures to remove; otherwise the white found later would prove
    // nothing.
    ASSERT_EQ(colourAt(20, 20), red);
    ASSERT_NE(colourAt(110, 20), white);
    delete box;
    // Read without waiting: the picture must be gone when the delete returns.
    EXPECT_EQ(colourAt(20, 20), white);
    delete careless;
    EXPECT_EQ(colourAt(110, 20), white);
    EXPECT_EQ(stage->cardinal(), 0u);
}

TEST_F(ActorOnStageTest, ChangesAreNotDrawnWhileUpdatesAreOff)
{
    TestActor* const box = addBox({10, 10, 40, 40});
    box->draws = 0;
    ZenForgetUpdateDrawing(1);
    box->setForeground(director->color("blue", 0));
    // Switching updates on again does not catch up on what was missed. The box now has a blue
    // foreground but is still red in the window.
    ZenForgetUpdateDrawing(0);
    EXPECT_EQ(box->draws, 0);
    EXPECT_EQ(colourAt(20, 20), red);
}

// Drawing an actor calls the application, which may delete the actor.
TEST_F(ActorOnStageTest, MayBeDeletedByWhatItsOwnChangeCalls)
{
    // Deletes the actor in the middle of the drawing that its own change has caused. The watch
    // turns null with the first deletion, so a later drawing deletes nothing.
    class Deleter : public ZenStageHook {
    public:
        explicit Deleter(ZenActor* victim) : victim(victim) {}
        void beforeDraw(const ZenCanvas*, const Zen2dMatrix*, const Zen2dRegion*) override { delete victim.get(); }
        ZenWatch<ZenActor> victim;
    };
    // Hiding and selecting both draw from within the setter, which must not touch the actor after
    // that.
    for (const bool hide : {false, true}) {
        TestActor* const box = addBox({10, 10, 40, 40});
        Deleter hook(box);
        stage->install(&hook);
        if (hide)
            box->setVisible(0);
        else
            box->setSelected(1);
        // Shows that the hook was indeed called and the actor deleted.
        EXPECT_FALSE(hook.victim);
        // The hook lies on the stack and must be taken off before it goes out of scope.
        stage->remove(&hook);
    }
}

TEST_F(ActorOnStageTest, FixedSidesAreMeasuredAgain)
{
    TestActor* const box = addBox({20, 30, 40, 50});
    for (const ZenPosition side : {ZenLeft, ZenRight, ZenTop, ZenBottom})
        box->setAttachment(side, ZenFixed, 1);
    const auto distances = [&] {
        return std::vector<unsigned long>{box->getAttachmentDistance(ZenLeft), box->getAttachmentDistance(ZenRight),
                                          box->getAttachmentDistance(ZenTop), box->getAttachmentDistance(ZenBottom)};
    };
    ZenUpdateStageAttachment(box);
    // In a window of 300 x 200 the gap on the right is 300 - 20 - 40 = 240 and the one at the
    // bottom 200 - 30 - 50 = 120. The 1 set above is replaced on each side.
    EXPECT_EQ(distances(), (std::vector<unsigned long>{20, 240, 30, 120}));
    // The gaps would now be -5 and 300 - 495 = -195. Distances are unsigned, so these must become
    // 0 and not wrap round to huge numbers.
    box->rect = {-5, 30, 500, 50};
    ZenUpdateStageAttachment(box);
    EXPECT_EQ(distances(), (std::vector<unsigned long>{0, 0, 30, 120})) << "beyond the window";

    // The fixed part can shrink but not grow: a gap of 6 cuts it from 10 to 6, and with a gap of
    // 60 it stays 6 and leaves 54 to the elastic part.
    box->setAttachment(ZenLeft, ZenFixedAndElastic, 10);
    box->rect.x = 6;
    ZenUpdateStageAttachment(box);
    EXPECT_EQ(box->getAttachmentDistance(ZenLeft), 6u);
    box->rect.x = 60;
    ZenUpdateStageAttachment(box);
    EXPECT_EQ(box->getAttachmentDistance(ZenLeft), 6u) << "the rest of the gap is the elastic part";
}
