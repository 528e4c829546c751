/*
 * Draws the triangles and edges of a mesh into a depth buffer, picking for each the buffer
 * function that fits its colour, lighting and line style. The constructor resolves the object's
 * colours, modes, lights and depth cuts once, and the drawing methods mostly just read them. A
 * triangle or edge whose depths need it is cut into pieces first. Whole or cut, it ends in
 * drawPiece, which rewrites the shared blending record, and for faces the offset bias, before it
 * calls the buffer. Vertices have to be lit before they are drawn, because the pieces interpolate
 * what light() stored in them.
 */
#include "plot_objects/common/mesh_zbuffer_ops.h"

#include <algorithm>
#include <cmath>

#include "axes/axis_render_data.h"
#include "axes/properties/accessors.h"
#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/internal/render_services.h"
#include "plot_objects/common/fixed_colors.h"
#include "plot_objects/common/polygon_mask.h"
#include "plot_objects/common/render_buffer_state.h"

namespace qv::plot {
namespace {

// Returns a copy, because faces and edges may ask for different lighting modes while the axes have
// one material.
RenderMaterial materialWith(GObject_tag* axes, int lightingMode) {
    RenderMaterial material = *get_axis_render_material(axes);
    material.lightingMode = lightingMode;
    return material;
}

double depthOf(const MeshVertex& v) { return v.at.z; }

// The last value tells whether the look varies within one face or edge, by lighting, colour,
// texture or alpha. The comparison with flat relies on the modes that vary within a face being
// numbered above it. Without a buffer the nearest even depth is infinite.
DepthCuts cutsFor(GObject_tag* object, const RenderBuffer* buffer, bool reachesBehindCamera, int colorMode,
                  const AlphaSpec& alpha, int lightingMode) {
    GObject_tag* axes = get_parent_axes(object);
    const bool isLit = get_axis_render_lights(axes)->count > 0 && lightingMode > RenderMaterial::flat;
    const bool changes = isLit || colorMode == COLOR_INTERP || colorMode == COLOR_TEXTURE || alpha.mode == ALPHA_INTERP;
    return {*get_axis_render_data(axes), reachesBehindCamera, buffer ? buffer->evenDepths.nearest : INFINITY, changes};
}

// Makes the vertex where the line from a to b crosses a depth. The position comes from the
// crossing itself, the rest is interpolated linearly: with part = 0.25, alphas of 0.2 and 0.6 give
// 0.3.
MeshVertex vertexBetween(const MeshVertex& a, const MeshVertex& b, double depth) {
    const auto placeOf = [](const MeshVertex& v) { return Real_point3{v.at.x, v.at.y, v.at.z}; };
    const gui_objects::DepthCrossing crossing(placeOf(a), placeOf(b), depth);
    const auto way = [&crossing](double from, double to) { return from + (to - from) * crossing.part; };
    MeshVertex v = a;
    v.at = {crossing.at.x, crossing.at.y, crossing.at.z};
    v.texel = {way(a.texel.u, b.texel.u), way(a.texel.v, b.texel.v)};
    v.alpha = static_cast<float>(way(a.alpha, b.alpha));
    // The lit colour is interpolated as well, so the pieces of a face that is lit at its vertices
    // need no shading of their own. Normals are not brought back to unit length.
    for (Triple MeshVertex::*triple : {&MeshVertex::color, &MeshVertex::place, &MeshVertex::normal, &MeshVertex::lit})
        std::ranges::transform(a.*triple, b.*triple, (v.*triple).begin(), way);
    return v;
}

}  // namespace

void prepareBufferForMesh(GObject_tag* object, RenderBuffer* buffer, RenderBufferState& state) {
    const MeshData& mesh = *meshDataOf(object);
    buffer->resetLineStyle(buffer);
    // Of two meshes in one plane the later is seen. If their coordinates were rounded, they differ by a little more
    // than nothing, so each mesh is pushed back a little less than those before it. The steps shrink, because there may
    // be thousands of meshes.
    const double factor = mesh.faceOffsetFactor * (0.9 + 2.0 / (20 + buffer->meshIndex));
    // A mesh index of 0 gives the full faceOffsetFactor (0.9 + 2 / 20 = 1), an index of 20 gives
    // 0.95 of it, and the share approaches 0.9 as the index grows.
    state.setFaceOffset(factor, mesh.faceOffsetBias);
    RenderBufferSetClipRect(buffer, object->clipping ? get_axis_smallbounds(get_parent_axes(object)) : nullptr);
}

// The buffer may be null for a brush that only lights vertices or answers questions; there is no
// blending then, and the drawing methods must not be called. The initialisers of the width, cuts
// and bias read mesh_ and the modes, so those members have to stay declared before them.
MeshBrush::MeshBrush(GObject_tag* object, RenderBuffer* buffer, bool isIndexed, bool reachesBehindCamera)
    : buffer_(buffer),
      blending_(buffer ? blendingFor(object, buffer) : nullptr),
      mesh_(*meshDataOf(object)),
      isIndexed_(isIndexed),
      faceMode_(modeOf(mesh_.faceColor)),
      edgeMode_(modeOf(mesh_.edgeColor)),
      faceColor_(colorIn(mesh_.faceColor.get())),
      edgeColor_(colorIn(mesh_.edgeColor.get())),
      width_(saturate<int16_t>(mesh_.lineWidth * wm_PixelsPerPoint(gf_window(get_parent_figure(object))))),
      pattern_(mesh_.lineStyle == LINE_SOLID ? nullptr : &lineStylePatterns[mesh_.lineStyle]),
      faceCuts_(cutsFor(object, buffer, reachesBehindCamera, faceMode_, mesh_.faceAlpha, object->faceLighting)),
      edgeCuts_(cutsFor(object, buffer, reachesBehindCamera, edgeMode_, mesh_.edgeAlpha, object->edgeLighting)),
      parallelBias_(std::abs(axesDataOf(get_parent_axes(object)).view[1]) == 90 ? 0 : mesh_.faceOffsetBias) {
    GObject_tag* axes = get_parent_axes(object);
    lights_ = get_axis_render_lights(axes);
    isLit_ = lights_->count > 0;
    // Without lights the ratio, transform and materials keep their defaults. Code that reads the
    // materials therefore checks isLit_ first.
    if (!isLit_) return;
    view_ = get_axis_render_view(axes);
    ratio_ = axesDataOf(axes).dataAspectRatio;
    if (const auto& above = get_axis_render_data(axes)->transforms.stack; !above.empty()) transform_ = above.back();
    faceMaterial_ = materialWith(axes, object->faceLighting);
    edgeMaterial_ = materialWith(axes, object->edgeLighting);
    // Gouraud lighting gives a vertex the same colour in all its triangles, so it is computed once.
    isLitAtVertices_ =
        object->faceLighting == RenderMaterial::gouraud && (faceColor_ || (faceMode_ == COLOR_INTERP && !isIndexed));
    // The lighting gets the address of faceMaterial_, which has to be filled by now. Indexed
    // colours are left out above because a colormap row is not a colour that light could be
    // applied to.
    if (isLitAtVertices_) vertexLight_.emplace(nullptr, &faceMaterial_, view_, lights_);
}

// Needs a transform: orient() calls this only if transform_ is set.
Triple MeshBrush::placed(const Triple& place) const {
    const gui_objects::Point3d p = transform_->transform({place[0], place[1], place[2]});
    return {p.x, p.y, p.z};
}

// Keeps the length, which weighs the normals of vertices between which a pixel lies.
Triple MeshBrush::turned(const Triple& normal) const {
    // Normals do not turn as points do: they need the inverse transpose of the matrix. The cross
    // products of its columns give that up to a factor, without dividing by a determinant that may
    // be zero. With a scaling of 2 along x, the normal (1, 1, 0) becomes (1, 2, 0), which is still
    // perpendicular to the surface direction (1, -1, 0), now (2, -1, 0).
    const double* m = transform_->getPointer();
    const Triple x = {m[0], m[1], m[2]}, y = {m[4], m[5], m[6]}, z = {m[8], m[9], m[10]};
    const auto cross = [](const Triple& a, const Triple& b) {
        return Triple{a[1] * b[2] - a[2] * b[1], a[2] * b[0] - a[0] * b[2], a[0] * b[1] - a[1] * b[0]};
    };
    const Triple acrossX = cross(y, z), acrossY = cross(z, x), acrossZ = cross(x, y);
    // A negative determinant means that the transform mirrors. The cross products then point the
    // opposite way to the inverse transpose, which the negative factor below undoes.
    const bool isMirrored = x[0] * acrossX[0] + x[1] * acrossX[1] + x[2] * acrossX[2] < 0;
    Triple result;
    for (int i = 0; i < 3; ++i) result[i] = normal[0] * acrossX[i] + normal[1] * acrossY[i] + normal[2] * acrossZ[i];
    const double length = std::hypot(result[0], result[1], result[2]);
    // A zero normal, or one that the transform collapses, gives a zero vector here instead of a
    // division by zero.
    const double factor = length > 0 ? std::hypot(normal[0], normal[1], normal[2]) / length : 0;
    for (double& part : result) part *= isMirrored ? -factor : factor;
    return result;
}

// The order matters, because shade() reads the place and normal that orient() stores.
void MeshBrush::light(MeshVertex& vertex, const Triple& place, const Triple& normal) const {
    orient(vertex, place, normal);
    if (isLitAtVertices_) shade(vertex);
}

void MeshBrush::shade(MeshVertex& vertex) const {
    // A fixed FaceColor takes precedence over the vertex's own colour. For interpolated faces,
    // vertex.color has to be set before the vertex is lit.
    const Triple surface = faceColor_ ? Triple{faceColor_->red, faceColor_->green, faceColor_->blue} : vertex.color;
    vertex.lit = vertexLight_->color(surface, vertex.normal, vertex.place);
}

// ---- Alpha ----

bool MeshBrush::needsAlphaData() const {
    return blending_ && (mesh_.faceAlpha.mode != ALPHA_VALUE || mesh_.edgeAlpha.mode != ALPHA_VALUE);
}

// May be called only if blending_ is set. The whole record is rewritten each time, so the plane
// from setTextureAlphas is carried over; otherwise it would be lost at the first triangle.
void MeshBrush::useAlpha(const AlphaSpec& spec, const MeshVertex& a, const MeshVertex& b, const MeshVertex& c) const {
    if (spec.mode == ALPHA_INTERP) {
        *blending_ = {{a.alpha, b.alpha, c.alpha}, blending_->plane, mesh_.smoothing};
        return;
    }
    // Modes other than a value, flat and interpolated get 1 here, which leaves the alphas of the
    // plane as they are given.
    const float alpha = spec.mode == ALPHA_VALUE ? limitAlpha(spec.value) : spec.mode == ALPHA_FLAT ? flatAlpha_ : 1;
    *blending_ = {{alpha, alpha, alpha}, blending_->plane, mesh_.smoothing};
}

// ---- Faces ----

bool MeshBrush::fills(std::initializer_list<const MeshVertex*> corners, const MeshColor& flat) const {
    // One corner that could not be projected drops the whole face, even if FaceColor is fixed. For
    // interpolated colours, so does one corner without a colour.
    if (!std::all_of(corners.begin(), corners.end(), [](const MeshVertex* v) { return v->isShown(); })) return false;
    if (faceColor_) return true;
    switch (faceMode_) {
        case COLOR_FLAT:
            return isColor(flat);
        case COLOR_INTERP:
            return std::all_of(corners.begin(), corners.end(), [](const MeshVertex* v) { return isColor(v->color); });
        case COLOR_TEXTURE:
            // Null until setTexture() has been called, so a textured face is not drawn before
            // that.
            return texture_.red;
        default:
            return false;
    }
}

// Calls one of two buffer functions, depending on whether there are lights. The types are deduced
// from `plain` alone, since type_identity_t keeps the other arguments out of the deduction and
// lets them convert to what the slot takes.
template <class... Color>
void MeshBrush::triangle(TriangleSlot<Color...> RenderBuffer::*plain,
                         std::type_identity_t<LitTriangleSlot<Color...>> RenderBuffer::*lit,
                         const MeshVertex* const (&v)[3], const FaceLight* face,
                         std::type_identity_t<Color>... color) const {
    if (!isLit_) return (buffer_->*plain)(buffer_, &v[0]->at, &v[1]->at, &v[2]->at, color...);
    LitPrimitiveGeometry geometry = {
        {v[0]->place, v[1]->place, v[2]->place}, {v[0]->normal, v[1]->normal, v[2]->normal}, v[0]->normal};
    // The geometry starts with the normal of the first corner as that of the face. Only flat
    // lighting replaces it, together with the first point; in other modes that point stays the
    // corner's own place.
    if (face && needsFaceNormals()) {
        geometry.points[0] = face->place;
        geometry.faceNormal = face->normal;
    }
    (buffer_->*lit)(buffer_, &v[0]->at, &v[1]->at, &v[2]->at, color..., &geometry, &faceMaterial_, view_, lights_);
}

// Expects corners that fills() has accepted: neither missing pixels nor missing colours are
// checked from here on.
void MeshBrush::drawTriangle(const MeshVertex& a, const MeshVertex& b, const MeshVertex& c, const MeshColor& flat,
                             const FaceLight* face) const {
    if (faceCuts_.areBetween(a.at.z, b.at.z, c.at.z)) [[unlikely]]
        return drawInPieces(a, b, c, flat, face);
    drawPiece(a, b, c, flat, face);
}

[[gnu::noinline]] void MeshBrush::drawInPieces(const MeshVertex& a, const MeshVertex& b, const MeshVertex& c,
                                               const MeshColor& flat, const FaceLight* face) const {
    // Fixed before the cut, so that all pieces are lit at the same place. Otherwise each piece
    // would use its own first corner, and a face with flat lighting would show where it was cut.
    const FaceLight whole = face ? *face : FaceLight{a.place, a.normal};
    const auto draw = [&](const std::vector<MeshVertex>& piece) {
        // Splits a piece into a fan around its first corner: five corners give the triangles 0 1
        // 2, 0 2 3 and 0 3 4. A piece with fewer than three corners draws nothing.
        for (size_t k = 2; k < piece.size(); ++k) drawPiece(piece[0], piece[k - 1], piece[k], flat, &whole);
    };
    DepthCuts::cutFace(std::vector{a, b, c}, depthOf, vertexBetween, draw, faceCuts_.last());
}

void MeshBrush::drawPiece(const MeshVertex& a, const MeshVertex& b, const MeshVertex& c, const MeshColor& flat,
                          const FaceLight* face) const {
    if (blending_) useAlpha(mesh_.faceAlpha, a, b, c);
    // The depths have to be exactly equal for a face to count as parallel to the screen. The bias
    // is state of the buffer, so it is set for each piece, as the one before may have needed the
    // other value.
    const bool isParallel = a.at.z == b.at.z && a.at.z == c.at.z;
    buffer_->setFaceOffsetBias(buffer_, isParallel ? parallelBias_ : mesh_.faceOffsetBias);
    const MeshVertex* const corners[] = {&a, &b, &c};
    const auto drawBetween = [&](const auto& colorOf, const auto& draw) {
        const Triple &p = colorOf(a), &q = colorOf(b), &r = colorOf(c);
        const double red[] = {p[0], q[0], r[0]}, green[] = {p[1], q[1], r[1]}, blue[] = {p[2], q[2], r[2]};
        // The set refers to the local arrays, so it may be used only until draw returns.
        const TriColorSet colors = {red, green, blue, 1, 3};
        draw(&colors);
    };
    using B = RenderBuffer;
    // This has to come before the tests for fixed and interpolated colours, which would match as
    // well. The light is already in the vertex colours, so the function without lighting is
    // called; a lit one would apply it twice.
    if (isLitAtVertices_)
        return drawBetween(
            [](const MeshVertex& v) -> const Triple& { return v.lit; },
            [&](const TriColorSet* colors) { buffer_->drawTriangleInterp(buffer_, &a.at, &b.at, &c.at, colors); });
    // The address of red stands for three doubles in a row, so red, green and blue have to stay
    // adjacent in Color_tag.
    if (faceColor_) return triangle(&B::drawTriangleFlat, &B::drawLitTriangleFlat, corners, face, &faceColor_->red);
    if (faceMode_ == COLOR_FLAT && isIndexed_)
        return triangle(&B::drawTriangleFlatIndex, &B::drawLitTriangleFlatIndex, corners, face, flat[0]);
    if (faceMode_ == COLOR_FLAT)
        return triangle(&B::drawTriangleFlat, &B::drawLitTriangleFlat, corners, face, flat.data());
    if (faceMode_ == COLOR_INTERP && isIndexed_)
        return triangle(&B::drawTriangleInterpIndex, &B::drawLitTriangleInterpIndex, corners, face, a.color[0],
                        b.color[0], c.color[0]);
    if (faceMode_ == COLOR_INTERP)
        return drawBetween([](const MeshVertex& v) -> const Triple& { return v.color; },
                           [&](const TriColorSet* colors) {
                               triangle(&B::drawTriangleInterp, &B::drawLitTriangleInterp, corners, face, colors);
                           });
    // After the cases above only a texture is left, provided that fills() was asked first.
    const TriTexCoords texels = {{a.texel, b.texel, c.texel}};
    triangle(&B::drawTriangleTexture, &B::drawLitTriangleTexture, corners, face, &texels, &texture_);
}

// With lights, even flat lighting rules this out, because drawFlatPolygon() passes neither normals
// nor lights to the buffer. Interpolated alpha matters only if the buffer blends.
bool MeshBrush::facesHaveOneColor() const {
    if (blending_ && mesh_.faceAlpha.mode == ALPHA_INTERP) return false;
    return (faceColor_ || faceMode_ == COLOR_FLAT) && (!isLit_ || faceMaterial_.lightingMode == RenderMaterial::none);
}

void MeshBrush::drawFlatPolygon(std::span<const Real_point3> corners, double depth, const MeshColor& flat) const {
    // Empty vertices will do: their alphas are read only for interpolated alpha, which
    // facesHaveOneColor() excludes.
    if (blending_) useAlpha(mesh_.faceAlpha, {}, {}, {});
    buffer_->setFaceOffsetBias(buffer_, parallelBias_);
    if (faceColor_) return fillPolygonAsMask(buffer_, corners, depth, &faceColor_->red);
    // Here the colour is a single colormap row; below it is a pointer to three components. The
    // type of the argument selects the overload.
    if (isIndexed_) return fillPolygonAsMask(buffer_, corners, depth, flat[0]);
    fillPolygonAsMask(buffer_, corners, depth, flat.data());
}

// ---- Edges ----

template <class... ColorAndWidth>
void MeshBrush::line(LineSlot<ColorAndWidth...> RenderBuffer::*plain,
                     std::type_identity_t<LitLineSlot<ColorAndWidth...>> RenderBuffer::*lit, const MeshVertex& a,
                     const MeshVertex& b, std::type_identity_t<ColorAndWidth>... arguments) const {
    const auto end = [this](const TriVertex& v) {  // a line would keep the fractions of a corner that is to be rounded
        return insideRim(buffer_, buffer_->cornerShift > 0 ? TriVertex{std::floor(v.x), std::floor(v.y), v.z} : v);
    };
    const TriVertex from = end(a.at), to = end(b.at);
    // The adjusted ends are used for the position on the screen only; the lighting geometry below
    // keeps the places of the vertices themselves.
    if (!isLit_) return (buffer_->*plain)(buffer_, &from, &to, arguments...);
    // For flat lighting, the normal of an edge is the sum of the normals of its ends.
    const Triple &p = a.normal, &q = b.normal;
    const LitPrimitiveGeometry geometry = {{a.place, b.place, {}}, {p, q, {}}, {p[0] + q[0], p[1] + q[1], p[2] + q[2]}};
    (buffer_->*lit)(buffer_, &from, &to, arguments..., &geometry, &edgeMaterial_, view_, lights_);
}

void MeshBrush::drawEdgeOf(const MeshVertex& a, const MeshVertex& b, const double* rgb) const {
    using B = RenderBuffer;
    if (pattern_)
        line(&B::drawLineStyled, &B::drawLitLineStyled, a, b, pattern_, rgb, nullptr, width_);
    else
        line(&B::drawLineFlat, &B::drawLitLineFlat, a, b, rgb, width_);
}

void MeshBrush::drawEdge(const MeshVertex& a, const MeshVertex& b, const MeshColor& flat) const {
    if (!a.isShown() || !b.isShown()) return;
    if (edgeCuts_.areBetween(a.at.z, b.at.z)) [[unlikely]]
        return drawInPieces(a, b, flat);
    drawPiece(a, b, flat);
}

[[gnu::noinline]] void MeshBrush::drawInPieces(const MeshVertex& a, const MeshVertex& b, const MeshColor& flat) const {
    const auto draw = [&](const MeshVertex& from, const MeshVertex& to) { drawPiece(from, to, flat); };
    // Each part of the line goes to drawPiece with the same flat colour, while its ends carry
    // interpolated colours, alphas and normals.
    DepthCuts::cutLine(a, b, depthOf, vertexBetween, draw, edgeCuts_.last());
}

void MeshBrush::drawPiece(const MeshVertex& a, const MeshVertex& b, const MeshColor& flat) const {
    using B = RenderBuffer;
    // An edge has two ends, so the second fills the third place as well.
    if (blending_) useAlpha(mesh_.edgeAlpha, a, b, b);
    if (edgeColor_) return drawEdgeOf(a, b, &edgeColor_->red);
    // A flat edge without a colour falls through to the test for interpolated colours below, which
    // drops it.
    if (edgeMode_ == COLOR_FLAT && isColor(flat)) {
        if (!isIndexed_) return drawEdgeOf(a, b, flat.data());
        if (pattern_)
            return line(&B::drawLineStyledIndex, &B::drawLitLineStyledIndex, a, b, pattern_, flat[0], 0, width_);
        return line(&B::drawLineFlatIndex, &B::drawLitLineFlatIndex, a, b, flat[0], width_);
    }
    // Interpolated edges are solid, whatever the LineStyle.
    if (edgeMode_ != COLOR_INTERP || !isColor(a.color) || !isColor(b.color)) return;
    if (isIndexed_)
        return line(&B::drawLineInterpIndex, &B::drawLitLineInterpIndex, a, b, a.color[0], b.color[0], width_);
    const double red[] = {a.color[0], b.color[0]}, green[] = {a.color[1], b.color[1]},
                 blue[] = {a.color[2], b.color[2]};
    const TriColorSet colors = {red, green, blue, 1, 2};
    line(&B::drawLineInterp, &B::drawLitLineInterp, a, b, &colors, width_);
}

}  // namespace qv::plot
