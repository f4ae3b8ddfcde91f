/*
 * Exercises ZenList, the bare ZenLink chain below it and the association list ZenAList. Tables
 * give the contents before and after an operation, and contents() reads a list back while checking
 * that its first and last pointers agree with the chain. The lists hold plain pointers, so the
 * tests compare addresses and do not look at what is stored there.
 */
#include <zen/list.h>

#include <gmock/gmock.h>

#include <vector>

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// The array exists for its four distinct addresses; its elements are not read.
char values[4];
void* const a = &values[0];
void* const b = &values[1];
void* const c = &values[2];
void* const absent = &values[3];

std::vector<void*> contents(const ZenList& list)
{
    std::vector<void*> found;
    for (const ZenLink* link = list.first; link; link = link->next) {
        found.push_back(link->value);
        // The last pointer must name the link without a successor and no other, so a wrong end
        // shows up in every test that reads a list this way.
        EXPECT_EQ(link == list.last, !link->next);
    }
    EXPECT_EQ(!list.first, !list.last);
    return found;
}

void append(ZenList& list, const std::vector<void*>& added)
{
    for (void* value : added)
        list.append(value);
}

} // namespace

TEST(List, GrowsAtBothEnds)
{
    ZenList list;
    list.insert(b);
    list.append(c);
    // Both ends take either a value or a ready link. A value may be held twice, as a is here.
    list.insert(new ZenLink(a));
    list.append(new ZenLink(a));
    EXPECT_THAT(contents(list), ElementsAre(a, b, c, a));
    list.empty();
    EXPECT_THAT(contents(list), IsEmpty());
    // Appending after empty() fails if the list still remembers its old last link.
    list.append(new ZenLink(c));
    EXPECT_THAT(contents(list), ElementsAre(c));
}

TEST(List, RemovalKeepsBothEndsRight)
{
    // When a value is held twice, remove() takes the one nearer to the front: a, b, a becomes b,
    // a. The result is the number of links removed, 0 or 1.
    const struct {
        const char* what;
        std::vector<void*> before;
        void* removed;
        unsigned long result;
        std::vector<void*> after;
    } cases[] = {
        {"the only one", {a}, a, 1, {}},
        {"the first", {a, b}, a, 1, {b}},
        {"the last", {a, b}, b, 1, {a}},
        {"one in the middle", {a, b, c}, b, 1, {a, c}},
        {"the nearer of two", {a, b, a}, a, 1, {b, a}},
        {"one that is absent", {a, b}, absent, 0, {a, b}},
        {"from an empty list", {}, a, 0, {}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.what);
        ZenList list;
        append(list, row.before);
        EXPECT_EQ(list.remove(row.removed), row.result);
        EXPECT_EQ(contents(list), row.after);
        // A last pointer left on the removed link would send this append into a dead link, so the
        // end is tested by using it.
        list.append(c);
        EXPECT_EQ(list.last->value, c);
        EXPECT_EQ(contents(list).size(), row.after.size() + 1);
    }
}

TEST(List, ARemovedLinkBelongsToTheCaller)
{
    ZenList list;
    append(list, {a, b, c});
    // removeLink() unhooks the link without deleting it and clears its next pointer. The caller
    // must delete it or, as below, hand it to a list again.
    ZenLink* link = list.removeLink(b);
    ASSERT_TRUE(link);
    EXPECT_EQ(link->value, b);
    EXPECT_EQ(link->next, nullptr);
    EXPECT_EQ(list.removeLink(b), nullptr);
    list.append(link);
    EXPECT_THAT(contents(list), ElementsAre(a, c, b));
}

