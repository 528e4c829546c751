// The hit test of surfaces. The grid is divided into blocks. Where they lie in the window is kept until the surface is
// transformed again, so that a click has to project only the few blocks around it.
#include <algorithm>

#include "axes/axes_data.h"
#include "axes/mapping/data_mapping.h"
#include "include/internal/axes_services.h"
#include "platform/window/drawing/rectangles.h"
#include "plot_objects/common/clicked_face.h"
#include "plot_objects/common/plot_class.h"
#include "plot_objects/surface/surface_grid.h"

namespace qv::surface {
namespace {

// Tests one click. The constructor fills the list of block rectangles if a transform has emptied
// it; depth() then compares the click with these rectangles and projects the triangles of the
// blocks that are near. The data of the object must stay in place meanwhile, as data_ is a
// reference and grid_ points into its arrays.
class ClickOnSurface {
public:
    ClickOnSurface(GObject_tag* object, GObject_tag* axes, Spoint2 click)
        : data_(*surfaceDataOf(object)),
          grid_(data_),
          toPixel_(*get_axis_render_data(axes)),
          click_(click),
          hit_(click, data_.lineWidth, axesDataOf(axes).projection) {
        if (data_.hitBlocks.empty()) findBlocks();
    }

    // Returns the depth of the nearest triangle that is hit.
    std::optional<double> depth() {
        // Thick edges can be hit from outside the triangle, so the search area grows with the line
        // width. A width of 2 gives a reach of 3: a click at x = 100 looks from 97 to 103.
        const int reach = saturate<int>(std::min<double>(data_.lineWidth, farthestPixel)) + 1;
        const zkrect near = {click_.y - reach, click_.x - reach, click_.y + reach, click_.x + reach};
        const zkrect* place = data_.hitBlocks.data();
        forEachBlock([&](const Block& block) {
            // The rectangles carry no block number and are matched by order alone. The pointer
            // must therefore advance for skipped blocks too, and findBlocks must use the same
            // forEachBlock.
            if (guiSectRect(place++, &near)) testBlock(block);
        });
        return hit_.depth();
    }

private:
    struct Block {
        int row, column, lastRow, lastColumn;  // of its vertices
    };
    template <class Act>
    void forEachBlock(Act act) const {
        // Neighbouring blocks share their border vertices, so no cell falls between them. With 40
        // rows the blocks span rows 0 to 16, 16 to 32 and 32 to 39.
        constexpr int side = 16;
        for (int c = 0; c + 1 < grid_.columns; c += side)
            for (int r = 0; r + 1 < grid_.rows; r += side)
                act(Block{r, c, std::min(r + side, grid_.rows - 1), std::min(c + side, grid_.columns - 1)});
    }

    Real_point3 pointAt(int r, int c) const {
        const auto [x, y, z] = grid_.place(r, c);
        return toPixel_(x, y, z);
    }
    static Spoint2 pixelOf(const Real_point3& p) { return {saturate<int16_t>(p.x), saturate<int16_t>(p.y)}; }

    void findBlocks() {
        std::vector<zkrect> found;
        forEachBlock([&](const Block& block) {
            // Starts inside out, so that the first point sets all four sides. A block made up of
            // breaks stays that way and covers no pixel.
            zkrect place = {INT16_MAX, INT16_MAX, INT16_MIN, INT16_MIN};
            for (int c = block.column; c <= block.lastColumn; ++c)
                for (int r = block.row; r <= block.lastRow; ++r) {
                    const Real_point3 point = pointAt(r, c);
                    if (plot::isBreak(point)) continue;
                    // The projected place of such a vertex does not tell where the visible part
                    // lies. The block takes the full 16-bit range, which later points cannot
                    // shrink, and so remains a candidate for any click.
                    if (toPixel_.isBehindCamera(point)) place = {INT16_MIN, INT16_MIN, INT16_MAX, INT16_MAX};
                    const Spoint2 p = pixelOf(point);
                    place = {std::min<int>(place.top, p.y), std::min<int>(place.left, p.x),
                             std::max<int>(place.bottom, p.y), std::max<int>(place.right, p.x)};
                }
            found.push_back(place);
        });
        data_.hitBlocks = std::move(found);
    }

    void testBlock(const Block& block) {
        // Stops before the last row and column, which are the far corners of the last cells, so no
        // cell is tested in two blocks.
        for (int c = block.column; c < block.lastColumn; ++c)
            for (int r = block.row; r < block.lastRow; ++r) {
                const Real_point3 first = pointAt(r, c), last = pointAt(r + 1, c + 1);
                testTriangle({first, pointAt(r, c + 1), last});
                testTriangle({first, pointAt(r + 1, c), last});
            }
    }

    void testTriangle(const std::array<Real_point3, 3>& corners) {
        if (std::ranges::any_of(corners, plot::isBreak)) return;
        // Asked for each triangle, so those wholly in front are tested with their own corners and
        // the others with the part that partInFront leaves.
        if (std::ranges::any_of(corners, [this](const Real_point3& p) { return toPixel_.isBehindCamera(p); }))
            hit_.add(gui_objects::partInFront({corners.begin(), corners.end()}));
        else
            hit_.add(corners);
    }

    SurfaceData& data_;
    const SurfaceGrid grid_;
    const axes::DataToPixel toPixel_;
    const Spoint2 click_;
    plot::ClickedFace hit_;
};

}  // namespace

bool surface_object_in_rect(GObject_tag* object, const zkrect* rect) {
    // Comes first because the bounds read on the next line must be current.
    GObject_tag* axes = plot::axesWithCurrentBounds(object);
    if (!axes || !guiSectRect(rect, &object->bounds) || !surface_ok_to_render(object, CHECK_SILENTLY)) return false;
    // A rectangle with any width or height selects the surface by its bounds alone. Only a single
    // point goes on to the triangles.
    if (rect->left != rect->right || rect->top != rect->bottom) return true;
    const Spoint2 click = {saturate<int16_t>(rect->left), saturate<int16_t>(rect->top)};
    const std::optional<double> depth = ClickOnSurface(object, axes, click).depth();
    if (depth) object->hitDepth = *depth;
    return depth.has_value();
}

}  // namespace qv::surface
