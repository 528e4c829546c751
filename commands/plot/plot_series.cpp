/*
 * Makes the series of a plot command and then records in the axes where its colour and style
 * orders stopped. plotSeriesFcn splits the arguments, takes off a leading parent and reads the
 * data into groups; makeSeries feeds these to one PlotSeries, so that they share a parent, a style
 * cycle and a list of handles. The first group picks the axes. Each column is constructed as a
 * series and then given the settings that were kept back. User code can run in between, so
 * references to the axes, the parent and the series are tested again.
 */
#include "commands/plot/plot_series.h"

#include <algorithm>
#include <deque>

#include "axes/properties/accessors.h"
#include "bridges/dictionary_bridge.h"
#include "bridges/dictionary_values.h"
#include "commands/plot/plot_axes_setup.h"
#include "commands/plot/plot_line_objects.h"
#include "commands/plot/series_settings.h"
#include "include/internal/figure_services.h"
#include "object_model/gateways/application_data.h"
#include "object_model/values/conversion.h"
#include "plot_objects/common/shared_property_rows.h"
#include "plot_objects/line/line_object.h"

namespace qv::commands {
namespace {

constexpr const char *colorIndexField = "PlotColorIndex", *styleIndexField = "PlotLineStyleIndex";

// The package can exist before the class is known in it. The class's own function is then called
// with "init", and the class is looked up a second time.
QBClass* findSeriesClass() {
    QBApplication* package = qbFindPackageOnPath("graph2d");
    if (package && !package->getClass("lineseries")) {
        dqArray_tag* init = dqMakeText("init");
        inCallFcn(0, nullptr, 1, &init, "lineseries");
    }
    QBClass* series = package ? package->getClass("lineseries") : nullptr;
    if (!series) dqErrorMsgIdAndTxt("ZEVRA:plot:missingpackage", "Unable to find the proper \"@graph2d\" directory.");
    return series;
}

// Returns null for a value that is no handle.
GObject_tag* objectIn(const dqArray_tag* value) {
    if (!dqIs(value, dqDOUBLE)) return MatrixToQBDGObject(value);
    return dqHoldsNothing(value) ? nullptr : objectOfHandle(dqFirstValue(value), GObject_class);
}

// Returns null if the first argument is data.
dqArray_tag* takeLeadingParent(std::span<dqArray_tag*>& data) {
    // data must not be empty. A single number is the parent only if it is the handle of an axes,
    // or of a group or transform in one; in plot(5, 2) the 5 is otherwise data.
    dqArray_tag* first = data.front();
    if (dqCount(first) != 1 || !axesAround(objectIn(first))) return nullptr;
    data = data.subspan(1);
    if (data.empty()) dqErrMsg(StandardError::notEnoughInputs);
    return first;
}

// The indices are kept in the axes' application data, counted from 1.
void resumeHeldStyles(GObject_tag* axes, StyleCycle& styles) {
    const dqArray_tag *holds = applicationField(axes, "PlotHoldStyle"),
                      *color = applicationField(axes, colorIndexField),
                      *style = applicationField(axes, styleIndexField);
    // The cycle stays at its start unless the axes is set to add, all three fields exist and the
    // hold flag is a single true.
    if (get_axis_nextplot(axes) != NEXT_ADD || !holds || !color || !style) return;
    if (!dqIs(holds, dqLOGICAL) || dqCount(holds) != 1 || dqFirstValue(holds) == 0) return;
    const auto indexIn = [](const dqArray_tag* value) {
        // A stored 4 gives index 3. An empty value, 0 or a negative number gives index 0.
        return dqHoldsNothing(value) ? 0 : std::max(saturate<int>(dqFirstValue(value)), 1) - 1;
    };
    styles.resumeAt(indexIn(color), indexIn(style));
}

const char* wordOf(const PropertyEnumTable& table, int value) {
    return std::ranges::find(table.entries, table.entries + table.count, value, &PropertyEnumEntry::value)->name;
}

// The properties are defined by the host's series class, and take its raw values.
void setFlag(const ObjectRef& series, const char* name, int value) {
    // Does nothing for a null series or for a class without the property. The form of the raw
    // value follows the data type of the property.
    if (QBPropInfo* property = series ? qbiGetPropertyByName(series.interface(), name) : nullptr)
        goSetQBDProp(series.interface(), property, ValueForm(qbpiGetDataType(property)), value, Asker::library);
}

// The CodeGen modes record which parts of the look the command chose, unless a setting has changed them since.
void markAutomaticLook(const ObjectRef& series, const LineLook& look) {
    // A setting that repeats the value from the order cannot be told from no setting, so it is
    // marked as automatic too.
    if (series && look.isStyleFromOrder && get_line_linestyle(series.get()) == look.lineStyle)
        setFlag(series, "CodeGenLineStyleMode", true);
    if (series && look.isStyleFromOrder && get_line_marker(series.get()) == look.marker)
        setFlag(series, "CodeGenMarkerMode", true);
    const Color_tag* color = series && look.isColorFromOrder ? get_line_color(series.get()) : nullptr;
    if (color && color->red == look.color->red && color->green == look.color->green && color->blue == look.color->blue)
        setFlag(series, "CodeGenColorMode", true);
}

void seriesApplyAfterCreate(const ObjectRef& series, const PlotGroup& group, const LineLook& look,
                            const SeriesPairList& settings, const SeriesPlace& place) {
    markAutomaticLook(series, look);
    applySpecialSettings(series, settings, place);
    // This comes after the special settings, so for a counted X the automatic mode replaces an
    // XDataMode that the user gave.
    if (!group.hasCountedX) return;
    constexpr int automatic = 1;
    setFlag(series, "ObeyXDataMode", false);  // XData is right already, and need not be counted again
    setFlag(series, "XDataMode", automatic);
    setFlag(series, "ObeyXDataMode", true);
}

void seriesUpdateAxes(int plotFunction, const ObjectRef& axes, const ObjectRef& parent) {
    // An axes that is to be replaced is set up anew. Otherwise the axes is left alone, and only a
    // group or transform between it and the series is told to update.
    if (axes && get_axis_nextplot(axes.get()) == NEXT_REPLACE) return setUpAxes(axes, plotFunction);
    if (!parent || parent.get() == axes.get()) return;
    QBClass* groupClass = qbdFindQVClass(parent.get()->classId == TRANSFORM_object ? "qvtransform" : "qvgroup");
    QBMethodInfo* update = groupClass->getMethod("update");
    void* argument = parent.interface();
    int outputs = 0;
    update->invoke(update->getSignatures().front().get(), outputs, nullptr, 1, &argument);
}

// The series of one command. An error deletes those made so far.
class PlotSeries {
public:
    explicit PlotSeries(const SeriesPairList& settings) : settings_(settings) {}
    ~PlotSeries() {
        while (!made_.empty()) made_.pop_back();  // in reverse order
    }
    PlotSeries(const PlotSeries&) = delete;

