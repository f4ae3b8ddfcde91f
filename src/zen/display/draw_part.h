#pragma once

#include <functional>
#include <optional>

class ZenCanvas;
class Zen2dRect;

// Has a function draw a part of a window. Whatever it changes in the rest of the window is put back.
void ZenDrawPart(const ZenCanvas& window, const Zen2dRect& part, const std::function<void()>& draw);

// Has a function draw in a window, and returns whether it has also drawn on this line, which is one pixel wide. Empty
// when nothing of the line can be seen. Changes the colours of the line a little, and waits for the server.
std::optional<bool> ZenDrawsOnLine(const ZenCanvas& window, const Zen2dRect& line, const std::function<void()>& draw);
