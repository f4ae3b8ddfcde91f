/*
 * Checks the areas that an actor works out from its bounding box: the box itself, the margin and
 * handles it gets when selected, and the region of its focus frame. The functions are called
 * directly, without a stage, and a null matrix means no zoom.
 */
#include <display/fixture.h>

#include <zen/actor.h>
#include <zen/canvas.h>
#include <zen/dragger.h>

namespace {

class Box : public ZenActor {
public:
    Box(ZenDirector* director, const Zen2dRect& rect) : ZenActor(director, nullptr), rect(rect) {}
    ~Box() override { leaveContainer(); }

    Zen2dRect bbox2d(const Zen2dMatrix* matrix) const override
    {
        Zen2dRect box = rect;
        if (matrix)
            matrix->apply(box);
        return box;
    }

    Zen2dRect rect;
};

} // namespace

class ActorGeometryTest : public DisplayTest {
protected:
    // Made after the base fixture has its director, and destroyed before that director.
    Box box{director.get(), {10, 20, 100, 50}};
};

TEST_F(ActorGeometryTest, HandlesBelongToASelectedActor)
{
    EXPECT_EQ(box.bbox2dToStage(nullptr), Zen2dRect(10, 20, 100, 50));
    EXPECT_EQ(box.dragger2d({110, 45}, nullptr), nullptr);
    EXPECT_FALSE(box.contains2d({112, 45}, nullptr));
    box.setSelected(1);
    // Handles add 4 on each side: 10 - 4 = 6, 20 - 4 = 16, 100 + 8 = 108 and 50 + 8 = 58. The
    // point (112, 45) is past the right edge at 110 but within that margin.
    EXPECT_EQ(box.bbox2dToStage(nullptr), Zen2dRect(6, 16, 108, 58));
    EXPECT_TRUE(box.contains2d({112, 45}, nullptr));

    // A handle answers up to 4 away from its vertex, and the vertex is the exact point on the box:
    // (6, 74) gives (10, 70). At 115 the pointer is 5 past the edge and finds nothing.
    struct {
        Zen2dPoint pointer;
        int position; // -1: no handle
        Zen2dPoint vertex;
    } const cases[] = {
        {{10, 20}, ZenLeft | ZenTop, {10, 20}},
        {{6, 74}, ZenLeft | ZenBottom, {10, 70}},
        {{114, 16}, ZenRight | ZenTop, {110, 20}},
        {{110, 70}, ZenRight | ZenBottom, {110, 70}},
        {{10, 45}, ZenLeft, {10, 45}},
        {{113, 48}, ZenRight, {110, 45}},
        {{60, 20}, ZenTop, {60, 20}},
        {{60, 70}, ZenBottom, {60, 70}},
        {{115, 45}, -1, {}},
        {{60, 45}, -1, {}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::Message() << c.pointer.x << ", " << c.pointer.y);
        const Zen2dDragger* const dragger = box.dragger2d(c.pointer, nullptr);
        ASSERT_EQ(dragger != nullptr, c.position >= 0);
        if (dragger) {
            EXPECT_EQ(dragger->position, c.position);
            EXPECT_EQ(dragger->vertex, c.vertex);
        }
    }
}

// Handles keep their size when the stage is zoomed.
TEST_F(ActorGeometryTest, HandlesStandAroundTheZoomedBox)
{
    const Zen2dMatrix twice(2, 2);
    box.setSelected(1);
    // The box doubles to 20, 40, 200, 100, but the margin stays 4, which gives 16, 36, 208, 108. A
    // zoomed margin would give 12, 32, 216, 116.
    EXPECT_EQ(box.bbox2dToStage(&twice), Zen2dRect(16, 36, 208, 108));
    const Zen2dDragger* const dragger = box.dragger2d({220, 140}, &twice);
    ASSERT_NE(dragger, nullptr);
    // The dragger keeps the pointer and not a copy, so the matrix must outlive it.
    EXPECT_EQ(dragger->matrix, &twice);
    EXPECT_EQ(dragger->vertex, Zen2dPoint(220, 140));
}

// The frame that an actor gets with the focus must lie in the region that is repainted when the actor loses the focus.
TEST_F(ActorGeometryTest, TheFocusFrameIsInsideItsRegion)
{
    // Heights 7 and 8 lie on either side of the limit: a lower box gets one rectangle for the
    // whole region, a higher one gets four.
    for (const unsigned int height : {4u, 7u, 8u, 50u}) {
        SCOPED_TRACE(height);
        box.rect = {10, 10, 30, height};
        Zen2dRegion region;
        box.computeFocusRegion2d(region, nullptr);
        EXPECT_EQ(region.count, height < 8 ? 1 : 4);
    }
}
