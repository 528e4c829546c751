// Data to pixels and back, through the matrices of the axes.
#include "axes/mapping/data_mapping.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "axes/axes_data.h"
#include "axes/axis_render_data.h"
#include "axes/update_steps.h"
#include "platform/core/core.h"
#include "platform/core/saturate.h"
#include "platform/geometry/dataspace.h"

namespace {

// The lower limit is one above INT16_MIN, which is noPixel16, so a mapped point far outside is
// never taken for one without a pixel.
int16_t pixelCoordinate(double value) {
    return std::max<int16_t>(qv::saturate<int16_t>(std::floor(value), INT16_MAX), -INT16_MAX);
}

}  // namespace

// The result points into `data`, so it must not outlive it.
NormToPixelInfo normToPixelInfo(const AxisRenderData& data) {
    const int* direction = axesDataOf(data.axes).direction;
    return {&data.transforms.normRender,
            {direction[DIM_X] == DIRECTION_REVERSE, direction[DIM_Y] == DIRECTION_REVERSE,
             direction[DIM_Z] == DIRECTION_REVERSE}};
}

void gs_normalized_to_pixel(Spoint2* pixel, double* depth, const double* point, const NormToPixelInfo& info) {
    Spoint2 place{noPixel16, noPixel16};
    double z = 0;
    // A NaN or an infinity in one coordinate leaves the whole point at noPixel16 with depth 0.
    if (std::isfinite(point[0]) && std::isfinite(point[1]) && std::isfinite(point[2])) {
        double p[3];
        // On a reversed axis 0.25 becomes 0.75.
        for (int i = 0; i < 3; ++i) p[i] = info.reverse[i] ? 1 - point[i] : point[i];
        const double* m = info.normRender->getPointer();
        // The matrix is stored by columns, so row r takes every fourth element from m[r] on, and
        // m[12 + r] is its translation.
        auto row = [&](int r) { return p[0] * m[r] + p[1] * m[4 + r] + p[2] * m[8 + r] + m[12 + r]; };
        double w = row(3);
        place = {pixelCoordinate(row(0) / w), pixelCoordinate(row(1) / w)};
        // Unlike the pixel, the depth is not divided by w.
        z = row(2);
    }
    if (pixel) *pixel = place;
    if (depth) *depth = z;
}

void gs_normalized3Dmatrix_to_pixel(const dqArray_tag* points, GObject_tag* axes, Spoint2** pixels, double** depths) {
    *pixels = nullptr;
    if (depths) *depths = nullptr;
    const double* values = dqReals(points);
    if (dqGetN(points) != 3 || !values) {
        dqWarningMsgIdAndTxt("ZEVRA:qv:xform:Expected3ColumnVector", "%s",
                             "gs_normalized3Dmatrix_to_pixel:  Was not passed a three-column vector as required");
        return;
    }
    const size_t rows = dqRows(points);
    // At least one element is requested, so zero rows never ask for a block of zero bytes.
    auto* places = static_cast<Spoint2*>(utOutOfMemoryCheck(utMalloc(std::max<size_t>(rows, 1) * sizeof(Spoint2))));
    if (depths) *depths = static_cast<double*>(dqCalloc(std::max<size_t>(rows, 1), sizeof(double)));
    // Takes the render data as they stand: unlike gs_data_to_pixel, this function does not call
    // updateAxisRenderData.
    const NormToPixelInfo info = normToPixelInfo(*get_axis_render_data(axes));
    for (size_t i = 0; i < rows; ++i) {
        // The values lie column after column: with 4 rows, the point at i = 1 is made of values 1,
        // 5 and 9.
        const double point[3] = {values[i], values[rows + i], values[2 * rows + i]};
        gs_normalized_to_pixel(&places[i], depths ? &(*depths)[i] : nullptr, point, info);
    }
    *pixels = places;
}

namespace qv::axes {

// Rows count from 0. With limits 0 to 10 and 64 rows, 5 gives 32, while 10 gives 64 and is clamped
// to just below it, so that truncation yields row 63. Unscaled colours count from 1.
double ColorScale::rowOf(double c) const {
    if (rows < 1 || std::isnan(c)) return noPixel16;
    const double last = (1 - 0x1p-52) * rows;
    // An infinity skips the arithmetic and is clamped to the first or last row. If both limits are
    // equal, a value on them gives 0 times infinity, a NaN, and so has no row.
    double row = std::isinf(c) ? c : scaled ? (c - low) * (rows / (high - low)) : c - 1;
    return std::isnan(row) ? noPixel16 : std::clamp(row, 0.0, last);
}

// Keeps a pointer to the matrix but copies scales and offsets, so `data` must outlive this object
// and stay unchanged while it is used.
DataToPixel::DataToPixel(const AxisRenderData& data) : matrix_(data.transforms.render.getPointer()) {
    const int* scale = axesDataOf(data.axes).scale;
    if (axesDataOf(data.axes).projection == PROJECTION_PERSPECTIVE) depthPerW_ = data.transforms.viewPort.get(3, 3);
    isPlain_ = true;
    for (int i = 0; i < 3; ++i) {
        scale_[i] = data.transforms.renderScale[i];
        offset_[i] = data.transforms.renderOffset[i];
        const double* limits = data.renderLimits[i];
        // A log axis shows one side of zero only: limits 1 to 1000 are positive, -100 to -1
        // negative. Limits that touch or span zero give `none`, and then no point has a place.
        side_[i] = scale[i] != SCALE_LOG ? Side::linear
                   : limits[0] > 0       ? Side::positive
                   : limits[1] < 0       ? Side::negative
                                         : Side::none;
        isPlain_ = isPlain_ && side_[i] == Side::linear && scale_[i] == 1;
    }
    // With this last row w is 1 for every point, which lets mapBlock leave out the division.
    isAffine_ = isPlain_ && matrix_[3] == 0 && matrix_[7] == 0 && matrix_[11] == 0 && matrix_[15] == 1;
}

Real_point3 DataToPixel::mapAnyAxes(double x, double y, double z) const {
    double r[3] = {x, y, z};
    for (int i = 0; i < 3; ++i) {
        // On the negative side -100 becomes -2 and -1 becomes 0, which keeps the order of the
        // data. Zero, NaN and values of the other sign end at noPlace.
        if (side_[i] == Side::positive && r[i] > 0)
            r[i] = std::log10(r[i]);
        else if (side_[i] == Side::negative && r[i] < 0)
            r[i] = -std::log10(-r[i]);
        else if (side_[i] != Side::linear)
            return noPlace;
        if (!std::isfinite(r[i])) return noPlace;
        r[i] = r[i] / scale_[i] - offset_[i];
    }
    return place(r[0], r[1], r[2]);
}

}  // namespace qv::axes

