// What plot objects hand to the painter's renderer: sort entries and outlines of their primitives, and
// polygons to draw. The records are plain data that their owner may keep and refill; nothing here owns what
// it points at.
#pragma once

#include <cstdint>
#include <vector>

#include "platform/window/window_types.h"

struct GObject_tag;
struct TransformedData;

// A drawable object and the result of its Transform method.
struct ObjList {
    GObject_tag* object;
    TransformedData* transformedData;
    // Its primitives give the same pixels in any order, and are not compared with each other. For one object at most.
    bool isOrderFree = false;
};

// One primitive of an object: a face, a line segment, a marker, a text. Transform methods fill these.
struct DepthSortEntry {
    int32_t objectIndex;  // into the caller's array of ObjList
    double sortKey;       // largest pixel x
    int32_t subobject;    // which primitive of the object
};

constexpr double noPixel = -32768;  // a coordinate of a point that has no place on the screen

// Where a marker or label reaches, in pixels. All 0 for none.
struct MarkBox {
    double left, top, right, bottom;
};

// The projected outline of one primitive, made by the object's GetSubobjPoly method with newTransformedPoints: a face,
// or a line from one point to another. A single point is a marker or a label alone.
struct DepthSortPolygon {
    int32_t count;
    double *x, *y, *z;  // one block; larger z is farther away
    double width;       // of a line, in pixels; 0 for others
    MarkBox mark;       // of the marker or label at the first point

    // Found by findPolygonShape.
    bool invalid;  // has a point at noPixel, or nothing to draw
    bool isConvex;
    int turn;        // 1 or -1: the way round of a face; 0: it is seen from its edge and looks like a line
    double a, b, d;  // the plane z = a*x + b*y + d of a face
    double minX, maxX, minY, maxY, minZ, maxZ;
};
DepthSortPolygon* newTransformedPoints(int count);
void freeDepthSortPolygon(DepthSortPolygon*);
void findPolygonShape(DepthSortPolygon&, int projection);

// Returns -1 where a is in front of b, 1 where it is behind, 2 if both lie in one plane, and 0 if they do not overlap.
int comparePolygonDepth(const DepthSortPolygon* a, const DepthSortPolygon* b);
// Returns about how many pixels look wrong if two that overlap are drawn in the wrong order.
double pixelsAtStake(const DepthSortPolygon& a, const DepthSortPolygon& b);

// Reorders the entries, which come in the order of the objects, so that drawing them in array order paints each
// primitive after all that it hides. What lies in one plane keeps the order of flat drawing: the last object first.
// `projection` is an AxesProjection. Throws when memory runs out or the user interrupts.
void sortPaintersPrimitives(DepthSortEntry* entries, int count, ObjList* objects, int projection);

enum PaintersFaceKind { FACE_FLAT = 0, FACE_INTERPOLATED = 1, FACE_TEXTURE = 2 };
struct PaintersFace {
    int32_t kind = FACE_FLAT;
    Color_tag* color = nullptr;       // flat
    double* values = nullptr;         // interpolated: a row of the table for each vertex
    Colortable_tag* table = nullptr;  // interpolated and texture
    uint32_t textureRows = 0, textureColumns = 0;
    double textureCoordinates[6] = {};  // texture, for triangles: (column, row) of each vertex
    int32_t* texture = nullptr;         // rows of the table
};

enum PaintersEdgeKind { EDGE_ONE_COLOR = 0, EDGE_COLORS = 1, EDGE_INTERPOLATED = 2 };
struct PaintersEdges {
    int32_t kind = EDGE_ONE_COLOR;
    double lineWidth = 0.5;  // points
    int32_t lineType = LINE_SOLID;
    uint8_t* visible = nullptr;    // for each edge, that from vertex k to k + 1; null: all
    Color_tag* color = nullptr;    // one colour
    Color_tag** colors = nullptr;  // colours: for each edge; null hides it
    double* values = nullptr;      // interpolated: a row of the table for each vertex
    Colortable_tag* table = nullptr;
};

// The first member that is not null is used. A table row of noPixel, or a null colour, means no colour.
struct PaintersMarkerColors {
    Color_tag* color = nullptr;
    Color_tag** colors = nullptr;
    double* values = nullptr;
};
struct PaintersMarkers {
    double size = 6, lineWidth = 0.5;  // points
    int32_t insideAxesOnly = 0;        // leaves out markers whose vertex lies outside the plot box
    int32_t style = MARKER_NONE;
    PaintersMarkerColors* frame = nullptr;
    PaintersMarkerColors* fill = nullptr;
};

struct PaintersPolygon {
    int32_t count = 0;
    Spoint2* vertices = nullptr;
    uint8_t* markerFlags = nullptr;      // for each vertex, whether it has a marker; null: all
    PaintersFace* face = nullptr;        // null: no fill
    PaintersEdges* edges = nullptr;      // null: no edges
    PaintersMarkers* markers = nullptr;  // null: no markers
    uint8_t closed = 1;                  // the last vertex joins the first
};

// Clips to left <= x <= right, top <= y <= bottom. The caller's arrays are never written: wherever an array
// changes, the polygon gets a new one, which freeClippedPolygon or the caller (utFree) releases. It differs
// then from the array in `original`, a copy of the polygon and of its face, edge and marker records. Texture
// coordinates, two for each vertex, follow along when given.
// Here and below, `vertices` are exact places in pixels, which may lie beyond the 16 bits of the polygon's own. Null:
// the polygon has its own.
void clipPolygonToRect(PaintersPolygon* polygon, const PaintersPolygon* original, const Real_point3* vertices,
                       const zkrect* clip, std::vector<double>* textureCoordinates);
void freeClippedPolygon(PaintersPolygon* polygon, const PaintersPolygon* original);

// Both draw into the window of the object's figure, and leave the polygon as it was.
void paintClippedPolygon(PaintersPolygon* polygon, GObject_tag* object);
void clipAndPaintPolygon(PaintersPolygon* polygon, const Real_point3* vertices, const zkrect* clip,
                         GObject_tag* object);

// Markers are drawn whole, also where they reach over the plot box. This clips the window to the area in which the
// object is being drawn.
void clipForMarkers(WinRec*, GObject_tag* object);
