#include "stage/everystage.h"

#include "display/state.h"

#include <zen/stage.h>

std::vector<ZenStage*> ZenEveryStage()
{
    std::vector<ZenStage*> stages;
    const ZenList* const directors = ZenGetAllDirectors();
    for (const ZenLink* link = directors ? directors->first : nullptr; link; link = link->next) {
        const ZenHashTable& views = static_cast<ZenDirector*>(link->value)->state().views;
        for (unsigned long i = 0; i < views.bucketCount(); ++i)
            if (const ZenAList* bucket = views.bucket(i))
                for (const ZenAListItem* item = bucket->first; item; item = item->next)
                    if (const auto stage = dynamic_cast<ZenStage*>(static_cast<ZenView*>(item->value)))
                        stages.push_back(stage);
    }
    return stages;
}
