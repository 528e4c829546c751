// A figure's current axes, object, point and renderer, and its background colour.
#include <utility>

#include "bridges/dictionary_bridge.h"
#include "figure/figure_data.h"
#include "figure/properties/position.h"
#include "figure/properties/rows.h"
#include "figure/window/native_record.h"
#include "include/internal/root_services.h"
#include "include/property_access.h"
#include "object_model/gateways/gateways.h"
#include "object_model/object_creation.h"

namespace {

QBPropInfo* figureProperty(const char* name) {
    // The callers keep the result in a static, so the lookup by name happens once for each of
    // them.
    return qv::objectClassOf(FIGURE_object)->dictionaryClass->getProperty(name);
}

// Stores a value that the library chose, between the pre-set and post-set events of its property.
template <class T, class Store>
void storeWithEvents(GObject_tag* figure, QBPropInfo* property, T value, Store&& store) {
    const qv::ObjectRef ref(figure);
    // Each event gets a copy of its own. A listener that writes through the pointer changes
    // neither the value that is stored nor the one that the other event reports.
    T before = value, after = value;
    qbiSendPropertyPreSetEvent(ref.interface(), property, &before, 1);
    // A listener of the first event may have deleted the figure; then nothing is stored and no
    // second event is sent.
    if (!ref) return;
    store(*figureData(ref.get()));
    qbiSendPropertyPostSetEvent(ref.interface(), property, &after, 1);
}

GObject_tag* objectOf(double handle) { return static_cast<GObject_tag*>(handle2pointer(handle)); }

Color_tag* colorProperty(GObject_tag* object, const char* name) {
    const ArrayPtr value(goGetPropertyAsArray(object, name));
    return value ? Matrix_to_Color(value.get()) : nullptr;
}

}  // namespace

bool isFORGEFigure(GObject_tag* object) {
    // The presence of the instance property decides, whatever its value.
    return object && object->qbi && object->qbi->getInstanceProperty("__FORGEFigure");
}

bool isBehindModalWindow(GObject_tag* figure) {
    bool isBehind = isHeldOff(gf_window(figure));
    qv::forEachChild(get_root_object(), [&](GObject_tag* other) {
        // The class and liveness tests stand before the reads of figure data and window, which are
        // thus made for live figures alone.
        isBehind |= other != figure && other->classId == FIGURE_object && other->visible && goIsLiveObject(other) &&
                    figureDataOf(other).windowStyle == STYLE_MODAL && !wm_IsWindowShowing(gf_window(other));
    });
    return isBehind;
}

// Axes
void set_figure_CurrentAxesNotify(GObject_tag* figure, GObject_tag* axes) {
    static QBPropInfo* const property = figureProperty("CurrentAxes");
    FigureData* data = figureData(figure);
    // -1 stands for no axes. If the handle is the stored one already, no events are sent.
    const double handle = axes ? axes->handle : -1;
    if (!data || data->currentAxes == handle) return;
    storeWithEvents(figure, property, handle, [handle](FigureData& changed) { changed.currentAxes = handle; });
}

PropertyValue qv::figure::currentAxesOf(GObject_tag* figure, const PropertyRecord*) {
    FigureData& data = figureDataOf(figure);
    // Here the stored handle is returned unchecked, even if it is not that of an axes in this
    // figure.
    if (data.usesQV2) return data.currentAxes;
    GObject_tag* current = objectOf(data.currentAxes);
    // Otherwise the stored axes counts only while it lies in this figure and its handle is
    // visible. If not, a visible axes of the figure takes its place, and the change is announced.
    if (current && get_parent_figure(current) == figure && goIsHandleVisible(current)) return data.currentAxes;

    const qv::ObjectRef next(goFindVisibleChildOfClass(figure, AXES_object));
    // A listener that is notified of the new axes may ask for it at once.
    if (data.axesChoices == 0) {
        // A listener that reads CurrentAxes during the events finds the counter raised. It gets
        // the axes found by its own search and stores nothing, so the events do not start over.
        const FigureCounterRaised<&FigureData::axesChoices> choosing(figure);
        set_figure_CurrentAxesNotify(figure, next.get());
    }
    // Tested again, because a listener may have deleted the axes; the answer is then -1.
    return next ? next.get()->handle : -1.0;
}

// Reading can change the figure: if it has no current axes, one is created and made current. The
// result is null if the figure has no data, or if the figure or the new axes does not survive.
GObject_tag* get_figure_CurrentAxis(GObject_tag* figure) {
    if (!figureData(figure)) return nullptr;
    const qv::ObjectRef ref(figure);
    // With UseQV2 on, CurrentAxes can be any handle.
    GObject_tag* current = objectOf(qv::figure::currentAxesOf(figure, nullptr).d);
    if (current && current->classId == AXES_object) return current;
    // The call above can run listeners, so the figure is checked before it serves as the parent of
    // a new axes.
    if (!ref) return nullptr;
    const qv::ObjectRef made = qv::createObject({.classId = AXES_object,
                                                 .defaultParent = [](GObject_tag* parent) { return parent; },
                                                 .draw = qv::Draw::never,
                                                 .candidate = figure},
                                                0, nullptr);
    if (ref && made) set_figure_CurrentAxesNotify(figure, made.get());
    return made.get();
}

