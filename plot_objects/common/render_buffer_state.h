// The settings of a render buffer that drawing an object changes. They are back at the end of the scope.
#pragma once

#include <algorithm>

#include "include/internal/render_services.h"
#include "include/render_blending.h"

namespace qv::plot {

// The buffer's lines leave out what lies in the outer half of the clip rectangle's rim. An end there moves to the
// middle of its pixel, so that a line along a side of the plot box shows, as it does in the window.
inline TriVertex insideRim(const RenderBuffer* buffer, TriVertex p) {
    const auto moveIn = [](double& at, int low, int high) {
        if (at >= low && at < high) at = std::clamp(at, low + 0.5, high - 0.5);
    };
    moveIn(p.x, buffer->clipRect.left, buffer->clipRect.right);
    moveIn(p.y, buffer->clipRect.top, buffer->clipRect.bottom);
    return p;
}

class RenderBufferState {
public:
    explicit RenderBufferState(RenderBuffer* buffer)
        : buffer_(buffer),
          clip_(buffer->clipRect),
          offsetFactor_(buffer->getFaceOffsetFactor(buffer)),
          offsetBias_(buffer->getFaceOffsetBias(buffer)) {}
    ~RenderBufferState() {
        RenderBufferSetClipRect(buffer_, &clip_);
        setFaceOffset(offsetFactor_, offsetBias_);
        stopBlending();
    }
    RenderBufferState(const RenderBufferState&) = delete;

    const zkrect& clip() const { return clip_; }  // as it was
    void setFaceOffset(double factor, double bias) {
        buffer_->setFaceOffsetFactor(buffer_, factor);
        buffer_->setFaceOffsetBias(buffer_, bias);
    }
    void stopBlending() {  // also before markers, which are always opaque
        if (buffer_->blending) *buffer_->blending = {};
    }

private:
    RenderBuffer* buffer_;
    const zkrect clip_;
    const double offsetFactor_, offsetBias_;
};

}  // namespace qv::plot
