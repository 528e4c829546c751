// One figure's frame in the driver. Triangles are gathered in batches: opaque ones are drawn when their batch ends,
// transparent ones wait until settle() blends them into the render buffer's pixels.
//
// Listeners may draw another figure in the middle of a frame, so every function that draws binds its framebuffer first.
#pragma once

#include <cmath>
#include <span>

#include "include/render_buffer.h"
#include "render/opengl/batch.h"

namespace qv::opengl {

class Frame {
public:
    explicit Frame(RenderBuffer& buffer);
    ~Frame();
    Frame(const Frame&) = delete;

    bool resize(int width, int height);  // returns false if the driver refuses the size
    void start();                        // discards the pending triangles
    void settle();                       // brings the buffer's pixels up to date; keeps the depths
    void clearDepth();

    // These apply to the triangles added afterwards.
    void setClip(const zkrect&);
    void setColormap(std::shared_ptr<const ColorTable> table) { change(state_.colormap, table, colormapRows); }
    void setTexture(std::shared_ptr<const ColorTable> table) { change(state_.texture, table, textured); }
    void setDashes(const LineStylePattern&);
    void setLight(const LightRecord& light) { change(state_.light, light, lit); }

    enum class Layer { opaque, transparent };
    // Adds one primitive: a triangle, or a quadrilateral with its corners in order. `details` has as many entries, and
    // is read only for the features that need it.
    void add(Layer, uint32_t features, std::span<const Vertex> corners, const Detail* details);

private:
    struct Targets;
    bool hasTargets() const;
    template <class T>
    void change(T& part, const T& value, uint32_t readers) {
        if (part == value) return;
        endBatchesWith(readers);
        part = value;
    }
    void endBatchesWith(uint32_t features);
    void endBatch(Layer);
    void copyOpaquePixels(const zkrect& box);
    void clearColors(const zkrect& box);
    Batch& open(Layer layer) { return open_[static_cast<int>(layer)]; }

    // The smallest rectangle around what was drawn.
    struct Extent {
        float left = INFINITY, top = INFINITY, right = -INFINITY, bottom = -INFINITY;
        zkrect take(const RenderBuffer&);  // also resets the extent
    };

    RenderBuffer& buffer_;
    std::unique_ptr<Targets> targets_;
    BatchState state_;
    Batch open_[2];               // by layer
    Extent extent_[2];            // by layer, since the last settle()
    std::vector<Batch> waiting_;  // transparent; those beyond waitingCount_ are kept only for their memory
    size_t waitingCount_ = 0;
    std::vector<uint32_t> readBack_;
    uint32_t serial_ = 0;
    bool hasDepths_ = true;
};

}  // namespace qv::opengl
