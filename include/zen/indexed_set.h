#pragma once

#include <zen/actor_class.h>

#include <memory>

// Finds actors by the places of their boxes. The tree does not own the actors. It looks for an actor at its present
// box: remove the actor before it moves or gets a wider outline, and add it again afterwards.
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
    unsigned int count() const;
    Zen2dRect rect() const; // the area that the tree divides

    // The function may move, remove and add actors, but delete only the actor that it is called with.
    void apply(void (*function)(ZenActor*, void*), void* data) const;
    // The region says which places of the tree are searched. Actors are tested against the clip, through the matrix.
    void applyIntersect(const Zen2dRegion& region, const Zen2dRegion& clip, void (*function)(ZenActor*, void*),
                        void* data, const Zen2dMatrix* matrix) const;
    void applyInside(const Zen2dRegion& region, const Zen2dRegion& clip, void (*function)(ZenActor*, void*), void* data,
                     const Zen2dMatrix* matrix) const;
    ZenActor* contains(const Zen2dPoint& point, const Zen2dPoint& windowPoint, const Zen2dMatrix* matrix) const;
    Zen2dRegion placesOf(const Zen2dRegion& clip, const Zen2dMatrix* matrix) const; // of actors that may show there
    int reach() const { return m_reach; } // how far actors paint beyond their boxes, in pixels of the window

private:
    struct Place;

    void growTo(long long x, long long y);
    Zen2dRect placesOf(const Zen2dRect& part, const Zen2dMatrix* matrix) const;
    template<class Test>
    void apply(const Zen2dRegion& region, const Zen2dRegion& clip, void (*function)(ZenActor*, void*), void* data,
               const Zen2dMatrix* matrix, Test test) const;

    std::unique_ptr<Place> m_root;
    unsigned int m_capacity;
    int m_reach = 0;
};

extern unsigned int ZenDefaultQuadtreeMax; // 40: how many actors a place holds before it splits
void ZenSetOptimizeMode(int on);           // 1: add() and remove() trust their callers
int ZenGetOptimizeMode();

// One actor that stands for very many others. Fill it through tree(), then call computeBBox(), and call it again only
// when an actor has left the common box. The tree redraws nothing: once the set is shown, put its beginDrawing(1) and
// flushDrawing(1) around these changes. The set does not own its actors, not even after reading them from a file:
// tree()->empty(1) deletes them. Do not link them: in files, such a link leads to a copy beside the set.
class ZenIndexedSet : public ZenActorClass<ZenIndexedSet, ZenActor> {
public:
    ZenIndexedSet(ZenDirector* director, unsigned short capacity, ZenMakeUp* makeUp); // capacity 0: the default
    ZenIndexedSet(const ZenIndexedSet& other);                                        // without its actors
    explicit ZenIndexedSet(ZenIStream& in);
    ~ZenIndexedSet() override;

    void map(void (*function)(ZenActor*, void*), void* data) override;
    void write(ZenOStream& out) const override;
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override;
    void apply2d(const Zen2dMatrix& matrix) override;
    Zen2dRect bbox2d(const Zen2dMatrix* matrix) const override;
    Zen2dRect paintedBox(const Zen2dMatrix* matrix) const override;
    unsigned long contains2d(const Zen2dPoint& point, const Zen2dMatrix* matrix) const override;

    ZenQuadtree* tree() { return &m_tree; }
    const ZenQuadtree* tree() const { return &m_tree; }
    ZenActor* whichContains(const Zen2dPoint& point, const Zen2dMatrix* matrix) const;
    void computeBBox() const;

    static ZenActor* read(ZenIStream& in);

private:
    ZenQuadtree m_tree;
    mutable Zen2dRect m_bbox; // a width of 0: not computed
};

using zeninitZenIndexedSet = ZenClassRegistration<ZenIndexedSet>;
