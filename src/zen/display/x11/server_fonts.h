#pragma once

#include <cstddef>
#include <string>
#include <vector>

struct _XDisplay;

// No font has a longer name, and some servers hang for good when they are asked for one of 1,024 letters.
constexpr std::size_t kLongestFontName = 255;

// The complete names of the server's fonts that match. An asterisk in the pattern stands for any text.
std::vector<std::string> ZenServerFonts(_XDisplay* display, const char* pattern);
