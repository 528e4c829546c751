// Builds the polygon painter's records for the faces of patches and surfaces, and paints them into the window.
#pragma once

#include <optional>
#include <span>
#include <vector>

#include "include/internal/painters_records.h"
#include "plot_objects/common/mesh_data.h"

namespace qv::plot {

struct PaintedFace {
    PixelPoints corners;
    double* rows = nullptr;  // of the colormap, one for each corner; noPixel: none. Null: no corner has a colour
    std::optional<double> flatRow = {};     // for FaceColor "flat", if it is not that of the first corner
    const uint8_t* visibleEdges = nullptr;  // null: all
    uint8_t* markedCorners = nullptr;       // null: all
    bool isFilled = true;
    bool hasNeighbours = true;              // their dashes on common edges have to agree
    const PaintersFace* texture = nullptr;  // for FaceColor "texturemap"
};

class MeshPainter {
public:
    explicit MeshPainter(GObject_tag*);  // the object must be in a figure with a window
    MeshPainter(const MeshPainter&) = delete;

    const zkrect& clip() const { return clip_; }  // the plot box, or the figure if Clipping is off
    void paint(const PaintedFace&);

private:
    bool fill(const PaintedFace&);
    bool outline(const PaintedFace&);
    bool hideEdges(const PaintedFace&);
    void setRow(Color_tag&, double row) const;

    GObject_tag* object_;
    const MeshData& mesh_;
    WinRec* window_;
    Colortable_tag* table_;
    zkrect clip_, reach_;  // the second is where an edge may still be seen
    bool hasMarkers_ = false;

    // Filled anew for each face
    std::vector<Spoint2> corners_;
    PaintersFace face_;
    PaintersEdges edges_;
    PaintersMarkers markers_;
    PaintersMarkerColors frame_, inside_;
    bool frameIsFlat_ = false, insideIsFlat_ = false;
    Color_tag faceColor_ = {};
    std::vector<Color_tag> edgeColors_;
    std::vector<Color_tag*> edgeColorPointers_;
    std::vector<uint8_t> visibleEdges_;
};

}  // namespace qv::plot