// Objects
void set_figure_CurrentObject(GObject_tag* figure, GObject_tag* object) {
    // Keeps the handle and not the pointer; get_figure_CurrentObjectPtr looks the object up at
    // each call. No property events are sent.
    if (FigureData* data = figureData(figure)) data->currentObject = object ? object->handle : -1;
}
GObject_tag* get_figure_CurrentObjectPtr(GObject_tag* figure) {
    const FigureData* data = figureData(figure);
    return data ? objectOf(data->currentObject) : nullptr;
}

// Clicks
void prepareButtonUpCallback(GObject_tag* object, void* clickRecord) {
    const auto& click = *static_cast<const ClickRecord*>(clickRecord);
    GObject_tag* figure = get_parent_figure(object);
    FigureData* data = figureData(figure);
    if (!data) return;
    // For the callback of a context menu, the object that it was opened on is the current one.
    if (object->classId == UICONTEXTMENU_object) set_figure_CurrentObject(figure, objectOf(data->buttonDownObject));

    WinRec* window = gf_window(figure);
    if (!window) return;
    const qv::ObjectRef ref(figure);
    // A copy, since the conversion from screen to window coordinates works in place and the click
    // record is const.
    Point point = click.point;
    ws_GlobalToLocal(window, &point);
    figureSetCurrentPointFromPixel(figure, point);
    // Setting the current point may have deleted the figure or changed its window, so both are
    // asked for again before the events are saved.
    if (!ref || !(window = gf_window(figure))) return;
    sf_SavedPressEvent(window, click.press);
    sf_SavedReleaseEvent(window, click.release);
}
UI_EventRecord* gf_SavedPressEvent(GObject_tag* figure) { return win_get_SavedPressEvent(gf_window(figure)); }
UI_EventRecord* gf_SavedReleaseEvent(GObject_tag* figure) { return win_get_SavedReleaseEvent(gf_window(figure)); }

// Renderer
int get_figure_CurrentRenderer(GObject_tag* figure) {
    const FigureData* data = figureData(figure);
    return data ? data->renderer : ENGINE_PAINTERS;
}
void set_figure_Renderer(GObject_tag* figure, int renderer) {
    // Stores silently. set_figure_RendererData is the way that tells listeners, and it does so
    // only when the value changes.
    if (FigureData* data = figureData(figure)) data->renderer = renderer;
}
void set_figure_RendererData(GObject_tag* figure, int renderer) {
    static QBPropInfo* const property = figureProperty("Renderer");
    if (!figureData(figure) || get_figure_CurrentRenderer(figure) == renderer) return;
    // The events receive a pointer to the value, so its type is fixed to 32 bits here.
    storeWithEvents(figure, property, int32_t(renderer), [renderer](FigureData& data) { data.renderer = renderer; });
}
int get_figure_RendererMode(GObject_tag* figure) {
    const FigureData* data = figureData(figure);
    // An object without figure data counts as manual, and its renderer as painters.
    return data ? data->rendererMode : MODE_MANUAL;
}
void set_figure_RendererMode(GObject_tag* figure, int mode) {
    if (FigureData* data = figureData(figure)) data->rendererMode = mode;
}

void FigureSetVisualAutoMode(GObject_tag* figure, int visual) {
    FigureData* data = figureData(figure);
    WinRec* window = gf_window(figure);
    // While the window is printing, neither the property nor the visual changes.
    if (!data || (window && wm_GetPrintingFlag(window))) return;
    // In auto mode a visual of 0 means the one of the display. In manual mode the argument is
    // ignored and the window gets the stored xVisual again.
    if (data->xVisualMode == MODE_AUTO) data->xVisual = visual ? visual : ws_GetDisplayVisualNumber(window);
    if (window) wm_SetVisual(window, data->xVisual);
}

// Appearance
void set_figure_visible(GObject_tag* figure, int on) {
    // Switching on does not replace a value that is nonzero already: if visible held 2, an on of 1
    // would leave the 2.
    if (!on || !figure->visible) figure->visible = on;
}

// The figure's colour, or else the one that a new figure would get
const Color_tag* gf_BackgroundColor(GObject_tag* figure) {
    // The result points to this one variable, which the next call overwrites, for another figure
    // too. A caller that needs the colour longer has to copy it.
    static Color_tag background;
    if (const Color_tag* entry = gf_FigureColorEntry(figure)) return &(background = *entry);
    for (const char* name : {"DefaultFigureColor", "FactoryFigureColor"}) {
        void* color = hGetPointer(0, name);
        if (!color) continue;
        // Copied before the release, after which the pointer must not be used. The default comes
        // before the factory setting, and the first one found ends the search.
        background = *static_cast<const Color_tag*>(color);
        hReleasePointer(0, name, color);
        break;
    }
    return &background;
}
Color_tag* gf_DefaultMenuForegroundColor(GObject_tag* object) {
    return colorProperty(object, "DefaultUimenuForegroundColor");
}
Color_tag* gf_DefaultMenuBackgroundColor(GObject_tag* object) {
    // The background of menus follows the default of the controls, while their foreground has a
    // default of its own.
    return colorProperty(object, "DefaultUicontrolBackgroundColor");
}

void useJavaFigures() {}
