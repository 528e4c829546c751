// Builds classes from their descriptors, finds them by id, calls their methods and creates bare objects. The list of
// classes and their order is in startup/class_catalogue.cpp.
#include "object_model/object_class.h"

#include <algorithm>
#include <memory>
#include <vector>

#include "bridges/class_objects/wrapper.h"
#include "bridges/dictionary_class.h"
#include "object_model/listeners/callbacks.h"
#include "object_model/object_deletion.h"
#include "object_model/properties/class_property_map.h"
#include "object_model/properties/defaults.h"
#include "object_model/properties/engine.h"
#include "object_model/redraw.h"
#include "object_model/startup/class_catalogue.h"

namespace qv {
namespace {

// The warning of a method that a class does not define.
struct MissingMethod {
    const char* warningId;
    const char* text;
};
constexpr MissingMethod noTransform = {"ZEVRA:qv:g_object:TransformFcnNotSet", "Transform fcn not set for %s object"};
constexpr MissingMethod noDestroy = {"ZEVRA:qv:g_object:DestroyFcnNotSet", "Destroy fcn not set for %s object"};
constexpr MissingMethod noObjectInRect = {"ZEVRA:qv:g_object:ObjectInRectFcnNotSet",
                                          "ObjectInRect fcn not set for %s object"};
constexpr MissingMethod noComputeNormals = {"ZEVRA:qv:g_object:ComputeNormalsFcnNotSet",
                                            "ComputeNormals fcn not set for %s object"};
constexpr MissingMethod noRender = {"ZEVRA:qv:g_object:RenderFcnNotSet", "Render fcn not set for %s object"};
constexpr MissingMethod noZBufferRenderer = {"ZEVRA:qv:g_object:ZBufferRendererFcnNotSet",
                                             "Zbuffer Renderer fcn not set for %s object"};
constexpr MissingMethod noOkToRender = {"ZEVRA:qv:g_object:OkToRenderFcnNotSet",
                                        "OkToRender fcn not set for %s object"};
constexpr MissingMethod noGetSubobjPoly = {"ZEVRA:qv:g_object:GetSubobjPolyFcnNotSet",
                                           "GetSubobjPoly fcn not set for %s object"};
// For an object that has no class yet.
constexpr MissingMethod noFunctions = {"ZEVRA:qv:g_object:FunctionNotSet", "functions not set for %s objects"};

template <const MissingMethod& Method, class R, class... A>
R warnOfMissingMethod(GObject_tag* object, A...) {
    dqWarningMsgIdAndTxt(Method.warningId, Method.text, utGetClassName(object->classId));
    return R();
}
template <const MissingMethod& Method, class R, class... A>
void fillIn(R (*&slot)(GObject_tag*, A...)) {
    if (!slot) slot = warnOfMissingMethod<Method, R, A...>;
}

bool isRenderableAndVisible(GObject_tag* object) { return GO_OkToRender(object, CHECK_SILENTLY) && object->visible; }

GObjectMethodTable newMethodTable(GObjectMethodTable table) {
    fillIn<noTransform>(table.transform);
    fillIn<noDestroy>(table.destroy);
    fillIn<noObjectInRect>(table.objectInRect);
    fillIn<noComputeNormals>(table.computeNormals);
    fillIn<noRender>(table.render);
    fillIn<noZBufferRenderer>(table.zBufferRenderer);
    fillIn<noOkToRender>(table.okToRender);
    fillIn<noGetSubobjPoly>(table.getSubobjPoly);
    if (!table.isDrawable) table.isDrawable = isRenderableAndVisible;
    return table;
}

const GObjectMethodTable& methodsOfNoClass() {
    static const GObjectMethodTable table = [] {
        GObjectMethodTable made;
        fillIn<noFunctions>(made.transform);
        fillIn<noFunctions>(made.destroy);
        fillIn<noFunctions>(made.objectInRect);
        fillIn<noComputeNormals>(made.computeNormals);
        fillIn<noFunctions>(made.render);
        fillIn<noZBufferRenderer>(made.zBufferRenderer);
        fillIn<noFunctions>(made.okToRender);
        fillIn<noFunctions>(made.isDrawable);
        fillIn<noFunctions>(made.getSubobjPoly);
        fillIn<noFunctions>(made.validateChildren);
        fillIn<noFunctions>(made.preValidate);
        fillIn<noFunctions>(made.validate);
        return made;
    }();
    return table;
}

std::vector<std::unique_ptr<ObjectClass>>& classesById() {
    static auto& classes = *new std::vector<std::unique_ptr<ObjectClass>>;
    return classes;
}

PropertyRecord* findRow(std::vector<PropertyRecord>& rows, const std::string& name) {
    auto found = std::find_if(rows.begin(), rows.end(), [&](const PropertyRecord& row) { return name == row.name; });
    return found == rows.end() ? nullptr : &*found;
}

// A set of XLim turns XLimMode to manual, and so on for every pair of such names.
void linkModes(std::vector<PropertyRecord>& rows) {
    for (PropertyRecord& row : rows) {
        PropertyRecord* mode = findRow(rows, std::string(row.name) + "Mode");
        if (!mode) continue;
        row.modeLink = mode;
        mode->reverseLink = &row;
    }
}

// Frees a record that is not in the tree yet.
struct FreeRecord {
    void operator()(GObject_tag* object) const {
        const ClassDescriptor& descriptor = *object->objectClass->descriptor;
        if (object->privateData) descriptor.privateRecord.free(object->privateData);
        descriptor.record.free(object);
    }
};

}  // namespace

ObjectClass& buildObjectClass(const ClassDescriptor& descriptor, int parentClass) {
    auto made = std::make_unique<ObjectClass>();
    made->descriptor = &descriptor;
    made->superClass = objectClassOf(parentClass);
    made->methods = newMethodTable(descriptor.methods);
    made->operations = standardObjectOps;
    for (const PropertyRow& row : descriptor.rows) made->rows.push_back(row.record);
    linkModes(made->rows);
    const ClassScope scope = utInstanceOf(Bean_class, *descriptor.id) ? ClassScope::package : ClassScope::global;
    made->dictionaryClass = qbdCreateClass(parentClass, *descriptor.id, made->rows, descriptor.defaultParent, scope);
    made->map = buildClassPropertyMap(made->rows);
    if (descriptor.setUp) descriptor.setUp(made->dictionaryClass);
    attachListeners(made->dictionaryClass, descriptor.listeners, descriptor.badPropertyId);

    auto& classes = classesById();
    size_t place = static_cast<size_t>(*descriptor.id);
    if (classes.size() <= place) classes.resize(place + 1);
    classes[place] = std::move(made);
    if (descriptor.description) registerVZOClass(*classes[place]);
    return *classes[place];
}

const ObjectClass* objectClassOf(int classId) {
    const auto& classes = classesById();
    return classId >= 0 && static_cast<size_t>(classId) < classes.size() ? classes[static_cast<size_t>(classId)].get()
                                                                         : nullptr;
}

std::span<PropertyRecord> commonRows(const ObjectClass& objectClass) { return objectClass.map->common; }

// Listeners are notified of the factory values, and may delete the object.
GObject_tag* makeObject(const ObjectClass& objectClass) {
    const ClassDescriptor& descriptor = *objectClass.descriptor;
    std::unique_ptr<GObject_tag, FreeRecord> record(descriptor.record.make());
    record->objectClass = &objectClass;
    record->operations = &objectClass.operations;
    record->methods = &objectClass.methods;
    if (descriptor.privateRecord.make) record->privateData = descriptor.privateRecord.make();
    GO_InitObject(record.get());

    UnfinishedObject object(record.release());
    goSetPropertyMapAndApplyDefaults(object.get(), objectClass.map);
    if (object.get() && descriptor.initialise) descriptor.initialise(object.get());
    if (object.get() && descriptor.description) createVZOWrapper(object.get(), descriptor.name);
    return object.get();
}

}  // namespace qv

