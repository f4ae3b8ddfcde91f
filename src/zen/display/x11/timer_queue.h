#pragma once

#include <chrono>
#include <set>

class ZenTimer;

struct _ZenTimerEntry_ {
    std::chrono::steady_clock::time_point deadline;
    ZenTimer* timer;
    friend auto operator<=>(const _ZenTimerEntry_&, const _ZenTimerEntry_&) = default;
};

// The running timers of the process, in the order in which they are due.
class ZenTimerQueue {
public:
    static ZenTimerQueue& instance();

    void start(ZenTimer* timer); // restarts a timer that runs already
    void stop(ZenTimer* timer);
    static void setPeriod(ZenTimer* timer, int milliseconds); // from the next start on; 0 changes nothing

    void callDue();
    int untilNext() const; // milliseconds; 0 when a timer is due, -1 when no timer runs

private:
    void startUntil(std::chrono::steady_clock::time_point deadline, ZenTimer* timer);

    std::set<_ZenTimerEntry_> m_entries;
};
