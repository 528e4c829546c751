// struct2handle: object trees from a saved structure. All objects are created first and get their values afterwards, so
// that a value can refer to any of them.
#include <algorithm>
#include <cmath>
#include <deque>
#include <ranges>

#include "axes/axes_object.h"
#include "axes/axis_render_data.h"
#include "axes/update_steps.h"
#include "bridges/dictionary_bridge.h"
#include "commands/saved_figure/format.h"
#include "commands/saved_figure/handle_translation.h"
#include "commands/saved_figure/saved_properties.h"
#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/root.h"
#include "object_model/class_tests.h"
#include "object_model/gateways/gateways.h"
#include "object_model/listeners/callbacks.h"
#include "object_model/object_creation.h"
#include "object_model/object_deletion.h"
#include "object_model/properties/defaults.h"
#include "object_model/startup/library_startup.h"
#include "object_model/startup/runtime_hooks.h"
#include "platform/core/name_case.h"
#include "platform/core/stack_guard.h"

using qv::ObjectRef;
using qv::SavedHandles;
using qv::SavedObjects;
using namespace qv::saved_figure;

namespace {

using Counts = qv::InheritsOnly::Counts;

constexpr size_t longestType = 255;

// A missing field counts as "on", because the writer leaves out values that equal the default.
// Only a saved value other than "on" makes the object unserializable.
bool isSerializable(const dqArray_tag* properties) {
    if (dqHoldsNothing(properties) || dqFindField(properties, "Serializable") < 0) return true;
    return sameName(qv::textOf(dqFieldAt(properties, 0, "Serializable")), "on");
}

// The values that an object needs before it has a parent, as arguments of a creation command
std::vector<dqArray_tag*> earlyPairs(int classId, const dqArray_tag* properties) {
    std::vector<const char*> names = {"Units", "Position"};
    if (classId == FIGURE_object) names.push_back("IntegerHandle");
    if (classId == UICONTROL_object) names.push_back("Style");
    std::vector<dqArray_tag*> pairs;
    for (int k = 0; !dqHoldsNothing(properties) && k < dqFieldCount(properties); ++k) {
        const char* field = dqFieldNameAt(properties, k);
        const dqArray_tag* value = dqFieldAt(properties, 0, field);
        for (const char* name : names)
            if (value && sameName(name, field))
                pairs.insert(pairs.end(), {dqMakeText(name), dqCreateSharedCopy(value)});
    }
    return pairs;
}

// Of the defaults that are held where a tree is read, only these count for it: the others would take the place of
// values that the writer left out because they were the factory's. What runs and where windows show is up to the
// session.
bool concernsSession(const DefaultNode& held) {
    // A callback default counts whatever its class, whereas the names below count for figures
    // only.
    if (held.record->dataType == qv::DataType::callback) return true;
    constexpr std::string_view ofFigures[] = {"MenuBar", "ToolBar", "Visible", "XDisplay", "XVisual", "XVisualMode"};
    return held.classId == FIGURE_object && std::ranges::find(ofFigures, held.record->name) != std::end(ofFigures);
}

ObjectRef createBareObject(int classId, const ObjectRef& parent, std::vector<dqArray_tag*> pairs,
                           const Counts& counts) {
    if (!parent) return {};
    // The filter has to be in place before the object is made and must last until its arguments
    // are applied, because defaults are looked up in between.
    const qv::InheritsOnly chosen(counts);
    const qv::UnfinishedObject made(goCreateObject(classId));
    GObject_tag* object = made.get();
    goApplyCreationArgs(
        &object, 1, int(pairs.size()), pairs.data(), [](GObject_tag* given) { return given; }, parent.get());
    return made.ref();
}

// Tries with the early values first. If that raises an error, a second object is made without any
// of them, outside the quiet context. An error from this second attempt goes up to
// createObjectsFromStruct, which deletes what was read so far.
ObjectRef createRegistered(int classId, const ObjectRef& parent, const dqArray_tag* properties, const Counts& counts) {
    try {
        const dqContext quiet(-1);
        return createBareObject(classId, parent, earlyPairs(classId, properties), counts);
    } catch (const Tavrin::QException&) {
        // Some checks raise their error even while property errors are off. The second pass sets the good values.
        return createBareObject(classId, parent, {}, counts);
    }
}

ObjectRef createFromPackage(const std::string& type, const ObjectRef& parent, const Counts& counts) {
    // The first dot separates package and class: "a.b.c" looks for class "b.c" in package "a". A
    // type without a dot finds no package and gives an empty result.
    const size_t dot = type.find('.');
    QBApplication* package = dot == std::string::npos ? nullptr : qbFindPackageOnPath(type.substr(0, dot).c_str());
    QBClass* found = package ? package->getClass(type.c_str() + dot + 1) : nullptr;
    if (!qbdIsGObjectClass(found) || found == qbdGetGObjectClass()) return {};
    dqArray_tag* arguments[] = {dqMakeText("parent"), objectToHandleArray(parent.get())};
    // The constructor would run an inherited CreateFcn, which has to wait for the saved values.
    const qv::InheritsOnly chosen(
        [&](const DefaultNode& held) { return std::string_view(held.record->name) != "CreateFcn" && counts(held); });
    QBInterface* made = qbCallQConstructor(found, 2, arguments);
    const ObjectRef object(qv::graphicsObjectOf(made));
    if (made) made->releaseExternalReference();
    // Makes up for the default held back above: the set command takes the text 'default' as a
    // request for the inherited value. It is done after the constructor, so this callback is not
    // yet there while the constructor runs.
    if (object) setByCommand(object, "CreateFcn", dqMakeText("default"));
    return object;
}

ObjectRef createOfType(const Element& element, const ObjectRef& parent, const Counts& counts) {
    const std::string type = qv::textOf(element.field("type")).substr(0, longestType);
    const int classId = utGetClassNum(type.c_str());
    const bool isRegistered = classId >= 0 && classId != GObject_class && qv::objectClassOf(classId);
    // Numbers below zero, the common base class and numbers without an object class are all
    // treated as unknown to the library, and the type is then tried as a class of a package. If
    // that fails too, a warning is given and the caller skips this element with its children,
    // while its siblings are still read.
    if (!isRegistered) {
        const ObjectRef object = createFromPackage(type, parent, counts);
        if (!object)
            dqWarningMsgIdAndTxt("ZEVRA:struct2handle:UnrecognizedObjectType", "Unrecognized object type: %s",
                                 type.c_str());
        return object;
    }
    // The root exists already, so it is reused and the given parent is ignored.
    return classId == ROOT_object ? ObjectRef(get_root_object())
                                  : createRegistered(classId, parent, element.field("properties"), counts);
}

// Makes the child a label of the axes if its place, counted from 1, stands in one of the rows.
// With rows 3, 1, 2, 4, the child at place 1 matches the second row and becomes the x label. The
// first matching row wins, and a list of fewer than four rows names no labels.
void adoptLabel(GObject_tag* axes, const dqArray_tag* special, int place, GObject_tag* child) {
    if (dqCount(special) < labelCount) return;
    for (int row = 0; row < labelCount; ++row)
        if (std::trunc(dqReals(special)[row]) == place) return set_axis_label(axes, labelOfRow[row], child);
}

// Runs once the object has its saved values, so that its CreateFcn sees them. A figure takes its
// own way through figureShowAfterCreate and returns early. Notifying the figure of its current
// axes may delete the object, hence the test before the CreateFcn.
void finishObject(const ObjectRef& ref) {
    GObject_tag* object = ref.get();
    if (object->classId == FIGURE_object) {
        figureShowAfterCreate(object, true, false);
        return;
    }
    if (const int label = object->classId == TEXT_object ? get_axis_label_index(object) : -1; label >= 0) {
        ResetARDLabelPosition(get_axis_render_data(ggo_parent(object)), label);
        restoreLabelPosition(object, label);
    }
    if (object->classId == AXES_object) set_figure_CurrentAxesNotify(get_parent_figure(object), object);
    if (ref) goRunCreateFcn(object);
}

// Reads in passes whose order matters: createObjectFromStructElement for all trees, then
// finishTree for each, then restoreCurrentAxes. The first pass fills the maps that the others look
// things up in. Elements are borrowed, so the saved structure has to outlive the reader.
class Reader {
public:
    Reader(SavedHandles handles, SavedObjects which, void* instance)
        : savedHandles_(handles), which_(which), instance_(instance) {}

