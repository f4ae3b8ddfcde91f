// The selected actors on the clipboard.

#include "stage/quiet.h"

#include <zen/cast.h>
#include <zen/director.h>
#include <zen/stream.h>
#include <zen/watch.h>

#include <algorithm>
#include <climits>
#include <memory>
#include <sstream>

// Damaged text gives fewer actors than it promises.
std::vector<ZenActor*> ZenCast::readActors(ZenIStream& in, unsigned long withSize)
{
    unsigned int count = 0;
    const std::unique_ptr<ZenActor*[]> array(in.read(count, withSize));
    std::vector<ZenActor*> actors;
    if (array)
        std::copy_if(array.get(), array.get() + count, std::back_inserter(actors), [](ZenActor* a) { return a; });
    return actors;
}

unsigned long ZenCast::storeSelection() const
{
    unsigned int count;
    const std::unique_ptr<ZenActor*[]> actors(selections(count));
    if (!actors)
        return 0;
    std::ostringstream out;
    ZenOStream writer(out);
    writer.write(count, const_cast<const ZenActor**>(actors.get()), 1);
    const std::string text = out.str();
    return director()->setClipboard(text.c_str(), static_cast<int>(std::min<std::size_t>(text.size(), INT_MAX)));
}

void ZenCast::copy()
{
    storeSelection();
}

// Nothing is deleted that the clipboard did not take.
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
    { // hooks may close the display, which the reader needs
        std::istringstream text(std::string(clipboard, static_cast<std::size_t>(length)));
        ZenIStream reader(director(), text);
        actors = readActors(reader, 1);
    }

    const bool opens = !isDrawing(); // all is redrawn at the end
    if (opens)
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
    if (opens)
        abortDrawing();
    const ZenWatch<ZenCast> exists(this);
    if (opens || actors.empty())
        drawAll(nullptr, 1);
    if (exists && !actors.empty())
        contentsChanged();
}
