// Reads the head of a file and its numbered records.

#include "foundation/classic_format.h"
#include "stream/items.h"
#include "stream/numbers.h"

#include <zen/actor.h>
#include <zen/makeup.h>
#include <zen/report.h>
#include <zen/stream.h>
#include <zen/texture.h>

#include <algorithm>

namespace {

// Sets of actors have records inside records. A limit keeps damaged or malicious texts from filling the stack.
constexpr int kDeepest = 200;

// The limit for the sides and the coordinates of windows.
constexpr int kMostPixels = 32767;

Zen2dRect limited(const Zen2dRect& r)
{
    // Coordinates are limited on both sides, but the unsigned width and height only from above: x
    // = -50000 becomes -32767, and a width of 40000 becomes 32767.
    return {std::clamp(r.x, -kMostPixels, kMostPixels), std::clamp(r.y, -kMostPixels, kMostPixels),
            std::min<unsigned int>(r.w, kMostPixels), std::min<unsigned int>(r.h, kMostPixels)};
}

// Reads "tag = ", which stands before a value.
bool readAssignment(ZenIStream& in, const char* tag, const char* message)
{
    in.nextItem();
    const std::string word = ZenReadWord(in.in());
    if (ZenReadSeparator(in.in()) != '=')
        return ZenError("%s\n", message);
    return word == tag || ZenError("%s (%s %s)\n", message, tag, word.c_str());
}

} // namespace

// The stream has the classic number format for as long as this object lives and gets its own back
// afterwards, so it must outlive this object.
ZenIStream::ZenIStream(ZenDirector* director, std::istream& in) :
    m_director(director), m_in(in), m_format(std::make_unique<ZenClassicFormat>(in)),
    m_numbers(std::make_unique<ZenIStreamNumbers>())
{
}

ZenIStream::~ZenIStream() = default;

// Numbers hold only within one file. Reading a file starts with this call, so that its references
// cannot find polygons or arrays of the file before.
void ZenIStream::clean()
{
    m_numbers->makeUps.clear();
    m_numbers->textures.clear();
    m_numbers->polygons.clear();
    m_numbers->sharesByNumber.clear();
    m_numbers->shares.clear();
}

// The end of another file may stand before the header. It is made of comments, and a theater's also of a scene, which
// not everybody reads.
unsigned long ZenIStream::header(unsigned long is2d)
{
    const std::string start = ZenReadWord(m_in);
    if (start == "defaultScene") {
        // Skips whole lines up to the end mark of the scene. The test of the stream ends the loop
        // when the mark never comes.
        do
            ZenSkipLine(m_in);
        while (m_in.good() && !ZenSkipText(m_in, "% EOF"));
        ZenSkipLine(m_in);
    } else {
        // A wrong start is reported, but reading goes on. The dimension below decides whether the
        // file is accepted.
        if (!start.starts_with('%'))
            ZenError("%s\n", "ZenIStream : header error");
        ZenReadLine(m_in); // the version and the date
    }
    nextItem();
    ZenReadWord(m_in); // the class of the writer
    nextItem();
    const char* const expected = is2d ? "2d" : "3d";
    const std::string dimension = ZenReadWord(m_in);
    if (dimension != expected) {
        ZenError("%s (%s %s)\n", "## ZenIStream : Bad file definition.", expected, dimension.c_str());
        return static_cast<unsigned long>(ZenError("  ## %s file expected ...\n", expected));
    }
    return m_in.good();
}

// Gives a new array that ends with null, or null when the head is damaged. If a record is damaged,
// the actors before it are still returned, and `count` tells how many there are. The caller owns
// the array and the actors.
ZenActor** ZenIStream::read(unsigned int& count, unsigned long is2d)
{
    count = 0;
    clean();
    if (!header(is2d))
        return nullptr;
    if (is2d) {
        m_defaultSize = {};
        if (!readAssignment(*this, "defaultSize", "## ZenIStream : size error"))
            return nullptr;
        m_in >> m_defaultSize;
        m_defaultSize = limited(m_defaultSize);
    }
    unsigned int expected = 0;
    if (!readAssignment(*this, "cardinal", "## ZenIStream : cardinal error"))
        return nullptr;
    if (!ZenReadNumber(m_in, expected)) {
        ZenError("%s\n", "## ZenIStream : cardinal error");
        return nullptr;
    }

    // The list lives in the shared numbers and not in a local variable, because readIndex() looks
    // into it while later records are being read. It grows with each actor, so a large announced
    // count takes no memory by itself.
    std::vector<ZenActor*>& actors = m_numbers->actors;
    actors.clear();
    while (actors.size() < expected) {
        ZenActor* const actor = read();
        if (!actor) {
            ZenError("## ZenIStream : Bad format in object %d\n", static_cast<int>(actors.size()));
            break;
        }
        actors.push_back(actor);
    }
    // One more place is needed for the closing null: three actors take four places.
    auto** const result = new ZenActor*[actors.size() + 1];
    *std::copy(actors.begin(), actors.end(), result) = nullptr;
    count = static_cast<unsigned int>(actors.size());
    actors.clear();
    return result;
}

ZenActor* ZenIStream::read()
{
    const auto refuse = [](int) { return nullptr; };
    // Inside another record, a lacking item quietly ends the reading. At the outermost level the
    // method goes on to the lookup of the class.
    if (ZenIsLacking(*this) && m_numbers->nesting > 0)
        return nullptr;
    const std::string className = ZenReadWord(m_in);
    long number; // not needed: records are numbered in their order
    ZenReadNumber(m_in, number);
    const ZenClassInfo* const info = ZenGetClassInfo(className.c_str());
    if (!info)
        ZenError("ZenIStream : Class %s not found ...\n", className.c_str());
    nextItem();
    if (ZenReadSeparator(m_in) != '{')
        return refuse(ZenError("%s\n", "## ZenIStream: Bad separator."));
    if (!info || !info->reader())
        return nullptr;
    // The outermost record meets this test with 0 and the 200th with 199, so the 201st is the
    // first to be refused.
    if (m_numbers->nesting == kDeepest)
        return refuse(ZenError("## ZenIStream : More than %d records in each other.\n", kDeepest));

    ++m_numbers->nesting;
    // The reader of a set may call read() again for its members. The counter goes down before the
    // result is tested, so a failed record does not count as open.
    ZenActor* const actor = info->reader()(*this);
    --m_numbers->nesting;
    if (!actor)
        return nullptr;
    nextItem();
    if (ZenReadEnd(m_in) == '}')
        return actor;
    // No one else has the actor yet, so it must be deleted here when its closing brace is missing.
    delete actor;
    return refuse(ZenError("%s\n", "ZenIStream : bad separator."));
}

bool ZenIStream::isLacking()
{
    return ZenIsLacking(*this);
}

void ZenIStream::nextItem()
{
    ZenSkipToItem(m_in);
}

ZenActor* ZenIStream::readIndex()
{
    if (ZenIsLacking(*this))
        return nullptr;
    const std::vector<ZenActor*>& actors = m_numbers->actors;
    long number = 0;
    ZenReadNumber(m_in, number);
    // Numbers begin at 1, so 1 means actors[0]. Zero, negative numbers and records not yet
    // finished give null. Only outermost records are in the list, so the members of a set cannot
    // be reached this way.
    return number > 0 && static_cast<unsigned long>(number) <= actors.size() ? actors[number - 1] : nullptr;
}
