/*
 * Holds what an actor's balloon shows; a balloon exists only with a label or a bitmap.
 */
#pragma once

#include <zen/attributes.h>
#include <zen/file_bitmap.h>

class ZenActor;

struct ZenBalloonData {
    ZenText label;
    ZenFileBitmap bitmap;
    ZenPosition position;
    unsigned short space;
};

const ZenBalloonData* ZenBalloonOf(const ZenActor* actor); // null for none
void ZenSetBalloon(ZenActor* actor, const ZenBalloonData& data);
