#pragma once

#include <zen/rounding.h>

#include <algorithm>
#include <cmath>
#include <concepts>
#include <limits>
#include <memory>

// The integer geometry of windows: x to the right, y downwards, one unit a pixel.

class Zen2dPoint {
public:
    constexpr Zen2dPoint() = default;
    constexpr Zen2dPoint(int x, int y) : x(x), y(y) {}
    friend constexpr bool operator==(const Zen2dPoint&, const Zen2dPoint&) = default;

    int x = 0, y = 0;
};

// The right and the bottom edge belong to the rectangle for contains(), but not for intersects(). A rectangle with a
// width of 0 is empty.
class Zen2dRect : public Zen2dPoint {
public:
    constexpr Zen2dRect() = default;
    constexpr Zen2dRect(int x, int y, unsigned int w, unsigned int h) : Zen2dPoint(x, y), w(w), h(h) {}
    template<std::integral Width, std::integral Height> // sizes below 0 become 0
    constexpr Zen2dRect(int x, int y, Width w, Height h) :
        Zen2dPoint(x, y), w(size(static_cast<long long>(w))), h(size(static_cast<long long>(h)))
    {
    }
    friend constexpr bool operator==(const Zen2dRect&, const Zen2dRect&) = default;

    constexpr int right() const { return static_cast<int>(static_cast<unsigned int>(x) + w); }
    constexpr int bottom() const { return static_cast<int>(static_cast<unsigned int>(y) + h); }

    // These three have no branches, which is faster. The int keeps clang++ from taking the & for a mistake.
    constexpr unsigned long contains(const Zen2dPoint& p) const
    {
        return int(x <= p.x) & (p.x <= right()) & (y <= p.y) & (p.y <= bottom());
    }
    constexpr unsigned long contains(const Zen2dRect& r) const
    {
        return int(x <= r.x) & (r.right() <= right()) & (y <= r.y) & (r.bottom() <= bottom());
    }
    constexpr unsigned long intersects(const Zen2dRect& r) const
    {
        return int(x < r.right()) & (r.x < right()) & (y < r.bottom()) & (r.y < bottom());
    }

    constexpr Zen2dRect grown(int margin) const // by the margin on each side, as far as coordinates go
    {
        const auto within = [](long long position) {
            constexpr long long least = std::numeric_limits<int>::min(), most = std::numeric_limits<int>::max();
            return static_cast<int>(std::clamp(position, least, most));
        };
        return between(within(0ll + x - margin), within(0ll + y - margin), within(0ll + right() + margin),
                       within(0ll + bottom() + margin));
    }

    Zen2dRect& intersection(const Zen2dRect& r); // keeps the common part; without one the size becomes 0
    Zen2dRect& extendBy(const Zen2dRect& r);     // without effect when r is empty; an empty rectangle becomes r
    Zen2dRect& extendBy(const Zen2dPoint& p);    // an empty rectangle also keeps its origin inside

    unsigned int w = 0, h = 0;

private:
    static constexpr unsigned int size(long long size) // a negative size that became an unsigned long is negative again
    {
        return static_cast<unsigned int>(std::clamp(size, 0ll, 0ll + std::numeric_limits<unsigned int>::max()));
    }

    // Sizes are computed without a sign, because the distance between the ends of the int range is no int.
    static constexpr Zen2dRect between(int left, int top, int right, int bottom)
    {
        return {left, top, static_cast<unsigned int>(right) - left, static_cast<unsigned int>(bottom) - top};
    }
};

// An affine transformation: x' = m11 x + m12 y + x0, y' = m21 x + m22 y + y0. Mapped coordinates are rounded to the
// nearest integer, halves away from zero.
class Zen2dMatrix {
public:
    Zen2dMatrix() = default; // the identity
    Zen2dMatrix(float m11, float m12, float m21, float m22, float x0, float y0);
    explicit Zen2dMatrix(const Zen2dPoint& translation);
    Zen2dMatrix(float sx, float sy, Zen2dPoint* fixed = nullptr); // scaling; the fixed point stays where it is
    // Turns by a little less. An exact quarter turn about (x, y) is Zen2dMatrix(0, -1, 1, 0, x + y, y - x).
    Zen2dMatrix(const Zen2dPoint& centre, float degrees);

    void setValues(float x0, float y0);
    void setValues(float m11, float m12, float m21, float m22);
    void setValues(float m11, float m12, float m21, float m22, float x0, float y0);
    void getValues(float& x0, float& y0) const;
    void getValues(float& m11, float& m12, float& m21, float& m22) const;
    void getValues(float& m11, float& m12, float& m21, float& m22, float& x0, float& y0) const;

    unsigned long isBad() const { return std::fabs(m_determinant) < kTiny; } // cannot be inverted
    unsigned long isIdentity() const
    {
        return m_onlyTranslates && std::fabs(m_x0 + m_shift.x) < kTiny && std::fabs(m_y0 + m_shift.y) < kTiny;
    }

    void apply(Zen2dPoint& p) const;
    void apply(Zen2dRect& r) const; // the box around the images of two opposite corners
    void deltaApply(Zen2dPoint& displacement) const;

    // Map back. A bad matrix is reported; the argument then stays as it is, and the result is 0.
    unsigned long inverse(Zen2dPoint& p) const;
    unsigned long inverse(Zen2dRect& r) const;

    void compose(const Zen2dMatrix& next); // this matrix acts first, then the next

