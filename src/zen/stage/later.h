#pragma once

#include <zen/link_image.h>
#include <zen/stage.h>
#include <zen/theater.h>
#include <zen/watch.h>

#include <vector>

// Delays the redraws of other windows that a change concerns. They are redrawn when this object ends, because their
// hooks may delete anything.
class ZenLater {
public:
    ZenLater() = default;
    ~ZenLater()
    {
        for (const ZenWatch<ZenCast>& cast : m_casts)
            if (cast)
                cast->flushDrawing(1);
    }
    ZenLater(const ZenLater&) = delete;
    ZenLater& operator=(const ZenLater&) = delete;

    void hold(ZenCast* cast)
    {
        cast->beginDrawing();
        m_casts.emplace_back(cast);
    }
    void holdOthers(const ZenCast* than, const std::vector<ZenLinkImage*>& links) // the windows of these links
    {
        for (const ZenLinkImage* link : links) {
            ZenStage* const stage = link->getStage();
            ZenCast* const home = stage ? static_cast<ZenCast*>(stage) : link->getTheater();
            if (home && home != than)
                hold(home);
        }
    }

private:
    std::vector<ZenWatch<ZenCast>> m_casts;
};