TEST(List, ValuesChangePlaces)
{
    using Move = void (*)(ZenList&);
    // push moves a value one place towards the front and pop one place towards the end; at the end
    // in question, or without the value, nothing changes. For a, b, a the push takes the later a,
    // since the first has no link before it, and gives a, a, b. swap exchanges the first link of
    // each value, and does nothing if one is absent.
    const struct {
        const char* what;
        std::vector<void*> before;
        Move move;
        std::vector<void*> after;
    } cases[] = {
        {"push", {a, b, c}, [](ZenList& list) { list.push(c); }, {a, c, b}},
        {"push the first", {a, b}, [](ZenList& list) { list.push(a); }, {a, b}},
        {"push one held twice", {a, b, a}, [](ZenList& list) { list.push(a); }, {a, a, b}},
        {"push alone", {a}, [](ZenList& list) { list.push(a); }, {a}},
        {"push into nothing", {}, [](ZenList& list) { list.push(a); }, {}},
        {"pop", {a, b, c}, [](ZenList& list) { list.pop(a); }, {b, a, c}},
        {"pop the last", {a, b}, [](ZenList& list) { list.pop(b); }, {a, b}},
        {"pop from nothing", {}, [](ZenList& list) { list.pop(a); }, {}},
        {"swap", {a, b, c, a}, [](ZenList& list) { list.swap(c, a); }, {c, b, a, a}},
        {"swap with an absent one", {a, b}, [](ZenList& list) { list.swap(a, absent); }, {a, b}},
        {"swap with itself", {a, b}, [](ZenList& list) { list.swap(b, b); }, {a, b}},
    };
    for (const auto& row : cases) {
        SCOPED_TRACE(row.what);
        ZenList list;
        append(list, row.before);
        row.move(list);
        EXPECT_EQ(contents(list), row.after);
    }
}

TEST(List, IsReadByIndex)
{
    ZenList list;
    // An index past the end gives null for reading and for setValue(), which otherwise returns the
    // link it changed. It does not lengthen the list.
    EXPECT_EQ(list[0], nullptr);
    EXPECT_EQ(list.setValue(0, a), nullptr);
    append(list, {a, b});
    EXPECT_EQ(list[1], b);
    EXPECT_EQ(list[2], nullptr);
    EXPECT_EQ(list.setValue(1, c), list.last);
    EXPECT_EQ(list.setValue(2, c), nullptr);
    EXPECT_EQ(list.length(), 2u);
    EXPECT_EQ(list.find(c), list.last);
    EXPECT_EQ(list.find(b), nullptr);
}

TEST(Link, ABareChainIsHandledByItsHead)
{
    // A bare chain has no list object to keep its head, so remove() returns the head that is valid
    // afterwards. It must be stored when the first link may go; null means that the chain is used
    // up.
    ZenLink* chain = new ZenLink(a, new ZenLink(b, new ZenLink(c)));
    EXPECT_EQ(chain->remove(absent), chain);
    EXPECT_EQ(chain->remove(b), chain);
    EXPECT_EQ(chain->length(), 2u);
    EXPECT_EQ(chain->last()->value, c);
    chain = chain->remove(a);
    ASSERT_TRUE(chain);
    EXPECT_EQ(chain->value, c);
    EXPECT_EQ(chain->remove(c), nullptr);
}

TEST(List, AMillionCellsGoWithoutExhaustingTheStack)
{
    // The real check is the destruction of both lists at the end of the test: one nested call per
    // link would need a million stack frames.
    ZenList list;
    ZenAList pairs;
    for (int i = 0; i < 1000000; ++i) {
        list.append(a);
        pairs.insert(a, b);
    }
}

TEST(AssociationList, TheFirstPairOfAKeyCounts)
{
    ZenAList list;
    // replace() changes an existing pair and does not add a missing key.
    EXPECT_EQ(list.replace(a, b), 0u);
    EXPECT_EQ(list.length(), 0u);

    list.append(a, b);
    list.append(a, c);
    list.insert(b, nullptr);
    EXPECT_EQ(list.get(a), b);
    // The key a now has two pairs. replace() and remove() touch the first, so after the removal
    // get() finds c, which the second pair has held all along.
    EXPECT_EQ(list.replace(a, a), 1u);
    EXPECT_EQ(list.get(a), a);
    EXPECT_EQ(list.remove(a), 1u);
    EXPECT_EQ(list.get(a), c);
    EXPECT_EQ(list.length(), 2u);

    // get() gives null both for a missing key and for a stored null; find() tells them apart.
    EXPECT_EQ(list.get(b), nullptr);
    EXPECT_EQ(list.find(b), 1u) << "a stored null is there";
    EXPECT_EQ(list.find(absent), 0u);
    EXPECT_EQ(list.remove(absent), 0u);
    list.empty();
    EXPECT_EQ(list.find(b), 0u);
}
