#include "render/opengl/fragment_lists.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>
#include <vector>

#include "include/render_shading.h"
#include "render/opengl/shaders.h"

namespace qv::opengl {
namespace {

constexpr uint32_t lowThreeBytes = 0xffffff;

// As the shader writes it. The two bytes of the alpha are the high bytes of `link` and `color`.
struct Fragment {
    uint32_t link;
    float depth;
    uint32_t order;  // twice the serial, plus 1 for a line
    uint32_t color;

    uint32_t next() const { return link & lowThreeBytes; }  // counted from 1; 0 ends the list
    uint32_t rgb() const { return color & lowThreeBytes; }
    float alpha() const { return static_cast<float>(color >> 24 << 8 | link >> 24) * (1.f / 65535); }
    bool isOfLine() const { return order & 1; }
};

// Kept in floats from layer to layer, so that rounding errors do not add up.
class Mixture {
public:
    explicit Mixture(uint32_t pixel) : channels_(unpack(pixel)) {}
    void cover(uint32_t pixel, float alpha) { channels_ += (unpack(pixel) - channels_) * alpha; }
    uint32_t pixel() const {
        const auto bytes = __builtin_convertvector(channels_ + 0.5f, Integers);
        return bytes[0] << 16 | bytes[1] << 8 | bytes[2];
    }

private:
    using Floats = float __attribute__((vector_size(16)));
    using Integers = int32_t __attribute__((vector_size(16)));
    static Floats unpack(int32_t pixel) {
        return __builtin_convertvector(Integers{pixel >> 16, pixel >> 8, pixel, 0} & 255, Floats);
    }
    Floats channels_;
};

// `layers` holds the fragments of one pixel. Those of one line overlap at its joints, and faces share edges: of line
// fragments with one colour and nearly one depth only the strongest counts.
uint32_t blendLayers(uint32_t pixel, std::span<Fragment> layers, float sameDepth) {
    // The nearest comes first. In a flat plot that is the order of the list already.
    const auto isInFront = [](const Fragment& a, const Fragment& b) {
        return a.depth != b.depth ? a.depth < b.depth : a.order > b.order;
    };
    if (!std::is_sorted(layers.begin(), layers.end(), isInFront)) std::sort(layers.begin(), layers.end(), isInFront);
    Mixture mixture(pixel);
    for (auto layer = layers.rbegin(); layer != layers.rend(); ++layer) {
        auto twin = layer->isOfLine() ? layer + 1 : layers.rend();
        const auto isClose = [&] { return twin != layers.rend() && layer->depth - twin->depth <= sameDepth; };
        while (isClose() && !(twin->isOfLine() && twin->rgb() == layer->rgb())) ++twin;
        if (!isClose()) {
            mixture.cover(layer->rgb(), layer->alpha());
        } else if (layer->alpha() > twin->alpha()) {
            twin->link = layer->link;
            twin->color = layer->color;
        }
    }
    return mixture.pixel();
}

class StorageBuffer {
public:
    explicit StorageBuffer(int binding) : binding_(binding) { gl.GenBuffers(1, &name_); }

    // Returns false if the driver has no memory for it.
    bool resize(int64_t bytes) {
        bind();
        if (bytes == bytes_) return true;
        gl.GetError();
        gl.BufferData(GL_SHADER_STORAGE_BUFFER, bytes, nullptr, GL_DYNAMIC_READ);
        bytes_ = gl.GetError() == GL_NO_ERROR ? bytes : 0;
        return bytes_ > 0;
    }
    bool resizeToZeros(int64_t bytes) {
        if (!resize(bytes)) return false;
        gl.ClearBufferData(GL_SHADER_STORAGE_BUFFER, GL_R32UI, GL_RED_INTEGER, GL_UNSIGNED_INT, nullptr);
        return true;
    }
    void bind() const { gl.BindBufferBase(GL_SHADER_STORAGE_BUFFER, binding_, name_); }

private:
    int binding_;
    GLuint name_ = 0;
    int64_t bytes_ = 0;
};

template <class T>
class Mapped {
public:
    Mapped(const StorageBuffer& buffer, int64_t count) : buffer_(buffer) {
        buffer_.bind();
        values =
            static_cast<const T*>(gl.MapBufferRange(GL_SHADER_STORAGE_BUFFER, 0, count * sizeof(T), GL_MAP_READ_BIT));
    }
    ~Mapped() {
        buffer_.bind();
        if (values) gl.UnmapBuffer(GL_SHADER_STORAGE_BUFFER);
    }
    Mapped(const Mapped&) = delete;

