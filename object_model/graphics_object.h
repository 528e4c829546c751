// The record of every graphics object, and what can be done with any of them.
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

// The library reads and writes the fields above directly. These functions do more than that. Those for other programs
// are in include/graphics_objects.h.
void hoSetHandle(GObject_tag*, double handle);
void sgo_qbi(GObject_tag*, QBInterface*);                // takes an external reference, releases the old one
void goSetSelected(GObject_tag*, int);                   // sets the property by name, so listeners run
void goSetPixelBounds(GObject_tag*, const zkrect*);      // notifies PixelBounds listeners of a change
void goSetLimitsBlock(GObject_tag*, const double* ten);  // null: all NaN
void sgo_xliminclude(GObject_tag*, int);                 // these five notify the axes of a change
void sgo_yliminclude(GObject_tag*, int);
void sgo_zliminclude(GObject_tag*, int);
void sgo_climinclude(GObject_tag*, int);
void sgo_aliminclude(GObject_tag*, int);
dqArray_tag* ggo_ApplicationData(const GObject_tag*);  // returns the shared empty struct, never null
dqArray_tag* ggo_Behavior(const GObject_tag*);
void goClearFaceNormals(GObject_tag*);
void goClearVertexNormals(GObject_tag*);
dqArray_tag* goGetVertexNormals(GObject_tag*);  // computes them when there are none
void sgo_WriteCallback(GObject_tag*, void (*)(GObject_tag*, const char* variable, FILE*));
void goFreeAppliedFlags(GObject_tag*);
double ggo_UIContextMenu(const GObject_tag*);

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
