#pragma once

#include <zen/geometry2d.h>

#include <cmath>
#include <cstddef>

// The single-precision values of the 3D side. They consist of floats alone, so that OpenGL can read arrays of them.
// Lengths below 1e-6 count as zero; angles are in degrees.

class Zen3dMatrix;
class Zen4dPoint;

class Zen3dVector {
public:
    constexpr Zen3dVector() = default;
    constexpr Zen3dVector(float x, float y, float z) : x(x), y(y), z(z) {}
    friend constexpr bool operator==(const Zen3dVector&, const Zen3dVector&) = default;

    constexpr Zen3dVector operator-() const { return {-x, -y, -z}; }
    constexpr Zen3dVector operator+(const Zen3dVector& v) const { return {x + v.x, y + v.y, z + v.z}; }
    constexpr Zen3dVector operator-(const Zen3dVector& v) const { return {x - v.x, y - v.y, z - v.z}; }
    constexpr Zen3dVector operator*(float factor) const { return {x * factor, y * factor, z * factor}; }
    constexpr float dot(const Zen3dVector& v) const { return x * v.x + y * v.y + z * v.z; }
    constexpr Zen3dVector cross(const Zen3dVector& v) const
    {
        return {y * v.z - z * v.y, z * v.x - x * v.z, x * v.y - y * v.x};
    }
    float length() const { return std::sqrt(dot(*this)); }

    // Azimuth theta from +X towards +Y, polar angle phi from +Z, length rho.
    void setSpherical(const double& theta, const double& phi, const float& rho);
    void getSpherical(double& theta, double& phi, float& rho) const;

    float x = 0, y = 0, z = 0;
};

class Zen3dPoint {
public:
    constexpr Zen3dPoint() = default;
    constexpr Zen3dPoint(float x, float y, float z) : x(x), y(y), z(z) {}
    constexpr explicit Zen3dPoint(const Zen3dVector& v) : x(v.x), y(v.y), z(v.z) {}
    friend constexpr bool operator==(const Zen3dPoint&, const Zen3dPoint&) = default;

    constexpr explicit operator Zen3dVector() const { return {x, y, z}; }
    constexpr Zen3dVector operator-(const Zen3dPoint& p) const { return {x - p.x, y - p.y, z - p.z}; }
    constexpr Zen3dPoint operator+(const Zen3dVector& v) const { return {x + v.x, y + v.y, z + v.z}; }
    constexpr Zen3dPoint operator-(const Zen3dVector& v) const { return {x - v.x, y - v.y, z - v.z}; }

    constexpr Zen4dPoint to4dPoint() const;
    Zen2dPoint to2dPoint() const { return {ZenTruncate(x), ZenTruncate(y)}; } // z is dropped

    float x = 0, y = 0, z = 0;
};

// A rational point: it stands for (x/w, y/w, z/w).
class Zen4dPoint {
public:
    constexpr Zen4dPoint() = default;
    constexpr Zen4dPoint(float x, float y, float z, float w = 1) : x(x), y(y), z(z), w(w) {}
    friend constexpr bool operator==(const Zen4dPoint&, const Zen4dPoint&) = default;

    Zen3dPoint to3dPoint() const; // a w near 0 counts as +1e-6

    float x = 0, y = 0, z = 0, w = 1;
};

// OpenGL reads arrays of them.
static_assert(sizeof(Zen3dVector) == 3 * sizeof(float) && sizeof(Zen3dPoint) == 3 * sizeof(float) &&
              sizeof(Zen4dPoint) == 4 * sizeof(float));

constexpr Zen4dPoint Zen3dPoint::to4dPoint() const
{
    return {x, y, z, 1};
}

// The far edges belong to the rectangle. There is no empty rectangle: extending keeps the origin inside.
class Zen3dRect {
public:
    constexpr Zen3dRect() = default;
    constexpr Zen3dRect(float x, float y, float w, float h) : x(x), y(y), w(w), h(h) {}
    friend constexpr bool operator==(const Zen3dRect&, const Zen3dRect&) = default;

