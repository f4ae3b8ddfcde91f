#pragma once

// What a printed document defines before its first page, in the order in which the definitions need each other.
extern const char kPostScriptProlog[];

// How bright a colour is to the eye.
constexpr unsigned char ToGrey(unsigned short red, unsigned short green, unsigned short blue)
{
    const double grey = ((red * 30) / 255.0 + (green * 59) / 255.0 + (blue * 11) / 255.0) / 100 * 255;
    return static_cast<unsigned char>(static_cast<int>(grey));
}
