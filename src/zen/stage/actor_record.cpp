// What every record of an actor begins with.

#include "display/x11/timer_queue.h"
#include "stage/actor_flags.h"
#include "stage/balloon_data.h"
#include "stream/items.h"

#include <zen/actor.h>
#include <zen/director.h>
#include <zen/engine.h>
#include <zen/makeup.h>
#include <zen/report.h>
#include <zen/role.h>
#include <zen/stream.h>
#include <zen/table.h>

#include <ostream>

namespace {

constexpr unsigned int kStoredFlags = 31; // from bit 1

// Each of these flags announces an item further on in the record.
constexpr unsigned int kItems = ZenBits(ZenNamedFlag, ZenRoleFlag, ZenCallbackNameFlag, ZenSecondaryCallbackNameFlag,
                                        ZenEngineFlag, ZenAttachmentsFollowFlag, ZenBalloonFollowsFlag);

// This flag depends on where the pointer is now, so it is not stored.
constexpr unsigned int kPassing = ZenBits(ZenHighlightedFlag);

void writeFlags(ZenOStream& out, unsigned int flags)
{
    char digits[kStoredFlags + 1] = {};
    for (unsigned int i = 0; i < kStoredFlags; ++i)
        digits[i] = flags >> (i + 1) & 1 ? '1' : '0';
    out.out() << out.tabulation() << "properties\t" << digits << '\n';
}

unsigned int flagsOf(const std::string& digits)
{
    unsigned int flags = 0;
    for (unsigned int i = 0; i < std::min<std::size_t>(digits.size(), kStoredFlags); ++i)
        flags |= digits[i] == '1' ? 1u << (i + 1) : 0;
    return flags;
}

const char* roleName(const ZenActor* actor)
{
    const ZenRole* const role = actor->getRole();
    return role ? role->className() : nullptr;
}

const char* textOf(const ZenKey* key)
{
    return key ? key->name : nullptr;
}

// The items that consist of a text, in the order of the record.
struct TextItem {
    ZenActorFlag flag;
    const char* key;
    const char* gap;
    const char* (*get)(const ZenActor*);
    void (*set)(ZenActor*, const char*);
};
constexpr TextItem kTexts[] = {
    {ZenNamedFlag, "name", "\t\t", [](const ZenActor* actor) -> const char* { return actor->getName(); },
     [](ZenActor* actor, const char* text) { actor->setName(text); }},
    {ZenRoleFlag, "role", "\t\t", roleName, [](ZenActor* actor, const char* text) { actor->setRole(text); }},
    {ZenCallbackNameFlag, "callback", "\t", [](const ZenActor* actor) { return textOf(actor->getCallbackName()); },
     [](ZenActor* actor, const char* text) { actor->setCallbackName(ZenGetKey(text, 1)); }},
    {ZenSecondaryCallbackNameFlag, "sCallback", "\t",
     [](const ZenActor* actor) { return textOf(actor->getSecondaryCallbackName()); },
     [](ZenActor* actor, const char* text) { actor->setSecondaryCallbackName(ZenGetKey(text, 1)); }}};

// Reads the text of an item. If another item comes next, reports an error and returns null.
const char* readText(ZenIStream& in, const char* key)
{
    in.nextItem();
    const std::string word = ZenReadWord(in.in());
    if (word == key)
        return ZenReadString(in.in());
    ZenError("ZenActor::ZenActor : Bad key (%s %s).\n", word.c_str(), key);
    return nullptr;
}

// Reads the period at the beginning of an engine's record. An application's engine may write anything else there: then
// the result is 0.
int readPeriod(std::istream& in)
{
    if (!ZenSkipText(in, "uiData"))
        return 0;
    const std::string digits = ZenReadNumeral(in, false);
    int period = 0; // stays 0 when the number is no period
    std::from_chars(digits.data(), digits.data() + digits.size(), period);
    return period;
}

// Reads the record of an engine, and returns the period. The rest is skipped: the application that makes the engine
// also sets it up.
int readEngine(std::istream& in)
{
    ZenSkipToItem(in);
    if (in.peek() != '{')
        return 0;
    in.get();
    ZenSkipToItem(in);
    const int period = readPeriod(in);
    for (unsigned long open = 1; open && in.good(); ZenSkipToItem(in)) {
        if (in.peek() == '"') {
            ZenReadString(in);
        } else {
            const int character = in.get();
            open += character == '{';
            open -= character == '}';
        }
    }
    return period;
}

} // namespace