    unsigned long contains(const float& px, const float& py) const;
    unsigned long contains(const Zen3dRect& r) const;
    Zen3dRect& extendBy(const float& px, const float& py);
    Zen3dRect& extendBy(const Zen3dRect& r);
    Zen3dRect& intersection(const Zen3dRect& r);  // without a common part the size becomes 0
    Zen3dRect square(unsigned long inside) const; // same centre; the longer side with 0, else the shorter

    float x = 0, y = 0, w = 0, h = 0;
};

// An axis-aligned box. There is no empty volume: to gather points, start with the first one and a size of 0.
class Zen3dVolume {
public:
    constexpr Zen3dVolume() = default;
    constexpr Zen3dVolume(const Zen3dPoint& origin, const Zen3dVector& size) : origin(origin), size(size) {}
    friend constexpr bool operator==(const Zen3dVolume&, const Zen3dVolume&) = default;

    constexpr Zen3dPoint corner() const { return origin + size; } // the far one

    unsigned long contains(const Zen3dPoint& p) const;
    unsigned long contains(const Zen3dVolume& v) const;
    Zen3dVolume& extendBy(const Zen3dVolume& v);
    Zen3dVolume& extendBy(const Zen3dPoint& p);

    // Eight mapped corners: the near face (x, y), (x, y+h), (x+w, y+h), (x+w, y) at z, then the same at z+d.
    void getVertex(Zen3dPoint* corners, const Zen3dMatrix& matrix) const;

    Zen3dPoint origin; // the corner of least coordinates
    Zen3dVector size;  // not negative
};

// The sides that Zen3dPlane tells apart.
enum ZenPlaneSide : unsigned long {
    ZenPositiveSide = 0x1000,
    ZenOnPlane = 0x2000,
    ZenNegativeSide = 0x4000,
    ZenPositiveToNegative = 0x8000,
    ZenNegativeToPositive = 0x10000
};

// The points with normal . p + d = 0; on the positive side the sum is above 0.
class Zen3dPlane {
public:
    constexpr Zen3dPlane() = default;               // holds every point, until built
    Zen3dPlane(const Zen3dVector& normal, float d); // the normal is scaled to length 1

    void build(const Zen3dPoint& p1, const Zen3dPoint& p2, const Zen3dPoint& p3); // counter-clockwise from above

    unsigned long whichSide(const Zen3dPoint& p) const;
    unsigned long whichSide(const Zen3dPoint& p, const Zen3dPoint& q) const; // of the segment from p to q

    // Where the segment from p to q crosses the plane. Returns the side of p, or ZenOnPlane when the segment does not
    // cross, and then writes nothing.
    unsigned long lineIntersection(Zen3dPoint& out, const Zen3dPoint& p, const Zen3dPoint& q) const;

    Zen3dVector normal;
    float d = 0;
};

// A transformation of column vectors, stored row by row; the translation is the last column.
class Zen3dMatrix {
public:
    explicit Zen3dMatrix(unsigned long identity = 1);                                   // all zeros with 0
    Zen3dMatrix(const float& m00, const float& m01, const float& m02, const float& m03, //
                const float& m10, const float& m11, const float& m12, const float& m13, //
                const float& m20, const float& m21, const float& m22, const float& m23, //
                const float& m30, const float& m31, const float& m32, const float& m33);
    explicit Zen3dMatrix(float* rows);
    void copy(float* rows);
    void print() const;

    // With compose 0 the new transformation replaces the present one, with 1 it follows the present one.
    Zen3dMatrix& rotateX(const double& degrees, const unsigned long compose);
    Zen3dMatrix& rotateY(const double& degrees, const unsigned long compose);
    Zen3dMatrix& rotateZ(const double& degrees, const unsigned long compose);
    Zen3dMatrix& rotate(const Zen3dPoint& from, const Zen3dPoint& to, const double& degrees,
                        const unsigned long compose); // about this direction through the origin
    Zen3dMatrix& translate(const float& tx, const float& ty, const float& tz, const unsigned long compose);
    Zen3dMatrix& scale(const float& sx, const float& sy, const float& sz, const unsigned long compose);

