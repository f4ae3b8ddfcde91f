#pragma once

#include <zen/shape3d.h>
#include <zen/shapes.h>

// A box with a colour for each side, which can be changed. The sides are in the order of a ZenCube. A copy has the
// default colours again.
class Zen3dColoredBox : public ZenActorClass<Zen3dColoredBox, Zen3dShape> {
public:
    Zen3dColoredBox(ZenDirector* director, const Zen3dVolume& volume, ZenMakeUp* makeUp);
    Zen3dColoredBox(const Zen3dColoredBox& other);
    explicit Zen3dColoredBox(ZenIStream& in);
    ~Zen3dColoredBox() override;

    void write(ZenOStream& out) const override;
    virtual ZenShare* defaultColors() const; // in a new share

    ZenRGB color(unsigned short side) const;
    void color(unsigned short side, const ZenRGB& rgb);

private:
    unsigned long m_flag = 1; // only kept, for the files that have it
};

// The axis of cones and cylinders runs from (0, -1, 0) to (0, 1, 0) unless it is given. Their ends are drawn and picked
// only while they are shown.
class Zen3dCone : public ZenActorClass<Zen3dCone, Zen3dShape> {
public:
    Zen3dCone(ZenDirector* director, unsigned long showBase, const float radius, const unsigned int sides,
              ZenMakeUp* makeUp);
    Zen3dCone(ZenDirector* director, const Zen3dPoint& base, const Zen3dPoint& tip, unsigned long showBase,
              const float radius, const unsigned int sides, ZenMakeUp* makeUp);
    Zen3dCone(const Zen3dCone& other);
    explicit Zen3dCone(ZenIStream& in);
    ~Zen3dCone() override;

    void write(ZenOStream& out) const override;
    void draw3d(const ZenScene* scene) const override;
    unsigned long contains3d(const Zen2dPoint& point, const ZenScene* scene) const override;
    virtual void buildBase(); // from the series

    void showBase(unsigned long show);

private:
    std::unique_ptr<ZenSeries> m_base;
    unsigned long m_showsBase = 0;
};

class Zen3dCylinder : public ZenActorClass<Zen3dCylinder, Zen3dShape> {
public:
    Zen3dCylinder(ZenDirector* director, unsigned long showTopBottom, const float radius, const unsigned int sides,
                  ZenMakeUp* makeUp);
    Zen3dCylinder(ZenDirector* director, const Zen3dPoint& bottom, const Zen3dPoint& top, unsigned long showTopBottom,
                  const float radius, const unsigned int sides, ZenMakeUp* makeUp);
    Zen3dCylinder(const Zen3dCylinder& other);
    explicit Zen3dCylinder(ZenIStream& in);
    ~Zen3dCylinder() override;

    void write(ZenOStream& out) const override;
    void draw3d(const ZenScene* scene) const override;
    unsigned long contains3d(const Zen2dPoint& point, const ZenScene* scene) const override;
    virtual unsigned long showTopBottom() const;
    virtual void showTopBottom(unsigned long show);
    virtual void buildTopBottom();

private:
    std::unique_ptr<ZenSeries> m_top, m_bottom;
    unsigned long m_showsEnds = 0;
};

using zeninitZen3dColoredBox = ZenClassRegistration<Zen3dColoredBox>;
using zeninitZen3dCone = ZenClassRegistration<Zen3dCone>;
using zeninitZen3dCylinder = ZenClassRegistration<Zen3dCylinder>;
