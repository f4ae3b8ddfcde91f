#pragma once

#include <zen/actor_class.h>

#include <utility>

// A line from one actor to another, which follows both. A link is removed from its stage together with either actor. An
// actor that is deleted becomes null, and the line shows only while there are both actors.
class ZenLinkImage : public ZenActorClass<ZenLinkImage, ZenActor> {
public:
    // An oriented link has an arrow, whose tip is at the position: 0 is the start of the line, 1 its end.
    ZenLinkImage(ZenDirector* director, ZenActor* from, ZenActor* to, unsigned long oriented, float position,
                 ZenMakeUp* makeUp);
    ZenLinkImage(const ZenLinkImage& other); // between the same actors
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

    // The points of the line, in the window and in the world. Valid until any link is asked again.
    virtual Zen2dPoint* getLink2dPoints(unsigned int& count, const Zen2dMatrix* matrix) const;
    virtual void computeInWorld(Zen3dPoint& from, Zen3dPoint& to) const; // only while there are both actors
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

    // Links may end at links, even in a circle. This many levels are followed.
    static constexpr int mostLevels = 8;

    // Whether a walk along links, known by its number, comes here for the first time.
    bool isNewTo(unsigned long walk) const { return std::exchange(m_walk, walk) != walk; }

    static void leave(ZenActor* actor); // an actor that is deleted calls this

protected:
    // What is drawn and hit, in the window: the line, whose points are valid as long as those of getLink2dPoints(), and
    // the arrow of an oriented link.
    struct Route {
        unsigned int count = 0;
        Zen2dPoint* points = nullptr;
        Zen2dPoint arrow[3];
    };
    virtual Route route(const Zen2dMatrix* matrix) const; // with the arrow on the last part of the line
    Route withArrow(Route route) const;
    bool findEnds(Zen2dRect& from, Zen2dRect& to, const Zen2dMatrix* matrix) const; // false unless there are both

private:
    // One end of a link. All ends at the same actor are in a list, and become null when the actor is deleted.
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

// A link with one right angle. A vertical link leaves its start upwards or downwards and reaches its end from the side,
// a horizontal one the other way round.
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

// A link with two right angles, halfway between its ends. The arrow is always at the end.
class ZenDoubleLinkImage : public ZenActorClass<ZenDoubleLinkImage, ZenLinkImage> {
public:
    using ZenActorClass::ZenActorClass;
    ZenDoubleLinkImage(const ZenDoubleLinkImage& other) = default;
    ~ZenDoubleLinkImage() override;

    void write(ZenOStream& out) const override;
    Zen2dPoint* getLink2dPoints(unsigned int& count, const Zen2dMatrix* matrix) const override; // and the arrow's

    // 1 while one actor is right beside or above the other. The link is then a straight line, whatever
    // getLink2dPoints() says.
    unsigned long isDirect(const Zen2dMatrix* matrix) const;

protected:
    Route route(const Zen2dMatrix* matrix) const override;
};

using zeninitZenDoubleLinkImage = ZenClassRegistration<ZenDoubleLinkImage>;
