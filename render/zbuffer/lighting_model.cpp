// Runs up to once for each drawn pixel: nothing is allocated, and square roots are taken only where a
// direction may have changed.
#include "render/zbuffer/lighting_model.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "platform/core/utilities.h"
#include "platform/window/drawing/colors.h"

namespace qv::zbuffer {
namespace {

double dot(const Triple& a, const Triple& b) { return a[0] * b[0] + a[1] * b[1] + a[2] * b[2]; }

// Points from b towards a.
Triple difference(const Triple& a, const Triple& b) { return {a[0] - b[0], a[1] - b[1], a[2] - b[2]}; }

// An exact comparison is enough, because normalized returns exact zeros for a vector without
// length.
bool isZero(const Triple& v) { return v[0] == 0 && v[1] == 0 && v[2] == 0; }

// Zero stays zero. It occurs when a light or the viewer is exactly at the point.
Triple normalized(const Triple& v) {
    // For (3, 0, 4) the square is 25 and the factor 0.2, which gives (0.6, 0, 0.8). Components so
    // small that their squares underflow to 0 also give the zero vector.
    const double square = dot(v, v);
    const double factor = square == 0 ? 0 : 1 / std::sqrt(square);
    return {v[0] * factor, v[1] * factor, v[2] * factor};
}

// Squares the base once per binary digit of the exponent: for 10, which is 1010 in binary, it
// multiplies base^2 by base^8. The exponent must not be negative, since shifting would then never
// reach 0. Exponent 0 gives 1.
double wholePower(double base, int exponent) {
    double power = 1;
    for (; exponent; exponent >>= 1, base *= base)
        if (exponent & 1) power *= base;
    return power;
}

}  // namespace

// The view, the lights and the material are referred to, not copied, so they must outlive this
// object. The geometry may be null.
Lighting::Lighting(const LitPrimitiveGeometry* geometry, const RenderMaterial* material, const RenderViewInfo* view,
                   const RenderLightList* lights)
    : geometry(geometry), material(material), view_(*view), lights_(*lights) {
    const Color_tag& color = *view->ambientLightColor;
    ambient_ = {material->ambientStrength * color.red, material->ambientStrength * color.green,
                material->ambientStrength * color.blue};
    // The members set below stay uninitialised without lights. forEachLight returns on the same
    // condition before it reads them, so the two tests must agree.
    if (lights->count <= 0) return;
    towardsViewer_ = normalized(view->viewVector);
    // Local lights get an entry too, but directionOf does not use it, because their direction
    // depends on the point.
    for (int i = 0; i < std::min<int>(lights->count, std::size(directions_)); ++i)
        directions_[i] = normalized(lights->lights[i].position);
    const double exponent = material->specularExponent;
    constexpr int largestWholeExponent = 128;
    // Exponents such as 10 are raised by multiplication; 10.5, 200, negative ones and NaN give -1
    // and go through muFdlibm_pow.
    wholeExponent_ = exponent >= 0 && exponent <= largestWholeExponent && exponent == std::trunc(exponent)
                         ? static_cast<int>(exponent)
                         : -1;
}

inline Triple Lighting::directionOf(int32_t light, const Triple& point) const {
    const RenderLight& source = lights_.lights[light];
    if (source.style == LIGHT_LOCAL) return normalized(difference(source.position, point));
    // Lights beyond the stored directions are normalised again at each point.
    return light < static_cast<int32_t>(std::size(directions_)) ? directions_[light] : normalized(source.position);
}

inline double Lighting::highlight(double towardsViewer) const {
    // A negative cosine means that the mirrored ray leads away from the viewer. It would also give
    // NaN with a fractional exponent.
    if (towardsViewer < 0) return 0;
    return wholeExponent_ >= 0 ? wholePower(towardsViewer, wholeExponent_)
                               : muFdlibm_pow(towardsViewer, material->specularExponent);
}

// Expects vectors of length 1 or 0. With normal (0, 0, 1) and direction (0.6, 0, 0.8), diffuse is
// 0.8 and the mirrored direction is (-0.6, 0, 0.8).
inline Lighting::Reflection Lighting::reflect(const Triple& direction, const Triple& normal,
                                              const Triple& towardsViewer) const {
    if (isZero(direction)) return {0, 0};
    double diffuse = dot(normal, direction);
    // This is the same for both sides of the surface, so it is computed before the sign changes. Its length is 1.
    const Triple mirrored = {2 * diffuse * normal[0] - direction[0], 2 * diffuse * normal[1] - direction[1],
                             2 * diffuse * normal[2] - direction[2]};
    // The viewer sees the back. With reverselit, a light behind the surface counts as if in front,
    // so -0.8 becomes 0.8; with settings other than these two the sign stays, and only lights on
    // the normal's side have an effect.
    if (dot(normal, towardsViewer) < 0) {
        if (material->backFaceLighting == RenderMaterial::unlit) return {0, 0};
        if (material->backFaceLighting == RenderMaterial::reverselit) diffuse = -diffuse;
    }
    // A light on the far side adds no highlight either.
    if (diffuse < 0) return {0, 0};
    return {diffuse, isZero(towardsViewer) ? 0 : highlight(dot(mirrored, towardsViewer))};
}

// Calls add(light's colour, reflection) for each light. Does nothing if the normal is zero or not finite.
template <class Add>
inline void Lighting::forEachLight(const Triple& normal, const Triple& point, Add add) const {
    if (lights_.count <= 0) return;
    const double square = dot(normal, normal);
    // Written as a negated range so that NaN, which fails every comparison, is rejected as well.
    if (!(square > 0 && square < INFINITY)) return;
    const Triple unitNormal = normalized(normal);
    // With a local viewer, viewVector is a position; otherwise it is a direction and was
    // normalised once in the constructor.
    const Triple towardsViewer = view_.localViewer ? normalized(difference(view_.viewVector, point)) : towardsViewer_;
    for (int32_t i = 0; i < lights_.count; ++i) {
        const Color_tag& color = *lights_.lights[i].color;
        add(Triple{color.red, color.green, color.blue}, reflect(directionOf(i, point), unitNormal, towardsViewer));
    }
}

// All the surfaces share one normal and point, so directions and powers are computed once per
// light, and each further colour costs only multiplications and additions.
template <size_t count>
inline std::array<Triple, count> Lighting::light(const std::array<Triple, count>& surfaces, const Triple& normal,
                                                 const Triple& point) const {
    std::array<Triple, count> lit;
    for (size_t k = 0; k < count; ++k)
        for (int i = 0; i < 3; ++i) lit[k][i] = ambient_[i] * surfaces[k][i];
    forEachLight(normal, point, [&](const Triple& light, Reflection reflection) {
        for (size_t k = 0; k < count; ++k)
            for (int i = 0; i < 3; ++i) {
                const double surface = surfaces[k][i];
                lit[k][i] += material->diffuseStrength * light[i] * surface * reflection.diffuse +
                             material->specularStrength * light[i] *
                                 specularColor(surface, material->specularColorReflectance) * reflection.specular;
            }
    });
    // Limited only after all lights are added: 0.4 + 0.5 + 0.3 gives 1. Negative channels are left
    // as they are.
    for (Triple& color : lit)
        for (double& channel : color)
            if (channel > 1) channel = 1;
    return lit;
}

Triple Lighting::color(const Triple& surface, const Triple& normal, const Triple& point) const {
    return light<1>({surface}, normal, point)[0];
}

std::array<Triple, 3> Lighting::colors(const std::array<Triple, 3>& surfaces, const Triple& normal,
                                       const Triple& point) const {
    return light(surfaces, normal, point);
}

// Leaves out the surface colour, so that litChannel can apply it later. With ambient light 0.2,
// diffuse strength 0.5, a light channel of 1 and a reflection of 0.8, the diffuse factor is 0.2 +
// 0.4 = 0.6, and a surface of 0.5 gets 0.3 from it. The factors are not limited to 1.
LightFactors Lighting::factors(const Triple& normal, const Triple& point) const {
    LightFactors factors{ambient_, {0, 0, 0}};
    forEachLight(normal, point, [&](const Triple& light, Reflection reflection) {
        for (int i = 0; i < 3; ++i) {
            factors.diffuse[i] += material->diffuseStrength * light[i] * reflection.diffuse;
            factors.specular[i] += material->specularStrength * light[i] * reflection.specular;
        }
    });
    return factors;
}

Triple LightingComputeColor(const Triple& surface, const Triple& normal, const Triple& point,
                            const RenderMaterial& material, const RenderViewInfo& view, const RenderLightList& lights) {
    // Geometry can be null because the lighting computation does not read it.
    return Lighting(nullptr, &material, &view, &lights).color(surface, normal, point);
}

LightFactors LightingComputeFactors(const Triple& normal, const Triple& point, const RenderMaterial& material,
                                    const RenderViewInfo& view, const RenderLightList& lights) {
    return Lighting(nullptr, &material, &view, &lights).factors(normal, point);
}

}  // namespace qv::zbuffer
