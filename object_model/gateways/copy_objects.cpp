// The command copyobj: copies objects, with their descendants, under new parents.
#include <algorithm>
#include <cstring>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "bridges/dictionary_bridge.h"
#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/property_access.h"
#include "object_model/gateways/gateways.h"
#include "object_model/listeners/callbacks.h"
#include "object_model/object_class.h"
#include "object_model/object_deletion.h"
#include "object_model/properties/defaults.h"
#include "object_model/properties/engine.h"
#include "object_model/redraw.h"

namespace {

// A snapshot of the source tree. It is taken before anything is copied, because a copy may be placed inside its source.
struct SourceTree {
    explicit SourceTree(GObject_tag* source) : object(source), label(get_axis_label_index(source)) {
        for (const qv::ObjectRef& child : qv::childrenOf(source))
            if (child && child.get()->serializable) children.emplace_back(child.get());
    }
    qv::ObjectRef object;
    int label;  // index among the labels of its axes, or -1
    std::vector<SourceTree> children;
};

[[noreturn]] void raiseCannotBeCopied() { dqErrorMsgIdAndTxt("ZEVRA:copyobj", "The object can not be copied."); }

GObject_tag* makeInstance(QBClass* dictionaryClass, GObject_tag* parent) {
    QBInterface* made = nullptr;
    // As every copy, it gets its values from the source. An inherited CreateFcn would run before it has them.
    const qv::InheritsOnly nothing([](const DefaultNode&) { return false; });
    try {
        made = qbcCreateObject(dictionaryClass, parent->qbi);
    } catch (Exception* e) {
        delete e;
    }
    if (!made) raiseCannotBeCopied();
    GObject_tag* object = qv::graphicsObjectOf(made);
    qbiReleaseReference(made);
    return object;
}

// An instance of a dictionary subclass has to be created through the dictionary.
GObject_tag* makeAnother(GObject_tag* source, GObject_tag* parent) {
    QBClass* dictionaryClass = source->qbi->getDatabaseClass();
    const bool isDerived = std::strcmp(dictionaryClass->getName(), utGetClassName(source->classId)) != 0;
    GObject_tag* made = isDerived ? makeInstance(dictionaryClass, parent) : goCreateObject(source->classId);
    if (!made) raiseCannotBeCopied();
    return made;
}

using Copies = std::unordered_map<double, qv::ObjectRef>;  // by the handles of their sources

// Properties that were added to this one object, such as the size limits of a flow container's child. One that only the
// place of the source gives is left out.
void copyInstanceProperties(const qv::ObjectRef& copy, const qv::ObjectRef& source) {
    static QBDataType* const arrayType = QBTypeRepository::getType("ZEVRA array");
    QBDatabaseClient* const client = QBDatabaseClient::getInternalClient();
    std::vector<std::string> names;  // a listener may remove properties meanwhile
    for (const QBPropInfo* property : source.interface()->getInstanceProperties())
        names.emplace_back(property->getName());
    for (const std::string& name : names) {
        if (!copy || !source.record()) return;
        QBInterface *from = source.interface(), *to = copy.interface();
        QBPropInfo* property = from->getInstanceProperty(name.c_str());
        if (!property || !property->isCopyAccess()) continue;
        if (!to->getInstanceProperty(name.c_str())) {
            if (property->getDataType(from) != arrayType) continue;
            auto own = std::make_unique<QBPropInfoTemplate>(name.c_str(), arrayType);
            own->setVisible(property->isVisible());
            to->addInstanceProperty(own.release());
        }
        QBErrorStatus ignored;
        void* value = from->get(client, property, &ignored);
        if (ignored.hasError()) continue;
        to->set(client, to->getInstanceProperty(name.c_str()), value, &ignored);
        property->releaseValue(client, from, value);
    }
}

// Lets a class of scripts copy the properties that it added.
void callPostCopyMethod(GObject_tag* copy, double source) {
    if (!copy->qbi->getDatabaseClass()->getMethod("postcopyobj")) return;
    dqArray_tag* inputs[] = {qbdtConvertToZevra(QBInterfaceType::getType(), copy->qbi), dqMakeDouble(source)};
    dqArray_tag* unused = nullptr;
    qbCallValueMethod("postcopyobj", 0, &unused, 2, inputs);
}

GObject_tag* copyTree(const SourceTree& tree, GObject_tag* newParent, Copies& copies) {
    const qv::ObjectRef parent(newParent);
    // Either may be running its DeleteFcn.
    const auto source = [&tree] { return tree.object.record(); };
    if (!source() || !parent.record()) return nullptr;
    const qv::UnfinishedObject copy(makeAnother(source(), newParent));
    if (!source() || !copy.get()) return nullptr;
    defaultsCopyOwn(source()->defaults, copy.get()->defaults);
    {
        qv::DefaultsBeingApplied keepModes;
        copyAllProperties(copy.get(), source());
    }
    if (copy.get() && parent.record()) goSetHandle(copy.get(), "Parent", parent.record()->handle);
    if (copy.get()) qbiActivate(copy.get()->qbi);
    if (copy.get() && source()) copyInstanceProperties(copy.ref(), tree.object);
    if (copy.get() && source()) {
        copies[source()->handle] = copy.ref();
        callPostCopyMethod(copy.get(), source()->handle);
    }

    // The last one first: each copy goes in front of the others.
    for (size_t i = tree.children.size(); i-- > 0 && copy.get();) {
        const SourceTree& child = tree.children[i];
        GObject_tag* made = copyTree(child, copy.get(), copies);
        if (made && child.label != -1 && copy.get()->classId == AXES_object)
            copy_axis_label_child(made, child.object.get(), child.label);
    }
    return copy.get();
}

// A copied value that names an object of the source's tree has to name its copy.
void referToCopies(const Copies& copies) {
    const auto copyOf = [&copies](double handle) {
        const auto found = copies.find(handle);
        return found != copies.end() && found->second ? found->second.get()->handle : -1;
    };
    for (const auto& [source, copy] : copies) {
        if (const double menu = copy ? ggo_UIContextMenu(copy.get()) : -1; menu > 0) {
            const GObject_tag* kept = qv::objectOfHandle(menu, UICONTEXTMENU_object);
            const bool isWithin = kept && get_parent_figure(kept) == get_parent_figure(copy.get());
            if (copyOf(menu) > 0 || !isWithin) goSetDouble(copy.get(), "UIContextMenu", copyOf(menu));
        }
        GObject_tag* figure = qv::objectOfHandle(source, FIGURE_object);
        const double axes = figure && copy ? copyOf(goGetDouble(figure, "CurrentAxes")) : -1;
        if (axes > 0) set_figure_CurrentAxesNotify(copy.get(), qv::objectOfHandle(axes, AXES_object));
    }
}

GObject_tag* copyWhole(const SourceTree& tree, GObject_tag* parent) {
    Copies copies;
    const qv::ObjectRef copy(copyTree(tree, parent, copies));
    referToCopies(copies);
    return copy.get();
}

// Returns the copy's handle; -1 when a callback deleted it at once.
double copyAndShow(const SourceTree& tree, GObject_tag* parent) {
    const qv::ObjectRef copy(copyWhole(tree, parent));
    if (!copy) return -1;
    const double handle = copy.get()->handle;
    qv::redrawAtOnce(copy.get());
    if (copy) goRunCreateFcn(copy.get());
    if (copy && copy.get()->classId == FIGURE_object) figureShowAfterCreate(copy.get(), false, false);
    return handle;
}

std::vector<double> liveHandles(dqArray_tag* value, const char* errorId) {
    const dqArray_tag* full = dqMustBeFullDouble(value);
    std::vector<double> handles(dqReals(full), dqReals(full) + dqCount(full));
    for (double handle : handles)
        if (!qv::objectOfHandle(handle, GObject_class)) dqErrorMsgIdAndTxt(errorId, "Invalid handle");
    return handles;
}

// Pairs sources with parents. A single source or a single parent is paired with every element of the other list.
struct Pairs {
    Pairs(std::vector<double> from, std::vector<double> under)
        : sources(std::move(from)), parents(std::move(under)), count(std::max(sources.size(), parents.size())) {}
    size_t sourceOf(size_t pair) const { return sources.size() == 1 ? 0 : pair; }
    size_t parentOf(size_t pair) const { return parents.size() == 1 ? 0 : pair; }
    GObject_tag* source(size_t pair) const { return qv::objectOfHandle(sources[sourceOf(pair)], GObject_class); }
    GObject_tag* parent(size_t pair) const { return qv::objectOfHandle(parents[parentOf(pair)], GObject_class); }

