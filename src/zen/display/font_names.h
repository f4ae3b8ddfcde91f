#pragma once

#include <zen/attributes.h>

#include <string>

// The name under which a font is filed: "%new*century-12-BI-adobe". The foundry may be null. With ZenFontServerName the
// family is the name.
std::string ZenFontName(const char* family, int size, ZenFontStyle style, const char* foundry);
