#pragma once

#include <zen/actor.h>

// The operations that are the same in every class of actors: copying an object, naming its class, and building an
// object from a file. A class of your own has a constructor that copies and a constructor that reads, and write()
// writes its fields after those of the base class:
//
//     class Lamp : public ZenActorClass<Lamp, ZenReliefLabel> {
//     public:
//         Lamp(ZenDirector* director, const Zen2dRect& rect, const char* maker, unsigned long watts) :
//             ZenActorClass(director, rect, "", nullptr, ZenCentre, 2, 0, nullptr), m_maker(maker), m_watts(watts) {}
//         Lamp(const Lamp& other) : ZenActorClass(other), m_maker(other.m_maker), m_watts(other.m_watts) {}
//         explicit Lamp(ZenIStream& in) : ZenActorClass(in) { in >> m_maker >> m_watts; }
//         ~Lamp() override { leaveContainer(); }
//
//         void write(ZenOStream& out) const override
//         {
//             ZenReliefLabel::write(out);
//             out.writeComments("Lamp class", 1);
//             out << m_maker.orEmpty() << m_watts;
//         }
//         void setWatts(unsigned long watts) { change(m_watts, watts); } // and redraws it
//
//     private:
//         ZenText m_maker; // a copy; for bitmaps there is ZenFileBitmap, for makeups ZenUse<ZenMakeUp>
//         unsigned long m_watts = 0;
//     };
//     static const ZenClassRegistration<Lamp> registration("Lamp", "ZenReliefLabel"); // in one source file
//
// A class without fields of its own needs nothing but `using ZenActorClass::ZenActorClass;`. A class of which no
// objects are made, because others only derive from it, derives from its base directly.
//
// The library's own headers name the registration as well, `using zeninitLamp = ZenClassRegistration<Lamp>;`, and the
// source file holds a `static const zeninitLamp`.
template<class Self, class Base>
class ZenActorClass : public Base {
public:
    using Base::Base;
    explicit ZenActorClass(const Base& other) : Base(other) {} // makes an object of this class from one of the base

    ZenActor* copy() const override { return new Self(static_cast<const Self&>(*this)); }
    ZenClassInfo* classInfo() const override { return _classInfo; }

    static ZenActor* read(ZenIStream& in) { return new Self(in); }
    static inline ZenClassInfo* _classInfo = nullptr;
};
