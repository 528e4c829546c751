#include "platform/window/drawing/png_file.h"

#include <png.h>

#include <memory>

#include "platform/core/replace_file.h"

bool wm_WritePng(const char* path, const uint32_t* pixels, int width, int height) {
    if (!path || !pixels || width < 1 || height < 1) return false;
    const size_t count = size_t(width) * height;
    const auto rgb = std::make_unique_for_overwrite<uint8_t[]>(count * 3);
    for (size_t i = 0; i < count; ++i) {
        rgb[3 * i] = uint8_t(pixels[i] >> 16);
        rgb[3 * i + 1] = uint8_t(pixels[i] >> 8);
        rgb[3 * i + 2] = uint8_t(pixels[i]);
    }

    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    image.width = width;
    image.height = height;
    image.format = PNG_FORMAT_RGB;
    image.flags = PNG_IMAGE_FLAG_FAST;
    const bool written = !utReplaceFile(
        path, [&](FILE* file) { return png_image_write_to_stdio(&image, file, 0, rgb.get(), 0, nullptr); });
    png_image_free(&image);
    return written;
}
