/*
 * Provides timers that change a target actor at each tick, and makes them by name through
 * registered factories. A tick calls activate2d() and then activate3d(), and the engines here act
 * in the one that suits where the target is. A set passes run(), suspend() and setTarget() on to
 * its engines. What write() puts out, the period first and then the values of the class, is read
 * back in the same order by the constructors that take a stream.
 */
#include "display/x11/timer_queue.h"
#include "foundation/place.h"
#include "stream/items.h"

#include <zen/engine.h>
#include <zen/report.h>
#include <zen/stage.h>
#include <zen/stream.h>
#include <zen/table.h>

#include <cmath>
#include <istream>

namespace {

using Factory = ZenEngine* (*)();

// Made at the first call, so engines can be registered while static objects of other files are
// still being constructed.
ZenStringHashTable& factories()
{
    static ZenStringHashTable* const table = new ZenStringHashTable(1000);
    return *table;
}

constexpr int kPeriod = 1000; // milliseconds, until run() sets another period

int readPeriod(ZenIStream& in, unsigned int period)
{
    in >> period;
    // The timer takes an int, so a larger number is cut: 3000000000 becomes 2147483647.
    return static_cast<int>(std::min<unsigned int>(period, INT_MAX));
}

double readAngle(ZenIStream& in)
{
    double degrees = 0;
    in >> degrees;
    return degrees;
}

unsigned int readCount(ZenIStream& in)
{
    unsigned int count = 0;
    in >> count;
    return count;
}

// The text of the next item that has a text. Empty if the record has no such item.
std::string readNextText(ZenIStream& in)
{
    // Counts the braces that are open. A label counts only outside of them: in { label "a" } label
    // "b" the result is b.
    unsigned long open = 0;
    while (in.in().good()) {
        in.nextItem();
        if (in.in().peek() == '"') {
            ZenReadString(in.in());
        } else if (ZenIsRecordEnd(in.in())) {
            // An end without an open brace belongs to the surrounding record. It is left unread
            // for whoever reads that record.
            if (open-- == 0)
                break;
            ZenReadEnd(in.in());
        } else {
            const std::string word = ZenReadWord(in.in());
            if (word == "label" && !open)
                return ZenReadString(in.in());
            open += word == "{";
        }
    }
    return {};
}

void invert(ZenActor* actor)
{
    actor->invert();
}

void showOrHide(ZenActor* actor)
{
    actor->setVisible(!actor->isVisible());
}

// Changes a target that is in a stage, and shows the result at once.
void changeInStage(ZenActor* target, void (*change)(ZenActor*))
{
    if (!target || !target->getStage())
        return;
    const ZenWatch<ZenActor> exists(target); // hooks may delete the target
    change(target);
    // The target is asked for its stage again, because the change may have taken it out of the
    // stage.
    if (ZenStage* const stage = exists ? target->getStage() : nullptr)
        stage->bufferedDraw(target->bbox2dToStage(stage->transformer()));
}

// getTheater() of a scene returns the theater that the scene shows, although the scene itself is in a stage.
void changeInTheater(ZenActor* target, void (*change)(ZenActor*))
{
    // Engines call this right after changeInStage(). Without the test for a stage, a scene would
    // be changed twice in one tick, and the second inversion would undo the first.
    if (target && !target->getStage() && target->getTheater())
        change(target);
}

} // namespace

int ZenRegisterEngine(const char* name, ZenEngine* (*factory)())
{
    factories().put(name, reinterpret_cast<void*>(factory));
    return 0;
}

ZenEngine* ZenGetEngine(const char* name)
{
    // The table holds plain pointers, so the factory is cast back to the type with which it was
    // registered. An unknown name gives null.
    const auto factory = reinterpret_cast<Factory>(factories().get(name));
    return factory ? factory() : nullptr;
}

// Without a target there is no director either; setTarget() supplies both later.
ZenEngine::ZenEngine(ZenActor* target) : ZenTimer(target ? target->director() : nullptr, 0, kPeriod), m_target(target)
{
    setOneShot(0);
}

ZenEngine::ZenEngine(ZenIStream& in) : ZenTimer(nullptr, 0, readPeriod(in, kPeriod))
{
    setOneShot(0);
}

ZenEngine::~ZenEngine()
{
    if (ZenActor* const actor = target(); actor && actor->getEngine() == this)
        actor->setEngine(nullptr); // otherwise the actor would delete the engine again
}

void ZenEngine::activate()
{
    // activate2d() may run hooks that delete this engine, so activate3d() is called only if it
    // still exists.
    const ZenWatch<ZenTimer> self(this);
    activate2d();
    if (self)
        activate3d();
}

void ZenEngine::setTarget(ZenActor* actor)
{
    m_target = actor;
    // Without an actor, the engine keeps the director that it had.
    if (actor)
        setDirector(actor->director());
}

const char* ZenEngine::className() const
{
    return "Engine";
}

void ZenEngine::write(ZenOStream& out) const
{
    out << static_cast<unsigned int>(std::min<unsigned long>(period(), INT_MAX));
}

void ZenEngine::activate2d() {}

void ZenEngine::activate3d() {}

