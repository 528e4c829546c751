// The record of every graphics object, and its plain accessors.
// Parent, children and stacking order are not here: they live in the object's dictionary interface.
#pragma once

#include <algorithm>
#include <cmath>
#include <cstdio>

#include "include/graphics_objects.h"
#include "include/object_operations.h"
#include "object_model/properties/record.h"
#include "platform/objects/class_objects.h"
#include "platform/objects/dictionary.h"

struct GObjectMethodTable;
struct SelectionHandles;
namespace qv {
struct ClassPropertyMap;
struct ObjectClass;
}  // namespace qv

enum EraseMode { ERASE_NORMAL = 0, ERASE_BACKGROUND = 1, ERASE_XOR = 2, ERASE_NONE = 3 };

// Bounds and margins are clamped to this distance, which no window reaches, so that their sums fit into an int.
constexpr int farthestPixel = 1 << 28;
inline zkrect withinReach(const zkrect& r) {
    const auto edge = [](int value) { return std::clamp(value, -farthestPixel, farthestPixel); };
    return {edge(r.top), edge(r.left), edge(r.bottom), edge(r.right)};
}

struct HObject {
    int classId = -1;
    double handle = -1;
};

// The table of operations that every object has, whatever its class.
struct HObjectOps {
    bool (*findProperty)(GObject_tag*, const char* name, PropertyRef** ref);
    dqArray_tag* (*getProperty)(GObject_tag*, PropertyRef*);
    int (*setProperty)(GObject_tag*, PropertyRef*, dqArray_tag* value);
    int (*setProperties)(GObject_tag*, PropertyRef** refs, dqArray_tag** values, int count);
    void (*getListing)(GObject_tag*);
    void (*setListing)(GObject_tag*);
    dqArray_tag* (*setInfo)(GObject_tag*, PropertyRef*);
    void (*reset)(GObject_tag*);
    PropertyValue (*getInternalValue)(GObject_tag*, PropertyRef*,
                                      void (**release)(PropertyValue, PropertyRecord*, GObject_tag*), bool* failed);
    PropertyValue (*arrayToInternalValue)(GObject_tag*, PropertyRef*, dqArray_tag*,
                                          void (**release)(void*, PropertyRecord*), bool* failed);
    bool (*valuesEqual)(GObject_tag*, PropertyRef*, PropertyValue, PropertyValue);
    void (*destroy)(GObject_tag*);
};

struct DataLimits {  // lowest and highest of x, y, z, colour and alpha; NaN: none
    double values[10] = {NAN, NAN, NAN, NAN, NAN, NAN, NAN, NAN, NAN, NAN};
    double& low(int dimension) { return values[2 * dimension]; }
    double& high(int dimension) { return values[2 * dimension + 1]; }
};

struct GObject_tag : HObject {
    const HObjectOps* operations = nullptr;
    QBInterface* qbi = nullptr;  // one reference
    vzob::VZOInterfacePtr vzoWrapper;
    vzob::VZOInterfacePtr sceneViewer;

    uint8_t eraseMode = ERASE_NORMAL;
    bool hasZeroZ = false;
    bool selected = false;
    bool selectionHighlight = true;
    bool redrawRequested = false;
    bool clipping = true;
    bool visible = true;
    bool hitTest = true;
    bool applyingDefaults = false;
    bool invalidated = false;  // its bounds are in the window's invalid region already
    bool interruptible = true;
    bool trueColor = false;
    bool transparent = false;
    bool serializable = true;
    bool includeRenderer = false;
    uint8_t limitIncludes[5] = {1, 1, 1, 1, 1};
    int handleVisibility = HANDLE_VISIBLE;
    int busyAction = BUSY_QUEUE;

    zkrect bounds = {};  // window pixels of the last drawing
    zkrect pixelBounds = {};
    DataLimits dataLimits;
    DataLimits logDataLimits;  // largest negative and smallest positive value instead

    const GObjectMethodTable* methods = nullptr;
    QCallback* buttonDownFcn = nullptr;  // null: no callback
    QCallback* createFcn = nullptr;
    QCallback* deleteFcn = nullptr;
    void* privateData = nullptr;  // the class's own record; null once its Destroy method has run
    HandleList children = {};     // as last read; the tree itself is the dictionary's
    dqArray_tag* userData = nullptr;
    dqArray_tag* applicationData = nullptr;  // null here and below: a struct without fields
    dqArray_tag* behavior = nullptr;
    DefaultNode* defaults = nullptr;
    const qv::ObjectClass* objectClass = nullptr;
    const qv::ClassPropertyMap* propertyMap = nullptr;

    int primitiveCount = 0;
    double hitDepth = 0;
    int faceLighting = 0, edgeLighting = 0, backFaceLighting = 0;
    double ambientStrength = 0, diffuseStrength = 0, specularStrength = 0;
    double specularColorReflectance = 0, specularExponent = 0;
    dqArray_tag* faceNormals = nullptr;
    dqArray_tag* vertexNormals = nullptr;
    int normalMode = MODE_MANUAL;

