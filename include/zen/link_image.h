#pragma once

#include <zen/actor_class.h>

#include <utility>

// A line from one actor to another, which it follows. It leaves its stage with either of its ends. An end that is
// deleted becomes null, and the line shows only between two.
class ZenLinkImage : public ZenActorClass<ZenLinkImage, ZenActor> {
public:
    // An oriented one has an arrow, with its tip at the position: 0 at the start, 1 at the end.
    ZenLinkImage(ZenDirector* director, ZenActor* from, ZenActor* to, unsigned long oriented, float position,
                 ZenMakeUp* makeUp);
    ZenLinkImage(const ZenLinkImage& other); // between the same two
    explicit ZenLinkImage(ZenIStream& in);
    ~ZenLinkImage() override;

    void map(void (*function)(ZenActor*, void*), void* data) override;
    void mapReferences(void (*function)(ZenActor*, void*), void* data) override;
    void write(ZenOStream& out) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;
    Zen2dRect bbox2d(const Zen2dMatrix* matrix) const override;
    Zen2dRect bbox2dToStage(const Zen2dMatrix* matrix) const override;
    unsigned long contains2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const override;
    void draw3d(const ZenScene* scene) const override; // without an arrow
    Zen3dVolume bbox3d(unsigned long inWorld) const override;
    unsigned long contains3d(const Zen2dPoint& point, const ZenScene* scene) const override;

    // The points of the line, until any link is asked the next time: in the window, and in the world.
    virtual Zen2dPoint* getLink2dPoints(unsigned int& count, const Zen2dMatrix* matrix) const;
    virtual void computeInWorld(Zen3dPoint& from, Zen3dPoint& to) const; // between two ends
    virtual Zen3dPoint* getLink3dPoints(unsigned int& count, const ZenScene* scene) const;

    ZenActor* from() const { return m_from.actor; }
    ZenActor* to() const { return m_to.actor; }
    bool hasInvariantEnd() const { return (from() && from()->isInvariant()) || (to() && to()->isInvariant()); }
    unsigned long oriented() const { return m_oriented; }
    float position() const { return m_position; }
    void setFrom(ZenActor* actor);
    void setTo(ZenActor* actor);
    void setOriented(unsigned long oriented);
    void setPosition(float position);

    // A link may end at a link, and that one at a further one, even in a circle: so many follow each other.
    static constexpr int mostLevels = 8;

    bool isNewTo(unsigned long walk) const { return std::exchange(m_walk, walk) != walk; } // along links, by its number

    static void leave(ZenActor* actor); // one that is deleted calls this

protected:
    // What is drawn and hit, in the window: a line, which is valid as long as getLink2dPoints() says, and the arrow of
    // an oriented one.
    struct Route {
        unsigned int count = 0;
        Zen2dPoint* points = nullptr;
        Zen2dPoint arrow[3];
    };
    virtual Route
    route(const Zen2dMatrix* matrix) const; // all that getLink2dPoints() gives, the arrow on its last part
    Route withArrow(Route route) const;
    bool findEnds(Zen2dRect& from, Zen2dRect& to, const Zen2dMatrix* matrix) const; // false without both of them

private:
    // In the list of all link ends at its actor, which lets go of them when it is deleted.
    struct End {
        ZenLinkImage* link = nullptr;
        ZenActor* actor = nullptr;
        End *previous = nullptr, *next = nullptr;
    };

    static End* endsAt(const ZenActor* actor);
    void connect(ZenActor* from, ZenActor* to);
    void meet(End& end, ZenActor* actor);
    void reconnect(End& end, ZenActor* actor);

    End m_from, m_to;
    unsigned long m_oriented;
    float m_position;
    mutable unsigned long m_walk = 0;
};

using zeninitZenLinkImage = ZenClassRegistration<ZenLinkImage>;

// With a right angle in its way. A vertical one leaves its start upwards or downwards and comes to its end from the
// side, a horizontal one the other way round.
class ZenOneLinkImage : public ZenActorClass<ZenOneLinkImage, ZenLinkImage> {
public:
    ZenOneLinkImage(ZenDirector* director, ZenActor* from, ZenActor* to, unsigned long oriented,
                    ZenPosition orientation, float position, ZenMakeUp* makeUp);
    ZenOneLinkImage(const ZenOneLinkImage& other);
    explicit ZenOneLinkImage(ZenIStream& in);
    ~ZenOneLinkImage() override;

    void write(ZenOStream& out) const override;
    Zen2dPoint* getLink2dPoints(unsigned int& count, const Zen2dMatrix* matrix) const override;

    ZenPosition orientation() const { return m_vertical ? ZenVertical : ZenHorizontal; }
    void setOrientation(ZenPosition orientation);

private:
    unsigned long m_vertical;
};

using zeninitZenOneLinkImage = ZenClassRegistration<ZenOneLinkImage>;

// With two right angles, halfway between its ends. Its arrow always stands at the end.
class ZenDoubleLinkImage : public ZenActorClass<ZenDoubleLinkImage, ZenLinkImage> {
public:
    using ZenActorClass::ZenActorClass;
    ZenDoubleLinkImage(const ZenDoubleLinkImage& other) = default;
    ~ZenDoubleLinkImage() override;

    void write(ZenOStream& out) const override;
    Zen2dPoint* getLink2dPoints(unsigned int& count,
                                const Zen2dMatrix* matrix) const override; // and those of the arrow

    // 1 while its ends lie beside or above each other: it is then straight, whatever getLink2dPoints() says.
    unsigned long isDirect(const Zen2dMatrix* matrix) const;

protected:
    Route route(const Zen2dMatrix* matrix) const override;
};

using zeninitZenDoubleLinkImage = ZenClassRegistration<ZenDoubleLinkImage>;
