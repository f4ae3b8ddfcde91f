#include "display/dispatch.h"
#include "display/key_codes.h"
#include "foundation/place.h"
#include "stage/bracket.h"
#include "stage/outlive.h"

#include <zen/director.h>
#include <zen/report.h>
#include <zen/stage.h>
#include <zen/string_list.h>
#include <zen/table.h>
#include <zen/timer.h>
#include <zen/watch.h>

#include <algorithm>
#include <cstdlib>

static const zeninitZenListRole registration;

namespace {

// The distance of the pointer below the items. Negative if the pointer is above the items.
int distanceBeyond(const ZenStringList* list, const ZenEvent& event, const ZenStage* stage)
{
    Zen2dRect items, vertical, horizontal;
    list->computeBBox(items, vertical, horizontal);
    items = ZenTransformed(items, stage->transformer());
    return event.y > items.bottom() ? event.y - items.bottom() : event.y < items.y ? event.y - items.y : 0;
}

int periodFor(int distance)
{
    const int far = std::abs(distance);
    return far < 25 ? 100 : far < 40 ? 25 : 1;
}

bool isPrintable(unsigned short code)
{
    return code >= ' ' && code < 256 && code != ZenDeleteKey;
}

// The first item whose label, before translation, begins with the letter. -1 if there is no such item.
long firstWith(const ZenStringList* list, unsigned short letter)
{
    for (unsigned short i = 0; i < list->count(); ++i)
        if (static_cast<unsigned char>(*list->getLabel(i)) == letter)
            return i;
    return -1;
}

// The item that a key really brings to the top row: where there is room for all items, no key hides any.
long topRowFor(const ZenStringList* list, long wanted)
{
    const long top = list->topRow();
    const bool hasRoomForAll = list->getLastVisibleItem() - top >= list->count() - 1;
    return hasRoomForAll ? std::min(wanted, top) : wanted;
}

// Returns whether the list and the stage still exist afterwards.
bool scrollTo(ZenStage* stage, ZenStringList* list, long first)
{
    return ZenOutlive(stage, list, [=] {
        const ZenBracket bracket(stage);
        list->setFirstItem(static_cast<unsigned short>(first));
        list->adjustScrollbar();
    });
}

} // namespace

void ZenVSBListRole::valueChanged(ZenStage*, ZenScrollBar* bar)
{
    auto* const shown = static_cast<ZenStringList*>(list.get());
    if (!shown)
        ZenError("ZenVSBListRole::valueChanged: StringList not found ...");
    else if (bar->value() != shown->firstItem())
        shown->setFirstItem(static_cast<unsigned short>(bar->value()));
}

void ZenHSBListRole::valueChanged(ZenStage*, ZenScrollBar* bar)
{
    auto* const shown = static_cast<ZenStringList*>(list.get());
    if (!shown)
        ZenError("ZenVSBListRole::valueChanged : StringList not found ...");
    else if (bar->value() != static_cast<long>(shown->offset()))
        shown->setOffset(static_cast<unsigned short>(bar->value()));
}

// Scrolls while the pointer is held beyond the items, and selects the items that come into sight.
class ZenListTimer : public ZenTimer {
public:
    ZenListTimer(ZenStringList* list, ZenListRole* role, ZenStage* stage, unsigned short button) :
        ZenTimer(stage->director(), 0, 100), m_list(list), m_role(role), m_stage(stage), m_button(button),
        m_pointerHolds(ZenIsHeld(stage->director(), button))
    {
    }

    void start(int distance)
    {
        const bool runs = m_distance;
        m_distance = distance;
        if (!runs)
            run(0, periodFor(m_distance));
    }

    void activate() override
    {
        auto* const list = static_cast<ZenStringList*>(m_list.get());
        ZenStage* const stage = m_stage.get();
        if (!list || !stage || (m_pointerHolds && !ZenIsHeld(director(), m_button)))
            return;
        const long target = m_distance > 0 ? list->getLastVisibleItem() + 1l : list->topRow() - 1l;
        if (target < 0 || target >= list->count())
            return;
        const auto item = static_cast<unsigned short>(target);
        const ZenWatch<ZenTimer> exists(this);
        if (ZenOutlive(stage, list, [=] { list->ensureVisible(item); }) && exists)
            m_role->dragOver(stage, list, item, m_button);
        if (exists)
            run(0, periodFor(m_distance));
    }

private:
    ZenWatch<ZenActor> m_list;
    ZenListRole* m_role;
    ZenWatch<ZenStage> m_stage;
    int m_distance = 0;
    unsigned short m_button;
    bool m_pointerHolds; // false while a recording is played
};

