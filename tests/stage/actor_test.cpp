/*
 * Exercises one actor at a time outside any window: its look, its flags, its name and role, its
 * callbacks and engine, and its class record. Actors come from make() and are given the fixture's
 * director. An actor's look lies in a make-up that actors share and that counts its uses, so the
 * tests compare make-up pointers and use counts as well as single attributes. Lifetime is tested
 * with helper objects that count how many of them exist. The last tests work on class records,
 * which belong to classes and not to actors.
 */
#include <display/fixture.h>

#include <zen/actor_class.h>
#include <zen/engine.h>
#include <zen/makeup.h>
#include <zen/role.h>
#include <zen/table.h>
#include <zen/watch.h>

#include <cstring>

namespace {

// Adds one to a counter of the test while it exists, so that the test can tell when the last user
// has let go of it. The counter is held by reference and must outlive the callback.
class CountingCallback : public ZenCallback {
public:
    explicit CountingCallback(int& alive) : m_alive(alive) { ++m_alive; }
    ~CountingCallback() override { --m_alive; }

private:
    int& m_alive;
};

// Counts itself in the same way. The target goes to the base class, whose target() shows later
// whether the engine still points at an actor.
class CountingEngine : public ZenEngine {
public:
    CountingEngine(ZenActor* target, int& alive) : ZenEngine(target), m_alive(alive) { ++m_alive; }
    ~CountingEngine() override { --m_alive; }

private:
    int& m_alive;
};

} // namespace

class ActorTest : public DisplayTest {
protected:
    // The caller owns the actor. As a local of the test it is destroyed before the fixture and its
    // director.
    std::unique_ptr<ZenActor> make() { return std::make_unique<ZenActor>(director.get(), nullptr); }
};

TEST_F(ActorTest, ANewActorCanBeSeenAndUsed)
{
    // Read before make(), since the new actor itself adds one use to the shared default make-up.
    const long uses = director->defaultMakeUp()->uses();
    const auto actor = make();
    EXPECT_EQ(actor->makeUp(), director->defaultMakeUp());
    EXPECT_EQ(actor->makeUp()->uses(), uses + 1);
    EXPECT_EQ(actor->layer(), 0);

    // Packs properties 0 to 31 into one number, property n as bit n, so that one comparison covers
    // them all. 0x0318007a means that 1, 3, 4, 5, 6, 19, 20, 24 and 25 are set. An answer other
    // than 0 or 1 would spill into the bits of its neighbours.
    unsigned int flags = 0;
    for (unsigned char flag = 0; flag < 32; ++flag)
        flags |= static_cast<unsigned int>(actor->getProperty(flag)) << flag;
    EXPECT_EQ(flags, 0x0318007au);
}

