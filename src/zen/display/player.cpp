#include "display/dispatch.h"
#include "foundation/place.h"

#include <zen/director.h>
#include <zen/loop.h>
#include <zen/player.h>
#include <zen/table.h>
#include <zen/view.h>

#include <poll.h>
#include <sys/ioctl.h>
#include <sys/select.h>

#include <algorithm>
#include <chrono>
#include <thread>

ZenEventPlayer* ZenEventWorkingEventPlayer = nullptr;

namespace {

ZenWatch<ZenEventPlayer> recordingTarget;

} // namespace

ZenEventPlayer* ZenCurrentEventPlayer()
{
    return recordingTarget.get();
}

ZenEventPlayer* ZenCurrentEventPlayer(ZenEventPlayer* player)
{
    recordingTarget = player;
    return player;
}

unsigned long ZenRecordingEvents()
{
    return recordingTarget ? 1 : 0;
}

ZenEventPlayer* ZenGetWorkingEventPlayer()
{
    return ZenEventWorkingEventPlayer;
}

// Only views with a name are recorded, because the player finds views by name.
void ZenAddEventRecord(ZenView* view, ZenEvent& event)
{
    if (recordingTarget && ZenIsUserInput(event.type) && view->name())
        recordingTarget->m_events.append(new ZenEventStruct(view, event));
}

ZenEventStruct::ZenEventStruct(const ZenView* view, const ZenEvent& recorded) :
    name(ZenGetKey(view->name(), 1)->name), event(recorded)
{
}

ZenEventPlayer::ZenEventPlayer() = default;

ZenEventPlayer::~ZenEventPlayer()
{
    stop();
    ZenWatchLink::died(this);
    destroyList();
}

void ZenEventPlayer::start()
{
    destroyList();
}

void ZenEventPlayer::destroyList()
{
    m_position = nullptr;
    for (const ZenLink* link = m_events.first; link; link = link->next)
        delete static_cast<ZenEventStruct*>(link->value);
    m_events.empty();
}

void ZenEventPlayer::removeLast()
{
    if (!m_events.last)
        return;
    if (m_position == m_events.last)
        m_position = nullptr;
    auto* record = static_cast<ZenEventStruct*>(m_events.last->value);
    m_events.remove(record);
    delete record;
}

void ZenEventPlayer::play(ZenDirector* director, unsigned long timeScale)
{
    const ZenWatch<ZenEventPlayer> self(this), interrupted(ZenEventWorkingEventPlayer);
    const ZenWatch<ZenDirector> watchedDirector(director);
    init(director, timeScale);
    while (self && watchedDirector && m_position)
        playOnce(director);
    if (self)
        stop();
    if (!ZenEventWorkingEventPlayer)
        ZenEventWorkingEventPlayer = interrupted.get();
}

void ZenEventPlayer::init(ZenDirector* director, unsigned long timeScale)
{
    if (ZenEventWorkingEventPlayer != this) {
        m_savedTarget = recordingTarget;
        recordingTarget = nullptr; // played events are not recorded
        ZenEventWorkingEventPlayer = this;
    }
    m_position = nullptr;
    m_timeScale = timeScale;
    director->readAndDispatchEvents();
    if (ZenEventWorkingEventPlayer != this || !m_events.first)
        return;
    m_position = m_events.first;
    m_previousTime = static_cast<const ZenEventStruct*>(m_position->value)->event.time;
}

void ZenEventPlayer::playOnce(ZenDirector* director)
{
    playNext(director, Timers::Run);
}

void ZenEventPlayer::playNext(ZenDirector* director, Timers timers)
{
    using Clock = std::chrono::steady_clock;
    const ZenWatch<ZenEventPlayer> self(this);
    const ZenWatch<ZenDirector> watchedDirector(director);
    director->readAndDispatchEvents(); // brings the last event's drawing to the screen before the pause
    const ZenLink* const next = self && watchedDirector ? m_position : nullptr;
    if (!next)
        return;
    const auto* const record = static_cast<const ZenEventStruct*>(next->value);
    const std::chrono::microseconds delay(std::min(record->event.time - m_previousTime, 1000u) * m_timeScale);

    // A timer may open a dialog, whose own loop then plays this event.
    const auto isNext = [&] { return self && watchedDirector && m_position == next; };
    const Clock::time_point due = Clock::now() + delay;
    for (Clock::duration left = delay; isNext() && left.count() > 0; left = due - Clock::now()) {
        const auto whole = std::chrono::floor<std::chrono::milliseconds>(left);
        if (timers == Timers::Run && whole.count()) {
            ZenServeFor(static_cast<int>(whole.count()));
        } else {
            std::this_thread::sleep_for(std::min<Clock::duration>(left, std::chrono::milliseconds(1)));
            director->readAndDispatchEvents();
        }
    }
    if (!isNext())
        return;

    // The event may open a dialog, whose own loop plays the next events before this call ends.
    ZenEvent event = record->event;
    m_position = m_position->next;
    m_previousTime = event.time;

    if (ZenView* view = director->view(record->name)) {
        const Zen2dRect place = view->globalBBox(); // may have changed since the recording
        Zen2dPoint pointer = ZenPlace(long(place.x) + event.x, long(place.y) + event.y); // files may have any numbers
        event.rootX = pointer.x;
        event.rootY = pointer.y;
        event.window = view->drawable();
        if (event.type == ZenButtonDown || event.type == ZenMultiClick) {
            *director->lastEvent() = event;
            if (!(event.modifiers & ZenAnyButton)) // without a release if the last press has closed its window
                ZenEndHold(director);
        }
        director->movePointer(pointer);
        ZenDeliverInput(view, event);
    }
    if (watchedDirector)
        director->readAndDispatchEvents();
}

void ZenEventPlayer::stop()
{
    if (ZenEventWorkingEventPlayer != this)
        return;
    m_position = nullptr;
    recordingTarget = m_savedTarget;
    ZenEventWorkingEventPlayer = nullptr;
}

int ZenUSleep(unsigned long microseconds)
{
    // A standard input that is closed or at its end is always ready to be read, and would end every pause at once.
    pollfd input{0, POLLIN, 0};
    int bytes = 0;
    const bool hasEnded = poll(&input, 1, 0) > 0 && (ioctl(0, FIONREAD, &bytes) < 0 || bytes == 0);

    fd_set descriptors;
    FD_ZERO(&descriptors);
    if (!hasEnded)
        FD_SET(0, &descriptors);
    timeval limit{static_cast<time_t>(microseconds / 1000000), static_cast<suseconds_t>(microseconds % 1000000)};
    return select(1, &descriptors, nullptr, nullptr, &limit);
}
