#pragma once

#include <zen/actor.h>
#include <zen/canvas.h>
#include <zen/stream.h>

// A plain rectangle, the least that an actor can be.
class Tile : public ZenActor {
public:
    Tile(ZenDirector* director, const Zen2dRect& rect) : ZenActor(director, nullptr), m_rect(rect) {}
    explicit Tile(ZenIStream& in) : ZenActor(in) { in >> m_rect; }
    ~Tile() override { leaveContainer(); }

    ZenClassInfo* classInfo() const override { return _classInfo; }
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

    static ZenActor* read(ZenIStream& in) { return new Tile(in); }
    static inline ZenClassInfo* _classInfo = nullptr;

private:
    Zen2dRect m_rect;
};

inline const ZenClassRegistration<Tile> tileRegistration("Tile", "ZenActor");
