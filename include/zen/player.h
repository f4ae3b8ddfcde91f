#pragma once

#include <zen/event.h>
#include <zen/list.h>
#include <zen/watch.h>

#include <functional>
#include <iosfwd>

class ZenDirector;
class ZenView;

struct ZenEventStruct : ZenPooled {
    ZenEventStruct(const ZenView* view, const ZenEvent& event);

    const char* const name; // of the view, which may be gone
    ZenEvent event;
};

// Records what the user does to the windows, and plays it back. While a player is the recording target, every key,
// button and motion event goes into it. Windows are found again by their names. Windows get numbers as names. A window
// that is made during the session may get another number the next time: give it a name with setName().
class ZenEventPlayer {
public:
    ZenEventPlayer();
    ~ZenEventPlayer();
    ZenEventPlayer(const ZenEventPlayer&) = delete;
    ZenEventPlayer& operator=(const ZenEventPlayer&) = delete;

    void start(); // forgets what was recorded
    void destroyList();
    // One event. The click that ended the recording has two, its press and its release. In a menu it takes two clicks,
    // with motions between them.
    void removeLast();

    unsigned long save(const char* file) const;
    // Call this when the recorded windows exist: events of other windows are left out. So a dialog has to exist as
    // well, with a name, or the playback waits for its answer.
    unsigned long load(ZenDirector* director, const char* file);

    // The time scale is in microseconds for each recorded millisecond: 1000 is real time, 0 does not wait. Timers go on
    // during the pauses. play() returns at the end; a loop of your own calls init(), and then playOnce() while
    // playing() is 1.
    void play(ZenDirector* director, unsigned long timeScale);
    void init(ZenDirector* director, unsigned long timeScale);
    void playOnce(ZenDirector* director);
    unsigned long playing() const { return m_position != nullptr; }
    void stop();

    const ZenList* events() const { return &m_events; } // of ZenEventStruct

    void markWatched() {}

private:
    friend void ZenAddEventRecord(ZenView* view, ZenEvent& event);
    friend void ZenServeDisplay(ZenDirector* director, const std::function<bool()>& waits);

    enum class Timers { Stand, Run };
    void playNext(ZenDirector* director, Timers timers);

    ZenList m_events;
    ZenLink* m_position = nullptr; // the next one to play
    ZenWatch<ZenEventPlayer> m_savedTarget;
    unsigned int m_previousTime = 0;
    unsigned long m_timeScale = 1000;
};

extern ZenEventPlayer* ZenEventWorkingEventPlayer; // the one playing back now
ZenEventPlayer* ZenGetWorkingEventPlayer();

ZenEventPlayer* ZenCurrentEventPlayer(); // the recording target
ZenEventPlayer* ZenCurrentEventPlayer(ZenEventPlayer* player);
unsigned long ZenRecordingEvents();
void ZenAddEventRecord(ZenView* view, ZenEvent& event);

int ZenUSleep(unsigned long microseconds); // ends early when standard input has data

std::ostream& operator<<(std::ostream& out, ZenEvent& event);
std::istream& operator>>(std::istream& in, ZenEvent& event);