    const T* values;  // null if memory ran out

private:
    const StorageBuffer& buffer_;
};

int64_t areaOf(const zkrect& box) { return int64_t{box.right - box.left} * (box.bottom - box.top); }

// Drivers shade small blocks of pixels together, so the fragments of a block lie together in memory.
template <class Visit>
void forEachPixelByTiles(const zkrect& box, Visit visit) {
    constexpr int tile = 16;
    for (int top = box.top; top < box.bottom; top += tile)
        for (int left = box.left; left < box.right; left += tile)
            for (int y = top; y < std::min<int>(top + tile, box.bottom); ++y)
                for (int x = left; x < std::min<int>(left + tile, box.right); ++x) visit(x, y);
}

double estimateFragments(std::span<const Batch> batches, const zkrect& box) {
    const auto largest = static_cast<float>(areaOf(box));
    double sum = 0;
    for (const Batch& batch : batches)
        for (size_t i = 0; i < batch.vertices.size(); i += 3) {
            const Vertex &a = batch.vertices[i], &b = batch.vertices[i + 1], &c = batch.vertices[i + 2];
            sum += std::min(largest, std::abs((b.x - a.x) * (c.y - a.y) - (c.x - a.x) * (b.y - a.y)) / 2);
        }
    return sum;
}

// All frames share one instance. That is safe because no user code runs while it is in use.
class FragmentLists {
public:
    // Splits the box into bands of rows by the estimated number of fragments, which avoids passes that overflow.
    bool blendInBands(std::span<const Batch> batches, const zkrect& box, RenderBuffer& buffer) {
        constexpr double reserve = 1.3;
        const int rows = box.bottom - box.top;
        const double needed = reserve * estimateFragments(batches, box) / static_cast<double>(largestCapacity_);
        const auto bands = static_cast<int>(std::min<double>(needed + 1, rows));
        for (int i = 0; i < bands; ++i) {
            const zkrect band = {box.top + rows * i / bands, box.left, box.top + rows * (i + 1) / bands, box.right};
            if (!blend(batches, band, buffer)) return false;
        }
        return true;
    }

private:
    // Splits the box where the driver's limit is too small for all its fragments, so that no layer is dropped.
    bool blend(std::span<const Batch> batches, const zkrect& box, RenderBuffer& buffer) {
        while (areaOf(box) <= largestCapacity_) {
            const std::optional<int64_t> count = collect(batches, box, buffer);
            if (!count) return false;
            if (*count <= capacity_) return *count == 0 || resolve(*count, box, buffer);
            capacity_ = std::min(*count + *count / 4, largestCapacity_);
            if (*count > capacity_) break;
        }
        if (areaOf(box) == 1) return false;
        zkrect first = box, second = box;
        if (box.bottom - box.top > 1)
            first.bottom = second.top = (box.top + box.bottom) / 2;
        else
            first.right = second.left = (box.left + box.right) / 2;
        return blend(batches, first, buffer) && blend(batches, second, buffer);
    }

    // Returns the number of fragments, including those that did not fit.
    std::optional<int64_t> collect(std::span<const Batch> batches, const zkrect& box, const RenderBuffer& buffer) {
        if (!fragments_.resize(capacity_ * sizeof(Fragment)) || !heads_.resizeToZeros(areaOf(box) * sizeof(uint32_t)) ||
            !counter_.resizeToZeros(sizeof(uint32_t)))
            return std::nullopt;
        for (const Batch& batch : batches)
            drawBatch(batch, {Pass::lists, buffer.width, buffer.height, box, static_cast<int>(capacity_)});
        gl.MemoryBarrier(GL_BUFFER_UPDATE_BARRIER_BIT);
        uint32_t count = 0;
        counter_.bind();
        gl.GetBufferSubData(GL_SHADER_STORAGE_BUFFER, 0, sizeof count, &count);
        return count;
    }

    bool resolve(int64_t count, const zkrect& box, RenderBuffer& buffer) {
        const Mapped<uint32_t> heads(heads_, areaOf(box));
        const Mapped<Fragment> fragments(fragments_, count);
        if (!heads.values || !fragments.values) return false;
        const auto sameDepth = static_cast<float>(buffer.faceOffsetBias * zbuffer::depthPerBias / farthestDepth);
        forEachPixelByTiles(box, [&](int x, int y) {
            const uint32_t head = heads.values[int64_t{y - box.top} * (box.right - box.left) + x - box.left];
            if (head == 0) return;
            layers_.clear();
            for (uint32_t i = head; i != 0; i = layers_.back().next()) layers_.push_back(fragments.values[i - 1]);
            uint32_t& pixel = buffer.colorBuffer[int64_t{y} * buffer.width + x];
            pixel = blendLayers(pixel, layers_, sameDepth);
        });
        return true;
    }

    const int64_t largestCapacity_ = std::min<int64_t>(driver()->maxStorageBytes / sizeof(Fragment), lowThreeBytes);
    int64_t capacity_ = std::min<int64_t>(1 << 20, largestCapacity_);
    StorageBuffer heads_{headBinding}, fragments_{fragmentBinding}, counter_{counterBinding};
    std::vector<Fragment> layers_;
};

}  // namespace

bool blendBatches(std::span<const Batch> batches, const zkrect& box, RenderBuffer& buffer) {
    static auto& lists = *new std::map<int, FragmentLists>;  // by context
    return lists[contextNumber].blendInBands(batches, box, buffer);
}

uint32_t blendPixel(uint32_t below, uint32_t above, float alpha) {
    Mixture mixture(below);
    mixture.cover(above, alpha);
    return mixture.pixel();
}

}  // namespace qv::opengl
