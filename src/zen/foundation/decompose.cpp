#include <zen/geometry3d.h>

#include "foundation/angle3d.h"
#include "foundation/tiny3d.h"

#include <algorithm>
#include <cmath>

namespace {

bool isTiny(float value)
{
    return std::fabs(value) < kTiny;
}

// Scales a vector to a length of 1, unless it is 0, and returns its old length.
float normalise(Zen3dVector& v)
{
    const float length = v.length();
    if (length != 0)
        v = v * (1 / length);
    return length;
}

// Makes a vector perpendicular to a unit vector, and returns the length of the part that was taken away.
float straighten(Zen3dVector& v, const Zen3dVector& unit)
{
    const float along = unit.dot(v);
    v = v - unit * along;
    return along;
}

// Radians are rounded to single precision, as they are when a matrix is made from an angle.
double angle(double radians)
{
    return ZenToDegrees(static_cast<float>(radians));
}

double angle(double sine, double cosine)
{
    return angle(std::atan2(sine, cosine));
}

} // namespace

// Makes the three columns perpendicular unit vectors, one after the other. The lengths and the parts taken away are the
// scale and the shear; the columns that remain are a rotation.
unsigned long Zen3dMatrix::decompose(Zen3dVector& scale, Zen3dVector& shear, double& ax, double& ay, double& az,
                                     Zen3dPoint& translation, Zen4dPoint& perspective) const
{
    if (isTiny(m[3][3]))
        return 0;
    Zen3dMatrix affine = *this;
    for (float(&row)[4] : affine.m)
        for (float& entry : row)
            entry /= m[3][3];
    const Zen4dPoint last(affine.m[3][0], affine.m[3][1], affine.m[3][2], affine.m[3][3]);
    std::copy_n(Zen3dMatrix().m[3], 4, affine.m[3]);
    if (isTiny(affine.det4()))
        return 0;

    if (isTiny(last.x) && isTiny(last.y) && isTiny(last.z)) {
        perspective = Zen4dPoint(0, 0, 0, 0);
    } else {
        perspective = last;
        if (!affine.inverse(perspective))
            return 0;
    }
    translation = Zen3dPoint(affine.m[0][3], affine.m[1][3], affine.m[2][3]);

    Zen3dVector columns[3];
    for (int j = 0; j < 3; ++j)
        columns[j] = Zen3dVector(affine.m[0][j], affine.m[1][j], affine.m[2][j]);
    auto& [c0, c1, c2] = columns;
    Zen3dVector lengths, slants;
    lengths.x = normalise(c0);
    slants.x = straighten(c1, c0);
    lengths.y = normalise(c1);
    slants.x /= lengths.y;
    slants.y = straighten(c2, c0);
    slants.z = straighten(c2, c1);
    lengths.z = normalise(c2);
    slants.y /= lengths.z;
    slants.z /= lengths.z;
    if (c0.dot(c1.cross(c2)) < 0) {
        lengths = -lengths;
        for (Zen3dVector& column : columns)
            column = -column;
    }
    scale = lengths;
    shear = slants;

    ay = angle(std::asin(std::clamp<double>(-c0.z, -1, 1)));
    if (isTiny(c0.x) && isTiny(c0.y)) {
        // After a quarter turn about Y, turns about X and about Z are the same: all counts as a turn about X.
        ax = angle(-c2.y, c1.y);
        az = 0;
    } else {
        ax = angle(c1.z, c2.z);
        az = angle(c0.y, c0.x);
    }
    return 1;
}
