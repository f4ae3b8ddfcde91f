#pragma once

#include <zen/dragger.h>
#include <zen/select_producers.h>

// A handle that is dragged in a scene. Places are in the actor's own coordinates at the time of the press.
struct ZenReshapeProducer::Grip {
    explicit Grip(Zen3dDragger* found) : dragger(found)
    {
        // A copy, because the next search changes the shared dragger.
        if (const auto* const shared = dynamic_cast<const Zen3dLineDragger*>(found)) {
            line = *shared;
            dragger = &line;
        }
    }

    Zen3dLineDragger line;
    Zen3dDragger* dragger;
    Zen3dPoint point;
    Zen3dMatrix base, toLocal;
    Zen3dVector scale{1, 1, 1};
    Zen3dPoint translation;
    std::vector<Zen3dPoint> ghost; // its corners and handles in the window
};