// A change of one attribute leaves the other attributes and the other actors as they are.
TEST_F(ActorTest, LooksAreChangedOneAttributeAtATime)
{
    ZenColor* const red = director->color("red", 0);
    // The test holds a use of its own until the end, so that red does not depend on the make-ups
    // of actors that die with each round.
    red->use();
    ZenRasterFont* const font = director->font("%courier-14-B");
    ZenPattern* const pattern = director->pattern("gray");
    ZenLineStyle* const dashed = director->lineStyle("dash");
    // Each case pairs a setter with a check on the make-up. The value must differ from the default
    // one, or the check would prove nothing. The marker scale drops its fraction: 5.9 is read back
    // as 5.
    struct {
        const char* what;
        std::function<void(ZenActor*)> set;
        std::function<bool(const ZenMakeUp*)> isSet;
    } const cases[] = {
        {"background", [&](auto* a) { a->setBackground(red); }, [&](auto* m) { return m->background() == red; }},
        {"foreground", [&](auto* a) { a->setForeground(red); }, [&](auto* m) { return m->foreground() == red; }},
        {"font", [&](auto* a) { a->setFont(font); }, [&](auto* m) { return m->font() == font; }},
        {"pattern", [&](auto* a) { a->setPattern(pattern); }, [&](auto* m) { return m->pattern() == pattern; }},
        {"line style", [&](auto* a) { a->setLineStyle(dashed); }, [&](auto* m) { return m->lineStyle() == dashed; }},
        {"line width", [](auto* a) { a->setLineWidth(7); }, [](auto* m) { return m->lineWidth() == 7; }},
        {"fill style", [](auto* a) { a->setFillStyle(ZenFillTiled); },
         [](auto* m) { return m->fillStyle() == ZenFillTiled; }},
        {"arc mode", [](auto* a) { a->setArcMode(ZenArcChord); }, [](auto* m) { return m->arcMode() == ZenArcChord; }},
        {"fill rule", [](auto* a) { a->setFillRule(ZenFillWinding); },
         [](auto* m) { return m->fillRule() == ZenFillWinding; }},
        {"flat", [](auto* a) { a->setSmooth(0); }, [](auto* m) { return !m->smooth(); }},
        {"two styles", [](auto* a) { a->setDistinguish(1); }, [](auto* m) { return m->distinguish() == 1; }},
        {"culling", [](auto* a) { a->setCull(ZenCullNone); }, [](auto* m) { return m->cull() == ZenCullNone; }},
        {"front", [](auto* a) { a->setFrontStyle(ZenFaceLines); },
         [](auto* m) { return m->frontStyle() == ZenFaceLines; }},
        {"back", [](auto* a) { a->setBackStyle(ZenFaceLines); },
         [](auto* m) { return m->backStyle() == ZenFaceLines; }},
        {"marker", [](auto* a) { a->setMarkerType(ZenMarkerRing); },
         [](auto* m) { return m->markerType() == ZenMarkerRing; }},
        {"marker scale", [](auto* a) { a->setMarkerScale(5.9f); }, [](auto* m) { return m->markerScale() == 5; }},
    };
    // Stands for the other actors: it is never changed and must keep the default make-up through
    // all the cases.
    const auto plain = make();
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        ASSERT_FALSE(c.isSet(plain->makeUp()));
        const auto actor = make();
        c.set(actor.get());
        EXPECT_TRUE(c.isSet(actor->makeUp()));
        // Compares pointers: the change must give the actor another make-up and not write into the
        // one that plain still uses.
        EXPECT_EQ(plain->makeUp(), director->defaultMakeUp());

        // Setting the same value again must neither change the make-up nor take a further use of
        // it; a use that is not given back would show here as uses + 1.
        ZenMakeUp* const makeUp = actor->makeUp();
        const long uses = makeUp->uses();
        c.set(actor.get());
        EXPECT_EQ(actor->makeUp(), makeUp);
        EXPECT_EQ(makeUp->uses(), uses);
    }
    red->release();
}

TEST_F(ActorTest, TheDrawModeIsSharedByActorsThatLookAlike)
{
    const auto one = make(), other = make();
    one->setLineWidth(3);
    other->setLineWidth(3);
    // Both actors came to line width 3 on their own and yet share a make-up. Unlike the attributes
    // in the table above, the mode is changed for whoever shares it.
    one->setMode(ZenDrawXor);
    EXPECT_EQ(other->makeUp()->mode(), ZenDrawXor);
}

TEST_F(ActorTest, InvertingTwiceGivesTheOldLookBack)
{
    const auto actor = make();
    ZenColor *const red = director->color("red", 0), *const blue = director->color("blue", 0);
    actor->setBackground(red);
    actor->setForeground(blue);
    ZenMakeUp* const before = actor->makeUp();
    // invert() makes the actor let go of this make-up. Without a use of the test's own it could be
    // deleted, and the comparison below would be with a dead pointer.
    before->use();

    actor->invert();
    EXPECT_TRUE(actor->isInverted());
    EXPECT_EQ(actor->makeUp()->background(), blue);
    EXPECT_EQ(actor->makeUp()->foreground(), red);
    actor->invert();
    EXPECT_FALSE(actor->isInverted());
    // The very same object is expected and not just equal colours, so the look must be found again
    // among the existing make-ups.
    EXPECT_EQ(actor->makeUp(), before);
    before->release();
}

