#pragma once

#include <zen/actor.h>

#include <utility>

// A line from one actor to another, which it follows. It leaves its stage with either of its ends. An end that is
// deleted becomes null, and the line shows only between two.
class ZenLinkImage : public ZenActor {
public:
    // An oriented one has an arrow, with its tip at the position: 0 at the start, 1 at the end.
    ZenLinkImage(ZenDirector* director, ZenActor* from, ZenActor* to, unsigned long oriented, float position,
                 ZenMakeUp* makeUp);
    ZenLinkImage(const ZenLinkImage& other); // between the same two
    explicit ZenLinkImage(ZenIStream& in);
    ~ZenLinkImage() override;

    void map(void (*function)(ZenActor*, void*), void* data) override;
    void mapReferences(void (*function)(ZenActor*, void*), void* data) override;
    ZenActor* copy() const override;
    ZenClassInfo* classInfo() const override;
    void write(ZenOStream& out) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;
    Zen2dRect bbox2d(const Zen2dMatrix* matrix) const override;
    Zen2dRect bbox2dToStage(const Zen2dMatrix* matrix) const override;
    unsigned long contains2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const override;

    virtual Zen2dPoint* getLink2dPoints(unsigned int& count, const Zen2dMatrix* matrix) const; // in the window

    ZenActor* from() const { return m_from.actor; }
    ZenActor* to() const { return m_to.actor; }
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

    static ZenActor* read(ZenIStream& in);
    static ZenClassInfo* _classInfo;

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
