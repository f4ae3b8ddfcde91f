#pragma once

class ZenDirector;
union _XEvent;

enum ZenEventType {
    ZenKeyUp = 1,
    ZenKeyDown = 2,
    ZenButtonDown = 3,
    ZenButtonUp = 4,
    ZenEnterWindow = 5,
    ZenLeaveWindow = 6,
    ZenPointerMoved = 7,
    ZenButtonDragged = 8,
    ZenExpose = 9,
    ZenConfigure = 10,
    ZenFocusIn = 11,
    ZenFocusOut = 12,
    ZenDestroy = 13,
    ZenClientMessage = 14,
    ZenMultiClick = 15, // in place of ZenButtonDown: a quick press number `count`, 2 or 3, at the same place
    ZenEnterActor = 16, // made by stages
    ZenLeaveActor = 17, // made by stages
    ZenMapped = 18,
    ZenUnmapped = 19,
    ZenVisibilityChanged = 20,
    ZenQuit = 21, // the window manager asks to close the window
    ZenOtherEvent = 22
};

// Bits of ZenEvent::modifiers. The bits of the buttons are also their codes. The mouse wheel presses and releases
// ZenButton4 when it is turned away from the user, and a button with the code 0 when it is turned back. Like other
// presses, quick ones are a ZenMultiClick.
enum ZenModifier {
    ZenButton1 = 1,
    ZenButton2 = 2,
    ZenButton3 = 4,
    ZenButton4 = 8,
    ZenShiftModifier = 256,
    ZenControlModifier = 512,
    ZenMod4Modifier = 1024,
    ZenMod1Modifier = 2048,
    ZenMod3Modifier = 4096,
    ZenLockModifier = 8192,
    ZenMod2Modifier = 16384
};

// Keys that type no character.
enum ZenKeyCode {
    ZenKeyF0 = 512, // F1 to F19 follow
    ZenKeyUpArrow = 550,
    ZenKeyLeftArrow = 551,
    ZenKeyDownArrow = 552,
    ZenKeyRightArrow = 553,
    ZenKeyHome = 554,
    ZenKeyPageUp = 556,
    ZenKeyPageDown = 557,
    ZenKeyInsert = 558,
    ZenKeyHelp = 560
};

// What happened to a window. For a key, the code is the character that the key types, or one of ZenKeyCode, or else the
// low 16 bits of the key symbol.
struct ZenEvent {
    int rootX = 0, rootY = 0; // on the screen
    int x = 0, y = 0;         // in the window
    unsigned int width = 0, height = 0;
    ZenEventType type = ZenOtherEvent;
    unsigned short modifiers = 0;
    unsigned short count = 0; // clicks, or exposures still to come
    union {
        unsigned short code; // of the button or key
        char data[20] = {};  // of a client message
    };
    unsigned int time = 0; // milliseconds of the server's clock
    unsigned long window = 0;
};

void ZenInstanceDecodeEvent(ZenDirector* director, _XEvent* xevent, ZenEvent& event);
