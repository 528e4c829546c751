// Data to pixels and back. Points without a place are marked, never reported: (-32768, -32768, 0) in doubles,
// 0x8000 in 16-bit pixels.
#pragma once

#include "include/value_types.h"
#include "platform/geometry/matrix.h"

struct AxisRenderData;

constexpr int16_t noPixel16 = INT16_MIN;

// From the unit cube to pixels. A reversed axis counts from its other end.
struct NormToPixelInfo {
    const gui_objects::Matrix4x4d* normRender;
    bool reverse[3];
};
NormToPixelInfo normToPixelInfo(const AxisRenderData&);
// Either output may be null
void gs_normalized_to_pixel(Spoint2* pixel, double* depth, const double* point, const NormToPixelInfo&);
// n-by-3 matrix. The pixels come from utMalloc, the depths from dqCalloc; null for another matrix.
void gs_normalized3Dmatrix_to_pixel(const dqArray_tag* points, GObject_tag* axes, Spoint2** pixels, double** depths);

void gs_data_to_pixel(const double* x, const double* y, const double* z, GObject_tag* axes, Real_point3* out, int n);

// One point for a depth; the nearer and the farther end of the pick ray for NaN.
struct PixelPlaces {
    Real_point3 near, far;
    int count;
};
PixelPlaces gs_pixel_to_axis_space(GObject_tag* axes, double x, double y, double depth);  // axis coordinates
PixelPlaces gs_pixel_to_data(GObject_tag* axes, double x, double y, double depth);

// Fractional rows of the figure's colormap for m-by-n colour data, row after row; -32768 for none. dqMalloc.
// Mapping 1 is scaled, any other direct.
double* gs_cdata_to_colormap_index(const double* c, int m, int n, GObject_tag* axes, int mapping);
void gs_transform_to_view(const double* matrix, double* view);  // azimuth, elevation

namespace qv::axes {

struct ColorScale {
    double low, high;  // CLim
    int rows;          // of the colormap
    bool scaled;
    double rowOf(double c) const;
};

// What the mapping of data points needs, fetched once for many points. Reads the render data as they stand.
class DataToPixel {
public:
    explicit DataToPixel(const AxisRenderData&);
    Real_point3 operator()(double x, double y, double z) const {
        if (!isPlain_) return mapAnyAxes(x, y, z);
        bool isFinite = (x - x) + (y - y) + (z - z) == 0;
        return isFinite ? place(x - offset_[0], y - offset_[1], z - offset_[2]) : Real_point3{-32768, -32768, 0};
    }

    // Eight flat points at once, the same to the last bit. False where that is not possible.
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

    // Whether the column of a flat point follows from its x alone and the row from its y, both monotonically. Then the
    // corners of a box of data give its box of pixels.
    bool mapsAxesApart() const {
        const double* m = matrix_;
        return m[1] == 0 && m[4] == 0 && m[3] == 0 && m[7] == 0 && m[11] == 0 && m[15] == 1;
    }

private:
    enum class Side { linear, positive, negative, none };  // of zero, on which a log axis lies

    Real_point3 mapAnyAxes(double x, double y, double z) const;
    Real_point3 place(double x, double y, double z) const {  // of render coordinates
        const double* m = matrix_;
        double w = x * m[3] + y * m[7] + z * m[11] + m[15];
        if (w == 0) return {-32768, -32768, 0};
        return {(x * m[0] + y * m[4] + z * m[8] + m[12]) / w, (x * m[1] + y * m[5] + z * m[9] + m[13]) / w,
                x * m[2] + y * m[6] + z * m[10] + m[14]};
    }

    const double* matrix_;
    double scale_[3], offset_[3];
    Side side_[3];
    bool isPlain_;   // three linear axes with a scale of 1
    bool isAffine_;  // and no perspective
};

}  // namespace qv::axes