    // Moves all mapped points by whole pixels. This comes after the rounding, so that no shape changes: for drawing a
    // part of a window somewhere else.
    void shift(const Zen2dPoint& pixels);
    unsigned long computeInverse(Zen2dMatrix& out) const;

private:
    static constexpr double kTiny = 1e-12;

    void updateFlags();
    Zen2dPoint mapBack(const Zen2dPoint& p) const;

    float m_11 = 1, m_12 = 0, m_21 = 0, m_22 = 1;
    float m_x0 = 0, m_y0 = 0;
    double m_determinant = 1;
    unsigned int m_onlyTranslates = 1;
    unsigned int m_keepsAxes = 1; // neither turns nor shears
    Zen2dPoint m_shift;
};

// A set of rectangles that may overlap, with the box around them: damaged and clipping areas.
class Zen2dRegion {
public:
    explicit Zen2dRegion(short capacity = kInline);
    explicit Zen2dRegion(const Zen2dRect& rect, short capacity = kInline);
    Zen2dRegion(const Zen2dRegion& other);
    ~Zen2dRegion();
    Zen2dRegion& operator=(const Zen2dRegion& other);

    const Zen2dRect& rectangle(unsigned short index) const { return slots()[index]; }
    unsigned short capacity() const { return m_capacity; }

    void extendBy(const Zen2dRect& rect); // merged into the first rectangle that it meets
    void append(const Zen2dRect& rect);   // always as one more rectangle
    unsigned long contains(const Zen2dPoint& p) const;
    unsigned long contains(const Zen2dRect& r) const; // whether a single rectangle holds all of r
    unsigned long intersects(const Zen2dRect& r) const;

    void intersection(const Zen2dRect& r); // rectangles outside stay, with size 0
    void apply(const Zen2dMatrix& matrix);
    void inverse(const Zen2dMatrix& matrix);
    void translate(long dx, long dy);
    void grow(long dw, long dh); // origins stay
    void grow();                 // one more slot

    Zen2dRect box;
    unsigned short count = 0; // write 0 to empty the region

private:
    static constexpr short kInline = 25;

    static std::unique_ptr<Zen2dRect[]> makeHeap(unsigned short capacity);
    template<class Change>
    void changeAll(Change change); // the rectangles, then the box

    Zen2dRect* slots() { return m_heap ? m_heap.get() : m_inline; }
    const Zen2dRect* slots() const { return m_heap ? m_heap.get() : m_inline; }
    Zen2dRect* end() { return slots() + count; }
    const Zen2dRect* end() const { return slots() + count; }

    unsigned short m_capacity;
    Zen2dRect m_inline[kInline];
    std::unique_ptr<Zen2dRect[]> m_heap; // in use once the capacity exceeds the inline slots
};

inline Zen2dRect& Zen2dRect::intersection(const Zen2dRect& r)
{
    const int left = std::max(x, r.x), top = std::max(y, r.y);
    return *this = between(left, top, std::max(left, std::min(right(), r.right())),
                           std::max(top, std::min(bottom(), r.bottom())));
}

inline Zen2dRect& Zen2dRect::extendBy(const Zen2dRect& r)
{
    if (r.w == 0)
        return *this;
    if (w == 0)
        return *this = r;
    return *this = between(std::min(x, r.x), std::min(y, r.y), std::max(right(), r.right()),
                           std::max(bottom(), r.bottom()));
}

inline Zen2dRect& Zen2dRect::extendBy(const Zen2dPoint& p)
{
    return *this = between(std::min(x, p.x), std::min(y, p.y), std::max(right(), p.x), std::max(bottom(), p.y));
}

inline void Zen2dMatrix::apply(Zen2dPoint& p) const
{
    const double x = p.x, y = p.y;
    if (m_keepsAxes) {
        p.x = ZenRound(m_11 * x + m_x0);
        p.y = ZenRound(m_22 * y + m_y0);
    } else {
        p.x = ZenRound(m_11 * x + m_12 * y + m_x0);
        p.y = ZenRound(m_21 * x + m_22 * y + m_y0);
    }
    if (m_shift != Zen2dPoint())
        p = {ZenTruncate(static_cast<double>(p.x) + m_shift.x), ZenTruncate(static_cast<double>(p.y) + m_shift.y)};
}

inline void Zen2dMatrix::apply(Zen2dRect& r) const
{
    Zen2dPoint corner(r.x, r.y), opposite(r.right(), r.bottom());
    apply(corner);
    apply(opposite);
    r = Zen2dRect(corner.x, corner.y, 0, 0).extendBy(opposite);
}

inline void Zen2dMatrix::deltaApply(Zen2dPoint& displacement) const
{
    if (m_onlyTranslates)
        return;
    const double x = displacement.x, y = displacement.y;
    displacement.x = ZenRound(m_keepsAxes ? m_11 * x : m_11 * x + m_12 * y);
    displacement.y = ZenRound(m_keepsAxes ? m_22 * y : m_21 * x + m_22 * y);
}

inline unsigned long Zen2dRegion::contains(const Zen2dPoint& p) const
{
    return count && box.contains(p) &&
           std::any_of(slots(), end(), [&](const Zen2dRect& own) { return own.contains(p); });
}

inline unsigned long Zen2dRegion::contains(const Zen2dRect& r) const
{
    return count && box.contains(r) &&
           std::any_of(slots(), end(), [&](const Zen2dRect& own) { return own.contains(r); });
}

inline unsigned long Zen2dRegion::intersects(const Zen2dRect& r) const
{
    return count && box.intersects(r) &&
           std::any_of(slots(), end(), [&](const Zen2dRect& own) { return own.intersects(r); });
}