    // Empty when nothing was created.
    ObjectRef createObjectFromStructElement(const Element& element, const ObjectRef& parent) {
        if (stackIsLow()) raiseMessage(Message::invalidStruct);
        // Returning here drops the whole branch, because the children are only read further down.
        if (which_ != SavedObjects::all && !isSerializable(element.field("properties"))) return {};
        const ObjectRef object = createOfType(element, parent, defaultsThatCount_);
        if (!object) return {};
        // The root is kept out of this list, since deleteCreated destroys what is in it.
        if (object.get()->classId != ROOT_object) created_.push_back(object);
        // Defaults must be set before the children are created, because a child takes them up when
        // it is made.
        applySavedDefaults(object, element.field("properties"));
        elements_.insert_or_assign(object.interface(), element);
        // NaN does not equal itself, so an entry under it could not be found again. If two
        // elements carry the same old handle, the one read later replaces the other.
        if (const double old = dqFirstValue(element.field("handle")); !std::isnan(old)) handles_[old] = object;

        const dqArray_tag* children = element.field("children");
        for (int k = 0; k < dqCount(children) && object; ++k) {
            const ObjectRef child = createObjectFromStructElement({children, k}, object);
            // The place counts saved children, including those that were skipped. If the first of
            // three is not created, the second still has place 2, as the rows of `special` expect.
            if (object && object.get()->classId == AXES_object)
                adoptLabel(object.get(), element.field("special"), k + 1, child.get());
        }
        return object;
    }

