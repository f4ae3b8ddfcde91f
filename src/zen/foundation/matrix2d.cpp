/*
 * Holds a plane transform as four coefficients, an offset and a separate pixel shift, and can
 * combine it, invert it or map points back through it. Coefficients are set through setValues(),
 * which also refreshes the determinant and the flags that mapBack() depends on. The shift acts
 * after everything else; getValues() returns it added to the offset, and setting a new offset
 * clears it.
 */
#include <zen/geometry2d.h>
#include <zen/report.h>

#include <cstdint>

namespace {

// Messages name a matrix by the low half of its address.
unsigned int address(const Zen2dMatrix* matrix)
{
    return static_cast<unsigned int>(reinterpret_cast<std::uintptr_t>(matrix));
}

} // namespace

Zen2dMatrix::Zen2dMatrix(float m11, float m12, float m21, float m22, float x0, float y0)
{
    setValues(m11, m12, m21, m22, x0, y0);
}

Zen2dMatrix::Zen2dMatrix(const Zen2dPoint& translation) :
    m_x0(static_cast<float>(translation.x)), m_y0(static_cast<float>(translation.y))
{
}

Zen2dMatrix::Zen2dMatrix(float sx, float sy, Zen2dPoint* fixed)
{
    const Zen2dPoint still = fixed ? *fixed : Zen2dPoint();
    // The offset makes up for what the scale does to the fixed point: with sx 2 and a fixed x of
    // 10, x0 is 10 - 20 = -10, and 10 maps to 20 - 10 = 10 again.
    setValues(sx, 0, 0, sy, static_cast<float>(still.x - static_cast<double>(sx) * still.x),
              static_cast<float>(still.y - static_cast<double>(sy) * still.y));
}

Zen2dMatrix::Zen2dMatrix(const Zen2dPoint& centre, float degrees)
{
    // 3.14 instead of pi is on purpose: with pi, some turned coordinates would be a pixel away.
    const double radians = static_cast<float>(degrees * 3.14 / 180);
    const float cosine = static_cast<float>(std::cos(radians)), sine = static_cast<float>(std::sin(radians));
    const float x = static_cast<float>(centre.x), y = static_cast<float>(centre.y);
    // The offset cancels the movement of the centre: cosine * x - sine * y plus x0 gives x again,
    // and likewise for y.
    setValues(cosine, -sine, sine, cosine, x * (1 - cosine) + sine * y, y * (1 - cosine) - sine * x);
}

void Zen2dMatrix::setValues(float x0, float y0)
{
    m_x0 = x0;
    m_y0 = y0;
    m_shift = {};
}

void Zen2dMatrix::setValues(float m11, float m12, float m21, float m22)
{
    m_11 = m11;
    m_12 = m12;
    m_21 = m21;
    m_22 = m22;
    updateFlags();
}

void Zen2dMatrix::setValues(float m11, float m12, float m21, float m22, float x0, float y0)
{
    setValues(x0, y0);
    setValues(m11, m12, m21, m22);
}

void Zen2dMatrix::getValues(float& x0, float& y0) const
{
    x0 = m_x0 + static_cast<float>(m_shift.x);
    y0 = m_y0 + static_cast<float>(m_shift.y);
}

// Adds up the pixels apart from m_x0 and m_y0, which keep their exact values however often the
// matrix is shifted.
void Zen2dMatrix::shift(const Zen2dPoint& pixels)
{
    m_shift.x += pixels.x;
    m_shift.y += pixels.y;
}

void Zen2dMatrix::getValues(float& m11, float& m12, float& m21, float& m22) const
{
    m11 = m_11;
    m12 = m_12;
    m21 = m_21;
    m22 = m_22;
}

void Zen2dMatrix::getValues(float& m11, float& m12, float& m21, float& m22, float& x0, float& y0) const
{
    getValues(m11, m12, m21, m22);
    getValues(x0, y0);
}

