// The update pass: computes the render data of an axes on their first use after a change. The steps are in other files.
// This one has their order, and shrinks the plot box until the labels fit.
#include <algorithm>
#include <cmath>

#include "axes/axes_data.h"
#include "axes/axes_object.h"
#include "axes/axis_data_limits.h"
#include "axes/labels/rules.h"
#include "axes/mapping/data_mapping.h"
#include "axes/properties/automatic_values.h"
#include "axes/update_steps.h"
#include "include/internal/figure_services.h"
#include "include/internal/plot_services.h"
#include "include/internal/selection_handles.h"
#include "include/internal/text_editing.h"
#include "include/internal/ui_containers.h"
#include "object_model/object_ref.h"
#include "object_model/values/device_pixels.h"
#include "platform/core/core.h"

using namespace gui_objects;

namespace {

int runningPasses = 0;  // while it is not 0, no axes starts a pass

struct RunningPass {
    PassesHeld others;
    utInterruptMode deferred{0};
};

struct QVAxisLimitsProxy : data_space_utils::AxisLimitsProxy {
    AxesData& axes;

    explicit QVAxisLimitsProxy(AxesData& axes) : axes(axes) {}
    void setLimits(int axis, double low, double high) override {
        if (!isLimitManual(axis)) return;  // announceLimits() stores the automatic ones
        axes.limits[axis][0] = low;
        axes.limits[axis][1] = high;
    }
    double getLimit(int axis, int end) override { return axes.limits[axis][end]; }
    bool isLimitManual(int axis) override { return axes.limitMode[axis] == MODE_MANUAL; }
    bool isLogScale(int axis) override { return axes.scale[axis] == SCALE_LOG; }
    Vector3d getPlotBoxAspectRatio() override { return Vector3d(Point3d(axes.plotBoxAspectRatio)); }
    void setPlotBoxAspectRatio(const Point3d& p) override { axes.plotBoxAspectRatio = {p.x, p.y, p.z}; }
    Vector3d getDataAspectRatio() override { return Vector3d(Point3d(axes.dataAspectRatio)); }
    void setDataAspectRatio(const Point3d& p) override { axes.dataAspectRatio = {p.x, p.y, p.z}; }
    bool isPlotBoxAspectRatioModeAuto() override { return axes.plotBoxAspectRatioMode == MODE_AUTO; }
    bool isDataAspectRatioModeAuto() override { return axes.dataAspectRatioMode == MODE_AUTO; }
    void setAspectRatio(double a, double b) override {
        axes.aspectRatio[0] = a;
        axes.aspectRatio[1] = b;
    }
};

struct QVRenderLimitsProxy : data_space_utils::RenderLimitsProxy {
    AxisRenderData& data;

    explicit QVRenderLimitsProxy(AxisRenderData& data) : data(data) {}
    double getRenderLimit(int axis, int end) override { return data.renderLimits[axis][end]; }
    void setRenderLimits(int axis, double low, double high) override {
        data.renderLimits[axis][0] = low;
        data.renderLimits[axis][1] = high;
    }
    void setLimitsStretched(int axis, bool value) override { data.limitsStretched[axis] = value; }
    bool hasDistinctLimits(int axis) override { return !data.limitsWereEqual[axis]; }
};

// Returns the rectangle that positions are measured against, in window pixels.
zkrect positionReference(GObject_tag* axes, WinRec* window) {
    GObject_tag* parent = ggo_parent(axes);
    if (parent && utInstanceOf(UICONTAINER_object, parent->classId))
        if (const zkrect* inner = getUiContainerInnerPixelPosition(parent)) return *inner;
    zkrect drawable;
    wm_GetDrawableRect(window, &drawable);
    return drawable;
}

zkrect inWindow(WinRec* window, UnitPos position, const zkrect& reference) {
    zkrect pixels;
    getUnitPosPixelRect(window, &position, &reference, &pixels);
    guiOffsetRect(&pixels, reference.left, reference.top);
    return pixels;
}

// By how much labels reach beyond a rectangle on each side; never negative.
struct Overhang {
    int top, left, bottom, right;

