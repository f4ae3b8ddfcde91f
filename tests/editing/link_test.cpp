/*
 * Checks the links that join two actors: the points they run through, where they are hit, how they
 * are redrawn, copied and saved, and what becomes of them when an end is deleted. The fixture
 * builds a link of a given Kind between two actors and appends it to the stage; the tests then
 * read its points, or change the link or its ends and look again. A link has no place of its own:
 * moving an end reroutes it, and deleting one makes it forget that end.
 */
#include <stage/picture.h>

#include <zen/indexed_set.h>
#include <zen/link_image.h>

#include <gmock/gmock.h>

#include <memory>
#include <sstream>

namespace {

// Across and Down are the same class, ZenOneLinkImage, with its orientation horizontal or
// vertical: that is the way the first stretch runs before the bend.
enum class Kind { Straight, Across, Down, Double };

class LinkTest : public PictureTest {
protected:
    ZenLinkImage* link(ZenActor* from, ZenActor* to, unsigned long oriented = 0, float position = 1,
                       Kind kind = Kind::Straight)
    {
        ZenLinkImage* const image = make(kind, from, to, oriented, position);
        stage->append(image, 0);
        return image;
    }

    ZenLinkImage* make(Kind kind, ZenActor* from, ZenActor* to, unsigned long oriented, float position)
    {
        const ZenPosition orientation = kind == Kind::Across ? ZenHorizontal : ZenVertical;
        switch (kind) {
        case Kind::Straight:
            return new ZenLinkImage(director.get(), from, to, oriented, position, nullptr);
        case Kind::Double:
            return new ZenDoubleLinkImage(director.get(), from, to, oriented, position, nullptr);
        default:
            return new ZenOneLinkImage(director.get(), from, to, oriented, orientation, position, nullptr);
        }
    }
};

TEST_F(LinkTest, LeadsFromSideToSide)
{
    // A link joins the middles of the sides that face each other, and halves are rounded down: the
    // first box is 21 high from 10, so its middle is 20, not 20.5. When one box lies inside the
    // other no sides face each other, and the link runs from centre to centre, (35, 35) to (25,
    // 25).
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
        // Without an arrow there are just the two ends.
        const Zen2dPoint* const points = link(from, to)->getLink2dPoints(count, nullptr);
        ASSERT_EQ(count, 2u);
        EXPECT_EQ(points[0], c.start) << c.what;
        EXPECT_EQ(points[1], c.end) << c.what;
    }
}

TEST_F(LinkTest, BendsAtRightAngles)
{
    const Zen2dRect centre(100, 100, 20, 10), right(200, 160, 30, 20), farRight(300, 130, 30, 20), left(20, 30, 20, 20);
    // With two bends the middle stretch lies halfway across the gap. From centre to right the way
    // across is the longer, so the link leaves at the bottom, 110, turns at (110 + 160) / 2 = 135
    // and enters at the top, 160. When both ways are equal it leaves sideways. The arrow adds
    // three points to such a route: two corners, 8 back from the tip and 4 to either side, and the
    // tip again. Links with one bend list only their route, although they are oriented as well.
    const struct {
        const char* what;
        Kind kind;
        Zen2dRect from, to;
        std::vector<Zen2dPoint> route;
    } cases[] = {
        {"across, then down", Kind::Across, centre, right, {{120, 105}, {215, 105}, {215, 160}}},
        {"across, then up", Kind::Across, {10, 200, 20, 20}, right, {{30, 210}, {215, 210}, {215, 180}}},
        {"down, then across", Kind::Down, centre, right, {{110, 110}, {110, 170}, {200, 170}}},
        {"up, then across", Kind::Down, {10, 200, 20, 20}, right, {{20, 200}, {20, 170}, {200, 170}}},
        {"back to the left", Kind::Across, right, centre, {{215, 160}, {215, 105}, {120, 105}}},
        {"back, to the side", Kind::Down, right, centre, {{200, 170}, {110, 170}, {110, 110}}},
        {"side by side", Kind::Across, {10, 10, 20, 20}, {50, 10, 20, 20}, {{20, 30}, {20, 20}, {70, 20}}},
        {"farther across than down",
         Kind::Double,
         centre,
         right,
         {{110, 110}, {110, 135}, {215, 135}, {215, 160}, {211, 152}, {219, 152}, {215, 160}}},
        {"up on the other side",
         Kind::Double,
         centre,
         left,
         {{110, 100}, {110, 75}, {30, 75}, {30, 50}, {34, 58}, {26, 58}, {30, 50}}},
        {"as far down as across",
         Kind::Double,
         {0, 0, 20, 20},
         {40, 40, 20, 20},
         {{20, 10}, {30, 10}, {30, 50}, {40, 50}, {32, 46}, {32, 54}, {40, 50}}},
        {"farther up than across",
         Kind::Double,
         {40, 100, 20, 20},
         {0, 0, 20, 20},
         {{40, 110}, {30, 110}, {30, 10}, {20, 10}, {28, 14}, {28, 6}, {20, 10}}},
    };
    for (const auto& c : cases) {
        TestActor *const from = addBox(c.from), *const to = addBox(c.to);
        unsigned int count;
        const Zen2dPoint* const points = link(from, to, 1, 1, c.kind)->getLink2dPoints(count, nullptr);
        // Copied into a vector, so that the number of points is compared along with their values.
        EXPECT_EQ(std::vector(points, points + count), c.route) << c.what;
    }
}