void ZenActor::write(ZenOStream& out) const
{
    write(out, 0);
}

void ZenActor::write(ZenOStream& out, unsigned int fileFlags) const
{
    const ZenEngine* const engine = getEngine();
    const ZenBalloonData* const balloon = ZenBalloonOf(this);
    unsigned short sides = 0;

    // Flags announce only the items that are written below.
    unsigned int items = (engine ? ZenBits(ZenEngineFlag) : 0) | (balloon ? ZenBits(ZenBalloonFollowsFlag) : 0) |
                         (ZenComputeAttachs(this, sides) ? ZenBits(ZenAttachmentsFollowFlag) : 0);
    for (const TextItem& item : kTexts)
        items |= item.get(this) ? ZenBits(item.flag) : 0;

    out.writeComments("ZenActor class", 1);
    out << makeUp();
    out.out() << out.tabulation() << "layer\t\t" << m_layer << '\n';
    writeFlags(out, (m_flags & ~(kItems | kPassing | ZenBits(ZenSelectedFlag))) | items | fileFlags);
    for (const TextItem& item : kTexts) {
        const char* const text = item.get(this);
        if (!text)
            continue;
        out.out() << out.tabulation() << item.key << item.gap;
        ZenWriteString(out.out(), text, 0, 0);
        out.out() << '\n';
    }
    if (engine) {
        out.out() << out.tabulation() << "engine\t\t";
        ZenWriteString(out.out(), engine->className(), 0, 0);
        out.out() << " {\n";
        out.deeper();
        engine->write(out);
        out.shallower();
        out.out() << out.tabulation() << "}\n";
    }
    saveAttachments(out);
    if (balloon)
        out << balloon->label.get() << balloon->bitmap << balloon->position << balloon->space;
}

ZenActor::ZenActor(ZenIStream& in) : m_flags(0)
{
    ZenMakeUp* makeUp = nullptr;
    in >> makeUp;
    m_makeUp = makeUp ? makeUp : in.director()->defaultMakeUp();

    unsigned long layer = 0;
    std::string digits;
    if (!_ZenReadItem_(in, "layer", layer))
        return;
    m_layer = static_cast<unsigned short>(layer);
    if (!_ZenReadItem_(in, "properties", digits))
        return;
    const unsigned int flags = flagsOf(digits);
    m_flags = flags & ~(kItems | kPassing | ZenBits(ZenLinkFlag)); // ZenLinkImage sets the link flag itself
    readItems(in, flags);
}

// Reading ends at the first damaged item. Only items that were read set their flags.
void ZenActor::readItems(ZenIStream& in, unsigned int flags)
{
    for (const TextItem& item : kTexts) {
        if (!(flags & ZenBits(item.flag)))
            continue;
        const char* const text = readText(in, item.key);
        if (!text)
            return;
        item.set(this, text);
    }
    if (flags & ZenBits(ZenEngineFlag)) {
        const char* const name = readText(in, "engine");
        if (!name)
            return;
        ZenEngine* const engine = ZenGetEngine(name);
        if (!engine)
            ZenError("Engine (%s) not found ...\n", name);
        const int period = readEngine(in.in());
        if (engine) {
            engine->setTarget(this);
            setEngine(engine);
            ZenTimerQueue::setPeriod(engine, period);
            engine->run(0, 0);
        }
    }
    if (flags & ZenBits(ZenAttachmentsFollowFlag))
        readAttachments(in);
    if (flags & ZenBits(ZenBalloonFollowsFlag)) {
        ZenBalloonData balloon{nullptr, nullptr, ZenRight, 0};
        in >> balloon.label >> balloon.bitmap >> balloon.position >> balloon.space;
        if (balloon.label && !*balloon.label) // a missing label was written as an empty text
            balloon.label = nullptr;
        ZenSetBalloon(this, balloon);
    }
}
