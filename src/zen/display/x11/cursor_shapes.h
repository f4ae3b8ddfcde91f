#pragma once

// The glyph of a shape in the standard cursor font. Names are in lower case: "x_cursor" to "xterm", or "default". -1
// for an unknown name.
int CursorShape(const char* name);
