/*
 * Ties the sides and lengths of an actor to its window, so that the actor follows when the window
 * changes size. Attachments live in user properties of the actor, and one table of six sides sets
 * their keys, their mask bits and their order in files. Measuring stores the present distances; a
 * later resize reads them back and computes the new place, one axis at a time. Saving and reading
 * walk the same table, so a change of its order would make existing files mean something else.
 */
#include "stage/attachments.h"
#include "display/whole.h"
#include "foundation/lexis.h"

#include <zen/actor.h>
#include <zen/report.h>
#include <zen/stage.h>
#include <zen/stream.h>
#include <zen/table.h>

#include <cstdint>
#include <ostream>

namespace {

// For the code here, a side is attached while its `kind` key is present on the actor.
struct Side {
    ZenPosition position;
    const ZenKey* kind;
    const ZenKey* distance; // null for the width and the height
};

// The sides, in the order of files and masks.
const Side (&sides())[6]
{
    const auto key = [](const char* name) { return ZenGetKey(name, 1); };
    // The keys are looked up at the first call and then reused.
    static const Side sides[] = {{ZenLeft, key("Left"), key("dLeft")},    {ZenTop, key("Top"), key("dTop")},
                                 {ZenRight, key("Right"), key("dRight")}, {ZenBottom, key("Bottom"), key("dBottom")},
                                 {ZenHorizontal, key("Width"), nullptr},  {ZenVertical, key("Height"), nullptr}};
    return sides;
}

const Side* find(ZenPosition position)
{
    for (const Side& side : sides())
        if (side.position == position)
            return &side;
    return nullptr;
}

// User properties are pointers, which hold the numbers here.
unsigned long numberOf(const ZenActor* actor, const ZenKey* key)
{
    // A property that yields null counts as 0, and so does the missing distance of a width or a
    // height.
    return key ? reinterpret_cast<std::uintptr_t>(actor->getUserProperty(key)) : 0;
}

void keepNumber(ZenActor* actor, const ZenKey* key, unsigned long number)
{
    actor->setUserProperty(key, reinterpret_cast<void*>(static_cast<std::uintptr_t>(number)));
}

// Saving and reading both ask this, so a distance stands in the file just where the reader expects
// one.
bool hasDistance(ZenActorAttachment kind)
{
    return kind == ZenFixed || kind == ZenFixedAndElastic;
}

// An axis of the window: the side where it begins, the side where it ends, and the length between them.
struct Axis {
    ZenPosition near, far, length;
};
constexpr Axis kAcross = {ZenLeft, ZenRight, ZenHorizontal};
constexpr Axis kDown = {ZenTop, ZenBottom, ZenVertical};

// Settles the near side first. The far side then decides the length or, if the length is not
// attached, may move the start. A near side without an attachment leaves `start` as the caller
// passed it.
void follow(const ZenActor* actor, const Axis& axis, float factor, float window, int oldStart, unsigned int oldLength,
            int& start, unsigned int& length)
{
    const auto distance = [actor](ZenPosition side) { return static_cast<float>(actor->getAttachmentDistance(side)); };
    const auto oldNear = static_cast<float>(oldStart), oldFar = oldNear + static_cast<float>(oldLength);

    const ZenActorAttachment near = actor->getAttachment(axis.near);
    // With a factor of 2, an elastic start of 30 goes to 60. If 10 of it are fixed, only the other
    // 20 grow, and it goes to 50.
    if (near == ZenElastic)
        start = ZenTruncate(oldNear * factor);
    else if (near == ZenFixedAndElastic)
        start = ZenTruncate((oldNear - distance(axis.near)) * factor + distance(axis.near));
    else if (near == ZenFixed)
        start = ZenTruncate(distance(axis.near));

    const ZenActorAttachment far = actor->getAttachment(axis.far);
    // Without an attachment at the far side, the length stays as it is, even if the length itself
    // is attached.
    if (far == ZenNotAttached)
        return;
    const float gap = distance(axis.far);
    int end;
    // `window / factor` is the old length of the window. Say it grew from 100 to 200, the actor
    // ended at 70, and 10 of the gap are fixed: the other 20 become 40, so the new end is 190 - 40
    // = 150.
    if (far == ZenElastic)
        end = ZenTruncate(oldFar * factor);
    else if (far == ZenFixed)
        end = ZenTruncate(window - gap);
    else
        end = ZenTruncate((window - gap) - factor * ((window / factor - oldFar) - gap));

    // An attached length fills the space between both ends, and is 1 if they meet or cross.
    // Otherwise the actor keeps its length and moves with the far side, unless a fixed near side
    // holds it.
    if (actor->getAttachment(axis.length))
        length = end > start ? static_cast<unsigned int>(end) - static_cast<unsigned int>(start) : 1;
    else if (near != ZenFixed)
        start = static_cast<int>(static_cast<unsigned int>(end) - length);
}

// Stores the present distance of a fixed side. The fixed part of an elastic side becomes no longer than the present
// distance.
void measure(ZenActor* actor, ZenPosition side)
{
    const ZenActorAttachment kind = actor->getAttachment(side);
    if (!hasDistance(kind))
        return;
    // Distances are stored unsigned, so the negative gap of an actor that reaches beyond the
    // window counts as 0.
    auto distance = static_cast<unsigned long>(std::max(ZenGapBeside(actor, side), 0l));
    // Of a gap of 30, a stored 10 stays fixed and 20 are elastic. Of a gap of 6, all 6 become
    // fixed.
    if (kind == ZenFixedAndElastic)
        distance = std::min(distance, actor->getAttachmentDistance(side));
    actor->setAttachment(side, kind, distance);
}

} // namespace

