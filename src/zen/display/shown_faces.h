#pragma once

#include <zen/makeup.h>

// Which faces a makeup hides, and how the others are drawn.
struct ZenShownFaces {
    explicit ZenShownFaces(const ZenMakeUp& makeUp) :
        front(makeUp.frontStyle()), back(makeUp.distinguish() ? makeUp.backStyle() : makeUp.frontStyle()),
        hidden(ZenCullingMode(makeUp.cull() | (front == ZenFaceHidden ? ZenCullFront : 0) |
                              (back == ZenFaceHidden ? ZenCullBack : 0)))
    {
    }

    const ZenFaceStyle front, back;
    const ZenCullingMode hidden;
};