void gs_data_to_pixel(const double* x, const double* y, const double* z, GObject_tag* axes, Real_point3* out, int n) {
    if (n < 1) return;
    // Must come before the construction of DataToPixel, which reads the render data once.
    updateAxisRenderData(axes);
    const qv::axes::DataToPixel toPixel(*get_axis_render_data(axes));
    for (int i = 0; i < n; ++i) {
        out[i] = toPixel(x[i], y[i], z ? z[i] : 0);
        // The mapping itself returns a mirrored place for such a point.
        if (toPixel.isBehindCamera(out[i])) out[i] = toPixel.noPlace;
    }
}

PixelPlaces gs_pixel_to_axis_space(GObject_tag* axes, double x, double y, double depth) {
    updateAxisRenderData(axes);
    const AxisRenderData& data = *get_axis_render_data(axes);
    const TransformBlock& transforms = data.transforms;
    auto pixelCentre = [](double v) {
        return std::max(qv::saturate<int>(v, INT32_MAX), -INT32_MAX) + (v < -INT32_MAX ? -0.5 : 0.5);
    };
    // Undoes the scale and offset of DataToPixel in reverse order. Logarithms remain.
    auto placeAt = [&](double z) {
        gui_objects::Point3d p = qv::axes::pixelToRenderCoordinates(transforms, pixelCentre(x), pixelCentre(y), z);
        const double *offset = transforms.renderOffset, *scale = transforms.renderScale;
        return Real_point3{(p.x + offset[0]) * scale[0], (p.y + offset[1]) * scale[1], (p.z + offset[2]) * scale[2]};
    };
    if (!std::isnan(depth)) {
        Real_point3 place = placeAt(depth);
        return {place, place, 1};
    }
    constexpr double margin = 100;              // the ray starts and ends outside the box
    constexpr double depthBehindAll = 1 << 24;  // where the whole box lies behind the camera
    qv::axes::DepthRange box = qv::axes::plotBoxDepths(data);
    double nearest = box.nearest - margin, farthest = box.farthest + margin;
    // The margin can move the near end to the camera or behind it, as when 50 becomes -50.
    if (axesDataOf(axes).projection == PROJECTION_PERSPECTIVE && nearest < gui_objects::nearestDepth) {
        nearest = 2 * gui_objects::nearestDepth;  // the ray begins at the camera
        farthest = std::max(farthest, depthBehindAll);
    }
    return {placeAt(nearest), placeAt(farthest), 2};
}

PixelPlaces gs_pixel_to_data(GObject_tag* axes, double x, double y, double depth) {
    PixelPlaces places = gs_pixel_to_axis_space(axes, x, y, depth);
    // gs_pixel_to_axis_space has just run the update pass, so the render data are current.
    const AxisRenderData& data = *get_axis_render_data(axes);
    const int* scale = axesDataOf(axes).scale;
    for (Real_point3* p : {&places.near, &places.far}) {
        double* coordinates[3] = {&p->x, &p->y, &p->z};
        for (int i = 0; i < 3; ++i)
            *coordinates[i] =
                gui_objects::valueAt(*coordinates[i], scale[i] == SCALE_LOG, !(data.renderLimits[i][0] > 0));
    }
    return places;
}

void gs_transform_to_view(const double* matrix, double* view) {
    double q[9], tau[3];
    for (int c = 0; c < 3; ++c) std::copy_n(matrix + 4 * c, 3, q + 3 * c);
    // Factoring out R removes scaling and shear from the axes, so that the angles can be read from
    // an orthonormal q.
    xzDgeqrf(3, 3, q, 3, tau);
    xzDorgqr(3, 3, 3, q, 3, tau);  // R has a positive diagonal, so a rotation returns its own view
    constexpr double degrees = 180 / std::numbers::pi;
    // Seen straight along z, both elements are 0 and the azimuth is undefined; 0 is chosen.
    view[0] = q[2] == 0 && q[5] == 0 ? 0 : std::atan2(q[2], -q[5]) * degrees;
    // Rounding can leave q[8] slightly beyond 1, where asin would return NaN. A value of 0.5 gives
    // 30 degrees.
    view[1] = std::asin(std::clamp(q[8], -1.0, 1.0)) * degrees;
}
