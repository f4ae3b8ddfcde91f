#pragma once

#include <zen/actor.h>

// A line from one actor to another, which it follows. On a stage it leaves with either of its ends, and an end that is
// deleted becomes null. Without ends it shows nothing.
class ZenLinkImage : public ZenActor {
public:
    // The position of the arrow's tip: 0 at the start, 1 at the end.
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

    ZenActor* from() const { return m_from; }
    ZenActor* to() const { return m_to; }
    unsigned long oriented() const { return m_oriented; }
    float position() const { return m_position; }
    void setFrom(ZenActor* actor);
    void setTo(ZenActor* actor);
    void setOriented(unsigned long oriented);
    void setPosition(float position);

    // A link may end at a link, and that one at a further one, even in a circle: so many follow each other.
    static constexpr int mostLevels = 8;

    static void endDies(ZenActor* end); // actors call this

    static ZenActor* read(ZenIStream& in);
    static ZenClassInfo* _classInfo;

private:
    template<class Change>
    void reconnect(Change change);

    ZenActor* m_from;
    ZenActor* m_to;
    unsigned long m_oriented;
    float m_position;
};

using zeninitZenLinkImage = ZenClassRegistration<ZenLinkImage>;
