/*
 * Runs the timers of the process from one set ordered by deadline. run() enters a timer, suspend()
 * and the destructor take it out, and callDue() activates those that are due and enters repeating
 * ones again. A timer's m_entry points into the set and is null while it does not run, so both
 * must change together.
 */
#include "display/x11/timer_queue.h"

#include <zen/director.h>
#include <zen/loop.h>
#include <zen/timer.h>
#include <zen/watch.h>

#include <algorithm>
#include <climits>

namespace {

using Clock = std::chrono::steady_clock;

unsigned long toMilliseconds(int seconds, int milliseconds)
{
    return static_cast<unsigned long>(std::max(1000LL * seconds + milliseconds, 0LL));
}

} // namespace

// Never deleted, because timers may outlive everything else.
ZenTimerQueue& ZenTimerQueue::instance()
{
    static auto* const queue = new ZenTimerQueue;
    return *queue;
}

void ZenTimerQueue::start(ZenTimer* timer)
{
    startUntil(Clock::now() + std::chrono::milliseconds(timer->m_period), timer);
}

void ZenTimerQueue::startUntil(Clock::time_point deadline, ZenTimer* timer)
{
    // Without this, a timer that runs already would keep its old entry in the set, and nothing
    // would point to it any longer.
    stop(timer);
    timer->m_entry = &*m_entries.insert({deadline, timer}).first;
}

void ZenTimerQueue::stop(ZenTimer* timer)
{
    if (!timer->m_entry)
        return;
    // The copy keeps the key alive while erase() destroys the element that m_entry points to.
    m_entries.erase(_ZenTimerEntry_(*timer->m_entry));
    timer->m_entry = nullptr;
}

void ZenTimerQueue::setPeriod(ZenTimer* timer, int milliseconds)
{
    if (milliseconds > 0)
        timer->m_period = static_cast<unsigned long>(milliseconds);
}

// Calls each timer that is due once. The action may start, stop and delete any timer. The next interval begins after
// the action, but does not grow when the loop itself was late.
void ZenTimerQueue::callDue()
{
    const Clock::time_point now = Clock::now();
    while (!m_entries.empty() && m_entries.begin()->deadline <= now) {
        const ZenWatch<ZenTimer> timer(m_entries.begin()->timer);
        // With a period of 100 ms, a timer due at 1000 but reached at 1030 is 30 late. If its
        // action ends at 1050, run() sets 1150 and the last step moves that to 1120.
        const Clock::duration late = Clock::now() - m_entries.begin()->deadline;
        stop(timer.get());
        timer->suspend();
        if (!timer)
            continue;
        // Cleared so that, after activate(), true means that the action has suspended the timer.
        timer->m_suspended = false;
        timer->activate();
        if (!timer || timer->m_oneShot || timer->m_suspended)
            continue;
        timer->run();
        if (timer && timer->m_entry)
            startUntil(timer->m_entry->deadline - late % std::chrono::milliseconds(timer->m_period), timer.get());
    }
}

int ZenTimerQueue::untilNext() const
{
    if (m_entries.empty())
        return -1;
    // Rounded up: with 0.4 ms left, 0 would claim that a timer is due already.
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(m_entries.begin()->deadline - Clock::now()).count();
    return static_cast<int>(std::clamp<long long>(left, 0, INT_MAX));
}

ZenTimer::ZenTimer(ZenDirector* director, int seconds, int milliseconds) :
    m_director(director), m_period(toMilliseconds(seconds, milliseconds))
{
    if (m_director)
        m_director->add(this);
}

ZenTimer::~ZenTimer()
{
    ZenTimerQueue::instance().stop(this);
    if (m_director)
        m_director->remove(this);
    if (m_watched)
        ZenWatchLink::died(this);
}

void ZenTimer::run(int seconds, int milliseconds)
{
    if (seconds || milliseconds)
        m_period = toMilliseconds(seconds, milliseconds);
    // A timer with a period of 0 gets no entry, which also keeps callDue() from dividing by 0.
    if (m_period == 0)
        return suspend();
    ZenTimerQueue::instance().start(this);
}

void ZenTimer::suspend()
{
    ZenTimerQueue::instance().stop(this);
    m_suspended = true;
}

void ZenTimer::setDirector(ZenDirector* director)
{
    if (director == m_director)
        return;
    if (m_director)
        m_director->remove(this);
    m_director = director;
    if (m_director)
        m_director->add(this);
}
