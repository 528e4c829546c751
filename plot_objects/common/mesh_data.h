// What surfaces and patches have in common: how their faces, edges and markers look, and the properties that say so.
#pragma once

#include <array>

#include "plot_objects/common/alpha_data.h"
#include "plot_objects/common/markers.h"
#include "plot_objects/common/pixel_points.h"
#include "plot_objects/common/shared_property_rows.h"

namespace qv::plot {

// The private record of such an object begins with this one.
struct MeshData {
    ColorSpecPtr edgeColor, faceColor, markerEdgeColor, markerFaceColor;
    AlphaSpec edgeAlpha = opaque, faceAlpha = opaque;
    double lineWidth = 0.5, markerSize = 6;  // points
    double faceOffsetFactor = 1.5, faceOffsetBias = 0.0001;
    int8_t lineStyle = LINE_SOLID, marker = MARKER_NONE;
    int8_t colorMapping = MAPPING_SCALED, alphaMapping = 1;
    bool smoothing = false;
    int drawnMargin = 0;  // pixels by which the last drawing widened the bounds
    TextPtr displayName;
    AnnotationSlot annotation;
};
// Null once the object is going
inline MeshData* meshDataOf(const GObject_tag* mesh) { return static_cast<MeshData*>(mesh->privateData); }

inline int modeOf(const ColorSpecPtr& color) { return color ? color->mode : int(COLOR_NONE); }

inline bool usesAlphaMode(const MeshData& mesh, AlphaMode mode) {
    return mesh.faceAlpha.mode == mode || mesh.edgeAlpha.mode == mode;
}
bool markerColorsComeFromData(const MeshData&);  // whatever the Marker is

// ---- Properties beside those of shared_property_rows.h ----

inline constexpr PropertyEnumEntry edgeAlphaWords[] = {word("flat", 0), word("interp", 1)};
inline constexpr PropertyEnumTable edgeAlphaTable = enumTable(edgeAlphaWords);

inline constexpr PropertyRow
    edgeAlpha =
        row<DataType::alphaSpec>("EdgeAlpha", field<&MeshData::edgeAlpha>).values(edgeAlphaTable).factory(&opaque),
    edgeColor =
        row<DataType::colorSpec>("EdgeColor", field<&MeshData::edgeColor>).values(edgeColorTable).factory(&blackSpec),
    colorMapping =
        row<DataType::enumeration>("CDataMapping", field<&MeshData::colorMapping>).values(colorMappingTable).factory(1),
    alphaMapping = row<DataType::enumeration>("AlphaDataMapping", field<&MeshData::alphaMapping>)
                       .values(alphaMappingTable)
                       .factory(1),
    faceOffsetFactor = row<DataType::real>("FaceOffsetFactor", field<&MeshData::faceOffsetFactor>)
                           .factory(1.5)
                           .check(Matrix_to_Real_set_check_fcn)
                           .status(hidden),
    faceOffsetBias = row<DataType::real>("FaceOffsetBias", field<&MeshData::faceOffsetBias>)
                         .factory(0.0001)
                         .check(Matrix_to_Real_set_check_fcn)
                         .status(hidden),
    // Without a factory value: they are computed when somebody asks for them.
    vertexNormals =
        row<DataType::array>("VertexNormals")
            .get([](GObject_tag*object, const PropertyRecord*) { return PropertyValue(goGetVertexNormals(object)); })
            .set(goSetVertexNormals)
            .check(Matrix_to_numeric_set_check_fcn),
    normalMode = row<DataType::enumeration>("NormalMode", field<&GObject_tag::normalMode>)
                     .set(goSetNormalMode)
                     .values(modeTable)
                     .factory(1)
                     .comesLast();  // a set of normals changes it

void linkNormalMode(QBClass*);  // for the class's setUp: a set of VertexNormals turns NormalMode to manual

// ---- Behind properties and drawing ----

// Give up and take the places of the four fixed colours in the colour table of the object's figure.
void releaseMeshFixedColors(GObject_tag*);
void allocateMeshFixedColors(GObject_tag*);
void meshAlphaChanged(GObject_tag*);  // updates Transparent from FaceAlpha, EdgeAlpha and LineSmoothing
// Whether the painters, which cannot draw true colours, have to draw the object.
bool isLeftToPainters(GObject_tag*);
MarkerLook meshMarkerLook(const MeshData&);  // without the colours of points
int meshDrawnMargin(GObject_tag*);
void storeMeshBounds(GObject_tag*,
                     PixelPoints);  // with room for markers and wide edges; listeners are notified of them
void forgetAutomaticNormals(GObject_tag*);

}  // namespace qv::plot
