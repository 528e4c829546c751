/*
 * Writes an image of 32-bit pixels to a PNG file through libpng's simplified interface, and
 * returns false for unusable arguments or a failed write.
 */
#include "platform/window/png_file.h"

#include <png.h>

#include <vector>

bool wm_WritePng(const char* path, const uint32_t* pixels, int width, int height) {
    if (!path || !pixels || width < 1 || height < 1) return false;
    std::vector<uint8_t> rgb;
    rgb.reserve(size_t(width) * height * 3);
    for (size_t i = 0; i < size_t(width) * height; ++i)
        for (int shift : {16, 8, 0}) rgb.push_back(uint8_t(pixels[i] >> shift));

    png_image image = {};
    image.version = PNG_IMAGE_VERSION;
    image.width = width;
    image.height = height;
    image.format = PNG_FORMAT_RGB;
    image.flags = PNG_IMAGE_FLAG_FAST;
    // A row stride of 0 means that the rows follow each other without padding.
    const bool written = png_image_write_to_file(&image, path, 0, rgb.data(), 0, nullptr);
    png_image_free(&image);
    return written;
}