    enum class Outcome { done, interrupted, parentDeleted };
    Outcome add(const PlotGroup&);
    void deleteAll();
    void updateAxes(int plotFunction);
    dqArray_tag* handles() const;  // a column, with -1 for a series that could not be made
    void notifyPlotManager(dqArray_tag* handles) const;

private:
    void findPlace();
    void addSeries(const PlotGroup&, int column, const LineLook&);
    ObjectRef construct(const PlotGroup&, int column, const LineLook&);

    const SeriesPairList& settings_;
    // A series that could not be made has an entry in handles_ but none here, so the two can
    // differ in length.
    std::deque<UnfinishedObject> made_;
    std::vector<double> handles_;
    // Set by the first group
    ObjectRef axes_, parent_;
    // Empty until findPlace has run, which is how add knows that the place is still to be chosen.
    std::optional<StyleCycle> styles_;
};

void PlotSeries::findPlace() {
    if (const dqArray_tag* given = settings_.specialValues[SeriesPairList::parent]) {
        parent_ = ObjectRef(objectIn(given));
        axes_ = ObjectRef(axesAround(parent_.get()));
        if (!axes_) refuseParent("line");
        // newplot gets the axes around the given parent, which need not be the current one.
        callNewplotWithHandle(axes_.get());
    } else {
        parent_ = axes_ = ObjectRef(callNewplot());
    }
    // newplot may clear the axes and delete the given group with it, so both references are tested
    // only now.
    if (!parent_ || !axes_)
        dqErrorMsgIdAndTxt("ZEVRA:plot:ParentDestroyedDuringCreation", "Parent destroyed during line creation");
    // This comes last, because newplot may reset the orders and the hold state that are read here.
    resumeHeldStyles(axes_.get(), styles_.emplace(axes_.get()));
}

PlotSeries::Outcome PlotSeries::add(const PlotGroup& group) {
    // The line spec is checked before findPlace, so that a bad one in the first group raises its
    // error before newplot has touched an axes.
    const LineSpec spec = requireLineSpec(group.lineSpec);
    if (!styles_) findPlace();
    for (int column = 0; column < group.objectCount; ++column) {
        if (utIsInterruptPending()) return Outcome::interrupted;
        addSeries(group, column, styles_->next(spec));
        // The parent can be deleted while the series is made, and the remaining columns then have
        // nowhere to go.
        if (!parent_) return Outcome::parentDeleted;
    }
    return Outcome::done;
}

// The constructor gets copies of the columns, because the class or a listener may keep what it is given.
ObjectRef PlotSeries::construct(const PlotGroup& group, int column, const LineLook& look) {
    // owned frees the copies on return, and pairs only points to them. When owned grows, the
    // owners move but the arrays do not, so the pointers stay good.
    std::vector<ArrayPtr> owned;
    std::vector<dqArray_tag*> pairs;
    const auto add = [&](const char* name, dqArray_tag* value) {
        pairs.push_back(owned.emplace_back(dqMakeText(name)).get());
        pairs.push_back(owned.emplace_back(value).get());
    };
    add("XData", group.copyOfColumn(column, 0));
    add("YData", group.copyOfColumn(column, 1));
    add("Color", Color_to_Matrix(look.color));
    add("LineStyle", dqMakeText(wordOf(lineStyleTable, look.lineStyle)));
    add("Marker", dqMakeText(wordOf(plot::markerTable, look.marker)));
    if (group.data.size() > 2) add("ZData", group.copyOfColumn(column, 2));
    // The user's settings follow the command's own pairs, so that a Color among them can replace
    // the one from the order.
    pairs.insert(pairs.end(), settings_.pairs.begin(), settings_.pairs.end());

    QBInterface* made = settings_.seriesClass->createObject(QBDatabaseClient::getInternalClient(), parent_.interface(),
                                                            pairs.data(), static_cast<int>(pairs.size()));
    // The reference is taken before the external one is given back. If nothing was constructed it
    // is null, and the series is listed as -1.
    const ObjectRef series(graphicsObjectOf(made));
    if (made) made->releaseExternalReference();
    return series;
}

// A series that fails uses up its column and its DisplayName all the same.
void PlotSeries::addSeries(const PlotGroup& group, int column, const LineLook& look) {
    // The size of handles_ counts failed series too, so it is the position in the whole command:
    // after a group of three, the first column of the next group gets index 3.
    SeriesPlace place = {static_cast<int>(handles_.size()), {}, group.objectCount > 1};
    for (size_t axis = 0; axis < group.data.size(); ++axis) place.columns[axis] = group.columnOf(column, axis);
    const ObjectRef series = construct(group, column, look);
    handles_.push_back(series ? series.get()->handle : -1);
    if (!series) return;
    // From here on, an error in the settings below deletes this series as well.
    made_.emplace_back(series.get());
    seriesApplyAfterCreate(series, group, look, settings_, place);
}

// An interrupt raises no error, so the destructor would leave the series in place and they are
// deleted here, newest first. One that is already gone gives null and is skipped.
void PlotSeries::deleteAll() {
    for (; !made_.empty(); made_.pop_back())
        if (GObject_tag* series = made_.back().get()) qbdDestroyObject(series);
}

void PlotSeries::updateAxes(int plotFunction) {
    // Without a series, styles_ may never have been set, and it is read below.
    if (handles_.empty()) return;
    seriesUpdateAxes(plotFunction, axes_, parent_);
    // The update above can delete the axes.
    if (!axes_) return;
    // What is stored is the next entry to use, counted from 1. After three lines from an order of
    // seven colours the index is 3 and 4 is stored, which resumeHeldStyles turns back into 3.
    setApplicationField(axes_.get(), colorIndexField, dqMakeDouble(styles_->colorIndex() + 1));
    setApplicationField(axes_.get(), styleIndexField, dqMakeDouble(styles_->styleIndex() + 1));
}

dqArray_tag* PlotSeries::handles() const { return handleColumn(handles_); }

void PlotSeries::notifyPlotManager(dqArray_tag* handles) const {
    GObject_tag* figure = parent_ ? get_parent_figure(parent_.get()) : nullptr;
    // Only a figure with a PlotManager field in its application data is notified.
    if (!figure || dqFindField(ggo_ApplicationData(figure), "PlotManager") < 0) return;
    dqArray_tag* arguments[] = {dqMakeText("event"), handles};
    inCallFcn(0, nullptr, 2, arguments, "lineseries");
}

// Returns null after an interrupt.
dqArray_tag* makeSeries(int plotFunction, const std::vector<PlotGroup>& groups, const SeriesPairList& settings) {
    PlotSeries series(settings);
    for (const PlotGroup& group : groups) {
        const PlotSeries::Outcome outcome = series.add(group);
        // The series made up to then are still reported, but there is no update of the axes and no
        // notification.
        if (outcome == PlotSeries::Outcome::parentDeleted) return series.handles();
        if (outcome == PlotSeries::Outcome::interrupted) {
            series.deleteAll();
            return nullptr;
        }
    }
    // The axes is brought up to date first, so that the plot manager hears of the series when it
    // is finished.
    series.updateAxes(plotFunction);
    dqArray_tag* handles = series.handles();
    series.notifyPlotManager(handles);
    return handles;
}

// Text does not count as data, so plot([], 'r') has none.
bool holdsNoData(std::span<dqArray_tag*> data) {
    return std::ranges::all_of(data, [](dqArray_tag* each) {
        return dqIs(each, dqCHAR) || (dqHoldsNothing(each) && dqMustBeFullDouble(each));
    });
}

}  // namespace
}  // namespace qv::commands

