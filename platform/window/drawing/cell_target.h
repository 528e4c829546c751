// Pages take images as cells, because the programs that show a page enlarge them themselves, and polygons whose colour
// changes from corner to corner as they are.
#pragma once

#include "platform/window/drawing/draw_target.h"

struct ImageCells {
    int columns, rows;
    const uint32_t* colors;  // 0x00RRGGBB, row by row like the mask
    const uint8_t* mask;     // 0: transparent; null: no cell is
    Real_rect shown;         // the part that fills the destination, in cells
};

// A second interface of some DrawTargets.
class CellTarget {
public:
    virtual bool takesCells() const = 0;
    virtual void cells(const zkrect& at, const ImageCells&) = 0;
    // `rows` has the place in the colours at each corner.
    virtual void shadedPolygon(const Polygon2&, const double* rows, const std::vector<uint32_t>& colors) = 0;

protected:
    ~CellTarget() = default;
};

// Returns null for a target that wants pixels.
inline CellTarget* pageBehind(DrawTarget* target) {
    auto* page = dynamic_cast<CellTarget*>(target);
    return page && page->takesCells() ? page : nullptr;
}
