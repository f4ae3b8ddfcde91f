#pragma once

#include <zen/actor.h>

// What every class of actors says in the same words: how to copy an object, what the registry knows of its class, and
// how to build one from a file. A class of one's own has a constructor that copies and one that reads, and writes the
// same fields after those of its base:
//
//     class Lamp : public ZenActorClass<Lamp, ZenReliefLabel> {
//     public:
//         Lamp(ZenDirector* director, const Zen2dRect& rect, long watts) :
//             ZenActorClass(director, rect, "", nullptr, ZenCentre, 2, 0, nullptr), m_watts(watts) {}
//         Lamp(const Lamp& other) : ZenActorClass(other), m_watts(other.m_watts) {}
//         explicit Lamp(ZenIStream& in) : ZenActorClass(in) { in >> m_watts; }
//         ~Lamp() override { leaveContainer(); }
//
//         void write(ZenOStream& out) const override
//         {
//             ZenReliefLabel::write(out);
//             out.writeComments("Lamp class", 1);
//             out << m_watts;
//         }
//         ...
//     };
//     static const ZenClassRegistration<Lamp> registration("Lamp", "ZenReliefLabel"); // in one source file
template<class Self, class Base>
class ZenActorClass : public Base {
public:
    using Base::Base;
    explicit ZenActorClass(const Base& other) : Base(other) {}

    ZenActor* copy() const override { return new Self(static_cast<const Self&>(*this)); }
    ZenClassInfo* classInfo() const override { return _classInfo; }

    static ZenActor* read(ZenIStream& in) { return new Self(in); }
    static inline ZenClassInfo* _classInfo = nullptr;
};
