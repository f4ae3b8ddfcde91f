/*
 * Collects stages by walking the list of directors and the table of views of each. Views that are
 * not stages fail the cast and are left out. Without directors the result is empty.
 */
#include "stage/everystage.h"

#include "display/state.h"
#include "foundation/tableitems.h"

#include <zen/stage.h>

std::vector<ZenStage*> ZenEveryStage()
{
    std::vector<ZenStage*> stages;
    const ZenList* const directors = ZenGetAllDirectors();
    for (const ZenLink* link = directors ? directors->first : nullptr; link; link = link->next)
        forEachItem(static_cast<ZenDirector*>(link->value)->state().views, [&](const ZenAListItem& item) {
            if (const auto stage = dynamic_cast<ZenStage*>(static_cast<ZenView*>(item.value)))
                stages.push_back(stage);
        });
    return stages;
}
