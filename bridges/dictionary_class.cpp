/*
 * Connects the graphics classes with the host's object dictionary, so that the dictionary can
 * describe, create and destroy graphics objects. qbdCreateClass builds a QVClass from the property
 * rows, adds it to the application "qv" and enters it in a table by class id. The superclass is
 * looked up in that table, so a parent class must be registered before its children. Afterwards
 * the dictionary calls the class itself: createInstance leads to the library's object creation,
 * and destroyInstance to its deletion.
 */
#include "bridges/dictionary_class.h"

#include <vector>

#include "bridges/dictionary_property.h"
#include "include/internal/figure_services.h"
#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/object_creation.h"
#include "object_model/object_deletion.h"
#include "object_model/startup/library_startup.h"
#include "platform/core/name_case.h"

namespace {

// Null until the class with parent -1 is registered.
QBClass* commonClass = nullptr;  // "GObject", the ancestor of all others

QBApplication& application() {
    static QBApplication* const qv = [] {
        auto* made = new QBApplication("qv", true);
        made->setJavaPackageName("com.tavrin.qv");
        QBApplicationManager::addApplication(made);
        return made;
    }();
    return *qv;
}

std::vector<QBClass*>& classesById() {
    // The vector is never destroyed, so a class that is destroyed at exit can still clear its
    // entry.
    static auto& classes = *new std::vector<QBClass*>;
    return classes;
}

// The name must not be empty, as its first letter is replaced: "figure" gives the package name
// followed by ".Figure".
std::string javaInterfaceOf(std::string className) {
    className[0] = capitalLetter(className[0]);
    return application().getJavaPackageName() + ("." + className);
}

// A figure that was created through the dictionary is shown once, when it first gets the root as its parent.
void showConnectedFigure(GObject_tag* figure) {
    GO_InvalObject(figure);
    figureShowAfterCreate(figure, false, false);
}
class FigureConnectedListener : public QBListener {  // one for all figures
public:
    bool eventFired(QBEvent* e) override {
        QBInterface* i = e->getSource();
        // Removes itself from this figure at the first event, so a later change of parent does not
        // show the figure again. Other figures keep the shared listener.
        i->removeListener(i, QBInterface::objectParentChangedEvent(), this);
        if (!qbiIsDestroyed(i)) showConnectedFigure(static_cast<GObject_tag*>(i->getObject()));
        return true;
    }
};
// A figure that already has a parent is shown at once, since the listener waits for the next
// change of parent.
void showWhenConnected(GObject_tag* figure) {
    static auto& listener = *new FigureConnectedListener;
    if (ggo_parent(figure)) return showConnectedFigure(figure);
    figure->qbi->addListener(figure->qbi, QBInterface::objectParentChangedEvent(), &listener);
}

}  // namespace

QVClass::QVClass(int classId, qv::DefaultParentFcn* defaultParent)
    : QBClass(utGetClassName(classId)), classId_(classId), defaultParent_(defaultParent) {
    auto* settings = new QBMethodSignature;
    settings->addArgument("dqArray", true);
    addConstructorSignature(settings);
    setJavaInterfaces({javaInterfaceOf(getName())});
}

// A later class with the same id takes over the entry, which must then stay.
QVClass::~QVClass() {
    if (qv::dictionaryClassOf(classId_) == this) classesById()[static_cast<size_t>(classId_)] = nullptr;
}

// Rows that override a property of the superclass are added last, after the superclass is set.
void QVClass::addProperties(std::span<PropertyRecord> rows, QBClass* superClass) {
    // Needs a superclass. The test below asks for one first, so without it each row is added
    // directly.
    const auto isInherited = [&](const PropertyRecord& row) {
        for (const QBPropInfo* p : superClass->getProperties())
            if (utStrmatchi(p->getName(), row.name)) return true;
        return false;
    };
    std::vector<PropertyRecord*> overriding;
    for (PropertyRecord& row : rows) {
        if (superClass && isInherited(row))
            overriding.push_back(&row);
        else
            addProperty(row);
    }
    if (!superClass) return;
    setSuperClass(superClass);
    for (PropertyRecord* row : overriding) {
        // Changes the caller's row itself. A hidden row keeps its status, as the new one would
        // make it visible in the wrapper class.
        if (row->status != qv::hidden) row->status = qv::overridesCommon;
        addProperty(*row);
    }
}

