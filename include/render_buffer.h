// The frame of the software Z-buffer renderer. Clients draw through the function pointers of the record, so
// that every call reaches the function installed at the moment. The records they pass are in render_records.h.
#pragma once

#include <cstdint>
#include <limits>

#include "include/export.h"
#include "include/render_records.h"
#include "platform/window/window_types.h"

struct Blending;
struct Bump_tag;
struct Colortable_tag;
struct RenderBuffer;
struct WinRec_tag;
struct WinSysBitData;

// The argument lists of the slots. The buffer comes first everywhere, the lighting records last.
template <class... Arguments>
using RenderSlot = void (*)(RenderBuffer*, Arguments...);
template <class... Arguments>
using LitRenderSlot = void (*)(RenderBuffer*, Arguments..., const LitPrimitiveGeometry*, const RenderMaterial*,
                               const RenderViewInfo*, const RenderLightList*);

template <class... Color>
using TriangleSlot = RenderSlot<const TriVertex*, const TriVertex*, const TriVertex*, Color...>;
template <class... Color>
using LitTriangleSlot = LitRenderSlot<const TriVertex*, const TriVertex*, const TriVertex*, Color...>;
template <class... ColorAndWidth>
using LineSlot = RenderSlot<const TriVertex*, const TriVertex*, ColorAndWidth...>;
template <class... ColorAndWidth>
using LitLineSlot = LitRenderSlot<const TriVertex*, const TriVertex*, ColorAndWidth...>;

// Corners 0 and 2 (exclusive) give the place; then rows, columns, data, data type, visible cells, x and y flip.
using ImageSlot = RenderSlot<const Spoint2*, int, int, const void*, int, const Real_rect*, int, int>;

using RgbPointer = const double*;  // red, green, blue, 0 to 1
using ColorIndex = double;         // row of the colour table from 0, fractions cut off
using LineWidth = int16_t;         // whole pixels; below 1 counts as 1

// Depths as the objects give them are in proportion to the distance from the camera. Under perspective they change
// unevenly over the screen, while a buffer interpolates evenly: a floor of one face would seem to lie farther away in
// its middle, and show what is under it. These change evenly, and keep the two given depths.
struct EvenDepths {
    double nearest, farthest;  // up to the nearest, which may be infinite, depths stay as they are
    double operator()(double depth) const {
        return depth > nearest ? nearest + farthest - nearest * farthest / depth : depth;
    }
    TriVertex operator()(const TriVertex& v) const { return {v.x, v.y, (*this)(v.z)}; }
};

constexpr EvenDepths unchangedDepths = {std::numeric_limits<double>::infinity(), 0};

struct RenderBuffer {
    int32_t width;  // also the length of a row: pixel (x, y) is element y * width + x
    int32_t height;
    int32_t capacity;                   // pixels allocated, at least width * height
    int32_t kind;                       // 3: 32-bit true colour with depth
    Colortable_tag* colorTable;         // the figure's
    _TrueColorPixelInfo_tag pixelInfo;  // valid from the first clearColor on
    double faceOffsetFactor;            // pushes faces back behind the lines that lie on them
    double faceOffsetBias;
    zkrect clipRect;        // set with RenderBufferSetClipRect
    zkrect containerClip;   // limits every clipRect; set with RenderBufferSetContainerClip
    WinRec_tag* window;     // where the frame goes; not owned
    EvenDepths evenDepths;  // of the axes being drawn; every slot applies them to the depths it is given
    double cornerShift;     // how far to the right and down faces are given: 0.5 if their corners are to be rounded
    int32_t meshIndex;      // of the mesh being drawn, among all of its axes

    RenderSlot<const zkrect*> blit;
    RenderSlot<> destroy;
    RenderSlot<RgbPointer> clearColor;
    RenderSlot<> clearDepth;
    RenderSlot<> resetLineStyle;
    RenderSlot<int32_t, int32_t> resize;  // width, height; both read 0 afterwards when memory ran out
    WinSysBitData* (*makeWinSysBitData)(RenderBuffer*, zkrect*);  // released with wm_FreeWinSysBitData
    uint32_t* (*getDepthBuffer)(RenderBuffer*);
    double (*getFaceOffsetFactor)(RenderBuffer*);
    RenderSlot<double> setFaceOffsetFactor;
    double (*getFaceOffsetBias)(RenderBuffer*);
    RenderSlot<double> setFaceOffsetBias;

