// Images: picks the cell under each pixel of the destination and turns it into a colour.
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <vector>

#include "platform/window/drawing/cell_target.h"
#include "platform/window/drawing/colors.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/drawing/image_cells.h"
#include "platform/window/drawing/internals.h"
#include "platform/window/drawing/pixel_canvas.h"

namespace {

// Borrows the data and the table, so both must outlive the drawing call. The table is read only
// for indexed pictures.
struct Picture {
    const void* data;
    int type;  // ImageDataType
    bool trueColor;
    int rows, columns;
    bool reversedColumns;  // the lowest column on the right
    bool rowsDown;         // the lowest row at the top
    Real_rect source;      // what is shown, in cells
    const Colortable_tag* table;
};

// Cells of one table row each.
template <class T>
struct Indexed {
    const T* data;
    // Refers to the cache inside packedRows, so no other table may be packed while cells are being
    // read. It must not be empty, since both branches below use size() - 1 or clamp to size();
    // withCells sees to that.
    const std::vector<uint32_t>& colors;

    template <class Put>
    void pixel(size_t cell, Put put) const {
        const T value = data[cell];
        if constexpr (std::is_same_v<T, double>) {
            constexpr double noRow = -32768;
            if (std::isnan(value) || value == noRow) return;
            // Limits first, then truncates, then counts from 0: with 64 rows, 2.7 reads entry 1, 0
            // reads entry 0 and 100 reads entry 63.
            put(colors[size_t(std::clamp(value, 1.0, double(colors.size()))) - 1]);
        } else {
            // Integers already count from 0 and are unsigned here, so only the upper end needs a
            // limit.
            put(colors[std::min<size_t>(value, colors.size() - 1)]);
        }
    }
};

// Cells of red, green and blue in three planes.
template <class T>
struct TrueColor {
    const T* data;
    // Cells in one plane, which is the distance from a cell's red to its green: with 2 by 3 cells,
    // cell 4 has its green at 10 and its blue at 16.
    size_t plane;
    // Brings the stored values to the range 0 to 1 that packedColor expects; a uint16_t of 65535
    // becomes 1.
    double scale;

    template <class Put>
    void pixel(size_t cell, Put put) const {
        const double r = double(data[cell]) * scale, g = double(data[cell + plane]) * scale,
                     b = double(data[cell + 2 * plane]) * scale;
        // One test covers the three values, as a NaN in one of them makes the sum NaN. Such a cell
        // puts nothing and leaves its pixel alone.
        if (!std::isnan(r + g + b)) put(packedColor(r, g, b));
    }
};
// Bytes already have the range of a packed channel, so they are shifted into place without the
// detour through doubles.
struct TrueColorBytes {
    const uint8_t* data;
    size_t plane;