// A second row of the same name is left out.
void QVClass::addProperty(PropertyRecord& row) {
    // The class takes over the property only if adding it succeeds. Otherwise the exception,
    // thrown as a pointer, is deleted here, and the unique_ptr frees the property.
    auto property = std::make_unique<QVPropInfo>(&row, getName());
    try {
        QBClass::addProperty(property.get());
        property.release();
    } catch (Exception* e) {
        delete e;
    }
}

QBInterface* QVClass::createInstance(QBInterface* parent, dqArray_tag** settings, int count) {
    // A class without a function for the default parent cannot be created by the dictionary. The
    // call raises an error and does not return.
    if (!defaultParent_)
        dqErrorMsgIdAndTxt("ZEVRA:qv:qbd_interface:CannotInstantiateClass", "%s class can not be instantiated",
                           getName());
    qv::ObjectRef made = qv::createObject(
        {.classId = classId_, .defaultParent = defaultParent_, .candidate = qv::graphicsObjectOf(parent)}, count,
        settings);
    if (!made) return nullptr;
    if (classId_ == FIGURE_object) showWhenConnected(made.get());
    // Tested a second time because showing a figure may have led to its deletion.
    return made ? made.interface()->getReference() : nullptr;
}

// The root may be destroyed only while the library shuts down.
bool QVClass::isOkToDestroy(QBDatabaseClient*, QBInterface* i) {
    return i->getObject() != get_root_object() || qvIsShuttingDown();
}

void QVClass::destroyInstance(QBInterface* i) {
    if (auto* object = static_cast<GObject_tag*>(i->getObject())) HO_DestroyObject(object);
}

namespace qv {

// Also takes ids outside the table: -1, the parent of the common class, gives null, and so does a
// gap between registered ids.
QBClass* dictionaryClassOf(int classId) {
    const auto& classes = classesById();
    return classId >= 0 && static_cast<size_t>(classId) < classes.size() ? classes[static_cast<size_t>(classId)]
                                                                         : nullptr;
}

QBClass* qbdCreateClass(int parentClass, int classId, std::span<PropertyRecord> rows, DefaultParentFcn* defaultParent,
                        ClassScope scope) {
    auto made = std::make_unique<QVClass>(classId, defaultParent);
    made->addProperties(rows, dictionaryClassOf(parentClass));
    // The wrapper class of a dictionary class may have the name of one in the package.
    if (scope == ClassScope::package || !application().getClass(made->getName())) application().addClass(made.get());
    if (scope == ClassScope::global) made->setGlobal(true, false);
    // get and set are added to the common class alone, and the others inherit them.
    if (parentClass == -1) {
        commonClass = made.get();
        addGetAndSet(*commonClass);
    }
    auto& classes = classesById();
    // Class ids may come in any order: id 7 in a table of 3 entries makes it 8 long, with null in
    // the places between.
    if (classes.size() <= static_cast<size_t>(classId)) classes.resize(static_cast<size_t>(classId) + 1);
    // Releases the class from the unique_ptr only here, so an exception in an earlier step still
    // frees it.
    return classes[static_cast<size_t>(classId)] = made.release();
}

QBClass* qbdRegisterClass(int parentClass, int classId, std::span<PropertyRecord> rows,
                          DefaultParentFcn* defaultParent) {
    return qbdCreateClass(parentClass, classId, rows, defaultParent, ClassScope::global);
}

}  // namespace qv

QBClass* qbdFindQVClass(const char* name) { return application().getClass(name); }
QBClass* qbdGetGObjectClass() { return commonClass; }
bool qbdIsGObjectClass(const QBClass* c) { return c && c->isA(commonClass); }