TEST_F(ActorTest, OnlyASelectableActorIsSelected)
{
    const auto actor = make();
    actor->setSelectable(0);
    // The same call is ignored here and obeyed below; just the selectable flag differs in between.
    actor->setSelected(1);
    EXPECT_FALSE(actor->isSelected());
    actor->setSelectable(1);
    actor->setSelected(1);
    EXPECT_TRUE(actor->isSelected());
}

TEST_F(ActorTest, IsHighlightedOnceAndOnlyIfAllowed)
{
    const auto actor = make();
    // The answer tells whether the state has changed: 0 while highlighting is not allowed, 1 for
    // the first call after that, 0 for the repetition.
    EXPECT_EQ(actor->setHighlighted(1, {}, 1), 0u);
    EXPECT_FALSE(actor->isHighlighted());
    actor->allowHighlight(1);
    EXPECT_EQ(actor->setHighlighted(1, {}, 1), 1u);
    EXPECT_EQ(actor->setHighlighted(1, {}, 1), 0u);
    EXPECT_TRUE(actor->isHighlighted());
}

TEST_F(ActorTest, ACopyHasTheLookAndTheSettingsButNoPlaceAndNoName)
{
    const auto actor = make();
    actor->setForeground(director->color("red", 0));
    // Several of these values differ from those of a new actor, such as layer 3 instead of 0, so a
    // copy that merely started afresh would fail.
    actor->setVisible(0);
    actor->setInverted(1);
    actor->setMoveable(0);
    actor->allowHighlight(1);
    actor->setLayer(3);
    actor->setSelected(1);
    actor->setFocus(1);
    actor->setName("original");
    actor->setRole("Button");

    // copy() hands over a plain pointer that the caller has to delete.
    const std::unique_ptr<ZenActor> copy(actor->copy());
    EXPECT_EQ(copy->makeUp(), actor->makeUp());
    EXPECT_EQ(copy->layer(), 3);
    EXPECT_FALSE(copy->isVisible());
    EXPECT_TRUE(copy->isInverted());
    EXPECT_FALSE(copy->isMoveable());
    EXPECT_TRUE(copy->isHighlightAllowed());
    // Selection, focus, name and role were set on the original and must not come along.
    EXPECT_FALSE(copy->isSelected());
    EXPECT_FALSE(copy->isFocus());
    EXPECT_EQ(copy->getName(), nullptr);
    EXPECT_EQ(copy->getRole(), nullptr);
}

TEST_F(ActorTest, KeepsItsOwnCopyOfItsName)
{
    const auto actor = make();
    char given[] = "OK";
    actor->setName(given);
    given[0] = 'X';
    EXPECT_STREQ(actor->getName(), "OK");
    // The argument is the string that the actor itself holds, so it has to be copied before the
    // old one is freed.
    actor->setName(actor->getName());
    EXPECT_STREQ(actor->getName(), "OK");
    actor->setName(nullptr);
    EXPECT_EQ(actor->getName(), nullptr);
}

TEST_F(ActorTest, AnUnknownRoleNameGivesNoRole)
{
    const auto actor = make();
    for (const char* name : {"", "Nonsense"}) {
        // Set anew in each round, so that the null below comes from the unknown name and is not
        // left over from the round before.
        actor->setRole("Button");
        ASSERT_EQ(actor->getRole(), ZenGetRole("Button"));
        actor->setRole(name);
        EXPECT_EQ(actor->getRole(), nullptr) << name;
    }
}

TEST_F(ActorTest, ACallbackLivesAsLongAsSomebodyUsesIt)
{
    // Declared before the actors, because the callback still writes to it when the last of them
    // lets go.
    int alive = 0;
    auto actor = make();
    const auto other = make();
    auto* const callback = new CountingCallback(alive);
    actor->setCallback(callback);
    // Must leave one use. Letting go of the old callback before taking the new one would delete it
    // here, as both are the same object.
    actor->setCallback(callback);
    EXPECT_EQ(callback->uses(), 1);
    other->setSecondaryCallback(callback);
    // The callback survives its first actor because the other one still uses it, and dies when
    // that one drops it.
    actor.reset();
    EXPECT_EQ(alive, 1);
    other->setSecondaryCallback(nullptr);
    EXPECT_EQ(alive, 0);
}

