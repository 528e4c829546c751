// Maps data to pixels and back. A point that cannot be mapped is no error: both its coordinates become noPixel16.
#pragma once

#include <cmath>

#include "include/value_types.h"
#include "platform/geometry/matrix.h"
#include "platform/geometry/near_plane.h"

struct AxisRenderData;

constexpr int16_t noPixel16 = INT16_MIN;

// From the unit cube to pixels. A reversed axis counts from its other end.
struct NormToPixelInfo {
    const gui_objects::Matrix4x4d* normRender;
    bool reverse[3];
};
NormToPixelInfo normToPixelInfo(const AxisRenderData&);
// Either output may be null.
void gs_normalized_to_pixel(Spoint2* pixel, double* depth, const double* point, const NormToPixelInfo&);
// Maps the rows of an n-by-3 matrix. The caller frees the pixels (utMalloc) and the depths (dqCalloc). For another
// shape it warns, and both are null.
void gs_normalized3Dmatrix_to_pixel(const dqArray_tag* points, GObject_tag* axes, Spoint2** pixels, double** depths);

// A point behind the camera has no pixel.
void gs_data_to_pixel(const double* x, const double* y, const double* z, GObject_tag* axes, Real_point3* out, int n);

// One point for a depth; the nearer and the farther end of the pick ray for NaN.
struct PixelPlaces {
    Real_point3 near, far;
    int count;
};
PixelPlaces gs_pixel_to_axis_space(GObject_tag* axes, double x, double y, double depth);  // axis coordinates
PixelPlaces gs_pixel_to_data(GObject_tag* axes, double x, double y, double depth);

// Returns fractional rows of the figure's colormap for m-by-n colour data, row after row; noPixel16 where there is
// none. The caller frees the result (dqMalloc). `mapping` is a ColorDataMapping.
double* gs_cdata_to_colormap_index(const double* c, int m, int n, GObject_tag* axes, int mapping);
void gs_transform_to_view(const double* matrix, double* view);  // azimuth, elevation

namespace qv::axes {

struct ColorScale {
    double low, high;  // CLim
    int rows;          // of the colormap
    bool scaled;
    double rowOf(double c) const;
};

// Maps many data points with values that it fetches once. It does not run the update pass. Points behind the camera get
// the mirrored places that near_plane.h needs.
class DataToPixel {
public:
    static constexpr Real_point3 noPlace{noPixel16, noPixel16, 0};

    explicit DataToPixel(const AxisRenderData&);
    Real_point3 operator()(double x, double y, double z) const {
        if (!isPlain_) return mapAnyAxes(x, y, z);
        bool isFinite = (x - x) + (y - y) + (z - z) == 0;
        return isFinite ? place(x - offset_[0], y - offset_[1], z - offset_[2]) : noPlace;
    }

    bool isPerspective() const { return depthPerW_ != 0; }  // otherwise nothing lies behind the camera
    bool isBehindCamera(const Real_point3& p) const { return isPerspective() && gui_objects::isBehindCamera(p); }

    // Maps eight points with z = 0 at once, with the same result to the last bit. Returns false if it cannot.
    static constexpr int blockSize = 8;
    bool canMapBlocks() const { return isAffine_; }
    bool mapBlock(const double* x, const double* y, double* pixelX, double* pixelY) const {
        if (!isAffine_) return false;
        const double* m = matrix_;
        const double z = 0 - offset_[2], atX = z * m[8], atY = z * m[9];
        for (int i = 0; i < blockSize; ++i) {
            const double u = x[i] - offset_[0], v = y[i] - offset_[1];
            pixelX[i] = u * m[0] + v * m[4] + atX + m[12];
            pixelY[i] = u * m[1] + v * m[5] + atY + m[13];
        }
        return true;
    }

    // Whether, for z = 0, the pixel column depends only on x and the row only on y, both monotonically. Two corners of
    // a box of data then give its box of pixels.
    bool mapsAxesApart() const {
        const double* m = matrix_;
        return m[1] == 0 && m[4] == 0 && m[3] == 0 && m[7] == 0 && m[11] == 0 && m[15] == 1;
    }

private:
    enum class Side { linear, positive, negative, none };  // of zero, on which a log axis lies

    Real_point3 mapAnyAxes(double x, double y, double z) const;
    Real_point3 place(double x, double y, double z) const {  // of render coordinates
        const double* m = matrix_;
        double w = x * m[3] + y * m[7] + z * m[11] + m[15], depth = x * m[2] + y * m[6] + z * m[10] + m[14];
        if (isPerspective() && std::abs(depth) < gui_objects::nearestDepth) {
            // Beside the camera, where both are mostly rounding errors.
            depth = -gui_objects::nearestDepth;
            w = depth / depthPerW_;
        }
        if (w == 0) return noPlace;
        return {(x * m[0] + y * m[4] + z * m[8] + m[12]) / w, (x * m[1] + y * m[5] + z * m[9] + m[13]) / w, depth};
    }

    const double* matrix_;
    double scale_[3], offset_[3];
    Side side_[3];
    double depthPerW_ = 0;  // under perspective, where w is in proportion to the distance from the camera too
    bool isPlain_;          // three linear axes with a scale of 1
    bool isAffine_;         // and no perspective
};

}  // namespace qv::axes