    template <class Put>
    void pixel(size_t cell, Put put) const {
        put(uint32_t(data[cell]) << 16 | uint32_t(data[cell + plane]) << 8 | data[cell + 2 * plane]);
    }
};

// Chooses the cell type once per picture, so that the loop passed as `use` is compiled for each
// type and does not branch on it per pixel. With an unlisted type or an empty table `use` is not
// called, and nothing is drawn.
template <class Use>
void withCells(const Picture& picture, Use use) {
    // Widened before multiplying, so that the product of two large ints does not overflow.
    const size_t plane = size_t(picture.rows) * picture.columns;
    if (picture.trueColor) {
        switch (picture.type) {
            case IMG_DOUBLE:
                return use(TrueColor<double>{static_cast<const double*>(picture.data), plane, 1});
            case IMG_UINT16:
                return use(TrueColor<uint16_t>{static_cast<const uint16_t*>(picture.data), plane, 1 / 65535.0});
            case IMG_UINT8:
                return use(TrueColorBytes{static_cast<const uint8_t*>(picture.data), plane});
            case IMG_LOGICAL:
                return use(TrueColor<uint8_t>{static_cast<const uint8_t*>(picture.data), plane, 1});
        }
        return;
    }
    const std::vector<uint32_t>& colors = packedRows(picture.table);
    // A null table ends here too, as packedRows gives no rows for it.
    if (colors.empty()) return;
    switch (picture.type) {
        case IMG_DOUBLE:
            return use(Indexed<double>{static_cast<const double*>(picture.data), colors});
        case IMG_UINT16:
            return use(Indexed<uint16_t>{static_cast<const uint16_t*>(picture.data), colors});
        case IMG_UINT8:
        case IMG_LOGICAL:
            return use(Indexed<uint8_t>{static_cast<const uint8_t*>(picture.data), colors});
    }
}

// Calls put(x, y, colour) for the pixels of `visible`, a part of the destination's width x height pixels.
template <class Put>
void sample(const Picture& picture, int width, int height, const zkrect& visible, Put put) {
    // At least one row and column are needed, because cellsUnder limits its cells to 0 to count -
    // 1.
    if (!picture.data || picture.rows < 1 || picture.columns < 1 || !hasArea(visible)) return;
    const Real_rect& source = picture.source;
    // Works out the cell of each pixel column and row once, instead of at each pixel. Four pixels
    // showing cells 0 to 2 have their middles at 0.25, 0.75, 1.25 and 1.75 and so read 0, 0, 1, 1;
    // reversed, 1, 1, 0, 0.
    const auto columns = cellsUnder(visible.left, visible.right, width, source.left, source.right,
                                    picture.reversedColumns, picture.columns);
    const auto rows =
        cellsUnder(visible.top, visible.bottom, height, source.top, source.bottom, !picture.rowsDown, picture.rows);
    // Strips of columns: the data runs down the columns, and a whole row would miss the cache at each pixel. The
    // processor fetches ahead only in a few columns at once.
    constexpr int strip = 4;
    // Pixels arrive strip by strip and not row by row, so `put` must place each one by its x and
    // y.
    withCells(picture, [&](const auto& cells) {
        for (int left = visible.left; left < visible.right; left += strip)
            for (int y = visible.top; y < visible.bottom; ++y)
                for (int x = left; x < std::min(left + strip, visible.right); ++x)
                    cells.pixel(size_t(columns[x - visible.left]) * picture.rows + rows[y - visible.top],
                                [&](uint32_t color) { put(x, y, color); });
    });
}

Picture pictureOf(const void* data, int type, bool trueColor, int M, int N, int fx, int fy, const Real_rect* source,
                  const Colortable_tag* table) {
    // Without a source the whole picture is shown: N columns across and M rows down.
    return {data, type, trueColor, M, N, fx != 0, fy != 0, source ? *source : Real_rect{0, 0, double(N), double(M)},
            table};
}

struct SampledPicture {
    std::vector<uint32_t> pixels;
    std::vector<uint8_t> mask;  // empty if all cells have a colour
    const uint8_t* maskOrNull() const { return mask.empty() ? nullptr : mask.data(); }
};

// The pixels of `part`, when the picture fills width x height of them.
SampledPicture sampled(const Picture& picture, int width, int height, const zkrect& part) {
    const int partWidth = part.right - part.left;
    // Packed colours leave the top byte 0, so this value cannot be mistaken for a cell's colour.
    constexpr uint32_t none = 0xff000000;  // is no colour
    SampledPicture result;
    result.pixels.assign(size_t(partWidth) * (part.bottom - part.top), none);
    // x and y count from the corner of the whole destination, while the buffer holds only `part`,
    // hence the subtraction.
    sample(picture, width, height, part, [&, pixels = result.pixels.data()](int x, int y, uint32_t color) {
        pixels[size_t(y - part.top) * partWidth + (x - part.left)] = color;
    });
    // Whatever still holds the marker got no colour. The mask is built only in that case, and
    // maskOrNull passes null when every pixel is to be drawn.
    if (std::ranges::find(result.pixels, none) != result.pixels.end()) {
        result.mask.resize(result.pixels.size());
        std::ranges::transform(result.pixels, result.mask.begin(), [](uint32_t pixel) { return pixel != none; });
    }
    return result;
}

// Returns false if some cells are smaller than a pixel.
bool drawCells(CellTarget& target, const zkrect& at, Picture picture) {
    const Real_rect shown = picture.source;
    // Widens the shown range to whole cells, for example 0.5 to 2.5 becomes 0 to 3; the fractions
    // are handed to the target separately.
    const double left = std::floor(shown.left), top = std::floor(shown.top), right = std::ceil(shown.right),
                 bottom = std::ceil(shown.bottom);
    // The comparisons are negated as a whole, so that NaN limits are refused as well. Passing them
    // also keeps the cell buffer small: at most about two cells more than pixels in each
    // direction.
    if (!hasArea(at) || !(shown.left < shown.right && shown.right - shown.left <= at.right - at.left) ||
        !(shown.top < shown.bottom && shown.bottom - shown.top <= at.bottom - at.top))
        return false;
    const int columns = int(right - left), rows = int(bottom - top);
    // With a source of exactly columns by rows cells, sampling at that size gives one pixel per
    // cell. The picture was passed by value, so the caller can still sample the original source
    // when this function returns false.
    picture.source = {left, top, right, bottom};
    const SampledPicture cells = sampled(picture, columns, rows, {0, 0, rows, columns});
    // Finds the shown range inside the cell buffer, which sampling has already flipped when
    // reversed. For cells 0 to 2 with 0.5 to 2 shown, it is 0.5 to 2 unreversed, but 2 - 2 = 0 to
    // 2 - 0.5 = 1.5 reversed.
    const auto fromStart = [](double start, double low, double high, double end, bool reversed) {
        return reversed ? std::pair(end - high, end - low) : std::pair(low - start, high - start);
    };
    const auto [firstColumn, lastColumn] = fromStart(left, shown.left, shown.right, right, picture.reversedColumns);
    const auto [firstRow, lastRow] = fromStart(top, shown.top, shown.bottom, bottom, !picture.rowsDown);
    target.cells(
        at, {columns, rows, cells.pixels.data(), cells.maskOrNull(), {firstColumn, firstRow, lastColumn, lastRow}});
    return true;
}

int drawPicture(WinRec* window, const Spoint2* corners, const Picture& picture) {
    DrawTarget* target = currentTarget(window);
    // Only corners 0 and 2 are read, as top left and bottom right; the rectangle takes y before x.
    const zkrect at = {corners[0].y, corners[0].x, corners[2].y, corners[2].x};
    // A page can take the cells themselves instead of sampled pixels. The call to cells carries no
    // draw mode, so background mode goes through drawPixels below.
    CellTarget* page = window->drawing.mode == DRAW_BACKGROUND ? nullptr : pageBehind(target);
    if (page && drawCells(*page, at, picture)) return 1;
    // Only what lies on the target is sampled, so a picture enlarged far beyond the window costs
    // no more than its visible pixels.
    const zkrect visible = target ? intersection(at, target->bounds()) : zkrect{};
    if (!hasArea(visible)) return 1;
    // The visible part as seen from the picture's own corner: with at.left = -50 and visible.left
    // = 0 it starts at 50. Sampling still gets the full width and height, so that clipping does
    // not shift the cells.
    const zkrect part = {visible.top - at.top, visible.left - at.left, visible.bottom - at.top,
                         visible.right - at.left};
    const SampledPicture pixels = sampled(picture, at.right - at.left, at.bottom - at.top, part);
    drawPixels(window, visible, pixels.pixels.data(), pixels.maskOrNull());
    return 1;
}

int warpIndexed(WinRec* window, const Spoint2* corners, int M, int N, const void* data, int type, int fx, int fy,
                Colortable_tag* table, const Real_rect* source) {
    return drawPicture(window, corners, pictureOf(data, type, false, M, N, fx, fy, source, table));
}
int warpTrueColor(WinRec* window, const Spoint2* corners, const Real_rect* source, Colortable_tag* table,
                  const void* data, int type, int M, int N, int fx, int fy) {
    return drawPicture(window, corners, pictureOf(data, type, true, M, N, fx, fy, source, table));
}

}  // namespace

