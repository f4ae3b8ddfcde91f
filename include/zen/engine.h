#pragma once

#include <zen/loop.h>
#include <zen/timer.h>
#include <zen/watch.h>

#include <vector>

class ZenIStream;
class ZenOStream;

// Animates an actor: a timer that repeats until it is suspended. An engine belongs to the actor that has it.
class ZenEngine : public ZenTimer {
public:
    explicit ZenEngine(ZenActor* target); // every second, once it runs
    explicit ZenEngine(ZenIStream& in);
    ~ZenEngine() override;

    void activate() override;
    virtual void setTarget(ZenActor* actor);
    virtual const char* className() const;
    virtual void write(ZenOStream& out) const;
    virtual void activate2d();
    virtual void activate3d();

    ZenActor* target() const { return m_target.get(); } // null once it was deleted

private:
    ZenWatch<ZenActor> m_target;
};

// Runs, suspends and aims the engines that it owns.
class ZenSetOfEngine : public ZenEngine {
public:
    ZenSetOfEngine();
    explicit ZenSetOfEngine(ZenIStream& in);
    ~ZenSetOfEngine() override;

    void add(ZenEngine* engine); // which then belongs to the set
    void run(int seconds = 0, int milliseconds = 0) override;
    void suspend() override;
    void setTarget(ZenActor* actor) override;
    const char* className() const override;
    void write(ZenOStream& out) const override;

private:
    std::vector<ZenEngine*> engines() const;

    std::vector<ZenWatch<ZenEngine>> m_engines; // an engine may delete itself, and a closing director deletes all
};

class ZenInverterEngine : public ZenEngine { // inverts the actor each time
public:
    using ZenEngine::ZenEngine;
    const char* className() const override;
    void activate2d() override;
    void activate3d() override;
};

class ZenVisibleEngine : public ZenEngine { // hides and shows the actor in turn
public:
    using ZenEngine::ZenEngine;
    const char* className() const override;
    void activate2d() override;
    void activate3d() override;
};

// Turns a polyline in a window about its centre, by so many degrees each time. Not for gadgets, nor in 3D.
class ZenRotateEngine : public ZenEngine {
public:
    ZenRotateEngine(ZenActor* target, double degrees);
    explicit ZenRotateEngine(ZenIStream& in);
    const char* className() const override;
    void write(ZenOStream& out) const override;
    void activate2d() override;

private:
    double m_degrees;
};

// An engine is read back with its actor only when a factory is registered under the engine's class name. The library
// registers none, not even for its own engines. The name is not copied. The engine gets its period from the file, and
// everything else from the factory, such as a rotation's angle or the engines of a set. A class with a write() of its
// own calls that of its base class first, which writes the period.
int ZenRegisterEngine(const char* name, ZenEngine* (*factory)());
ZenEngine* ZenGetEngine(const char* name);
