#pragma once

#include <zen/series.h>

#include <cstdint>
#include <initializer_list>
#include <iosfwd>
#include <list>

// Surfaces that a few numbers describe. Files hold only these numbers: the normals are computed anew after reading, and
// a class that an application derives from ZenShape loses its vertices. Derive from ZenSeries instead. Read-only shapes
// of equal numbers share their arrays.
class ZenShape : public ZenSeries {
public:
    ZenShape(ZenSeriesType type, unsigned int a, unsigned int b, unsigned long readOnly);
    ZenShape(const ZenShape& other);
    explicit ZenShape(ZenIStream& in);
    ~ZenShape() override;

    const char* className() const override;
    void write(ZenOStream& out) const override;
    ZenShape* copy() const override;
    virtual unsigned long match(const ZenShape* other) const; // whether it looks the same

    unsigned long isReadOnly() const { return m_readOnly; }
    static ZenShape* get(const ZenShape* shape); // an equal shape whose arrays this one may share, or null

protected:
    struct Reading {
        std::istream& in;
    };
    explicit ZenShape(Reading); // for a shape that reads its whole record itself

    // How make() works, also when it is called again: shareArraysOfEqual() shares the arrays of an equal read-only
    // shape. Without one it returns false: make() then computes the arrays, and rememberMadeArrays() lets later shapes
    // share them. When an application replaces the arrays of a shape, no other shape shares these; only its copies take
    // them, with takeReplacedArrays().
    bool shareArraysOfEqual(std::initializer_list<float> parameters);
    void rememberMadeArrays();
    void takeReplacedArrays(const ZenShape& other);

    // Reduces the numbers when a file asks for more faces than there is room for. True when it did.
    bool reduce(std::uint64_t faces, std::initializer_list<unsigned int*> numbers);

    unsigned long m_readOnly;

private:
    std::size_t hashOfArrays() const;

    std::istream* m_source = nullptr;       // the file, until the arrays are made
    std::size_t m_madeArraysHash = 0;       // hashOfArrays() as make() left them; another value: they were replaced
    std::size_t m_parametersHash = 0;       // of the class and the parameters; 0 before make()
    std::list<ZenShape*>::iterator m_place; // among the shapes with the same m_parametersHash
};

class ZenSphere : public ZenShape {
public:
    ZenSphere(const Zen3dPoint& center, const float radius, const unsigned int resolution, unsigned long readOnly = 1);
    ZenSphere(const ZenSphere& other);
    explicit ZenSphere(ZenIStream& in);

    const char* className() const override;
    void write(ZenOStream& out) const override;
    ZenSphere* copy() const override;
    unsigned long match(const ZenShape* other) const override;
    void make();

private:
    float m_radius = 1;
    Zen3dPoint m_center;
    unsigned int m_resolution = 10; // columns around it
};

// 1: new spheres are made of triangle strips instead of single triangles.
void ZenSphereUseTriangleStrips(unsigned long strips);
unsigned long ZenSphereUseTriangleStrips();

class ZenTorus : public ZenShape { // around the Z axis
public:
    ZenTorus(const float outerRadius, const float innerRadius, const unsigned int rings, const unsigned int sides,
             unsigned long readOnly = 1);
    ZenTorus(const ZenTorus& other);
    explicit ZenTorus(ZenIStream& in);

    const char* className() const override;
    void write(ZenOStream& out) const override;
    ZenTorus* copy() const override;
    unsigned long match(const ZenShape* other) const override;
    void make();

private:
    float m_innerRadius = 0.25f, m_outerRadius = 1; // of the tube, and to its middle
    unsigned int m_rings = 10, m_sides = 10;
};

// What cylinders and cones have in common: an axis, which runs from (0, -1, 0) to (0, 1, 0) unless it is given. These
// shapes have no ends: Zen3dCylinder and Zen3dCone can show them.
class ZenAxialShape : public ZenShape {
public:
    void write(ZenOStream& out) const override;
    unsigned long match(const ZenShape* other) const override;
    unsigned int sides() const { return m_sides; }

protected:
    ZenAxialShape(ZenSeriesType type, unsigned int size, unsigned long readOnly, const Zen3dPoint& from,
                  const Zen3dPoint& to, float radius, unsigned int sides);
    explicit ZenAxialShape(Reading reading) : ZenShape(reading) {}
    bool shareSidesOfEqual(); // shareArraysOfEqual() for these parameters

    Zen3dPoint m_from, m_to;
    float m_radius = 1;
    unsigned int m_sides = 10;
};

class ZenCylinder : public ZenAxialShape {
public:
    ZenCylinder(const float radius, const unsigned int sides);
    ZenCylinder(const Zen3dPoint& from, const Zen3dPoint& to, const float radius, const unsigned int sides);
    ZenCylinder(const ZenCylinder& other);
    explicit ZenCylinder(ZenIStream& in);

    const char* className() const override;
    ZenCylinder* copy() const override;
    void make();
};

class ZenCone : public ZenAxialShape { // with its tip at the second end
public:
    ZenCone(const float radius, const unsigned int sides);
    ZenCone(const Zen3dPoint& from, const Zen3dPoint& to, const float radius, const unsigned int sides);
    ZenCone(const ZenCone& other);
    explicit ZenCone(ZenIStream& in);

    const char* className() const override;
    ZenCone* copy() const override;
    void make();
};

// The faces are at the greatest and the least z, at the least and the greatest x, and at the greatest and the least y.
class ZenCube : public ZenShape {
public:
    explicit ZenCube(const Zen3dVolume& volume);
    ZenCube(const ZenCube& other);
    explicit ZenCube(ZenIStream& in);

    const char* className() const override;
    void write(ZenOStream& out) const override;
    ZenCube* copy() const override;
    unsigned long match(const ZenShape* other) const override;
    void make();

private:
    Zen3dVolume m_volume;
};
