#include <stage/picture.h>

#include <zen/indexed_set.h>
#include <zen/link_image.h>

#include <gmock/gmock.h>

#include <memory>
#include <sstream>

namespace {

class LinkTest : public PictureTest {
protected:
    ZenLinkImage* link(ZenActor* from, ZenActor* to, unsigned long oriented = 0, float position = 1)
    {
        auto* const image = new ZenLinkImage(director.get(), from, to, oriented, position, nullptr);
        stage->append(image, 0);
        return image;
    }
};

TEST_F(LinkTest, LeadsFromSideToSide)
{
    const struct {
        const char* what;
        Zen2dRect from, to;
        Zen2dPoint start, end;
    } cases[] = {
        {"to the right", {10, 10, 20, 21}, {50, 40, 30, 10}, {30, 20}, {50, 45}},
        {"to the left", {50, 40, 30, 10}, {10, 10, 20, 21}, {50, 45}, {30, 20}},
        {"side by side without a gap", {10, 10, 20, 20}, {30, 10, 20, 20}, {30, 20}, {30, 20}},
        {"down", {10, 10, 20, 20}, {15, 60, 20, 20}, {20, 30}, {25, 60}},
        {"up", {15, 60, 20, 20}, {10, 10, 20, 20}, {25, 60}, {20, 30}},
        {"up, from the lower half", {15, 22, 20, 20}, {10, 10, 20, 20}, {25, 22}, {20, 30}},
        {"inside", {10, 10, 50, 50}, {20, 20, 10, 10}, {35, 35}, {25, 25}},
    };
    for (const auto& c : cases) {
        TestActor *const from = addBox(c.from), *const to = addBox(c.to);
        unsigned int count;
        const Zen2dPoint* const points = link(from, to)->getLink2dPoints(count, nullptr);
        ASSERT_EQ(count, 2u);
        EXPECT_EQ(points[0], c.start) << c.what;
        EXPECT_EQ(points[1], c.end) << c.what;
    }
}

TEST_F(LinkTest, IsHitOnItsLineAndItsArrow)
{
    TestActor *const a = addBox({10, 10, 20, 20}), *const b = addBox({130, 10, 20, 20});
    ZenLinkImage* const l = link(a, b);
    EXPECT_FALSE(l->isMoveable() || l->isResizeable()) << "its ends say where it is";
    const auto isHit = [&](const Zen2dPoint& point) { return l->contains2d(point, nullptr) != 0; };
    EXPECT_TRUE(isHit({80, 22})) << "nearly on it";
    EXPECT_FALSE(isHit({80, 26}));
    EXPECT_FALSE(isHit({123, 23}));
    l->setOriented(1);
    EXPECT_TRUE(isHit({123, 23})) << "in the arrow";
    l->setPosition(0.5f);
    EXPECT_FALSE(isHit({123, 23}));
}

// Also when it is level or upright, and so has a box without height or width.
TEST_F(LinkTest, IsRedrawnWithWhateverChangesIt)
{
    const Zen2dMatrix zooms[] = {Zen2dMatrix(), Zen2dMatrix(1.7f, 0, 0, 0.6f, 10, 20)};
    for (const Zen2dMatrix& zoom : zooms)
        for (const bool isOriented : {false, true}) {
            SCOPED_TRACE(testing::Message() << (isOriented ? "with an arrow" : "plain") << &zoom - zooms);
            TestActor *const a = addBox({10, 50, 20, 20}), *const b = addBox({100, 50, 20, 20}),
                             *const c = addBox({100, 120, 20, 20}, "blue");
            ZenLinkImage* const l = link(a, b, isOriented, 0.6f);
            stage->toStage(&zoom);
            stage->drawAll(nullptr, 1);
            const std::pair<const char*, std::function<void()>> changes[] = {
                {"wider", [&] { l->setLineWidth(7); }},
                {"its arrow", [&] { l->setPosition(0.1f); }},
                {"turned round", [&] { l->setFrom(b), l->setTo(a); }},
                {"an end moved", [&] { a->apply2d(Zen2dMatrix(Zen2dPoint(13, 37))); }},
                {"selected", [&] { l->setSelected(1); }},
                {"the other end moved", [&] { b->apply2d(Zen2dMatrix(Zen2dPoint(-20, 90))); }},
                {"not selected", [&] { l->setSelected(0); }},
                {"to another one", [&] { l->setTo(c); }},
                {"upright", [&] { b->apply2d(Zen2dMatrix(Zen2dPoint(20, -150))); }},
                {"another colour", [&] { l->setForeground(director->color("green", 0)); }},
                {"narrow", [&] { l->setLineWidth(1); }},
                {"without an arrow", [&] { l->setOriented(0); }},
                {"hidden", [&] { l->setVisible(0); }},
                {"shown", [&] { l->setVisible(1); }},
                {"an end deleted", [&] { stage->remove(c, 1); }},
            };
            for (const auto& [what, change] : changes) {
                change();
                const auto changed = picture();
                EXPECT_EQ(changed, freshPicture()) << what;
            }
            stage->empty(1);
        }
}

TEST_F(LinkTest, ACopyLeadsBetweenTheSameActors)
{
    TestActor *const a = addBox({10, 10, 20, 20}), *const b = addBox({100, 100, 20, 20});
    const std::unique_ptr<ZenActor> original(link(a, b, 1, 0.5f)), copy(original->copy());
    const auto* const l = static_cast<ZenLinkImage*>(copy.get());
    EXPECT_THAT(std::pair(l->from(), l->to()), testing::Pair(a, b));
    EXPECT_EQ(l->position(), 0.5f);
    delete b;
    EXPECT_EQ(l->to(), nullptr);
}

TEST_F(LinkTest, IsSavedWithItsEnds)
{
    TestActor *const a = addBox({10, 10, 20, 20}), *const b = addBox({100, 100, 20, 20});
    link(a, b, 1, 0.5f)->setSelected(1);
    stage->copy();
    ZenStage* const other = openStage({500, 100, 300, 200});
    other->paste({10, 10}, 0);
    unsigned int count;
    const std::unique_ptr<ZenActor*[]> actors(other->objects(count));
    ASSERT_EQ(count, 3u) << "only the link was chosen";
    const auto* const l = dynamic_cast<ZenLinkImage*>(actors[2]);
    ASSERT_TRUE(l);
    EXPECT_THAT(std::pair(l->from(), l->to()), testing::Pair(actors[0], actors[1]));
    EXPECT_EQ(l->position(), 0.5f);

    other->remove(l->from(), 1);
    EXPECT_EQ(other->cardinal(), 1u);
}

TEST_F(LinkTest, ForgetsAnEndThatIsDeleted)
{
    auto* const set = new ZenIndexedSet(director.get(), 0, nullptr);
    auto* const inSet = new TestActor(director.get(), {10, 10, 20, 20}, "red");
    set->tree()->add(inSet);
    stage->append(set, 0);
    TestActor *const a = addBox({100, 100, 9, 9}), *const b = addBox({200, 100, 9, 9});
    const std::unique_ptr<ZenLinkImage> first(link(inSet, a)), second(link(a, b));
    set->tree()->empty(1);
    EXPECT_EQ(first->from(), nullptr);
    EXPECT_EQ(first->getStage(), nullptr);
    delete b;
    EXPECT_EQ(second->to(), nullptr);
    delete a; // while neither of them is on the stage
    for (ZenLinkImage* l : {first.get(), second.get()}) {
        EXPECT_EQ(l->from(), l->to());
        stage->append(l, 0);
    }
    EXPECT_EQ(picture(), freshPicture());
}

} // namespace
