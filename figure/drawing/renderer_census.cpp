// Counts the contents of a figure that decide which engine can draw it.
#include <algorithm>

#include "figure/drawing/renderer.h"
#include "figure/object_values.h"
#include "include/internal/axes_services.h"
#include "object_model/class_tests.h"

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

void countMarkers(GObject_tag* object, FigureCensus& census) {
    static qv::ObjectValue marker("Marker");
    if (marker.of(object).asInt() != MARKER_NONE) census.markerPrimitives += object->primitiveCount;
}

int verticesPerFace(GObject_tag* patch) {
    static qv::ObjectValue faces("Faces");
    const auto* value = faces.of(patch).as<const dqArray_tag>();
    return value ? dqGetN(value) : 0;
}

// Faces of at most two vertices and edges of a single one need no depth sorting.
struct Mesh {
    bool trivialFace = false, trivialEdge = false;
};

Mesh patchShape(GObject_tag* patch, FigureCensus& census) {
    // Kept over all patches: one with larger faces also counts for those after it.
    census.largestFace = std::max(census.largestFace, verticesPerFace(patch));
    ++census.patches;
    return {census.largestFace <= 2, census.largestFace < 2};
}

void countMesh(GObject_tag* object, Mesh shape, FigureCensus& census, Lights& lights) {
    static qv::ObjectValue faceColor("FaceColor"), edgeColor("EdgeColor");
    countMarkers(object, census);
    const int face = colorMode(object, faceColor), edge = colorMode(object, edgeColor);
    const bool faceOk = face == noColor || shape.trivialFace, edgeOk = edge == noColor || shape.trivialEdge;
    if (face == textured) ++census.textureMapped;
    if (faceOk && edgeOk) return;

    const bool blends = (!faceOk && (face == interpolated || face == textured)) || (!edgeOk && edge == interpolated);
    (blends ? census.interpolatedPrimitives : census.flatPrimitives) += object->primitiveCount;
    if ((faceOk || object->faceLighting == unlit) && (edgeOk || object->edgeLighting == unlit)) return;
    lights.lightSomething = true;
    if (object->faceLighting == phong || object->edgeLighting == phong) ++census.phongLit;
}

void countObject(GObject_tag* object, FigureCensus& census, Lights& lights) {
    if (object->trueColor) {
        ++census.trueColorObjects;
        if (object->classId == IMAGE_object) ++census.trueColorImagesAndControls;
    }
    if (object->transparent) ++census.transparentObjects;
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

constexpr double smoothFace = 5;  // costs as much as so many of one colour

// Those of its faces that an axes does not have to sort, or that is sorted quickly: seen from above, few faces hide
// each other. The rest stands for the time and memory that it takes to write them, which a million would use up.
double unsortedFaces(GObject_tag* axes, double faces, int smoothFaces) {
    constexpr double oneByOne = 0.998, fromAbove = 0.98;
    if (nextChildOrder(axes) == ORDER_BY_FACE) return get_axis_dimension(axes) == 2 ? fromAbove * faces : 0;
    const double shading = (smoothFace - 1) * smoothFaces;  // costs nothing in a flat plot, where many are one picture
    return shading + oneByOne * (faces - shading);
}

void countAxes(GObject_tag* axes, FigureCensus& census);

// The parent is an axes or a container. The children of an invisible group are counted.
void censusChildren(GObject_tag* parent, FigureCensus& census, Lights& lights) {
    qv::forEachChild(parent, [&](GObject_tag* child) {
        if (child->classId == AXES_object)
            return countAxes(child, census);  // an axes in a container has its own lights
        censusChildren(child, census, lights);
        if (child->visible && child->includeRenderer) countObject(child, census, lights);
    });
}

void countAxes(GObject_tag* axes, FigureCensus& census) {
    ++census.axesAndContainers;
    for (int axis = 0; axis < 3; ++axis) census.logAxes += get_axis_scale(axes, axis) == SCALE_LOG;
    Lights lights;
    const double before = census.facesToSort();
    const int smoothBefore = census.interpolatedPrimitives;
    censusChildren(axes, census, lights);
    if (const double faces = census.facesToSort() - before; faces > 0 && census.target == DrawnOn::page)
        census.unsortedFaces += unsortedFaces(axes, faces, census.interpolatedPrimitives - smoothBefore);
    const int inUse = lights.lightSomething ? lights.count : 0;
    census.lightsInUse += inUse;
    set_axis_light_count(axes, inUse);
}

bool showsSelection(const GObject_tag* object) { return object->selected && object->selectionHighlight; }

void countUIObject(GObject_tag* object, FigureCensus& census) {
    const int kind = object->classId;
    if (isControlOrTableClass(kind)) {
        ++census.controls;
        census.selectedControls += showsSelection(object);
    }
    census.pushTools += kind == UIPUSHTOOL_object;
    census.toggleTools += kind == UITOGGLETOOL_object;
    if (!object->trueColor) return;
    ++census.trueColorObjects;
    ++census.trueColorImagesAndControls;
}

void countFigureChildren(GObject_tag* parent, FigureCensus& census) {
    qv::forEachChild(parent, [&](GObject_tag* child) {
        if (child->classId == UITOOLBAR_object)
            countFigureChildren(child, census);
        else if (child->classId == AXES_object)
            countAxes(child, census);
        else if (isUIComponentObject(child))
            countUIObject(child, census);
        else if (isContainerObject(child)) {
            ++census.axesAndContainers;
            census.selectedControls += showsSelection(child);
            Lights unused;
            censusChildren(child, census, unused);
        }
    });
}

}  // namespace

double FigureCensus::facesToSort() const {
    return flatPrimitives + smoothFace * interpolatedPrimitives + 0.3 * markerPrimitives - unsortedFaces;
}

void censusFigureChildren(GObject_tag* figure, FigureCensus& census) {
    countFigureChildren(figure, census);
    sf_LightsInUse(figure, census.lightsInUse);
    sf_nTrueColorDescendants(figure, census.trueColorObjects);
}
