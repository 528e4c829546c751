// The data limits of a group or transform: the box around the limit boxes of its visible children, each carried
// through the matrix. Under a rotation that can be more than the data cover.
#include <algorithm>
#include <array>
#include <cmath>
#include <limits>

#include "axes/object_transforms.h"
#include "bridges/dictionary_bridge.h"
#include "include/internal/plot_services.h"
#include "plot_objects/common/data_limits.h"

using gui_objects::Matrix4x4d;

namespace {

constexpr double realMax = std::numeric_limits<double>::max();
constexpr int spatialDimensions = 3, dimensions = 5;  // x, y and z, then colour and alpha

struct Extent {
    double low = realMax, high = -realMax;

    bool isEmpty() const { return !(low < realMax && high > -realMax); }  // also if it was never computed
    void extendTo(const Extent& other) {
        if (std::isfinite(other.high)) high = std::max(high, other.high);
        if (std::isfinite(other.low)) low = std::min(low, other.low);
    }
};
using Extents = std::array<Extent, dimensions>;

// The child keeps the neutral values that replace its infinite limits.
Extents normalisedLimitsOf(GObject_tag* child) {
    Extents extents;
    for (int d = 0; d < dimensions; ++d) {
        double &low = child->dataLimits.low(d), &high = child->dataLimits.high(d);
        if (std::isinf(low)) low = realMax;
        if (std::isinf(high)) high = -realMax;
        extents[d] = {low, high};
    }
    return extents;
}

// A matrix acts on axis coordinates, which are logarithms on log axes. An extent on both sides of zero has none there,
// and keeps its values.
class AxisCoordinates {
public:
    AxisCoordinates(GObject_tag* axes, const Extents& own) {
        for (int d = 0; d < spatialDimensions; ++d)
            if (axes && get_axis_scale(axes, d) == SCALE_LOG && !own[d].isEmpty())
                sign_[d] = own[d].low > 0 ? 1 : own[d].high < 0 ? -1 : 0;
    }
    double of(int d, double value) const { return sign_[d] ? sign_[d] * std::log10(sign_[d] * value) : value; }
    Extent valueAt(int d, double place) const {
        const double value = sign_[d] ? sign_[d] * std::pow(10, sign_[d] * place) : place;
        return {value, value};
    }

private:
    int sign_[spatialDimensions] = {};  // of the values on log axes; 0 on others
};

// An empty extent enters the corners as 0, so that it does not spoil the other dimensions.
Extents transformed(const Extents& own, const Matrix4x4d& matrix, GObject_tag* axes) {
    const AxisCoordinates coordinates(axes, own);
    const auto end = [&](int d, int isHigh) {
        return own[d].isEmpty() ? 0 : coordinates.of(d, isHigh ? own[d].high : own[d].low);
    };
    Extents box = own;
    std::fill_n(box.begin(), spatialDimensions, Extent());
    for (int corner = 0; corner < 8; ++corner) {
        const gui_objects::Point3d p = matrix.transform({end(0, corner & 1), end(1, corner & 2), end(2, corner & 4)});
        box[0].extendTo(coordinates.valueAt(0, p.x));
        box[1].extendTo(coordinates.valueAt(1, p.y));
        box[2].extendTo(coordinates.valueAt(2, p.z));
    }
    return box;
}

// A null matrix is the identity.
void accumulate(Extents& all, GObject_tag* child, const Matrix4x4d* matrix) {
    const Extents own = normalisedLimitsOf(child);
    const Extents box = matrix ? transformed(own, *matrix, get_parent_axes(child)) : own;
    for (int d = 0; d < dimensions; ++d)
        if (child->limitIncludes[d] && !own[d].isEmpty()) all[d].extendTo(box[d]);
}

// A side that has received nothing becomes infinite, which the axes skips.
void store(GObject_tag* group, const Extents& all) {
    DataLimits limits;
    for (int d = 0; d < dimensions; ++d) {
        const auto [low, high] = std::minmax(all[d].low, all[d].high);
        limits.low(d) = low == -realMax ? INFINITY : low;
        limits.high(d) = high == realMax ? INFINITY : high;
    }
    goSetLimitsBlock(group, limits.values);
}

// The cosine of pi / 2 is not exactly 0. A line that such a matrix turns would be a rounding wide, and its axes would
// show nothing wider.
Matrix4x4d withoutRoundings(const double* values) {
    constexpr double rounding = 16 * std::numeric_limits<double>::epsilon();
    std::array<double, 16> exact;
    std::copy_n(values, exact.size(), exact.begin());
    for (int row = 0; row < spatialDimensions; ++row) {
        const auto at = [&](int column) -> double& { return exact[4 * column + row]; };
        const double largest = std::max({std::abs(at(0)), std::abs(at(1)), std::abs(at(2))});
        for (int column = 0; column < spatialDimensions; ++column)
            if (std::abs(at(column)) < rounding * largest) at(column) = 0;
    }
    return Matrix4x4d(exact.data());
}

bool hasManyChildren(GObject_tag* parent) {
    constexpr int many = 16;
    GObject_tag* child = qv::firstChild(parent);
    for (int i = 1; child && i < many; ++i) child = qv::nextSibling(child);
    return child;
}

}  // namespace

bool computeOwnTransformedLimits(GObject_tag* group) {
    const bool neverHadChildren = !qv::firstChild(group) && std::isnan(group->dataLimits.low(0));
    if (qbdIsObjectBeingDeleted(group) || neverHadChildren) return false;
    std::optional<Matrix4x4d> matrix;
    if (const double* values = get_transform_matrix(group)) matrix = withoutRoundings(values);
    Extents all;
    qv::forEachChild(group, [&](GObject_tag* child) {
        if (child->visible) accumulate(all, child, matrix ? &*matrix : nullptr);
    });
    store(group, all);
    return true;
}

// The walk up the ancestors stops at a large group; otherwise changing each of its n children would take n * n steps.
// The limit pass of the axes computes every group anyway before it reads the group's limits.
void compute_transformed_limits(GObject_tag* group) {
    while (group && qv::axes::isGroup(group) && computeOwnTransformedLimits(group)) {
        group = ggo_parent(group);
        if (group && hasManyChildren(group)) return;
    }
}
