/*
 * Runs dialogs under a window manager that belongs to the fixture and checks which window a dialog
 * names as its owner, whether it fits on the screen and who gets the keys once it is iconified.
 * The tests open windows of their own and click in them to make one the window in use. The window
 * manager acts in its own time, so open() and clickIn() wait for a state instead of assuming it.
 */
#include "gadgets/controls.h"

#include <zen/dialog.h>

#include <support/place.h>
#include <support/windowmanager.h>

#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace {

// Dialogs of a program whose windows have frames.
class ManagedDialogTest : public ControlTest {
protected:
    // With the base fixture's stage out of the way, the first window that a test opens is the one
    // a dialog falls back to.
    ManagedDialogTest() { stage->hide(); }

    ZenStage* open(const Zen2dRect& rect)
    {
        auto* const window = new ZenStage(director.get(), rect, "Letters", 0, 1);
        waitFor(window);
        return window;
    }
    void waitFor(ZenStage* window)
    {
        EXPECT_TRUE(waitUntil([=] { return window->isViewable() && window->isMapped(); }));
    }
    void clickIn(ZenStage* window)
    {
        waitFor(window);
        bool clicked = false; // the window manager gets the click before the window does
        // The flag is only ever set, so later events cannot clear it again.
        const auto note = [](ZenView*, const ZenEvent& event, void* data) {
            *static_cast<bool*>(data) |= event.type == ZenButtonUp;
        };
        window->onInput(note, &clicked);
        pointer.move(window->drawable(), 5, 5);
        pointer.click();
        EXPECT_TRUE(waitUntil([&] { return clicked; }));
        // The handler holds the address of a local variable and must be gone before this method
        // returns.
        window->removeInput(note);
    }
    unsigned long ownerOf(const ZenView& dialog) const
    {
        // Stays 0 for a dialog without an owner.
        Window owner = 0;
        XGetTransientForHint(director->display(), dialog.drawable(), &owner);
        return owner;
    }

    // Built after the base class has made director and stage, and destroyed before them.
    test::WindowManager manager;
};

} // namespace

TEST_F(ManagedDialogTest, DialogsBelongToTheWindowThatTheUserIsIn)
{
    ZenStage* const letters = open({100, 400, 200, 100});
    ZenStage* const addresses = open({700, 400, 200, 100});
    ZenQuestionDialog save(director.get(), "Save?"), where(director.get(), "Here?");
    save.show();
    EXPECT_EQ(ownerOf(save), letters->drawable()) << "the first, while the user has done nothing yet";
    save.hide();
    clickIn(addresses);
    clickIn(letters);
    save.show();
    EXPECT_EQ(ownerOf(save), letters->drawable());
    clickIn(addresses);
    // This click is in a dialog that belongs to letters, so it outweighs the click in addresses
    // just before.
    clickIn(&save);
    save.hide();
    where.show();
    EXPECT_EQ(ownerOf(where), letters->drawable()) << "after a question about the letters";
    where.hide();
    save.show();
    clickIn(&save);
    where.show();
    EXPECT_EQ(ownerOf(where), save.drawable());
    save.hide();
    EXPECT_EQ(ownerOf(where), letters->drawable()) << "when the one before it closes";
    where.hide();

    for (ZenStage* const window : {letters, addresses}) {
        window->iconify();
        EXPECT_TRUE(waitUntil([=] { return window->isIconified(); }));
    }
    where.show();
    EXPECT_EQ(ownerOf(where), 0u) << "it would be minimised, too";
    where.hide();
    where.setTopMost(addresses);
    // The click would make the third window the owner, but the one given to setTopMost() has to
    // win.
    clickIn(open({400, 700, 200, 100}));
    where.show();
    EXPECT_EQ(ownerOf(where), addresses->drawable()) << "as the program says";
}

TEST_F(ManagedDialogTest, AtTheLowerEdgeDialogsLeaveRoomForTheirFrame)
{
    clickIn(open({100, 400, 200, 100}));
    ZenQuestionDialog dialog(director.get(), "Save?");
    // Only 24 rows lie between 1000 and the limit of 1024, so a higher dialog has to be moved up.
    dialog.move({600, 1000});
    dialog.show();
    waitFor(&dialog);
    const std::optional<test::Place> place = test::placeOf(dialog.drawable());
    ASSERT_TRUE(place);
    EXPECT_LE(place->y + place->height, 1024);
}

TEST_F(ManagedDialogTest, AMinimisedDialogLeavesTheKeysToOthers)
{
    clickIn(open({700, 400, 200, 100})); // this window is minimised together with its dialog
    ZenStage* const letters = open({100, 400, 200, 100});
    std::string typed;
    letters->onInput(
        [](ZenView*, const ZenEvent& event, void* text) {
            if (event.type == ZenKeyDown)
                *static_cast<std::string*>(text) += static_cast<char>(event.code);
        },
        &typed);
    ZenPromptString dialog(director.get(), "Name:", 0, nullptr, nullptr);
    dialog.show();
    waitFor(&dialog);
    dialog.iconify();
    EXPECT_TRUE(waitUntil([&] { return dialog.isIconified(); }));
    clickIn(letters);
    // Types "p" again on each try until one arrives. Several may get through, so only emptiness is
    // checked.
    EXPECT_TRUE(waitUntil([&] {
        if (typed.empty()) // the window manager may still be busy with the click
            keyboard.type("p");
        return !typed.empty();
    }));
    EXPECT_STREQ(dialog.getResult(), "");
}
