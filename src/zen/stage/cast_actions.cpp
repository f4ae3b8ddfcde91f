// What accelerators do with the actors of a stage or a theater.

#include "stage/cast_actions.h"

#include "display/state.h"

#include <zen/actor.h>
#include <zen/cast.h>
#include <zen/color.h>
#include <zen/link_image.h>
#include <zen/report.h>
#include <zen/watch.h>

#include <memory>
#include <unordered_map>
#include <unordered_set>
#include <vector>

namespace {

using Watches = std::vector<ZenWatch<ZenActor>>;

// Links join the copies of their ends, as far as these are copied as well.
Watches copiesOf(const Watches& originals)
{
    Watches copies;
    std::unordered_map<const ZenActor*, ZenActor*> copyOf;
    for (const ZenWatch<ZenActor>& original : originals)
        copies.emplace_back(copyOf[original.get()] = original->copy());
    const auto joined = [&](ZenActor* end) {
        const auto found = copyOf.find(end);
        return found == copyOf.end() ? end : found->second;
    };
    for (const ZenWatch<ZenActor>& copy : copies)
        if (auto* const link = dynamic_cast<ZenLinkImage*>(copy.get())) {
            link->setFrom(joined(link->from()));
            link->setTo(joined(link->to()));
        }
    return copies;
}

} // namespace

// The copies become the selection. They lie in the layers of the originals.
void ZenDuplicateSelection(ZenCast* cast, void (*move)(ZenActor*))
{
    const std::list<ZenActor*>& selection = cast->selectionList();
    if (selection.empty())
        return;
    const Watches originals(selection.begin(), selection.end()), copies = copiesOf(originals);
    const ZenWatch<ZenCast> exists(cast); // hooks are told of each copy, and may delete anything
    cast->beginDrawing();
    for (std::size_t i = 0; i < copies.size(); ++i) {
        const ZenWatch<ZenActor>&original = originals[i], &copy = copies[i];
        if (!exists || !copy) {
            delete copy.get();
            continue;
        }
        move(copy.get());
        cast->append(copy.get(), original ? original->layer() : 0);
        if (copy)
            copy->setSelected(1);
        if (original)
            original->setSelected(0);
    }
    if (exists)
        cast->flushDrawing(1);
}

void ZenDeleteSelection(ZenCast* cast)
{
    unsigned int count;
    const std::unique_ptr<ZenActor*[]> selected(cast->selections(count));
    if (count)
        cast->remove(selected.get(), count, 1);
}

void ZenReport(const ZenCast* cast, const char* what)
{
    ZenPrint("Found %d objects in %s ...\n", static_cast<int>(cast->cardinal()), what);
    const ZenDirectorState& state = cast->director()->state();

    unsigned int entry = 0;
    const auto printEntry = [&entry](std::size_t length) {
        ZenPrint("    . Entry %d : %d \n", static_cast<int>(entry++), static_cast<int>(length));
    };
    const int makeUps = static_cast<int>(state.makeUps.count());
    ZenPrint("MakeUp's hash table report : %d - %d \n", makeUps, makeUps);
    for (unsigned int i = 0; i < state.makeUps.bucketCount(); ++i)
        if (const auto& bucket = state.makeUps.bucket(i); !bucket.empty())
            printEntry(bucket.size());

    ZenPrint("Number of color entries : %d \n", static_cast<int>(state.colors.count()));
    std::unordered_set<const ZenColor*> listed;
    for (unsigned long i = 0; i < state.colors.bucketCount(); ++i) {
        const auto& bucket = state.colors.bucket(i);
        if (bucket.empty())
            continue;
        printEntry(bucket.size());
        for (const auto& [name, color] : bucket)
            if (listed.insert(color).second)
                ZenPrint("        -> %s \n", name.c_str());
    }
    ZenPrint("Number of colors : %d \n", static_cast<int>(listed.size()));
    ZenPrint("   Equivalent colors array : \n");
    for (const auto& [alias, color] : state.colorAliases.all())
        ZenPrint("     - %s\t\t %s \n", alias.c_str(), color->name());
}