void ZenActor::setAttachment(ZenPosition position, ZenActorAttachment kind, unsigned long distance)
{
    const Side* const side = find(position);
    if (!side)
        return;
    // The keys are removed instead of storing this kind, because ZenComputeAttachs goes by the
    // mere presence of a key.
    if (kind == ZenNotAttached)
        return removeAttachment(position);
    keepNumber(this, side->kind, kind);
    if (side->distance && hasDistance(kind))
        keepNumber(this, side->distance, distance);
}

ZenActorAttachment ZenActor::getAttachment(ZenPosition position) const
{
    const Side* const side = find(position);
    return side ? static_cast<ZenActorAttachment>(numberOf(this, side->kind)) : ZenNotAttached;
}

unsigned long ZenActor::getAttachmentDistance(ZenPosition position) const
{
    const Side* const side = find(position);
    return side ? numberOf(this, side->distance) : 0;
}

void ZenActor::removeAttachment(ZenPosition position)
{
    const Side* const side = find(position);
    if (!side)
        return;
    removeUserProperty(side->kind);
    if (side->distance)
        removeUserProperty(side->distance);
}

void ZenActor::removeAttachments()
{
    for (const Side& side : sides())
        removeAttachment(side.position);
}

void ZenActor::setDefaultAttachments(long) {}

unsigned long ZenComputeAttachs(const ZenActor* actor, unsigned short& mask)
{
    // The left side has bit 2, the top 4, and so on up to 64 for the height: left and width
    // together give 2 + 32 = 34. Bits that the caller has already set are kept, but the result
    // speaks of this actor alone.
    unsigned int found = 0, bit = 2;
    for (const Side& side : sides()) {
        if (actor->hasUserProperty(side.kind))
            found |= bit;
        bit *= 2;
    }
    mask = static_cast<unsigned short>(mask | found);
    return found != 0;
}

void ZenActor::saveAttachments(ZenOStream& out) const
{
    // ZenActor::write uses the same test for the flag that announces this item, so the two agree.
    unsigned short mask = 0;
    if (!ZenComputeAttachs(this, mask))
        return;
    std::ostream& stream = out.out();
    const char* separator = "attachments\t";
    stream << out.tabulation();
    // Unattached sides are written too, because the reader knows an entry only by its position in
    // the list.
    for (const Side& side : sides()) {
        const ZenActorAttachment kind = getAttachment(side.position);
        stream << separator << static_cast<int>(kind);
        if (hasDistance(kind))
            stream << ' ' << getAttachmentDistance(side.position);
        separator = ", ";
    }
    stream << '\n';
}

void ZenActor::readAttachments(ZenIStream& in)
{
    in.nextItem();
    const std::string word = ZenReadWord(in.in());
    if (word != "attachments") {
        ZenError("ZenIStream: Definition error (%s %s)\n", word.c_str(), "attachments");
        return;
    }
    for (const Side& side : sides()) {
        if (side.position != ZenLeft)
            ZenReadSeparator(in.in()); // the comma
        // At the first entry that is no number, reading ends, and the sides before it keep what
        // they got.
        unsigned int number = 0;
        if (!ZenReadNumber(in.in(), number))
            return;
        // A number above the last kind counts as not attached.
        const ZenActorAttachment kind = number > ZenFixedAndElastic ? ZenNotAttached : ZenActorAttachment(number);
        unsigned long distance = 0;
        if (hasDistance(kind))
            ZenReadNumber(in.in(), distance);
        setAttachment(side.position, kind, distance);
    }
}

void _ZenResizeByAttachments_(ZenActor* actor, float sx, float sy, const Zen2dRect& old, Zen2dRect& rect,
                              const Zen2dRect& window)
{
    follow(actor, kAcross, sx, static_cast<float>(window.w), old.x, old.w, rect.x, rect.w);
    follow(actor, kDown, sy, static_cast<float>(window.h), old.y, old.h, rect.y, rect.h);
}

long ZenGapBeside(const ZenActor* actor, ZenPosition side)
{
    // The actor must be in a stage. If it ends at 120 in a window that ends at 100, the right gap
    // is -20.
    const Zen2dRect window = ZenWholeOf(*actor->getStage()), box = actor->bbox2d(nullptr);
    switch (side) {
    case ZenLeft:
        return 0l + box.x - window.x;
    case ZenRight:
        return 0l + window.right() - box.right();
    case ZenTop:
        return 0l + box.y - window.y;
    default:
        return 0l + window.bottom() - box.bottom();
    }
}

void ZenUpdateStageAttachment(ZenActor* actor)
{
    // ZenGapBeside needs a stage to measure against.
    if (actor->getStage())
        for (const ZenPosition side : {ZenRight, ZenLeft, ZenTop, ZenBottom})
            measure(actor, side);
}

void ZenUpdateStageAttachments(ZenStage* stage)
{
    stage->apply([](ZenActor* actor, void*) { ZenUpdateStageAttachment(actor); }, nullptr);
}
