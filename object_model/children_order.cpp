// The Children property: handles in stacking order, and a new order set through it.
#include <algorithm>
#include <cmath>
#include <cstring>
#include <unordered_set>
#include <vector>

#include "bridges/class_objects/wrapper.h"
#include "bridges/dictionary_bridge.h"
#include "include/internal/figure_services.h"
#include "include/internal/root_services.h"
#include "include/internal/ui_containers.h"
#include "object_model/class_tests.h"
#include "object_model/object_deletion.h"
#include "object_model/object_ref.h"
#include "object_model/properties/engine.h"
#include "object_model/properties/set_checks.h"
#include "object_model/redraw.h"

namespace {

using Handles = std::vector<double>;

void storeHandles(HandleList& list, const Handles& handles) {
    if (list.count != static_cast<int>(handles.size())) {
        auto* place = handles.empty()
                          ? nullptr
                          : static_cast<double*>(utOutOfMemoryCheck(utMalloc(handles.size() * sizeof(double))));
        utFree(std::exchange(list.handles, place));
        list.count = static_cast<int>(handles.size());
    }
    std::copy(handles.begin(), handles.end(), list.handles);
}

void addNumbers(Handles& handles, dqArray_tag* numbers) {
    if (const double* values = dqReals(numbers)) handles.insert(handles.end(), values, values + dqCount(numbers));
    dqReleaseArray(numbers);
}

// A plain dictionary object is listed only if it has a method "double", which returns its handle.
void addDictionaryChild(Handles& handles, QBInterface* child) {
    dqArray_tag* value = qbdtConvertToZevra(QBInterfaceType::getType(), child);
    dqArray_tag* number = nullptr;
    if (qbValueHasMethod(value, "double") && qbCallValueMethod("double", 1, &number, 1, &value))
        addNumbers(handles, number);
    dqReleaseArray(value);
}

// The children of an adapter's scene viewer are listed in place of the adapter.
void addSceneViewerChildren(Handles& handles, GObject_tag* adapter) {
    const vzob::VZOInterfacePtr viewer = goGetVZOWrapper(adapter);
    const vzob::VZOInterfacePtr viewerClass = vzob::VZOPackage::findClassByFullName("qv2.SceneViewer");
    if (!viewer || !viewerClass || !viewer->getClass()->isA(vzob::vzoiToClass(viewerClass))) return;
    dqArray_tag* children = viewer->getPropertyArray(VZOGetPublicClient(), "Children");
    for (int i = 0; i < dqCount(children); ++i) {
        const vzob::VZOInterfacePtr child = omGetArrayElement(children, i);
        if (!child) continue;
        dqArray_tag* element = qv::wrappers::arrayOf(child);
        dqArray_tag* number = nullptr;
        if (omCallMethod("double", 1, &number, 1, &element)) addNumbers(handles, number);
        dqReleaseArray(element);
    }
    dqReleaseArray(children);
}

Handles visibleChildren(GObject_tag* object) {
    Handles handles;
    handles.reserve(static_cast<size_t>(object->qbi->getChildCount()));
    for (QBInterface* i = object->qbi->getFirstDown(); i; i = qbiGetNextSibling(i)) {
        const QBInterfaceRef hold(i);
        GObject_tag* child = qv::graphicsObjectOf(i);
        if (!child)
            addDictionaryChild(handles, i);
        else if (!goIsHandleVisible(child))
            continue;
        else if (utInstanceOf(UIVZOBADAPTER_object, child->classId))
            addSceneViewerChildren(handles, child);
        else
            handles.push_back(child->handle);
    }
    return handles;
}

void rememberAllChildren(GObject_tag* object) {
    Handles handles;
    for (QBInterface* i = object->qbi->getFirstDown(); i; i = qbiGetNextSibling(i))
        if (GObject_tag* child = qv::graphicsObjectOf(i)) handles.push_back(child->handle);
    storeHandles(object->children, handles);
}

// Returns the children that a list names. Of a repeated handle only the first occurrence counts.
std::vector<qv::ObjectRef> namedChildren(GObject_tag* parent, const HandleList& list) {
    std::vector<qv::ObjectRef> children;
    std::unordered_set<const void*> seen;
    for (int i = 0; i < list.count; ++i) {
        GObject_tag* child = qvHandleToQBInterface(list.handles[i])
                                 ? static_cast<GObject_tag*>(handle2pointer(list.handles[i]))
                                 : nullptr;
        if (child && ggo_parent(child) == parent && seen.insert(child).second) children.emplace_back(child);
    }
    return children;
}

class WindowKeepsSize {
public:
    explicit WindowKeepsSize(GObject_tag* object) : figure_(object->classId == FIGURE_object ? object : nullptr) {
        if (WinRec* window = gf_window(figure_.get())) old_ = wm_SkipResize(window, true);
    }
    ~WindowKeepsSize() {
        if (WinRec* window = gf_window(figure_.get())) wm_SkipResize(window, old_);
    }
    WindowKeepsSize(const WindowKeepsSize&) = delete;

private:
    qv::ObjectRef figure_;
    bool old_ = false;
};

struct Restacking {
    explicit Restacking(const QBInterface* child) : outer(std::exchange(current, child)) {}
    Restacking(const Restacking&) = delete;
    ~Restacking() { current = outer; }

