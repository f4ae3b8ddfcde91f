/*
 * Translates the button and modifier bits of X events through a table of pairs, so that other code
 * needs only the toolkit's own bits.
 */
#pragma once

#include <zen/event.h>

#include <X11/X.h>

// Converts the state of an X event to bits of ZenModifier.
inline unsigned short ZenModifiersOf(unsigned int state)
{
    constexpr struct {
        unsigned int mask;
        ZenModifier modifier;
    } kModifiers[] = {
        {Button1Mask, ZenButton1},   {Button2Mask, ZenButton2},     {Button3Mask, ZenButton3},
        {Button4Mask, ZenButton4},   {ShiftMask, ZenShiftModifier}, {ControlMask, ZenControlModifier},
        {Mod4Mask, ZenMod4Modifier}, {Mod1Mask, ZenMod1Modifier},   {Mod3Mask, ZenMod3Modifier},
        {LockMask, ZenLockModifier}, {Mod2Mask, ZenMod2Modifier},
    };
    // ShiftMask with LockMask gives ZenShiftModifier with ZenLockModifier. Bits without a pair,
    // such as Mod5Mask, are dropped.
    unsigned int modifiers = 0;
    for (const auto& [mask, modifier] : kModifiers)
        if (state & mask)
            modifiers |= modifier;
    return static_cast<unsigned short>(modifiers);
}
