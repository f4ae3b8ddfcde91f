#include "display/dispatch.h"
#include "display/state.h"
#include "display/x11/timer_queue.h"

#include <zen/loop.h>
#include <zen/player.h>
#include <zen/report.h>

#include <X11/Xlib.h>
#include <poll.h>
#include <sys/time.h>
#include <unistd.h>

#include <algorithm>
#include <map>

namespace {

bool isAnyOpen()
{
    const ZenList* directors = ZenGetAllDirectors();
    return directors && directors->first;
}

// Every callback may close and delete directors.
bool isOpen(const ZenDirector* director)
{
    const ZenList* directors = ZenGetAllDirectors();
    return directors && directors->find(director);
}

std::vector<ZenDirector*> openDirectors()
{
    std::vector<ZenDirector*> open;
    const ZenList* directors = ZenGetAllDirectors();
    for (const ZenLink* link = directors ? directors->first : nullptr; link; link = link->next)
        open.push_back(static_cast<ZenDirector*>(link->value));
    return open;
}

} // namespace

// One call of each active work procedure.
class ZenWorkRound {
public:
    ZenWorkRound() : m_number(++s_last) {}

    void work(ZenDirector* director);
    bool hasMore() const { return m_hasMore; }
    bool hasMissed(const ZenWorkProcedure* procedure) const // one that became active after its turn
    {
        return procedure->active && procedure->m_lastRound < m_number;
    }

private:
    static unsigned long s_last;

    unsigned long m_number;
    bool m_hasMore = false;
};

unsigned long ZenWorkRound::s_last = 0;

void ZenWorkRound::work(ZenDirector* director)
{
    const ZenMembers<ZenWorkProcedure>& registered = director->state().workProcedures;
    for (ZenWorkProcedure* procedure : std::vector(registered.begin(), registered.end())) {
        if (!isOpen(director))
            return;
        if (!registered.contains(procedure) || !procedure->active)
            continue;
        procedure->m_lastRound = m_number;
        const ZenUse<ZenWorkProcedure> used(procedure); // it may take itself off the list
        m_hasMore |= procedure->doWork(director) != 0;
    }
}

namespace {

struct Input {
    ZenInputCallback read;
    void* data;
    ZenInputCallback error;
    unsigned long changed; // when it was registered or read last
};

unsigned long inputChanges = 0;

// Never deleted: directors that outlive main() still leave it.
std::map<int, Input>& inputs()
{
    static auto* const table = new std::map<int, Input>;
    return *table;
}

enum class Wait { No, Briefly, UntilDeadline };

// In Xlib's own queue, which poll() does not see.
bool hasQueuedEvents(const ZenDirector* director)
{
    return XEventsQueued(director->display(), QueuedAlready) > 0;
}

// What was drawn reaches the server before anybody waits for it, and what came along with answers is found. Without a
// new request there is neither, and nothing to ask the system for.
void exchangeWithServer(ZenDirector* director)
{
    unsigned long& known = director->state().nextRequest;
    if (const unsigned long next = XNextRequest(director->display()); next != known) {
        XFlush(director->display());
        known = next;
    }
}

// In milliseconds, -1 for ever.
int waitingTime(Wait wait, const ZenWorkRound& round)
{
    bool hurries = round.hasMore() || !isAnyOpen(), works = false;
    for (ZenDirector* director : openDirectors()) {
        exchangeWithServer(director);
        hurries |= hasQueuedEvents(director);
        for (const ZenWorkProcedure* procedure : director->state().workProcedures) {
            hurries |= round.hasMissed(procedure);
            works |= procedure->active != 0;
        }
    }
    if (hurries)
        return 0;
    const int untilTimer = ZenTimerQueue::instance().untilNext();
    return wait == Wait::UntilDeadline && !works ? untilTimer : std::min(untilTimer, 1);
}

// Callbacks before this one may have let the descriptor go, given its number to another, or read it themselves.
void serve(const pollfd& found, unsigned long since)
{
    const auto place = inputs().find(found.fd);
    if (place == inputs().end() || place->second.changed > since)
        return;
    place->second.changed = ++inputChanges;
    const Input input = place->second;
    const bool closed = found.revents & POLLNVAL;
    if (closed)
        ZenUnRegisterInput(found.fd);
    if (const ZenInputCallback callback = closed ? input.error : input.read)
        callback(found.fd, input.data);
}

void WaitForEvents(Wait wait, int most = -1)
{
    if (!isAnyOpen()) {
        ZenError("WaitForEvents: No opened display...");
        return;
    }

    ZenWorkRound round;
    bool dispatched = false;
    for (ZenDirector* director : openDirectors()) {
        if (wait != Wait::No && isOpen(director) && hasQueuedEvents(director)) {
            director->readAndDispatchEvents();
            dispatched = true;
        }
        if (isOpen(director))
            round.work(director);
    }

    std::vector<pollfd> descriptors;
    int ready = 0;
    const unsigned long since = inputChanges;
    if (wait != Wait::No) {
        for (const auto& [descriptor, input] : inputs())
            descriptors.push_back({descriptor, POLLIN, 0});
        int patience = waitingTime(wait, round);
        if (most >= 0 && (patience < 0 || patience > most))
            patience = most;
        // A caller with a loop of its own may have got what it waits for.
        ready = poll(descriptors.data(), descriptors.size(), dispatched ? 0 : patience);
    }
    ZenTimerQueue::instance().callDue();
    if (ready > 0)
        for (const pollfd& found : descriptors)
            if (found.revents)
                serve(found, since);
}

} // namespace

