#pragma once

#include <zen/canvas.h>

inline Zen2dRect ZenWholeOf(const ZenCanvas& canvas) // the whole canvas, in its own coordinates
{
    return {0, 0, static_cast<unsigned int>(canvas.width()), static_cast<unsigned int>(canvas.height())};
}
