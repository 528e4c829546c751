#include "object_model/values/equality.h"

#include <cfloat>
#include <cmath>
#include <cstring>

namespace {

constexpr int mostElements = 31999, mostStrings = 63;  // limits of the capped comparisons

template <class T, class F>
bool areEqual(PropertyValue a, PropertyValue b, F&& same) {
    const T *x = a.as<const T>(), *y = b.as<const T>();
    return x && y ? same(*x, *y) : x == y;
}
template <class T>
bool haveSameBytes(PropertyValue a, PropertyValue b) {
    return areEqual<T>(a, b, [](const T& x, const T& y) { return std::memcmp(&x, &y, sizeof(T)) == 0; });
}
template <class Vector>
bool haveSameElements(PropertyValue a, PropertyValue b, int most) {
    return areEqual<Vector>(a, b, [most](const Vector& x, const Vector& y) {
        if (x.count != y.count || x.count > most) return false;
        return x.count <= 0 || std::memcmp(x.data, y.data, static_cast<size_t>(x.count) * sizeof *x.data) == 0;
    });
}
bool isSameColor(const Color_tag& a, const Color_tag& b) {
    return a.red == b.red && a.green == b.green && a.blue == b.blue;
}
bool isSameColorOrNone(const Color_tag* a, const Color_tag* b) { return a && b ? isSameColor(*a, *b) : a == b; }

bool isEmptyPlainArray(const dqArray_tag* a) {
    return dqHoldsNothing(a) && (dqHoldsNumbers(a) || dqIs(a, dqCHAR) || dqIs(a, dqLOGICAL));
}
// Compares only classes: cells recursively, while other arrays of the same class count as equal.
bool MatrixTree_isEqual(const dqArray_tag* a, const dqArray_tag* b) {
    if (!a || !b) return a == b || isEmptyPlainArray(a ? a : b);
    if (dqClassOf(a) != dqClassOf(b)) return false;
    if (dqClassOf(a) != dqCELL) return true;
    if (dqCount(a) != dqCount(b)) return false;
    for (int i = 0; i < dqCount(a); ++i)
        if (!MatrixTree_isEqual(dqCellAt(a, i), dqCellAt(b, i))) return false;
    return true;
}

}  // namespace

bool alwaysUnequal(PropertyValue, PropertyValue, PropertyRecord*) { return false; }
bool int_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) { return a.asInt() == b.asInt(); }
bool Real_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) { return a.d == b.d; }
bool Real_isNearlyEqual(PropertyValue a, PropertyValue b, PropertyRecord*) {
    return std::abs(a.d - b.d) <= std::abs(b.d) * DBL_EPSILON;
}

bool RealPair_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) {
    return areEqual<Real_point>(a, b,
                                [](const Real_point& x, const Real_point& y) { return x.x == y.x && x.y == y.y; });
}
bool Color_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) { return areEqual<Color_tag>(a, b, isSameColor); }
bool AlphaSpec_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) {
    return areEqual<AlphaSpec>(
        a, b, [](const AlphaSpec& x, const AlphaSpec& y) { return x.mode == y.mode && x.value == y.value; });
}
bool ColorSpec_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) {
    return areEqual<ColorSpec>(a, b, [](const ColorSpec& x, const ColorSpec& y) {
        return x.mode == y.mode && isSameColorOrNone(x.color, y.color);
    });
}
bool Real_point3List_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) {
    return areEqual<ColorList>(a, b, [](const ColorList& x, const ColorList& y) {
        if (x.count != y.count) return false;
        for (int i = 0; i < x.count; ++i)
            if (!isSameColorOrNone(x.colors[i], y.colors[i])) return false;
        return true;
    });
}

bool Real_pair_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) { return haveSameBytes<Real_point>(a, b); }
bool Real_point_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) { return haveSameBytes<Real_point>(a, b); }
bool Real_point3_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) { return haveSameBytes<Real_point3>(a, b); }
bool zevraRect_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) { return haveSameBytes<zevraRect>(a, b); }
bool Rect_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) { return haveSameBytes<zkrect>(a, b); }
bool Point_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) { return haveSameBytes<Point>(a, b); }

bool NReals_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) {
    return haveSameElements<NReals>(a, b, INT32_MAX);
}
bool NInts_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) {
    return haveSameElements<NInts>(a, b, INT32_MAX);
}
bool NReals_isEqualCapped(PropertyValue a, PropertyValue b, PropertyRecord*) {
    return haveSameElements<NReals>(a, b, mostElements);
}
bool NInts_isEqualCapped(PropertyValue a, PropertyValue b, PropertyRecord*) {
    return haveSameElements<NInts>(a, b, mostElements);
}

bool string_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) {
    return std::strcmp(a.p ? a.as<const char>() : "", b.p ? b.as<const char>() : "") == 0;
}
bool QCallback_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) {
    return CompareQCallback(a.as<const QCallback>(), b.as<const QCallback>());
}
bool NStrings_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) {
    return a.p == b.p || areEqual<NStrings>(a, b, [](const NStrings& x, const NStrings& y) { return x.equals(y); });
}
bool NStrings_isEqualCapped(PropertyValue a, PropertyValue b, PropertyRecord*) {
    return areEqual<NStrings>(
        a, b, [](const NStrings& x, const NStrings& y) { return x.getCount() <= mostStrings && x.equals(y); });
}

bool Matrix_isEqual(PropertyValue a, PropertyValue b, PropertyRecord*) {
    return areEqual<dqArray_tag>(
        a, b, [](const dqArray_tag& x, const dqArray_tag& y) { return dqAreMatricesEqualNanOptional(&x, &y, 0) == 1; });
}
bool Matrix_isEqualCapped(PropertyValue a, PropertyValue b, PropertyRecord* record) {
    return dqCount(a.as<dqArray_tag>()) <= mostElements && Matrix_isEqual(a, b, record);
}
bool CellMatrix_isEqual(PropertyValue a, PropertyValue b, PropertyRecord* record) {
    return Matrix_isEqual(a, b, record) && MatrixTree_isEqual(a.as<dqArray_tag>(), b.as<dqArray_tag>());
}
