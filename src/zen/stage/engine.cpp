#include <zen/engine.h>
#include <zen/report.h>
#include <zen/stage.h>
#include <zen/stream.h>
#include <zen/table.h>

#include <cmath>
#include <istream>

namespace {

using Factory = ZenEngine* (*)();

ZenStringHashTable& factories()
{
    static ZenStringHashTable* const table = new ZenStringHashTable(1000);
    return *table;
}

constexpr int kPeriod = 1000; // milliseconds, until run() gives another one

int readPeriod(ZenIStream& in)
{
    unsigned int period = kPeriod;
    in >> period;
    return static_cast<int>(std::min<unsigned int>(period, INT_MAX));
}

// Changes the target where it is shown, and shows the result at once.
template<class Change>
void change(ZenActor* target, Change change)
{
    ZenStage* const stage = target ? target->getStage() : nullptr;
    if (!stage)
        return;
    change(target);
    stage->bufferedDraw(target->bbox2dToStage(stage->transformer()));
}

} // namespace

int ZenRegisterEngine(const char* name, ZenEngine* (*factory)())
{
    factories().put(name, reinterpret_cast<void*>(factory));
    return 0;
}

ZenEngine* ZenGetEngine(const char* name)
{
    const auto factory = reinterpret_cast<Factory>(factories().get(name));
    return factory ? factory() : nullptr;
}

ZenEngine::ZenEngine(ZenActor* target) : ZenTimer(target ? target->director() : nullptr, 0, kPeriod), m_target(target)
{
    setOneShot(0);
}

ZenEngine::ZenEngine(ZenIStream& in) : ZenTimer(nullptr, 0, readPeriod(in))
{
    setOneShot(0);
}

ZenEngine::~ZenEngine() = default;

void ZenEngine::activate()
{
    const ZenWatch<ZenTimer> self(this);
    activate2d();
    if (self)
        activate3d();
}

void ZenEngine::setTarget(ZenActor* actor)
{
    m_target = actor;
    if (actor)
        setDirector(actor->director());
}

const char* ZenEngine::className() const
{
    return "Engine";
}

void ZenEngine::write(ZenOStream& out) const
{
    out << period();
}

void ZenEngine::activate2d() {}

void ZenEngine::activate3d() {}

ZenSetOfEngine::ZenSetOfEngine() : ZenEngine(nullptr) {}

ZenSetOfEngine::ZenSetOfEngine(ZenIStream& in) : ZenEngine(in)
{
    unsigned int count = 0;
    in >> count;
    while (count-- && in.in().good()) {
        const char* name = nullptr;
        in >> name;
        if (!name)
            break;
        if (ZenEngine* engine = ZenGetEngine(name))
            add(engine);
        else
            ZenError("Engine (%s) not found ...\n", name);
    }
}

ZenSetOfEngine::~ZenSetOfEngine()
{
    for (const ZenLink* link = m_engines.first; link; link = link->next)
        delete static_cast<ZenEngine*>(link->value);
}

void ZenSetOfEngine::add(ZenEngine* engine)
{
    m_engines.append(engine);
}

void ZenSetOfEngine::run(int seconds, int milliseconds)
{
    for (const ZenLink* link = m_engines.first; link; link = link->next)
        static_cast<ZenEngine*>(link->value)->run(seconds, milliseconds);
}

void ZenSetOfEngine::suspend()
{
    for (const ZenLink* link = m_engines.first; link; link = link->next)
        static_cast<ZenEngine*>(link->value)->suspend();
}

void ZenSetOfEngine::setTarget(ZenActor* actor)
{
    for (const ZenLink* link = m_engines.first; link; link = link->next)
        static_cast<ZenEngine*>(link->value)->setTarget(actor);
}

const char* ZenSetOfEngine::className() const
{
    return "SetOfEngine";
}

void ZenSetOfEngine::write(ZenOStream& out) const
{
    ZenEngine::write(out);
    out << m_engines.length();
    for (const ZenLink* link = m_engines.first; link; link = link->next) {
        const auto engine = static_cast<const ZenEngine*>(link->value);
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
    change(target(), [](ZenActor* actor) { actor->invert(); });
}

const char* ZenVisibleEngine::className() const
{
    return "Visible";
}

void ZenVisibleEngine::activate2d()
{
    change(target(), [](ZenActor* actor) { actor->setVisible(!actor->isVisible()); });
}

ZenRotateEngine::ZenRotateEngine(ZenActor* target, double degrees) : ZenEngine(target), m_degrees(degrees) {}

ZenRotateEngine::ZenRotateEngine(ZenIStream& in) : ZenEngine(in), m_degrees(0)
{
    in >> m_degrees;
}

const char* ZenRotateEngine::className() const
{
    return "Rotate";
}

void ZenRotateEngine::write(ZenOStream& out) const
{
    ZenEngine::write(out);
    out << m_degrees;
}

void ZenRotateEngine::activate2d()
{
    ZenActor* const actor = target();
    if (!actor || !actor->getStage())
        return;
    const Zen2dRect box = actor->bbox2d(nullptr);
    const auto cx = static_cast<float>(box.x + static_cast<int>(box.w / 2));
    const auto cy = static_cast<float>(box.y + static_cast<int>(box.h / 2));
    const auto angle = static_cast<float>(m_degrees * 3.14 / 180); // saved animations were tuned with it
    const float c = std::cos(angle), s = std::sin(angle);
    actor->apply2d(Zen2dMatrix(c, -s, s, c, cx * (1 - c) + s * cy, cy * (1 - c) - s * cx));
}
