// Who gets a key. It passes two stations:
//
// 1. The view that the server should have sent it to: the one under the pointer, or a dialog that is still `opening`.
//    Quick users may have gone on to another window: see late_input.cpp. Recordings have the key there. Then an open
//    menu or dialog that holds the pointer takes it.
// 2. The view in the same window where the user types, typedIn(): the one that was clicked last, or that got the focus
//    last. If nobody has a use for the key there, it goes to the view under the pointer, and so do the next ones if it
//    was of use (`inputWasUsed`). A click that opens a menu changes nothing: `typedBefore` is put back.
//
// A release goes to the view that got the press (`keysDown`). Tab and Return act only then, so they are released before
// the next press (`heldKey`). If they stay down while another window opens or closes, they do nothing there.

#include "display/x11/typing.h"
#include "display/dispatch.h"
#include "display/key_codes.h"
#include "display/manager.h"
#include "display/state.h"
#include "display/x11/route.h"

#include <zen/view.h>
#include <zen/watch.h>

#include <algorithm>

#include <X11/Xlib.h>

namespace {

constexpr Time kSilence = 1000; // milliseconds; a held key repeats sooner, unless another program got the release

// Who gets the release of a key. Null when the key was pressed elsewhere, when its view is gone, or when a menu or a
// dialog has been opened since.
ZenView* heldIn(const ZenDirector* director, unsigned short code)
{
    const auto& keys = director->state().keysDown;
    const auto pressed = keys.find(code);
    ZenView* const view = pressed == keys.end() ? nullptr : pressed->second.get();
    return view && ZenWindowOf(view)->isShown() && ZenReceiverOf(view) == view ? view : nullptr;
}

} // namespace

ZenView* ZenAddresseeOf(ZenView* view, const XEvent& xevent, const ZenEvent& key)
{
    const XKeyEvent& xkey = xevent.xkey;
    ZenDirector* const director = view->director();
    ZenDirectorState& state = director->state();
    if (key.type == ZenKeyDown && state.opening && state.opening->isShown())
        view = state.opening.get();
    const bool actsLater = key.code == ZenTabKey || key.code == ZenReturnKey;
    if (!actsLater || !xkey.keycode) // without a code, it is a composed letter
        return view;
    ZenDirectorState::HeldKey& held = state.heldKey;
    const bool isHeld = xkey.keycode == held.keycode;
    ZenView* const pressed = heldIn(director, key.code);
    if (key.type == ZenKeyUp) {
        held.keycode = isHeld ? 0 : held.keycode;
        return pressed;
    }
    // A held key may have opened or closed a window, even one of another program. There it must not act again.
    if (isHeld && key.time - held.press.time < kSilence && (!pressed || ZenWindowOf(pressed) != ZenWindowOf(view))) {
        held.press.time = key.time;
        return nullptr;
    }
    state.keysDown.erase(key.code);
    held = {xkey.keycode, key};
    return view;
}

bool ZenReleaseHeldKey(const ZenDirector* director, XEvent& next)
{
    ZenDirectorState::HeldKey& held = director->state().heldKey;
    const bool isOtherKey = next.type == KeyPress && next.xkey.keycode != held.keycode;
    if (!held.keycode || !(isOtherKey || next.type == ButtonPress))
        return false;
    const Time time = isOtherKey ? next.xkey.time : next.xbutton.time;
    ZenView* const view = heldIn(director, held.press.code);
    if (!view || time - held.press.time >= kSilence || !view->isSensitive() || !view->isViewable())
        return false;
    ZenEvent release = ZenSeenFrom(view, held.press);
    release.type = ZenKeyUp;
    held.keycode = 0;
    XPutBackEvent(director->display(), &next);
    ZenRecordAndDeliver(view, release);
    return true;
}

void ZenExpectKeys(ZenView* dialog)
{
    ZenDirectorState& state = dialog->director()->state();
    state.opening = dialog;
    for (auto& [code, view] : state.keysDown) // their releases concern nobody any longer
        view = nullptr;
}

namespace {

void press(ZenView* view, const ZenEvent& key)
{
    view->director()->state().keysDown[key.code] = view;
    view->handleInput(ZenSeenFrom(view, key));
}

// False when the view is not in the same window, or when the focus there has no use for the key.
bool pressInFocus(ZenView* view, ZenView* pointed, const ZenEvent& key)
{
    if (!view || view == pointed || ZenWindowOf(view) != ZenWindowOf(pointed) || !view->isSensitive() ||
        !view->isViewable())
        return false;
    view->director()->state().keysDown[key.code] = view;
    return ZenOfferToFocus(view, pointed, ZenSeenFrom(view, key));
}

// The next keys follow the pointer as well if somebody here uses this one, unless the program leads them elsewhere.
void pressAtPointer(ZenView* pointed, const ZenEvent& key)
{
    ZenView* const window = ZenWindowOf(pointed);
    const ZenWatch<ZenView> exists(window), before(window->typedIn());
    if (before.get() == pointed || ZenIsModifierKey(key.code))
        return press(pointed, key);
    ZenDirectorState& state = pointed->director()->state();
    window->typeIn(nullptr);
    state.inputWasUsed = false;
    press(pointed, key);
    if (exists && !state.inputWasUsed && !window->typedIn())
        window->typeIn(before.get());
}

} // namespace

void ZenDeliverKey(ZenView* pointed, const ZenEvent& key)
{
    ZenView* const receiver = ZenReceiverOf(pointed);
    if (key.type == ZenKeyUp) {
        ZenView* const pressed = heldIn(pointed->director(), key.code);
        pointed->director()->state().keysDown.erase(key.code);
        ZenView* const view = pressed ? pressed : receiver;
        return view->handleInput(ZenSeenFrom(view, key));
    }
    ZenNoteUse(ZenWindowOf(receiver));
    if (pointed->director()->grabView())
        return press(receiver, key);
    const ZenWatch<ZenView> exists(pointed);
    if (!pressInFocus(ZenWindowOf(pointed)->typedIn(), pointed, key) && exists)
        pressAtPointer(pointed, key);
}

void ZenTypeIn(const std::vector<ZenView*>& views)
{
    const ZenDirector* const director = views.empty() ? nullptr : views.front()->director();
    if (!director)
        return;
    const auto& used = director->state().usedWindows;
    for (auto window = used.rbegin(); window != used.rend(); ++window) {
        if (!*window)
            continue;
        const auto isHere = [&](ZenView* view) { return ZenWindowOf(view) == window->get(); };
        const auto view = std::find_if(views.begin(), views.end(), isHere);
        if (view == views.end())
            continue;
        if (std::find(views.begin(), views.end(), (*window)->typedIn()) == views.end())
            (*window)->typeIn(*view);
        return;
    }
}

void ZenNoteClick(ZenView* view)
{
    ZenView* const window = ZenWindowOf(view);
    ZenNoteUse(window);
    if (view->director()->grabView()) // an open menu gets all input
        return;
    view->director()->state().typedBefore = window->typedIn();
    window->typeIn(view);
}

void ZenGoOnTyping(ZenView* view)
{
    ZenWindowOf(view)->typeIn(view->director()->state().typedBefore.get());
}
