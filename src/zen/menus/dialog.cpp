/*
 * Shows dialogs, waits for their answers, and cancels or closes those of one director. wait()
 * shows the dialog and serves the display until it is hidden or deleted, so apply() and cancel()
 * end it by hiding. Dialogs that hold the input stand in modalDialogs(), and when an inner one
 * ends, the next outer one of the same director gets the input back. Handlers can delete a dialog
 * at several points, which is why watches are asked before members are used again.
 */
#include <zen/dialog.h>

#include "display/dialogs.h"
#include "display/dispatch.h"
#include "display/manager.h"
#include "menus/dialog_callback.h"
#include "menus/dialog_layout.h"
#include "menus/pop_stage.h"

#include <zen/director.h>
#include <zen/popup_menu.h>
#include <zen/watch.h>

#include <algorithm>
#include <utility>

using _CbApply = ZenDialogCallback<ZenDialog, &ZenDialog::apply>;
using _CbCancel = ZenDialogCallback<ZenDialog, &ZenDialog::cancel>;

namespace {

// The action may delete any of the windows.
template<class Window, class Action>
void forEach(const ZenDirector* director, Action action)
{
    // The loop runs over a copy, since an action may change the list. Each pointer is looked up in
    // the current list before the cast, because dynamic_cast must not touch a deleted object.
    const std::vector<ZenCast*> casts = ZenCast::all();
    for (ZenCast* cast : casts)
        if (std::find(ZenCast::all().begin(), ZenCast::all().end(), cast) != ZenCast::all().end())
            if (auto* const window = dynamic_cast<Window*>(cast); window && window->director() == director)
                action(window);
}

std::vector<ZenWatch<ZenView>>& modalDialogs() // the innermost one comes last
{
    // Never deleted, so it can still be used while static objects are destroyed at exit.
    static std::vector<ZenWatch<ZenView>>* const all = new std::vector<ZenWatch<ZenView>>;
    return *all;
}

} // namespace

ZenView* ZenModalDialog(const ZenDirector* director)
{
    // Searches from the back for the innermost dialog of this director; watches of deleted dialogs
    // are empty and are passed over.
    const auto last = std::find_if(modalDialogs().rbegin(), modalDialogs().rend(),
                                   [=](const auto& dialog) { return dialog && dialog->director() == director; });
    return last == modalDialogs().rend() ? nullptr : last->get();
}

void ZenCancelDialogs(const ZenDirector* director)
{
    forEach<ZenDialog>(director, [](ZenDialog* dialog) {
        if (dialog->isShown())
            dialog->cancel();
    });
}

void ZenReleaseMenus(const ZenDirector* director)
{
    forEach<ZenPopStage>(director, [](ZenPopStage* window) { window->menu()->leaveDirector(); });
}

void ZenReleaseDialogs(const ZenDirector* director)
{
    forEach<ZenDialog>(director, [](ZenDialog* dialog) {
        dialog->ZenView::hide(); // cancel() may have left the dialog open
        dialog->close();
    });
}

ZenDialog::ZenDialog(ZenDirector* director, const Zen2dRect& rect, const char* title) :
    ZenStage(director, rect, title, 0, 0)
{
    registerCallback("apply", new _CbApply);
    registerCallback("cancel", new _CbCancel);
}

ZenDialog::~ZenDialog() = default;

// Hiding is what ends the loop in wait(). An override that leaves the dialog shown keeps wait()
// running.
void ZenDialog::apply()
{
    hide();
}

void ZenDialog::cancel()
{
    hide();
}

void ZenDialog::show()
{
    if (!director()) // the director is closed
        return;
    // Read before anything changes. A dialog that is already viewable is moved back onto the
    // screen and raised, but not opened again.
    const bool opens = !isViewable();
    if (opens)
        belongToUsedWindow();
    const Zen2dRect place = ZenPlaceWithFrame(this);
    // On a screen 1000 wide, a frame that ends at 1040 gives 40, and the dialog moves left by that
    // much. A frame within the screen gives 0.
    const int beyondX = std::max(0, place.right() - director()->screenWidth()),
              beyondY = std::max(0, place.bottom() - director()->screenHeight());
    move({position().x - beyondX, position().y - beyondY});
    raise();
    if (!opens)
        return;
    if (!isMapped())
        ZenExpectKeys(this);
    ZenStage::show();
}

void ZenDialog::handleQuit()
{
    const ZenWatch<ZenView> exists(this);
    ZenStage::handleQuit();
    if (exists && isShown())
        cancel();
}

unsigned long ZenDialog::isAMenu() const
{
    return 1;
}

void ZenDialog::wait(unsigned long grabs)
{
    // Kept in a local variable, since the dialog may be deleted while it waits and the director is
    // still needed at the end.
    ZenDirector* const director = this->director();
    if (!director)
        return;
    if (m_lacksLayout && !cardinal() && !children().first) // nobody could answer it
        return cancel();
    const ZenWatch<ZenView> exists(this);
    // Ending the gesture can delete this dialog, hence the test behind it.
    ZenEndGesture(director);
    if (!exists)
        return;
    show();

    // Another holder of the pointer would leave this dialog no clicks.
    const bool isToHold = grabs || ZenModalDialog(director);
    bool holds = false;
    // A window can grab the pointer only when it is on the screen, and the window manager decides when that happens.
    const auto isOpen = [&] { return exists && isShown(); };
    // Each turn tries again to hold the input until that has worked once. `holds` also keeps the
    // dialog from being entered in modalDialogs() twice.
    while (isOpen()) {
        if (isToHold && !holds && ZenHoldInput(this)) {
            modalDialogs().emplace_back(this);
            holds = true;
        }
        ZenRegainInput(director);
        ZenServeDisplay(director, isOpen);
    }
    if (!holds)
        return;
    // The entry has to go before ZenModalDialog() is asked below, or that would find this dialog
    // and not the outer one.
    std::erase_if(modalDialogs(), [&](const auto& dialog) { return !dialog || dialog.get() == exists.get(); });
    if (exists)
        unGrab();
    if (ZenView* const outer = ZenModalDialog(director))
        ZenHoldInput(outer);
}

void ZenDialog::readLayout(const char* file)
{
    if (director())
        m_lacksLayout = !_ZenReadLayout_(this, file);
}

bool ZenDialog::ask(unsigned long grab, unsigned long atPointer)
{
    if (!director()) // the director is closed
        return false;
    const ZenWatch<ZenView> exists(this);
    if (atPointer)
        _ZenPlaceAtPointer_(this);
    wait(grab);
    // True means that the dialog still exists, not that it was applied; ZenFileSelector::get()
    // looks at m_applied for that.
    return exists.get() != nullptr;
}
