#pragma once

class ZenDirector;
struct _ZenTimerEntry_;

// Calls activate() once its period has passed. A timer belongs to whoever made it. A closing director deletes the
// timers that are left. activate() may run, suspend and delete the timer.
class ZenTimer {
public:
    ZenTimer(ZenDirector* director, int seconds, int milliseconds); // not running yet
    virtual ~ZenTimer();
    ZenTimer(const ZenTimer&) = delete;
    ZenTimer& operator=(const ZenTimer&) = delete;

    virtual void run(int seconds = 0, int milliseconds = 0); // from now on; 0, 0 keeps the period
    virtual void suspend();
    virtual void activate() = 0;

    void setDirector(ZenDirector* director);
    ZenDirector* director() const { return m_director; }
    unsigned long period() const { return m_period; }               // milliseconds
    void setOneShot(unsigned long oneShot) { m_oneShot = oneShot; } // 0: runs again after each action

    void markWatched() { m_watched = true; }

private:
    friend class ZenTimerQueue;

    ZenDirector* m_director;
    const _ZenTimerEntry_* m_entry = nullptr; // while it runs
    unsigned long m_period;
    bool m_suspended = true; // by suspend(), since the last action began
    bool m_watched = false;
    unsigned long m_oneShot = 1;
};
