// The fields and properties that surfaces and patches share: the look of their faces, edges and markers.
#pragma once

#include <array>

#include "plot_objects/common/alpha_data.h"
#include "plot_objects/common/markers.h"
#include "plot_objects/common/pixel_points.h"
#include "plot_objects/common/shared_property_rows.h"

struct DrawnColors;  // internal/print_services.h

namespace qv::plot {

// The base of the private records of both classes.
struct MeshData {
    ColorSpecPtr edgeColor, faceColor, markerEdgeColor, markerFaceColor;
    AlphaSpec edgeAlpha = opaque, faceAlpha = opaque;
    double lineWidth = 0.5, markerSize = 6;  // points
    double faceOffsetFactor = 1.5, faceOffsetBias = 0.0001;
    int8_t lineStyle = LINE_SOLID, marker = MARKER_NONE;
    int8_t colorMapping = MAPPING_SCALED;
    AlphaMapping alphaMapping = AlphaMapping::scaled;
    bool smoothing = false;
    int drawnMargin = 0;  // pixels by which the last drawing widened the bounds
    TextPtr displayName;
    AnnotationSlot annotation;
};
// Returns null once the object is being destroyed.
inline MeshData* meshDataOf(const GObject_tag* mesh) { return static_cast<MeshData*>(mesh->privateData); }

inline int modeOf(const ColorSpecPtr& color) { return color ? color->mode : int(COLOR_NONE); }
inline bool hasEdges(const MeshData& mesh) {
    return modeOf(mesh.edgeColor) != COLOR_NONE && mesh.lineStyle != LINE_NONE;
}

inline bool usesAlphaMode(const MeshData& mesh, AlphaMode mode) {
    return mesh.faceAlpha.mode == mode || mesh.edgeAlpha.mode == mode;
}
bool markerColorsComeFromData(const MeshData&);  // also if Marker is "none"

// ---- Properties beside those of shared_property_rows.h ----

inline constexpr PropertyEnumEntry edgeAlphaWords[] = {word("flat", ALPHA_FLAT), word("interp", ALPHA_INTERP)};
inline constexpr PropertyEnumTable edgeAlphaTable = enumTable(edgeAlphaWords);

inline constexpr PropertyRow
    edgeAlpha =
        row<DataType::alphaSpec>("EdgeAlpha", field<&MeshData::edgeAlpha>).values(edgeAlphaTable).factory(&opaque),
    edgeColor =
        row<DataType::colorSpec>("EdgeColor", field<&MeshData::edgeColor>).values(edgeColorTable).factory(&blackSpec),
    colorMapping = row<DataType::enumeration>("CDataMapping", field<&MeshData::colorMapping>)
                       .values(colorMappingTable)
                       .factory(MAPPING_SCALED),
    alphaMapping = row<DataType::enumeration>("AlphaDataMapping", field<&MeshData::alphaMapping>)
                       .values(alphaMappingTable)
                       .factory(AlphaMapping::scaled),
    faceOffsetFactor = row<DataType::real>("FaceOffsetFactor", field<&MeshData::faceOffsetFactor>)
                           .factory(1.5)
                           .check(Matrix_to_Real_set_check_fcn)
                           .status(hidden),
    faceOffsetBias = row<DataType::real>("FaceOffsetBias", field<&MeshData::faceOffsetBias>)
                         .factory(0.0001)
                         .check(Matrix_to_Real_set_check_fcn)
                         .status(hidden),
    // It has no factory value, because the normals are computed when they are first read.
    vertexNormals =
        row<DataType::array>("VertexNormals")
            .get([](GObject_tag*object, const PropertyRecord*) { return PropertyValue(goGetVertexNormals(object)); })
            .set(goSetVertexNormals)
            .check(Matrix_to_numeric_set_check_fcn),
    normalMode = row<DataType::enumeration>("NormalMode", field<&GObject_tag::normalMode>)
                     .set(goSetNormalMode)
                     .values(modeTable)
                     .factory(MODE_AUTO)
                     .changedBy("VertexNormals");

void linkNormalMode(QBClass*);  // for the class's setUp: a set of VertexNormals turns NormalMode to manual

// ---- Helpers for listeners and drawing ----

// These free and allocate the four fixed colours in the colour table of the object's figure.
void releaseMeshFixedColors(GObject_tag*);
void allocateMeshFixedColors(GObject_tag*);
DrawnColors meshDrawnColors(GObject_tag*);
void meshAlphaChanged(GObject_tag*);  // updates Transparent from FaceAlpha, EdgeAlpha and LineSmoothing
// Returns true if the painters, which cannot draw true colours, have to draw the object.
bool isLeftToPainters(GObject_tag*);
MarkerLook meshMarkerLook(const MeshData&);  // without the colours of points
int meshDrawnMargin(GObject_tag*);
// Stores the bounds with a margin for markers and wide edges. Notifies listeners.
void storeMeshBounds(GObject_tag*, PixelPoints, bool reachBehindCamera);
void forgetAutomaticNormals(GObject_tag*);

}  // namespace qv::plot
