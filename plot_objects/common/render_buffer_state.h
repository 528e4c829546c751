// The settings of a render buffer that drawing an object changes. They are back at the end of the scope.
#pragma once

#include "include/render_buffer.h"

namespace qv::plot {

class RenderBufferState {
public:
    explicit RenderBufferState(RenderBuffer* buffer)
        : buffer_(buffer), clip_(buffer->clipRect), offsetFactor_(buffer->getFaceOffsetFactor(buffer)), offsetBias_(buffer->getFaceOffsetBias(buffer)) {}
    ~RenderBufferState() {
        RenderBufferSetClipRect(buffer_, &clip_);
        setFaceOffset(offsetFactor_, offsetBias_);
    }
    RenderBufferState(const RenderBufferState&) = delete;

    const zkrect& clip() const { return clip_; }   // as it was
    void setFaceOffset(double factor, double bias) {
        buffer_->setFaceOffsetFactor(buffer_, factor);
        buffer_->setFaceOffsetBias(buffer_, bias);
    }

private:
    RenderBuffer* buffer_;
    const zkrect clip_;
    const double offsetFactor_, offsetBias_;
};

}  // namespace qv::plot
