/*
 * Draws one page through Cairo and writes it to disk in a single step at the end. For PDF,
 * PostScript and SVG, Cairo sends its output through append() into a string; for PNG the drawing
 * stays in an image surface until write() encodes it. The caller draws on target() and then calls
 * save(), which finishes the target and the surface, checks for errors, and only then replaces the
 * file.
 */
#include "platform/printing/page_file.h"

#include <cairo-pdf.h>
#include <cairo-ps.h>
#include <cairo-svg.h>

#include "platform/core/replace_file.h"
#include "platform/printing/temporary_memory.h"
#include "platform/window/drawing/window_png.h"

namespace hardcopy {
namespace {

constexpr double pointsPerInch = 72;

bool showsPaper(Format format) { return format == Format::pdf || format == Format::ps; }

// Cairo is C code, which an exception must not cross, so running out of memory becomes a status
// that the surface keeps and save() reports.
cairo_status_t append(void* bytes, const unsigned char* data, unsigned length) {
    try {
        static_cast<std::string*>(bytes)->append(reinterpret_cast<const char*>(data), length);
        return CAIRO_STATUS_SUCCESS;
    } catch (const std::bad_alloc&) {
        return CAIRO_STATUS_NO_MEMORY;
    }
}

cairo_surface_t* makeSurface(Format format, const PageLayout& page, std::string* bytes) {
    // Converts the drawing's pixels to points: at 600 pixels per inch, 3000 pixels make 360
    // points.
    const double pointsPerPixel = pointsPerInch / page.resolution;
    switch (format) {
        case Format::pdf:
            return cairo_pdf_surface_create_for_stream(append, bytes, page.paperWidth, page.paperHeight);
        case Format::ps: {
            // Must live until the surface exists, since its destructor deals with the file that
            // Cairo has opened by then. The return value is made before the destructor runs.
            const TemporaryFilesInMemory inMemory;
            return cairo_ps_surface_create_for_stream(append, bytes, page.paperWidth, page.paperHeight);
        }
        case Format::svg: {
            cairo_surface_t* surface = cairo_svg_surface_create_for_stream(append, bytes, page.width * pointsPerPixel,
                                                                           page.height * pointsPerPixel);
            cairo_svg_surface_set_document_unit(surface, CAIRO_SVG_UNIT_PT);  // newer versions of Cairo take pixels
            return surface;
        }
        default:
            return cairo_image_surface_create(CAIRO_FORMAT_RGB24, page.width, page.height);
    }
}

}  // namespace

std::optional<Format> formatNamed(std::string_view name) {
    constexpr std::pair<std::string_view, Format> formats[] = {
        {"pdf", Format::pdf}, {"ps", Format::ps}, {"svg", Format::svg}, {"png", Format::png}};
    for (const auto& [known, format] : formats)
        if (known == name) return format;
    return std::nullopt;
}

void PageFile::SurfaceReleaser::operator()(cairo_surface_t* surface) const { cairo_surface_destroy(surface); }

// The surface keeps a pointer to bytes_ and may write to it until it is destroyed. The members are
// therefore declared in the order bytes_, surface_, target_, and destroyed in reverse.
PageFile::PageFile(Format format, const PageLayout& page)
    : format_(format),
      surface_(makeSurface(format, page, &bytes_)),
      target_(surface_.get(), page.width, page.height, page.resolution, showsPaper(format) ? page.left : 0,
              showsPaper(format) ? page.top : 0) {
    constexpr uint32_t white = 0xffffff;
    // A new image surface is all zeros, which is black in this pixel format.
    if (format == Format::png) target_.fillRect(target_.bounds(), {white, DRAW_NORMAL, white});
}

std::string PageFile::save(const char* path) {
    target_.finish();
    if (const char* failure = target_.failure()) return failure;
    // Finishing sends the last of the output through append(), so the status and bytes_ are
    // complete only afterwards. An image is left unfinished because write() still needs its
    // pixels.
    if (format_ != Format::png) cairo_surface_finish(surface_.get());
    const cairo_status_t status = cairo_surface_status(surface_.get());
    if (status != CAIRO_STATUS_SUCCESS) return cairo_status_to_string(status);
    if (format_ == Format::svg && !target_.completeSvg(bytes_)) return "A part of the drawing is missing";
    // A program may have a tmpfile() of its own, or load this library too late for Cairo to find ours.
    if (format_ == Format::ps && bytes_.find("\nshowpage\n") == std::string::npos)
        return "There is no room for a temporary file";

    const std::error_code error = utReplaceFile(path, [&](FILE* file) { return write(file); });
    return error ? error.message() : "";
}

bool PageFile::write(FILE* file) const {
    if (format_ != Format::png) return fwrite(bytes_.data(), 1, bytes_.size(), file) == bytes_.size();
    // Cairo requires a flush before its pixels are read directly.
    cairo_surface_flush(surface_.get());
    const auto* pixels = reinterpret_cast<const uint32_t*>(cairo_image_surface_get_data(surface_.get()));
    const zkrect size = target_.bounds();
    return pixels && writePng(file, pixels, size.right, size.bottom, target_.pixelsPerInch());
}

}  // namespace hardcopy
