#include "display/x11/keys.h"
#include "display/state.h"
#include "display/x11/plain_locale.h"

#include <X11/Xutil.h>
#include <X11/keysym.h>

#include <cstdint>
#include <cstdlib>

namespace {

// The codes of keys without a character. Without Num Lock, the keypad has the names that begin with "KP_". "End" is
// missing, since its code is its own X symbol.
constexpr struct {
    const char* symbol;
    unsigned short code;
} kKeys[] = {
    {"F0", 512},        {"F1", 513},        {"F2", 514},           {"F3", 515},           {"F4", 516},
    {"F5", 517},        {"F6", 518},        {"F7", 519},           {"F8", 520},           {"F9", 521},
    {"F10", 522},       {"F11", 523},       {"F12", 524},          {"F13", 525},          {"F14", 526},
    {"F15", 527},       {"F16", 528},       {"F17", 529},          {"F18", 530},          {"F19", 531},
    {"Left", 551},      {"Up", 550},        {"Right", 553},        {"Down", 552},         {"Shift_L", 562},
    {"Shift_R", 563},   {"Control_L", 566}, {"Control_R", 567},    {"Alt_L", 564},        {"Alt_R", 565},
    {"Meta_L", 568},    {"Meta_R", 569},    {"F21", 561},          {"F22", 572},          {"Num_Lock", 570},
    {"Caps_Lock", 571}, {"Help", 560},      {"Insert", 558},       {"F27", 554},          {"F33", 555},
    {"F29", 556},       {"F35", 557},       {"Delete", 127},       {"Select", 573},       {"Next", 557},
    {"Prior", 556},     {"Home", 554},      {"hpDeleteChar", 127}, {"hpInsertLine", 558}, {"hpDeleteLine", 559},
    {"Execute", 574},   {"Print", 572},     {"Cancel", 576},       {"Break", 575},        {"Menu", 560},
    {"hpSystem", 577},  {"hpUser", 578},    {"KP_Left", 551},      {"KP_Up", 550},        {"KP_Right", 553},
    {"KP_Down", 552},   {"KP_Home", 554},   {"KP_End", XK_End},    {"KP_Prior", 556},     {"KP_Next", 557},
    {"KP_Insert", 558}, {"KP_Delete", 127},
};

const ZenStringHashTable* MakeKeyTable()
{
    auto* table = new ZenStringHashTable(1000);
    for (const auto& key : kKeys)
        table->put(key.symbol, reinterpret_cast<void*>(std::uintptr_t(key.code)));
    return table;
}

unsigned short codeOfSymbol(KeySym symbol)
{
    static const ZenStringHashTable* const keys = MakeKeyTable();
    const char* name = XKeysymToString(symbol);
    void* code = name ? keys->get(name) : nullptr;
    return static_cast<unsigned short>(code ? reinterpret_cast<std::uintptr_t>(code) : symbol);
}

// The 8-bit character of a key, or -1. Xlib returns text in the encoding of the locale. Where letters take several
// bytes there, the symbol is used: symbols up to 255 are the characters of Latin-1.
int characterOf(XIC composer, XKeyEvent* key, KeySym& symbol)
{
    char text[100];
    const int length = composer && !key->keycode ? XmbLookupString(composer, key, text, sizeof text, &symbol, nullptr)
                                                 : XLookupString(key, text, sizeof text, &symbol, nullptr);
    if (symbol == XK_ISO_Left_Tab) // the server has another symbol for Tab with Shift
        return '\t';
    const auto first = static_cast<unsigned char>(text[0]);
    if (length == 1 || (length > 0 && first < 128))
        return first;
    return symbol >= XK_nobreakspace && symbol <= XK_ydiaeresis ? static_cast<int>(symbol) : -1;
}

// Opens Xlib's built-in input method, which can compose letters. Other input methods would send their events to the
// context's window, which is not ours. In locales with several bytes for a letter, only Latin-1 letters can be typed.
XIC openInputMethod(Display* display)
{
    constexpr const char* kOwn = "@im=none";
    const auto open = [=] {
        const char* const chosen = XSetLocaleModifiers(nullptr);
        const std::string before = chosen ? chosen : kOwn;
        XSetLocaleModifiers(kOwn);
        const XIM method = XOpenIM(display, nullptr, nullptr, nullptr);
        XSetLocaleModifiers(before.c_str());
        return method;
    };
    XIM method = MB_CUR_MAX == 1 ? open() : nullptr;
    if (!method) {
        const ZenPlainLocale plain;
        method = open();
    }
    if (!method)
        return nullptr;
    const XIC context = XCreateIC(method, XNInputStyle, XIMPreeditNothing | XIMStatusNothing, XNClientWindow,
                                  DefaultRootWindow(display), nullptr);
    if (context)
        XSetICFocus(context);
    else
        XCloseIM(method);
    return context;
}

} // namespace

bool ZenComposeKey(ZenDirector* director, XKeyEvent& press)
{
    if (press.state & (ControlMask | Mod1Mask)) // Control and Alt make commands, not letters
        return false;
    ZenDirectorState& state = director->state();
    if (!state.composer)
        state.composer = openInputMethod(press.display);
    return state.composer && XFilterEvent(reinterpret_cast<XEvent*>(&press), DefaultRootWindow(press.display));
}

void ZenCloseInputMethod(ZenDirector* director)
{
    const XIC composer = std::exchange(director->state().composer, nullptr);
    const XIM method = composer ? XIMOfIC(composer) : nullptr;
    if (!method)
        return;
    XDestroyIC(composer);
    XCloseIM(method);
}

void ParseKey(const ZenDirector* director, XKeyEvent* key, ZenEvent& event)
{
    KeySym symbol = NoSymbol;
    const int character = characterOf(director->state().composer, key, symbol);
    if (character < 0) {
        event.code = codeOfSymbol(symbol);
        return;
    }
    event.code = static_cast<unsigned short>(character);
    event.modifiers &=
        static_cast<unsigned short>(character < ' ' ? ~ZenControlModifier : ~(ZenShiftModifier | ZenControlModifier));
}