    Overhang(const zkrect& labels, const zkrect& around)
        : top(excess(around.top, labels.top)),
          left(excess(around.left, labels.left)),
          bottom(excess(labels.bottom, around.bottom)),
          right(excess(labels.right, around.right)) {}
    static int excess(int64_t a, int64_t b) { return static_cast<int>(std::clamp<int64_t>(a - b, 0, farthestPixel)); }
    bool isAny() const { return top || left || bottom || right; }
};

void keepOnePixel(zkrect& rect) {
    rect.bottom = std::max(rect.bottom, rect.top + 1);
    rect.right = std::max(rect.right, rect.left + 1);
}

void shrink(zkrect& rect, const Overhang& by) {
    rect = withinReach(rect);
    rect = {rect.top + by.top, rect.left + by.left, rect.bottom - by.bottom, rect.right - by.right};
    keepOnePixel(rect);  // however large the labels are
}

struct AxisFonts {
    dqFont font, expFont;
};
AxisFonts save_axis_fonts(const AxesData& axes) { return {axes.font, axes.expFont}; }

// A font that differs from the saved one was set by a listener during the pass, and stays.
void restore_axis_fonts(AxesData& axes, const AxisFonts& saved) {
    if (axes.font.isEqual(saved.font)) axes.font = saved.font;
    if (axes.expFont.isEqual(saved.expFont)) axes.expFont = saved.expFont;
}

// Undoes the height references that a pass gives to the fonts, also if it ends in an error.
struct WorkingFonts {
    AxesData& axes;
    const AxisFonts saved = save_axis_fonts(axes);
    ~WorkingFonts() { restore_axis_fonts(axes, saved); }
};

class UpdatePass {
public:
    UpdatePass(GObject_tag* object, WinRec* window)
        : object_(object),
          alive_(object),
          window_(window),
          windowUse_(window),
          axes_(axesDataOf(object)),
          data_(*axes_.renderData),
          reference_(positionReference(object, window)) {}

    void run();

private:
    void allocateColors();
    bool keepsManualCamera() const;
    zkrect computePositionPixelRect();
    void setAxisFontHeightReferences(const zkrect& plotBox);
    void widenDegenerateLimits();
    void computeAxisAspectRatios();
    bool layOut();
    zkrect computeLabelExtents();
    void announceLimits();
    void storeTightInset();