void plotSeriesFcn(int nlhs, dqArray_tag** plhs, int fcn, int nrhs, dqArray_tag** prhs) {
    using namespace qv::commands;
    qv::runCreationGateway(LINE_object, {}, nlhs, nrhs, prhs, [&] {
        QBClass* seriesClass = findSeriesClass();
        auto [data, settings] = splitPlotArguments(nrhs, prhs, TrailingWord::mayBeLineSpec);
        if (data.empty()) dqErrMsg(StandardError::notEnoughInputs);
        dqArray_tag* leadingParent = takeLeadingParent(data);
        dqArray_tag* handles;
        // With nothing to draw, the result is a 0 by 1 matrix. newplot does not run, and the
        // current axes stays as it is.
        if (holdsNoData(data)) {
            handles = dqCreateDoubleMatrix(0, 1, 0);
        } else {
            const std::vector<PlotGroup> groups = readPlotGroups(
                data,
                {.dimensions = fcn == qv::plot3D ? 3u : 2u, .missingX = MissingX::isCounted, .makes = Makes::series});
            handles = makeSeries(fcn, groups, SeriesPairList(seriesClass, leadingParent, settings));
        }
        if (nlhs == 1)
            plhs[0] = handles;
        else
            dqReleaseArray(handles);
    });
}
