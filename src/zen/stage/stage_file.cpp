// Stages in files, and pasting into a stage.

#include "foundation/classic_format.h"
#include "foundation/replace_file.h"
#include "stage/frames.h"
#include "stage/pointed.h"
#include "stage/quiet.h"

#include <zen/director.h>
#include <zen/report.h>
#include <zen/stage.h>
#include <zen/stream.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <memory>
#include <utility>

namespace {

// A frame in a file may name the same file. Reading it would never end.
class FileInUse {
public:
    explicit FileInUse(const char* path)
    {
        std::error_code none;
        const std::filesystem::path file = std::filesystem::canonical(path, none);
        m_isNew = std::find(s_files.begin(), s_files.end(), file) == s_files.end();
        s_files.push_back(file);
    }
    ~FileInUse() { s_files.pop_back(); }
    FileInUse(const FileInUse&) = delete;
    FileInUse& operator=(const FileInUse&) = delete;

    bool isNew() const { return m_isNew; }

private:
    static inline std::vector<std::filesystem::path> s_files; // each file is read by the file before it
    bool m_isNew;
};

// While this object exists, numbers have this many digits in the files that stages open: those of frames have as many
// as the stage around them.
class DigitsInFiles {
public:
    explicit DigitsInFiles(std::streamsize digits) : m_before(std::exchange(s_digits, digits)) {}
    ~DigitsInFiles() { s_digits = m_before; }
    DigitsInFiles(const DigitsInFiles&) = delete;
    DigitsInFiles& operator=(const DigitsInFiles&) = delete;

    static std::streamsize now() { return s_digits; }

private:
    static inline std::streamsize s_digits = kFewestDigits;
    std::streamsize m_before;
};

// The way that brings the corner of the actors' common box to the point. The box leaves out links: they follow their
// ends, and their arrow heads may stick out.
Zen2dMatrix wayTo(const Zen2dPoint& point, const std::vector<ZenActor*>& actors)
{
    Zen2dRect box;
    for (const ZenActor* actor : actors)
        if (!actor->getProperty(ZenLinkFlag))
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
    writer.write(count, const_cast<const ZenActor**>(actors.get()), 1);
    writer.eof();
    const DigitsInFiles digits(out.precision());
    ZenSaveFrames(this);
}

void ZenStage::save(const char* file)
{
    const auto write = [this](std::ostream& out) {
        out.precision(DigitsInFiles::now());
        save(out);
    };
    if (!ZenReplaceFile(file, write))
        ZenError("ZenStage::save : Can't write %s.\n", file);
}

unsigned long ZenStage::read(const char* file, Zen2dRect& size, int layer)
{
    const char* const path = director()->findInPath(file);
    if (!path)
        return 0;
    const FileInUse use(path);
    if (!use.isNew())
        return static_cast<unsigned long>(ZenError("ZenStage::read : %s contains itself.\n", path));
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

// Draws nothing: the actors appear when the window is exposed or when the caller redraws it.
unsigned long ZenStage::read(std::istream& in, Zen2dRect& size, int layer)
{
    const bool opens = !isDrawing();
    {
        const ZenQuietContents quiet;
        ZenIStream reader(director(), in);
        const std::vector<ZenActor*> actors = readActors(reader, 1);
        size = reader.defaultSize();
        if (actors.empty())
            return 0;
        if (opens)
            beginDrawing();
        for (ZenActor* actor : actors) // an actor that was saved without a role gets none
            add(actor, layer == -1 ? actor->layer() : static_cast<unsigned int>(layer), End::Top, DefaultRole::No);
        ZenReadFrames(actors);
    }
    contentsChanged(); // hooks are told when the drawing ends
    if (opens)
        abortDrawing();
    return 1;
}

void ZenStage::paste(const Zen2dPoint& point, unsigned long select)
{
    ZenCast::paste(select, [&](const std::vector<ZenActor*>& actors) {
        const Zen2dMatrix way = wayTo(ZenOnGrid(this, ZenTransformedBack(point, transformer())), actors);
        for (ZenActor* actor : actors)
            actor->apply2d(way);
    });
}