// Must run after each change of a coefficient, or mapBack() would divide by an old determinant.
void Zen2dMatrix::updateFlags()
{
    constexpr double nearlyOne = 1e-4;
    m_determinant = m_11 * m_22 - m_12 * m_21;
    m_keepsAxes = std::fabs(m_12) < kTiny && std::fabs(m_21) < kTiny;
    // A scale of 1.00005 still counts as no scale, one of 1.001 does not.
    m_onlyTranslates = m_keepsAxes && std::fabs(m_11 - 1.0) < nearlyOne && std::fabs(m_22 - 1.0) < nearlyOne;
}

unsigned long Zen2dMatrix::inverse(Zen2dPoint& p) const
{
    if (isBad())
        return ZenError("Zen2dMatrix::inverse(Zen2dPoint&): bad transformer %x", address(this));
    p = mapBack(p);
    return 1;
}

unsigned long Zen2dMatrix::inverse(Zen2dRect& r) const
{
    if (isBad())
        return ZenError("Zen2dMatrix::inverse(Zen2dRect&): bad transformer %x", address(this));
    // The box starts without extent at one corner and grows to the other, because a mirroring
    // matrix exchanges the two.
    const Zen2dPoint corner = mapBack(r), opposite = mapBack({r.right(), r.bottom()});
    r = Zen2dRect(corner.x, corner.y, 0, 0).extendBy(opposite);
    return 1;
}

// The matrix must not be bad.
Zen2dPoint Zen2dMatrix::mapBack(const Zen2dPoint& p) const
{
    // Undoes the steps in reverse order: first the shift, then the offset, and the coefficients
    // last.
    const double dx = static_cast<float>(double(p.x) - m_shift.x) - m_x0;
    const double dy = static_cast<float>(double(p.y) - m_shift.y) - m_y0;
    // Ignores the tiny m_12 and m_21. With m_11 2, m_22 3 and a determinant of 6, a dx of 10 gives
    // 10 * 3 / 6 = 5, which is 10 / m_11.
    if (m_keepsAxes)
        return {ZenRound(dx * m_22 / m_determinant), ZenRound(dy * m_11 / m_determinant)};
    return {ZenRound((dx * m_22 - dy * m_12) / m_determinant), ZenRound((dy * m_11 - dx * m_21) / m_determinant)};
}

// The result acts like this matrix followed by `next`.
void Zen2dMatrix::compose(const Zen2dMatrix& next)
{
    // The copy is needed when `next` is this same matrix: setValues() clears m_shift, which is
    // read again at the end.
    const Zen2dMatrix n = next;
    float x0, y0;
    // Includes the old shift, which has to pass through the coefficients of `next`. Only the shift
    // of `next` stays separate.
    getValues(x0, y0);
    setValues(n.m_11 * m_11 + n.m_12 * m_21, n.m_11 * m_12 + n.m_12 * m_22, //
              n.m_21 * m_11 + n.m_22 * m_21, n.m_21 * m_12 + n.m_22 * m_22, //
              n.m_11 * x0 + n.m_12 * y0 + n.m_x0, n.m_21 * x0 + n.m_22 * y0 + n.m_y0);
    m_shift = n.m_shift;
}

unsigned long Zen2dMatrix::computeInverse(Zen2dMatrix& out) const
{
    if (isBad())
        return 0;
    const double determinant = 1 / m_determinant;
    const auto scaled = [=](double value) { return static_cast<float>(value * determinant); };
    const double m11 = m_11, m12 = m_12, m21 = m_21, m22 = m_22;
    float x0, y0;
    // The shift goes into the offset of the inverse, which has no shift of its own. With a scale
    // of 2 and an offset of 10, the inverse has 0.5 and -5, so 20 goes back to 5. All values are
    // read before `out` is written, so `out` may be this matrix.
    getValues(x0, y0);
    out.setValues(scaled(m22), scaled(-m12), scaled(-m21), scaled(m11), //
                  scaled(m12 * y0 - m22 * x0), scaled(m21 * x0 - m11 * y0));
    out.m_determinant = determinant; // more exact than that of the rounded coefficients
    return 1;
}
