/*
 * Builds, multiplies, inverts and applies 4 x 4 matrices for points taken as columns, so the right
 * factor of a product acts first. Turns, moves and scales each make a step matrix, which combine()
 * stores or multiplies onto the current one. The heavier loops work on a Row of four floats at
 * once, loaded from a matrix row, a matrix column or a point. Mapping a point back goes through
 * the full inverse, and ZenMapPoints() serves whole arrays.
 */
#include <zen/geometry3d.h>
#include <zen/report.h>

#include "foundation/angle3d.h"
#include "foundation/mapping3d.h"
#include "foundation/tiny3d.h"

#include <cmath>
#include <cstring>

namespace {

// Four floats that are computed at once. Each of them adds its terms in the order in which the code has them.
typedef float Row __attribute__((vector_size(16)));
// Chooses between two Rows, value by value: -1 takes the first and 0 the second.
typedef int Mask __attribute__((vector_size(16)));

// Reads four floats, so the caller must have that many there. Copying the bytes lets `values` have
// any alignment that a float may have.
Row load(const float* values)
{
    Row row;
    std::memcpy(&row, values, sizeof row);
    return row;
}

void store(const Row& row, float* values)
{
    std::memcpy(values, &row, sizeof row);
}

// Exchanges two rows without a branch, since the processor could not predict the condition.
void exchangeIf(bool condition, Row& a, Row& b)
{
    // The condition is spread over all four values: true gives 0 - 1 = -1 in each, false gives 0.
    const Mask exchanged = Mask{} - condition;
    const Row first = a;
    a = exchanged ? b : a;
    b = exchanged ? first : b;
}

struct Turn {
    explicit Turn(double degrees)
    {
        const double radians = ZenToRadians(degrees);
        sine = static_cast<float>(std::sin(radians));
        cosine = static_cast<float>(std::cos(radians));
    }

    float sine, cosine;
};

// With `compose` 0 the step replaces the matrix, otherwise it acts after the matrix.
Zen3dMatrix& combine(Zen3dMatrix& matrix, const Zen3dMatrix& step, unsigned long compose)
{
    // The step stands on the left because the right factor acts first. Returning the matrix lets
    // calls be chained, as build() does.
    return matrix = compose ? step * matrix : step;
}

// The determinant of the columns a, b and c of three rows.
float det3x3(const float* first, const float* second, const float* third, int a, int b, int c)
{
    // Expands along the first row. The free choice of columns lets det4() leave out one column at
    // a time.
    return first[a] * (second[b] * third[c] - third[b] * second[c]) -
           first[b] * (second[a] * third[c] - third[a] * second[c]) +
           first[c] * (second[a] * third[b] - third[a] * second[b]);
}

} // namespace

// With `identity` 0 all entries are 0, not only those beside the diagonal.
Zen3dMatrix::Zen3dMatrix(unsigned long identity)
{
    const float one = identity ? 1 : 0;
    for (int i = 0; i < 4; ++i)
        for (int j = 0; j < 4; ++j)
            m[i][j] = i == j ? one : 0;
}

Zen3dMatrix::Zen3dMatrix(const float& m00, const float& m01, const float& m02, const float& m03, //
                         const float& m10, const float& m11, const float& m12, const float& m13, //
                         const float& m20, const float& m21, const float& m22, const float& m23, //
                         const float& m30, const float& m31, const float& m32, const float& m33) :
    m{{m00, m01, m02, m03}, {m10, m11, m12, m13}, {m20, m21, m22, m23}, {m30, m31, m32, m33}}
{
}

Zen3dMatrix::Zen3dMatrix(float* rows)
{
    copy(rows);
}

void Zen3dMatrix::copy(float* rows)
{
    std::memmove(m, rows, sizeof m); // the rows may be those of this matrix
}

void Zen3dMatrix::print() const
{
    for (const float* row : m)
        ZenPrint("%f %f %f %f \n", row[0], row[1], row[2], row[3]);
    ZenPrint("\n");
}

Zen3dMatrix& Zen3dMatrix::rotateX(const double& degrees, const unsigned long compose)
{
    const Turn turn(degrees);
    const float c = turn.cosine, s = turn.sine;
    return combine(*this, Zen3dMatrix(1, 0, 0, 0, 0, c, -s, 0, 0, s, c, 0, 0, 0, 0, 1), compose);
}

Zen3dMatrix& Zen3dMatrix::rotateY(const double& degrees, const unsigned long compose)
{
    const Turn turn(degrees);
    const float c = turn.cosine, s = turn.sine;
    return combine(*this, Zen3dMatrix(c, 0, s, 0, 0, 1, 0, 0, -s, 0, c, 0, 0, 0, 0, 1), compose);
}

Zen3dMatrix& Zen3dMatrix::rotateZ(const double& degrees, const unsigned long compose)
{
    const Turn turn(degrees);
    const float c = turn.cosine, s = turn.sine;
    return combine(*this, Zen3dMatrix(c, -s, 0, 0, s, c, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1), compose);
}

