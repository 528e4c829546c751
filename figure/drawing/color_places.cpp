// Allocates fixed colours for objects that enter an axes, and releases them for those that leave. A change of a colour
// is handled by the listeners of the object's own class.
#include "figure/drawing/color_places.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <map>
#include <memory>

#include "bridges/dictionary_bridge.h"
#include "figure/object_values.h"
#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/internal/text_editing.h"
#include "object_model/class_tests.h"
#include "object_model/object_ref.h"

using qv::ObjectRef;

namespace {

enum class Place { take, release };

// Classes that use fixed colours or the colormap
struct ColoredClass {
    // A pointer, so that the id is read at each lookup and not when the table is built.
    const int* id;
    // Unused places are null and are skipped by changeColors.
    std::array<const char*, 4> colors;
    bool usesColormap;
};
const ColoredClass coloredClasses[] = {
    {&LINE_object, {"Color", "MarkerFaceColor", "MarkerEdgeColor"}, false},
    {&IMAGE_object, {}, true},
    {&PATCH_object, {"EdgeColor", "FaceColor", "MarkerEdgeColor", "MarkerFaceColor"}, true},
    {&SURFACE_object, {"EdgeColor", "FaceColor", "MarkerEdgeColor", "MarkerFaceColor"}, true},
    {&TEXT_object, {"Color", "BackgroundColor", "EdgeColor"}, true},
    {&RECTANGLE_object, {"EdgeColor", "FaceColor"}, true},
};

struct FigureColors {
    WinRec* window;
    Colortable_tag* table;
    // A null colour means that the property holds no fixed colour at the moment, so there is
    // nothing to count.
    void change(Color_tag* color, Place place) const {
        if (color) (place == Place::take ? wm_AllocateFixedColors : wm_DeallocateFixedColors)(window, &color, 1, table);
    }
};

// Null if the object lacks the property or its value holds no fixed colour.
Color_tag* colorValue(GObject_tag* object, const char* name) {
    // Ordered by the address of the name, not by its text, so names must be literals or live as
    // long as the program. The map is not destroyed at exit, which keeps it usable while global
    // objects are being destroyed.
    static auto& readers = *new std::map<const char*, qv::ObjectValue>;
    qv::ObjectValue& reader = readers.try_emplace(name, name).first->second;
    const PropertyRecord* record = reader.recordOf(object);
    if (!record) return nullptr;
    void* value = reader.of(object).p;
    // A value of this type wraps the colour, and its pointer can be null; for the other types met
    // here the value is the colour itself.
    return value && record->dataType == qv::DataType::colorSpec ? static_cast<ColorSpec*>(value)->color
                                                                : static_cast<Color_tag*>(value);
}

// Takes or releases the colours of one object, without its children. Classes missing from the
// table and figures without a colour table are passed over.
void changeColors(GObject_tag* object, Place place) {
    const auto* coloured =
        std::ranges::find_if(coloredClasses, [&](const ColoredClass& c) { return *c.id == object->classId; });
    if (coloured == std::end(coloredClasses)) return;
    GObject_tag* figure = get_parent_figure(object);
    const FigureColors colors = {gf_window(figure), figure_get_ColortablePtr(figure)};
    if (!colors.table) return;
    // Installed when the first object that needs it arrives. A release does not undo this.
    if (place == Place::take && coloured->usesColormap && !colors.table->installed)
        wm_InstallWindowColormap(colors.window, colors.table);
    for (const char* name : coloured->colors)
        if (name) colors.change(colorValue(object, name), place);
}

// The edit box of a text lies in its window. Opening it handles events, which has to wait until this walk is over.
void changeEditing(GObject_tag* text, Place place) {
    // Null also when the text is not being edited, so one test covers both cases.
    GObject_tag* figure = get_text_editing(text) ? get_parent_figure(text) : nullptr;
    if (!figure) return;
    if (place == Place::take)
        sf_PendingEditText(figure->handle, text->handle);
    else
        set_text_editing(text, 0);
}

// Only in these are the children walked and watched; other objects are treated as leaves.
bool holdsOthers(const GObject_tag* object) {
    return object->classId == GROUP_object || object->classId == TRANSFORM_object || isBeanOrWrapperObject(object);
}

// Two listeners for the axes and all groups in it
struct AxesColorRecord {
    // Owned by the record, although groups hold them too. They must be taken off the groups before
    // the record is destroyed.
    QBListener *childAdded, *childRemoved;
    ~AxesColorRecord() {
        qbdDeleteListener(childAdded);
        qbdDeleteListener(childRemoved);
    }
};
std::map<double, std::unique_ptr<AxesColorRecord>>& watchedAxes() {  // by handle
    static auto& axes = *new std::map<double, std::unique_ptr<AxesColorRecord>>;
    return axes;
}

// Treats an object and everything below it. Attaching the axes' two listeners to each group lets a
// child that is added deep inside reach this function as well.
void changeTree(GObject_tag* object, const AxesColorRecord& record, Place place) {
    changeColors(object, place);
    const ObjectRef ref(object);
    if (object->classId == TEXT_object) changeEditing(object, place);
    // Changing the edit state may have deleted the object. The reference is asked first, because
    // `object` must not be read after that.
    if (!ref.record() || !holdsOthers(object)) return;
    if (place == Place::take) {
        qbdAddChildAddedListener(object->qbi, record.childAdded);
        qbdAddChildRemovedListener(object->qbi, record.childRemoved);
    } else {
        qbdRemoveChildAddedListener(object->qbi, record.childAdded);
        qbdRemoveChildRemovedListener(object->qbi, record.childRemoved);
    }
    for (const ObjectRef& child : qv::childrenOf(object))
        if (child) changeTree(child.get(), record, place);
}

// The child listeners
void allocateFixedColorsTree(QBInterface* child, void* record, void*, bool) {
    // `record` is the address that watchAxesFixedColors gave when it made the listener.
    if (GObject_tag* object = qv::graphicsObjectOf(child))
        changeTree(object, *static_cast<AxesColorRecord*>(record), Place::take);
}
void releaseFixedColorsTree(QBInterface* child, void* record, void*, bool) {
    if (GObject_tag* object = qv::graphicsObjectOf(child))
        changeTree(object, *static_cast<AxesColorRecord*>(record), Place::release);
}

// Leaves out the axes itself: its listeners are attached when they are made, and its own colours
// are dealt with in releaseOwnColors.
void changeChildren(GObject_tag* axes, const AxesColorRecord& record, Place place) {
    for (const ObjectRef& child : qv::childrenOf(axes))
        if (child) changeTree(child.get(), record, place);
}

void releaseOwnColors(GObject_tag* axes) {
    GObject_tag* figure = get_parent_figure(axes);
    const FigureColors colors = {gf_window(figure), figure_get_ColortablePtr(figure)};
    if (!colors.table) return;
    for (const char* name : {"XColor", "YColor", "ZColor", "Color"})
        colors.change(colorValue(axes, name), Place::release);
    static qv::ObjectValue colorOrder("ColorOrder");
    const PropertyRecord* record = colorOrder.recordOf(axes);
    // The type is tested before the cast, because a value of another type must not be read as a
    // list.
    if (record && record->dataType == qv::DataType::colorList)
        if (const auto* list = colorOrder.of(axes).as<const ColorList>())
            wm_DeallocateFixedColors(colors.window, list->colors, list->count, colors.table);
    recompute_axis_render_data(axes);
}

}  // namespace

void watchAxesFixedColors(GObject_tag* axes) {
    std::unique_ptr<AxesColorRecord>& slot = watchedAxes()[axes->handle];
    // A second call for the same axes ends here; otherwise its children's colours would be taken
    // twice and released once.
    if (slot) return;
    // Made before the listeners, which keep its address. As the map holds only a pointer, that
    // address stays the same when other axes are added.
    slot = std::make_unique<AxesColorRecord>();
    slot->childAdded = qbdNewChildAddedListener(axes->qbi, allocateFixedColorsTree, slot.get());
    slot->childRemoved = qbdNewChildRemovedListener(axes->qbi, releaseFixedColorsTree, slot.get());
    // Children that are already there bring no event, so they are treated here as if just added.
    changeChildren(axes, *slot, Place::take);
}

void releaseAxesFixedColors(GObject_tag* axes) {
    // Taken out of the map first but kept alive to the end of the function, so the walk can still
    // detach its listeners from the groups before they are deleted. An axes that was not watched
    // only releases its own colours.
    const auto watched = watchedAxes().extract(axes->handle);
    if (watched) changeChildren(axes, *watched.mapped(), Place::release);
    releaseOwnColors(axes);
}