    // Values come first for the whole tree, then labels and context menus. The top is tested
    // before each step, because callbacks run in the first one may have deleted it.
    void finishTree(const ObjectRef& top) {
        if (top) goToEachNodeInTree(top.get()->handle, applySavedProperties, this);
        if (top) placeLabels(top.get());
        if (top) restoreContextMenuUsers(top.get());
    }

    // Until now, the axes that was finished last is the current one, because each has to be it for its CreateFcn.
    void restoreCurrentAxes() const {
        for (const ObjectRef& figure : created_) {
            if (!figure || figure.get()->classId != FIGURE_object) continue;
            const auto saved = handles_.find(dqFirstValue(savedField(figure, "special")));
            GObject_tag* axes = saved != handles_.end() ? saved->second.get() : nullptr;
            // The saved handle may be unknown, belong to something other than an axes, or lead to
            // an axes in another figure. In these cases the figure falls back to a visible axes of
            // its own.
            if (!isAxesObject(axes) || get_parent_figure(axes) != figure.get())
                axes = goFindVisibleChildOfClass(figure.get(), AXES_object);  // earlier versions saved none
            if (axes) set_figure_CurrentAxesNotify(figure.get(), axes);
        }
    }

    void deleteCreated() {
        // Parents stand before their children in this list. Each reference is tested right before
        // use, as its object may have gone with an earlier one.
        for (const ObjectRef& object : created_)
            if (object) qbdDestroyObject(object.get());
    }

private:
    // Null for an object that was not read from an element, such as one that a callback added to
    // the tree.
    const dqArray_tag* savedField(const ObjectRef& object, const char* name) const {
        const auto found = elements_.find(object.interface());
        return found == elements_.end() ? nullptr : found->second.field(name);
    }

    // Static, because the tree walk takes a plain function and hands the reader back as context.
    // Objects are looked up by handle, and one without an element has no values to set but is
    // still finished.
    static bool applySavedProperties(double handle, void* context) {
        const Reader& reader = *static_cast<Reader*>(context);
        const QpnInstanceRef instance(reader.instance_);
        const dqCallFrame frame;
        const ObjectRef object = objectWithHandle(handle);
        const dqArray_tag* properties = reader.savedField(object, "properties");
        // All trees have been created by now, so the map also knows objects that come later in the
        // structure or belong to another tree.
        if (reader.savedHandles_ == SavedHandles::convert) properties = remapSavedHandles(properties, reader.handles_);
        {
            // The view follows the camera. A pass between the two values would turn it by half of them.
            const PassesHeld untilAllAreSet;
            setSavedValues(object, properties);
        }
        if (object) finishObject(object);
        return false;
    }

    // Done before a script can change the axes: the labels' values are compared with those that the axes would write.
    static void placeLabels(GObject_tag* object) {
        // Holds the object across the recomputation, after which it may be gone. The raw pointer
        // must not be used again until this has been tested.
        const ObjectRef ref(object);
        if (object->classId == AXES_object) {
            recompute_axis_render_data(object);
            if (ref) updateAxisRenderData(object);
        }
        if (!ref) return;
        for (const ObjectRef& child : qv::childrenOf(object))
            if (child) placeLabels(child.get());
    }

    void restoreContextMenuUsers(GObject_tag* object) const {
        const bool isMenu = object->classId == UICONTEXTMENU_object;
        const dqArray_tag* users = isMenu ? savedField(ObjectRef(object), "special") : nullptr;
        for (int i = 0; i < dqCount(users); ++i) {
            // A handle that was not read gives a warning. One that was read but whose object has
            // been deleted since is passed over silently.
            const auto user = handles_.find(dqReals(users)[i]);
            if (user == handles_.end())
                dqWarningMsgIdAndTxt("ZEVRA:struct2handle:CannotFindParent", "Cannot find parent for context menu");
            else if (user->second)
                user->second.get()->uiContextMenu = object->handle;
        }
        // A later assignment replaces an earlier one. If two sibling menus list the same user, the
        // menu that comes first among the children is visited last and keeps it.
        for (const ObjectRef& child : qv::childrenOf(object) | std::views::reverse)
            if (child) restoreContextMenuUsers(child.get());
    }