    LitTriangleSlot<RgbPointer> drawLitTriangleFlat;
    LitTriangleSlot<ColorIndex> drawLitTriangleFlatIndex;
    LitTriangleSlot<const TriColorSet*> drawLitTriangleInterp;
    LitTriangleSlot<ColorIndex, ColorIndex, ColorIndex> drawLitTriangleInterpIndex;
    LitTriangleSlot<const TriTexCoords*, const TriTexture*> drawLitTriangleTexture;
    LitTriangleSlot<const TriTexCoords*, const IndexTexture*> drawLitTriangleTextureIndex;
    LitTriangleSlot<const LineStylePattern*, RgbPointer, RgbPointer> drawLitTriangleStyled;       // draws nothing
    LitTriangleSlot<const LineStylePattern*, ColorIndex, ColorIndex> drawLitTriangleStyledIndex;  // draws nothing
    TriangleSlot<RgbPointer> drawTriangleFlat;
    TriangleSlot<ColorIndex> drawTriangleFlatIndex;
    TriangleSlot<const TriColorSet*> drawTriangleInterp;
    TriangleSlot<ColorIndex, ColorIndex, ColorIndex> drawTriangleInterpIndex;
    TriangleSlot<const TriTexCoords*, const TriTexture*> drawTriangleTexture;
    TriangleSlot<const TriTexCoords*, const IndexTexture*> drawTriangleTextureIndex;
    TriangleSlot<const LineStylePattern*, RgbPointer, RgbPointer> drawTriangleStyled;  // draws nothing
    TriangleSlot<const LineStylePattern*, ColorIndex, ColorIndex> drawTriangleStyledIndex;

    LitLineSlot<RgbPointer, LineWidth> drawLitLineFlat;
    LitLineSlot<ColorIndex, LineWidth> drawLitLineFlatIndex;
    LitLineSlot<const TriColorSet*, LineWidth> drawLitLineInterp;
    LitLineSlot<ColorIndex, ColorIndex, LineWidth> drawLitLineInterpIndex;
    LitLineSlot<const LineTexCoords*, const TriTexture*, LineWidth> drawLitLineTexture;         // draws nothing
    LitLineSlot<const LineTexCoords*, const IndexTexture*, LineWidth> drawLitLineTextureIndex;  // draws nothing
    // The second colour of a styled line is never read and may be null.
    LitLineSlot<const LineStylePattern*, RgbPointer, RgbPointer, LineWidth> drawLitLineStyled;
    LitLineSlot<const LineStylePattern*, ColorIndex, ColorIndex, LineWidth> drawLitLineStyledIndex;
    LineSlot<RgbPointer, LineWidth> drawLineFlat;
    LineSlot<ColorIndex, LineWidth> drawLineFlatIndex;
    LineSlot<const TriColorSet*, LineWidth> drawLineInterp;
    LineSlot<ColorIndex, ColorIndex, LineWidth> drawLineInterpIndex;
    LineSlot<const LineTexCoords*, const TriTexture*, LineWidth> drawLineTexture;
    LineSlot<const LineTexCoords*, const IndexTexture*, LineWidth> drawLineTextureIndex;
    LineSlot<const LineStylePattern*, RgbPointer, RgbPointer, LineWidth> drawLineStyled;
    LineSlot<const LineStylePattern*, ColorIndex, ColorIndex, LineWidth> drawLineStyledIndex;

    RenderSlot<const TriVertex*, RgbPointer> drawPoint;
    RenderSlot<const TriVertex*, ColorIndex> drawPointIndex;
    RenderSlot<const TriVertex*, RgbPointer> drawPointInterp;
    RenderSlot<const TriVertex*, ColorIndex> drawPointInterpIndex;
    RenderSlot<const TriVertex*, Bump_tag*, RgbPointer> drawTextBitmap;  // the bitmap's own anchor lies on the vertex
    RenderSlot<const TriVertex*, Bump_tag*, ColorIndex> drawTextBitmapIndex;
    RenderSlot<const zkrect*, double, const uint8_t*, RgbPointer>
        fillPolygonMask;  // inclusive box, depth, a byte a pixel
    RenderSlot<const zkrect*, double, const uint8_t*, ColorIndex> fillPolygonMaskIndex;
    RenderSlot<const TriVertex*, double, RgbPointer, LineWidth> drawCircle;  // centre, radius
    RenderSlot<const TriVertex*, double, ColorIndex, LineWidth> drawCircleIndex;
    RenderSlot<const TriVertex*, double, double, RgbPointer>
        fillRing;  // centre, outer radius, inner: below 0 a full disc
    RenderSlot<const TriVertex*, double, double, ColorIndex> fillRingIndex;
    ImageSlot drawImageIndexed;
    ImageSlot drawImageTrueColor;

    Blending* blending;  // see render_blending.h; null: this buffer draws everything opaque

    uint32_t* colorBuffer;   // packed pixels in the window's own layout
    uint32_t* depthBuffer;   // smaller is nearer; 0x7fffffff after clearDepth
    int32_t* leftEdgeRows;   // scratch of the triangle being drawn, by row from its top: column where the span starts
    int32_t* rightEdgeRows;  // column where it ends, itself not drawn
};

// Null, after a warning, when the memory is not there. The colour table is borrowed; the owner sets `window`.
QV_EXPORT RenderBuffer* RenderBufferCreate(int32_t width, int32_t height, Colortable_tag* table);
QV_EXPORT void RenderBufferBlit(RenderBuffer* buffer);  // the whole frame to the window