    static inline const QBInterface* current = nullptr;
    const QBInterface* outer;
};

// Restacks windows and the peers of menus and tools. A peer is restacked by adding it to its parent again, so if one is
// out of place, all are added again. Controls would lose what is being typed into them: stackPeers moves them later.
void restack(const std::vector<qv::ObjectRef>& children) {
    const auto isAddedAgain = [](const GObject_tag* child) {
        return qv::hasStackedPeer(child->classId) && !isControlOrTableObject(child);
    };
    bool peersFollow = false;
    for (size_t i = children.size(); i-- > 0;) {
        GObject_tag* child = children[i].get();
        if (!child) continue;
        GObject_tag* before = i > 0 ? children[i - 1].get() : nullptr;
        QBInterface* previous = qbiGetPreviousSibling(child->qbi);
        if (child->classId != FIGURE_object && previous == (before ? before->qbi : nullptr)) continue;
        if (isAddedAgain(child))
            peersFollow = true;
        else if (!isControlOrTableObject(child))
            goRestackNativePeer(child);
    }
    for (size_t i = children.size(); peersFollow && i-- > 0;)
        if (GObject_tag* child = children[i].get(); child && isAddedAgain(child)) goRestackNativePeer(child);
}

// Works backwards, inserting each child in front of its successor.
void reorder(GObject_tag* parent, const std::vector<qv::ObjectRef>& children) {
    QBInterface* anchor = nullptr;
    for (size_t i = children.size(); i-- > 0;) {
        GObject_tag* child = children[i].get();
        if (!child || ggo_parent(child) != parent) continue;
        QBInterface* before = i > 0 ? children[i - 1].interface() : nullptr;
        if (qbiGetNextSibling(child->qbi) != anchor || qbiGetPreviousSibling(child->qbi) != before)
            qbiInsertBeforeSibling(anchor ? anchor : parent->qbi->getChildHead(), child->qbi);
        anchor = child->qbi;
    }
}

bool isPermutation(GObject_tag* object, const double* handles, int count) {
    int visible = 0;
    qv::forEachChild(object, [&](GObject_tag* child) { visible += child->handleVisibility == HANDLE_VISIBLE; });
    return count >= visible && std::all_of(handles, handles + count, [object](double handle) {
               return qvHandleToQBInterface(handle) && qvHandleToQBInterface(handle)->getParent() == object->qbi;
           });
}

}  // namespace

PropertyValue goGetChildrenIncludingSceneViewer(GObject_tag* object, const PropertyRecord*) {
    if (object->qbi) storeHandles(object->children, visibleChildren(object));
    return &object->children;
}

dqArray_tag* HandleList_get_convert_fcn(PropertyRecord* record, GObject_tag* object, DefaultNode*,
                                        const PropertyValue* value, PropertyEnumTable*) {
    return handleListToArray(qv::FetchedValue(record, object, value).get().as<const HandleList>());
}

int Matrix_to_Children_set_check_fcn(dqArray_tag* value, GObject_tag* object, PropertyRecord* record, DefaultNode*,
                                     const char*, PropertyEnumTable*) {
    if (!object) return qv::valueRefused;
    dqArray_tag* full = dqToFullDouble(value);
    const int count = dqCount(full);
    const double* handles = dqReals(full);
    if (!full || !isPermutation(object, handles, count))
        dqErrorMsgIdAndTxt("ZEVRA:qv:g_object:BadChildren", "Children may only be set to a permutation of itself");
    HandleList list = {count, const_cast<double*>(handles)};
    qv::storeValue(record, object, &list, qv::Asker::user);
    if (full != value) dqReleaseArray(full);
    return 0;
}

void goSetChildrenOrder(GObject_tag* object, PropertyValue value, PropertyRecord*) {
    const auto* list = value.as<HandleList>();
    if (!list || !object->qbi) return;
    const qv::ObjectRef parent(object);
    const std::vector<qv::ObjectRef> children = namedChildren(object, *list);
    {
        const WindowKeepsSize keepsSize(object);
        restack(children);
    }
    if (!parent) return;
    reorder(object, children);
    rememberAllChildren(object);
    if (isContainerObject(object)) GO_InvalObject(object);  // it may arrange its children in their order
    if (isContainerObject(object) || isFigureObject(object)) stackPeers(get_parent_figure(object));
}

bool qv::isBeingRestacked(const QBInterface* child) { return child == Restacking::current; }

void goRestackNativePeer(GObject_tag* object) {
    if (object->classId == FIGURE_object) {
        if (gf_window(object) && object->visible) set_root_CurrentFigure(get_root_object(), object);
    } else if (qv::hasStackedPeer(object->classId)) {
        const QBInterfaceRef self(object->qbi), parent(object->qbi->getParent());
        const Restacking restacking(self.get());
        qbiSetParent(self.get(), nullptr);
        if (self.isAlive() && parent.isAlive()) qbiSetParent(self.get(), parent.get());
    } else if (object->classId == AXES_object || isContainerObject(object) || get_parent_axes(object)) {
        qv::markForRepaint(object);
    }
}
