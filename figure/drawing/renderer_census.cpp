// What is in a figure, as far as it decides which engine can draw it.
#include <algorithm>

#include "figure/drawing/renderer.h"
#include "figure/object_values.h"
#include "include/internal/axes_services.h"

namespace {

// Named modes of FaceColor and EdgeColor; -1 is a colour.
enum ColorMode { noColor = 0, interpolated = 2, textured = 3 };
enum Lighting { unlit = 0, phong = 3 };

struct Lights {
    int count = 0;
    bool lightSomething = false;
};

int colorMode(GObject_tag* object, qv::ObjectValue& color) {
    const auto* spec = color.of(object).as<const ColorSpec>();
    return spec ? spec->mode : noColor;
}

void countMarkers(GObject_tag* object, FigureRenderCensus& census) {
    static qv::ObjectValue marker("Marker");
    if (marker.of(object).asInt() != MARKER_NONE) census.markerPrimitives += ggo_primitiveCount(object);
}

int verticesPerFace(GObject_tag* patch) {
    static qv::ObjectValue faces("Faces");
    const auto* value = faces.of(patch).as<const dqArray_tag>();
    return value ? dqGetN(value) : 0;
}

// Painting from back to front is enough for what is flat by itself: faces that are none, edges that are points.
struct Mesh {
    bool trivialFace = false, trivialEdge = false;
};

Mesh patchShape(GObject_tag* patch, FigureRenderCensus& census) {
    // Kept over all patches: one with larger faces also counts for those after it.
    census.largestFace = std::max(census.largestFace, verticesPerFace(patch));
    ++census.patches;
    return {census.largestFace <= 2, census.largestFace < 2};
}

void countMesh(GObject_tag* object, Mesh shape, FigureRenderCensus& census, Lights& lights) {
    static qv::ObjectValue faceColor("FaceColor"), edgeColor("EdgeColor");
    countMarkers(object, census);
    const int face = colorMode(object, faceColor), edge = colorMode(object, edgeColor);
    const bool faceOk = face == noColor || shape.trivialFace, edgeOk = edge == noColor || shape.trivialEdge;
    if (face == textured) ++census.textureMapped;
    if (faceOk && edgeOk) return;

    const bool blends = (!faceOk && (face == interpolated || face == textured)) || (!edgeOk && edge == interpolated);
    (blends ? census.interpolatedPrimitives : census.flatPrimitives) += ggo_primitiveCount(object);
    if ((faceOk || ggo_FaceLighting(object) == unlit) && (edgeOk || ggo_EdgeLighting(object) == unlit)) return;
    lights.lightSomething = true;
    if (ggo_FaceLighting(object) == phong || ggo_EdgeLighting(object) == phong) ++census.phongLit;
}

void countObject(GObject_tag* object, FigureRenderCensus& census, Lights& lights) {
    if (ggo_TrueColor(object)) {
        ++census.trueColorObjects;
        if (object->classId == IMAGE_object) ++census.trueColorImagesAndControls;
    }
    if (ggo_Transparent(object)) ++census.transparentObjects;
    if (object->classId == LIGHT_object)
        ++lights.count;
    else if (object->classId == IMAGE_object)
        ++census.images;
    else if (object->classId == LINE_object)
        countMarkers(object, census);
    else if (object->classId == PATCH_object)
        countMesh(object, patchShape(object, census), census, lights);
    else if (object->classId == SURFACE_object) {
        ++census.surfaces;
        countMesh(object, {}, census, lights);
    }
}

void countAxes(GObject_tag* axes, FigureRenderCensus& census);

// Of an axes or a container. What lies in an invisible group counts.
void countChildren(GObject_tag* parent, FigureRenderCensus& census, Lights& lights) {
    qv::forEachChild(parent, [&](GObject_tag* child) {
        if (child->classId == AXES_object) return countAxes(child, census);  // in a container it has its lights too
        countChildren(child, census, lights);
        if (ggo_visible(child) && ggo_includeRenderer(child)) countObject(child, census, lights);
    });
}

void countAxes(GObject_tag* axes, FigureRenderCensus& census) {
    ++census.axesAndContainers;
    for (int axis = 0; axis < 3; ++axis) census.logAxes += get_axis_scale(axes, axis) == SCALE_LOG;
    Lights lights;
    countChildren(axes, census, lights);
    const int inUse = lights.lightSomething ? lights.count : 0;
    census.lightsInUse += inUse;
    set_axis_light_count(axes, inUse);
}

bool showsSelection(const GObject_tag* object) { return ggo_selected(object) && ggo_selectionHighlight(object); }

void countUIObject(GObject_tag* object, FigureRenderCensus& census) {
    const int kind = object->classId;
    if (kind == UICONTROL_object || kind == UITABLE_object) {
        ++census.controls;
        census.selectedControls += showsSelection(object);
    }
    census.pushTools += kind == UIPUSHTOOL_object;
    census.toggleTools += kind == UITOGGLETOOL_object;
    if (!ggo_TrueColor(object)) return;
    ++census.trueColorObjects;
    ++census.trueColorImagesAndControls;
}
bool isUIObject(int kind) {
    const int* const kinds[] = {&UICONTROL_object,     &UITABLE_object,          &UIMENU_object,
                                &UICONTEXTMENU_object, &UIPUSHTOOL_object,       &UITOGGLETOOL_object,
                                &UISPLITTOOL_object,   &UITOGGLESPLITTOOL_object};
    return std::ranges::any_of(kinds, [&](const int* id) { return *id == kind; });
}

void countFigureChildren(GObject_tag* parent, FigureRenderCensus& census) {
    qv::forEachChild(parent, [&](GObject_tag* child) {
        if (child->classId == UITOOLBAR_object)
            countFigureChildren(child, census);
        else if (child->classId == AXES_object)
            countAxes(child, census);
        else if (isUIObject(child->classId))
            countUIObject(child, census);
        else if (utInstanceOf(UICONTAINER_object, child->classId)) {
            ++census.axesAndContainers;
            census.selectedControls += showsSelection(child);
            Lights unused;
            countChildren(child, census, unused);
        }
    });
}

}  // namespace

void censusFigureChildren(GObject_tag* figure, FigureRenderCensus& census) {
    countFigureChildren(figure, census);
    if (FigureWinClsData* data = figureWindowData(figure)) {
        data->lightsInUse = census.lightsInUse;
        data->trueColorDescendants = census.trueColorObjects + data->needsTrueColor;
    }
}