// The two wm_ functions below reach warpIndexed and warpTrueColor through these slots. The
// argument orders differ: the true colour slot takes source and table before the data, the indexed
// one after it.
void installImageMethods(WindowMethods& methods) {
    methods.WarpImage = warpIndexed;
    methods.WarpImageTrueColor = warpTrueColor;
}

int wm_WarpImage(WinRec* window, const Spoint2 corners[4], int M, int N, const void* data, int type, int fx, int fy,
                 Colortable_tag* table, const Real_rect* source) {
    return callSlot(&WindowMethods::WarpImage, window, corners, M, N, data, type, fx, fy, table, source);
}
int wm_WarpImageTrueColor(WinRec* window, const Spoint2 corners[4], const Real_rect* source, Colortable_tag* table,
                          const void* data, int type, int M, int N, int fx, int fy) {
    return callSlot(&WindowMethods::WarpImageTrueColor, window, corners, source, table, data, type, M, N, fx, fy);
}

void ExtractSubMatrixAndInterpolateIntoPixmap(WinRec*, void* firstPixel, int bytesPerPixel, int stride, int w, int h,
                                              const void* data, int type, int trueColor, int, int M, int N, int fx,
                                              int fy, const Real_rect* source, Colortable_tag* table) {
    // The pixels are written as whole uint32_t values, so another pixel size leaves the buffer
    // untouched.
    if (!firstPixel || bytesPerPixel != 4) return;
    auto* pixels = static_cast<uint32_t*>(firstPixel);
    // No mask is made here: pixels whose cell has no colour keep what the caller's buffer held.
    // The row offset is computed in 64 bits, so that y times stride does not overflow an int.
    sample(pictureOf(data, type, trueColor != 0, M, N, fx, fy, source, table), w, h, {0, 0, h, w},
           [&](int x, int y, uint32_t color) { pixels[int64_t(y) * stride + x] = color; });
}
