// Surfaces: a mesh of quadrilaterals over a grid of heights.
// The properties are in surface_object.cpp, the rules for consistent data in surface_checks.cpp, and the drawing in
// surface_zbuffer.cpp and surface_painters.cpp.
#pragma once

#include "object_model/object_class.h"
#include "plot_objects/common/mesh_data.h"

struct SurfaceData : qv::plot::MeshData {
    ArrayPtr x, y, z, alpha;  // full doubles
    ArrayPtr colors;          // m-by-n, or m-by-n-by-3 for true colours; in its own numeric class
    enum MeshStyle { both = 0, row = 1, column = 2 };
    int8_t meshStyle = both;
    std::vector<zkrect> hitBlocks;  // of surface_hit_test.cpp; empty after each transform
};
inline SurfaceData* surfaceDataOf(const GObject_tag* surface) {  // null once the surface is being destroyed
    return static_cast<SurfaceData*>(qv::plot::meshDataOf(surface));
}

GObject_tag* surface_default_parent(GObject_tag* candidate);

int get_surface_BoundsMargin(GObject_tag* surface);

namespace qv::surface {

// surface_checks.cpp
PropertyRecord::SetCheck surface_cdata_set_check;
bool surface_ok_to_render(GObject_tag*, int warns);

// surface_listeners.cpp
extern const std::span<const ListenerBinding> listeners;
void updateExtents(GObject_tag*);  // recomputes the limits and flags from all data

// surface_normals.cpp
void surface_compute_normals(GObject_tag*);

// surface_grid.cpp
TransformedData* surface_transform(GObject_tag*, int objectIndex, DepthSortEntry*);
DepthSortPolygon* surface_subobj_poly(GObject_tag*, int piece, TransformedData*);

// surface_painters.cpp
int surface_render(GObject_tag*, int piece, TransformedData*, void* passThrough);  // piece -1: the whole surface

// surface_zbuffer.cpp
int surface_zbuffer_render(GObject_tag*, TransformedData*, RenderBuffer*);

// surface_hit_test.cpp
bool surface_object_in_rect(GObject_tag*, const zkrect*);

}  // namespace qv::surface