ZenListRole::ZenListRole() = default;

ZenListRole::~ZenListRole()
{
    stopScrolling();
}

const char* ZenListRole::className() const
{
    return "StringList";
}

void ZenListRole::select(ZenStage*, ZenStringList* list, unsigned short index)
{
    list->setSelectedItem(index, 1);
}

void ZenListRole::unSelect(ZenStage*, ZenStringList* list, unsigned short index)
{
    list->setSelectedItem(index, 0);
}

void ZenListRole::doIt(ZenStage* stage, ZenStringList* list)
{
    stage->callCallback(list);
}

void ZenListRole::doSelect(ZenStage* stage, ZenStringList* list)
{
    const ZenKey* const name = list->getSecondaryCallbackName();
    const ZenUse<ZenCallback> callback = name ? stage->getCallback(name->name) : list->getSecondaryCallback();
    if (callback)
        callback->activate(list);
}

// Selects an item. In an exclusive list, no other item stays selected. Returns false if this has deleted the list or
// its stage.
bool ZenListRole::choose(ZenStage* stage, ZenStringList* list, unsigned short index)
{
    const long before = list->exclusive() ? list->getFirstSelectedItem() : -1;
    const auto clear = [=, this] { unSelect(stage, list, static_cast<unsigned short>(before)); };
    if (before >= 0 && before != index && !ZenOutlive(stage, list, clear))
        return false;
    return ZenOutlive(stage, list, [=, this] { select(stage, list, index); });
}

// Dragging the first button selects items. Dragging the second button unselects them, unless the list is exclusive.
bool ZenListRole::dragOver(ZenStage* stage, ZenStringList* list, unsigned short index, unsigned short button)
{
    const bool isSelected = list->isSelected(index);
    if (button == ZenButton1 && !isSelected)
        choose(stage, list, index);
    else if (button == ZenButton2 && isSelected)
        unSelect(stage, list, index);
    else
        return false;
    return true;
}

// After a press has unselected an item, a trembling hand must not select the same item again.
bool ZenListRole::isStillOnUnselected(long position)
{
    if (position != m_unselected)
        m_unselected = -1;
    return m_unselected >= 0;
}

void ZenListRole::stopScrolling()
{
    delete m_timer.get();
    m_timer = nullptr;
}

// Returns 1 while the pointer is beyond the items.
unsigned long ZenListRole::scrollWhileBeyond(ZenStringList* list, const ZenEvent& event, ZenStage* stage)
{
    const int distance = distanceBeyond(list, event, stage);
    if (distance == 0) {
        stopScrolling();
        return 0;
    }
    if (!m_timer)
        m_timer = new ZenListTimer(list, this, stage, event.code);
    static_cast<ZenListTimer*>(m_timer.get())->start(distance);
    return 1;
}

unsigned long ZenListRole::input2d(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (!actor->isSubtypeOf("ZenStringList") || ZenIsOfWheel(event))
        return 0;
    auto* const list = static_cast<ZenStringList*>(actor);
    m_verticalRole.list = list;
    m_horizontalRole.list = list;
    Zen2dRect items, vertical, horizontal;
    list->computeBBox(items, vertical, horizontal);
    const auto isIn = [&](const Zen2dRect& part) {
        return ZenTransformed(part, stage->transformer()).contains(Zen2dPoint(event.x, event.y));
    };

    switch (event.type) {
    case ZenButtonDown:
        stopScrolling();
        m_pressed = list->verticalScrollBar() && isIn(vertical)       ? Part::VerticalBar
                    : list->horizontalScrollBar() && isIn(horizontal) ? Part::HorizontalBar
                                                                      : Part::Items;
        [[fallthrough]];
    case ZenButtonUp:
    case ZenButtonDragged: {
        unsigned long used = 0;
        if (m_pressed == Part::Items)
            used = listInput(list, event, stage);
        else if (m_pressed == Part::VerticalBar && list->verticalScrollBar())
            used = m_verticalRole.input2d(list->verticalScrollBar(), event, stage);
        else if (m_pressed == Part::HorizontalBar && list->horizontalScrollBar())
            used = m_horizontalRole.input2d(list->horizontalScrollBar(), event, stage);
        return event.type == ZenButtonDown || used;
    }
    case ZenMultiClick:
        return isIn(items) && event.code == ZenButton1 ? listInput(list, event, stage)
                                                       : input2d(actor, asPress(event), stage);
    case ZenKeyDown:
        return listInput(list, event, stage);
    default:
        return 0;
    }
}

