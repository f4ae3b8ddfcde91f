/*
 * Checks the hash tables that lead from keys to pointers, and the shared keys that ZenGetKey()
 * hands out for names. ZenHashTable goes by the address of a key and keeps several pairs for it,
 * whereas ZenStringHashTable goes by the text and keeps one value for a name. In both, remove()
 * tells whether the bucket has been used, not whether a pair was taken out; count() shows that.
 */
#include <zen/table.h>

#include <gtest/gtest.h>

#include <string>

namespace {

// Only the addresses of these matter; they serve as distinct keys and values and are not read.
char values[2];
void* const a = &values[0];
void* const b = &values[1];

// Static objects of applications use the library before main() and after it.
struct Early {
    Early() { names.append(ZenGetKey("made before main", 1)); }
    // Deleting a key also takes it out of the library's own table, so that table must still work
    // while static objects are destroyed. The list is a member and therefore outlives this body.
    ~Early() { delete static_cast<ZenKey*>(names[0]); }
    ZenList names;
} early;

} // namespace

TEST(HashTable, KeepsEveryPairOfAKey)
{
    ZenHashTable table(7);
    EXPECT_EQ(table.remove(a), 0u) << "its bucket was never used";
    EXPECT_EQ(table.get(a), nullptr);
    EXPECT_EQ(table.put(a, a), 1u);
    table.put(a, b);
    EXPECT_EQ(table.count(), 2u);
    EXPECT_EQ(table.get(a), a);
    // One call takes out one pair, the one that was put first; the pair with b remains.
    EXPECT_EQ(table.remove(a), 1u);
    EXPECT_EQ(table.get(a), b);
    table.remove(a);
    EXPECT_EQ(table.remove(a), 1u) << "nothing matched in a used bucket";
    EXPECT_EQ(table.count(), 0u);
}

TEST(HashTable, BucketsFollowTheKeysAddress)
{
    ZenHashTable table(1000);
    // All 64 bits of the address must count: the whole number gives bucket 336, its lower half
    // alone would give 16. The address is never followed.
    void* key = reinterpret_cast<void*>(0xFFFFFFFF00000010ul);
    table.put(key, a);
    ASSERT_TRUE(table.bucket(0xFFFFFFFF00000010ul % 1000));
    EXPECT_EQ(table.bucket(0xFFFFFFFF00000010ul % 1000)->get(key), a);
}

TEST(StringTable, ANameHasOneValue)
{
    ZenStringHashTable table(10);
    // Equal texts at different addresses, so the table has to compare the characters.
    const std::string first = "name", second = "name";
    EXPECT_EQ(table.put(first.c_str(), a), 1u);
    EXPECT_EQ(table.put(second.c_str(), b), 1u);
    table.put("mane", a); // shares the bucket
    EXPECT_EQ(table.count(), 2u);
    EXPECT_EQ(table.get("name"), b);
    // The table stores the caller's pointer and makes no copy, so the text must live as long as
    // its entry.
    EXPECT_EQ(table.bucket(table.makeKey("name") % 10)->first->key, first.c_str()) << "the first pointer stays";

    table.empty();
    EXPECT_EQ(table.count(), 0u);
    EXPECT_EQ(table.get("name"), nullptr);
    EXPECT_EQ(table.get(nullptr), nullptr);
    table.put("name", a);
    EXPECT_EQ(table.get("name"), a);
}

TEST(StringTable, HashesBytesWithoutSign)
{
    ZenStringHashTable table(10);
    EXPECT_EQ(table.makeKey(""), 0ul);
    // The hash is the sum of the bytes, here 195 + 169 = 364. With signed characters it would be
    // -61 - 87, and a negative sum is no use for choosing a bucket.
    EXPECT_EQ(table.makeKey("\xC3\xA9"), 0xC3ul + 0xA9ul);
    table.put("\xC3\xA9", a);
    EXPECT_EQ(table.get("\xC3\xA9"), a);
}

TEST(StringTable, RemovesByNameOrByNameAndValue)
{
    // With a single bucket all names share one chain, so the removals below have to relink it in
    // the middle and at its ends.
    ZenStringHashTable table(1);
    EXPECT_EQ(table.remove("x"), 0u) << "its bucket was never used";
    EXPECT_EQ(table.remove("x", a), 0u);
    for (const char* name : {"x", "y", "z"})
        table.put(name, a);

    EXPECT_EQ(table.remove("y", b), 1u);
    EXPECT_EQ(table.count(), 3u) << "y stands for another value";
    EXPECT_EQ(table.remove("y", a), 1u);
    EXPECT_EQ(table.remove("x"), 1u);
    EXPECT_EQ(table.remove("x"), 1u);
    EXPECT_EQ(table.count(), 1u);
    EXPECT_EQ(table.get("x"), nullptr);
    EXPECT_EQ(table.get("y"), nullptr);
    EXPECT_EQ(table.get("z"), a);

    // An emptied chain must forget both its ends, or the next names would be linked to an entry
    // that is gone. They have to follow in the order of putting, y before x.
    table.remove("z"); // the last one of its bucket
    for (const char* name : {"y", "x"})
        table.put(name, b);
    EXPECT_EQ(table.bucket(0)->length(), 2u);
    EXPECT_STREQ(static_cast<const char*>(table.bucket(0)->first->key), "y");
    EXPECT_EQ(table.get("x"), b);
}

TEST(Key, EqualNamesGiveTheSameKey)
{
    EXPECT_EQ(ZenGetKey("a name", 0), nullptr);
    EXPECT_EQ(ZenGetKey(nullptr, 1), nullptr);
    std::string text = "a name";
    ZenKey* key = ZenGetKey(text.c_str(), 1);
    // The key has a copy of the name, so changing the caller's text does not reach it.
    text = "other";
    EXPECT_STREQ(key->name, "a name");
    EXPECT_EQ(ZenGetKey("a name", 1), key);
    EXPECT_EQ(ZenGetKey("a name", 0), key);
    // The same letters in another order have the same byte sum, so a match needs the whole text.
    EXPECT_NE(ZenGetKey("a mane", 1), key);
    delete key;
    EXPECT_EQ(ZenGetKey("a name", 0), nullptr);
}

TEST(Key, StaticObjectsMayMakeAndDeleteThem)
{
    // The key was made while static objects were being constructed, and its owner deletes it only
    // after main(), so this test must leave it alone.
    EXPECT_EQ(ZenGetKey("made before main", 0), early.names[0]);
}
