// The light that reaches a point of a surface: an ambient term, and a diffuse and a specular one for each
// light. Used once per face, vertex or pixel, depending on the object's lighting mode.
#pragma once

#include <array>
#include <cstddef>

#include "include/render_shading.h"

namespace qv::zbuffer {

// The lighting arguments of a drawing slot. Values that are the same at all points of the primitive are
// computed once.
class Lighting {
public:
    Lighting(const LitPrimitiveGeometry* geometry, const RenderMaterial* material, const RenderViewInfo* view,
             const RenderLightList* lights);

    // Returns the surface's lit colour, each channel at most 1. A zero or non-finite normal gives the ambient light
    // alone. Several colours of one face cost little more than one.
    Triple color(const Triple& surface, const Triple& normal, const Triple& point) const;
    std::array<Triple, 3> colors(const std::array<Triple, 3>& surfaces, const Triple& normal,
                                 const Triple& point) const;
    LightFactors factors(const Triple& normal, const Triple& point) const;

    const LitPrimitiveGeometry* geometry;  // only kept for the caller
    const RenderMaterial* material;

private:
    struct Reflection {
        double diffuse, specular;
    };
    template <size_t count>
    std::array<Triple, count> light(const std::array<Triple, count>& surfaces, const Triple& normal,
                                    const Triple& point) const;
    template <class Add>
    void forEachLight(const Triple& normal, const Triple& point, Add add) const;
    Triple directionOf(int32_t light, const Triple& point) const;
    Reflection reflect(const Triple& direction, const Triple& normal, const Triple& towardsViewer) const;
    double highlight(double towardsViewer) const;

    const RenderViewInfo& view_;
    const RenderLightList& lights_;
    Triple ambient_;
    Triple towardsViewer_;  // under orthographic projection
    Triple directions_[4];  // of the first lights, where they are infinite
    int wholeExponent_;     // -1: SpecularExponent is not a small whole number
};

// For a single point. To light several, keep a Lighting.
Triple LightingComputeColor(const Triple& surface, const Triple& normal, const Triple& point,
                            const RenderMaterial& material, const RenderViewInfo& view, const RenderLightList& lights);

// Colour of a highlight: white at reflectance 1, the surface's own at 0.
constexpr double specularColor(double surface, double reflectance) {
    if (reflectance == 1) return 1;
    if (reflectance == 0) return surface;
    return surface + reflectance * (1 - surface);
}

// One channel of a surface lit with factors, not limited to 1.
constexpr double litChannel(double surface, double diffuse, double specular, double reflectance) {
    return surface * diffuse + specularColor(surface, reflectance) * specular;
}

}  // namespace qv::zbuffer
