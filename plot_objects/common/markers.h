// Markers at the points of lines, patches and surfaces: their colours, and their drawing into the depth buffer.
// Windows draw markers themselves (wm_DrawMarkers).
#pragma once

#include <functional>

#include "include/internal/painters_records.h"
#include "include/render_buffer.h"
#include "object_model/redraw.h"

namespace qv::plot {

// How the markers of one object look. Pointers are borrowed from it.
struct MarkerLook {
    int marker = MARKER_NONE;
    double size = 6, lineWidth = 0.5;  // points
    const ColorSpec *face = nullptr, *edge = nullptr;

    // An edge colour of "auto" means this colour, or each point's own if the flag is set.
    const Color_tag* autoEdge = nullptr;
    bool autoEdgeIsFlat = false;

    // What the second block of the transformed points holds. A point whose index is noDataIndex has no marker.
    enum class SecondBlock { dataIndices, colorRows } secondBlock = SecondBlock::colorRows;
    // Returns a point's true colour. If it is empty, the colours are the colormap rows in the second block.
    std::function<Triple(size_t point)> colorOfPoint = {};
};

// Each class with markers defines one of these in its source file.
class MarkerRegistration {
public:
    using LookOf = MarkerLook(GObject_tag*);
    MarkerRegistration(const int* classId, LookOf*);
};

}  // namespace qv::plot

// These return null if there is no single colour. `flat` is then set if each marker takes the colour of its point.
const Color_tag* get_marker_face_colour(GObject_tag*, bool* flat);
const Color_tag* get_marker_edge_colour(GObject_tag*, bool* flat);

// Point (outer, inner) has the index outer * innerCount + inner. The mask is null or has a byte for each point, where
// 0 suppresses the marker.
void draw_object_markers(GObject_tag*, TransformedData*, RenderBuffer*, int innerCount, int outerCount,
                         const uint8_t* mask);
