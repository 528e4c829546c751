// Line data as the polyline that the painters draw: clipped, with breaks where points are missing, and for
// lines without markers no more points than the pixels can show.
#pragma once

#include "include/value_types.h"

struct PolylineBuffers {            // persistent blocks (dqMallocEx), owned by the caller and reused from draw to draw
    Real_point3* points = nullptr;  // x = noPixel16 separates runs of connected points
    int32_t* indices = nullptr;     // into the data, counted from `first`; -1 for breaks and clipped ends
};

// Returns the number of points, which is also the capacity of the buffers afterwards. z and clipRect may be
// null; `first` leading points are left out. bounds: lowest x and y, highest x and y.
int transformPointsToPixels(const double* x, const double* y, const double* z, GObject_tag* axes,
                            PolylineBuffers& buffers, int n, double bounds[4], const zkrect* clipRect, bool collapse,
                            int* capacity, int first);

namespace qv::axes {

// The same, with a given mapping.
class DataToPixel;
struct LineData {
    const double *x, *y, *z;
    int count;
};
int buildPixelPolyline(const LineData&, const DataToPixel&, PolylineBuffers&, double bounds[4], const zkrect* clipRect,
                       bool collapse, int* capacity);

}  // namespace qv::axes
