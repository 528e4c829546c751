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

// The projected outline of one primitive, made by the object's GetSubobjPoly method with
// newTransformedPoints. The maker fills count, x, y and z; the depth sort fills the rest.
struct DepthSortPolygon {
    int32_t count;
    bool planeValid;
    bool invalid;       // has a point at noPixel
    double *x, *y, *z;  // one block; larger z is farther away
    double a, b, c, d;  // the plane a*x + b*y + c*z + d = 0
    double minX, maxX, minY, maxY, minZ, maxZ;
};
DepthSortPolygon* newTransformedPoints(int count);
void freeDepthSortPolygon(DepthSortPolygon*);

// Reorders the entries so that drawing them in array order paints each primitive after all that it hides.
// They come sorted: larger key first, then larger object index. Throws when memory runs out or the user
// interrupts.
void sortPaintersPrimitives(DepthSortEntry* entries, int count, ObjList* objects);

// If the outlines cross, returns -1 when a is in front of b and 1 when it is behind. Returns 2 if one lies within the
// other, and 0 if they do not overlap.
int comparePolygonDepth(const DepthSortPolygon* a, const DepthSortPolygon* b);
bool polygonInsidePolygon(const DepthSortPolygon* a, const DepthSortPolygon* b);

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