    GObject_tag* object_;
    const qv::ObjectRef alive_;
    WinRec* window_;
    const WindowUse windowUse_;  // a listener may move the axes to another figure and delete this one
    AxesData& axes_;
    AxisRenderData& data_;
    const zkrect reference_;
    zkrect extents_ = {};       // of the labels, after the last iteration
    bool layoutFixed_ = false;  // a manual camera decides the plot box; TightInset is 0
    bool outerLayout_ = false;  // the labels must fit into OuterPosition
};

void UpdatePass::allocateColors() {
    Colortable_tag* table = figure_get_ColortablePtr(get_parent_figure(object_));
    const auto allocate = [&](Color_tag* const* colors, int count) {
        if (count > 0 && colors[0] && !gotten(colors[0])) wm_AllocateFixedColors(window_, colors, count, table);
    };
    const ColorPtr* own = axes_.axisColors;
    Color_tag* const axisColors[axisCount] = {own[DIM_X].get(), own[DIM_Y].get(), own[DIM_Z].get()};
    allocate(axisColors, axisCount);
    Color_tag* const background = axes_.color.get();
    allocate(&background, 1);
    if (axes_.colorOrder) allocate(axes_.colorOrder->colors, axes_.colorOrder->count);
}

bool UpdatePass::keepsManualCamera() const {
    const bool isAutomatic = axes_.cameraViewAngleMode == MODE_AUTO && axes_.cameraTargetMode == MODE_AUTO &&
                             axes_.cameraPositionMode == MODE_AUTO;
    return !isAutomatic && !axes_.warpToFill;
}

zkrect UpdatePass::computePositionPixelRect() {
    if (axes_.activePositionProperty == ACTIVE_POSITION) return inWindow(window_, axes_.position, reference_);
    UnitPos position = axes_.outerPosition;
    const zkrect pixels = inWindow(window_, position, reference_);
    const zevraRect outer = *getUnitPosPosition(window_, &position, &reference_);
    zevraRect inset = *getUnitPosPosition0(window_, &axes_.looseInset, &pixels);  // left, bottom, right, top
    if (axes_.looseInset.getUnits() == UNITS_NORMALIZED)
        inset = {inset.x * outer.width, inset.y * outer.height, inset.width * outer.width, inset.height * outer.height};
    position.setPosition(outer.x + inset.x, outer.y + inset.y, outer.width - inset.x - inset.width,
                         outer.height - inset.y - inset.height);
    return inWindow(window_, position, reference_);
}

void UpdatePass::setAxisFontHeightReferences(const zkrect& plotBox) {
    const int height = plotBox.bottom - plotBox.top;
    axes_.font.setHeightReference(height, window_);
    axes_.expFont.setHeightReference(height, window_);
    for (GObject_tag* label : axes_.labelChildren)
        if (label)
            if (dqFont* font = get_text_font(label)) font->setHeightReference(height, window_);
}

// Widens limits that lie too close together for the precision of the transforms.
void UpdatePass::widenDegenerateLimits() {
    QVAxisLimitsProxy limits(axes_);
    for (int i = 0; i < axisCount; ++i) {
        double &low = data_.renderLimits[i][0], &high = data_.renderLimits[i][1];
        const double sum = std::abs(high) + std::abs(low);
        const double least = std::isinf(sum) ? std::abs(high) * 1e-10 + std::abs(low) * 1e-10 : 1e-10 * sum;
        if (!(least > high - low) || high < low) continue;  // decreasing ones cannot be shown at all
        const double middle = std::isinf(sum) ? high * 0.5 + low * 0.5 : (high + low) * 0.5;
        const double width = least * 1.1;
        high = middle + width * 0.5;
        low = middle - width * 0.5;
        limits.setLimits(i, low, high);
    }
}

void UpdatePass::computeAxisAspectRatios() {
    QVRenderLimitsProxy renderLimits(data_);
    QVAxisLimitsProxy limits(axes_);
    data_space_utils::computeAspectRatios(renderLimits, limits);
}

// Returns the box around the tick labels and around those labels that the user has not moved. A label needs room on the
// side of the plot box where it lies. Along the side it may be longer than the axes.
zkrect UpdatePass::computeLabelExtents() {
    using qv::axes::LabelPlace;
    zkrect all = data_.tickLabelExtents;
    const qv::axes::ViewAngles view = qv::axes::ViewAngles::of(object_);
    for (int i = 0; i < axisLabelCount; ++i) {
        GObject_tag* label = axes_.labelChildren[i];
        if (!label) continue;
        const bool isEdited = label->visible && get_text_editing(label);  // an editor shows it in its place
        if (!isEdited && !GO_OkToRender(label, CHECK_AND_WARN)) continue;
        if (data_.labelRecords[i].wasMoved(label)) continue;
        zkrect extent;
        get_text_pixel_extent(label, &extent);
        if (extent.top <= noPixel16 || (extent.top == extent.bottom && extent.left == extent.right)) continue;
        const LabelPlace place = i == LABEL_TITLE ? LabelPlace::below : qv::axes::labelPlace(view, i);
        if (place != LabelPlace::below) {
            all.left = std::min(all.left, extent.left);
            all.right = std::max(all.right, extent.right);
        }
        if (place == LabelPlace::below || place == LabelPlace::offset) {
            all.top = std::min(all.top, extent.top);
            all.bottom = std::max(all.bottom, extent.bottom);
        }
    }
    return all;
}

// Shrinks the plot box until the labels fit into the outer position. Returns false if the axes cannot be drawn.
bool UpdatePass::layOut() {
    constexpr int mostIterations = 3;
    const bool isOnePixelLarger = !svIsFeatureEnabled("CorrectMath");
    // Rounded before fixed aspect ratios stretch them: if the rounded limits fit the ratios, they stay.
    std::fill_n(data_.limitsStretched, axisCount, false);
    nicefyAxesLimits(data_, window_);
    computeAxisAspectRatios();
    for (int i = 0; i < mostIterations; ++i) {
        computeTransform(data_.transforms);
        if (!data_.renderable) return false;
        if (isOnePixelLarger) {
            ++data_.plotBoxRect.bottom;
            ++data_.plotBoxRect.right;
        }
        computeAxesTicks(data_, window_);
        computeTickLabels(data_, window_);
        if (!alive_) throw AxesDeleted();
        if (!outerLayout_) break;
        extents_ = computeLabelExtents();
        const Overhang overhang(extents_, inWindow(window_, axes_.outerPosition, reference_));
        if (!overhang.isAny()) break;
        shrink(data_.plotBoxRect, overhang);
        shrink(data_.positionRect, overhang);
    }
    if (!outerLayout_) extents_ = computeLabelExtents();
    return true;
}

// Automatic limits are stored only when they are final, so that listeners are notified once for each change.
void UpdatePass::announceLimits() {
    for (int i = 0; i < limitCount; ++i)
        if (axes_.limitMode[i] == MODE_AUTO)
            writeback_axis_lim(object_, i, data_.renderLimits[i][0], data_.renderLimits[i][1]);
}

void UpdatePass::storeTightInset() {
    double inset[4] = {};
    if (!layoutFixed_) {
        const Overhang overhang(extents_, data_.positionRect);
        const int pixels[4] = {overhang.left, overhang.bottom, overhang.right, overhang.top};
        std::copy_n(pixels, 4, inset);
        gsConvertRect(window_, inset, UNITS_DEVICE_PIXELS, axes_.position.getUnits(), &reference_);
    }
    writeback_axis_TightInset(object_, {inset[0], inset[1], inset[2], inset[3]});
}

void UpdatePass::run() {
    data_.valid = true;  // set first, so that a change by a listener during the pass clears it again
    data_.reference = reference_;
    data_.renderable = true;
    allocateColors();
    {
        const WorkingFonts fonts{axes_};
        layoutFixed_ = keepsManualCamera();
        outerLayout_ = axes_.activePositionProperty == ACTIVE_OUTER_POSITION && !layoutFixed_;
        data_.positionRect = computePositionPixelRect();
        keepOnePixel(data_.positionRect);
        data_.plotBoxRect = data_.positionRect;
        setAxisFontHeightReferences(data_.plotBoxRect);
        computeAxisDataLimits(data_);
        widenDegenerateLimits();
        const bool isDrawable = layOut();
        announceLimits();
        if (isDrawable) {
            storeTightInset();
            sync_axis_positions(object_);
        }
    }
    setAxisFontHeightReferences(data_.plotBoxRect);
}

void refreshSelectionHandles(GObject_tag* axes) {
    freeSelectionHandles(axes->selectionHandles);
    axes->selectionHandles = nullptr;
    if (!axes->selected || !axes->selectionHighlight) return;
    if (const zkrect* place = get_axis_PixelPosition(axes)) axes->selectionHandles = newRectangleHandles(axes, *place);
}

}  // namespace

