// Markers in pixels: drawn into any target, or as masks for renderers that test depths. So they look the same
// everywhere.
#pragma once

#include <vector>

#include "platform/window/drawing/draw_target.h"

enum class MarkerPart { face, edge };

struct MarkerMask {
    zkrect area = {};            // around the centre
    std::vector<uint8_t> bytes;  // row by row, 1 for each pixel that is covered

    size_t index(int x, int y) const { return size_t(y - area.top) * (area.right - area.left) + (x - area.left); }
};

class MarkerDrawing {
public:
    MarkerDrawing(int marker, double size, double lineWidth);  // both in pixels

    bool has(MarkerPart) const;
    void draw(MarkerPart, DrawTarget&, int x, int y, const Paint&) const;
    int reach() const;  // pixels from the centre that it may cover

    // What the part covers of an area around the centre. The mask is no larger than needed.
    MarkerMask mask(MarkerPart, const zkrect& area) const;

private:
    void drawArms(DrawTarget&, int x, int y, const Paint&) const;
    std::vector<Real_point3> outlineAt(int x, int y) const;

    int marker_;
    double size_;
    int half_, diagonal_;
    Stroke stroke_;
};
