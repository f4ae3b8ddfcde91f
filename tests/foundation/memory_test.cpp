/*
 * Checks the pool that serves small blocks, by comparing the addresses it hands out. Requests of
 * up to 64 bytes are cut one after another from chunks and reused after release, while larger ones
 * bypass the pool. With the address sanitizer, further tests look at released links and at a
 * process that runs out of memory.
 */
#include <zen/list.h>

#include <gtest/gtest.h>

#include <cstdlib>

namespace {

// Returns char pointers so that differences between blocks count bytes.
char* take(ZenMemoryManager& pool, unsigned int size)
{
    return static_cast<char*>(pool.alloc(size));
}

} // namespace

TEST(MemoryPool, RequestsAreServedFromTheNextMultipleOfEightBytes)
{
    constexpr struct {
        unsigned int size, block;
    } cases[] = {{1, 8}, {8, 8}, {9, 16}, {16, 16}, {57, 64}, {64, 64}};
    for (const auto& [size, block] : cases) {
        ZenMemoryManager pool;
        char* first = take(pool, size);
        EXPECT_EQ(take(pool, size) - first, block) << size;
        // The size given on release is rounded like the one requested: a block released as 9 bytes
        // serves the next request for 16.
        pool.release(first, size);
        EXPECT_EQ(take(pool, block), first) << "the released block of " << size << " bytes comes first";
    }
}

TEST(MemoryPool, LargeRequestsGoToTheSystemAndBack)
{
    ZenMemoryManager pool;
    char* next = take(pool, 8);
    char* large = take(pool, 65);
    ASSERT_TRUE(large);
    large[64] = 1;
    pool.release(large, 65); // the sanitizers report a block that is lost or freed wrongly
    pool.release(nullptr, 65);
    pool.release(nullptr, 8);
    // The pool goes on right behind its first block, so neither the large block nor the null
    // pointers have entered it.
    EXPECT_EQ(take(pool, 8), next + 8);
}

TEST(MemoryPool, AChunkIsUsedToItsEnd)
{
    ZenMemoryManager pool;
    char* first = take(pool, 8);
    for (int i = 1; i < 507; ++i)
        ASSERT_EQ(take(pool, 8), first + 8 * i);
    char* second = take(pool, 48); // 40 bytes are left
    EXPECT_TRUE(second < first || second >= first + 4096);
    // 33 is rounded to 40 and fills the first chunk exactly: 507 * 8 + 40 = 4096. Opening a second
    // chunk must not discard this rest.
    EXPECT_EQ(take(pool, 33), first + 507 * 8);
    // The second chunk is larger: 170 blocks of 48 bytes take 8160 of 8192.
    for (int i = 1; i < 8192 / 48; ++i)
        ASSERT_EQ(take(pool, 48), second + 48 * i);
}

#ifdef ZENTOR_SANITIZE

TEST(MemoryPoolDeathTest, TheSanitizerSeesReleasedBlocks)
{
    auto* link = new ZenLink(nullptr);
    delete link;
    EXPECT_DEATH(link->value = nullptr, "use-after-poison");
    EXPECT_DEATH(delete link, "use-after-poison");
}

// A process that is refused blocks above 1 MB goes on with the memory it has.
TEST(MemoryPoolDeathTest, RefusedMemoryIsReportedAndNeverInvented)
{
    // In this style the child starts the program anew, so the sanitizer reads the options set
    // below; a plain fork would keep those of the parent.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    setenv("ASAN_OPTIONS", "allocator_may_return_null=1:max_allocation_size_mb=1:detect_leaks=0", 1);
    const auto exhaust = [] {
        ZenList list;
        const ZenLink* last;
        // An append that gets no memory leaves the last link unchanged, which ends the loop.
        do {
            last = list.last;
            list.append(&list);
        } while (list.last != last);
        const unsigned int length = list.length();
        for (int refusal = 0; refusal < 100; ++refusal) // so often that doubled sizes would exceed their type
            list.append(&list);
        const bool unchanged = list.length() == length;
        // One link is given back, so one append must succeed again even after a hundred refusals.
        list.remove(&list);
        list.append(&list);
        std::exit(unchanged && list.length() == length ? 0 : 1);
    };
    EXPECT_EXIT(exhaust(), testing::ExitedWithCode(0), "");
    unsetenv("ASAN_OPTIONS");
}

#endif