    SavedHandles savedHandles_;
    SavedObjects which_;
    void* instance_;
    std::vector<ObjectRef> created_;  // its references keep the keys of elements_ from being used again
    // Keyed by the object's address. When several elements name the root, the last one read is
    // kept.
    std::unordered_map<QBInterface*, Element> elements_;
    // Shared by all trees of one call, which lets values and menus refer across them.
    HandleMap handles_;
    // The number is taken when the reader is constructed, before anything is read. If it is 12, a
    // default numbered 13 came with the tree and counts, while number 12 counts only if it
    // concerns the session.
    const Counts defaultsThatCount_ = [before = defaultsLastNumber()](const DefaultNode& held) {
        return held.number > before || concernsSession(held);  // the tree has brought along the later ones
    };
};

// A single parent serves all elements; otherwise element i gets parent i. Without a list of
// handles the parent is the root. A handle that leads to no object raises an error, which ends the
// whole reading.
ObjectRef parentOfElement(const HandleList& parents, int i) {
    const ObjectRef parent =
        parents.handles ? objectWithHandle(parents.handles[parents.count == 1 ? 0 : i]) : ObjectRef(get_root_object());
    if (!parent) dqErrorMsgIdAndTxt("ZEVRA:qv:figfile:BadHandle", "Invalid parent handle");
    return parent;
}

const qv::GatewaySlot slot("struct2handle", qvStruct2handle);

}  // namespace

std::vector<double> createObjectsFromStruct(const dqArray_tag* saved, const HandleList& parents, SavedHandles handles,
                                            SavedObjects which, void* instance) {
    // Comes before anything is created, so a malformed structure is refused without leaving
    // objects behind.
    validateFigFileStruct(saved);
    if (parents.count != 1 && parents.count != dqCount(saved))
        dqErrorMsgIdAndTxt("ZEVRA:qv:figfile:SizeMismatch",
                           "Size of parent array must agree with size of structure array");
    const qv::PropertyErrorsOff lenient;
    Reader reader(handles, which, instance);
    // Elements are created from last to first, and each is put at the front. Three elements are
    // made in the order 2, 1, 0 but stand here as 0, 1, 2, so handles are returned in the order of
    // the structure.
    std::deque<ObjectRef> tops;
    try {
        for (int i = dqCount(saved) - 1; i >= 0; --i)
            tops.push_front(reader.createObjectFromStructElement({saved, i}, parentOfElement(parents, i)));
        for (const ObjectRef& top : tops) reader.finishTree(top);
        reader.restoreCurrentAxes();
    } catch (...) {
        // An error leaves no partial result: objects from trees that were already complete are
        // deleted as well before it is passed on.
        reader.deleteCreated();
        throw;
    }
    // Elements that were skipped, or whose object was deleted by a callback, have no entry. The
    // result can thus be shorter than the structure, and positions in the two need not agree.
    std::vector<double> created;
    for (const ObjectRef& top : tops)
        if (top) created.push_back(top.get()->handle);
    return created;
}

void qvStruct2handle(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qv::runGateway({.minInputs = 2, .maxInputs = 4}, nlhs, nrhs, [&] {
        // Handle objects are turned into numbers first, so that both forms of parent pass the same
        // check.
        dqArray_tag* const under = qv::isHandleObject(prhs[1]) ? dqMustBeFullDouble(prhs[1]) : prhs[1];
        if (!dqIs(under, dqDOUBLE)) raiseMessage(Message::parentsMustBeHandles);
        SavedHandles handles = SavedHandles::keep;
        SavedObjects which = SavedObjects::serializable;
        // The options may come in either order, and both may be given. Without them, old handles
        // inside values are kept and unserializable objects are left out.
        for (int k = 2; k < nrhs; ++k) {
            if (isOption(prhs[k], "convert"))
                handles = SavedHandles::convert;
            else if (isOption(prhs[k], "all"))
                which = SavedObjects::all;
            else
                raiseMessage(Message::optionMustBeConvertOrAll);
        }
        const HandleList parents = {dqCount(under), dqEditReals(under)};
        std::vector<double> created = createObjectsFromStruct(prhs[0], parents, handles, which, qpnCurrentInstance());
        // The list only points into the vector, which has to live until the array is made.
        const HandleList list = {int(created.size()), created.data()};
        plhs[0] = handleListToArray(&list);
    });
}
