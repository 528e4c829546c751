// handle2struct: object trees as a structure. Which values are saved is decided in saved_properties.cpp.
#include <algorithm>
#include <map>
#include <ranges>
#include <set>

#include "axes/axes_object.h"
#include "axes/properties/accessors.h"
#include "axes/update_steps.h"
#include "bridges/dictionary_bridge.h"
#include "commands/saved_figure/format.h"
#include "commands/saved_figure/saved_properties.h"
#include "figure/figure_data.h"
#include "object_model/gateways/gateways.h"
#include "object_model/startup/library_startup.h"
#include "platform/core/scope_end.h"
#include "platform/core/stack_guard.h"

using qv::ObjectRef;
using qv::SavedObjects;
using namespace qv::saved_figure;

namespace {

// Called again at nearly each use of a reference, because code run in between may have deleted the
// object and left the reference null. The error then ends the whole save.
GObject_tag* existing(const ObjectRef& object) {
    if (!object) raiseMessage(Message::invalidObjectHandle);
    return object.get();
}

// A class from a package other than "qv" is saved under its full name. One without a database
// class or a package takes the name that belongs to its class id.
const char* savedType(const GObject_tag* object) {
    QBClass* type = object->qbi->getDatabaseClass();
    const bool isForeign = type && type->getPackage() && std::string_view(type->getPackage()->getName()) != "qv";
    return isForeign ? type->getFullName() : utGetClassName(object->classId);
}

// A panel makes the control that shows its title, also after reading.
bool isPanelTitle(GObject_tag* object) {
    GObject_tag* parent = object->classId == UICONTROL_object ? ggo_parent(object) : nullptr;
    return parent && utInstanceOf(UIPANEL_object, parent->classId) &&
           goGetDouble(parent, "TitleHandle") == object->handle;
}

// Gives, for the label of each row, its one-based place in `children`, so `children` must already
// be filtered and in saved order. With the children line, title, x label, the title's row gets 2
// and the x label's row gets 3. A label that is not among them leaves its row as it was created.
dqArray_tag* labelPlaces(GObject_tag* axes, const std::vector<ObjectRef>& children) {
    dqArray_tag* places = dqCreateDoubleMatrix(labelCount, 1, 0);
    for (int row = 0; row < labelCount; ++row) {
        GObject_tag* label = get_axis_label_child(axes, labelOfRow[row]);
        const auto found = std::ranges::find(children, label, &ObjectRef::get);
        if (label && found != children.end()) dqEditReals(places)[row] = double(found - children.begin() + 1);
    }
    return places;
}

// Null when the figure has no current axes, so that `put` leaves the field unset.
dqArray_tag* currentAxes(GObject_tag* figure) {
    const double axes = goGetDouble(figure, "CurrentAxes");
    return axes > 0 ? dqMakeDouble(axes) : nullptr;
}

// Serves one run of the command. The table of menu users is filled for all trees before the first
// struct is made, since a menu can be written earlier than the objects that use it.
class Writer {
public:
    explicit Writer(SavedObjects which) : which_(which) {}
    // A serializable object is saved in either mode. The test for a panel title matters only with
    // "all": the panel makes that control itself, so a saved one would come back as a second.
    bool saves(GObject_tag* object) const {
        return object->serializable || (which_ == SavedObjects::all && !isPanelTitle(object));
    }

    dqArray_tag* write(const std::vector<ObjectRef>& tops) {
        for (const ObjectRef& top : tops) fillContextMenuUsers(existing(top));
        return structOf(tops, 0);
    }

private:
    // Calls itself through objectToFigFileStruct once per level of the tree, so the nesting of the
    // objects sets the stack use. The test turns a tree that is too deep into an error instead of
    // a crash. `depth` is 0 for the objects given by the caller.
    dqArray_tag* structOf(const std::vector<ObjectRef>& objects, int depth) {
        if (stackIsLow()) raiseMessage(Message::invalidStruct);
        dqArray_tag* saved = dqMakeStruct(int(objects.size()), 1, fieldCount, fieldNames);
        for (int i = 0; i < dqCount(saved); ++i) objectToFigFileStruct(objects[size_t(i)], depth, saved, i);
        return saved;
    }

