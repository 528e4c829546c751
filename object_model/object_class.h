// What a module writes to make a class of graphics objects: one ClassDescriptor, registered while the library loads.
//
//   const ClassDescriptor lightClass = {
//       .name = "light", .id = &LIGHT_object, .rows = lightRows, .privateRecord = privateRecordOf<LightData>(),
//       .methods = {.okToRender = lightOkToRender, ...}, .listeners = lightListeners, .defaultParent = currentAxes};
//   const ClassRegistration registration(lightClass);
//
// Order of registration and parent classes are in startup/class_catalogue.cpp.
#pragma once

#include <span>

#include "object_model/graphics_object.h"
#include "object_model/listeners/property_listeners.h"
#include "object_model/properties/rows.h"

struct TransformedData;  // result of a class's Transform method (redraw.h)
struct DepthSortEntry;
struct DepthSortPolygon;
struct RenderBuffer;

// The methods of a class. Most that are left out warn when they are called, and return null, false or nothing. Without
// isDrawable an object is drawable when it is ok to render and visible; without screenChanged or one of the last four
// there is nothing to do.
struct GObjectMethodTable {
    TransformedData* (*transform)(GObject_tag*, int objectIndex, DepthSortEntry* entries) = nullptr;
    void (*destroy)(GObject_tag*) = nullptr;  // frees what the private record owns, not the record
    bool (*objectInRect)(GObject_tag*, const zkrect*) = nullptr;
    void (*computeNormals)(GObject_tag*) = nullptr;
    void (*screenChanged)(GObject_tag*) = nullptr;
    int (*render)(GObject_tag*, int primitive, TransformedData*, void* passThrough) = nullptr;
    int (*zBufferRenderer)(GObject_tag*, TransformedData*, RenderBuffer*) = nullptr;
    bool (*okToRender)(GObject_tag*, int check) = nullptr;  // check is a RenderCheck
    bool (*isDrawable)(GObject_tag*) = nullptr;
    DepthSortPolygon* (*getSubobjPoly)(GObject_tag*, int primitive, TransformedData*) = nullptr;
    void (*validateChildren)(GObject_tag*) = nullptr;
    int (*preValidate)(GObject_tag*, int okToRender) = nullptr;
    bool (*validate)(GObject_tag*, int okToRender) = nullptr;  // false: the children are left alone
    int (*drawnMargin)(GObject_tag*) = nullptr;  // pixels by which markers and wide lines leave the bounds; default 0
};

namespace qv {

template <class T>
struct RecordLife {
    T* (*make)() = nullptr;
    void (*free)(T*) = nullptr;
};
template <class Record>  // a larger record that begins with the base record
constexpr RecordLife<GObject_tag> objectRecordOf() {
    return {[]() -> GObject_tag* { return new Record(); }, [](GObject_tag* o) { delete static_cast<Record*>(o); }};
}
template <class Data>
constexpr RecordLife<void> privateRecordOf() {
    return {[]() -> void* { return new Data(); }, [](void* p) { delete static_cast<Data*>(p); }};
}

using DefaultParentFcn = GObject_tag*(GObject_tag* candidate);

struct ClassDescriptor {
    const char* name;
    int* id;  // the exported variable
    std::span<const PropertyRow> rows;
    RecordLife<GObject_tag> record = objectRecordOf<GObject_tag>();
    RecordLife<void> privateRecord = {};  // freed, and privateData cleared, after the destroy method
    GObjectMethodTable methods = {};
    std::span<const ListenerBinding> listeners = {};
    DefaultParentFcn* defaultParent = nullptr;   // null: cannot be made through the dictionary
    bool hasQuietStart = false;                  // factory values are stored without notifying listeners
    void (*initialise)(GObject_tag*) = nullptr;  // last step of the creator, after the factory defaults
    void (*setUp)(QBClass*) = nullptr;           // once, after the dictionary class exists: events, methods
    void (*addChildProperties)(QBInterface* child) = nullptr;  // those that objects have only under one of this class
    const char* description = nullptr;    // if given, the class also exists in the class object system
    bool holdsSceneViewer = false;        // its wrappers can hold a scene viewer
    const char* badPropertyId = nullptr;  // "ZEVRA:qv:line:BadProperty"
};

// A registered class, with its own copies of the rows, merged with the common ones.
struct ObjectClass {
    const ClassDescriptor* descriptor;
    GObjectMethodTable methods;        // gaps filled with the defaults
    std::vector<PropertyRecord> rows;  // in table order, for listings; never resized
    ClassPropertyMap* map;
    HObjectOps operations;
    QBClass* dictionaryClass;
    const ObjectClass* superClass;  // its rows are listed after the class's own; null directly below GObject
};

class ClassRegistration {
public:
    explicit ClassRegistration(const ClassDescriptor& descriptor);  // kept by reference
};
const ObjectClass* objectClassOf(int classId);             // null for an unknown class
std::span<PropertyRecord> commonRows(const ObjectClass&);  // the 29 rows that every class has, in listing order
// The records behind the dictionary class "GObject". Class maps copy them once that class exists, with their
// dictionaryInfo; their initialisers have run.
std::span<PropertyRecord> goGetCommonPropertyList();

}  // namespace qv

// Returns an object with factory values and no parent. Raises an error on failure.
GObject_tag* goCreateObject(int classId);
void GO_InitObject(GObject_tag*);
void goSetClassAndInterface(GObject_tag*, int classId);
bool goIsValidChildClass(int childClass, int parentClass);
bool goIsValidChildObject(GObject_tag* child, GObject_tag* parent);
bool IsBuiltinGraphicsClass(int classId);

// Method calls. A dead or null object returns null or false.
TransformedData* GO_GetTransformedData(GObject_tag*, int objectIndex, DepthSortEntry*);
bool GO_ObjectInRect(GObject_tag*, const zkrect*);
void GO_ComputeNormals(GObject_tag*);
int GO_ZBufferRenderObject(GObject_tag*, TransformedData*, RenderBuffer*);
DepthSortPolygon* GO_GetSubobjPoly(GObject_tag*, int primitive, TransformedData*);
bool GO_Validate(GObject_tag*, int okToRender);
int GO_PreValidate(GObject_tag*, int okToRender);
