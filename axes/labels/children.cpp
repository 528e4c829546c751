// The texts XLabel, YLabel, ZLabel and Title: hidden children of the axes, created on first use. See placement.cpp for
// their positions.
#include <algorithm>
#include <cstdio>
#include <cstring>
#include <optional>
#include <utility>

#include "axes/axes_data.h"
#include "axes/axes_events.h"
#include "axes/axes_object.h"
#include "axes/axis_render_data.h"
#include "axes/properties/setters.h"
#include "axes/update_steps.h"
#include "bridges/dictionary_bridge.h"
#include "include/property_access.h"
#include "object_model/listeners/callbacks.h"
#include "object_model/object_creation.h"
#include "object_model/object_deletion.h"
#include "object_model/properties/set_checks.h"

using qv::ObjectRef;

namespace {

constexpr const char* labelNames[] = {"XLabel", "YLabel", "ZLabel", "Title"};

void axis_label_destroyed(GObject_tag* text);

// A text stops being a label when it gets another parent.
class LabelTitleListener final : public QBListener {  // one for all labels
public:
    bool eventFired(QBEvent* event) override {
        if (auto* text = static_cast<GObject_tag*>(event->getSource()->getObject())) axis_label_destroyed(text);
        return true;
    }
    static void add(QBInterface* text) {
        text->addListener(text->getProperty("Parent"), QBPropInfo::propertyPreSetEvent(), &one());
    }
    static void remove(QBInterface* text) {
        text->removeListener(text->getProperty("Parent"), QBPropInfo::propertyPreSetEvent(), &one());
    }

private:
    static LabelTitleListener& one() {
        static auto& listener = *new LabelTitleListener;
        return listener;
    }
};

// For the export of objects as code: writes the line that makes the new text the same label.
void write_axis_label_code(GObject_tag* text, const char* variable, FILE* file) {
    const int label = get_axis_label_index(text);
    if (label != notALabel)
        std::fprintf(file, "set(get(%s,'Parent'),'%s',%s);\n", variable, labelNames[label], variable);
}

void attach_axis_label(GObject_tag* text) {
    sgo_DestroyCallback(text, axis_label_destroyed);
    sgo_WriteCallback(text, write_axis_label_code);
    LabelTitleListener::add(text->qbi);
    goSetInt(text, "HandleVisibility", HANDLE_HIDDEN);
}

void detach_axis_label(GObject_tag* text) {
    sgo_DestroyCallback(text, nullptr);
    sgo_WriteCallback(text, nullptr);
    LabelTitleListener::remove(text->qbi);
    if (!qbdIsObjectBeingDeleted(text)) goSetInt(text, "HandleVisibility", HANDLE_VISIBLE);
}

void axis_label_destroyed(GObject_tag* text) {
    const int label = get_axis_label_index(text);
    if (label == notALabel) return;
    const ObjectRef ref(text), axes(ggo_parent(text));
    axesDataOf(axes.record()).labelChildren[label] = nullptr;
    detach_axis_label(text);
    if (axes.record()) fire_axis_label_event(axes.record(), ref.record(), label, LABEL_REMOVED);
    if (axes) recompute_axis_render_data(axes.get());  // the plot box may grow
}

// Stores the text as a label and clears its record, so that the axes places it regardless of earlier changes.
void takeAsLabel(const ObjectRef& axes, int label, GObject_tag* text) {
    AxesData& data = axesDataOf(axes.record());
    data.labelChildren[label] = text;
    data.renderData->labelRecords[label] = {};
    fire_axis_label_event(axes.record(), text, label, LABEL_ADDED);
}

bool isLabel(const ObjectRef& axes, int label, const ObjectRef& text) {
    return axes && text && axesDataOf(axes.get()).labelChildren[label] == text.get();
}

void followAxesLook(const ObjectRef& axes, int label, const ObjectRef& text) {
    if (label != LABEL_TITLE && isLabel(axes, label, text))
        setLabelColor(axes.get(), text.get(), label, axesDataOf(axes.get()).axisColors[label].get());
    if (isLabel(axes, label, text)) setLabelVisible(axes.get(), text.get(), label, axes.get()->visible);
}

void makeLabel(const ObjectRef& axes, int label) {
    if (!qv::objectClassOf(TEXT_object)) return;  // the class of texts is not registered
    const qv::UnfinishedObject made(goCreateObject(TEXT_object));
    GObject_tag* text = made.get();
    goApplyCreationArgs(
        &text, 1, 0, nullptr, [](GObject_tag* parent) { return parent; }, axes.get());

    NStrings noText;
    if (made.get()) goSetPointer(text, "String", &noText);
    if (made.get()) goSetInt(text, "Clipping", false);
    if (made.get()) goSetInt(text, "HorizontalAlignment", H_CENTER);
    if (made.get()) attach_axis_label(text);
    if (!made.get() || !axes || ggo_parent(text) != axes.get()) return;
    // A CreateFcn that reads the label must find it: it would otherwise make the next one, and so on without end.
    takeAsLabel(axes, label, text);
    if (made.get()) goRunCreateFcn(text);
    if (axes) recompute_axis_render_data(axes.get());
    followAxesLook(axes, label, made.ref());
}

void checkIsChild(GObject_tag* axes, int label, const GObject_tag* text) {
    if (text->classId != TEXT_object || ggo_parent(text) != axes)
        dqErrorMsgIdAndTxt("ZEVRA:qv:axes:MustBeChild", "%s must be an existing text child of axes", labelNames[label]);
}

void removeLabel(const ObjectRef& label) {
    if (label) detach_axis_label(label.get());
    if (label) qbdDestroyObject(label.get());
}

}  // namespace

