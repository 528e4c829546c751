// Listeners that keep a figure's window in step with its properties. Most of them also set up a new window; see the two
// tables at the end.
#include "figure/properties/handlers.h"

#include <algorithm>
#include <utility>

#include "bridges/dictionary_bridge.h"
#include "figure/drawing/drawing.h"
#include "figure/drawing/renderer.h"
#include "figure/figure_events.h"
#include "figure/properties/factory_values.h"
#include "figure/window/child_peers.h"
#include "figure/window/guards.h"
#include "figure/window/java_frame.h"
#include "figure/window/menu_updates.h"
#include "figure/window/ndm_figure.h"
#include "figure/window/resize_proxy.h"
#include "include/internal/menu_services.h"
#include "include/internal/root_services.h"
#include "include/property_access.h"

using qv::ObjectRef;
using qv::PropertyChange;

namespace {

// A step runs only while the figure has a window.
using WindowStep = void(GObject_tag* figure, WinRec*);
// Adapts a step to the listener signature. Without a window the change just stays in the figure's
// data, and the steps in firstSteps pick it up when a window is made.
template <WindowStep* Step>
void take(const PropertyChange& change) {
    if (WinRec* window = gf_window(change.object)) Step(change.object, window);
}

// Style. The layout tool shows its figures itself.
void onWindowStylePreSet(GObject_tag* figure, WinRec*) {
    if (!isFORGEFigure(figure)) sendFigureEvent(figure->qbi, getWindowPreChangeEventInfo(figure->qbi));
}
// Also the first step for a new window. The property sets and menu rebuilds in here can run other
// code that deletes the figure, so the reference is tested again before the figure is used
// further.
void applyWindowStyle(GObject_tag* figure, WinRec* window) {
    if (isFORGEFigure(figure)) return;
    const qv::ObjectRef ref(figure);
    const int style = figureDataOf(figure).windowStyle;
    // A modal figure loses its menus before the window changes style, while a normal one gets them
    // back after the change.
    if (style == STYLE_MODAL) rebuildFigureMenus(figure, false);
    // Docking turns DockControls and Resize on if they are off. They are set as properties, so
    // that their own listeners run as well.
    if (style == STYLE_DOCKED && !figureDataOf(figure).dockControls) goSetInt(figure, "DockControls", 1);
    if (style == STYLE_DOCKED && ref && !figureDataOf(figure).resize) goSetInt(figure, "Resize", 1);
    if (ref) win_get_ResizeProxy(window)->setWindowStyle(style);
    if (ref && style == STYLE_NORMAL) rebuildFigureMenus(figure, true);
    if (ref) sendFigureEvent(figure->qbi, getWindowPostChangeEventInfo(figure->qbi));
}
// The tool bar is updated here and not in applyWindowStyle, because a new window gets it from its
// own step, onToolBarSet.
void onWindowStyleSet(GObject_tag* figure, WinRec* window) {
    const qv::ObjectRef ref(figure);
    applyWindowStyle(figure, window);
    if (ref) updateBuiltinToolBar(figure);  // a modal figure has none
}

// Place
template <FigureRect Which>
void onPositionSet(GObject_tag* figure, WinRec*) {
    const FigureNativeRecord& record = *figureNativeRecord(figure);
    // A set that is counted in positionSets while no resize callback or resize event is counted is
    // taken as the window's own report. Sending it back would move the window to where it already
    // is.
    const bool comesFromWindow = record.positionSets > 0 && record.resizeFcns == 0 && record.resizeEvents == 0;
    // Just the rectangle that ActivePositionProperty names is applied. That is why firstSteps can
    // list both the inner and the outer one: at most one of them moves the window.
    if (comesFromWindow || get_figure_ActivePositionProperty(figure) != static_cast<int>(Which)) return;
    applyFigureWindowRect(figure, Which,
                          *(Which == FigureRect::inner ? gf_PixelPositionFast : gf_PixelOuterPositionFast)(figure));
}
void makeWindowCurrent(GObject_tag*, WinRec* window) { set_current_Window(window); }

// Colours
struct TableColors {
    const double* data;
    int32_t length;
};
bool sameColors(const TableColors& a, const TableColors& b) {
    // The length is in colours, hence three numbers for each. It is compared first, so that equal
    // does not read past the end of a shorter table. Two empty tables are the same.
    return a.length == b.length && std::equal(a.data, a.data + 3 * a.length, b.data);
}
TableColors colorsOf(const NReals* colors) {
    // 192 numbers make 64 colours. No table at all counts as one with no colours.
    return colors ? TableColors{colors->data, colors->count / 3} : TableColors{nullptr, 0};
}

void onColormapSet(GObject_tag* figure, WinRec* window) {
    Colortable_tag* table = figure_get_ColortablePtr(figure);
    const TableColors colors = colorsOf(get_figure_Colormap(figure));
    // Setting the same colours again must not reinstall the colormap or announce a palette change.
    if (sameColors(colors, {table->map, table->length})) return;
    set_ColortablePtr_colormap_data(table, colors.data, colors.length);
    wm_InstallWindowColormap(window, table);
    FigureHandlePaletteChange(figure);
}
void onDithermapSet(GObject_tag* figure, WinRec*) {
    Colortable_tag* table = figure_get_ColortablePtr(figure);
    const TableColors colors = colorsOf(figureDataOf(figure).dithermap.get());
    if (sameColors(colors, {table->dither, table->ditherLength})) return;
    set_ColortablePtr_dithermap_data(table, colors.data, colors.length);
    // The dithermap shows on the screen just while the table is dithered, so other figures are
    // spared the repaint.
    if (table->dithered) GO_InvalObject(figure);
    FigureHandlePaletteChange(figure);
}
void onMinColormapSet(GObject_tag* figure, WinRec*) {
    set_ColortablePtr_min_colormap_length(figure_get_ColortablePtr(figure), figureDataOf(figure).minColormap);
}
void onShareColorsSet(GObject_tag* figure, WinRec* window) {
    Colortable_tag* table = figure_get_ColortablePtr(figure);
    const bool share = figureDataOf(figure).shareColors;
    // The exchange stores the new value and returns the old one, so the colormap is installed
    // again just when the setting flips.
    if (std::exchange(table->shareColors, share) != share) wm_InstallWindowColormap(window, table);
}
// Gives the old colour back to the window while its entry still exists; after the reset there
// would be nothing left to name it by.
void onColorPreSet(GObject_tag* figure, WinRec* window) {
    ColorPtr& color = figureNativeRecord(figure)->figureColor;
    Color_tag* const entry = color.get();
    wm_DeallocateFixedColors(window, &entry, 1, figure_get_ColortablePtr(figure));
    color.reset();
}
void onColorSet(GObject_tag* figure, WinRec* window) {
    // The listener before the change has normally released the colour already. Doing it here too
    // covers a call without that listener, which would otherwise drop an entry that the window
    // still holds.
    onColorPreSet(figure, window);
    ColorPtr& color = figureNativeRecord(figure)->figureColor;
    color.reset(copy_ColorPtr(figureDataOf(figure).color.get()));
    // A figure without a colour ends here, with the old one released and the window's background
    // left as it was.
    if (!color) return;
    Color_tag* const entry = color.get();
    wm_AllocateFixedColors(window, &entry, 1, figure_get_ColortablePtr(figure));
    wm_SetFigureBackgroundColor(window, entry);
    if (figureDataOf(figure).usesQV2) clearIdleWindow(window);
}
// No repaint shows the background of a figure that is not drawn here.
void onUseQV2Set(GObject_tag* figure, WinRec* window) {
    figureDataOf(figure).usesQV2 ? clearIdleWindow(window) : GO_InvalObject(figure);
}

// Red, green and blue of the fixed colours in use, one column each
void storeFixedColors(GObject_tag* figure) {
    const Colortable_tag* table = figure_get_ColortablePtr(figure);
    if (!table) return;
    std::vector<double> colors;
    // Components are the outer loop because matrices are stored by column. Two colours in use,
    // (1,0,0) and (0,0,1), give 1,0 then 0,0 then 0,1.
    for (int component = 0; component < 3; ++component)
        for (int i = 0; i < table->fixedCount; ++i)
            if (table->fixedUsed[i]) colors.push_back(table->fixed[i][component]);
    // This only borrows the vector's memory, which is gone at the end of the function, so the
    // figure is given a duplicate.
    const NReals numbers = {static_cast<int>(colors.size()), colors.data()};
    figureDataOf(figure).fixedColors.reset(dup_NReals(&numbers));
}

void applyRendererMode(GObject_tag* figure, WinRec*) { onRendererModeSet(figure); }

// Pointer
void erasePointer(GObject_tag* figure, WinRec* window) {
    // Used on both sides of a change of Pointer. A window that is not showing has no pointer to
    // update.
    if (wm_IsWindowShowing(window)) figureUpdatePointer(figure, nullptr);
}
void onPointerSet(GObject_tag* figure, WinRec* window) {
    // Comes before the cursor change, since the new pointer may be the custom one and must exist
    // by then.
    buildFigureCustomPointer(figure);
    wm_ChangeCursor(window, figureDataOf(figure).pointer);
    erasePointer(figure, window);
}
void onPointerShapeSet(GObject_tag* figure, WinRec* window) {
    // Cleared before the early return, so that a shape that is set while another pointer is in use
    // still marks the built one as out of date.
    figureNativeRecord(figure)->customPointerBuilt = false;
    if (figureDataOf(figure).pointer != POINTER_CUSTOM) return;
    buildFigureCustomPointer(figure);
    wm_ChangeCursor(window, POINTER_CUSTOM);
}

// Frame
void onTitleSet(GObject_tag* figure, WinRec*) { updateFigureWindowTitle(figure); }
void onResizeSet(GObject_tag* figure, WinRec* window) {
    win_get_ResizeProxy(window)->setResizable(figureDataOf(figure).resize);
}
void onBackingStoreSet(GObject_tag* figure, WinRec* window) {
    wm_SetWindowBackingStore(window, figureDataOf(figure).backingStore);
}
void onDockControlsSet(GObject_tag* figure, WinRec* window) {
    wm_SetWindowDockable(window, figureDataOf(figure).dockControls != 0);
}
void onCloseRequestFcnSet(GObject_tag* figure, WinRec* window) {
    // The window is told to involve the figure in closing just when the callback differs from the
    // standard one. The comparison uses the same shared callback that the factory value points to.
    const bool isStandard =
        CompareQCallback(figureDataOf(figure).closeRequestFcn.get(), qv::figure::standardCloseRequestFcn());
    wm_SetFigureCloseRequestEnabled(window, !isStandard);
}
// WindowKeyPressFcn also hears the keys that are typed into controls, so it loses nothing to them.
void onKeyCallbackSet(GObject_tag* figure, WinRec* window) {
    const FigureData& data = figureDataOf(figure);
    // Either callback is enough to keep the Tab key, so clearing one of them must not give it up
    // while the other can still run. Both properties therefore share this function.
    QKV_SetKeepsTab(window,
                    IsQCallbackExecutable(data.keyPressFcn.get()) || IsQCallbackExecutable(data.keyReleaseFcn.get()));
}
void onToolBarSet(GObject_tag* figure, WinRec*) { updateBuiltinToolBar(figure); }
void onMenuBarSet(GObject_tag* figure, WinRec* window) {
    const ObjectRef ref(figure);
    // Lives to the end of the function and so covers the menu changes and the tool bar update
    // alike.
    const FigureResizeSkipGuard quiet(figure);
    wm_SetFixedMenuBar(window, 0);
    setDefaultFigureMenuBar(window, figureDataOf(figure).menuBar != BAR_NONE);
    updateDefaultFrameMenus(figure);
    setBuiltinMenuBar(figure, figureDataOf(figure).menuBar != BAR_NONE);
    if (ref) updateBuiltinToolBar(figure);
}

// Showing and hiding
void onVisiblePreSet(GObject_tag* figure, WinRec* window) {
    // Taken before the change, because onVisibleSet needs to know whether a repaint was already
    // due before hiding began.
    figureNativeRecord(figure)->exposePendingAtHide = wm_IsExposePending(window);
}
void onVisibleSet(GObject_tag* figure, WinRec* window) {
    if (!figure->visible) {
        // Puts back the state from before the change, so that a repaint that was due earlier is
        // still due and one caused by hiding is dropped.
        wm_SetExposePending(window,
                            figureNativeRecord(figure)->exposePendingAtHide);  // hiding needs no repaint
        wm_HideWindow(window);
        return;
    }
    GO_InvalObject(figure);  // changes of a hidden figure have not invalidated anything
    // The window is looked up again, so that the expose goes to the one the figure has after the
    // call.
    if (!makeFigureCurrentAndShow(get_root_object(), figure)) wm_CauseExpose(gf_window(figure));
}

// Handle: an integer, or a fraction as for all other objects
void onIntegerHandleSet(GObject_tag* figure, WinRec*) {
    const bool wantsInteger = figureDataOf(figure).integerHandle;
    // A handle of the right kind is kept, because replacing it would invalidate the number that
    // callers hold.
    if (isFORGEFigure(figure) || is_handle_integer(figure->handle) == wantsInteger) return;
    // The old handle goes before the new one is made. The title follows, since it may show the
    // figure's number.
    destroy_handle(figure->handle);
    hoSetHandle(figure, wantsInteger ? new_figure_handle(figure) : new_handle(figure));
    updateFigureWindowTitle(figure);
}

// Makes a dictionary listener out of a function that needs just the figure. The template argument
// gives each reaction a function pointer of its own.
template <void (*React)(GObject_tag*)>
void callWithFigure(QBInterface* figure, void*, void*, bool) {
    React(static_cast<GObject_tag*>(figure->getObject()));
}

// Rows that share a function, such as Name and NumberTitle, rely on it reading the current values
// from the figure and not asking which property changed.
constexpr qv::ListenerBinding listeners[] = {
    // property, before the change, after it
    {"WindowStyle", take<onWindowStylePreSet>, take<onWindowStyleSet>},
    {"Position", nullptr, take<onPositionSet<FigureRect::inner>>},
    {"OuterPosition", nullptr, take<onPositionSet<FigureRect::outer>>},
    {"ActivePositionProperty", nullptr, take<makeWindowCurrent>},
    {"Resize", nullptr, take<onResizeSet>},
    {"Colormap", nullptr, take<onColormapSet>},
    {"Dithermap", nullptr, take<onDithermapSet>},
    {"MinColormap", nullptr, take<onMinColormapSet>},
    {"ShareColors", nullptr, take<onShareColorsSet>},
    {"Color", take<onColorPreSet>, take<onColorSet>},
    {"UseQV2", nullptr, take<onUseQV2Set>},
    {"RendererMode", nullptr, take<applyRendererMode>},  // Renderer: below
    {"BackingStore", nullptr, take<onBackingStoreSet>},
    {"Pointer", take<erasePointer>, take<onPointerSet>},
    {"PointerShapeCData", nullptr, take<onPointerShapeSet>},
    {"PointerShapeHotSpot", nullptr, take<onPointerShapeSet>},
    {"MenuBar", nullptr, take<onMenuBarSet>},
    {"ToolBar", nullptr, take<onToolBarSet>},
    {"NumberTitle", nullptr, take<onTitleSet>},
    {"Name", nullptr, take<onTitleSet>},
    {"DockControls", nullptr, take<onDockControlsSet>},
    {"CloseRequestFcn", nullptr, take<onCloseRequestFcnSet>},
    {"KeyPressFcn", nullptr, take<onKeyCallbackSet>},
    {"KeyReleaseFcn", nullptr, take<onKeyCallbackSet>},
    {"Visible", take<onVisiblePreSet>, take<onVisibleSet>},
    {"IntegerHandle", nullptr, take<onIntegerHandleSet>},
};

// The order in which a figure's properties are applied to a new window.
constexpr WindowStep* firstSteps[] = {
    applyWindowStyle,
    onResizeSet,
    onPositionSet<FigureRect::inner>,
    onPositionSet<FigureRect::outer>,
    onMinColormapSet,
    onColormapSet,
    onToolBarSet,
    onMenuBarSet,
    onDithermapSet,
    onBackingStoreSet,
    onPointerSet,
    onPointerShapeSet,
    onTitleSet,
    onDockControlsSet,
    onCloseRequestFcnSet,
    onKeyCallbackSet,
    onShareColorsSet,
    onIntegerHandleSet,
};

}  // namespace

constinit const std::span<const qv::ListenerBinding> figureListeners = listeners;

void listenToFigures() {
    // The static array below adds its listeners on the first call and keeps them from then on.
    QBClass* figures = qv::dictionaryClassOf(FIGURE_object);
    // They live as long as the class.
    static QBListener* const listeners[] = {
        qbdNewClassPreGetListener(figures, "FixedColors", callWithFigure<storeFixedColors>),
        // Not in the table: it would pass the current value, and reading that value can switch the engine.
        qbdNewClassPostSetListener(figures, "Renderer", callWithFigure<onRendererSet>),
    };
    (void)listeners;
    // Not covered by the static array, so a second call of this function would run it again.
    attachWrapperNotifications(figures);
}

// Brings a new window up to date with values that were set before it existed. Steps may set
// further properties, as docking does with Resize, so their order matters: the style comes first
// and the later steps read what it left.
void applyFigurePropertiesToWindow(GObject_tag* figure) {
    const ObjectRef ref(figure);
    // The window is fetched anew before each step through the reference, because a step can run
    // listeners that close the window or delete the figure. The remaining steps are then skipped.
    for (WindowStep* step : firstSteps)
        if (WinRec* window = gf_window(ref.get())) step(figure, window);
}