// Only the direction from `from` to `to` counts: the matrix has no translation, so the axis runs
// through the origin. When the two points nearly coincide, an error is reported and the matrix
// stays as it was, even with `compose` 0.
Zen3dMatrix& Zen3dMatrix::rotate(const Zen3dPoint& from, const Zen3dPoint& to, const double& degrees,
                                 const unsigned long compose)
{
    const Zen3dVector direction = to - from;
    const float length = direction.length();
    if (length < kTiny) {
        ZenError("Zen3dMatrix::rotate : Bad axis.");
        return *this;
    }
    const float x = direction.x / length, y = direction.y / length, z = direction.z / length;
    const Turn turn(degrees);
    const float c = turn.cosine, s = turn.sine, t = 1 - c;
    // For the axis (0, 0, 1) this becomes the matrix of rotateZ(): x and y are 0, and the last
    // diagonal entry is t + c = 1.
    return combine(*this,
                   Zen3dMatrix(t * x * x + c, t * x * y - z * s, t * z * x + y * s, 0, //
                               t * x * y + z * s, t * y * y + c, t * y * z - x * s, 0, //
                               t * z * x - y * s, t * y * z + x * s, t * z * z + c, 0, //
                               0, 0, 0, 1),
                   compose);
}

Zen3dMatrix& Zen3dMatrix::translate(const float& tx, const float& ty, const float& tz, const unsigned long compose)
{
    return combine(*this, Zen3dMatrix(1, 0, 0, tx, 0, 1, 0, ty, 0, 0, 1, tz, 0, 0, 0, 1), compose);
}

Zen3dMatrix& Zen3dMatrix::scale(const float& sx, const float& sy, const float& sz, const unsigned long compose)
{
    return combine(*this, Zen3dMatrix(sx, 0, 0, 0, 0, sy, 0, 0, 0, 0, sz, 0, 0, 0, 0, 1), compose);
}

void Zen3dMatrix::build(const Zen3dPoint& centre, const Zen3dVector& translation, const double& ax, const double& ay,
                        const double& az, const Zen3dVector& scale)
{
    // The first turn replaces whatever the matrix held; the others act after it, in the order X,
    // Y, Z.
    rotateX(ax, 0).rotateY(ay, 1).rotateZ(az, 1);
    const Zen3dVector fixed(centre), target = translation + fixed;
    const float targets[3] = {target.x, target.y, target.z};
    for (int i = 0; i < 3; ++i) {
        float* row = m[i];
        // Scaling the columns makes the scale act before the turns, along the axes of the unturned
        // object.
        row[0] *= scale.x;
        row[1] *= scale.y;
        row[2] *= scale.z;
        // Chosen so that the centre lands on centre + translation. Without a turn, a centre at 10,
        // a scale of 2 and a translation of 5 give 15 - 20 = -5, and 10 maps to 20 - 5 = 15.
        row[3] = targets[i] - (row[0] * fixed.x + row[1] * fixed.y + row[2] * fixed.z);
    }
}

void Zen3dMatrix::apply(Zen4dPoint& p) const
{
    // The old coordinates are kept because each result needs all four of them while `p` is being
    // overwritten. Nothing is divided by w here.
    const float x = p.x, y = p.y, z = p.z, w = p.w;
    p.x = m[0][0] * x + m[0][1] * y + m[0][2] * z + m[0][3] * w;
    p.y = m[1][0] * x + m[1][1] * y + m[1][2] * z + m[1][3] * w;
    p.z = m[2][0] * x + m[2][1] * y + m[2][2] * z + m[2][3] * w;
    p.w = m[3][0] * x + m[3][1] * y + m[3][2] * z + m[3][3] * w;
}

// Adds one corner after the other, as extendBy() does, but all coordinates at once.
void Zen3dMatrix::apply(Zen3dVolume& volume) const
{
    Zen3dPoint corners[9]; // one more, because a row has four values
    volume.getVertex(corners, *this);
    Row least = load(&corners[0].x), size{};
    for (int i = 0; i < 8; ++i) {
        // The far side comes from the old `least`, so it must be computed before that changes.
        // With least 2, size 3 and a corner at 1, far is 5, least becomes 1 and size 4.
        const Row corner = load(&corners[i].x), far = least + size;
        const Row most = far < corner ? corner : far;
        least = corner < least ? corner : least;
        size = most - least;
    }
    // The fourth value of each Row belongs to the next corner and is dropped.
    volume = {{least[0], least[1], least[2]}, {size[0], size[1], size[2]}};
}

void Zen3dMatrix::transpose(Zen3dMatrix& out) const
{
    // The detour through an array allows `out` to be this matrix.
    float columns[16];
    transpose(columns);
    out.copy(columns);
}

// Writes 16 floats, one column after the other.
void Zen3dMatrix::transpose(float* columns) const
{
    for (int j = 0; j < 4; ++j)
        for (int i = 0; i < 4; ++i)
            *columns++ = m[i][j];
}