    // Scales about the centre, turns about X, Y and Z in this order, then moves.
    void build(const Zen3dPoint& centre, const Zen3dVector& translation, const double& ax, const double& ay,
               const double& az, const Zen3dVector& scale);

    // A point that would be divided by a w near 0 stays as it is.
    void apply(float& x, float& y, float& z) const;
    void apply(Zen3dPoint& p) const { apply(p.x, p.y, p.z); }
    void apply(Zen3dVector& v) const { apply(v.x, v.y, v.z); } // moved by the translation as well
    void apply(Zen4dPoint& p) const;                           // nothing is divided
    void apply(Zen3dVolume& volume) const;                     // the box around the eight mapped corners

    void transpose(Zen3dMatrix& out) const;
    void transpose(float* columns) const; // as OpenGL loads it

    unsigned long inverse(Zen3dMatrix& out) const; // 0, and nothing written, when there is none
    unsigned long inverse(Zen3dPoint& p) const;
    unsigned long inverse(Zen4dPoint& p) const;

    Zen3dMatrix multiply(const Zen3dMatrix& first) const { return *this * first; }
    Zen3dMatrix operator*(const Zen3dMatrix& first) const;
    Zen3dMatrix& operator*=(const Zen3dMatrix& first); // the argument acts first

    // The parts that build() would put together again, angles in degrees; 0 when the matrix cannot be split.
    unsigned long decompose(Zen3dVector& scale, Zen3dVector& shear, double& ax, double& ay, double& az,
                            Zen3dPoint& translation, Zen4dPoint& perspective) const;
    float det3() const; // of the linear part
    float det4() const;

    float m[4][4];

private:
    friend void ZenMapPoints(const Zen3dMatrix&, const Zen3dPoint*, Zen3dPoint*, std::size_t);

    bool isAffine() const; // the last row is nearly (0, 0, 0, 1)
};

inline Zen3dVolume& Zen3dVolume::extendBy(const Zen3dVolume& v)
{
    const Zen3dPoint far = corner(), other = v.corner();
    const Zen3dPoint least(std::min(origin.x, v.origin.x), std::min(origin.y, v.origin.y),
                           std::min(origin.z, v.origin.z));
    const Zen3dPoint most(std::max(far.x, other.x), std::max(far.y, other.y), std::max(far.z, other.z));
    return *this = Zen3dVolume(least, most - least);
}

inline Zen3dVolume& Zen3dVolume::extendBy(const Zen3dPoint& p)
{
    return extendBy(Zen3dVolume(p, Zen3dVector()));
}

inline bool Zen3dMatrix::isAffine() const
{
    constexpr double tiny = 1e-6;
    return std::fabs(m[3][0]) < tiny && std::fabs(m[3][1]) < tiny && std::fabs(m[3][2]) < tiny &&
           std::fabs(static_cast<double>(m[3][3]) - 1) < tiny;
}

inline void Zen3dMatrix::apply(float& x, float& y, float& z) const
{
    float tx = m[0][0] * x + m[0][1] * y + m[0][2] * z + m[0][3];
    float ty = m[1][0] * x + m[1][1] * y + m[1][2] * z + m[1][3];
    float tz = m[2][0] * x + m[2][1] * y + m[2][2] * z + m[2][3];
    if (!isAffine()) {
        const float w = m[3][0] * x + m[3][1] * y + m[3][2] * z + m[3][3];
        if (std::fabs(w) < 1e-6)
            return;
        tx /= w;
        ty /= w;
        tz /= w;
    }
    x = tx;
    y = ty;
    z = tz;
}
