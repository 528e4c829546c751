// The lines or patches of one plot command, from their data to objects in an axes.
#pragma once

#include <deque>
#include <optional>
#include <span>

#include "commands/plot/plot_arguments.h"
#include "commands/plot/plot_patch_colors.h"
#include "commands/plot/plot_style_cycle.h"
#include "object_model/gateways/gateways.h"
#include "object_model/object_deletion.h"

namespace qv::commands {

GObject_tag* plotDefaultParent(bool isLowLevel);  // the current axes; newplot runs first unless isLowLevel
GObject_tag* axesAround(GObject_tag* parent);     // null unless it is an axes, or a group or a transform in one
[[noreturn]] void refuseParent(const char* className);
dqArray_tag* handleColumn(const std::vector<double>& handles);

// Property settings, resolved once for all lines.
class LineSettings : public PropertySettings {
public:
    LineSettings(GObject_tag* line, std::span<dqArray_tag*> arguments)
        : PropertySettings(&line, 1, static_cast<int>(arguments.size()), arguments.data()) {}
    dqArray_tag* takeParent();  // removes Parent and returns its last value; null when it is not given
};

class PlotLines {
public:
    PlotLines(Makes makes, bool isLowLevel, std::span<dqArray_tag*> settings)
        : makes_(makes), isLowLevel_(isLowLevel), arguments_(settings) {}
    ~PlotLines();  // deletes the lines made so far if an error is propagating
    PlotLines(const PlotLines&) = delete;

    bool add(const PlotGroup&);                      // false: the user interrupted it
    const ObjectRef& axes() const { return axes_; }  // empty until the first line is made
    dqArray_tag* handles() const;                    // a column; it includes the handles of deleted lines
    void runCreateFcns();
    void draw();

private:
    ObjectRef startObject();
    void finishObject(const ObjectRef&);
    void fillLine(const ObjectRef&, const PlotGroup&, int index, const LineSpec&);
    void colorPatch(const ObjectRef&, const std::optional<ColorMatrix>&, int index, const LineSpec&);
    void shapePatch(const ObjectRef&, const PlotGroup&, int index);
    void findPlace(GObject_tag* line);
    GObject_tag* requireAxes() const;
    const char* className() const { return arePatches(makes_) ? "patch" : "line"; }

    Makes makes_;
    bool isLowLevel_;
    std::span<dqArray_tag*> arguments_;
    std::deque<UnfinishedObject> lines_;
    std::vector<double> handles_;
    // Set when the first line is made
    std::optional<LineSettings> settings_;
    std::optional<StyleCycle> styles_;
    ObjectRef axes_;
    dqArray_tag* parent_ = nullptr;  // the axes, or a group in it
};

}  // namespace qv::commands