    void check() const {
        for (size_t k = 0; k < count; ++k) {
            const int child = source(k)->classId, above = parent(k)->classId;
            if (goIsValidChildClass(child, above)) continue;
            dqErrorMsgIdAndTxt("ZEVRA:qv:g_object:ObjectCannotBeChild",
                               "Object %s[%d] can not be a child of parent %s[%d]", utGetClassName(child),
                               static_cast<int>(sourceOf(k)) + 1, utGetClassName(above),
                               static_cast<int>(parentOf(k)) + 1);
        }
    }

    std::vector<double> sources, parents;
    size_t count;
};

// The last pair first, so that the copies are stacked in the order of their sources.
std::vector<double> copyPairs(const Pairs& pairs) {
    std::vector<SourceTree> trees;
    for (size_t k = 0; k < pairs.sources.size(); ++k)
        trees.emplace_back(qv::objectOfHandle(pairs.sources[k], GObject_class));
    std::vector<double> copies(pairs.count, -1);
    for (size_t k = pairs.count; k-- > 0;) {
        GObject_tag* parent = pairs.parent(k);  // a CreateFcn may delete it
        if (parent) copies[k] = copyAndShow(trees[pairs.sourceOf(k)], parent);
    }
    return copies;
}

void copyObjects(int nlhs, dqArray_tag** plhs, dqArray_tag* from, dqArray_tag* under) {
    const int sourceCount = dqCount(from), parentCount = dqCount(under);
    if (sourceCount == 0 || parentCount == 0) {
        if (nlhs > 0) plhs[0] = dqCreateDoubleMatrix(0, 0, 0);
        return;
    }
    if (parentCount != 1 && sourceCount != 1 && parentCount != sourceCount)
        dqErrorMsgIdAndTxt("ZEVRA:qv:g_object:MatrixDimensionMismatch",
                           "Matrix sizes must match when both arguments are not scalar");
    qv::settleLayouts(dqMustBeFullDouble(from));
    std::vector<double> sources = liveHandles(from, "ZEVRA:qv:g_object:BadHandle1");
    const Pairs pairs(std::move(sources), liveHandles(under, "ZEVRA:qv:g_object:BadHandle2"));
    pairs.check();
    std::vector<double> copies = copyPairs(pairs);
    const HandleList list = {static_cast<int>(copies.size()), copies.data()};
    if (nlhs > 0) plhs[0] = handleListToArray(&list);
}

}  // namespace

GObject_tag* goCopyObjectTree(GObject_tag* source, GObject_tag* newParent) {
    return copyWhole(SourceTree(source), newParent);
}

void qvCopyobj(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    utLongjmpIfInterruptPending();
    qv::runGateway({.minInputs = 2, .maxInputs = 2}, nlhs, nrhs, [&] { copyObjects(nlhs, plhs, prhs[0], prhs[1]); });
    utLongjmpIfInterruptPending();
}
