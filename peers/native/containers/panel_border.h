// A panel's border for the painters and for the Z-buffer. The numbers are indices into PanelBorder::points.
#pragma once

#include <initializer_list>

#include "include/panel_border.h"
#include "include/render_buffer.h"

namespace qv {

constexpr double farthestDepth = 2147483647;  // what the buffer is cleared to

// Moves each edge inwards. Edges that would cross meet instead, inside the rectangle.
zkrect shrunk(const zkrect&, int64_t top, int64_t bottom, int64_t sides);

}  // namespace qv

namespace uipanel {

class PaintersPanelBorder final : public PanelBorder {
public:
    PaintersPanelBorder(const zkrect& rect, WinRec* window) : PanelBorder(rect), window_(window) {}

    void drawOuterTopLeft() override { paint({0, 1, 2, 6, 5, 4}); }
    void drawOuterBottomRight() override { paint({2, 3, 0, 4, 7, 6}); }
    void drawInnerTopLeft() override { paint({4, 5, 6, 10, 9, 8}); }
    void drawInnerBottomRight() override { paint({6, 7, 4, 8, 11, 10}); }
    void fillBackground() override;
    void setColor(Color_tag*) override;

private:
    void paint(const std::array<size_t, 6>& corners);
    WinRec* window_;
};

class ZBufferPanelBorder final : public PanelBorder {
public:
    ZBufferPanelBorder(const zkrect& rect, RenderBuffer* buffer) : PanelBorder(rect), buffer_(buffer) {}

    void drawOuterTopLeft() override { draw({{0, 1, 4}, {4, 1, 5}, {1, 2, 5}, {5, 2, 6}}); }
    void drawOuterBottomRight() override { draw({{2, 3, 6}, {6, 3, 7}, {3, 0, 7}, {7, 0, 4}}); }
    void drawInnerTopLeft() override { draw({{4, 5, 8}, {8, 5, 9}, {5, 6, 9}, {9, 6, 10}}); }
    void drawInnerBottomRight() override { draw({{6, 7, 10}, {10, 7, 11}, {7, 4, 11}, {11, 4, 8}}); }
    void fillBackground() override { draw({{0, 1, 2}, {0, 2, 3}}); }
    void setColor(Color_tag* color) override { color_ = color; }

private:
    void draw(std::initializer_list<std::array<size_t, 3>> triangles);
    Color_tag* color_ = nullptr;
    RenderBuffer* buffer_;
};

}  // namespace uipanel
