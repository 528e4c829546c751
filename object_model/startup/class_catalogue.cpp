// All classes of graphics objects, in the order of their ids. Range checks on ids rely on it, and so does everything
// that goes through the classes in order. A new class is a line here and a ClassRegistration in its module.
#include "object_model/startup/class_catalogue.h"

#include <algorithm>
#include <array>
#include <vector>

#include "bridges/annotation_classes.h"
#include "bridges/dictionary_bridge.h"
#include "include/internal/axes_services.h"
#include "object_model/object_ref.h"
#include "object_model/redraw.h"

// Every id is -1 until its class is registered. registerGraphicsClasses takes a GObject_class
// other than -1 as the sign that it has already run, so nothing else may assign that variable
// first.
int HObject_class = -1, GObject_class = -1, FIGURE_object = -1, UIMENU_object = -1, UICONTROL_object = -1,
    UITABLE_object = -1, AXES_object = -1, GROUP_object = -1, TEXT_object = -1, LINE_object = -1, PATCH_object = -1,
    SURFACE_object = -1, RECTANGLE_object = -1, LIGHT_object = -1, IMAGE_object = -1, TRANSFORM_object = -1,
    UICONTEXTMENU_object = -1, UICONTAINER_object = -1, UIJAVACONTAINER_object = -1, UIPANEL_object = -1,
    UIFLOWCONTAINER_object = -1, UIGRIDCONTAINER_object = -1, UITOOLBAR_object = -1, UIPUSHTOOL_object = -1,
    UITOGGLETOOL_object = -1, UISPLITTOOL_object = -1, UITOGGLESPLITTOOL_object = -1, ROOT_object = -1,
    UIVZOBADAPTER_object = -1, Bean_class = -1;

