/*
 * Checks how a ZenShare counts its locks, hands out its array by type and write permission, and
 * warns when its memory overlaps that of another share. The constructor arguments are the number
 * of elements, the array, and the flags for read-only and owned. New shares are compared with
 * those already listed, so the order of construction decides which one warns.
 */
#include "geometry3d/arrays.h"

namespace {

constexpr const char* kOwnedTwice = "# ZenShare warning : Two shared objects defined with the same data array (1).\n";
constexpr const char* kWritableTwice =
    "# ZenShare warning : Two shared objects defined with the same data array (2).\n";

// Reports its own destruction through a flag of the test, which must outlive the share. The array
// is passed as writable and not owned.
class WatchedShare : public ZenShare {
public:
    WatchedShare(unsigned int cardinal, Zen3dPoint* points, bool& dropped) :
        ZenShare(cardinal, points, 0, 0), m_dropped(dropped)
    {
    }
    ~WatchedShare() override { m_dropped = true; }

private:
    bool& m_dropped;
};

TEST(Share, LivesUntilItsLastLockIsGivenBackAndLeavesABorrowedArrayAlone)
{
    Zen3dPoint points[2];
    bool dropped = false;
    // Made with new, because giving back the last lock deletes the share.
    ZenShare* const share = new WatchedShare(2, points, dropped);
    share->lock();
    share->lock();
    share->unLock();
    EXPECT_FALSE(dropped);
    share->unLock();
    EXPECT_TRUE(dropped);
    // The array is still the test's own and can be written after the share is gone.
    points[1].x = 1;
}

TEST(Share, GivesItsArrayOnlyAsWhatItIsAndOnlyToThoseWhoMayWrite)
{
    Zen4dPoint points[2];
    ZenShare share(2, points, 0, 0);
    EXPECT_EQ(share.points4d(), points);
    EXPECT_EQ(share.points4dToBeChanged(), points);
    EXPECT_EQ(share.points(), nullptr);
    EXPECT_EQ(share.index(), nullptr);
    // Read-only closes the way to change the array, while reading still works.
    share.setFlags(1, 0);
    EXPECT_EQ(share.points4d(), points);
    EXPECT_EQ(share.points4dToBeChanged(), nullptr);
}

TEST(Share, WarnsOfOthersOverTheSameMemory)
{
    ZenRGB colors[10];
    const struct {
        const char* what;
        unsigned int first, count;
        unsigned long readOnly, owned;
        const char* warning;
    } cases[] = {
        {"the whole array", 2, 4, 0, 0, kWritableTwice},
        {"an owned one", 2, 4, 0, 1, kOwnedTwice},
        {"a read-only one", 2, 4, 1, 0, kWritableTwice},
        {"its end", 5, 3, 0, 0, kWritableTwice},
        {"its beginning", 0, 3, 0, 0, kWritableTwice},
        {"all around", 0, 10, 0, 0, kWritableTwice},
        {"none before it", 0, 2, 0, 0, ""},
        {"none behind it", 6, 4, 0, 0, ""},
        {"nothing, inside", 3, 0, 0, 0, kWritableTwice},
        {"nothing, behind", 6, 0, 0, 0, ""},
    };
    // Covers the elements 2 to 5. A range of 5 to 7 or 0 to 2 meets it in one element; 0 to 1 and
    // 6 to 9 just miss it. An empty share warns if its address lies inside, as at 3, but not at 6,
    // just behind the end.
    const ZenShare share(4, colors + 2, 0, 0);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        EXPECT_EQ(printedBy([&] {
                      ZenShare other(c.count, colors + c.first, c.readOnly, c.owned);
                      // Takes back the ownership before the destructor runs, since this memory is
                      // part of a local array and must not be freed.
                      other.setFlags(0, 0);
                  }),
                  c.warning);
    }
}

TEST(Share, WarnsOncePerListedShare)
{
    Zen3dVector normals[6];
    // These two lie side by side, elements 0 to 2 and 3 to 5, so a share over all six meets both.
    const ZenShare first(3, normals, 0, 0), second(3, normals + 3, 0, 0);
    EXPECT_EQ(printedBy([&] {
                  const ZenShare both(6, normals, 0, 0); // shares the array of the first one, and is not listed itself
                  const ZenShare again(1, normals, 0, 0);
                  EXPECT_EQ(first.check(), 1u);
              }),
              std::string(kWritableTwice) + kWritableTwice + kWritableTwice);
}

TEST(Share, DoesNotMindReadersNorOtherTypes)
{
    float memory[30];
    EXPECT_EQ(printedBy([&] {
                  const ZenShare colors(10, reinterpret_cast<ZenRGB*>(memory), 1, 0);
                  const ZenShare normals(10, reinterpret_cast<Zen3dVector*>(memory), 0, 0);
                  // It overlaps a reader of its own type and a writable share of another type, and
                  // neither counts.
                  const ZenShare reader(10, reinterpret_cast<ZenRGB*>(memory), 1, 0);
                  EXPECT_EQ(reader.check(), 0u);
              }),
              "");
}

} // namespace
