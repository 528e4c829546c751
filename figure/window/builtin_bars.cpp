// The built-in menu bar and tool bar of figures: object trees that the host keeps in two files.
#include "bridges/dictionary_bridge.h"
#include "figure/window/child_peers.h"
#include "figure/window/guards.h"
#include "include/internal/saved_figures.h"
#include "object_model/class_tests.h"
#include "object_model/startup/runtime_hooks.h"

using qv::ObjectRef;

namespace {

// What differs between the two bars, so that the functions below can serve both.
struct BuiltinBar {
    const char* file;
    const char* missingId;
    const char* missingText;
    // Points to the figure's list for this bar. No value means no bar; an empty vector means that
    // the bar is there, or being made, without objects so far.
    std::optional<std::vector<ObjectRef>> FigureNativeRecord::*objects;
    dqArray_tag* contents = nullptr;  // read at first use, then kept
};
BuiltinBar menuBar = {"FigureMenuBar.fig", "ZEVRA:qv:ndm_figure:UnableToFindFigureMenuBar",
                      "Unable to find FigureMenuBar.fig on path - not adding built-in menus",
                      &FigureNativeRecord::menuBarObjects};
BuiltinBar toolBar = {"FigureToolBar.fig", "ZEVRA:qv:ndm_figure:UnableToFindFigureToolBar",
                      "Unable to find FigureToolBar.fig on path - not adding built-in toolbar",
                      &FigureNativeRecord::toolBarObjects};

// Null after a warning if the file is missing or holds nothing. Failure is not remembered, so the
// next call searches and warns again.
const dqArray_tag* contentsOf(BuiltinBar& bar) {
    if (bar.contents) return bar.contents;
    const char* path = mdFindFirstFileName(bar.file);
    if (vltFile* file = path ? vltOpen(path, "r") : nullptr) {
        bar.contents = vltGetNextVariable(file);
        vltClose(file);
    }
    if (bar.contents)
        dqSetArrayScope(bar.contents, 0);
    else
        dqWarningMsgIdAndTxt(bar.missingId, "%s", bar.missingText);
    return bar.contents;
}

// Makes the saved objects as children of the figure. References are kept, not pointers, since an
// object can be deleted before its bar is removed.
std::vector<ObjectRef> makeObjects(GObject_tag* figure, const dqArray_tag* contents) {
    if (dqHoldsNothing(contents)) return {};
    double parent = figure->handle;
    std::vector<ObjectRef> objects;
    for (double handle : createObjectsFromStruct(contents, {1, &parent}, qv::SavedHandles::convert,
                                                 qv::SavedObjects::all, qpnFigureInstance(figure)))
        objects.emplace_back(static_cast<GObject_tag*>(handle2pointer(handle)));
    return objects;
}

void removeBar(GObject_tag* figure, BuiltinBar& bar) {
    // The list is taken out before anything is destroyed, so code that runs during the deletion
    // already finds the bar gone.
    const auto objects = std::exchange(figureNativeRecord(figure)->*bar.objects, std::nullopt);
    // Destroying one object can take others of the list with it, hence the test of each reference.
    for (const ObjectRef& object : objects.value_or(std::vector<ObjectRef>()))
        if (object) qbdDestroyObject(object.get());
}

void addBar(GObject_tag* figure, BuiltinBar& bar) {
    const dqArray_tag* contents = contentsOf(bar);
    if (!contents) return;
    const ObjectRef ref(figure);
    // Stored first: the new objects may ask for the bar again.
    (figureNativeRecord(figure)->*bar.objects).emplace();
    try {
        std::vector<ObjectRef> objects = makeObjects(figure, contents);
        // Making objects can end in the deletion of the figure, so its record is looked up again
        // through the reference.
        if (FigureNativeRecord* record = figureNativeRecord(ref.record())) record->*bar.objects = std::move(objects);
    } catch (...) {
        // Back to no value; otherwise setBar would take the failed bar as shown and never retry.
        if (FigureNativeRecord* record = figureNativeRecord(ref.record())) (record->*bar.objects).reset();
        throw;
    }
}

void setBar(GObject_tag* figure, BuiltinBar& bar, bool show) {
    const FigureNativeRecord* record = figureNativeRecord(figure);
    // Does nothing without a native record or if the bar is already in the wanted state, so
    // repeated calls are harmless.
    if (!record || (record->*bar.objects).has_value() == show) return;
    const FigureResizeSkipGuard quiet(figure);
    (show ? addBar : removeBar)(figure, bar);
}

// Looks at direct children only; controls inside a panel do not count.
bool hasControls(GObject_tag* figure) {
    GObject_tag* child = qv::firstChild(figure);
    while (child && !isControlOrTableObject(child)) child = qv::nextSibling(child);
    return child != nullptr;
}

}  // namespace

void setBuiltinMenuBar(GObject_tag* figure, bool show) { setBar(figure, menuBar, show); }
void setBuiltinToolBar(GObject_tag* figure, bool show) { setBar(figure, toolBar, show); }

bool figureWantsToolBar(GObject_tag* figure) {
    const FigureData& data = figureDataOf(figure);
    // An explicit setting wins; the rules below are for BAR_AUTO alone.
    if (data.toolBar != BAR_AUTO) return data.toolBar == BAR_FIGURE;
    if (data.menuBar == BAR_NONE || data.windowStyle == STYLE_MODAL) return false;
    return !hasControls(figure);
}

void updateBuiltinToolBar(GObject_tag* figure) {
    // As a figure is deleted its controls go too, and without the second test the loss of the last
    // one could bring the tool bar back.
    if (gf_window(figure) && !qbdIsObjectBeingDeleted(figure)) setBuiltinToolBar(figure, figureWantsToolBar(figure));
}
