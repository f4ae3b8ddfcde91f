#include "fixture.h"

#include <zen/accelerator.h>
#include <zen/link_image.h>
#include <zen/stage_layer.h>

#include <support/keyboard.h>
#include <support/pointer.h>

#include <gmock/gmock.h>

#include <vector>

#include <X11/keysym.h>

namespace {

using Keys = std::vector<unsigned long>; // keys that are pressed together

Keys control(char letter)
{
    return {XK_Control_L, static_cast<unsigned long>(letter)};
}

// A selected box and another one, in a window whose keys go to the accelerators.
class AcceleratorTest : public StageTest {
protected:
    AcceleratorTest() : selected(addBox({10, 10, 20, 20}))
    {
        addBox({100, 50, 20, 20});
        selected->setSelected(1);
        test::Pointer().move(stage->drawable(), 200, 150);
    }

    void type(const Keys& keys)
    {
        for (const unsigned long key : keys)
            keyboard.press(key);
        for (const unsigned long key : keys)
            keyboard.release(key);
        dispatch();
    }

    test::Keyboard keyboard;
    TestActor* selected;
};

TEST_F(AcceleratorTest, KeysChangeWhatIsSeen)
{
    const struct {
        const char* what;
        std::vector<Keys> keys;
        Zen2dRect expected; // where the first box is seen
    } cases[] = {
        {"larger", {control('z')}, {-130, -80, 40, 40}},
        {"smaller", {control('u')}, {80, 55, 10, 10}},
        {"left", {{XK_Left}}, {-27, 10, 20, 20}},
        {"up", {{XK_Up}}, {10, -15, 20, 20}},
        {"right", {{XK_Right}}, {47, 10, 20, 20}},
        {"down", {{XK_Down}}, {10, 35, 20, 20}},
        {"a quarter turn", {control('r')}, {60, 220, 20, 20}},
        {"all of it", {control('b'), control('f')}, {0, 0, 55, 67}},
        {"as it was", {control('z'), control('r'), control('o')}, {10, 10, 20, 20}},
        {"with another key held", {{XK_Shift_L, XK_Left}, {XK_Control_L, XK_Shift_L, 'z'}}, {10, 10, 20, 20}},
    };
    stage->installAccelerators(0);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        for (const Keys& keys : c.keys)
            type(keys);
        EXPECT_EQ(selected->bbox2d(stage->transformer()), c.expected);
        stage->toStage(nullptr);
    }
}

TEST_F(AcceleratorTest, KeysChangeTheSelectionAndTheContents)
{
    const struct {
        const char* what;
        std::vector<Keys> keys;
        unsigned int actors, selected;
        bool withoutDeletion = false;
    } cases[] = {
        {"all selected", {control('a')}, 2, 2},
        {"none selected", {control('b')}, 2, 0},
        {"copied", {control('d')}, 3, 1},
        {"nothing copied", {control('b'), control('d')}, 2, 0},
        {"deleted", {{XK_Delete}}, 1, 0},
        {"cut", {control('x')}, 1, 0},
        {"cut and pasted", {control('x'), control('v'), control('v')}, 3, 0},
        {"pasted from the clipboard", {control('c'), control('v')}, 3, 0},
        {"not to be deleted", {{XK_Delete}, control('x')}, 2, 1, true},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        stage->empty(1);
        stage->removeAccelerators(1);
        stage->installAccelerators(c.withoutDeletion);
        addBox({10, 10, 20, 20})->setSelected(1);
        addBox({100, 50, 20, 20});
        for (const Keys& keys : c.keys)
            type(keys);
        EXPECT_EQ(stage->cardinal(), c.actors);
        EXPECT_EQ(stage->selectionList().size(), c.selected);
    }
}

TEST_F(AcceleratorTest, HiddenActorsAreNotDeleted)
{
    TestActor *const hidden = addBox({50, 50, 20, 20}), *const inHiddenLayer = addBox({100, 50, 20, 20}, "red", 1);
    hidden->setVisible(0);
    stage->getLayer(inHiddenLayer)->setVisible(0);
    stage->installAccelerators(0);
    type(control('a'));
    type({XK_Delete});
    EXPECT_EQ(stage->cardinal(), 2u);
}

TEST_F(AcceleratorTest, CopiesLieOverTheirOriginalsAndAreSelected)
{
    selected->setLayer(2);
    stage->installAccelerators(0);
    type(control('d'));
    const auto* const copy = static_cast<const TestActor*>(stage->selection(0));
    EXPECT_NE(copy, selected);
    EXPECT_EQ(copy->rect, Zen2dRect(20, 20, 20, 20));
    EXPECT_EQ(stage->contains({25, 25}, nullptr, 0, nullptr), copy);
    EXPECT_FALSE(selected->isSelected());
}

