/*
 * Gathers triangles in one open batch for each layer and brings them into the render buffer's
 * pixels in settle(). Opaque batches are drawn into the targets as they end, and settle() copies
 * the result; transparent batches wait and are then blended over it, with the targets' depths and
 * serials bound. A batch takes its state when it ends, so a change of state must first end the
 * batches that read it. Without targets the same calls only gather and discard.
 */
#include "render/opengl/frame.h"

#include <malloc.h>

#include <algorithm>
#include <utility>

#include "platform/core/core.h"
#include "render/opengl/context_use.h"
#include "render/opengl/fragment_lists.h"
#include "render/opengl/shaders.h"

namespace qv::opengl {
namespace {

constexpr size_t verticesPerBatch = 64'000;

void makeEmpty(Batch& batch) {
    // An empty batch must not keep the tables alive. The vectors are cleared rather than replaced,
    // so their memory serves the next triangles.
    batch.state.colormap = batch.state.texture = nullptr;
    batch.features = 0;
    batch.vertices.clear();
    batch.details.clear();
}

}  // namespace

// The textures and the two framebuffers of one size. Both construction and destruction call the
// driver, so they need a ContextUse around them.
struct Frame::Targets {
    const int width, height;
    Texture colors{GL_RGBA8, width, height};  // alpha 0: nothing was drawn here since the last settle()
    Texture serials{GL_R32UI, width, height};
    Texture depths{GL_DEPTH_COMPONENT32F, width, height};
    GLuint opaque = 0;
    GLuint unattached = 0;  // for the transparent triangles, which read the targets
    bool isComplete;

