// A scope guard that restores the settings of a render buffer after an object has been drawn.
#pragma once

#include <algorithm>

#include "include/internal/render_services.h"
#include "include/render_blending.h"

namespace qv::plot {

// The buffer clips lines half a pixel inside its clip rectangle. This moves a line end in that outer half pixel to the
// pixel's centre, so that a line along a side of the plot box is visible, as it is with the painters.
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
          clip_(*RenderBufferGetClipRect(buffer)),
          offsetFactor_(buffer->getFaceOffsetFactor(buffer)),
          offsetBias_(buffer->getFaceOffsetBias(buffer)) {}
    ~RenderBufferState() {
        RenderBufferSetClipRect(buffer_, &clip_);
        setFaceOffset(offsetFactor_, offsetBias_);
        buffer_->cornerShift = 0;
        stopBlending();
    }
    RenderBufferState(const RenderBufferState&) = delete;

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
