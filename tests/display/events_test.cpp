/*
 * Checks how X events become ZenEvents, in two ways. Key tests type on a real keyboard device and
 * look at what a listening window got; the others build an XEvent by hand and pass it through
 * decode(). The director remembers earlier presses, so in the tests of buttons the order of the
 * decode() calls is part of the test. The locale has to be set before start(), and is put back
 * afterwards because it belongs to the whole process.
 */
#include "input.h"

#include <X11/Xlib.h>
#include <X11/keysym.h>

#include <clocale>
#include <cstring>

namespace {

class EventsTest : public InputTest {
protected:
    // Takes a copy, since the display has to be filled in.
    ZenEvent decode(XEvent xevent)
    {
        xevent.xany.display = director->display();
        ZenEvent event;
        // Filled with letters, so that a text without its terminating zero is noticed instead of
        // ending by luck.
        std::memset(event.data, 'x', sizeof event.data);
        ZenInstanceDecodeEvent(director.get(), &xevent, event);
        return event;
    }
};

// Whatever is not given here is 0. Calls without a window or time share window 1 and time 0.
XEvent button(int type, unsigned int number, unsigned int state, Time time = 0, Window window = 1, int x = 0)
{
    XEvent xevent{};
    xevent.xbutton.type = type;
    xevent.xbutton.window = window;
    xevent.xbutton.button = number;
    xevent.xbutton.state = state;
    xevent.xbutton.time = time;
    xevent.xbutton.x = x;
    return xevent;
}

} // namespace

// A modifier that went into the character is not reported again: Shift+a is 'A' with no modifiers,
// and Control+a is 1. Where the code stays the same, as with Shift+Tab or Alt+a, the modifier is
// reported. Both locales must give the same codes.
TEST_F(EventsTest, AKeyIsTheCharacterThatItYieldsOrHasACodeOfItsOwn)
{
    constexpr struct {
        const char* name;
        KeySym key, modifier;
        int code, modifiers;
    } kCases[] = {
        {"a", XK_a, 0, 'a', 0},
        {"Shift+a", XK_a, XK_Shift_L, 'A', 0},
        {"Control+a", XK_a, XK_Control_L, 1, 0},
        {"Alt+a", XK_a, XK_Alt_L, 'a', ZenMod1Modifier},
        {"e with an acute accent", XK_eacute, 0, 0xe9, 0},
        {"the euro sign", XK_EuroSign, 0, 0x20ac, 0}, // no Latin-1
        {"Return", XK_Return, 0, '\r', 0},
        {"Tab", XK_Tab, 0, '\t', 0},
        {"Shift+Tab", XK_Tab, XK_Shift_L, '\t', ZenShiftModifier},
        {"Delete", XK_Delete, 0, 127, 0},
        {"F5", XK_F5, 0, ZenKeyF0 + 5, 0},
        {"F12", XK_F12, 0, ZenKeyF0 + 12, 0},
        {"Shift+Left", XK_Left, XK_Shift_L, ZenKeyLeftArrow, ZenShiftModifier},
        {"Control+Home", XK_Home, XK_Control_L, ZenKeyHome, ZenControlModifier},
        {"Page Down", XK_Next, 0, ZenKeyPageDown, 0},
        {"End", XK_End, 0, 0xff57, 0},
        {"Left on the keypad", XK_KP_Left, 0, ZenKeyLeftArrow, 0},
        {"End on the keypad", XK_KP_End, 0, 0xff57, 0},
        {"Delete on the keypad", XK_KP_Delete, 0, 127, 0},
    };
    pointer.move(150, 150);
    for (const char* locale : {"C", "C.UTF-8"}) {
        ASSERT_TRUE(std::setlocale(LC_CTYPE, locale));
        start();
        const std::unique_ptr<Listener> window = open();
        for (const auto& test : kCases) {
            SCOPED_TRACE(std::string(test.name) + " in the locale " + locale);
            if (test.modifier)
                keyboard.press(test.modifier);
            // The modifier's own press has to arrive and be cleared first, or events[0] would not
            // be the tested key.
            ASSERT_TRUE(waitUntil([&] { return !test.modifier || window->got(ZenKeyDown); }));
            window->events.clear();
            keyboard.type(test.key);
            ASSERT_TRUE(waitUntil([&] { return window->got(ZenKeyUp); }));
            EXPECT_EQ(window->events[0].type, ZenKeyDown);
            EXPECT_EQ(window->events[0].code, test.code);
            EXPECT_EQ(window->events[0].modifiers, test.modifiers);
            // The pointer stands at 150 on the screen and the window begins at 100, so x is 50.
            EXPECT_EQ(window->events[0].x, 50);
            EXPECT_EQ(window->events[0].rootX, 150);
            window->events.clear();
            if (test.modifier) {
                keyboard.release(test.modifier);
                // Without this wait, the late release would end up among the events of the next
                // case.
                ASSERT_TRUE(waitUntil([&] { return window->got(ZenKeyUp); }));
                window->events.clear();
            }
        }
    }
    std::setlocale(LC_CTYPE, "C");
}

