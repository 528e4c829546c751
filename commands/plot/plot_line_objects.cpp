/*
 * Creates the lines or patches for groups of plot data and places them in an axes. For each
 * object, add calls startObject, gives it its style and data, and ends with finishObject, which
 * applies the user's settings and the parent. The first object also fixes the settings, axes,
 * parent and style cycle that the later ones share. Callbacks can delete an object or the axes at
 * many points, so references are tested again after such steps. Once all groups are added, the
 * caller runs the CreateFcns and then draws.
 */
#include "commands/plot/plot_line_objects.h"

#include <cstring>

#include "bridges/dictionary_bridge.h"
#include "include/internal/figure_services.h"
#include "include/property_access.h"
#include "object_model/gateways/gateways.h"
#include "object_model/listeners/callbacks.h"
#include "object_model/properties/defaults.h"
#include "object_model/redraw.h"
#include "plot_objects/common/plot_class.h"
#include "plot_objects/line/line_object.h"
#include "plot_objects/patch/gs_obj_patch.h"

namespace qv::commands {

void refuseParent(const char* className) {
    propFindFailedError("Bad value for", className, "Parent");
    // Reached only while property errors are off. The command cannot continue without an axes.
    dqErrorMsgIdAndTxt("ZEVRA:plot:NoAxes", "There is no axes for the lines.");
}

// Groups and transforms may be nested in an axes, so their axes is looked up. For another parent,
// such as a figure, the result is null, which findPlace turns into an error.
GObject_tag* axesAround(GObject_tag* parent) {
    if (!parent) return nullptr;
    if (parent->classId == AXES_object) return parent;
    const bool isGroup = parent->classId == GROUP_object || parent->classId == TRANSFORM_object;
    return isGroup ? get_parent_axes(parent) : nullptr;
}

dqArray_tag* handleColumn(const std::vector<double>& handles) {
    const HandleList list = {static_cast<int>(handles.size()), const_cast<double*>(handles.data())};
    return handleListToArray(&list);
}

GObject_tag* plotDefaultParent(bool isLowLevel) { return isLowLevel ? plot::currentAxes(nullptr) : callNewplot(); }

// Removes each Parent setting and returns the last one, or null. The others move forward in their
// order: from Color, Parent, LineWidth remain Color and LineWidth, with a count of 2.
dqArray_tag* LineSettings::takeParent() {
    dqArray_tag* parent = nullptr;
    int kept = 0;
    for (int i = 0; i < count_; ++i) {
        if (names(refs_[i], "Parent")) {
            parent = values_[i];
            // The reference is nulled as it is freed, and the swaps below carry the null behind
            // the kept entries, so it cannot be freed twice.
            propRefFree(std::exchange(refs_[i], nullptr));
        } else {
            std::swap(refs_[kept], refs_[i]);
            std::swap(values_[kept++], values_[i]);
        }
    }
    count_ = kept;
    return parent;
}

// After an error, the lines are deleted in reverse order.
PlotLines::~PlotLines() {
    while (!lines_.empty()) lines_.pop_back();
}

bool PlotLines::add(const PlotGroup& group) {
    const LineSpec spec = requireLineSpec(group.lineSpec);
    std::optional<ColorMatrix> colors;
    if (group.colors) colors.emplace(group);
    // A single patch takes all columns as its faces, so it is made once however many there are,
    // and not at all for empty data.
    const int count = makes_ == Makes::onePatch ? std::min(group.objectCount, 1) : group.objectCount;
    for (int i = 0; i < count; ++i) {
        if (utIsInterruptPending()) return false;
        const ObjectRef object = startObject();
        // Creation can run user code that deletes the new object. The command then goes on with
        // the next column.
        if (!object) continue;
        if (arePatches(makes_)) {
            colorPatch(object, colors, i, spec);
            shapePatch(object, group, i);
        } else {
            fillLine(object, group, i, spec);
        }
        finishObject(object);
    }
    return true;
}

ObjectRef PlotLines::startObject() {
    const ObjectRef object = lines_.emplace_back(arePatches(makes_) ? createPatchObject() : create_line_object()).ref();
    // Recorded before the steps that can run callbacks, so the list also keeps the handle of an
    // object that is deleted later.
    handles_.push_back(object.get()->handle);
    // Needs an object to resolve the property names, so it waits for the first one and runs only
    // once.
    if (!settings_) findPlace(object.get());
    if (object) {
        // The pass ends with this block, before the command sets its own style and data, which
        // thereby override the defaults.
        DefaultPass creation(object.get(), PassMode::creation);
        defaultsApplyInherited(object.get(), requireAxes()->defaults);
    }
    return object;
}

// The settings override the command's style and data. Parent is set last, so that the axes gets a complete object.
void PlotLines::finishObject(const ObjectRef& object) {
    GObject_tag* objects[] = {object.get()};
    settings_->applyTo(objects);
    if (object && GO_Set(object.get(), "Parent", parent_) != 0) refuseParent(className());
    if (object) qbiActivate(object.interface());
}

void PlotLines::fillLine(const ObjectRef& line, const PlotGroup& group, int index, const LineSpec& spec) {
    // Moves the style cycle on by one step per line, across all groups of the command.
    const LineLook look = styles_->next(spec);
    set_line_linestyle(line.get(), look.lineStyle);
    set_line_marker(line.get(), look.marker);
    set_line_color(line.get(), look.color);
    constexpr std::array setData = {set_line_xdata, set_line_ydata, set_line_zdata};
    // Stops at the axes that the group has, so a flat plot leaves the Z data unset.
    for (size_t axis = 0; axis < group.data.size(); ++axis) {
        const NReals values = group.dataOf(index, axis);
        setData[axis](line.get(), &values);
    }
}

void PlotLines::colorPatch(const ObjectRef& patch, const std::optional<ColorMatrix>& colors, int index,
                           const LineSpec& spec) {
    // A single patch receives the whole colour matrix, while separate patches each take the column
    // of their index. The style cycle advances only when there is no matrix.
    if (colors) return makes_ == Makes::onePatch ? colors->giveAllTo(patch) : colors->giveColumnTo(patch, index);
    const ColorSpec color = {plot::COLOR_GIVEN, styles_->next(spec).color};
    set_patch_FaceColor(patch.get(), &color);
}

void PlotLines::shapePatch(const ObjectRef& patch, const PlotGroup& group, int index) {
    constexpr std::array setMatrix = {set_patch_XData, set_patch_YData, set_patch_ZData};
    constexpr std::array setVector = {set_patch_XData_vector, set_patch_YData_vector, set_patch_ZData_vector};
    for (size_t axis = 0; axis < group.data.size(); ++axis) {
        if (makes_ == Makes::onePatch) {
            // The setter wants an array, but the view may have been reshaped and has none that
            // matches. The temporary copy is freed at the end of the statement.
            setMatrix[axis](patch.get(), ArrayPtr(group.data[axis].copy()).get());
        } else {
            const NReals column = group.dataOf(index, axis);
            setVector[axis](patch.get(), &column);
        }
    }
}

GObject_tag* PlotLines::requireAxes() const {
    if (!axes_)
        dqErrorMsgIdAndTxt("ZEVRA:plot:ParentAxesDestroyedDuringCreation", "Parent axes destroyed during %s creation",
                           className());
    return axes_.get();
}

void PlotLines::findPlace(GObject_tag* line) {
    settings_.emplace(line, arguments_);
    parent_ = settings_->takeParent();
    if (parent_) {
        // The given parent may be a group inside the axes. Then axes_ is the axes around it, while
        // parent_ stays the group, and finishObject puts the objects there.
        axes_ = ObjectRef(axesAround(Matrix_to_GObject(parent_)));
        if (!axes_) refuseParent(className());
        if (!isLowLevel_) callNewplotWithHandle(axes_.get());
    } else {
        axes_ = ObjectRef(plotDefaultParent(isLowLevel_));
        parent_ = dqMakeDouble(requireAxes()->handle);
    }
    // Comes after newplot, which can run user code that deletes the axes; requireAxes turns that
    // into an error.
    styles_.emplace(requireAxes());
}

dqArray_tag* PlotLines::handles() const { return handleColumn(handles_); }

// The CreateFcn of one line may delete other lines.
void PlotLines::runCreateFcns() {
    for (const UnfinishedObject& line : lines_)
        if (line.get()) goRunCreateFcn(line.get());
}

void PlotLines::draw() {
    for (const UnfinishedObject& line : lines_) redrawAtOnce(line.get());
}

}  // namespace qv::commands
