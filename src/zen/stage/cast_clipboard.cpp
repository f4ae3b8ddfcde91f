// The selected actors on the clipboard.

#include "stage/quiet.h"

#include <zen/cast.h>
#include <zen/director.h>
#include <zen/layer.h>
#include <zen/stream.h>

#include <algorithm>
#include <climits>
#include <memory>
#include <sstream>
#include <unordered_set>
#include <utility>

// Where the text is damaged, the array holds null pointers, which are left out here.
std::vector<ZenActor*> ZenCast::readActors(ZenIStream& in, unsigned long withSize)
{
    unsigned int count = 0;
    const std::unique_ptr<ZenActor*[]> array(in.read(count, withSize));
    std::vector<ZenActor*> actors;
    if (array)
        std::copy_if(array.get(), array.get() + count, std::back_inserter(actors), [](ZenActor* a) { return a; });
    return actors;
}

// What the selected actors refer to is copied as well. The copies lie on each other as the actors do.
unsigned long ZenCast::storeSelection() const
{
    std::vector<const ZenActor*> actors(m_selection.begin(), m_selection.end());
    if (actors.empty())
        return 0;
    std::unordered_set<const ZenActor*> known(actors.begin(), actors.end());
    std::vector<ZenActor*> references;
    for (std::size_t i = 0; i < actors.size(); ++i) {
        const_cast<ZenActor*>(actors[i])->mapReferences(
            [](ZenActor* actor, void* all) { static_cast<std::vector<ZenActor*>*>(all)->push_back(actor); },
            &references);
        for (; !references.empty(); references.pop_back())
            if (const ZenActor* const actor = references.back(); actor && isHere(actor) && known.insert(actor).second)
                actors.push_back(actor);
    }
    const auto place = [this](const ZenActor* actor) {
        const ZenLayer* const layer = findLayer(actor);
        return std::pair(actor->layer(), layer ? layer->find(actor) : -1);
    };
    std::ranges::stable_sort(actors, {}, place);
    std::ostringstream out;
    ZenOStream writer(out);
    writer.write(static_cast<unsigned int>(actors.size()), actors.data(), 1);
    const std::string text = out.str();
    return director()->setClipboard(text.c_str(), static_cast<int>(std::min<std::size_t>(text.size(), INT_MAX)));
}

void ZenCast::copy()
{
    storeSelection();
}

// Deletes the actors only if the clipboard has taken them.
void ZenCast::cut()
{
    if (!storeSelection())
        return;
    unsigned int count;
    const std::unique_ptr<ZenActor*[]> actors(selections(count));
    remove(actors.get(), count, 1);
}

void ZenCast::paste(unsigned long select, const std::function<void(const std::vector<ZenActor*>&)>& place)
{
    int length;
    const char* const clipboard = director()->getClipboard(length);
    if (!clipboard)
        return;
    std::vector<ZenActor*> actors;
    { // ends the reader before any hook may close its director
        std::istringstream text(std::string(clipboard, static_cast<std::size_t>(length)));
        ZenIStream reader(director(), text);
        actors = readActors(reader, 1);
    }

    beginDrawing();
    deSelect();
    {
        const ZenQuietContents quiet;
        place(actors);
        for (ZenActor* actor : actors) {
            append(actor, actor->layer());
            actor->setSelected(select);
        }
    }
    invalidateAll();
    actors.empty() ? flushDrawing(1) : flushContents();
}
