// The class of axes: creation, destruction, and the command that creates an axes or makes it the current one.
#include "axes/axes_object.h"

#include <vector>

#include "axes/axis_render_data.h"
#include "axes/properties/setters.h"
#include "axes/update_steps.h"
#include "bridges/dictionary_bridge.h"
#include "include/internal/figure_services.h"
#include "include/internal/print_services.h"
#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/listeners/callbacks.h"
#include "object_model/object_creation.h"
#include "object_model/object_deletion.h"
#include "object_model/redraw.h"
#include "object_model/values/conversion.h"
#include "platform/window/text/glyphs.h"

namespace {

// Defines how an axes is created, released and made current. One class table joins the property
// rows, the listeners, the drawing functions and the handling of the public and private records,
// and a static registration hands it to the object system. The command at the end takes one of two
// paths: it makes an existing axes current, or creates one, applies the settings and then makes
// that current. Both paths call code that may delete the objects, so they test their references
// again before each further use.
GObject_tag* newAxesRecord() {
    auto* axes = new GObject_tag;
    auto* data = new AxesData;
    axes->privateData = data;
    data->renderData.reset(newAxisRenderData(axes));
    return axes;
}

// Releases the entries that the axes holds in the figure's colour table.
void releaseFixedColors(GObject_tag* axes) {
    GObject_tag* figure = get_parent_figure(axes);
    Colortable_tag* table = figure ? figure_get_ColortablePtr(figure) : nullptr;
    WinRec* window = gf_window(figure);
    // Without a colour table or a window there are no entries to give back.
    if (!table || !window) return;

    const AxesData& data = axesDataOf(axes);
    // The pointers are only borrowed; the private record still owns the colours. Null stands for
    // "none" and is erased below, before the entries are counted.
    std::vector<Color_tag*> colors = {data.color.get(), data.ambientLightColor.get()};
    for (const ColorPtr& color : data.axisColors) colors.push_back(color.get());
    if (const ColorList* order = data.colorOrder.get())
        colors.insert(colors.end(), order->colors, order->colors + order->count);
    std::erase(colors, nullptr);
    wm_DeallocateFixedColors(window, colors.data(), static_cast<int>(colors.size()), table);
}

// The line colours are reported even for an invisible axes, whose contents may still be drawn, but
// its ground is left out.
DrawnColors drawnColors(GObject_tag* axes) {
    const AxesData& data = axesDataOf(axes);
    return {.lines = {data.axisColors[DIM_X].get(), data.axisColors[DIM_Y].get(), data.axisColors[DIM_Z].get()},
            .ground = axes->visible ? data.color.get() : nullptr};
}

int tickLabelOverhang(GObject_tag* axes) {
    return uiLetterOverhang(gf_window(get_parent_figure(axes)), &axesDataOf(axes).font);
}

// A given candidate wins. Otherwise the current figure is used, and one is created if there is
// none.
GObject_tag* givenOrCurrentFigure(GObject_tag* candidate) {
    GObject_tag* parent = candidate ? candidate : getCurrentFigureOrCreate(get_root_object());
    if (!parent) dqErrorMsgIdAndTxt("ZEVRA:qv:axes:MustHaveFigureParent", "An axes must have a figure parent");
    return parent;
}

// XTickLabels is an older name for XTickLabel, and turns the same Mode to manual.
void linkRenamedProperties(QBClass* axes) {
    constexpr const char* names[][2] = {
        {"XTickLabels", "XTickLabelMode"}, {"YTickLabels", "YTickLabelMode"}, {"ZTickLabels", "ZTickLabelMode"}};
    // Both lookups are used directly, so each name in the table must be a property of the class.
    for (const auto& [name, mode] : names)
        qbdPropInfoRecord(axes->getProperty(name))->modeLink = qbdPropInfoRecord(axes->getProperty(mode));
}

// The public record is deleted outright, but the private one is released by count, so it outlives
// the axes while an AxesDataHold is open. It has no creator here because newAxesRecord makes both.
// An invisible axes stays drawable as long as its contents are visible.
const qv::ClassDescriptor axesClass = {
    .name = "axes",
    .id = &AXES_object,
    .rows = axesRows,
    .record = {newAxesRecord, [](GObject_tag* axes) { delete axes; }},
    .privateRecord = {nullptr, [](void* data) { releaseAxesData(static_cast<AxesData*>(data)); }},
    .methods = {.transform = axes_Transform,
                .destroy = releaseFixedColors,
                .objectInRect = axes_ObjectInRect,
                .screenChanged = [](GObject_tag* axes) { qv::axes::changeAndRedraw(axes, [](AxesData&) {}); },
                .render = axes_Render,
                .zBufferRenderer = axes_ZBufferRenderer,
                .okToRender = [](GObject_tag*, int) { return true; },
                .isDrawable = [](GObject_tag* axes) { return axes->visible || axesDataOf(axes).contentsVisible; },
                .drawnMargin = tickLabelOverhang},
    .listeners = axesListeners,
    .defaultParent = givenOrCurrentFigure,
    .setUp =
        [](QBClass* axes) {
            linkRenamedProperties(axes);
            setup_axes_class(axes);
        },
    .badPropertyId = "ZEVRA:qv:axes:BadProperty",
};
// Static objects of one source file are initialised in the order of their definition, so axesClass
// has to stand above its registration.
const qv::ClassRegistration registration(axesClass);
const DrawnColorsRegistration colorsOnPages(&AXES_object, drawnColors);

// The command
void makeCurrent(dqArray_tag* handle) {
    GObject_tag* axes = Matrix_to_GObject(handle);
    if (!axes || axes->classId != AXES_object) dqErrorMsgIdAndTxt("ZEVRA:qv:axes:BadAxesHandle", "Invalid axes handle");
    GObject_tag* figure = get_parent_figure(axes);
    if (!figure)
        dqErrorMsgIdAndTxt("ZEVRA:qv:axes:MustHaveFigureParent", "Axis must have a figure parent to be made current");

    const qv::ObjectRef ref(axes), figureRef(figure);
    // An axes that is already the first child is neither moved nor invalidated.
    if (qv::firstChild(figure) != axes) {
        goMoveToFront(axes);
        GO_InvalObject(axes);
    }
    // The references are tested before the call, which uses the figure, and again after it, since
    // showing the figure may delete either object. A nonzero result also ends the command.
    if (!ref || !figureRef || makeFigureCurrentAndShow(get_root_object(), figure) || !ref || !figureRef) return;
    set_figure_CurrentAxesNotify(figure, axes);
}

void create(int nlhs, dqArray_tag** plhs, int settingCount, dqArray_tag** settings) {
    const qv::UnfinishedObject made(create_axes_object());
    GObject_tag* axes = made.get();
    const qv::ObjectRef ref(axes);
    goApplyCreationArgs(&axes, 1, settingCount, settings, givenOrCurrentFigure, nullptr);
    // Taken from the reference and not from the plain pointer, because applying the settings may
    // have deleted the axes.
    if (nlhs > 0) plhs[0] = objectToHandleArray(ref.get());
    if (GObject_tag* figure = ref ? get_parent_figure(axes) : nullptr) set_figure_CurrentAxesNotify(figure, axes);
    // CreateFcn runs last, when the axes has its settings and is current. The reference is tested
    // again because the notification above may have deleted the axes.
    if (ref) goRunCreateFcn(axes);
}

}  // namespace

// Null removes the colours set earlier.
void setTickLabelColors(GObject_tag* axes, const std::array<Color_tag, 3>* colors) {
    axesDataOf(axes).renderData->tickLabelColors = colors ? std::optional(*colors) : std::nullopt;
}

GObject_tag* create_axes_object() { return goCreateObject(AXES_object); }

void qvAxes(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qv::runCreationGateway(AXES_object, {}, nlhs, nrhs, prhs, [&] {
        int settingCount = 0;
        dqArray_tag** settings = nullptr;
        const int leading = countLeadingNonPropertyArgs(nrhs, prhs, &settingCount, &settings);
        // A single handle without settings selects an axes. No arguments, or settings alone,
        // create one. A handle followed by settings gives leading = 1 with choosesAxes false, and
        // so too many inputs; two handles give leading = 2, above the limit of 1.
        const bool choosesAxes = settingCount == 0 && leading > 0;
        if (choosesAxes && nlhs > 0) dqErrMsg(StandardError::tooManyOutputs);
        if (leading > (choosesAxes ? 1 : 0)) dqErrMsg(StandardError::tooManyInputs);
        if (choosesAxes)
            makeCurrent(prhs[0]);
        else
            create(nlhs, plhs, settingCount, settings);
    });
}
