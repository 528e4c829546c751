// The listeners of the properties that surfaces and patches share.
#pragma once

#include <algorithm>
#include <array>

#include "object_model/listeners/property_listeners.h"
#include "plot_objects/common/fixed_colors.h"
#include "plot_objects/common/mesh_data.h"

namespace qv::plot {

// Makes a reaction from a function that needs only the object.
template <void (*Function)(GObject_tag*)>
void onObject(const PropertyChange& change) {
    Function(change.object);
}

inline constexpr ListenerBinding meshListeners[] = {
    // property, before the change, after it
    {"AlphaDataMapping", undraw, redraw},
    {"CDataMapping", undraw, redraw},
    {"EdgeAlpha", undraw, onObject<meshAlphaChanged>},
    {"EdgeAlpha", nullptr, redraw},
    {"EdgeColor", undraw, allocateMeshColor},
    {"EdgeColor", releaseMeshColor, redraw},
    {"EraseMode", eraseModeCheck, redraw},
    {"FaceAlpha", undraw, onObject<meshAlphaChanged>},
    {"FaceAlpha", nullptr, redraw},
    {"FaceColor", undraw, allocateMeshColor},
    {"FaceColor", releaseMeshColor, redraw},
    {"FaceOffsetFactor", nullptr, redraw},
    {"FaceOffsetBias", nullptr, redraw},
    {"LineSmoothing", undraw, onObject<meshAlphaChanged>},
    {"LineSmoothing", nullptr, redraw},
    {"LineStyle", undraw, redraw},
    {"LineWidth", undraw, redraw},
    {"Marker", undraw, redraw},
    {"MarkerEdgeColor", undraw, allocateMeshColor},
    {"MarkerEdgeColor", releaseMeshColor, redraw},
    {"MarkerFaceColor", undraw, allocateMeshColor},
    {"MarkerFaceColor", releaseMeshColor, redraw},
    {"MarkerSize", undraw, redraw},
    {"Parent", onObject<releaseMeshFixedColors>, installColorTable},
    {"Parent", nullptr, onObject<allocateMeshFixedColors>},
    {"FaceLighting", undraw, redraw},
    {"EdgeLighting", undraw, redraw},
    {"BackFaceLighting", undraw, redraw},
    {"AmbientStrength", undraw, redraw},
    {"DiffuseStrength", undraw, redraw},
    {"SpecularStrength", undraw, redraw},
    {"SpecularExponent", undraw, redraw},
    {"SpecularColorReflectance", undraw, redraw},
};

// Returns the whole table of a class, given the bindings of its own properties.
template <size_t N>
constexpr auto withMeshListeners(const ListenerBinding (&own)[N]) {
    std::array<ListenerBinding, N + std::size(meshListeners)> all = {};
    std::ranges::copy(meshListeners, std::ranges::copy(own, all.begin()).out);
    return all;
}

}  // namespace qv::plot