TEST_F(LinkTest, WithTwoBendsIsStraightWhereThereIsNoRoomForThem)
{
    // The boxes overlap in height, from 25 to 30, which leaves no gap for a middle stretch. The
    // straight line from (30, 20) to (100, 35) passes x 65 at 27.5.
    TestActor *const a = addBox({10, 10, 20, 20}), *const b = addBox({100, 25, 20, 20});
    const auto* const l = static_cast<ZenDoubleLinkImage*>(link(a, b, 0, 1, Kind::Double));
    EXPECT_TRUE(l->isDirect(nullptr));
    EXPECT_TRUE(l->contains2d({65, 28}, nullptr)) << "on the straight line";
    // Now there is a gap from 30 to 50, and the middle stretch runs at 40. A straight line would
    // pass close to (40, 26), so missing that point shows that the bends are really in use.
    b->apply2d(Zen2dMatrix(Zen2dPoint(0, 25)));
    EXPECT_FALSE(l->isDirect(nullptr));
    EXPECT_FALSE(l->contains2d({40, 26}, nullptr));
    EXPECT_TRUE(l->contains2d({40, 40}, nullptr)) << "halfway down";
}

TEST_F(LinkTest, IsHitOnItsLineAndItsArrow)
{
    // The link runs level at y 20 from x 30 to 130. Two pixels off still counts as a hit, three do
    // not, unless the arrow is there: 7 back from its tip it reaches more than 3 to either side.
    TestActor *const a = addBox({10, 10, 20, 20}), *const b = addBox({130, 10, 20, 20});
    ZenLinkImage* const l = link(a, b);
    EXPECT_FALSE(l->isMoveable() || l->isResizeable()) << "its ends say where it is";
    const auto isHit = [&](const Zen2dPoint& point) { return l->contains2d(point, nullptr) != 0; };
    EXPECT_TRUE(isHit({80, 22})) << "nearly on it";
    EXPECT_FALSE(isHit({80, 26}));
    EXPECT_FALSE(isHit({123, 23}));
    l->setOriented(1);
    EXPECT_TRUE(isHit({123, 23})) << "in the arrow";
    // Takes the arrow to the middle of the line, away from the point near the end.
    l->setPosition(0.5f);
    EXPECT_FALSE(isHit({123, 23}));
}

