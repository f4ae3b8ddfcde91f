/*
 * Holds an indexed set against a plain list of the same actors: whatever the list finds by looking
 * at one actor after another, the set must find through its tree. The fixture places the set on
 * the stage, so that it can be asked through its tree and drawn through the stage. Actors leave
 * the tree before their shape changes and enter it again afterwards. The later tests look at
 * drawing, at the order of overlapping actors, at the limits of coordinates, and at saving and
 * copying.
 */
#include "picture.h"

#include <zen/indexed_set.h>
#include <zen/polyline.h>
#include <zen/stage_layer.h>

#include <gmock/gmock.h>

#include <algorithm>
#include <limits>
#include <memory>
#include <random>
#include <set>
#include <sstream>

namespace {

// Has the signature that the tree's apply functions call; the result set travels through the
// untyped pointer. A std::set swallows duplicates, so an actor reported twice does not show in
// tests that use this function.
void collect(ZenActor* actor, void* all)
{
    static_cast<std::set<ZenActor*>*>(all)->insert(actor);
}

// A set on the stage, and the same actors in a plain list.
class IndexedSetTest : public PictureTest {
protected:
    // The director and the stage come from the base class and exist by now, and so does the set,
    // since members are initialised before this body runs.
    IndexedSetTest() { stage->append(set, 0); }
    // Runs before the base class takes down the stage and the director. With 0 the actors would
    // survive, as HoldsAnActorOnceAndWhereItIs relies on.
    ~IndexedSetTest() override { set->tree()->empty(1); }

    TestActor* add(const Zen2dRect& rect)
    {
        auto* const actor = new TestActor(director.get(), rect, "red");
        list.push_back(actor);
        EXPECT_EQ(set->tree()->add(actor), 1ul);
        return actor;
    }

    // Gives the reference answer by scanning the whole list. It returns a set because the list and
    // the tree need not visit actors in the same order.
    template<class Test>
    std::set<ZenActor*> actorsThat(Test test) const
    {
        std::set<ZenActor*> actors;
        std::copy_if(list.begin(), list.end(), std::inserter(actors, actors.end()), test);
        return actors;
    }

    // Both ends are included, so callers pass size() - 1 for an index, and the list must not be
    // empty then.
    int random(int from, int to) { return std::uniform_int_distribution(from, to)(m_random); }
    // Positions may be negative, but width and height are at least 1, so no rectangle is empty.
    Zen2dRect randomRect(int reach, int size)
    {
        return {random(-reach, reach), random(-reach, reach), static_cast<unsigned int>(random(1, size)),
                static_cast<unsigned int>(random(1, size))};
    }

