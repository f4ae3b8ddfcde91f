#pragma once

// The glyph of a shape in the standard cursor font, by its name in lower case ("x_cursor" to "xterm", or "default").
// -1 when there is none.
int CursorShape(const char* name);
