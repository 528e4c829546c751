// Triangles and edges of a mesh in the depth buffer, coloured and lit as the object's properties ask.
//
//   MeshBrush brush(object, buffer, colors.isIndexed());
//   if (brush.isLit()) brush.light(vertex, place, normal);      // each vertex once
//   if (brush.fills({&a, &b, &c}, flat)) brush.drawTriangle(a, b, c, flat);
//   brush.drawEdge(a, b, a.color);
#pragma once

#include <initializer_list>
#include <optional>
#include <type_traits>

#include "include/render_buffer.h"
#include "platform/geometry/matrix.h"
#include "plot_objects/common/alpha_data.h"
#include "plot_objects/common/color_data.h"
#include "plot_objects/common/depth_cuts.h"
#include "plot_objects/common/mesh_data.h"
#include "render/zbuffer/lighting_model.h"

namespace qv::plot {

struct MeshVertex {
    TriVertex at;  // x is noPixel if the vertex could not be projected
    MeshColor color;
    TexCoord texel;        // read with a texture only
    Triple place, normal;  // only with lights; scaled by DataAspectRatio
    Triple lit;            // the lit colour; only if the brush isLitAtVertices()
    float alpha = 1;       // from the alpha data; read for FaceAlpha or EdgeAlpha "interp"
    bool isShown() const { return at.x != noPixel; }
};

// Where the light on a whole face is computed if FaceLighting is "flat", scaled as MeshVertex is.
struct FaceLight {
    Triple place, normal;
};

class RenderBufferState;
// Sets the buffer's line style, face offset and clip for the object. The state restores them.
void prepareBufferForMesh(GObject_tag*, RenderBuffer*, RenderBufferState&);

class MeshBrush {
public:
    MeshBrush(GObject_tag*, RenderBuffer*, bool isIndexed, bool reachesBehindCamera);
    MeshBrush(const MeshBrush&) = delete;

    void setTexture(const TriTexture& texture) { texture_ = texture; }  // for FaceColor "texturemap"; borrowed

    bool blends() const { return blending_; }  // false: alphas are ignored
    bool needsAlphaData() const;
    void setFlatAlpha(float alpha) { flatAlpha_ = alpha; }  // of the next faces and edges, for the mode "flat"
    void setTextureAlphas(const float* alphas) { blending_->plane = alphas; }  // borrowed; only if it blends

    bool isLit() const { return isLit_; }
    bool needsFaceNormals() const { return isLit_ && faceMaterial_.lightingMode == RenderMaterial::flat; }
    void light(MeshVertex&, const Triple& place, const Triple& normal) const;  // in data coordinates
    // A caller that visits a vertex several times can keep MeshVertex::lit, and call orient instead of light.
    bool isLitAtVertices() const { return isLitAtVertices_; }
    void orient(MeshVertex& vertex, const Triple& place, const Triple& normal) const {
        const Triple p = transform_ ? placed(place) : place;
        vertex.place = {p[0] / ratio_.x, p[1] / ratio_.y, p[2] / ratio_.z};
        vertex.normal = scaledNormal(normal);
    }
    void shade(MeshVertex&) const;  // sets `lit` of an oriented vertex; only if isLitAtVertices()
    Triple scaledNormal(const Triple& normal) const {
        const Triple n = transform_ ? turned(normal) : normal;
        return {n[0] * ratio_.x, n[1] * ratio_.y, n[2] * ratio_.z};
    }

    // `flat` is the colour of the whole face, used when FaceColor is "flat".
    bool fills(std::initializer_list<const MeshVertex*> corners, const MeshColor& flat) const;
    // Without a FaceLight, the first corner is used.
    void drawTriangle(const MeshVertex&, const MeshVertex&, const MeshVertex&, const MeshColor& flat,
                      const FaceLight* = nullptr) const;
    // Whether each face has one colour and one alpha, so that one at a single depth can be drawn without triangles.
    bool facesHaveOneColor() const;
    void drawFlatPolygon(std::span<const Real_point3> corners, double depth, const MeshColor& flat) const;
    // Draws nothing if an end has no colour or no pixel.
    void drawEdge(const MeshVertex&, const MeshVertex&, const MeshColor& flat) const;

    int edgeWidth() const { return width_; }  // pixels

private:
    template <class... Color>
    void triangle(TriangleSlot<Color...> RenderBuffer::*,
                  std::type_identity_t<LitTriangleSlot<Color...>> RenderBuffer::*, const MeshVertex* const (&)[3],
                  const FaceLight*, std::type_identity_t<Color>...) const;
    template <class... ColorAndWidth>
    void line(LineSlot<ColorAndWidth...> RenderBuffer::*,
              std::type_identity_t<LitLineSlot<ColorAndWidth...>> RenderBuffer::*, const MeshVertex&, const MeshVertex&,
              std::type_identity_t<ColorAndWidth>...) const;
    void drawInPieces(const MeshVertex&, const MeshVertex&, const MeshVertex&, const MeshColor& flat,
                      const FaceLight*) const;
    void drawInPieces(const MeshVertex&, const MeshVertex&, const MeshColor& flat) const;
    void drawPiece(const MeshVertex&, const MeshVertex&, const MeshVertex&, const MeshColor& flat,
                   const FaceLight*) const;
    void drawPiece(const MeshVertex&, const MeshVertex&, const MeshColor& flat) const;
    void drawEdgeOf(const MeshVertex&, const MeshVertex&, const double* rgb) const;

    // The lights are outside the transforms above the object.
    Triple placed(const Triple& place) const;
    Triple turned(const Triple& normal) const;

    void useAlpha(const AlphaSpec&, const MeshVertex&, const MeshVertex&, const MeshVertex&) const;

    RenderBuffer* buffer_;
    Blending* const blending_;
    float flatAlpha_ = 1;
    const MeshData& mesh_;
    const bool isIndexed_;
    const int faceMode_, edgeMode_;
    const Color_tag *faceColor_, *edgeColor_;
    const int16_t width_;
    const LineStylePattern* pattern_;  // null: solid
    const DepthCuts faceCuts_, edgeCuts_;
    // The FaceOffsetBias of faces parallel to the screen. There is none from above and below, where a face has to cover
    // the lines that were drawn before it, as in any flat plot.
    const double parallelBias_;
    TriTexture texture_ = {};

    bool isLit_ = false;
    bool isLitAtVertices_ = false;
    Real_point3 ratio_ = {1, 1, 1};
    std::optional<gui_objects::Matrix4x4d> transform_;
    RenderMaterial faceMaterial_ = {}, edgeMaterial_ = {};
    const RenderViewInfo* view_ = nullptr;
    const RenderLightList* lights_ = nullptr;
    std::optional<zbuffer::Lighting> vertexLight_;
};

}  // namespace qv::plot
