// Stages in files, and their selected actors on the clipboard.

#include "foundation/place.h"
#include "foundation/replacefile.h"
#include "stage/quiet.h"

#include <zen/director.h>
#include <zen/report.h>
#include <zen/stage.h>
#include <zen/stream.h>
#include <zen/watch.h>

#include <algorithm>
#include <climits>
#include <fstream>
#include <memory>
#include <sstream>

namespace {

void write(ZenOStream& out, ZenActor** actors, unsigned int count)
{
    out.write(count, const_cast<const ZenActor**>(actors), 1);
}

// Damaged text gives fewer actors than it promises.
std::vector<ZenActor*> readActors(ZenIStream& in)
{
    unsigned int count = 0;
    const std::unique_ptr<ZenActor*[]> array(in.read(count, 1));
    std::vector<ZenActor*> actors;
    if (array)
        std::copy_if(array.get(), array.get() + count, std::back_inserter(actors), [](ZenActor* a) { return a; });
    return actors;
}

// Brings the corner of their common box to the point.
Zen2dMatrix wayTo(const Zen2dPoint& point, const std::vector<ZenActor*>& actors)
{
    Zen2dRect box;
    for (const ZenActor* actor : actors)
        box.extendBy(actor->bbox2d(nullptr));
    return {1,
            0,
            0,
            1,
            static_cast<float>(static_cast<long>(point.x) - box.x),
            static_cast<float>(static_cast<long>(point.y) - box.y)};
}

} // namespace

void ZenStage::save(std::ostream& out)
{
    unsigned int count;
    const std::unique_ptr<ZenActor*[]> actors(objects(count));
    ZenOStream writer(out);
    writer.setDefaultSize(bbox());
    write(writer, actors.get(), count);
    writer.eof();
}

void ZenStage::save(const char* file)
{
    if (!ZenReplaceFile(file, [this](std::ostream& out) { save(out); }))
        ZenError("ZenStage::save : Can't write %s.\n", file);
}

unsigned long ZenStage::read(const char* file, Zen2dRect& size, int layer)
{
    const char* const path = director()->findInPath(file);
    if (!path)
        return 0;
    std::ifstream text(path);
    return text ? read(text, size, layer) : 0;
}

unsigned long ZenStage::read(const char* file, int layer)
{
    Zen2dRect size;
    return read(file, size, layer);
}

unsigned long ZenStage::read(std::istream& in, int layer)
{
    Zen2dRect size;
    return read(in, size, layer);
}

// Nothing is drawn: the window shows it when it is next exposed, or when the caller redraws it.
unsigned long ZenStage::read(std::istream& in, Zen2dRect& size, int layer)
{
    {
        const ZenQuietContents quiet;
        ZenIStream reader(director(), in);
        const std::vector<ZenActor*> actors = readActors(reader);
        size = reader.defaultSize();
        if (actors.empty())
            return 0;
        const bool opens = !isDrawing();
        if (opens)
            beginDrawing();
        for (ZenActor* actor : actors) // one that was saved without a role stays without
            add(actor, layer == -1 ? actor->layer() : static_cast<unsigned int>(layer), End::Top, DefaultRole::No);
        if (opens)
            abortDrawing();
    }
    contentsChanged();
    return 1;
}

unsigned long ZenStage::storeSelection() const
{
    unsigned int count;
    const std::unique_ptr<ZenActor*[]> actors(selections(count));
    if (!actors)
        return 0;
    std::ostringstream out;
    ZenOStream writer(out);
    write(writer, actors.get(), count);
    const std::string text = out.str();
    return director()->setClipboard(text.c_str(), static_cast<int>(std::min<std::size_t>(text.size(), INT_MAX)));
}

void ZenStage::copy()
{
    storeSelection();
}

// Nothing is deleted that the clipboard did not take.
void ZenStage::cut()
{
    if (!storeSelection())
        return;
    unsigned int count;
    const std::unique_ptr<ZenActor*[]> actors(selections(count));
    const ZenWatch<ZenView> exists(this);
    {
        const ZenQuietContents quiet;
        remove(actors.get(), count, 1);
    }
    if (exists)
        contentsChanged();
}

void ZenStage::paste(const Zen2dPoint& point, unsigned long select)
{
    int length;
    const char* const clipboard = director()->getClipboard(length);
    if (!clipboard)
        return;
    std::istringstream text(std::string(clipboard, static_cast<std::size_t>(length)));

    const bool opens = !isDrawing(); // all is redrawn at the end
    if (opens)
        beginDrawing();
    deSelect();
    ZenIStream reader(director(), text);
    const std::vector<ZenActor*> actors = readActors(reader);
    {
        const ZenQuietContents quiet;
        const Zen2dMatrix way = wayTo(ZenTransformedBack(point, transformer()), actors);
        for (ZenActor* actor : actors) {
            actor->apply2d(way);
            append(actor, actor->layer());
            actor->setSelected(select);
        }
    }
    if (opens)
        abortDrawing();
    if (opens || actors.empty())
        drawAll(nullptr, 1);
    if (!actors.empty())
        contentsChanged();
}
