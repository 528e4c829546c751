// Points and 4-by-4 matrices.
#include "platform/geometry/matrix.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>
#include <utility>

namespace gui_objects {

double Vector3d::length() const { return std::hypot(x, y, z); }

InvalidAxisException::InvalidAxisException()
    : QException("ZEVRA:geometry:InvalidAxis", "The rotation axis must be finite and not zero.") {}

InvalidDataException::InvalidDataException()
    : QException("ZEVRA:geometry:InvalidData", "A face uses a vertex that does not exist.") {}

SineCosine sineCosineOfDegrees(double degrees) {
    // The remainder is exact and keeps the sign, so large multiples of 90 still reach the table
    // below.
    degrees = std::fmod(degrees, 360);
    double quarters = degrees / 90;
    if (quarters == std::trunc(quarters)) {
        static constexpr SineCosine exact[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
        // Adding 4 makes negative quarters valid indices: -90 degrees gives -1, then 3, the entry
        // with sine -1. A non-finite angle fails the comparison above and ends as NaN.
        return exact[static_cast<int>(quarters + 4) % 4];
    }
    double radians = degrees * std::numbers::pi / 180;
    return {std::sin(radians), std::cos(radians)};
}

Matrix4x4d::Matrix4x4d() : values_{1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1} {}

Matrix4x4d::Matrix4x4d(const double* sixteenValues) { std::copy_n(sixteenValues, 16, values_); }

// Each column of the product is this matrix applied to that column of b. The result is built apart
// from both operands, so a matrix can be multiplied by itself.
Matrix4x4d Matrix4x4d::operator*(const Matrix4x4d& b) const {
    Matrix4x4d product;
    for (int column = 0; column < 4; ++column) {
        const double* c = b.values_ + 4 * column;
        for (int row = 0; row < 4; ++row)
            product.values_[4 * column + row] =
                values_[row] * c[0] + values_[4 + row] * c[1] + values_[8 + row] * c[2] + values_[12 + row] * c[3];
    }
    return product;
}

namespace {

// Returns the power of two that scales the largest element of a row or column into [0.5, 1) without rounding.
int exponentOfLargest(const double* first, int stride) {
    // For a largest element of 5, frexp gives 0.625 times 2 to the power 3, so the callers scale
    // by -3. A row or column of zeros gives exponent 0 and stays as it is.
    double largest = 0;
    for (int i = 0; i < 4; ++i) largest = std::max(largest, std::abs(first[i * stride]));
    int exponent = 0;
    std::frexp(largest, &exponent);
    return exponent;
}

void scaleByPowerOfTwo(double* first, int stride, int exponent) {
    for (int i = 0; i < 4; ++i) first[i * stride] = std::ldexp(first[i * stride], exponent);
}

}  // namespace

// Gauss-Jordan elimination with row pivoting, done on a scaled copy. The steps that turn the copy
// into the identity turn the identity into the inverse. The member values are written only at the
// end, so each failing return leaves them unchanged.
bool Matrix4x4d::invert() {
    if (!std::all_of(values_, values_ + 16, [](double v) { return std::isfinite(v); })) return false;

    // Axes mix lengths of 1e-9 with depths of 1e9. Without scaling, a regular matrix would look singular.
    double a[16], inverse[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};
    int columnExponent[4], rowExponent[4];
    std::copy_n(values_, 16, a);
    for (int c = 0; c < 4; ++c) {
        columnExponent[c] = exponentOfLargest(a + 4 * c, 1);
        scaleByPowerOfTwo(a + 4 * c, 1, -columnExponent[c]);
    }
    // Rows are measured after the columns have been scaled, so the largest element of each nonzero
    // row ends in [0.5, 1). The pivot limit below relies on this common size.
    for (int r = 0; r < 4; ++r) {
        rowExponent[r] = exponentOfLargest(a + r, 4);
        scaleByPowerOfTwo(a + r, 4, -rowExponent[r]);
    }

    for (int k = 0; k < 4; ++k) {
        int pivot = k;
        for (int r = k + 1; r < 4; ++r)
            if (std::abs(a[4 * k + r]) > std::abs(a[4 * k + pivot])) pivot = r;
        // Elements are near 1 in size here, so a pivot of a few rounding errors means that the
        // column depends on the earlier ones.
        if (std::abs(a[4 * k + pivot]) < 4 * std::numeric_limits<double>::epsilon()) return false;
        for (int c = 0; c < 4; ++c) {
            std::swap(a[4 * c + k], a[4 * c + pivot]);
            std::swap(inverse[4 * c + k], inverse[4 * c + pivot]);
        }
        // Read before the loop, which overwrites the pivot itself. The same holds for the multiple
        // taken from each other row below.
        double factor = 1 / a[4 * k + k];
        for (int c = 0; c < 4; ++c) {
            a[4 * c + k] *= factor;
            inverse[4 * c + k] *= factor;
        }
        for (int r = 0; r < 4; ++r) {
            if (r == k) continue;
            double multiple = a[4 * k + r];
            for (int c = 0; c < 4; ++c) {
                a[4 * c + r] -= multiple * a[4 * c + k];
                inverse[4 * c + r] -= multiple * inverse[4 * c + k];
            }
        }
    }
    // Inverting swaps the roles: column exponents now apply to rows and row exponents to columns.
    // A diagonal element 8 has column exponent 4 and is scaled to 0.5; its inverse 2, scaled by
    // -4, gives 1/8.
    for (int i = 0; i < 4; ++i) scaleByPowerOfTwo(inverse + i, 4, -columnExponent[i]);
    for (int i = 0; i < 4; ++i) scaleByPowerOfTwo(inverse + 4 * i, 1, -rowExponent[i]);
    // Undoing the scaling can overflow even when the elimination succeeded.
    if (!std::all_of(inverse, inverse + 16, [](double v) { return std::isfinite(v); })) return false;
    std::copy_n(inverse, 16, values_);
    return true;
}

// Compares by value, so a negative zero still matches while a NaN does not.
bool Matrix4x4d::isIdentity() const { return std::equal(values_, values_ + 16, Matrix4x4d().values_); }

Point3d Matrix4x4d::transform(const Point3d& p) const {
    double out[4];
    for (int r = 0; r < 4; ++r)
        out[r] = values_[r] * p.x + values_[4 + r] * p.y + values_[8 + r] * p.z + values_[12 + r];
    // Affine matrices end here, without a division.
    if (out[3] == 1) return {out[0], out[1], out[2]};
    if (out[3] == 0) out[3] = std::numeric_limits<double>::quiet_NaN();
    return {out[0] / out[3], out[1] / out[3], out[2] / out[3]};
}

Matrix4x4d Matrix4x4d::createTranslation(double x, double y, double z) {
    Matrix4x4d m;
    m.values_[12] = x;
    m.values_[13] = y;
    m.values_[14] = z;
    return m;
}

Matrix4x4d Matrix4x4d::createScale(double x, double y, double z) {
    Matrix4x4d m;
    m.values_[0] = x;
    m.values_[5] = y;
    m.values_[10] = z;
    return m;
}

Matrix4x4d Matrix4x4d::createRotation(double degrees, double x, double y, double z) {
    // Dividing by the largest component first keeps the length of a very long or very short axis
    // accurate. The components are checked one by one because the maximum can miss a NaN.
    double largest = std::max({std::abs(x), std::abs(y), std::abs(z)});
    if (!std::isfinite(x) || !std::isfinite(y) || !std::isfinite(z) || largest == 0) throw InvalidAxisException();
    double length = Vector3d(x / largest, y / largest, z / largest).length();
    const double axis[3] = {x / largest / length, y / largest / length, z / largest / length};

    auto [sine, cosine] = sineCosineOfDegrees(degrees);
    Matrix4x4d m;
    // Column c is the image of unit vector c: its part along the axis times (1 - cosine), plus
    // cosine times itself, plus sine times the cross product of the axis with it. For 90 degrees
    // about z, column 0 becomes (0, 1, 0), so x turns to y.
    for (int c = 0; c < 3; ++c) {
        // Assigning replaces the ones of the identity, so the cosine has to be added to the
        // diagonal afterwards.
        for (int r = 0; r < 3; ++r) m.values_[4 * c + r] = axis[r] * axis[c] * (1 - cosine);
        m.values_[4 * c + c] += cosine;
        int next = (c + 1) % 3, last = (c + 2) % 3;
        m.values_[4 * c + next] += sine * axis[last];
        m.values_[4 * c + last] -= sine * axis[next];
    }
    return m;
}

}  // namespace gui_objects
