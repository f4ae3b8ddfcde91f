#pragma once

#include <zen/attributes.h>
#include <zen/event.h>
#include <zen/producer.h>
#include <zen/watch.h>

class ZenActor;
class ZenMakeUp;

// Modes in which the user links two actors: press on one, release on the other. Then the previous mode takes over
// again. The classes make different links in stages; in scenes all links are straight.

class ZenMakeLinkProducer : public ZenProducer {
public:
    explicit ZenMakeLinkProducer(ZenStage* stage, ZenProducer* previous = nullptr);
    explicit ZenMakeLinkProducer(ZenScene* scene, ZenProducer* previous = nullptr);

    void expose2d(const Zen2dRegion* region) override;
    void expose3d(const Zen2dRegion* region) override;
    void abort() override;
    void init() override;
    const char* className() const override;

    virtual void ghost2d(ZenMakeUp* makeUp, const Zen2dPoint& from, const Zen2dPoint& to); // in the window
    virtual void activate2d(ZenActor* from, ZenActor* to);                                 // makes the link
    virtual void ghost3d(const Zen2dPoint& from, const Zen2dPoint& to);
    virtual void activate3d(ZenActor* from, ZenActor* to);
    virtual unsigned long acceptFrom(ZenActor* actor); // 0: no link may start there
    virtual unsigned long acceptTo(ZenActor* actor);

    // For new links.
    unsigned long oriented = 1;
    float position = 1;
    unsigned short layer = 0;

    unsigned short button = ZenButton1;

private:
    unsigned long input(const ZenEvent& event) override;
    ZenActor* linkableUnder(const ZenEvent& event) const;
    void drag(const ZenEvent& event);
    void release();

    bool m_isLinking = false;
    ZenWatch<ZenActor> m_from, m_to;
    Zen2dPoint m_anchor, m_current; // of the rubber line, in the window
};

class ZenMakeOneLinkProducer : public ZenMakeLinkProducer {
public:
    using ZenMakeLinkProducer::ZenMakeLinkProducer;

    const char* className() const override;
    void activate2d(ZenActor* from, ZenActor* to) override;

    ZenPosition orientation = ZenHorizontal;
};

class ZenMakeDoubleLinkProducer : public ZenMakeLinkProducer {
public:
    using ZenMakeLinkProducer::ZenMakeLinkProducer;

    const char* className() const override;
    void activate2d(ZenActor* from, ZenActor* to) override;
};