TEST_F(ActorTest, TakesItsEngineAlongAndLeavesOthersWithoutATarget)
{
    int alive = 0;
    auto actor = make();
    CountingEngine replaced(actor.get(), alive);
    // This engine lies on the stack, so the actor must not delete it when another one takes its
    // place. Both therefore still exist at the first check.
    actor->setEngine(&replaced);
    actor->setEngine(new CountingEngine(actor.get(), alive));
    EXPECT_EQ(alive, 2);
    actor.reset();
    EXPECT_EQ(alive, 1);
    // The replaced engine no longer belonged to the actor but still had it as its target; that
    // pointer must be cleared when the actor dies.
    EXPECT_EQ(replaced.target(), nullptr);
}

TEST_F(ActorTest, ItsWatchersLearnOfItsDeletion)
{
    auto actor = make();
    const ZenWatch<ZenActor> watch(actor.get());
    EXPECT_EQ(watch.get(), actor.get());
    actor.reset();
    EXPECT_FALSE(watch);
}

TEST_F(ActorTest, KeepsPropertiesThatOthersStoreInIt)
{
    const auto actor = make();
    const ZenKey* const key = ZenGetKey("note", 1);
    // Needs no value, since the actor stores just its address.
    int note;
    EXPECT_EQ(actor->getUserProperty(key), nullptr);
    EXPECT_FALSE(actor->hasUserProperty(key));
    actor->setUserProperty(key, &note);
    EXPECT_EQ(actor->getUserProperty(key), &note);
    // A stored null still counts as a property. getUserProperty() answers null with or without
    // one, so hasUserProperty() is needed to tell the two apart.
    actor->setUserProperty(key, nullptr);
    EXPECT_TRUE(actor->hasUserProperty(key));
    actor->removeUserProperty(key);
    EXPECT_FALSE(actor->hasUserProperty(key));
}

namespace {

// The number makes each instantiation a class with a static record of its own, so one test can
// register two separate families.
template<int number>
struct Base : ZenActorClass<Base<number>, ZenActor> {
    using ZenActorClass<Base<number>, ZenActor>::ZenActorClass;
};

// Derives from Base without going through ZenActorClass, so the name _classInfo leads to the
// record of Base.
template<int number>
struct Nameless : Base<number> {
    using Base<number>::Base;
};

} // namespace

TEST_F(ActorTest, AClassWithoutARecordOfItsOwnLeavesThatOfItsBase)
{
    // Starts before the registrations so that what they print is caught.
    testing::internal::CaptureStdout();
    const ZenClassRegistration<Base<1>> first("First", "ZenActor");
    const ZenClassRegistration<Nameless<1>> second("Second", "First");
    const ZenClassRegistration<Nameless<2>> third("Third", "Fourth"); // classes may register in any order
    const ZenClassRegistration<Base<2>> fourth("Fourth", "ZenActor");
    // Registering Nameless<1> reaches the same record as Base<1> and must not rename it to Second.
    // With number 2 the derived class comes first, and the record must still end up as Fourth.
    EXPECT_STREQ(Base<1>::_classInfo->name(), "First");
    EXPECT_STREQ(Base<2>::_classInfo->name(), "Fourth");
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "Second has no _classInfo of its own: it is saved as First.\n"
                                                      "Third has no _classInfo of its own: it is saved as Fourth.\n");
}

TEST_F(ActorTest, KnowsItsClassAndThoseAboveIt)
{
    const auto actor = make();
    EXPECT_STREQ(actor->className(), "ZenActor");
    EXPECT_TRUE(actor->isSubtypeOf("ZenActor"));
    EXPECT_FALSE(actor->isSubtypeOf("ZenLinkImage"));
    EXPECT_FALSE(actor->isSubtypeOf(ZenGetClassInfo("NotYetThere"))) << "and says nothing";

    testing::internal::CaptureStdout();
    // An unknown class given by name also answers no, but with a message, which ends without a
    // line break.
    EXPECT_FALSE(actor->isSubtypeOf("Root"));
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "Unknown requested type Root in isSubtypeOf");
}
