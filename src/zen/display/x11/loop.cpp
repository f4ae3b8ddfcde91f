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

// Must be checked after each callback, which may have closed or deleted the director.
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

// Calls each active work procedure once.
class ZenWorkRound {
public:
    ZenWorkRound() : m_number(++s_last) {}

    void work(ZenDirector* director);
    bool hasMore() const { return m_hasMore; }
    bool hasMissed(const ZenWorkProcedure* procedure) const // became active after its turn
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
        const ZenUse<ZenWorkProcedure> used(procedure); // it may remove itself from the list
        m_hasMore |= procedure->doWork(director) != 0;
    }
}

namespace {

struct Input {
    ZenInputCallback read;
    void* data;
    ZenInputCallback error;
    unsigned long changed; // the value of inputChanges at the registration or the last reading
};

unsigned long inputChanges = 0;

// Never deleted, because directors that outlive main() still remove themselves.
std::map<int, Input>& inputs()
{
    static auto* const table = new std::map<int, Input>;
    return *table;
}

enum class Wait { No, Briefly, UntilDeadline };

// Whether Xlib's own queue has events, which poll() does not see.
bool hasQueuedEvents(const ZenDirector* director)
{
    return XEventsQueued(director->display(), QueuedAlready) > 0;
}

// Sends the latest drawing before the loop waits, and finds events that came with the server's answers. Without a new
// request there is nothing to send or to find, and the system call is saved.
void exchangeWithServer(ZenDirector* director)
{
    unsigned long& known = director->state().nextRequest;
    if (const unsigned long next = XNextRequest(director->display()); next != known) {
        XFlush(director->display());
        known = next;
    }
}

bool isPressNext(const ZenDirector* director)
{
    XEvent next;
    XPeekEvent(director->display(), &next);
    return next.type == ButtonPress || next.type == KeyPress;
}

void dispatchNext(const ZenDirector* director)
{
    XEvent event;
    XNextEvent(director->display(), &event);
    ZenInstanceDispatchEvent(director, &event);
}

// How long the loop may wait, in milliseconds; -1 for ever.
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

// Calls the callback of a descriptor that is ready. Earlier callbacks may have closed the descriptor, registered
// another one under the same number, or read the data themselves.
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
        // After events were handled the loop does not wait, because a caller's own loop may now have what it needs.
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
        // WaitForEvents() has reported that no director is open. Only a signal handler can open one now.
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
    while (isOpen(this) && XPending(display()))
        dispatchNext(this);
}

// Timers stand still even while events are played, as they did during the recording.
void ZenServeDisplay(ZenDirector* director, const std::function<bool()>& waits)
{
    if (ZenEventPlayer* const player = ZenGetWorkingEventPlayer(); player && player->playing())
        return player->playNext(director, ZenEventPlayer::Timers::Stand);
    if (!isOpen(director))
        return;
    if (!XPending(director->display())) {
        pollfd display{ConnectionNumber(director->display()), POLLIN, 0};
        poll(&display, 1, 10);
    }
    for (; isOpen(director) && XPending(director->display()); dispatchNext(director))
        if (!waits() && isPressNext(director)) {
            XFlush(director->display()); // the window that was answered vanishes, whatever the program does next
            return;
        }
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