    ZenIndexedSet* const set = new ZenIndexedSet(director.get(), 5, nullptr);
    std::vector<TestActor*> list;

private:
    std::mt19937 m_random{7}; // the same moves in each run
};

TEST_F(IndexedSetTest, FindsWhatAPlainListFinds)
{
    // The views are the plain one, one enlarged eight times, one reduced to 0.3 and a quarter turn
    // that also doubles. The rounds take them in turn.
    const Zen2dMatrix matrices[] = {Zen2dMatrix(), Zen2dMatrix(8, 0, 0, 8, 30, 20), Zen2dMatrix(0.3f, 0, 0, 0.3f, 5, 5),
                                    Zen2dMatrix(0, -2, 2, 0, 100, 100)};
    for (int round = 0; round < 200; ++round) {
        const int reach = round % 50 == 49 ? 1'000'000 : 300; // some actors lie far outside the window
        for (int i = 0; i < 5; ++i)
            add(randomRect(reach, 40));
        // Three actors are moved and the fourth is deleted. With the five added above, a round
        // leaves four more, so the last one ends with 800 actors.
        for (int i = 0; i < 4; ++i) {
            // A reference to the slot in the list, because the deletion below writes another
            // pointer into it.
            TestActor*& actor = list[random(0, static_cast<int>(list.size()) - 1)];
            ASSERT_EQ(set->tree()->remove(actor), 1ul);
            if (i < 3) {
                actor->rect = randomRect(300, 40);
                ASSERT_EQ(set->tree()->add(actor), 1ul);
            } else {
                // The last pointer fills the gap, and pop_back() then drops its second copy. If
                // the last actor itself was chosen, the slot gets its own value back and
                // pop_back() removes it.
                delete std::exchange(actor, list.back());
                list.pop_back();
            }
        }
        ASSERT_EQ(set->tree()->count(), list.size());

        const Zen2dRegion area(Zen2dRect(random(0, 300), random(0, 200), 90, 60));
        std::set<ZenActor*> all, met, inside;
        set->tree()->apply(collect, &all);
        set->tree()->applyIntersect(area, area, collect, &met, nullptr);
        set->tree()->applyInside(area, area, collect, &inside, nullptr);
        ASSERT_EQ(all, actorsThat([](const TestActor*) { return true; }));
        ASSERT_EQ(met, actorsThat([&](const TestActor* actor) { return actor->intersects2d(area, nullptr); }));
        ASSERT_EQ(inside, actorsThat([&](const TestActor* actor) { return actor->inside2d(area, nullptr); }));

        const Zen2dMatrix& matrix = matrices[round % std::size(matrices)];
        for (const TestActor* actor : list) { // tests a point on each actor that can be seen in the window
            const Zen2dRect box = actor->bbox2d(&matrix);
            // A point near the far corner that is still inside: a width of 40 gives 39, the last
            // column, and a width of 1 gives 0.
            const Zen2dPoint point(box.x + static_cast<int>(box.w * 0.99), box.y + static_cast<int>(box.h * 0.99));
            const ZenActor* const found = set->whichContains(point, &matrix);
            // Another actor may cover this one, so it is enough that something is found and that
            // it does contain the point.
            ASSERT_TRUE(found && found->contains2d(point, &matrix))
                << "round " << round << " at " << point.x << ", " << point.y;
        }
    }
}

TEST_F(IndexedSetTest, ThinLinesAreHitOnBothSidesOfABorder)
{
    std::vector<Zen2dPolyline*> lines;
    for (int i = 0; i < 300; ++i) {
        Zen2dPoint ends[] = {{random(-150, 150), random(-150, 150)}, {}};
        // The first factor is 0 for about half of the lines, which makes them vertical. A height
        // of 0 gives a horizontal line or a single point.
        ends[1] = {ends[0].x + random(0, 1) * random(1, 40), ends[0].y + random(0, 40)};
        lines.push_back(new Zen2dPolyline(director.get(), 2, ends, 1, 0, nullptr));
        set->tree()->add(lines.back());
    }
    int missed = 0;
    for (int y = -160; y < 160; ++y)
        for (int x = -160; x < 160; ++x) {
            const auto isHit = [&](const Zen2dPolyline* line) { return line->contains2d({x, y}, nullptr) != 0; };
            // The slow search through the lines runs only where the set finds nothing, which
            // matters with 320 * 320 points.
            missed += !set->whichContains({x, y}, nullptr) && std::any_of(lines.begin(), lines.end(), isHit);
        }
    EXPECT_EQ(missed, 0);
}

TEST_F(IndexedSetTest, LooksLikeItsActorsWhateverIsRedrawn)
{
    for (int i = 0; i < 300; ++i) {
        add(randomRect(300, 20));
        // The copies lie on a layer of their own. Drawn without the set, they give the picture
        // that the set must match.
        stage->append(list.back()->copy(), 1);
    }
    set->computeBBox();
    const Zen2dMatrix matrices[] = {Zen2dMatrix(), Zen2dMatrix(8, 0, 0, 8, 30, 20),
                                    Zen2dMatrix(0.1f, 0, 0, 0.1f, 50, 50), Zen2dMatrix(0, -2, 2, 0, 100, 100)};
    for (const Zen2dMatrix& matrix : matrices) {
        SCOPED_TRACE(&matrix - matrices);
        stage->toStage(&matrix);
        stage->layer(1, 0)->setVisible(1);
        set->setVisible(0);
        const std::vector<test::Rgb> actors = freshPicture();
        stage->layer(1, 0)->setVisible(0);
        set->setVisible(1);
        EXPECT_EQ(freshPicture(), actors);
        for (int i = 0; i < 200; ++i) {
            const Zen2dRegion part(Zen2dRect(random(0, 300), random(0, 200), 3, 3));
            stage->drawAll(&part, 1);
        }
        // Takes the window as the 200 small redraws left it. A fresh picture would draw over any
        // patch that had gone wrong.
        EXPECT_EQ(picture(), actors) << "in parts";
    }
}

TEST_F(IndexedSetTest, TheFirstOfManyOverlappingActorsIsPicked)
{
    for (int i = 0; i < 1000; ++i) { // the actors lie across the middle of the set
        // With x from -20 to -1 and a width of 21, each actor covers x = 0: the first reaches from
        // -20 to 0, the last from -1 to 19.
        add({-random(1, 20), random(-300, 300), 21, static_cast<unsigned int>(random(1, 20))});
        if (i % 3 == 0) {
            const auto gone = list.begin() + random(0, static_cast<int>(list.size()) - 1);
            ASSERT_EQ(set->tree()->remove(*gone), 1ul);
            delete *gone;
            // Unlike swapping with the last one, erase() keeps the others in the order in which
            // they were added, and both checks below depend on that order.
            list.erase(gone);
        }
    }
    // The lowest actor may start at 300 and be 20 high, so 319 is the last row that can be hit.
    for (int y = -300; y < 320; ++y) {
        const Zen2dPoint point(0, y);
        const auto first =
            std::find_if(list.begin(), list.end(), [&](const TestActor* actor) { return actor->rect.contains(point); });
        EXPECT_EQ(set->whichContains(point, nullptr), first == list.end() ? nullptr : *first) << y;
    }
    std::vector<ZenActor*> drawn;
    const Zen2dRegion all(Zen2dRect(-1000, -1000, 2000, 2000));
    const auto note = [](ZenActor* actor, void* to) { static_cast<std::vector<ZenActor*>*>(to)->push_back(actor); };
    // The first region chooses the places in the tree, the second tests the actors. One pixel at
    // the middle is enough to reach them all, and the large region then refuses none.
    set->tree()->applyIntersect(Zen2dRegion(Zen2dRect(0, 0, 1, 1)), all, note, &drawn, nullptr);
    EXPECT_THAT(drawn, testing::ElementsAreArray(list)) << "not in the order in which they came";
}

TEST_F(IndexedSetTest, AWideOutlineIsRedrawnWhereItReaches)
{
    for (int i = 0; i < 10; ++i) // so many actors divide the set
        add({60 * i, 60 * i, 5, 5});
    TestActor* const wide = add({20, 20, 20, 20});
    // The line width changes how far the actor reaches and so where it belongs in the tree; it has
    // to be out while the width changes.
    set->tree()->remove(wide);
    wide->setLineWidth(30);
    set->tree()->add(wide);
    std::set<ZenActor*> met;
    // The rectangle ends at x = 40, but half of the line width lies outside it and reaches 55, so
    // this patch at 50 touches the outline alone.
    const Zen2dRegion beside(Zen2dRect(50, 30, 2, 2));
    set->tree()->applyIntersect(set->tree()->placesOf(beside, nullptr), beside, collect, &met, nullptr);
    EXPECT_TRUE(met.contains(wide));
}

TEST_F(IndexedSetTest, ReachesAsFarAsCoordinates)
{
    constexpr int least = std::numeric_limits<int>::min(), most = std::numeric_limits<int>::max();
    for (int i = 0; i < 10; ++i)
        add({10 * i, 10 * i, 5, 5});
    // A corner of most - 9 and a size of 9 end exactly at the largest int, without overflow.
    for (const Zen2dPoint& corner : {Zen2dPoint(most - 9, most - 9), {least, 0}, {0, least}, {most - 9, least}})
        add({corner.x, corner.y, 9, 9});
    for (const TestActor* actor : list)
        EXPECT_TRUE(set->tree()->insideP(actor)) << actor->rect.x << ", " << actor->rect.y;
    const Zen2dMatrix moved(Zen2dPoint(5, 5));
    // Taking back the move by 5 from the smallest x leaves the range of int. The answer must still
    // be no.
    EXPECT_FALSE(set->contains2d({least, most}, &moved));
}

TEST_F(IndexedSetTest, HoldsAnActorOnceAndWhereItIs)
{
    TestActor* const actor = add({1, 2, 3, 4});
    EXPECT_EQ(set->tree()->add(actor), 0ul);
    EXPECT_EQ(messages(), "Quadtree::add: TestActor [1 2 3 4] Already in quadtree\n");
    ASSERT_EQ(set->tree()->remove(actor), 1ul);
    EXPECT_EQ(set->tree()->remove(actor), 0ul);
    // Holds the second message alone, so reading the messages must also have cleared the first.
    EXPECT_EQ(messages(), "Quadtree::remove: Object TestActor [1 2 3 4] not in quadtree \n");

    ZenSetOptimizeMode(1); // in this mode the set trusts its callers, who may be wrong
    EXPECT_EQ(set->tree()->remove(actor), 0ul);
    EXPECT_EQ(set->bbox2d(nullptr), Zen2dRect());
    // The mode is not tied to this set, so it is put back before anything else runs.
    ZenSetOptimizeMode(0);
    set->tree()->empty(0);
    set->tree()->add(actor);
    EXPECT_EQ(set->tree()->count(), 1u);
}

TEST_F(IndexedSetTest, AllActorsMoveAtOnce)
{
    for (int i = 0; i < 50; ++i)
        add({i, i, 5, 5});
    // Changes the tree while apply() is still walking through it. It captures nothing, so it can
    // be passed as a plain function, and the tree comes as the data pointer.
    const auto move = [](ZenActor* actor, void* tree) {
        static_cast<ZenQuadtree*>(tree)->remove(actor);
        actor->apply2d(Zen2dMatrix(Zen2dPoint(100, 0)));
        static_cast<ZenQuadtree*>(tree)->add(actor);
    };
    set->tree()->apply(move, set->tree());
    // The actors began at 0 to 49 and are 5 wide, hence 54. One that was visited twice would lie
    // at 200 or beyond, and one that was missed would still be left of 100.
    EXPECT_EQ(set->bbox2d(nullptr), Zen2dRect(100, 0, 54, 54));
}

TEST_F(IndexedSetTest, IsSavedWithItsActorsAndCopiedWithoutThem)
{
    for (int i = 0; i < 10; ++i)
        add({10 * i, 10 * i, 5, 5});
    set->apply2d(Zen2dMatrix(Zen2dPoint(50, 50))); // the actors keep their own coordinates
    std::stringstream file;
    stage->save(file);
    ZenStage* const other = openStage({500, 100, 100, 100});
    ASSERT_TRUE(other->read(file, -1));
    // The last actor covers 90 to 94. Had the move by 50 counted, it would start at 140 and this
    // point would miss it.
    auto* const read = dynamic_cast<ZenIndexedSet*>(other->contains({92, 92}, nullptr, 0, nullptr));
    ASSERT_TRUE(read);
    EXPECT_EQ(read->tree()->count(), 10u);
    EXPECT_EQ(read->bbox2d(nullptr), Zen2dRect(0, 0, 95, 95));
    other->drawAll(nullptr, 1);
    EXPECT_EQ(colourAt(other, 92, 92), red);

    // No stage takes the copy, so the test has to free it.
    const std::unique_ptr<ZenActor> copy(read->copy());
    EXPECT_EQ(copy->bbox2d(nullptr), Zen2dRect());
    read->tree()->empty(1);
    EXPECT_FALSE(read->contains2d({92, 92}, nullptr));
}

} // namespace