    void (*destroyCallback)(GObject_tag*) = nullptr;
    void (*writeCallback)(GObject_tag*, const char* variable, FILE*) = nullptr;  // for generated code
    char* tag = nullptr;
    char* helpTopicKey = nullptr;
    uint8_t* appliedFlags = nullptr;  // during a default pass: 1 for each property that it must not set
    double uiContextMenu = 0;         // 0 and -1: none
    SelectionHandles* selectionHandles = nullptr;

    // What get_parent_figure found last. It is asked at every step of drawing and layout, also under many ancestors.
    mutable GObject_tag* foundFigure = nullptr;
    mutable unsigned foundAtTreeChange = 0;
};

// Fields that only the library itself reads or writes. The exported ones are in include/graphics_objects.h.
void hoSetHandle(GObject_tag*, double handle);
void sgo_qbi(GObject_tag*, QBInterface*);  // takes an external reference, releases the old one
inline int ggo_EraseMode(const GObject_tag* o) { return o->eraseMode; }
inline void sgo_EraseMode(GObject_tag* o, int mode) { o->eraseMode = mode & 3; }
inline bool ggo_hasZeroZ(const GObject_tag* o) { return o->hasZeroZ; }
inline void sgo_hasZeroZ(GObject_tag* o, int on) { o->hasZeroZ = on & 1; }
inline bool ggo_selectionHighlight(const GObject_tag* o) { return o->selectionHighlight; }
inline bool ggo_redrawRequested(const GObject_tag* o) { return o->redrawRequested; }
inline void sgo_selected(GObject_tag* o, int on) { o->selected = on & 1; }
void goSetSelected(GObject_tag*, int);  // sets the property by name, so listeners run
inline void sgo_clipping(GObject_tag* o, int on) { o->clipping = on & 1; }
inline void sgo_visible(GObject_tag* o, int on) { o->visible = on & 1; }
inline bool ggo_hitTest(const GObject_tag* o) { return o->hitTest; }
inline void sgo_hitTest(GObject_tag* o, int on) { o->hitTest = on & 1; }
inline bool ggo_applyingDefaults(const GObject_tag* o) { return o->applyingDefaults; }
inline void sgo_interruptible(GObject_tag* o, int on) { o->interruptible = on == 1; }
inline bool ggo_TrueColor(const GObject_tag* o) { return o->trueColor; }
inline bool ggo_Transparent(const GObject_tag* o) { return o->transparent; }
inline void sgo_Serializable(GObject_tag* o, int on) { o->serializable = on == 1; }
inline const zkrect* ggo_PixelBounds(const GObject_tag* o) { return &o->pixelBounds; }
void goSetPixelBounds(GObject_tag*, const zkrect*);  // notifies PixelBounds listeners of a change
inline DataLimits* ggo_dataLimits(GObject_tag* o) { return &o->dataLimits; }
void goSetLimitsBlock(GObject_tag*, const double* ten);  // null: all NaN
inline DataLimits* ggo_logDataLimits(GObject_tag* o) { return &o->logDataLimits; }
void goSetLogLimitsBlock(GObject_tag*, const double* ten);
inline const uint8_t* ggo_limitIncludes(const GObject_tag* o) { return o->limitIncludes; }
void sgo_xliminclude(GObject_tag*, int);  // these five notify the axes of a change
void sgo_yliminclude(GObject_tag*, int);
void sgo_zliminclude(GObject_tag*, int);
void sgo_climinclude(GObject_tag*, int);
void sgo_aliminclude(GObject_tag*, int);
inline QCallback* ggo_ButtonDownFcn(const GObject_tag* o) { return o->buttonDownFcn; }
void sgo_ButtonDownFcn(GObject_tag*, QCallback*);  // setters store a copy
inline QCallback* ggo_CreateFcn(const GObject_tag* o) { return o->createFcn; }
void sgo_CreateFcn(GObject_tag*, QCallback*);
inline QCallback* ggo_DeleteFcn(const GObject_tag* o) { return o->deleteFcn; }
void sgo_DeleteFcn(GObject_tag*, QCallback*);
inline void* ggo_privateData(const GObject_tag* o) { return o->privateData; }
inline void sgo_privateData(GObject_tag* o, void* data) { o->privateData = data; }
inline dqArray_tag* ggo_UserData(const GObject_tag* o) { return o->userData; }
dqArray_tag* ggo_ApplicationData(const GObject_tag*);  // returns the shared empty struct, never null
dqArray_tag* ggo_Behavior(const GObject_tag*);
inline void sgo_includeRenderer(GObject_tag* o, int on) { o->includeRenderer = on; }
inline DefaultNode* ggo_defaultsList(const GObject_tag* o) { return o->defaults; }
void sgo_defaultsList(GObject_tag*, DefaultNode*);
inline const qv::ClassPropertyMap* ggo_propertyMap(const GObject_tag* o) { return o->propertyMap; }
inline void sgo_propertyMap(GObject_tag* o, const qv::ClassPropertyMap* map) { o->propertyMap = map; }
inline void sgo_classFcns(GObject_tag* o, const GObjectMethodTable* methods) { o->methods = methods; }
inline int ggo_primitiveCount(const GObject_tag* o) { return o->primitiveCount; }
inline void sgo_primitiveCount(GObject_tag* o, int count) { o->primitiveCount = count; }
inline double ggo_hitDepth(const GObject_tag* o) { return o->hitDepth; }
inline void sgo_hitDepth(GObject_tag* o, double depth) { o->hitDepth = depth; }
inline int ggo_FaceLighting(const GObject_tag* o) { return o->faceLighting; }
inline int ggo_EdgeLighting(const GObject_tag* o) { return o->edgeLighting; }
inline int ggo_BackFaceLighting(const GObject_tag* o) { return o->backFaceLighting; }
inline double ggo_AmbientStrength(const GObject_tag* o) { return o->ambientStrength; }
inline double ggo_DiffuseStrength(const GObject_tag* o) { return o->diffuseStrength; }
inline double ggo_SpecularStrength(const GObject_tag* o) { return o->specularStrength; }
inline double ggo_SpecularColorReflectance(const GObject_tag* o) { return o->specularColorReflectance; }
inline double ggo_SpecularExponent(const GObject_tag* o) { return o->specularExponent; }
inline dqArray_tag* ggo_faceNormals(const GObject_tag* o) { return o->faceNormals; }
void goClearFaceNormals(GObject_tag*);
inline dqArray_tag* ggo_vertexNormals(const GObject_tag* o) { return o->vertexNormals; }
void goClearVertexNormals(GObject_tag*);
dqArray_tag* goGetVertexNormals(GObject_tag*);  // computes them when there are none
inline int ggo_NormalMode(const GObject_tag* o) { return o->normalMode; }
inline void sgo_NormalMode(GObject_tag* o, int mode) { o->normalMode = mode; }
inline void sgo_BusyAction(GObject_tag* o, int action) { o->busyAction = action; }
void sgo_WriteCallback(GObject_tag*, void (*)(GObject_tag*, const char* variable, FILE*));
inline const char* ggo_Tag(const GObject_tag* o) { return o->tag; }
void sgo_Tag(GObject_tag*, const char*);
inline const char* ggo_HelpTopicKey(const GObject_tag* o) { return o->helpTopicKey; }
void sgo_HelpTopicKey(GObject_tag*, const char*);
inline uint8_t* ggo_appliedFlags(const GObject_tag* o) { return o->appliedFlags; }
void goFreeAppliedFlags(GObject_tag*);
double ggo_UIContextMenu(const GObject_tag*);
inline void sgo_UIContextMenu(GObject_tag* o, double handle) { o->uiContextMenu = handle; }
inline SelectionHandles* ggo_selectionHandles(const GObject_tag* o) { return o->selectionHandles; }
inline void sgo_selectionHandles(GObject_tag* o, SelectionHandles* handles) { o->selectionHandles = handles; }

