// Searches in the tree of objects: the figure above one, children of a class, and walks that stop at a match.
#include "bridges/dictionary_bridge.h"
#include "include/internal/figure_services.h"
#include "include/property_access.h"
#include "object_model/object_ref.h"
#include "object_model/properties/class_property_map.h"

namespace {

template <class Test>
GObject_tag* findChild(GObject_tag* object, Test matches) {
    GObject_tag* child = qv::firstChild(object);
    while (child && !matches(child)) child = qv::nextSibling(child);
    return child;
}

struct UserDataSearch {
    bool (*matches)(const dqArray_tag*, void*);
    void* argument;

    bool matchesIn(double handle, const char* property) const {
        static dqArray_tag* const nothing = [] {
            dqArray_tag* made = dqCreateDoubleMatrix(0, 0, 0);
            dqSetArrayScope(made, 0);
            return made;
        }();
        // A bean may have a property of that name with values of another type.
        const auto* object = static_cast<GObject_tag*>(handle2pointer(handle));
        const PropertyRecord* record = object ? object->propertyMap->names.find(property) : nullptr;
        if (record && utInstanceOf(Bean_class, object->classId) && record->dataType != qv::DataType::array)
            return false;
        void* value = hGetPointer(handle, property);
        const bool found = matches(value ? static_cast<dqArray_tag*>(value) : nothing, argument);
        if (value) hReleasePointer(handle, property, value);
        return found;
    }
};

}  // namespace

GObject_tag* get_parent_figure(const GObject_tag* object) {
    if (!object) return nullptr;
    if (object->foundFigure && object->foundAtTreeChange == QBInterface::sTreeChanges) return object->foundFigure;
    const QBClass* figureClass = qv::dictionaryClassOf(FIGURE_object);
    QBInterface* i = object->qbi;
    while (i && !(i->getDatabaseClass() && i->getDatabaseClass()->isA(figureClass))) i = i->getParent();
    object->foundAtTreeChange = QBInterface::sTreeChanges;
    return object->foundFigure = i ? static_cast<GObject_tag*>(i->getObject()) : nullptr;
}

GObject_tag* goFindChildOfClass(GObject_tag* object, int classId) {
    return findChild(object, [classId](GObject_tag* child) { return child->classId == classId; });
}
GObject_tag* goFindVisibleChildOfClass(GObject_tag* object, int classId) {
    return findChild(object,
                     [classId](GObject_tag* child) { return child->classId == classId && goIsHandleVisible(child); });
}

void goValidateDescendents(GObject_tag* object) {
    if (!object) return;
    object->invalidated = false;
    qv::forEachChild(object, goValidateDescendents);
}

bool goToEachNodeInTree(double handle, bool (*function)(double, void*), void* argument) {
    if (function(handle, argument)) return true;
    for (const qv::ObjectRef& child : qv::childrenOf(static_cast<GObject_tag*>(handle2pointer(handle))))
        if (child.record() && goToEachNodeInTree(child.record()->handle, function, argument)) return true;
    return false;
}

bool goToEachUserDataInTree(double handle, bool (*matches)(const dqArray_tag*, void*), void* argument) {
    UserDataSearch userSearch = {matches, argument};
    auto visit = [](double node, void* context) {
        const auto& search = *static_cast<const UserDataSearch*>(context);
        return search.matchesIn(node, "UserData") || search.matchesIn(node, "ApplicationData");
    };
    return goToEachNodeInTree(handle, visit, &userSearch);
}
