/*
 * Checks faces and face sets in memory: the colour and normal that belong to a face, the printed
 * form, copies, and the bounding box of a set. The box grows as faces are added, but it is stored,
 * so later changes to a face show only after computeBBox. The triangle helper gives each face a
 * box that is easy to foresee.
 */
#include "geometry3d/arrays.h"

#include <zen/face_set.h>

namespace {

// Returns a triangle whose volume begins at `origin` and has the given size.
ZenFace* triangle(const Zen3dPoint& origin, float size)
{
    auto* const face = new ZenFace;
    // The third point is moved by the size along all three axes. For a size above 0, the box
    // therefore reaches from the origin by that size in each direction.
    face->setNonIndexed(
        shareOf<Zen3dPoint>(
            {origin, {origin.x + size, origin.y, origin.z}, {origin.x + size, origin.y + size, origin.z + size}}),
        nullptr, nullptr, nullptr, nullptr);
    return face;
}

TEST(Face, HasAColourAndANormalOfItsOwn)
{
    const std::unique_ptr<ZenFace> face(triangle({0, 0, 0}, 1));
    Zen3dVector normal(7, 7, 7);
    EXPECT_FALSE(face->computeNormal(normal)); // does not depend on the vertices
    EXPECT_EQ(normal, Zen3dVector(7, 7, 7));
    const ZenRGB red(1, 0, 0), blue(0, 0, 1);
    const Zen3dVector up(0, 0, 1);
    // Taking away a colour that was never set is allowed.
    face->color(nullptr);
    face->color(&red);
    face->normal(&up);
    EXPECT_TRUE(face->computeNormal(normal));
    EXPECT_EQ(normal, up);

    const std::unique_ptr<ZenFace> copy(face->copy());
    // One property of the copy is replaced and the other removed. The original must show neither
    // change.
    copy->color(&blue);
    copy->normal(nullptr);
    EXPECT_EQ(*face->color(), red);
    EXPECT_EQ(*face->normal(), up);
    EXPECT_EQ(copy->normal(), nullptr);
    EXPECT_EQ(copy->bbox3d(), face->bbox3d());
}

TEST(Face, PrintsItself)
{
    ZenFace face;
    EXPECT_THAT(printedBy([&] { face.print(); }),
                testing::StartsWith("Begin ZenFace :\n  No face color.\n  No face normal.\n Begin ZenVertexData :\n"));
    const ZenRGB red(1, 0, 0);
    const Zen3dVector up(0, 0, 1);
    face.color(&red);
    face.normal(&up);
    const std::string text = printedBy([&] { face.print(); });
    EXPECT_THAT(text, testing::StartsWith("Begin ZenFace :\n  Face color : <1.000000, 0.000000, 0.000000>\n"
                                          "  Face normal : <0.000000, 0.000000, 1.000000>\n"));
    EXPECT_THAT(text, testing::EndsWith(" End ZenVertexData.\nEnd ZenFace.\n"));
}

TEST(FaceSet, ReachesAroundItsFaces)
{
    ZenFaceSet set(0);
    // An empty set can compute its box too and gets the default volume.
    set.computeBBox();
    EXPECT_EQ(set.bbox3d(), Zen3dVolume());
    ZenFace* const first = triangle({10, 10, 10}, 1);
    set.add(first);
    // The box of the first face is taken over as it is, not joined with the empty one.
    EXPECT_EQ(set.bbox3d(), first->bbox3d());
    set.insert(triangle({5, 10, 10}, 2));
    // The new face went to the front, so the first one moved to place 1.
    EXPECT_EQ(set.faces()[1].get(), first);
    // The faces reach from 10 to 11 and from 5 to 7 in x, together 5 to 11, which is 6 wide. In y
    // and z the larger one, 10 to 12, decides.
    EXPECT_EQ(set.bbox3d(), Zen3dVolume({5, 10, 10}, {6, 2, 2}));
    // The set does not notice that a point of its face has moved, and keeps its box until it is
    // computed again.
    first->changePoint(0, Zen3dPoint(10, 0, 10), nullptr, nullptr, nullptr, nullptr);
    EXPECT_EQ(set.bbox3d().origin.y, 10);
    set.computeBBox();
    EXPECT_EQ(set.bbox3d().origin.y, 0);
}

TEST(FaceSet, CopiesLiveOnTheirOwn)
{
    auto set = std::make_unique<ZenFaceSet>(2, triangle({0, 0, 0}, 1), triangle({3, 0, 0}, 1));
    const ZenFaceSet copy(*set);
    const std::string text = printedBy([&] { set->print(); });
    // The original is destroyed before the copy is printed, so the copy must not depend on it.
    set.reset();
    EXPECT_EQ(printedBy([&] { copy.print(); }), text);
    EXPECT_THAT(text, testing::StartsWith("Begin ZenFaceSet (n = 2) :\n\nBegin ZenFace :\n"));
    EXPECT_THAT(text, testing::EndsWith("End ZenFace.\n\nEnd ZenFaceSet.\n"));
    EXPECT_EQ(copy.bbox3d(), Zen3dVolume({0, 0, 0}, {4, 1, 1}));
}

} // namespace