vzob::VZOInterfacePtr goGetVZOWrapper(const GObject_tag*);
void goSetVZOWrapper(GObject_tag*, const vzob::VZOInterfacePtr&);
vzob::VZOInterfacePtr goGetSceneViewerPtr(const GObject_tag*);
void goSetSceneViewerPtr(GObject_tag*, const vzob::VZOInterfacePtr&);

// The tree.
double goGetParentHandle(GObject_tag*);        // -1 without a parent
GObject_tag* goGetRootAncestor(GObject_tag*);  // the root, or the topmost ancestor
void goMoveToFront(GObject_tag*);
bool goIsLiveObject(GObject_tag*);  // only for records known to be readable; across user code use qv::ObjectRef
bool goIsHandleVisible(GObject_tag*);
bool goUsesQV2(GObject_tag*);
void goNotifyScreenChanged(GObject_tag*);  // the object and its descendants
bool goParentAxesContentsVisible(GObject_tag*);
void goClearDeleteFcnInTree(GObject_tag*);
void goReleaseInternalValue(PropertyValue, PropertyRecord*, GObject_tag*);
GObject_tag* goFindChildOfClass(GObject_tag*, int classId);
GObject_tag* goFindVisibleChildOfClass(GObject_tag*, int classId);
void goValidateDescendents(GObject_tag*);  // clears the invalidated marks of the object and its descendants

namespace qv {

dqArray_tag* emptyStruct();  // the shared 1x1 struct without fields; default of ApplicationData and Behavior

// Returns a snapshot of the graphics children in stacking order. Check that each is still alive before using it.
std::vector<class ObjectRef> childrenOf(GObject_tag* object);

// Calls f(GObject_tag*) for each graphics child in stacking order. f must not run user code; use childrenOf then.
template <class F>
void forEachChild(GObject_tag* object, F&& f);
GObject_tag* firstChild(GObject_tag* object);
GObject_tag* nextSibling(GObject_tag* child);

template <class F>
void forEachChild(GObject_tag* object, F&& f) {
    for (GObject_tag* child = firstChild(object); child;) {
        GObject_tag* next = nextSibling(child);
        f(child);
        child = next;
    }
}

}  // namespace qv