    // Reading a value runs listeners. An object that one of them deletes is an error, because a tree with a gap would
    // be taken for a good copy.
    void objectToFigFileStruct(const ObjectRef& object, int depth, dqArray_tag* saved, int i) {
        // A null value means "nothing to save": getSavedProperties and currentAxes both use it to
        // leave their field out.
        const auto put = [&](const char* name, dqArray_tag* value) {
            if (value) dqPutInField(saved, i, name, value);
        };
        // Labels that do not show the latest look of their axes would be taken for changed by the user.
        if (existing(object)->classId == AXES_object) updateAxisRenderData(object.get());
        if (existing(object)->classId == AXES_object) cacheLabelPositions(object.get());
        put("type", dqMakeText(savedType(existing(object))));
        put("handle", dqMakeDouble(object.get()->handle));
        put("properties", getSavedProperties(object, depth));

        // Listed only after the properties are read, so that the list reflects what listeners did
        // to the children meanwhile.
        std::vector<ObjectRef> children = qv::childrenOf(existing(object));
        // Null references must go first, as `saves` reads the object. A child that is refused
        // takes its whole subtree with it, because only the children kept here are descended into.
        std::erase_if(children, [&](const ObjectRef& child) { return !child || !saves(child.get()); });
        std::ranges::reverse(children);  // the reader puts each new child on top
        // The places count within the filtered and reversed list, so this has to follow both
        // steps.
        if (object.get()->classId == AXES_object) put("special", labelPlaces(object.get(), children));
        if (object.get()->classId == UICONTEXTMENU_object) put("special", createContextMenuUsers(object.get()));
        if (object.get()->classId == FIGURE_object) put("special", currentAxes(object.get()));
        // The references are held while the siblings are written. A child deleted by a listener in
        // that time is found null by `existing` and ends the save.
        if (!children.empty()) put("children", structOf(children, depth + 1));
    }

    // Notes under each menu the handles of the objects that use it. The walk does not ask `saves`,
    // so objects left out of the structure are noted too. Children are taken in reverse, as in the
    // saved order.
    void fillContextMenuUsers(GObject_tag* object) {
        if (const double menu = ggo_UIContextMenu(object); menu > 0) menuUsers_[menu].push_back(object->handle);
        for (const ObjectRef& child : qv::childrenOf(object) | std::views::reverse)
            if (child) fillContextMenuUsers(child.get());
    }
    int countContextMenuUsers(const GObject_tag* menu) { return int(menuUsers_[menu->handle].size()); }
    // A menu without users gets an empty entry by the lookup and so a matrix with 0 rows; one with
    // three users gives 3 by 1, in the order of the walk.
    dqArray_tag* createContextMenuUsers(const GObject_tag* menu) {
        dqArray_tag* users = dqCreateDoubleMatrix(countContextMenuUsers(menu), 1, 0);
        std::ranges::copy(menuUsers_[menu->handle], dqEditReals(users));
        return users;
    }

    SavedObjects which_;
    std::map<double, std::vector<double>> menuUsers_;  // by the menu's handle
};

// A handle without an object is an error, whereas an object that this mode does not save is passed
// over silently. The result keeps the order of the handles, and a handle given twice is saved
// twice.
std::vector<ObjectRef> objectsToSave(const dqArray_tag* handles, const Writer& writer) {
    std::vector<ObjectRef> objects;
    std::set<GObject_tag*> listed;
    for (int i = 0; i < dqCount(handles); ++i) {
        GObject_tag* object = existing(objectWithHandle(dqReals(handles)[i]));
        if (!writer.saves(object)) continue;
        objects.emplace_back(object);
        listed.insert(object);
    }
    // Saving an object together with one of its ancestors would write it twice, once alone and
    // once inside the other. For a figure and a line in it, the climb from the line through its
    // axes meets the figure and raises the error.
    for (GObject_tag* object : listed)
        for (GObject_tag* above = ggo_parent(object); above; above = ggo_parent(above))
            if (listed.contains(above)) raiseMessage(Message::relatedHandles);
    return objects;
}

// If the first object is a figure, its serialize event is sent before and after, also when the saving fails.
dqArray_tag* writeAnnounced(Writer& writer, const std::vector<ObjectRef>& objects) {
    // Looks the figure up anew for each event, because listeners may have deleted it since; then
    // no event is sent.
    const auto announce = [&](bool before) {
        GObject_tag* first = objects.empty() ? nullptr : objects[0].get();
        if (first && first->classId == FIGURE_object) figureFireSerializeEvent(first, before);
    };
    // Set up before the first event, so that the closing event also follows when a listener of the
    // first one raises an error.
    const AtScopeEnd afterwards([&] { announce(false); });
    announce(true);
    return writer.write(objects);
}

const qv::GatewaySlot slot("handle2struct", qvHandle2struct);

}  // namespace

void qvHandle2struct(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qv::runGateway({.minInputs = 1, .maxInputs = 2}, nlhs, nrhs, [&] {
        const dqArray_tag* handles = dqMustBeFullDouble(prhs[0]);
        if (nrhs > 1 && !isOption(prhs[1], "all")) raiseMessage(Message::optionMustBeAll);
        // Comes before the handles are looked up, so objectsToSave sees the objects as they are
        // once the layouts have settled.
        qv::settleLayouts(handles);
        Writer writer(nrhs > 1 ? SavedObjects::all : SavedObjects::serializable);
        // The list is built before writeAnnounced is entered, so bad or related handles raise
        // their error before a serialize event is sent.
        plhs[0] = writeAnnounced(writer, objectsToSave(handles, writer));
    });
}
