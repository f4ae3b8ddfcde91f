/*
 * Gives the benchmarks an actor made of a single rectangle, which can be drawn, moved, written and
 * read back, with the base part first in both directions so that the order in the stream agrees.
 */
#pragma once

#include <zen/actor_class.h>
#include <zen/canvas.h>
#include <zen/stream.h>

// A plain rectangle: the least that an actor can be.
class Tile : public ZenActorClass<Tile, ZenActor> {
public:
    Tile(ZenDirector* director, const Zen2dRect& rect) : ZenActorClass(director, nullptr), m_rect(rect) {}
    explicit Tile(ZenIStream& in) : ZenActorClass(in) { in >> m_rect; }
    // Leaves while the object is still a Tile; in a base destructor, virtual calls would no longer
    // reach this class.
    ~Tile() override { leaveContainer(); }

    void write(ZenOStream& out) const override
    {
        ZenActor::write(out);
        out << m_rect;
    }
    Zen2dRect bbox2d(const Zen2dMatrix* matrix) const override
    {
        Zen2dRect box = m_rect;
        if (matrix)
            matrix->apply(box);
        return box;
    }
    void draw2d(ZenCanvas* canvas, const Zen2dMatrix* matrix) const override
    {
        canvas->rectangle(makeUp(), m_rect, 1, matrix);
    }
    void apply2d(const Zen2dMatrix& matrix) override { matrix.apply(m_rect); }

private:
    Zen2dRect m_rect;
};

// Being inline, this is one object however many sources include the header.
inline const ZenClassRegistration<Tile> tileRegistration("Tile", "ZenActor");
