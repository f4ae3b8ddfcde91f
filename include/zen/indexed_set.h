#pragma once

#include <zen/actor.h>

// Actors by the places of their boxes. It owns none of them. An actor is found by its present box: remove it before it
// moves, and add it again.
class ZenQuadtree : public ZenPooled {
public:
    ZenQuadtree(unsigned int capacity, Zen2dRect* rect); // null: 100,000 units to every side
    ~ZenQuadtree();
    ZenQuadtree(const ZenQuadtree&) = delete;
    ZenQuadtree& operator=(const ZenQuadtree&) = delete;

    unsigned long add(ZenActor* actor);
    unsigned long remove(ZenActor* actor);
    unsigned long insideP(const ZenActor* actor) const;
    void empty(unsigned long del);
    unsigned int count() const { return m_count; }
    const Zen2dRect& rect() const { return m_rect; }

    void apply(void (*function)(ZenActor*, void*), void* data) const;
    // The region says which places are visited; the clip and the matrix are what the actors are tested against.
    void applyIntersect(const Zen2dRegion& region, const Zen2dRegion& clip, void (*function)(ZenActor*, void*),
                        void* data, const Zen2dMatrix* matrix) const;
    void applyInside(const Zen2dRegion& region, const Zen2dRegion& clip, void (*function)(ZenActor*, void*), void* data,
                     const Zen2dMatrix* matrix) const;
    ZenActor* contains(const Zen2dPoint& point, const Zen2dPoint& windowPoint, const Zen2dMatrix* matrix) const;

private:
    ZenQuadtree();

    ZenQuadtree* m_children[4] = {}; // left top, right top, left bottom, right bottom
    ZenList m_actors;                // those that fit no quarter, or all while it has not split
    unsigned int m_count = 0;        // with those of the children
    bool m_split = false;
    unsigned int m_capacity = 0;
    Zen2dRect m_rect;
};

extern unsigned int ZenDefaultQuadtreeMax; // 40: how many a place holds before it splits
void ZenSetOptimizeMode(int on);           // 1: add() and remove() trust their callers
int ZenGetOptimizeMode();

// One actor that stands for very many. Fill it through tree(), then call computeBBox(). It does not own them.
class ZenIndexedSet : public ZenActor {
public:
    ZenIndexedSet(ZenDirector* director, unsigned short capacity, ZenMakeUp* makeUp); // capacity 0: the default
    ZenIndexedSet(const ZenIndexedSet& other);                                        // without its actors
    explicit ZenIndexedSet(ZenIStream& in);
    ~ZenIndexedSet() override;

    void map(void (*function)(ZenActor*, void*), void* data) override;
    ZenActor* copy() const override;
    ZenClassInfo* classInfo() const override;
    void write(ZenOStream& out) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;
    void apply2d(const Zen2dMatrix& matrix) override;
    Zen2dRect bbox2d(const Zen2dMatrix* matrix) const override;
    unsigned long contains2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const override;

    ZenQuadtree* tree() const { return m_tree; }
    ZenActor* whichContains(const Zen2dPoint& point, const Zen2dMatrix* matrix) const;
    void computeBBox();

    static ZenActor* read(ZenIStream& in);
    static ZenClassInfo* _classInfo;

private:
    ZenQuadtree* m_tree;
    mutable Zen2dRect m_bbox;
};

using zeninitZenIndexedSet = ZenClassRegistration<ZenIndexedSet>;
