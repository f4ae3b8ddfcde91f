#pragma once

#include <string>
#include <vector>

struct _XDisplay;

// The complete names of the server's fonts that match. An asterisk in the pattern stands for any text.
std::vector<std::string> ZenServerFonts(_XDisplay* display, const char* pattern);