TEST_F(AcceleratorTest, CopiesOfLinksJoinTheCopies)
{
    const auto link = [&](ZenActor* from, ZenActor* to) {
        auto* const made = new ZenLinkImage(director.get(), from, to, 1, 1, nullptr);
        stage->append(made, 0);
        return made;
    };
    ZenActor *const other = addBox({60, 10, 20, 20}), *const notCopied = addBox({60, 90, 20, 20});
    ZenLinkImage *const first = link(selected, other), *const second = link(first, notCopied);
    for (ZenActor* actor : std::initializer_list<ZenActor*>{second, first, other})
        actor->setSelected(1);
    stage->installAccelerators(0);
    for (unsigned int times = 1; times <= 2; ++times) {
        type(control('d'));
        ASSERT_EQ(stage->selectionList().size(), 4u);
        const auto* const ofSecond = dynamic_cast<ZenLinkImage*>(stage->selection(1));
        const auto* const ofFirst = dynamic_cast<ZenLinkImage*>(stage->selection(2));
        ASSERT_TRUE(ofFirst && ofSecond);
        EXPECT_EQ(ofFirst->from(), stage->selection(0));
        EXPECT_EQ(ofFirst->to(), stage->selection(3));
        EXPECT_EQ(ofSecond->from(), ofFirst);
        EXPECT_EQ(ofSecond->to(), notCopied);
        EXPECT_EQ(stage->fromLinksCardinal(selected), 1u);
        EXPECT_EQ(stage->toLinksCardinal(notCopied), 1 + times);
    }
}

TEST_F(AcceleratorTest, WhatIsCopiedUnderThePointerIsPastedWithoutItsHighlight)
{
    selected->allowHighlight(1);
    stage->setHighlighted({20, 20}, selected);
    stage->copy();
    stage->paste({100, 100}, 1);
    ASSERT_EQ(stage->selectionList().size(), 1u);
    EXPECT_TRUE(selected->isHighlighted());
    EXPECT_FALSE(stage->selection(0)->isHighlighted());
}

TEST_F(AcceleratorTest, AHookMayCloseTheStageInWhichACopyAppears)
{
    struct Closer : ZenStageHook {
        void contents() override { delete stage(); }
        unsigned long deletedByStage() const override { return 0; }
    } hook;
    addBox({150, 50, 20, 20})->setSelected(1);
    stage->installAccelerators(0);
    stage->install(&hook);
    type(control('d'));
    EXPECT_EQ(hook.stage(), nullptr);
    EXPECT_EQ(TestActor::alive, 0);
}

TEST_F(AcceleratorTest, AKeyReportsActorsAndColours)
{
    director->color("navy", 0);
    stage->installAccelerators(0);
    type(control('n'));
    const std::string report = messages();
    EXPECT_THAT(report, testing::StartsWith("Found 2 objects in stage ...\nMakeUp's hash table report : "));
    EXPECT_THAT(report, testing::HasSubstr("        -> navy \n"));
    EXPECT_THAT(report, testing::HasSubstr("   Equivalent colors array : \n"));
}

TEST_F(AcceleratorTest, OnlyTheModifiersGivenCount)
{
    const struct {
        const char* what;
        unsigned short wanted, held;
        bool matches;
    } cases[] = {
        {"none", 0, 0, true},
        {"too many", 0, ZenShiftModifier, false},
        {"Caps Lock", 0, ZenLockModifier, false},
        {"Num Lock", 0, ZenMod2Modifier, true},
        {"Num Lock and Shift", ZenShiftModifier, ZenShiftModifier | ZenMod2Modifier, true},
        {"Num Lock wanted", ZenMod2Modifier, 0, false},
        {"the right one", ZenMod1Modifier, ZenMod1Modifier, true},
        {"another one", ZenMod1Modifier, ZenShiftModifier, false},
        {"any", ZenAnyModifiers, ZenShiftModifier | ZenLockModifier, true},
    };
    for (const auto& c : cases) {
        ZenEvent event;
        event.type = ZenKeyDown;
        event.code = 'x';
        event.modifiers = c.held;
        EXPECT_EQ(ZenAccelerator(ZenKeyDown, 'x', c.wanted).match(event), c.matches) << c.what;
    }
}

TEST_F(AcceleratorTest, ADeletedAcceleratorLeavesItsStage)
{
    auto* const accelerator = new ZenSelectAccelerator(ZenKeyDown, 'x', 0, 0);
    stage->add(accelerator);
    delete accelerator;
    type({'x'});
    EXPECT_EQ(stage->selectionList().size(), 1u);
}

} // namespace
