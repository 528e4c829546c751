// Pictures are converted and compressed row by row: the first use of fresh memory for a whole one would take longer
// than writing it.
#include "platform/window/drawing/png_file.h"

#include <png.h>

#include <vector>

#include "platform/core/replace_file.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/drawing/internals.h"
#include "platform/window/drawing/window_png.h"

namespace {

struct PixelRows {
    const uint32_t* first;
    int width, height;
    int stride;                // pixels from one row to the next
    double pixelsPerInch = 0;  // 0: not stored
};

void unpackRow(const uint32_t* pixels, int width, uint8_t* rgb) {
    for (int x = 0; x < width; ++x) {
        const uint32_t pixel = pixels[x];
        *rgb++ = uint8_t(pixel >> 16);
        *rgb++ = uint8_t(pixel >> 8);
        *rgb++ = uint8_t(pixel);
    }
}

// libpng reports errors with longjmp, so nothing in here may need a destructor.
bool encode(png_struct* png, png_info* info, const PixelRows& rows, uint8_t* rgb) {
    // An error in a libpng call below comes back to this line, with a value other than 0.
    if (setjmp(png_jmpbuf(png))) return false;
    constexpr int bitsPerChannel = 8, fastCompression = 3;
    png_set_IHDR(png, info, rows.width, rows.height, bitsPerChannel, PNG_COLOR_TYPE_RGB, PNG_INTERLACE_NONE,
                 PNG_COMPRESSION_TYPE_BASE, PNG_FILTER_TYPE_BASE);
    png_set_sRGB(png, info, PNG_sRGB_INTENT_PERCEPTUAL);
    constexpr double inchesPerMeter = 1 / 0.0254;
    // 300 pixels per inch become 11811 per metre. For 0 the sum is 0.5, which is cut to 0 and
    // means that no resolution is stored.
    const auto pixelsPerMeter = png_uint_32(rows.pixelsPerInch * inchesPerMeter + 0.5);
    const bool isPage = pixelsPerMeter > 0;
    if (isPage) png_set_pHYs(png, info, pixelsPerMeter, pixelsPerMeter, PNG_RESOLUTION_METER);
    png_write_info(png, info);
    if (!isPage) {  // pages are written less often, and are sent to others
        // Set before the first row, with which compression begins.
        png_set_filter(png, PNG_FILTER_TYPE_BASE, PNG_NO_FILTERS);
        png_set_compression_level(png, fastCompression);
    }
    for (int y = 0; y < rows.height; ++y) {
        // `rgb` is reused for each row and must hold three bytes per pixel. The stride may exceed
        // the width, so rows are found by the stride alone.
        unpackRow(rows.first + size_t(y) * rows.stride, rows.width, rgb);
        png_write_row(png, rgb);
    }
    png_write_end(png, info);
    return true;
}

bool writeRows(FILE* file, const PixelRows& rows) {
    // Owned here and not in encode(), so that a longjmp does not skip its destructor.
    std::vector<uint8_t> rgb(size_t{3} * rows.width);
    // An error handler must not return to libpng, so this one jumps to the setjmp in encode().
    const auto failSilently = [](png_struct* png, const char*) { png_longjmp(png, 1); };
    const auto ignoreWarning = [](png_struct*, const char*) {};
    png_struct* png = png_create_write_struct(PNG_LIBPNG_VER_STRING, nullptr, failSilently, ignoreWarning);
    png_info* info = png_create_info_struct(png);
    png_init_io(png, file);
    // A null png leads libpng to return a null info as well, so this one test covers both
    // allocations.
    const bool written = info && encode(png, info, rows, rgb.data());
    png_destroy_write_struct(&png, &info);
    return written;
}

std::error_code replaceWithRows(const char* path, const PixelRows& rows) {
    if (!path || !rows.first || rows.width < 1 || rows.height < 1) return make_error_code(std::errc::invalid_argument);
    return utReplaceFile(path, [&](FILE* file) { return writeRows(file, rows); });
}

}  // namespace

// Writes to a file that is already open, from rows without gaps between them.
bool writePng(FILE* file, const uint32_t* pixels, int width, int height, double pixelsPerInch) {
    return writeRows(file, {pixels, width, height, width, pixelsPerInch});
}

bool wm_WritePng(const char* path, const uint32_t* pixels, int width, int height) {
    // An error_code converts to true when it holds an error, hence the negation.
    return !replaceWithRows(path, {pixels, width, height, width});
}

std::error_code wm_WriteWindowPng(const char* path, WinRec* window, int width, int height) {
    const PixelTarget* buffer = window->system ? &window->system->buffer : nullptr;
    // The buffer is read in place, without a captured copy, only when both of these are unset and
    // it covers the wanted size.
    if (buffer && !layControlsOver && !layFramePeersOver && width <= buffer->width() && height <= buffer->height())
        return replaceWithRows(path, {buffer->row(0), width, height, buffer->stride()});
    // The captured pixels are a temporary that lives until the call has returned, so the pointer
    // stays valid while the file is written.
    return replaceWithRows(path, {capturePixels(window, {0, 0, height, width}).data(), width, height, width});
}
