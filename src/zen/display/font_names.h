#pragma once

#include <zen/attributes.h>

#include <string>

// The name that finds a font: "%new*century-12-BI-adobe". The foundry may be null. With ZenFontServerName, the family
// is the whole name.
std::string ZenFontName(const char* family, int size, ZenFontStyle style, const char* foundry);
