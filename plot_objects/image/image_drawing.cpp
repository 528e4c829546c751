// Projects images, draws their visible cells into the window or the depth buffer, and tests them for hits.
#include <algorithm>
#include <cmath>
#include <numeric>

#include "include/axes.h"
#include "include/images.h"
#include "include/internal/figure_services.h"
#include "include/internal/selection_handles.h"
#include "include/render_buffer.h"
#include "object_model/redraw.h"
#include "platform/window/drawing/image_cells.h"
#include "plot_objects/common/data_limits.h"
#include "plot_objects/common/flat_shapes.h"
#include "plot_objects/common/pixel_points.h"
#include "plot_objects/common/render_buffer_state.h"
#include "plot_objects/image/image_object.h"

namespace qv::image {
namespace {

using plot::PixelCorners;

// The transformed data are four points. The first is the outer corner of the first cell, the third that of the last.
constexpr int cornerCount = 4;

bool isEmpty(const zkrect& r) { return r.right <= r.left || r.bottom <= r.top; }

// ---- The place ----

// Returns the edge at the first cell, then that at the last.
std::array<double, 2> edgesAlong(ImageObject& image, int axis) {
    NReals* positions = image.positionsAlong(axis);
    std::array<double, 2> edges;
    ComputeImageEdges(positions, image.cellCount(axis), &edges[0], &edges[1]);
    if (positions->count > 1 && positions->data[0] > positions->data[positions->count - 1])
        std::swap(edges[0], edges[1]);
    return edges;
}

zkrect visiblePixels(GObject_tag* image, const PixelCorners& corners) {
    zkrect clip = get_parent_figure(image)->bounds;
    if (image->clipping) guiSectRect(&clip, get_axis_smallbounds(get_parent_axes(image)), &clip);
    const auto pixel = [](double value) { return saturate<int>(utDoubleScalarRound(value)); };
    const zkrect visible = {std::max(pixel(corners.top()), clip.top), std::max(pixel(corners.left()), clip.left),
                            std::min(pixel(corners.bottom()), clip.bottom),
                            std::min(pixel(corners.right()), clip.right)};
    return withinReach(visible);
}

// Returns the part of `count` cells, which reach from pixel `first` to pixel `last`, between two other pixels.
std::pair<double, double> cellsBetween(int low, int high, double first, double last, int count) {
    const double cellSize = std::abs(last - first) / count;
    const double from = (first > last ? first - high : low - first) / cellSize;
    const double to = (first > last ? first - low : high - first) / cellSize;
    return {from > 0 ? from : 0, to < count ? to : count};
}

// Returns the new bounds.
zkrect place(ImageObject& image, const PixelCorners& corners) {
    const zkrect r = image.pixels = visiblePixels(&image, corners);
    const auto [left, right] = cellsBetween(r.left, r.right, corners.first.x, corners.last.x, image.columns());
    const auto [top, bottom] = cellsBetween(r.top, r.bottom, corners.first.y, corners.last.y, image.rows());
    image.source = {left, top, right, bottom};
    return {r.top - 1, r.left - 1, r.bottom + 1, r.right + 1};
}

// ---- The cells ----

// The arguments that the window and the render buffer take to draw an image.
struct Picture {
    Spoint2 corners[cornerCount];
    int rows, columns;
    const void* data;
    ImageDataType type;
    Real_rect source;
    bool columnsRunLeft, rowsRunDown;
    std::vector<double> indices;                       // owns the data of a scaled image
    std::vector<int> keptRows = {}, keptColumns = {};  // the image's cells that `indices` holds
};

// Returns the cells of one direction that show, in ascending order, and makes [low, high] refer to that list. Where
// there are more cells than pixels, it has one cell for each pixel.
std::vector<int> keepShownCells(double& low, double& high, int count, int pixels, bool isReversed) {
    const int first = saturate<int>(std::floor(low)), end = saturate<int>(std::ceil(high));
    if (end - first <= pixels) {
        std::vector<int> cells(end - first);
        std::iota(cells.begin(), cells.end(), first);
        low -= first;
        high -= first;
        return cells;
    }
    std::vector<int> cells = cellsUnder(0, pixels, pixels, low, high, isReversed, count);
    if (isReversed) std::ranges::reverse(cells);
    low = 0;
    high = pixels;
    return cells;
}

// Maps values through the colour limits to rows of the colormap, counted from 1. NaN stays NaN.
struct ColorScale {
    double low, rowsPerUnit, rows;

