// A small render buffer whose contents read as a picture.
#pragma once

#include <initializer_list>
#include <memory>
#include <string>
#include <vector>

#include "include/internal/render_services.h"
#include "platform/window/drawing/colors.h"

constexpr double red[] = {1, 0, 0}, green[] = {0, 1, 0}, blue[] = {0, 0, 1}, white[] = {1, 1, 1}, black[] = {0, 0, 0};

// Red, green, blue and white, rows 0 to 3.
struct TestColors : Colortable_tag {
    double channels[12] = {1, 0, 0, 1, 0, 1, 0, 1, 0, 0, 1, 1};
    TestColors() : Colortable_tag{} {
        length = 4;
        map = channels;
    }
};

// Cleared to black and the farthest depth.
class TestBuffer {
public:
    TestBuffer(int width, int height) : buffer_(RenderBufferCreate(width, height, &colors)) { clear(); }

    RenderBuffer* get() const { return buffer_.get(); }
    RenderBuffer* operator->() const { return buffer_.get(); }
    operator RenderBuffer*() const { return buffer_.get(); }

    void clear() const {
        buffer_->clearColor(get(), black);
        buffer_->clearDepth(get());
    }

    uint32_t pixel(int x, int y) const { return buffer_->colorBuffer[y * buffer_->width + x]; }
    uint32_t depth(int x, int y) const { return buffer_->depthBuffer[y * buffer_->width + x]; }

    // A line for each row: '.' black, R, G and B for the pure colours, '#' for any other.
    std::string picture() const {
        std::string text;
        for (int y = 0; y < buffer_->height; ++y) {
            for (int x = 0; x < buffer_->width; ++x) text += letter(pixel(x, y));
            text += '\n';
        }
        return text;
    }

    TestColors colors;

private:
    static char letter(uint32_t pixel) {
        switch (pixel) {
            case 0:
                return '.';
            case 0xff0000:
                return 'R';
            case 0x00ff00:
                return 'G';
            case 0x0000ff:
                return 'B';
            default:
                return '#';
        }
    }
    struct Destroy {
        void operator()(RenderBuffer* buffer) const { buffer->destroy(buffer); }
    };
    std::unique_ptr<RenderBuffer, Destroy> buffer_;
};

// The rows of an expected picture.
inline std::string rows(std::initializer_list<const char*> lines) {
    std::string text;
    for (const char* line : lines) text.append(line).append("\n");
    return text;
}
