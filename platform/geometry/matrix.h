// Points, rectangles and 4-by-4 matrices of the geometry library.
#pragma once

#include "platform/core/exceptions.h"
#include "platform/window/window_types.h"

namespace gui_objects {

struct Point3d {
    double x = 0, y = 0, z = 0;

    Point3d() = default;
    Point3d(double x, double y, double z) : x(x), y(y), z(z) {}
    Point3d(const Real_point3& p) : x(p.x), y(p.y), z(p.z) {}
    double getX() const { return x; }
    double getY() const { return y; }
    double getZ() const { return z; }
};

struct Vector3d {
    double x = 0, y = 0, z = 0;

    Vector3d() = default;
    Vector3d(double x, double y, double z) : x(x), y(y), z(z) {}
    explicit Vector3d(const Point3d& p) : x(p.x), y(p.y), z(p.z) {}
    Vector3d operator-() const { return {-x, -y, -z}; }
    double length() const;  // without intermediate overflow or underflow
};

inline Vector3d operator-(const Point3d& a, const Point3d& b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }

struct Rectangle2i {
    int left = 0, top = 0, right = 0, bottom = 0;

    Rectangle2i() = default;
    Rectangle2i(const zkrect& r) : left(r.left), top(r.top), right(r.right), bottom(r.bottom) {}
    operator zkrect() const { return {top, left, bottom, right}; }
};

struct Rectangle2d {
    double left = 0, top = 0, right = 0, bottom = 0;
};

class InvalidAxisException : public Tavrin::QException {
public:
    InvalidAxisException();
};

class InvalidDataException : public Tavrin::QException {
public:
    InvalidDataException();
};

// Sixteen doubles column by column: element (row r, column c), from 0, is value 4c + r. The matrix acts on
// column vectors (x, y, z, 1), so a * b applies b first.
class Matrix4x4d {
public:
    Matrix4x4d();  // identity
    explicit Matrix4x4d(const double* sixteenValues);

    double* getPointer() { return values_; }
    const double* getPointer() const { return values_; }
    double get(int row, int column) const { return values_[4 * (column - 1) + row - 1]; }  // from 1

    Matrix4x4d operator*(const Matrix4x4d&) const;
    bool invert();            // in place; false and unchanged when singular
    bool isIdentity() const;  // exactly

    // Divided by the fourth component unless that is 1; all NaN when it is 0.
    Point3d transform(const Point3d&) const;

    static Matrix4x4d createTranslation(double x, double y, double z);
    static Matrix4x4d createScale(double x, double y, double z);
    // Counterclockwise seen from the tip of the axis. A zero or non-finite axis throws InvalidAxisException.
    static Matrix4x4d createRotation(double degrees, double x, double y, double z);

private:
    double values_[16];
};

// Exact (0, 1, -1) for whole multiples of 90 degrees.
struct SineCosine {
    double sine, cosine;
};
SineCosine sineCosineOfDegrees(double degrees);

}  // namespace gui_objects
