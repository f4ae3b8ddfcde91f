#include "display/dispatch.h"
#include "display/key_codes.h"
#include "foundation/place.h"
#include "gadgets/held_arrow.h"
#include "stage/bracket.h"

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

// How far the pointer is below the items, or above them if it is negative.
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
    return code >= ' ' && code < 256 && code != 127;
}

// The first item that begins with a letter, as it was set; -1 when there is none, or it is at the top already.
long firstWith(const ZenStringList* list, unsigned short letter)
{
    for (unsigned short i = 0; i < list->count(); ++i)
        if (static_cast<unsigned char>(*list->getLabel(i)) == letter)
            return i == list->topRow() ? -1 : i;
    return -1;
}

void scrollTo(ZenStringList* list, long first)
{
    const ZenBracket bracket(list->getStage());
    list->setFirstItem(static_cast<unsigned short>(first));
    list->adjustScrollbar();
}

// Changes that are shown at once. False when the list or its stage is gone afterwards.
template<class Changes>
bool change(ZenStage* stage, ZenStringList* list, Changes changes)
{
    return ZenOutlive(stage, list, [&] {
        const ZenBracket bracket(stage);
        changes();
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

// Scrolls on while the pointer is held beyond the items, and selects what comes into sight.
class ZenListTimer : public ZenTimer {
public:
    ZenListTimer(ZenStringList* list, ZenListRole* role, ZenStage* stage) :
        ZenTimer(stage->director(), 0, 100), m_list(list), m_role(role), m_stage(stage)
    {
    }

    void follow(int distance, unsigned short button)
    {
        m_distance = distance;
        m_button = button;
    }
    void start() { run(0, periodFor(m_distance)); }

    void activate() override
    {
        auto* const list = static_cast<ZenStringList*>(m_list.get());
        ZenStage* const stage = m_stage.get();
        if (!list || !stage)
            return;
        const long target = m_distance > 0 ? list->getLastVisibleItem() + 1l : list->topRow() - 1l;
        if (target < 0 || target >= list->count())
            return;
        const auto item = static_cast<unsigned short>(target);
        start();
        change(stage, list, [=, this, role = m_role, exists = ZenWatch<ZenActor>(list)] {
            if (list->exclusive())
                list->isSelected(item) ? role->unSelect(stage, list, item) : role->choose(stage, list, item);
            else if (m_button == ZenButton1 && !list->isSelected(item))
                role->select(stage, list, item);
            else if (m_button == ZenButton2 && list->isSelected(item))
                role->unSelect(stage, list, item);
            if (exists)
                list->ensureVisible(item);
        });
    }

private:
    ZenWatch<ZenActor> m_list;
    ZenListRole* m_role;
    ZenWatch<ZenStage> m_stage;
    int m_distance = 0;
    unsigned short m_button = 0;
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

void ZenListRole::choose(ZenStage* stage, ZenStringList* list, unsigned short index)
{
    const ZenBracket bracket(stage);
    const long before = list->getFirstSelectedItem();
    if (before >= 0)
        unSelect(stage, list, static_cast<unsigned short>(before));
    select(stage, list, index);
}

// A hand is never quite still.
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

// 1 while the pointer is beyond the items.
unsigned long ZenListRole::scrollWhileBeyond(ZenStringList* list, const ZenEvent& event, ZenStage* stage,
                                             unsigned short button)
{
    const int distance = distanceBeyond(list, event, stage);
    if (distance == 0) {
        stopScrolling();
        return 0;
    }
    auto* timer = static_cast<ZenListTimer*>(m_timer.get());
    const bool isNew = !timer;
    if (isNew)
        m_timer = timer = new ZenListTimer(list, this, stage);
    timer->follow(distance, button);
    if (isNew)
        timer->start();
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
    const long position = list->pointToPosition({event.x, event.y});
    const bool isOnItem = position >= 0 && position < list->count();
    const auto item = static_cast<unsigned short>(position);
    const bool isSelected = isOnItem && list->isSelected(item);

    switch (event.type) {
    case ZenButtonDown:
        m_unselected = -1;
        if (event.code != ZenButton1 || !isOnItem)
            return 0;
        if (isSelected)
            m_unselected = item;
        isSelected ? unSelect(stage, list, item) : select(stage, list, item);
        return 1;
    case ZenButtonDragged:
        if (isStillOnUnselected(position) || scrollWhileBeyond(list, event, stage, event.code))
            return 1;
        if (isOnItem && event.code == ZenButton1 && !isSelected)
            select(stage, list, item);
        else if (isOnItem && event.code == ZenButton2 && isSelected)
            unSelect(stage, list, item);
        else
            return 0;
        return 1;
    case ZenButtonUp:
        stopScrolling();
        return 1;
    case ZenMultiClick:
        if (!isOnItem)
            return 0;
        if (change(stage, list, [&] { select(stage, list, item); }))
            doIt(stage, list);
        return 1;
    case ZenKeyDown:
        break;
    default:
        return 0;
    }

    const long first = list->topRow();
    if (event.code == ZenKeyUpArrow || event.code == ZenKeyDownArrow) {
        const long next = event.code == ZenKeyUpArrow ? first - 1 : first + 1;
        if (next < 0 || next >= list->count())
            stage->director()->bell(0);
        else
            scrollTo(list, next);
        return 1;
    }
    if (event.code == ZenReturnKey) {
        doIt(stage, list);
        return 1;
    }
    if (const long found = isPrintable(event.code) ? firstWith(list, event.code) : -1; found >= 0)
        scrollTo(list, found);
    return 0;
}

unsigned long ZenListRole::handleExclusive(ZenStringList* list, const ZenEvent& event, ZenStage* stage)
{
    const long position = list->pointToPosition({event.x, event.y});
    const bool isOnItem = position >= 0 && position < list->count();
    const auto item = static_cast<unsigned short>(position);

    switch (event.type) {
    case ZenButtonDown:
        m_unselected = -1;
        if (event.code != ZenButton1 || !isOnItem)
            return 0;
        if (list->isSelected(item))
            m_unselected = item;
        list->isSelected(item) ? unSelect(stage, list, item) : choose(stage, list, item);
        return 1;
    case ZenButtonDragged:
        if (event.code != ZenButton1)
            return 0;
        if (isStillOnUnselected(position) || scrollWhileBeyond(list, event, stage, 0))
            return 1;
        if (position == list->getFirstSelectedItem() || position > list->getLastVisibleItem() ||
            position < list->topRow())
            return 1;
        if (!isOnItem)
            return 0;
        change(stage, list, [&] {
            choose(stage, list, item);
            list->ensureVisible(item);
        });
        return 1;
    case ZenButtonUp:
        stopScrolling();
        doSelect(stage, list);
        return 1;
    case ZenMultiClick:
        if (!isOnItem)
            return 0;
        if (change(stage, list, [&] { choose(stage, list, item); }))
            doIt(stage, list);
        return 1;
    case ZenKeyDown:
        break;
    default:
        return 0;
    }

    const long selected = list->getFirstSelectedItem();
    if (event.code == ZenReturnKey) {
        doIt(stage, list);
        return 1;
    }
    if (event.code == ZenKeyUpArrow || event.code == ZenKeyDownArrow) {
        const long wanted = event.code == ZenKeyUpArrow ? selected - 1 : selected + 1;
        const long next = std::min<long>(std::max(wanted, 0l), long(list->count()) - 1);
        if (next == selected || next < 0)
            return 1;
        const auto step = [&] {
            choose(stage, list, static_cast<unsigned short>(next));
            if (next > list->getLastVisibleItem())
                scrollTo(list, list->topRow() + 1l);
            else if (next < list->topRow())
                scrollTo(list, list->topRow() - 1l);
        };
        if (change(stage, list, step))
            doSelect(stage, list);
        return 1;
    }
    if (!isPrintable(event.code))
        return 0;
    const long found = firstWith(list, event.code);
    const auto find = [&] {
        scrollTo(list, found);
        choose(stage, list, static_cast<unsigned short>(found));
    };
    if (found >= 0 && change(stage, list, find))
        doSelect(stage, list);
    return 1;
}