namespace qv {
namespace {

// The ids are held as pointers because the table is a compile-time constant, while the numbers
// exist only once the host has registered each class.
struct CatalogueLine {
    const char* name;
    int* id;
    // Read while the line itself is being registered, so a parent must stand on an earlier line
    // than its children: uicontainer comes before uipanel, or uipanel would be registered under
    // -1.
    const int* parent = &GObject_class;
    // Follows parent unless a line gives a fourth value. uitoggletool does: it is registered as a
    // kind of uipushtool but takes its properties straight from GObject_class.
    const int* dictionaryParent = parent;  // whose properties it inherits
};
constexpr CatalogueLine catalogue[] = {
    {"figure", &FIGURE_object},
    {"uimenu", &UIMENU_object},
    {"uicontrol", &UICONTROL_object},
    {"uitable", &UITABLE_object},
    {"axes", &AXES_object},
    {"qvgroup", &GROUP_object},
    {"text", &TEXT_object},
    {"line", &LINE_object},
    {"patch", &PATCH_object},
    {"surface", &SURFACE_object},
    {"rectangle", &RECTANGLE_object},
    {"light", &LIGHT_object},
    {"image", &IMAGE_object},
    {"qvtransform", &TRANSFORM_object},
    {"uicontextmenu", &UICONTEXTMENU_object},
    {"uicontainer", &UICONTAINER_object},
    {"qvjavacomponent", &UIJAVACONTAINER_object, &UICONTAINER_object},
    {"uipanel", &UIPANEL_object, &UICONTAINER_object},
    {"uiflowcontainer", &UIFLOWCONTAINER_object, &UICONTAINER_object},
    {"uigridcontainer", &UIGRIDCONTAINER_object, &UICONTAINER_object},
    {"uitoolbar", &UITOOLBAR_object},
    {"uipushtool", &UIPUSHTOOL_object},
    {"uitoggletool", &UITOGGLETOOL_object, &UIPUSHTOOL_object, &GObject_class},
    {"uisplittool", &UISPLITTOOL_object},
    {"uitogglesplittool", &UITOGGLESPLITTOOL_object},
    {"root", &ROOT_object},
    {"uivzobadapter", &UIVZOBADAPTER_object},
};

// Created on first use, because a ClassRegistration that is a global of another module may be
// constructed before the globals here. It is never destroyed, so the order of destruction at exit
// does not matter.
std::vector<const ClassDescriptor*>& descriptors() {
    static auto& all = *new std::vector<const ClassDescriptor*>;
    return all;
}
// Compares the addresses of the id variables, not their values, so it works before registration,
// when all ids are still -1. The result is null if no module registered a descriptor; such a class
// gets an id but no creator and no ObjectClass.
const ClassDescriptor* descriptorOf(const int* id) {
    auto found = std::find_if(descriptors().begin(), descriptors().end(),
                              [id](const ClassDescriptor* d) { return d->id == id; });
    return found == descriptors().end() ? nullptr : *found;
}
bool isInCatalogue(const ClassDescriptor* descriptor) {
    return std::any_of(std::begin(catalogue), std::end(catalogue),
                       [&](const CatalogueLine& line) { return line.id == descriptor->id; });
}

// The host's registry calls a function without arguments to make an object, so each class needs one of its own.
constexpr size_t mostClasses = 48;
// Slot n holds the class that create<n> makes. registerWithHost fills the slots in order of
// registration.
std::array<const ClassDescriptor*, mostClasses> createdBy;
template <size_t Place>
void* create() {
    // The id is looked up at the time of the call, since it is not assigned yet when the creator
    // is handed to the host.
    return makeObject(*objectClassOf(*createdBy[Place]->id));
}
template <size_t... Places>
constexpr std::array<void* (*)(), mostClasses> makeCreators(std::index_sequence<Places...>) {
    // Expands to create<0>, create<1> and so on up to create<47>, one distinct function for each
    // slot.
    return {create<Places>...};
}
constexpr auto creators = makeCreators(std::make_index_sequence<mostClasses>());

// Only a class with a descriptor uses up a slot; the others are registered with a null creator.
void registerWithHost(const char* name, int* id, int parent, const ClassDescriptor* descriptor) {
    static size_t used = 0;
    void* (*creator)() = nullptr;
    if (descriptor) {
        // Throws std::out_of_range once 48 slots are used, before creators is read past its end.
        // If all 27 catalogue lines have descriptors, 21 slots remain for classes outside the
        // catalogue.
        createdBy.at(used) = descriptor;
        creator = creators[used++];
    }
    *id = utRegisterObjectClass(name, parent, creator);
}

// The highlight shows only on a selected object, so for others a change of this property needs no
// redraw.
void redrawWhenSelected(const PropertyChange& change) {
    if (change.object->selected) GO_RequestRedraw(change.object, REDRAW_WITH_CHILDREN);
}
void redrawAndFitAxes(const PropertyChange& change) {
    // Held across the redraw request and tested afterwards, so the axes are told of the change
    // only if the object still exists.
    ObjectRef object(change.object);
    GO_RequestRedraw(change.object, REDRAW_WITH_CHILDREN);
    if (object && get_parent_axes(object.get())) axis_child_data_changed(object.get());
}
constexpr ListenerBinding commonListeners[] = {
    {"Clipping", undraw, redraw},
    {"Selected", undraw, redraw},
    {"SelectionHighlight", undraw, redrawWhenSelected},
    {"Visible", undraw, redrawAndFitAxes},
};

}  // namespace

// Keeps only the address, so the descriptor must live as long as the library. It must also be
// added before registerGraphicsClasses runs, which goes through the list once.
ClassRegistration::ClassRegistration(const ClassDescriptor& descriptor) { descriptors().push_back(&descriptor); }

void registerGraphicsClasses() {
    if (GObject_class != -1) return;
    HObject_class = utRegisterObjectClass("HObject", -1, nullptr);
    GObject_class = utRegisterObjectClass("GObject", HObject_class, nullptr);
    // Gives out all catalogue ids before any class is built, so that buildObjectClass can rely on
    // every one of them, including those of later lines.
    for (const CatalogueLine& line : catalogue)
        registerWithHost(line.name, line.id, *line.parent, descriptorOf(line.id));

    // The properties common to all graphics objects go to GObject_class before the classes that
    // inherit from it are built.
    QBClass* common = qbdRegisterClass(-1, GObject_class, goGetCommonPropertyList(), nullptr);
    registerAnnotationClasses();
    for (const CatalogueLine& line : catalogue)
        if (const ClassDescriptor* descriptor = descriptorOf(line.id))
            buildObjectClass(*descriptor, *line.dictionaryParent);
    // Classes outside the catalogue come last, so their number and order, which depend on the
    // modules present, do not shift the catalogue's ids.
    for (const ClassDescriptor* descriptor : descriptors()) {
        if (isInCatalogue(descriptor)) continue;
        registerWithHost(descriptor->name, descriptor->id, GObject_class, descriptor);
        buildObjectClass(*descriptor, GObject_class);
    }
    attachListeners(common, commonListeners, "ZEVRA:qv:g_object:BadProperty");
    qbiSetHandleToQBInterfaceConverter(qvHandleToQBInterface);
}

}  // namespace qv