// A level or an upright link has a box without a height or a width, and must be redrawn, too.
TEST_F(LinkTest, IsRedrawnWithWhateverChangesIt)
{
    const Zen2dMatrix zooms[] = {Zen2dMatrix(), Zen2dMatrix(1.7f, 0, 0, 0.6f, 10, 20)};
    const std::pair<Kind, bool> kinds[] = {
        {Kind::Straight, false}, {Kind::Straight, true}, {Kind::Across, true}, {Kind::Double, true}};
    for (const Zen2dMatrix& zoom : zooms)
        for (const auto& [kind, isOriented] : kinds) {
            SCOPED_TRACE(testing::Message() << (isOriented ? "with an arrow" : "plain") << &zoom - zooms << int(kind));
            TestActor *const a = addBox({10, 50, 20, 20}), *const b = addBox({100, 50, 20, 20}),
                             *const c = addBox({100, 120, 20, 20}, "blue");
            ZenLinkImage* const l = link(a, b, isOriented, 0.6f, kind);
            stage->toStage(&zoom);
            // The changes are to redraw only what they affect, so the picture has to be complete
            // before the first of them.
            stage->drawAll(nullptr, 1);
            // The changes build on one another, so their order matters. Turning the link round
            // makes b its start, and c later replaces a as its end. That is why deleting c at last
            // deletes an end.
            const std::pair<const char*, std::function<void()>> changes[] = {
                {"wider", [&] { l->setLineWidth(7); }},
                {"its arrow", [&] { l->setPosition(0.1f); }},
                {"turned round", [&] { l->setFrom(b), l->setTo(a); }},
                {"an end moved", [&] { a->apply2d(Zen2dMatrix(Zen2dPoint(13, 37))); }},
                {"selected", [&] { l->setSelected(1); }},
                {"the other end moved", [&] { b->apply2d(Zen2dMatrix(Zen2dPoint(-20, 90))); }},
                {"not selected", [&] { l->setSelected(0); }},
                {"to another one", [&] { l->setTo(c); }},
                {"bent the other way",
                 [&] {
                     // A link without an orientation is left as it is, and the step then only
                     // repeats the check.
                     if (auto* const bent = dynamic_cast<ZenOneLinkImage*>(l))
                         bent->setOrientation(bent->orientation() == ZenVertical ? ZenHorizontal : ZenVertical);
                 }},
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
                EXPECT_TRUE(looksFresh()) << what;
            }
            stage->empty(1);
        }
}

TEST_F(LinkTest, ACopyLeadsBetweenTheSameActors)
{
    TestActor *const a = addBox({10, 10, 20, 20}), *const b = addBox({100, 100, 20, 20});
    // The copy is never appended by the test, yet it has to learn of the deleted end just as the
    // original does.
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
    ZenStage* const other = openStage({500, 100, 300, 200});
    for (const Kind kind : {Kind::Straight, Kind::Across, Kind::Down, Kind::Double}) {
        SCOPED_TRACE(int(kind));
        ZenLinkImage* const original = link(a, b, 1, 0.5f, kind);
        // The links of earlier turns are still on the stage and the last of them is selected;
        // without this it would be copied too.
        stage->deSelect();
        original->setSelected(1);
        stage->copy();
        other->empty(1);
        other->paste({10, 10}, 0);
        unsigned int count;
        const std::unique_ptr<ZenActor*[]> actors(other->objects(count));
        // The ends come along with the link and stand before it in the list, which the indices
        // below rely on.
        ASSERT_EQ(count, 3u) << "only the link was chosen";
        const auto* const l = dynamic_cast<ZenLinkImage*>(actors[2]);
        ASSERT_TRUE(l);
        EXPECT_THAT(std::pair(l->from(), l->to()), testing::Pair(actors[0], actors[1]));
        EXPECT_EQ(l->position(), 0.5f);
        EXPECT_STREQ(l->className(), original->className());
        if (const auto* const bent = dynamic_cast<const ZenOneLinkImage*>(l)) {
            EXPECT_EQ(bent->orientation(), static_cast<ZenOneLinkImage*>(original)->orientation());
        }

        // The link leaves with its end, so of the three actors only the other end remains.
        other->remove(l->from(), 1);
        EXPECT_EQ(other->cardinal(), 1u);
    }
}

TEST_F(LinkTest, ForgetsAnEndThatIsDeleted)
{
    auto* const set = new ZenIndexedSet(director.get(), 0, nullptr);
    // This end is on the stage only by way of the set, so its link has to notice when the set is
    // emptied, not just when an actor is taken off the stage itself.
    auto* const inSet = new TestActor(director.get(), {10, 10, 20, 20}, "red");
    set->tree()->add(inSet);
    stage->append(set, 0);
    TestActor *const a = addBox({100, 100, 9, 9}), *const b = addBox({200, 100, 9, 9});
    // Held by the test, because the links must outlast their ends and are still looked at after
    // they have left the stage.
    const std::unique_ptr<ZenLinkImage> first(link(inSet, a)), second(link(a, b));
    set->beginDrawing(1);
    set->tree()->empty(1);
    set->flushDrawing(1);
    EXPECT_EQ(first->from(), nullptr);
    EXPECT_EQ(first->getStage(), nullptr);
    delete b;
    EXPECT_EQ(second->to(), nullptr);
    delete a; // while neither end of the links is on the stage
    for (ZenLinkImage* l : {first.get(), second.get()}) {
        // Both ends of both links are gone by now, so equal means null on either side. Appending
        // and drawing such a link must still work.
        EXPECT_EQ(l->from(), l->to());
        stage->append(l, 0);
    }
    EXPECT_TRUE(looksFresh());
}

} // namespace