TEST_F(EventsTest, AnAccentedLetterIsItsByteInTheEncodingOfTheLocale)
{
    // The encoding that Xlib finds in the locale; few machines have a locale with this one.
    setenv("_XKB_CHARSET", "ISO8859-2", 1);
    start();
    const std::unique_ptr<Listener> window = open();
    pointer.move(150, 150);
    dispatch();
    window->events.clear();
    keyboard.type(XK_aogonek);
    ASSERT_TRUE(waitUntil([&] { return window->got(ZenKeyUp); }));
    // The byte of this letter in ISO 8859-2, not its Unicode number 0x105.
    EXPECT_EQ(window->events[0].code, 0xb1);
    unsetenv("_XKB_CHARSET");
}

// Keys that only prepare a character yield no press of their own. Five keys in the first case give
// three codes: an accented e, an accented u and a plain n.
TEST_F(EventsTest, AnAccentAndALetterAreOnePressInEveryLocale)
{
    const struct {
        const char* what;
        std::vector<KeySym> keys;
        std::vector<int> codes;
    } cases[] = {
        {"dead keys", {XK_dead_acute, XK_e, XK_dead_diaeresis, XK_u, XK_n}, {0xe9, 0xfc, 'n'}},
        {"an accent alone", {XK_dead_circumflex, XK_space}, {'^'}},
        {"the Compose key", {XK_Multi_key, XK_s, XK_s}, {0xdf}},
    };
    for (const char* locale : {"C", "C.UTF-8"}) {
        ASSERT_TRUE(std::setlocale(LC_CTYPE, locale));
        start();
        // The second window lies apart at 400, so the Tab typed there leaves no event in the
        // tested one.
        const std::unique_ptr<Listener> before = open({400, 100, 100, 100}), window = open();
        for (const auto& [what, keys, codes] : cases) {
            SCOPED_TRACE(std::string(what) + " in the locale " + locale);
            pointer.move(450, 150);
            keyboard.type(XK_Tab); // the release of Tab acts, but in another place
            pointer.move(150, 150);
            dispatch();
            window->events.clear();
            for (const KeySym key : keys)
                keyboard.type(key);
            dispatch();
            // Only presses are collected, as releases may come for each key.
            std::vector<int> got;
            for (const ZenEvent& event : window->events)
                if (event.type == ZenKeyDown)
                    got.push_back(event.code);
            EXPECT_EQ(got, codes);
        }
        // Setting up the keyboard input must leave the program's locale as it was.
        EXPECT_STREQ(std::setlocale(LC_CTYPE, nullptr), locale);
    }
    std::setlocale(LC_CTYPE, "C");
}

// A press continues a series if it comes less than 200 ms after the last one, with the same
// button, modifiers and window and nearly the same place: 199 ms still counts, 200 no longer does.
// After a triple click the count starts afresh. A shift of 3 pixels is tolerated, one of 7, from
// 10 back to 3, is not.
TEST_F(EventsTest, QuickPressesAreMultipleClicks)
{
    constexpr struct {
        const char* what;
        Time time;
        unsigned int button, state;
        Window window;
        ZenEventType type;
        int count;
        int x = 0;
    } kPresses[] = {
        {"the first", 0xffffff38, 1, 0, 1, ZenButtonDown, 0}, // after this press, the server's clock begins again at 0
        {"a double click", 0xffffffce, 1, 0, 1, ZenMultiClick, 2},
        {"a triple click", 100, 1, 0, 1, ZenMultiClick, 3},
        {"the fourth", 250, 1, 0, 1, ZenButtonDown, 0},
        {"too late", 450, 1, 0, 1, ZenButtonDown, 0},
        {"with a modifier", 500, 1, ShiftMask, 1, ZenButtonDown, 0},
        {"another button", 550, 2, ShiftMask, 1, ZenButtonDown, 0},
        {"another window", 600, 2, ShiftMask, 2, ZenButtonDown, 0},
        {"a double click there", 799, 2, ShiftMask, 2, ZenMultiClick, 2},
        {"a trembling hand", 820, 2, ShiftMask, 2, ZenMultiClick, 3, 3},
        {"another place", 840, 2, ShiftMask, 2, ZenButtonDown, 0, 10},
        {"and back at once", 860, 2, ShiftMask, 2, ZenButtonDown, 0, 3},
    };
    for (const auto& press : kPresses) {
        SCOPED_TRACE(press.what);
        // Times have to be subtracted in 32 bits. From 0xffffffce to 100 are 50 + 100 = 150 ms
        // across the clock's wrap, although the second number is smaller.
        const ZenEvent event =
            decode(button(ButtonPress, press.button, press.state, press.time, press.window, press.x));
        EXPECT_EQ(event.type, press.type);
        EXPECT_EQ(event.count, press.count);
        // A release lies between any two presses and must not break the series, even though its
        // state has a button bit and its x is 0.
        decode(button(ButtonRelease, press.button, press.state | Button1Mask, press.time + 1, press.window));
    }
}