int AxisLabel_set_check_fcn(dqArray_tag* value, GObject_tag* axes, PropertyRecord* record, DefaultNode* list,
                            const char* name, PropertyEnumTable*) {
    const std::optional<double> handle = qv::checked::objectHandle(value);
    if (!handle) return qv::valueRefused;
    auto* text = static_cast<GObject_tag*>(handle2pointer(*handle));
    const auto* own = std::find_if(std::begin(labelNames), std::end(labelNames),
                                   [&](const char* each) { return std::strcmp(each, record->name) == 0; });
    const int label = static_cast<int>(own - labelNames);
    if (axes && axesDataOf(axes).labelChildren[label] == text) return 0;
    if (axes) checkIsChild(axes, label, text);
    return qv::storeChecked(*handle, axes, record, list, name);
}

GObject_tag* axis_label_child(GObject_tag* object, int label) {
    const ObjectRef axes(object);
    if (!axesDataOf(object).labelChildren[label]) makeLabel(axes, label);
    if (axes && axesDataOf(object).labelChildren[label]) updateAxisRenderData(object);
    return axes ? axesDataOf(object).labelChildren[label] : nullptr;
}

void set_axis_label(GObject_tag* object, int label, GObject_tag* given) {
    if (axesDataOf(object).labelChildren[label] == given) return;
    const ObjectRef axes(object), text(given);
    if (given) {
        checkIsChild(object, label, given);
        axis_label_destroyed(given);  // it may be another label
        if (text) attach_axis_label(given);
    }
    if (!axes) return;
    removeLabel(ObjectRef(std::exchange(axesDataOf(object).labelChildren[label], text.get())));
    if (!axes || axesDataOf(object).labelChildren[label] != text.get())
        return;  // the old label's callbacks set another
    takeAsLabel(axes, label, text.get());
    if (axes) qv::axes::changeAndRedraw(object, [](AxesData&) {});  // the plot box makes room for the new one
}

// The copy keeps the values that the user changed in its source; the axes goes on writing the others. The source may
// have been deleted by now.
void copy_axis_label_child(GObject_tag* copy, GObject_tag* source, int label) {
    const ObjectRef text(copy), original(source), axes(ggo_parent(copy));
    auto* current = static_cast<Color_tag*>(goGetPointer(copy, "Color"));
    const ColorPtr color(copy_ColorPtr(current));
    goReleasePointer(copy, "Color", current);
    const int visibility = copy->handleVisibility;
    set_axis_label(axes.get(), label, copy);
    if (isLabel(axes, label, text)) goSetInt(copy, "HandleVisibility", visibility);  // becoming a label has hidden it
    if (!isLabel(axes, label, text)) return;
    if (original && get_axis_label_index(source) == label) keepLabelChanges(source, copy, label);
    if (!color || label == LABEL_TITLE) return;
    setLabelColor(axes.get(), copy, label, axesDataOf(axes.get()).axisColors[label].get());
    if (text) goSetPointer(copy, "Color", color.get());
}