    double operator()(double value) const { return std::clamp((value - low) * rowsPerUnit + 1, 1.0, rows); }
    double operator()(std::integral auto value) const {
        const double row = (value - low) * rowsPerUnit;
        return row > 0 ? std::min(std::trunc(row), rows - 1) + 1 : 1;
    }
};

// Only the cells under pixels are scaled, so a redraw costs about the same for an image of any size. The indices are
// doubles whatever the data are, because the colormap may be longer than a byte can count.
template <class T>
void scaleColors(Picture& picture, ImageObject& image, int colormapLength) {
    const double* limits = GetArdRenderLimits(get_parent_axes(&image)) + 2 * plot::colorDimension;
    const ColorScale scale = {limits[0], colormapLength / (limits[1] - limits[0]), static_cast<double>(colormapLength)};
    Real_rect& source = picture.source;
    const zkrect& r = image.pixels;
    const std::vector<int> columns =
        keepShownCells(source.left, source.right, picture.columns, r.right - r.left, picture.columnsRunLeft);
    const std::vector<int> rows =
        keepShownCells(source.top, source.bottom, picture.rows, r.bottom - r.top, !picture.rowsRunDown);

    picture.indices.resize(rows.size() * columns.size());
    double* index = picture.indices.data();
    for (int column : columns) {
        const T* values = static_cast<const T*>(picture.data) + static_cast<size_t>(column) * picture.rows;
        for (int row : rows) *index++ = scale(values[row]);
    }
    picture.rows = static_cast<int>(rows.size());
    picture.columns = static_cast<int>(columns.size());
    picture.data = picture.indices.data();
    picture.type = IMG_DOUBLE;
    picture.keptRows = rows;
    picture.keptColumns = columns;
}

ImageDataType dataTypeOf(const ImageObject& image) {
    switch (dqClassOf(image.colors.get())) {
        case dqLOGICAL:
            return image.isTrueColor() ? IMG_LOGICAL : IMG_UINT8;
        case dqUINT8:
            return IMG_UINT8;
        case dqUINT16:
            return IMG_UINT16;
        default:
            return IMG_DOUBLE;
    }
}

// Returns nothing if no cell shows.
std::optional<Picture> pictureOf(ImageObject& image, const TransformedData* data) {
    const plot::PixelPoints corners = plot::pixelPoints(data, cornerCount);
    GObject_tag* figure = get_parent_figure(&image);
    const zkrect& r = image.pixels;
    // A listener of the bounds may have replaced the data since they were placed.
    const Real_rect source = {image.source.left, image.source.top,
                              std::min<double>(image.source.right, image.columns()),
                              std::min<double>(image.source.bottom, image.rows())};
    const bool hasCells =
        std::ceil(source.right) > std::floor(source.left) && std::ceil(source.bottom) > std::floor(source.top);
    if (corners.empty() || !gf_window(figure) || isEmpty(r) || !hasCells) return std::nullopt;
    const int colormapLength = get_ColortablePtr_colormap_length(figure_get_ColortablePtr(figure));
    if (colormapLength < 1 && !image.isTrueColor()) return std::nullopt;

    const auto at = [](int x, int y) { return Spoint2{saturate<int16_t>(x), saturate<int16_t>(y)}; };
    // The flips come from the corners, which reflect the axis directions, XData, YData and any mirroring transform.
    Picture picture = {.corners = {at(r.left, r.top), at(r.left, r.bottom), at(r.right, r.bottom), at(r.right, r.top)},
                       .rows = image.rows(),
                       .columns = image.columns(),
                       .data = dqElements(image.colors.get()),
                       .type = dataTypeOf(image),
                       .source = source,
                       .columnsRunLeft = corners[0].x > corners[2].x,
                       .rowsRunDown = corners[0].y < corners[2].y,
                       .indices = {}};
    if (image.isScaled && !image.isTrueColor()) {
        const auto scale = picture.type == IMG_DOUBLE   ? scaleColors<double>
                           : picture.type == IMG_UINT16 ? scaleColors<uint16_t>
                                                        : scaleColors<uint8_t>;
        scale(picture, image, colormapLength);
    }
    return picture;
}

// ---- Before drawing ----

bool hasShownCells(GObject_tag* object) {
    const ObjectRef ref(object);
    return object->visible && plot::isSeenFromAbove(object) && ref && !dqHoldsNothing(imageOf(object).colors.get());
}

bool alphasFit(const ImageObject& image) {
    const dqArray_tag* alphas = image.alphas.get();
    return dqCount(alphas) == 1 || (dqRows(alphas) == image.rows() && dqGetN(alphas) == image.columns());
}

// Returns one alpha for all cells, or one for each cell of the picture.
std::vector<float> alphasOf(ImageObject& image, const Picture& picture) {
    std::vector<float> all = plot::alphasOf(&image, image.alphas.get(), image.alphaMapping);
    if (all.empty() || !alphasFit(image)) return {1};  // a listener has replaced the data since they were checked
    if (all.size() == 1 || picture.indices.empty()) return all;
    std::vector<float> kept;
    kept.reserve(picture.indices.size());
    for (int column : picture.keptColumns)
        for (int row : picture.keptRows) kept.push_back(all[static_cast<size_t>(column) * image.rows() + row]);
    return kept;
}

// The handles are at the centres of the corner cells.
SelectionHandles* newCornerHandles(ImageObject& image) {
    const NReals x = *image.positionsAlong(plot::xDimension), y = *image.positionsAlong(plot::yDimension);
    std::vector<Real_point3> places;
    for (int row = 0; row < std::min(y.count, 2); ++row)
        for (int column = 0; column < std::min(x.count, 2); ++column)
            places.push_back({x.data[column * (x.count - 1)], y.data[row * (y.count - 1)], 0});
    return newDataPointHandles(&image, places.data(), static_cast<int>(places.size()));
}

}  // namespace

TransformedData* transform(GObject_tag* object, int objectIndex, DepthSortEntry* entries) {
    const ObjectRef ref(object);
    ImageObject& image = imageOf(object);
    const auto corners = plot::projectCorners(object, edgesAlong(image, plot::xDimension).data(),
                                              edgesAlong(image, plot::yDimension).data());
    if (entries) entries[0] = {objectIndex, corners ? std::max(corners->first.x, corners->last.x) : 0, 0};
    if (!ref) return nullptr;
    TransformedPtr result;
    zkrect bounds = image.pixels = {};
    if (corners) {
        const auto& [first, last] = *corners;
        const Real_point3 ring[cornerCount] = {first, {first.x, last.y, first.z}, last, {last.x, first.y, last.z}};
        result.reset(plot::newPixelPoints(ring));
        bounds = place(image, *corners);
    }
    sgo_bounds(object, &bounds);  // notifies listeners
    return result.release();
}

DepthSortPolygon* outlineOf(GObject_tag*, int, TransformedData* data) {
    return data ? plot::newOutline(plot::pixelPoints(data, cornerCount)) : nullptr;
}

int paint(GObject_tag* object, int, TransformedData* data, void*) {
    ImageObject& image = imageOf(object);
    const std::optional<Picture> p = pictureOf(image, data);
    if (!p) return 0;
    GObject_tag* figure = get_parent_figure(object);
    WinRec* window = gf_window(figure);
    Colortable_tag* table = figure_get_ColortablePtr(figure);
    if (wm_GetDrawMode(window) == DRAW_BACKGROUND)
        wm_PaintRect(window, &image.pixels);
    else if (image.isTrueColor())
        wm_WarpImageTrueColor(window, p->corners, &p->source, table, p->data, p->type, p->rows, p->columns,
                              p->columnsRunLeft, p->rowsRunDown);
    else
        wm_WarpImage(window, p->corners, p->rows, p->columns, p->data, p->type, p->columnsRunLeft, p->rowsRunDown,
                     table, &p->source);
    return 0;
}

int drawIntoBuffer(GObject_tag* object, TransformedData* data, RenderBuffer* buffer) {
    ImageObject& image = imageOf(object);
    const std::optional<Picture> p = pictureOf(image, data);
    if (!p) return 0;
    const plot::RenderBufferState state(buffer);
    std::vector<float> alphas;
    if (Blending* blending = plot::blendingFor(object, buffer)) {
        alphas = alphasOf(image, *p);
        if (alphas.size() == 1)
            blending->corner[0] = alphas[0];
        else
            blending->plane = alphas.data();
    }
    const ImageSlot draw = image.isTrueColor() ? buffer->drawImageTrueColor : buffer->drawImageIndexed;
    draw(buffer, p->corners, p->rows, p->columns, p->data, p->type, &p->source, p->columnsRunLeft, p->rowsRunDown);
    return 0;
}

bool isOkToRender(GObject_tag* object, int) {
    const ObjectRef ref(object);
    const bool hasCells = hasShownCells(object);
    if (!ref) return false;
    ImageObject& image = imageOf(object);
    const bool isOk = hasCells && alphasFit(image);
    const bool hasHandles = isOk && object->selected && object->selectionHighlight;
    freeSelectionHandles(std::exchange(image.selectionHandles, hasHandles ? newCornerHandles(image) : nullptr));
    if (hasCells && !isOk)
        dqWarningMsgIdAndTxt("ZEVRA:qv:image:BadAlphaDataDimensions",
                             "Dimensions of AlphaData must be 1x1, or must match CData.");
    return isOk;
}

bool isInRect(GObject_tag* object, const zkrect* rect) {
    const ObjectRef ref(object);
    if (!hasShownCells(object) || !alphasFit(imageOf(object))) return false;
    const TransformedPtr data(GO_GetTransformedData(object, -1, nullptr));
    if (!data || !ref || isEmpty(object->bounds)) return false;
    zkrect area = object->bounds;
    if (object->clipping && !guiSectRect(&area, get_axis_smallbounds(get_parent_axes(object)), &area)) return false;
    if (!ref || !guiSectRect(rect, &area)) return false;
    object->hitDepth = plot::pixelPoints(data.get(), cornerCount)[0].z;
    return true;
}

}  // namespace qv::image