TEST_F(EventsTest, ButtonsHaveBitsOfTheirOwn)
{
    EXPECT_EQ(decode(button(ButtonPress, 3, Button1Mask)).code, ZenButton3);
    // X reports the state from before the event, so the button being pressed is not among the
    // modifiers.
    EXPECT_EQ(decode(button(ButtonPress, 3, Button1Mask)).modifiers, ZenButton1);
    EXPECT_EQ(decode(button(ButtonPress, 5, 0)).code, 0);
    // For the same reason the state of a release still contains the released button, which must be
    // taken out.
    EXPECT_EQ(decode(button(ButtonRelease, 3, Button1Mask | Button3Mask)).modifiers, ZenButton1);

    XEvent motion{};
    motion.xmotion.type = MotionNotify;
    motion.xmotion.state = Button1Mask | Button3Mask;
    EXPECT_EQ(decode(motion).type, ZenButtonDragged);
    EXPECT_EQ(decode(motion).code, ZenButton3);
    EXPECT_EQ(decode(motion).modifiers, ZenButton1 | ZenButton3);
    decode(button(ButtonPress, 1, Button3Mask)); // from now on, this button drags
    EXPECT_EQ(decode(motion).code, ZenButton1);
    motion.xmotion.state = Button3Mask;
    // Button 1 was pressed last but is no longer held, so the drag falls to the one that is.
    EXPECT_EQ(decode(motion).code, ZenButton3);
    // Neither bit belongs to a button, so this is a plain move.
    motion.xmotion.state = LockMask | Mod2Mask;
    EXPECT_EQ(decode(motion).type, ZenPointerMoved);
    EXPECT_EQ(decode(motion).code, 0);
}

TEST_F(EventsTest, NoticesOfTheServerHaveTypesOfTheirOwn)
{
    const std::pair<int, ZenEventType> notices[] = {
        {FocusIn, ZenFocusIn},           {FocusOut, ZenFocusOut},     {MapNotify, ZenMapped},
        {UnmapNotify, ZenUnmapped},      {DestroyNotify, ZenDestroy}, {VisibilityNotify, ZenVisibilityChanged},
        {PropertyNotify, ZenOtherEvent},
    };
    for (const auto& [type, expected] : notices) {
        XEvent notice{};
        notice.type = type;
        EXPECT_EQ(decode(notice).type, expected) << type;
    }
    XEvent uncovered{}; // the server could not copy this part of the window
    // The values follow the order of the struct: 7 is the drawable, then come x, y, width and
    // height, and 5 is the number of exposures still to follow.
    uncovered.xgraphicsexpose = {GraphicsExpose, 0, False, nullptr, 7, 1, 2, 30, 40, 5, 0, 0};
    const ZenEvent event = decode(uncovered);
    EXPECT_EQ(event.type, ZenExpose);
    EXPECT_EQ(Zen2dRect(event.x, event.y, event.width, event.height), Zen2dRect(1, 2, 30, 40));
    EXPECT_EQ(event.count, 5);
}

TEST_F(EventsTest, AClientMessageIsTextOrARequestToClose)
{
    XEvent message{};
    message.xclient.type = ClientMessage;
    message.xclient.window = 7;
    std::memset(message.xclient.data.b, 'm', sizeof message.xclient.data.b);
    ZenEvent event = decode(message);
    EXPECT_EQ(event.type, ZenClientMessage);
    // All 20 bytes are used and none is a zero, so the text may only be compared with its length.
    EXPECT_EQ(std::string(event.data, sizeof event.data), std::string(20, 'm'));
    // Client messages of X carry no time.
    EXPECT_EQ(event.time, 0u);
    EXPECT_EQ(event.window, 7u);

    message.xclient.data.b[3] = '\0';
    event = decode(message);
    EXPECT_STREQ(event.data, "mmm");

    // Overwrites the start of the text, as both are views of the same bytes. The message type is
    // still 0, so this first value alone makes it a request to close.
    message.xclient.data.l[0] = static_cast<long>(XInternAtom(director->display(), "WM_DELETE_WINDOW", False));
    EXPECT_EQ(decode(message).type, ZenQuit);
}
