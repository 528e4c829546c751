// An object's colours are allocated in the colour table of its figure, and again when it moves to another figure.
//
//   std::array<Color_tag*, 3> colorsOf(GObject_tag*);                       // null: none
//   {"Parent", releaseFixedColors<colorsOf>, takeFixedColors<colorsOf>},    // among the class's listeners
#pragma once

#include "include/value_types.h"
#include "object_model/listeners/property_listeners.h"

namespace qv::plot {

inline Color_tag* colorIn(const ColorSpec* spec) { return spec ? spec->color : nullptr; }  // null for a named mode

// These do nothing unless the object is in a figure with a window. Null colours are skipped, and no colour is
// allocated or freed twice.
void takeColorPlaces(GObject_tag*, std::span<Color_tag* const>);
void releaseColorPlaces(GObject_tag*, std::span<Color_tag* const>);

// After a change of Parent: installs the colour table of the new figure in its window, unless it is installed already.
void installColorTable(const PropertyChange&);

template <auto ColorsOf>
void takeFixedColors(const PropertyChange& change) {
    takeColorPlaces(change.object, ColorsOf(change.object));
}
template <auto ColorsOf>
void releaseFixedColors(const PropertyChange& change) {
    releaseColorPlaces(change.object, ColorsOf(change.object));
}

}  // namespace qv::plot