unsigned long ZenListRole::listInput(ZenActor* actor, const ZenEvent& event, ZenStage* stage)
{
    if (!actor->isSubtypeOf("ZenStringList"))
        return 0;
    auto* const list = static_cast<ZenStringList*>(actor);
    if (list->exclusive())
        return handleExclusive(list, event, stage);
    if (event.type != ZenKeyDown || event.code == ZenReturnKey)
        return handle(list, event, stage);

    const bool isUp = event.code == ZenKeyUpArrow, isDown = event.code == ZenKeyDownArrow;
    const long top = list->topRow();
    const long wanted = isUp ? top - 1 : isDown ? top + 1 : isPrintable(event.code) ? firstWith(list, event.code) : -1;
    const long first = topRowFor(list, wanted);
    if (first >= 0 && first < list->count() && first != top)
        scrollTo(stage, list, first);
    else if (isUp || isDown)
        stage->director()->bell(0);
    return isUp || isDown;
}

unsigned long ZenListRole::handleExclusive(ZenStringList* list, const ZenEvent& event, ZenStage* stage)
{
    const bool isDrag = event.type == ZenButtonDragged;
    if (isDrag && event.code != ZenButton1)
        return 0;
    if (event.type == ZenButtonUp) {
        stopScrolling();
        doSelect(stage, list);
        return 1;
    }
    if (event.type != ZenKeyDown || event.code == ZenReturnKey)
        return handle(list, event, stage) || isDrag;

    const bool isUp = event.code == ZenKeyUpArrow, isDown = event.code == ZenKeyDownArrow;
    if (!isUp && !isDown && !isPrintable(event.code))
        return 0;
    const long before = list->getFirstSelectedItem(), top = list->topRow();
    long next, first;
    if (isUp || isDown) {
        next = std::min(std::max(before + (isUp ? -1 : 1), 0l), long(list->count()) - 1);
        first = next > list->getLastVisibleItem() ? top + 1 : next < top ? top - 1 : top;
    } else {
        next = firstWith(list, event.code);
        first = topRowFor(list, next);
    }
    if (next < 0 || (next == before && (isUp || isDown || first == top)))
        return 1;
    if ((first == top || scrollTo(stage, list, first)) && choose(stage, list, static_cast<unsigned short>(next)))
        doSelect(stage, list);
    return 1;
}

// What all lists do. Overrides and callbacks come last, because they may wait for an answer or delete the list.
unsigned long ZenListRole::handle(ZenStringList* list, const ZenEvent& event, ZenStage* stage)
{
    const long position = list->pointToPosition({event.x, event.y});
    const bool isOnItem = position >= 0 && position < list->count() && position <= list->getLastVisibleItem();
    const auto item = static_cast<unsigned short>(position);

    switch (event.type) {
    case ZenButtonDown:
        m_unselected = -1;
        if (event.code != ZenButton1 || !isOnItem)
            return 0;
        if (list->isSelected(item)) {
            m_unselected = item;
            unSelect(stage, list, item);
        } else {
            choose(stage, list, item);
        }
        return 1;
    case ZenButtonDragged:
        if (isStillOnUnselected(position) || scrollWhileBeyond(list, event, stage))
            return 1;
        return isOnItem && dragOver(stage, list, item, event.code);
    case ZenButtonUp:
        stopScrolling();
        return 1;
    case ZenMultiClick:
        if (!isOnItem)
            return 0;
        if (choose(stage, list, item))
            doIt(stage, list);
        return 1;
    case ZenKeyDown:
        doIt(stage, list);
        return 1;
    default:
        return 0;
    }
}