void ZenPlay()
{
    while (true) {
        const bool playing = isAnyOpen();
        WaitForEvents(Wait::UntilDeadline);
        if (playing)
            continue;
        // It has been said that there is nothing to play. Only a signal can change that.
        while (!isAnyOpen())
            pause();
    }
}

void ZenDirector::waitAndDispatchEvents() const
{
    WaitForEvents(Wait::Briefly);
}

void ZenDirector::readAndDispatchEvents() const
{
    while (isOpen(this) && XPending(display())) {
        XEvent event;
        XNextEvent(display(), &event);
        ZenInstanceDispatchEvent(this, &event);
    }
}

// Timers stand still, also while events are played: as they did when those were recorded.
void ZenServeDisplay(ZenDirector* director)
{
    if (ZenEventPlayer* const player = ZenGetWorkingEventPlayer(); player && player->playing())
        return player->playNext(director, ZenEventPlayer::Timers::Stand);
    if (isOpen(director) && !XPending(director->display())) {
        pollfd display{ConnectionNumber(director->display()), POLLIN, 0};
        poll(&display, 1, 10);
    }
    director->readAndDispatchEvents();
}

void ZenServeFor(int milliseconds)
{
    WaitForEvents(Wait::UntilDeadline, milliseconds);
}

unsigned long ZenDispatchToTimers()
{
    WaitForEvents(Wait::No);
    return 1;
}

unsigned long ZenDispatchToDirector()
{
    return ZenDispatchToTimers();
}

void ZenDispatchToWorkProcs()
{
    ZenWorkRound round;
    for (ZenDirector* director : openDirectors())
        if (isOpen(director))
            round.work(director);
}

void ZenRegisterInput(int descriptor, ZenInputCallback read, void* data, ZenInputCallback error)
{
    inputs()[descriptor] = {read, data, error, ++inputChanges};
}

void ZenUnRegisterInput(int descriptor)
{
    inputs().erase(descriptor);
}

int ZenGetTime()
{
    timeval now;
    gettimeofday(&now, nullptr);
    return static_cast<int>(static_cast<unsigned int>(now.tv_sec) * 1000 +
                            static_cast<unsigned int>(now.tv_usec) / 1000);
}

unsigned long ZenCallback::activate(ZenActor*)
{
    return 0;
}

unsigned long ZenWorkProcedure::doWork(ZenDirector*)
{
    return 0;
}