ZenSetOfEngine::ZenSetOfEngine() : ZenEngine(nullptr) {}

// Skips what the engines have written behind their periods: the application that makes an engine also sets it up.
ZenSetOfEngine::ZenSetOfEngine(ZenIStream& in) : ZenEngine(in)
{
    // Example: a set of two engines holds a set of three and then an Inverter. `own` starts at 2.
    // The inner set makes it 1 and raises `inner` to 3, the next three names only lower `inner`,
    // and the Inverter brings `own` to 0.
    unsigned long own = readCount(in), inner = 0; // engines that still follow; `inner` counts those of sets in this set
    while (own + inner > 0) {
        const std::string name = readNextText(in);
        // The record ended before all the announced engines came. Those read so far stay in the
        // set.
        if (name.empty())
            return;
        const int period = readPeriod(in, 0);
        if (inner > 0) {
            // An engine of an inner set is read only to get past it; none is made.
            --inner;
        } else {
            --own;
            if (ZenEngine* engine = ZenGetEngine(name.c_str())) {
                ZenTimerQueue::setPeriod(engine, period);
                add(engine);
            } else {
                ZenError("Engine (%s) not found ...\n", name.c_str());
            }
        }
        // These two classes write a value behind the period. It is read even if no engine was
        // made, so that the stream stands at the next engine. The count of an inner set at any
        // depth goes to `inner`.
        if (name == "SetOfEngine")
            inner += readCount(in);
        else if (name == "Rotate")
            readAngle(in);
    }
}

ZenSetOfEngine::~ZenSetOfEngine()
{
    // The set owns its engines and deletes those that still exist.
    for (ZenEngine* engine : engines())
        delete engine;
}

// Returns a copy without the engines that were deleted elsewhere, whose watches are null by now.
// Callers can therefore loop over it while m_engines changes.
std::vector<ZenEngine*> ZenSetOfEngine::engines() const
{
    std::vector<ZenEngine*> engines;
    for (const ZenWatch<ZenEngine>& engine : m_engines)
        if (engine)
            engines.push_back(engine.get());
    return engines;
}

void ZenSetOfEngine::add(ZenEngine* engine)
{
    m_engines.emplace_back(engine);
}

void ZenSetOfEngine::run(int seconds, int milliseconds)
{
    // Starts the timers of the engines, not that of the set itself.
    for (ZenEngine* engine : engines())
        engine->run(seconds, milliseconds);
}

void ZenSetOfEngine::suspend()
{
    for (ZenEngine* engine : engines())
        engine->suspend();
}

void ZenSetOfEngine::setTarget(ZenActor* actor)
{
    for (ZenEngine* engine : engines())
        engine->setTarget(actor);
}

const char* ZenSetOfEngine::className() const
{
    return "SetOfEngine";
}

void ZenSetOfEngine::write(ZenOStream& out) const
{
    // Taken once, so that the count written agrees with the engines that follow it.
    const std::vector<ZenEngine*> engines = this->engines();
    ZenEngine::write(out);
    out << static_cast<unsigned int>(engines.size());
    for (const ZenEngine* engine : engines) {
        out << engine->className();
        engine->write(out);
    }
}

const char* ZenInverterEngine::className() const
{
    return "Inverter";
}

void ZenInverterEngine::activate2d()
{
    changeInStage(target(), invert);
}

void ZenInverterEngine::activate3d()
{
    changeInTheater(target(), invert);
}

const char* ZenVisibleEngine::className() const
{
    return "Visible";
}

void ZenVisibleEngine::activate2d()
{
    changeInStage(target(), showOrHide);
}

void ZenVisibleEngine::activate3d()
{
    changeInTheater(target(), showOrHide);
}

ZenRotateEngine::ZenRotateEngine(ZenActor* target, double degrees) : ZenEngine(target), m_degrees(degrees) {}

ZenRotateEngine::ZenRotateEngine(ZenIStream& in) : ZenEngine(in), m_degrees(readAngle(in)) {}

const char* ZenRotateEngine::className() const
{
    return "Rotate";
}

void ZenRotateEngine::write(ZenOStream& out) const
{
    ZenEngine::write(out);
    out << m_degrees;
}

// Turns the actor about the centre of its present box, and only if it is in a stage.
void ZenRotateEngine::activate2d()
{
    ZenActor* const actor = target();
    if (!actor || !actor->getStage())
        return;
    const Zen2dPoint centre = ZenCentreOf(actor->bbox2d(nullptr));
    const auto cx = static_cast<float>(centre.x), cy = static_cast<float>(centre.y);
    const auto angle = static_cast<float>(m_degrees * 3.14 / 180); // 3.14 instead of pi: saved animations rely on it
    const float c = std::cos(angle), s = std::sin(angle);
    // The last two numbers move the centre back to where it was. With the centre (10, 20) and a
    // quarter turn, c is about 0 and s about 1, so the shift is (30, 10): the turn takes (10, 20)
    // to (-20, 10), and the shift returns it to (10, 20).
    actor->apply2d(Zen2dMatrix(c, -s, s, c, cx * (1 - c) + s * cy, cy * (1 - c) - s * cx));
}
