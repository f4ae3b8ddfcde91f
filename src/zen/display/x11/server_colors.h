#pragma once

class ZenDirector;
class ZenRGB;

// Finds the channels of a colour that the X server knows by name.
bool ZenFindServerColor(const ZenDirector& director, const char* name, ZenRGB& rgb);
