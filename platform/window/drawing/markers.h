// Markers in pixels: drawn into any target, or as masks for renderers that test depths. So they look the same
// everywhere.
#pragma once

#include <vector>

#include "platform/window/drawing/draw_target.h"

enum class MarkerPart { face, edge };

class MarkerDrawing {
public:
    MarkerDrawing(int marker, double size, double lineWidth);  // both in pixels

    bool has(MarkerPart) const;
    void draw(MarkerPart, DrawTarget&, int x, int y, const Paint&) const;
    int reach() const;  // pixels from the centre that it may cover

    // One byte for each pixel of an area around the centre, row by row, 1 where the part covers it.
    std::vector<uint8_t> mask(MarkerPart, const zkrect& area) const;

private:
    void drawArms(DrawTarget&, int x, int y, const Paint&) const;
    std::vector<Real_point3> outlineAt(int x, int y) const;

    int marker_;
    double size_;
    int half_, diagonal_;
    Stroke stroke_;
};
