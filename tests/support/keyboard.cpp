/*
 * Turns key symbols and Latin-1 text into XTest key events on the test's own connection. A symbol
 * is first resolved to a key code, and a free key is mapped to it if the keyboard has none.
 * Pressing and releasing keep a set of the held keys, from which the destructor lets go of those
 * that are still down.
 */
#include <support/keyboard.h>
#include <support/xserver.h>

#include <X11/XKBlib.h>
#include <X11/extensions/XTest.h>
#include <X11/keysym.h>

#include <cstdio>
#include <cstdlib>

namespace test {
namespace {

// Puts a symbol that the keyboard lacks, like an accented letter, on a key without any.
KeyCode addKey(Display* display, KeySym symbol)
{
    int first, last;
    XDisplayKeycodes(display, &first, &last);
    for (int code = last; code >= first; --code) {
        if (XkbKeycodeToKeysym(display, KeyCode(code), 0, 0) != NoSymbol)
            continue;
        XChangeKeyboardMapping(display, code, 1, &symbol, 1);
        // Waits until the server has handled the new mapping, before the caller sends an event
        // with this code.
        XSync(display, False);
        return KeyCode(code);
    }
    std::fprintf(stderr, "Keyboard: no key left for symbol 0x%lx\n", symbol);
    std::abort();
}

KeyCode keyOf(Display* display, KeySym symbol)
{
    const KeyCode code = XKeysymToKeycode(display, symbol);
    return code ? code : addKey(display, symbol);
}

void sendKey(KeySym symbol, Bool pressed)
{
    Display* display = XServer::connection();
    XTestFakeKeyEvent(display, keyOf(display, symbol), pressed, CurrentTime);
    XSync(display, False);
}

bool needsShift(KeySym symbol)
{
    Display* display = XServer::connection();
    const KeyCode code = keyOf(display, symbol);
    // For A, the key gives a without shift and A with it, so the answer is true. For a, the first
    // comparison already makes it false.
    return XkbKeycodeToKeysym(display, code, 0, 0) != symbol && XkbKeycodeToKeysym(display, code, 0, 1) == symbol;
}

} // namespace

Keyboard::~Keyboard()
{
    // This calls sendKey and not release, which would erase from the set during the loop.
    for (const unsigned long key : m_pressed)
        sendKey(key, False);
}

void Keyboard::press(unsigned long key)
{
    sendKey(key, True);
    m_pressed.insert(key);
}

void Keyboard::release(unsigned long key)
{
    sendKey(key, False);
    m_pressed.erase(key);
}

void Keyboard::type(unsigned long key, std::initializer_list<unsigned long> modifiers)
{
    for (const unsigned long modifier : modifiers)
        press(modifier);
    press(key);
    release(key);
    for (const unsigned long modifier : modifiers)
        release(modifier);
}

void Keyboard::type(const char* text)
{
    for (; *text; ++text) {
        // Unsigned, so that byte 0xe9 becomes symbol 0xe9 and not a negative number. A tab, 9,
        // becomes 0xff09.
        const unsigned char letter = static_cast<unsigned char>(*text);
        // Symbols below 256 are the Latin-1 characters. The control characters have symbols of their own, from 0xff00
        // on.
        const KeySym key = letter == '\n' ? XK_Return : letter < ' ' ? 0xff00u + letter : letter;
        if (needsShift(key))
            type(key, {XK_Shift_L});
        else
            type(key);
    }
}

} // namespace test