    Targets(int width, int height) : width(width), height(height) {
        gl.GenFramebuffers(1, &unattached);
        gl.BindFramebuffer(GL_FRAMEBUFFER, unattached);
        gl.FramebufferParameteri(GL_FRAMEBUFFER, GL_FRAMEBUFFER_DEFAULT_WIDTH, width);
        gl.FramebufferParameteri(GL_FRAMEBUFFER, GL_FRAMEBUFFER_DEFAULT_HEIGHT, height);
        gl.GenFramebuffers(1, &opaque);
        gl.BindFramebuffer(GL_FRAMEBUFFER, opaque);
        const GLenum outputs[] = {GL_COLOR_ATTACHMENT0, GL_COLOR_ATTACHMENT1};
        gl.FramebufferTexture(GL_FRAMEBUFFER, outputs[0], colors.name(), 0);
        gl.FramebufferTexture(GL_FRAMEBUFFER, outputs[1], serials.name(), 0);
        gl.FramebufferTexture(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, depths.name(), 0);
        gl.DrawBuffers(2, outputs);
        isComplete = gl.CheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE;
    }
    ~Targets() {
        // A software driver's textures leave holes in the heap, 1 to 2 MB for a figure, that the next ones do not fit
        // into. To give them back takes a third as long as a figure does, so many figures share that.
        constexpr int mostKept = 32;
        static int kept = 0;
        if (++kept % mostKept == 0) malloc_trim(0);
        // The names of a lost context may belong to other objects by now, so they are not deleted.
        if (!colors.isAlive()) return;
        gl.DeleteFramebuffers(1, &opaque);
        gl.DeleteFramebuffers(1, &unattached);
    }
    zkrect whole() const { return {0, 0, height, width}; }
};

Frame::Frame(RenderBuffer& buffer) : buffer_(buffer) {}
Frame::~Frame() {
    const ContextUse use;
    targets_.reset();
}

bool Frame::hasTargets() const { return targets_ && targets_->colors.isAlive(); }

bool Frame::resize(int width, int height) {
    if (hasTargets() && targets_->width == width && targets_->height == height) return true;
    const bool hasDriver = driver();  // asked first, because it may make the context
    const ContextUse use;
    // The old targets go before the new ones are made, so both never take memory at once. They
    // also go if the new size is empty or refused.
    targets_.reset();
    if (!hasDriver || width <= 0 || height <= 0) return true;
    if (std::max(width, height) > driver()->maxFrameSize) return false;
    targets_ = std::make_unique<Targets>(width, height);
    if (!targets_->isComplete) targets_.reset();
    return targets_ != nullptr;
}

void Frame::start() {
    for (Batch& batch : open_) makeEmpty(batch);
    for (Extent& extent : extent_) extent = {};
    waitingCount_ = 0;
    serial_ = 0;
    // Makes clearDepth() clear even if nothing was drawn, since new targets have undefined
    // contents. Its settle() finds no triangles, because they were discarded above.
    hasDepths_ = true;
    if (!hasTargets()) return;
    const ContextUse use;
    clearColors(targets_->whole());
    clearDepth();
}

void Frame::clearColors(const zkrect& box) {
    const GLfloat nothing[4] = {};
    gl.BindFramebuffer(GL_FRAMEBUFFER, targets_->opaque);
    scissor(box);
    gl.ClearBufferfv(GL_COLOR, 0, nothing);
}

void Frame::clearDepth() {
    // The pending triangles belong to the old depths, so they are finished before these are
    // cleared.
    settle();
    // The flag is reset only if there are targets, and a second call with no opaque batch drawn in
    // between clears nothing.
    if (!hasTargets() || !std::exchange(hasDepths_, false)) return;
    const ContextUse use;
    const GLfloat farthest = 1;
    const GLuint noSerial[4] = {};
    gl.BindFramebuffer(GL_FRAMEBUFFER, targets_->opaque);
    scissor(targets_->whole());
    gl.ClearBufferfv(GL_DEPTH, 0, &farthest);
    gl.ClearBufferuiv(GL_COLOR, 1, noSerial);
}

// ---- Batches ----

void Frame::setClip(const zkrect& clip) {
    const zkrect& old = state_.clip;
    if (clip.left == old.left && clip.top == old.top && clip.right == old.right && clip.bottom == old.bottom) return;
    // Both batches end before the assignment, because endBatch() copies state_ and their triangles
    // need the old clip.
    endBatch(Layer::opaque);
    endBatch(Layer::transparent);
    state_.clip = clip;
}

void Frame::setDashes(const LineStylePattern& pattern) {
    change(state_.dashes.bits, pattern.bits, dashed);
    change(state_.dashes.period, pattern.period, dashed);
}

void Frame::add(Layer layer, uint32_t features, std::span<const Vertex> corners, const Detail* details) {
    static constexpr uint8_t triangles[] = {0, 1, 2, 0, 2, 3};
    // Three corners give 3 vertices, the first three indices. Four give 6, as the triangles 0 1 2
    // and 0 2 3.
    const size_t count = 3 * (corners.size() - 2);
    if (open(layer).vertices.size() + count > verticesPerBatch) endBatch(layer);
    Batch& batch = open(layer);
    batch.features |= features;
    if (features & detailed) {
        // Details run parallel to the vertices, so earlier primitives without any are padded here.
        // After 6 plain vertices a detailed triangle resizes to 6 and appends 3; endBatch() pads
        // for plain ones that follow.
        batch.details.resize(batch.vertices.size());
        for (size_t i = 0; i < count; ++i) batch.details.push_back(details[triangles[i]]);
    }
    // Both triangles of a quadrilateral share one serial. The first is 1, as 0 marks a pixel
    // without one.
    ++serial_;
    for (size_t i = 0; i < count; ++i) {
        Vertex& vertex = batch.vertices.emplace_back(corners[triangles[i]]);
        vertex.serial = serial_;
        vertex.features = features;
    }
    Extent& extent = extent_[static_cast<int>(layer)];
    for (const Vertex& corner : corners)
        extent = {std::min(extent.left, corner.x), std::min(extent.top, corner.y), std::max(extent.right, corner.x),
                  std::max(extent.bottom, corner.y)};
}

void Frame::endBatchesWith(uint32_t features) {
    // A batch without these features does not read the changed part, so it may stay open.
    for (Layer layer : {Layer::opaque, Layer::transparent})
        if (open(layer).features & features) endBatch(layer);
}

void Frame::endBatch(Layer layer) {
    Batch& batch = open(layer);
    if (batch.vertices.empty()) return;
    batch.state = state_;
    if (batch.features & detailed) batch.details.resize(batch.vertices.size());
    if (layer == Layer::transparent) {
        if (waitingCount_ == waiting_.size()) waiting_.emplace_back();
        // The open batch gets the slot's old memory in exchange. After start() that slot may still
        // hold discarded triangles, which makeEmpty() below removes.
        std::swap(batch, waiting_[waitingCount_++]);
    } else if (hasTargets()) {
        const ContextUse use;
        gl.BindFramebuffer(GL_FRAMEBUFFER, targets_->opaque);
        drawBatch(batch, {Pass::opaque, targets_->width, targets_->height, targets_->whole()});
        hasDepths_ = true;
    }
    makeEmpty(batch);
}

// ---- Settling ----

zkrect Frame::Extent::take(const RenderBuffer& buffer) {
    // Adding 1 before the cut makes the far edges exclusive: from 2.4 to 5.7 gives 2 to 6, the
    // columns 2 to 5. An extent without corners comes out reversed, with left at the width and
    // right at 0.
    const auto inside = [](float place, int size) { return static_cast<int>(std::clamp<float>(place, 0, size)); };
    const zkrect box = {inside(top, buffer.height), inside(left, buffer.width), inside(bottom + 1, buffer.height),
                        inside(right + 1, buffer.width)};
    *this = {};
    return box;
}

void Frame::copyOpaquePixels(const zkrect& box) {
    const int width = box.right - box.left, height = box.bottom - box.top;
    readBack_.resize(std::max(readBack_.size(), static_cast<size_t>(width) * height));
    const ContextUse use;
    gl.BindFramebuffer(GL_FRAMEBUFFER, targets_->opaque);
    // This format puts alpha in the top byte and blue in the lowest, so opaque red reads as
    // 0xffff0000 and is stored as 0xff0000. Where alpha is 0 the buffer keeps its pixel.
    gl.ReadPixels(box.left, box.top, width, height, GL_BGRA, GL_UNSIGNED_INT_8_8_8_8_REV, readBack_.data());
    const uint32_t* drawn = readBack_.data();
    for (int y = box.top; y < box.bottom; ++y, drawn += width) {
        uint32_t* row = buffer_.colorBuffer + int64_t{y} * buffer_.width + box.left;
        for (int x = 0; x < width; ++x) row[x] = drawn[x] >> 24 ? drawn[x] & 0xffffff : row[x];
    }
    // Otherwise the next settle() would copy these pixels again, over whatever was blended or
    // drawn on them since.
    clearColors(box);
}

void Frame::settle() {
    endBatch(Layer::opaque);
    endBatch(Layer::transparent);
    const zkrect opaqueBox = extent_[static_cast<int>(Layer::opaque)].take(buffer_),
                 transparentBox = extent_[static_cast<int>(Layer::transparent)].take(buffer_);
    // Only the count is reset; the batches stay in place, so the span remains valid while they are
    // blended.
    const std::span<Batch> batches(waiting_.data(), std::exchange(waitingCount_, 0));
    const bool canDraw = hasTargets();
    bool isComplete = true;
    // The opaque pixels must be in the buffer first, because the transparent layers are blended
    // over them there.
    if (canDraw && !isEmpty(opaqueBox)) copyOpaquePixels(opaqueBox);
    if (canDraw && !isEmpty(transparentBox)) {
        const ContextUse use;
        gl.BindFramebuffer(GL_FRAMEBUFFER, targets_->unattached);
        targets_->depths.bindTo(depthUnit);
        targets_->serials.bindTo(serialUnit);
        isComplete = blendBatches(batches, transparentBox, buffer_);
    }
    for (Batch& batch : batches) makeEmpty(batch);
    // Comes last, when the ContextUse has ended and the batches are empty.
    if (!isComplete) dqWarningMsgIdAndTxt("ZEVRA:qv:opengl", "Insufficient memory to render the transparent objects");
}

}  // namespace qv::opengl
