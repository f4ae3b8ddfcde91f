#include <stage/picture.h>

#include <zen/link_image.h>

#include <gmock/gmock.h>

#include <map>

namespace {

class TreeLayoutTest : public PictureTest {
protected:
    ZenLinkImage* link(ZenActor* from, ZenActor* to)
    {
        auto* const image = new ZenLinkImage(director.get(), from, to, 0, 1, nullptr);
        stage->append(image, 0);
        return image;
    }

    static constexpr Zen2dRect anywhere{200, 5, 10, 20};
};

TEST_F(TreeLayoutTest, ChildrenStandBesideTheMiddleOfTheirParent)
{
    TestActor *const root = addBox({10, 100, 30, 40}), *const first = addBox({200, 5, 10, 20}),
                     *const second = addBox({150, 5, 10, 30}), *const below = addBox({5, 5, 15, 50}),
                     *const belowToo = addBox({90, 9, 15, 50}), *const alone = addBox({70, 70, 5, 5});
    link(root, second);
    link(root, first); // the tree begins with the newest link
    stage->pretty(root, 15, 10);
    EXPECT_EQ(root->rect, Zen2dRect(10, 100, 30, 40));
    EXPECT_EQ(first->rect, Zen2dRect(55, 90, 10, 20));
    EXPECT_EQ(second->rect, Zen2dRect(55, 120, 10, 30));

    link(first, belowToo);
    link(first, below); // the actors below the first one take 110, and 150 with the other one
    stage->pretty(root, 15, 10);
    EXPECT_EQ(below->rect, Zen2dRect(80, 45, 15, 50));
    EXPECT_EQ(belowToo->rect, Zen2dRect(80, 105, 15, 50));
    EXPECT_EQ(first->rect, Zen2dRect(55, 90, 10, 20));
    EXPECT_EQ(second->rect, Zen2dRect(55, 165, 10, 30));
    EXPECT_EQ(alone->rect, Zen2dRect(70, 70, 5, 5));
    EXPECT_TRUE(looksFresh());
}

// An actor gets one place although several links lead to it. Links that lead back to the root count for nothing, and
// the marks of the search are gone afterwards.
TEST_F(TreeLayoutTest, FollowsEachActorOnce)
{
    TestActor *const root = addBox({10, 80, 20, 20}), *const up = addBox(anywhere), *const down = addBox(anywhere),
                     *const shared = addBox(anywhere), *const hidden = addBox(anywhere);
    link(down, shared);
    link(up, shared);
    link(shared, root);
    link(root, hidden)->setVisible(0);
    link(root, down);
    link(root, up);
    shared->setProperty(ZenVisitedFlag); // a damaged file may set this flag
    stage->pretty(root, 10, 10);
    stage->pretty(root, 10, 10);
    // Three links with two gaps take 60. The hidden link leaves its place empty.
    EXPECT_EQ(root->rect, Zen2dRect(10, 80, 20, 20));
    EXPECT_EQ(up->rect, Zen2dRect(40, 60, 10, 20));
    EXPECT_EQ(down->rect, Zen2dRect(40, 90, 10, 20));
    EXPECT_EQ(shared->rect, Zen2dRect(60, 60, 10, 20));
    EXPECT_EQ(hidden->rect, anywhere);
    unsigned int count;
    const std::unique_ptr<ZenActor*[]> all(stage->objects(count));
    for (unsigned int i = 0; i < count; ++i)
        EXPECT_FALSE(all[i]->getProperty(ZenVisitedFlag));
}

TEST_F(TreeLayoutTest, ALongChainNeedsNoDeepCalls)
{
    constexpr int length = 20000;
    stage->beginDrawing();
    TestActor *const root = addBox({0, 100, 1, 1}), *last = root;
    for (int i = 0; i < length; ++i) {
        TestActor* const next = addBox(anywhere);
        link(last, next);
        last = next;
    }
    stage->pretty(root, 0, 0);
    EXPECT_EQ(last->rect.x, 1 + 10 * (length - 1));
    stage->abortDrawing();
}

} // namespace