// Which classes may lie in which.
namespace {

// Compares the current values of the ids, unlike descriptorOf, so the answer means something only
// after registration.
template <size_t N>
bool isOneOf(int classId, int* const (&classes)[N]) {
    return std::any_of(std::begin(classes), std::end(classes), [classId](const int* id) { return *id == classId; });
}

// LIGHT_object is left out because groups and transforms share this table and take no lights; the
// rule for axes adds it.
int* const plotObjects[] = {&TEXT_object,      &LINE_object,  &PATCH_object, &SURFACE_object,
                            &RECTANGLE_object, &IMAGE_object, &GROUP_object, &TRANSFORM_object};
// Containers, wrapped objects and the adapter class may also lie in a figure; goIsValidChildClass
// adds them.
int* const figureContents[] = {&UIMENU_object, &UICONTROL_object,     &UITABLE_object,
                               &AXES_object,   &UICONTEXTMENU_object, &UITOOLBAR_object};
int* const containerContents[] = {&AXES_object, &UICONTROL_object, &UITABLE_object};
int* const tools[] = {&UIPUSHTOOL_object, &UITOGGLETOOL_object, &UISPLITTOOL_object, &UITOGGLESPLITTOOL_object};
int* const splitToolContents[] = {&UIMENU_object, &UIPUSHTOOL_object, &UITOGGLETOOL_object};
// Those that no other table holds, needed by IsBuiltinGraphicsClass.
int* const otherBuiltinClasses[] = {&ROOT_object, &FIGURE_object, &LIGHT_object};

bool isContainer(int classId) { return utInstanceOf(UICONTAINER_object, classId); }
// Objects of plain dictionary classes, wrapped as graphics objects
bool isWrapped(int classId) { return utInstanceOf(utGetClassNum("qbd"), classId); }
// Classes that are neither in the catalogue nor wrappers. Their objects may be children of the root and of each other.
bool isFromOutside(int classId) {
    // A class without an ObjectClass gives null here and does not count as coming from outside.
    const qv::ObjectClass* known = qv::objectClassOf(classId);
    return known && !qv::isInCatalogue(known->descriptor) && !isWrapped(classId);
}

}  // namespace

// The order of the tests matters. Classes from outside are settled before the root rule, which
// would otherwise refuse everything but figures. For example, an outside class passes under the
// root or another outside class, but not under axes.
bool goIsValidChildClass(int child, int parent) {
    if (utInstanceOf(Bean_class, child)) return true;  // the set-check of its Parent asks the Java side
    if (isFromOutside(child)) return parent == ROOT_object || isFromOutside(parent);
    if (parent == ROOT_object) return child == FIGURE_object;
    if (parent == FIGURE_object)
        return isOneOf(child, figureContents) || isContainer(child) || isWrapped(child) ||
               child == UIVZOBADAPTER_object;
    if (parent == UIMENU_object || parent == UICONTEXTMENU_object) return child == UIMENU_object;
    if (parent == AXES_object) return isOneOf(child, plotObjects) || isWrapped(child) || child == LIGHT_object;
    if (parent == GROUP_object || parent == TRANSFORM_object) return isOneOf(child, plotObjects) || isWrapped(child);
    if (parent == UITOOLBAR_object) return isOneOf(child, tools);
    if (parent == UISPLITTOOL_object || parent == UITOGGLESPLITTOOL_object) return isOneOf(child, splitToolContents);
    // Containers nest to any depth, so a uipanel may lie in a uipanel. Menus and toolbars are
    // accepted by a figure but not by a container.
    if (isContainer(parent)) return isOneOf(child, containerContents) || isContainer(child);
    // Parents such as text or line reach this point and take no children, while a wrapped parent
    // takes any child that got this far.
    return isWrapped(parent);
}
bool goIsValidChildObject(GObject_tag* child, GObject_tag* parent) {
    return goIsValidChildClass(child->classId, parent->classId);
}

// Puts the tables of the child rules together, so a class added to one of them counts as builtin
// too. The adapter class and classes from outside give false.
bool IsBuiltinGraphicsClass(int classId) {
    return isOneOf(classId, otherBuiltinClasses) || isOneOf(classId, figureContents) || isOneOf(classId, plotObjects) ||
           isOneOf(classId, tools) || isContainer(classId);
}
