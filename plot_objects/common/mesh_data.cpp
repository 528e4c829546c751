/*
 * Derives from the shared mesh record what surfaces and patches need around drawing: their fixed
 * colours, marker look, transparency and pixel bounds. Releasing and allocating colours go through
 * the same list of four, so that one matches the other. Functions that dereference meshDataOf
 * without a test may not run once the object is being destroyed.
 */
#include "plot_objects/common/mesh_data.h"

#include "bridges/dictionary_bridge.h"
#include "figure/drawing/renderer.h"
#include "include/internal/figure_services.h"
#include "include/internal/print_services.h"
#include "plot_objects/common/fixed_colors.h"

namespace qv::plot {

void linkNormalMode(QBClass* dictionaryClass) {
    PropertyRecord* normals = qbdPropInfoRecord(dictionaryClass->getProperty("VertexNormals"));
    PropertyRecord* mode = qbdPropInfoRecord(dictionaryClass->getProperty("NormalMode"));
    normals->modeLink = mode;
    mode->reverseLink = normals;
}

namespace {

std::array<Color_tag*, 4> meshColorsOf(GObject_tag* object) {
    const MeshData* mesh = meshDataOf(object);
    // Gives four nulls, which are skipped, so both callers also work while the object is being
    // destroyed.
    if (!mesh) return {};
    return {colorIn(mesh->edgeColor.get()), colorIn(mesh->faceColor.get()), colorIn(mesh->markerEdgeColor.get()),
            colorIn(mesh->markerFaceColor.get())};
}

bool isOpaque(const AlphaSpec& alpha) { return alpha.mode == ALPHA_VALUE && alpha.value == 1; }

}  // namespace

void releaseMeshFixedColors(GObject_tag* object) { releaseColorPlaces(object, meshColorsOf(object)); }
void allocateMeshFixedColors(GObject_tag* object) { takeColorPlaces(object, meshColorsOf(object)); }

DrawnColors meshDrawnColors(GObject_tag* object) {
    const MeshData& mesh = *meshDataOf(object);
    // Any face mode but none counts as covering the ground, so the line colours matter only for a
    // mesh without faces.
    if (modeOf(mesh.faceColor) != COLOR_NONE) return {.coversGround = true};
    return {.lines = {colorIn(mesh.edgeColor.get()), colorIn(mesh.markerEdgeColor.get())}};
}

void meshAlphaChanged(GObject_tag* object) {
    if (const MeshData* mesh = meshDataOf(object))
        object->transparent = !isOpaque(mesh->faceAlpha) || !isOpaque(mesh->edgeAlpha) || mesh->smoothing;
}

bool isLeftToPainters(GObject_tag* object) {
    GObject_tag* figure = get_parent_figure(object);
    return figure && isBoundToPainters(figure);
}

bool markerColorsComeFromData(const MeshData& mesh) {
    const int frame = modeOf(mesh.markerEdgeColor), edges = modeOf(mesh.edgeColor);
    // A marker edge of auto takes the colour of the mesh edges, so with an EdgeColor of interp it
    // depends on the data as well.
    return modeOf(mesh.markerFaceColor) == COLOR_FLAT || frame == COLOR_FLAT ||
           (frame == COLOR_AUTO && (edges == COLOR_FLAT || edges == COLOR_INTERP));
}

MarkerLook meshMarkerLook(const MeshData& mesh) {
    const int edges = modeOf(mesh.edgeColor);
    return {.marker = mesh.marker,
            .size = mesh.markerSize,
            .lineWidth = mesh.lineWidth,
            .face = mesh.markerFaceColor.get(),
            .edge = mesh.markerEdgeColor.get(),
            .autoEdge = colorIn(mesh.edgeColor.get()),
            .autoEdgeIsFlat = edges == COLOR_FLAT || edges == COLOR_INTERP};
}

int meshDrawnMargin(GObject_tag* object) { return meshDataOf(object) ? meshDataOf(object)->drawnMargin : 0; }

void storeMeshBounds(GObject_tag* object, PixelPoints points, bool reachBehindCamera) {
    MeshData& mesh = *meshDataOf(object);
    const double pixelsPerPoint = wm_PixelsPerPoint(gf_window(get_parent_figure(object)));
    // With a marker of 6 points, edges of 2 points and 1.5 pixels per point, the margin is 9 + 1
    // for the marker plus 3 + 1 for the edges, 14 pixels. A point box of 100 to 200 then grows to
    // 86 to 215.5.
    double margin = mesh.marker == MARKER_NONE ? 0 : mesh.markerSize * pixelsPerPoint + 1;
    if (mesh.lineWidth > 1) margin += mesh.lineWidth * pixelsPerPoint + 1;
    mesh.drawnMargin = std::min(saturate<int>(margin), farthestPixel);

    double b[4];
    computePoint3ListBounds(points.data(), b, static_cast<int>(points.size()));
    constexpr double lastPixel = 1.5;  // 1 to include the last pixel, 0.5 because vertices are rounded
    const double grown[4] = {b[0] - margin, b[1] - margin, b[2] + margin + lastPixel, b[3] + margin + lastPixel};
    zkrect bounds = get_parent_figure(object)->bounds;  // a face beside the camera can cover all of it
    if (!reachBehindCamera) RealRect_to_Rect(&bounds, grown);
    sgo_bounds(object, &bounds);
}

void forgetAutomaticNormals(GObject_tag* object) {
    // Normals set by hand stay; automatic ones are dropped and computed again when they are next
    // read.
    if (object->normalMode == MODE_AUTO) goClearVertexNormals(object);
}

}  // namespace qv::plot
