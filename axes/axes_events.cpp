// Invalidation of an axes, and its events. A change only marks the render data as invalid. The next drawing, or the
// next getter that needs current values, runs the update pass.
#include "axes/axes_events.h"

#include <algorithm>

#include "axes/axes_data.h"
#include "axes/axes_object.h"
#include "axes/axis_render_data.h"
#include "axes/properties/setters.h"
#include "bridges/dictionary_bridge.h"
#include "bridges/dictionary_event_kinds.h"
#include "include/internal/figure_services.h"

namespace {

// Turns changes in an axes or its children into invalid render data, and tells listeners through
// two dictionary events. The class setup adds both events and a method that scripts can invoke on
// a handle; the method ends in recompute_axis_render_data, which clears the valid flag and
// notifies listeners only on the step from valid to invalid. Changes of children come in through
// axis_child_data_changed, which drops those that cannot matter before it asks for a redraw. The
// event descriptions are made on first use and shared from then on.
struct AxisLabelEvent final : qv::LibraryEvent {
    AxisLabelEvent(QBInterface* axes, QBInterface* text, int label, AxisLabelAction action)
        : LibraryEvent(axes, getAxisLabelEventInfo()), action(action), text(text), label(label) {}
    // The readers below return the address of action and label, but the text pointer itself, so
    // the two numbers need storage in the event.
    int32_t action;
    QBInterface* text;
    int32_t label;
};

// The words are added in the given order, which has to match the stored numbers: "LabelAdded"
// comes first because LABEL_ADDED is 0.
QBDataType* wordType(const char* name, std::initializer_list<const char*> words) {
    auto* type = new EnumStringType(name);
    for (const char* word : words) type->addValue(word);
    return type;
}

// The method "invalidateaxis" of axes handles
class AxesInvalidateMI final : public QBMethodInfo {
public:
    AxesInvalidateMI() {
        setName("invalidateaxis");
        auto* signature = new QBMethodSignature;
        signature->addArgument(QBInterfaceType::getType());
        addSignature(signature);
    }
    void invoke(QBMethodSignature*, int&, dqArray_tag**, int, void** arguments) override {
        GObject_tag* object = qv::graphicsObjectOf(static_cast<QBInterface*>(arguments[0]));
        // A handle of another class, or one without a graphics object, is ignored without an
        // error.
        if (object && object->classId == AXES_object) recompute_axis_render_data(object);
    }
};

// Searches all five modes, so an axes with manual x, y and z limits still counts while its colour
// limits are automatic.
bool hasAutomaticLimits(const GObject_tag* axes) {
    const auto& modes = axesDataOf(axes).limitMode;
    return std::find(std::begin(modes), std::end(modes), MODE_AUTO) != std::end(modes);
}

}  // namespace

QBEventInfo* getAxisInvalidEventInfo() {
    static auto* const kind = new qv::EventKind("AxisInvalidEvent", "Axis Invalid Event", nullptr);
    return kind;
}
QBEventInfo* getAxisLabelEventInfo() {
    static auto* const kind = new qv::EventKind("AxisLabelEvent", "Axis Label Event", getAxisLabelEventDataClass());
    return kind;
}
QBClass* getAxisLabelEventDataClass() {
    static QBClass* const data = [] {
        auto* made = new qv::EventDataClass("AxisLabelEventData");
        const auto add = [made](const char* name, QBDataType* type, qv::EventField<AxisLabelEvent>::Read* read) {
            made->addProperty(new qv::EventField<AxisLabelEvent>(name, type, read));
        };
        add("Action", wordType("ActionType", {"LabelAdded", "LabelRemoved"}),
            [](AxisLabelEvent& event) -> void* { return &event.action; });
        add("Handle", QBInterfaceType::getType(), [](AxisLabelEvent& event) -> void* { return event.text; });
        add("Property", wordType("AxisType", {"XLabel", "YLabel", "ZLabel", "Title"}),
            [](AxisLabelEvent& event) -> void* { return &event.label; });
        return made;
    }();
    return data;
}

void setup_axes_class(QBClass* axes) {
    axes->addMethod(new AxesInvalidateMI);
    axes->addEvent(getAxisInvalidEventInfo());
    axes->addEvent(getAxisLabelEventInfo());
}

void fire_axis_label_event(GObject_tag* axes, GObject_tag* text, int label, AxisLabelAction action) {
    const QBInterfaceRef textRef(text ? text->qbi : nullptr);
    AxisLabelEvent event(axes->qbi, textRef.get(), label, action);
    qv::sendEvent(axes->qbi, event);
}

void recompute_axis_render_data(GObject_tag* axes) {
    if (!axes->privateData) return;  // it is being freed
    AxisRenderData& data = *get_axis_render_data(axes);
    if (!data.valid) return;  // the listeners have been notified already
    // Cleared before the event is sent, so a listener that gets here again returns at the check
    // above, unless it has made the data valid in the meantime.
    data.valid = false;
    GObject_tag* figure = get_parent_figure(axes);
    // The data stay marked as invalid even when no event is sent. Later calls are silent too,
    // until an update makes them valid again.
    if (!figure || qbdIsObjectBeingDeleted(figure) || qbdIsObjectBeingDeleted(axes) || isFigureWindowBeingRecreated())
        return;
    qv::LibraryEvent event(axes->qbi, getAxisInvalidEventInfo());
    qv::sendEvent(axes->qbi, event);
}

// Automatic limits follow the children. Texts take no part in them, but the room that labels need changes the plot box.
void axis_child_data_changed(GObject_tag* child) { axis_child_data_changed(child, get_parent_axes(child)); }
void axis_child_data_changed(GObject_tag* child, GObject_tag* axes) {
    if (!axes || !axes->privateData) return;
    if (child->classId == TEXT_object) {
        const int label = get_axis_label_index(child);
        // Ordinary texts stop here. The test for notALabel has to come first, since only a real
        // label may index labelBusy.
        if (label == notALabel || get_axis_render_data(axes)->labelBusy[label])
            return;  // the axes itself is placing it
    }
    if (child->eraseMode != ERASE_NORMAL) return;  // animated objects do not invalidate the axes
    // Data that are already invalid need no second request, and with five manual limits there is
    // nothing to derive from the child.
    if (!GetARDValid(get_axis_render_data(axes)) || !hasAutomaticLimits(axes)) return;
    qv::axes::changeAndRedraw(axes, [](AxesData&) {});
}
