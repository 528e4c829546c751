// What images and rectangles share: both are upright rectangles of the window, drawn only in the plain 2-D view.
#pragma once

#include <algorithm>
#include <array>
#include <optional>

#include "include/internal/painters_records.h"
#include "object_model/redraw.h"

namespace qv::plot {

// Returns true if the object's axes is seen from straight above with y pointing up. May run listeners.
bool isSeenFromAbove(GObject_tag*);

// Two opposite corners in window pixels, each with its depth.
struct PixelCorners {
    Real_point3 first, last;

    double left() const { return std::min(first.x, last.x); }
    double right() const { return std::max(first.x, last.x); }
    double top() const { return std::min(first.y, last.y); }
    double bottom() const { return std::max(first.y, last.y); }
};

// Projects the corners (x[0], y[0]) and (x[1], y[1]). Returns nothing if one has no pixel, as on the wrong side of a
// log axis, or if a listener of the axes has deleted the object.
std::optional<PixelCorners> projectCorners(GObject_tag*, const double x[2], const double y[2]);

// The same for all four corners: (x[0], y[0]), (x[0], y[1]), (x[1], y[1]), (x[1], y[0]).
using PixelRing = std::array<Real_point3, 4>;
std::optional<PixelRing> projectRing(GObject_tag*, const double x[2], const double y[2]);

// The result of a Transform method: a copy of the points, which freeTransformedData releases.
TransformedData* newPixelPoints(std::span<const Real_point3>);

}  // namespace qv::plot