// A record that comes without a class is a plain "GObject" until goSetClassAndInterface gives it one.
void GO_InitObject(GObject_tag* object) {
    HO_InitObject(object);
    qv::registerGraphicsClasses();
    if (!object->operations) object->operations = &standardObjectOps;
    if (!object->methods) object->methods = &qv::methodsOfNoClass();
    if (!object->defaults) object->defaults = newDefaultsHead();
    goSetClassAndInterface(object, object->objectClass ? *object->objectClass->descriptor->id : GObject_class);
}

void goSetClassAndInterface(GObject_tag* object, int classId) {
    object->classId = classId;
    setupQVQBInterface(object);
}

void goForgetClassParentRecord(int classId) {
    if (!qv::objectClassOf(classId)) return;
    qv::ObjectClass* forgotten = qv::classesById()[static_cast<size_t>(classId)].release();
    forgotten->dictionaryClass->setName("");  // frees the name in its package
}

bool qv::isInUse(const ObjectClass& objectClass) {
    return goCallbackDepth() > 0 || objectClass.dictionaryClass->isInUse();
}
void qv::freeForgottenClass(ObjectClass* forgotten) {
    delete forgotten->dictionaryClass;
    delete forgotten->map;
    delete forgotten;
}

// Wrappers of dictionary objects have no creator in the host's registry.
GObject_tag* goCreateObject(int classId) {
    const qv::ObjectClass* known = qv::objectClassOf(classId);
    GObject_tag* made = known ? qv::makeObject(*known) : static_cast<GObject_tag*>(utCreateZKObject(classId));
    if (!made)
        dqErrorMsgIdAndTxt("ZEVRA:qv:g_object:CannotCreate", "An object of class %s can not be created.",
                           utGetClassName(classId));
    return made;
}

TransformedData* GO_GetTransformedData(GObject_tag* object, int objectIndex, DepthSortEntry* entries) {
    return object && object->methods ? object->methods->transform(object, objectIndex, entries) : nullptr;
}
bool GO_ObjectInRect(GObject_tag* object, const zkrect* rect) {
    return object && object->methods && object->methods->objectInRect(object, rect);
}
void GO_ComputeNormals(GObject_tag* object) {
    if (object && object->methods) object->methods->computeNormals(object);
}
int GO_ZBufferRenderObject(GObject_tag* object, TransformedData* data, RenderBuffer* buffer) {
    if (!object || !object->methods) return 0;
    const qv::ObjectRef ref(object);
    int result = object->methods->zBufferRenderer(object, data, buffer);
    if (ref.record()) object->redrawRequested = false;  // else a listener deleted it
    return result;
}
DepthSortPolygon* GO_GetSubobjPoly(GObject_tag* object, int primitive, TransformedData* data) {
    return object && object->methods ? object->methods->getSubobjPoly(object, primitive, data) : nullptr;
}
bool GO_Validate(GObject_tag* object, int okToRender) {
    return !object || !object->methods || !object->methods->validate || object->methods->validate(object, okToRender);
}
int GO_PreValidate(GObject_tag* object, int okToRender) {
    if (!object || !object->methods || !object->methods->preValidate) return okToRender;
    return object->methods->preValidate(object, okToRender);
}
