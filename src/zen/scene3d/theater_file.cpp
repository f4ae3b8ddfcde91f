// Theaters in files, and what is pasted into them.

#include "foundation/lexis.h"
#include "foundation/replace_file.h"
#include "stage/quiet.h"

#include <zen/director.h>
#include <zen/report.h>
#include <zen/scene.h>
#include <zen/stream.h>
#include <zen/theater.h>

#include <fstream>
#include <memory>
#include <ostream>

namespace {

// Reads the scene that was saved after the actors. Without a scene, the actors are still of use.
ZenScene* readScene(ZenIStream& reader)
{
    reader.nextItem();
    const std::string key = ZenReadWord(reader.in());
    if (ZenReadSeparator(reader.in()) != '=' || key != "defaultScene") {
        ZenError("## ZenTheater::read : Error ZenIStream %s \n", "defaultScene");
        return nullptr;
    }
    if (ZenReadWord(reader.in()) != "yes")
        return nullptr;
    std::unique_ptr<ZenActor> actor(reader.read());
    auto* const scene = dynamic_cast<ZenScene*>(actor.get());
    if (scene)
        (void)actor.release();
    else if (actor)
        ZenError("ZenTheater::read : Bad class name %s : ZenSceneexpected.\n", actor->className());
    return scene;
}

} // namespace

void ZenTheater::save(std::ostream& out)
{
    save(out, nullptr);
}

void ZenTheater::save(const char* file)
{
    save(file, nullptr);
}

void ZenTheater::save(const char* file, const ZenScene* scene)
{
    if (!ZenReplaceFile(file, [=, this](std::ostream& out) { save(out, scene); }))
        ZenError("ZenTheater::save : Can't write %s.\n", file);
}

void ZenTheater::save(std::ostream& out, const ZenScene* scene)
{
    unsigned int count;
    const std::unique_ptr<ZenActor*[]> actors(objects(count));
    ZenOStream writer(out);
    writer.write(count, const_cast<const ZenActor**>(actors.get()), 0);
    out << "defaultScene = " << (scene ? "yes" : "no") << '\n';
    if (scene)
        writer.write(scene);
    writer.eof();
}

unsigned long ZenTheater::read(std::istream& in, int layer)
{
    return readContents(in, nullptr, layer);
}

unsigned long ZenTheater::read(std::istream& in, ZenScene*& scene, int layer)
{
    return readContents(in, &scene, layer);
}

// Hooks are called only when everything has been read: they may close the director, which the reader needs.
unsigned long ZenTheater::readContents(std::istream& in, ZenScene** scene, int layer)
{
    std::vector<ZenActor*> actors;
    {
        const ZenQuietContents quiet;
        ZenIStream reader(m_director, in);
        actors = readActors(reader, 0);
        if (actors.empty())
            return 0;
        if (scene)
            *scene = readScene(reader);
    }
    beginDrawing();
    for (ZenActor* actor : actors) // an actor that was saved without a role gets none
        add(actor, layer == -1 ? actor->layer() : static_cast<unsigned int>(layer), End::Top, DefaultRole::No);
    flushContents();
    return 1;
}

unsigned long ZenTheater::read(const char* file, int layer)
{
    const char* const path = m_director->findInPath(file);
    std::ifstream text(path ? path : "");
    return text ? read(text, layer) : 0;
}

unsigned long ZenTheater::read(const char* file, ZenScene*& scene, int layer)
{
    const char* const path = m_director->findInPath(file);
    std::ifstream text(path ? path : "");
    return text ? read(text, scene, layer) : 0;
}

// Moves the pasted actors, so that the corner of their common box with the least coordinates is at the point.
void ZenTheater::paste(const Zen3dPoint& point, unsigned long select)
{
    ZenCast::paste(select, [&](const std::vector<ZenActor*>& actors) {
        if (actors.empty())
            return;
        Zen3dVolume box = actors[0]->bbox3d(1);
        for (const ZenActor* actor : actors)
            box.extendBy(actor->bbox3d(1));
        const Zen3dVector way = point - box.origin;
        for (ZenActor* actor : actors)
            actor->translate(way.x, way.y, way.z, 1);
    });
}