unsigned long Zen3dMatrix::inverse(Zen3dMatrix& out) const
{
    // The same steps turn the left half, this matrix, into the identity, and the right half, the identity, into the
    // inverse.
    Row left[4] = {load(m[0]), load(m[1]), load(m[2]), load(m[3])};
    Row right[4] = {{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}, {0, 0, 0, 1}};
#pragma GCC unroll 4 // makes each column a constant
    for (int column = 0; column < 4; ++column) {
        // The row with the largest entry is the pivot. A quarter turn leaves tiny numbers where it should leave 0, and
        // dividing by one of these would spoil the result.
        int pivot = column;
        for (int i = column + 1; i < 4; ++i)
            if (std::fabs(left[i][column]) > std::fabs(left[pivot][column]))
                pivot = i;
        // At most one row matches the pivot, and none when the pivot is already in place.
        for (int i = column + 1; i < 4; ++i) {
            exchangeIf(i == pivot, left[column], left[i]);
            exchangeIf(i == pivot, right[column], right[i]);
        }
        // Even the largest entry left in the column is 0, so there is no inverse. `out` has not
        // been touched yet.
        if (left[column][column] == 0)
            return 0;
        for (int i = column + 1; i < 4; ++i) {
            // Makes the entry below the pivot 0: with 4 under a pivot of 2 the factor is 2, and 4
            // - 2 * 2 = 0. The right half must take the same step.
            const float factor = left[i][column] / left[column][column];
            left[i] -= factor * left[column];
            right[i] -= factor * right[column];
        }
    }
    // The left half now has only zeros below its diagonal. Going upwards, each row takes away the
    // finished rows below it and is then divided by its pivot.
    for (int i = 3; i >= 0; --i) {
        for (int j = 3; j > i; --j)
            right[i] -= right[j] * left[i][j];
        right[i] *= 1 / left[i][i];
    }
    // Written only at the end, so `out` may be this matrix and keeps its old values on failure.
    for (int i = 0; i < 4; ++i)
        store(right[i], out.m[i]);
    return 1;
}

// Leaves `p` alone when there is no inverse. Each call inverts the matrix again, so for many
// points it is cheaper to invert once and map them with the result.
unsigned long Zen3dMatrix::inverse(Zen3dPoint& p) const
{
    Zen3dMatrix back;
    if (!inverse(back))
        return 0;
    back.apply(p);
    return 1;
}

unsigned long Zen3dMatrix::inverse(Zen4dPoint& p) const
{
    Zen3dMatrix back;
    if (!inverse(back))
        return 0;
    back.apply(p);
    return 1;
}

Zen3dMatrix Zen3dMatrix::operator*(const Zen3dMatrix& first) const
{
    // The suffix matters: a plain 0 would fit the constructor that takes a pointer just as well.
    Zen3dMatrix product(0ul);
    const Row r0 = load(first.m[0]), r1 = load(first.m[1]), r2 = load(first.m[2]), r3 = load(first.m[3]);
    // Each row of the product is the sum of the rows of `first`, weighted by the entries of this
    // matrix's row.
    for (int i = 0; i < 4; ++i)
        store(m[i][0] * r0 + m[i][1] * r1 + m[i][2] * r2 + m[i][3] * r3, product.m[i]);
    return product;
}

// `first` acts before the old matrix, not after it. The product is complete before it is assigned,
// so a matrix may be multiplied by itself.
Zen3dMatrix& Zen3dMatrix::operator*=(const Zen3dMatrix& first)
{
    return *this = *this * first;
}

float Zen3dMatrix::det3() const
{
    return det3x3(m[0], m[1], m[2], 0, 1, 2);
}

float Zen3dMatrix::det4() const
{
    // Expands along the top row with alternating signs; each smaller determinant leaves out the
    // column of its factor.
    return m[0][0] * det3x3(m[1], m[2], m[3], 1, 2, 3) - m[0][1] * det3x3(m[1], m[2], m[3], 0, 2, 3) +
           m[0][2] * det3x3(m[1], m[2], m[3], 0, 1, 3) - m[0][3] * det3x3(m[1], m[2], m[3], 0, 1, 2);
}

void ZenMapPoints(const Zen3dMatrix& matrix, const Zen3dPoint* from, Zen3dPoint* to, std::size_t count)
{
    float columns[16];
    // With the columns as Rows, a point is mapped by adding up columns weighted by x, y and z, and
    // `one` brings in the translation.
    matrix.transpose(columns);
    const Row x = load(columns), y = load(columns + 4), z = load(columns + 8), one = load(columns + 12);
    if (matrix.isAffine()) {
        for (std::size_t i = 0; i < count; ++i) {
            // The whole point is read before to[i] is written, which is why both arrays may be the
            // same.
            const Row mapped = x * from[i].x + y * from[i].y + z * from[i].z + one;
            to[i] = Zen3dPoint(mapped[0], mapped[1], mapped[2]);
        }
    } else {
        for (std::size_t i = 0; i < count; ++i) {
            const Row mapped = x * from[i].x + y * from[i].y + z * from[i].z + one;
            // Divides by w: (4, 6, 8, 2) becomes the point (2, 3, 4).
            const Row point = mapped / mapped[3];
            // Where w is nearly 0, the quotient is not used and the point is passed on unmapped.
            to[i] = std::fabs(mapped[3]) < kTiny ? from[i] : Zen3dPoint(point[0], point[1], point[2]);
        }
    }
}