PassesHeld::PassesHeld() { ++runningPasses; }
PassesHeld::~PassesHeld() { --runningPasses; }
bool isAxesUpdateRunning() { return runningPasses > 0; }

// The resize event of a window that a script has resized arrives later, so its size is compared too.
static bool isUpToDate(GObject_tag* axes, WinRec* window) {
    const AxisRenderData& data = *get_axis_render_data(axes);
    return data.valid && data.reference == positionReference(axes, window);
}

UpdateResult updateAxisRenderData(GObject_tag* axes) {
    const qv::ObjectRef ref(axes);
    WinRec* window = gf_window(get_parent_figure(axes));  // without one there are no pixels to compute
    if (window && runningPasses == 0 && !axes->applyingDefaults && !isUpToDate(axes, window)) {
        const RunningPass running;
        const AxesDataHold records(axes);
        records->renderData->valid = false;
        try {
            // The pass is repeated if a listener changed the axes. Some listeners do so every time, hence the limit.
            constexpr int mostRounds = 3;
            for (int i = 0; i < mostRounds && window && !records->renderData->valid; ++i) {
                UpdatePass(axes, window).run();
                window = gf_window(get_parent_figure(axes));
            }
        } catch (const AxesDeleted&) {
            return AXES_DELETED;
        } catch (...) {
            records->renderData->valid = false;
            throw;
        }
    }
    if (!ref.record()) return AXES_DELETED;
    refreshSelectionHandles(axes);
    return AXES_ALIVE;
}

TransformedData* axes_Transform(GObject_tag* axes, int, DepthSortEntry*) {
    updateAxisRenderData(axes);
    return nullptr;
}
