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

namespace qv::commands {

namespace {

[[noreturn]] void refuseParent() {
    propFindFailedError("Bad value for", "line", "Parent");
    // Errors are off, but a line has to be somewhere.
    dqErrorMsgIdAndTxt("ZEVRA:plot:NoAxes", "There is no axes for the lines.");
}

GObject_tag* stillThere(const ObjectRef& axes) {
    if (!axes)
        dqErrorMsgIdAndTxt("ZEVRA:plot:ParentAxesDestroyedDuringCreation", "Parent axes destroyed during %s creation",
                           "line");
    return axes.get();
}

GObject_tag* axesAround(GObject_tag* parent) {
    if (!parent) return nullptr;
    if (parent->classId == AXES_object) return parent;
    const bool isGroup = parent->classId == GROUP_object || parent->classId == TRANSFORM_object;
    return isGroup ? get_parent_axes(parent) : nullptr;
}

}  // namespace

GObject_tag* plotDefaultParent(int isLowLevel) { return isLowLevel ? plot::currentAxes(nullptr) : callNewplot(); }

dqArray_tag* LineSettings::takeParent() {
    dqArray_tag* parent = nullptr;
    int kept = 0;
    for (int i = 0; i < count_; ++i) {
        if (names(refs_[i], "Parent")) {
            parent = values_[i];
            propRefFree(std::exchange(refs_[i], nullptr));
        } else {
            std::swap(refs_[kept], refs_[i]);
            std::swap(values_[kept++], values_[i]);
        }
    }
    count_ = kept;
    return parent;
}

// The last line goes first.
PlotLines::~PlotLines() {
    while (!lines_.empty()) lines_.pop_back();
}

bool PlotLines::add(const PlotGroup& group) {
    const std::optional<LineSpec> spec = group.lineSpec ? lineSpecOf(group.lineSpec) : LineSpec();
    if (!spec) dqErrorMsgIdAndTxt("ZEVRA:plot:UnrecognizedLineStyleParameter", "Error in color/linetype argument");
    for (int i = 0; i < group.objectCount; ++i) {
        if (utIsInterruptPending()) return false;
        addLine(group, i, *spec);
    }
    return true;
}

// Whatever the settings say wins over the look and the data of the command. The parent comes last: the line appears in
// its axes once, complete.
void PlotLines::addLine(const PlotGroup& group, int index, const LineSpec& spec) {
    const ObjectRef line = lines_.emplace_back(create_line_object()).ref();
    handles_.push_back(line.get()->handle);
    if (!settings_) findPlace(line.get());
    if (!line) return;
    {
        DefaultPass creation(line.get(), 0);
        defaultsApplyInherited(line.get(), stillThere(axes_)->defaults);
    }
    const LineLook look = styles_->next(spec);
    set_line_linestyle(line.get(), look.lineStyle);
    set_line_marker(line.get(), look.marker);
    goSetPointer(line.get(), "Color", look.color);
    constexpr const char* names[] = {"XData", "YData", "ZData"};
    for (size_t axis = 0; axis < group.data.size(); ++axis) {
        NReals values = group.dataOf(index, axis);
        goSetPointer(line.get(), names[axis], &values);
    }
    GObject_tag* objects[] = {line.get()};
    settings_->applyTo(objects);
    if (line && GO_Set(line.get(), "Parent", parent_) != 0) refuseParent();
    if (line) qbiActivate(line.interface());
}

void PlotLines::findPlace(GObject_tag* line) {
    settings_.emplace(line, arguments_);
    parent_ = settings_->takeParent();
    if (parent_) {
        axes_ = ObjectRef(axesAround(Matrix_to_GObject(parent_)));
        if (!axes_) refuseParent();
        if (!isLowLevel_) callNewplotWithHandle(axes_.get());
    } else {
        axes_ = ObjectRef(plotDefaultParent(isLowLevel_));
        parent_ = dqMakeDouble(stillThere(axes_)->handle);
    }
    styles_.emplace(stillThere(axes_));
}

dqArray_tag* PlotLines::handles() const {
    const HandleList list = {static_cast<int>(handles_.size()), const_cast<double*>(handles_.data())};
    return handleListToArray(&list);
}

// The function of one line may delete others.
void PlotLines::runCreateFcns() {
    for (const UnfinishedObject& line : lines_)
        if (line.get()) goRunCreateFcn(line.get());
}

void PlotLines::draw() {
    for (const UnfinishedObject& line : lines_) redrawAtOnce(line.get());
}

}  // namespace qv::commands
