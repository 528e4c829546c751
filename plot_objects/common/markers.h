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

    // What an edge colour of "auto" stands for: this one, or each point's own.
    const Color_tag* autoEdge = nullptr;
    bool autoEdgeIsFlat = false;

    // The second block of the transformed points. Points whose index is -1 were made by clipping and have no marker.
    enum class SecondBlock { dataIndices, colorRows } secondBlock = SecondBlock::colorRows;
    // Each point's own colour where it is not a row of the colour table. Empty: the second block has the rows.
    std::function<Triple(size_t point)> colorOfPoint = {};
};

// A class whose objects have markers says so with one of these in its module.
class MarkerRegistration {
public:
    using LookOf = MarkerLook(GObject_tag*);
    MarkerRegistration(const int* classId, LookOf*);
};

}  // namespace qv::plot

// Null without a colour; `flat` then tells whether each marker takes the colour of its own point.
const Color_tag* get_marker_face_colour(GObject_tag*, bool* flat);
const Color_tag* get_marker_edge_colour(GObject_tag*, bool* flat);

// Point (outer, inner) is number outer * innerCount + inner. mask: a byte for each point, 0 leaves its marker out; or
// null.
void draw_object_markers(GObject_tag*, TransformedData*, RenderBuffer*, int innerCount, int outerCount,
                         const uint8_t* mask);
