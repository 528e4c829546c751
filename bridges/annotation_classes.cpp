/*
 * Defines two small dictionary classes and the function that makes an annotation with a given
 * legend style. Creating an Annotation also creates its LegendEntry through the dictionary, so
 * both classes must be registered before the first annotation is made. The style is set through
 * the entry's property, like a change from outside, and is stored as an index into a shared word
 * list. The annotation owns its entry and releases it when it is destroyed.
 */
#include "bridges/annotation_classes.h"

#include <memory>

#include "platform/objects/dictionary.h"

namespace qv::annotation {
namespace {

// An entry stores the index of its word.
EnumStringType& displayStyles() {
    // Made at the first use and never deleted, because the property descriptions keep a pointer to
    // it. The indices are 0 for on, 1 for off and 2 for children, so a new LegendEntry starts as
    // on.
    static EnumStringType* const type = [] {
        auto* made = new EnumStringType("LegendDisplayType");
        for (const char* word : {"on", "off", "children"}) made->addValue(word);
        return made;
    }();
    return *type;
}

struct LegendEntry {
    int iconDisplayStyle = 0;
};

struct Annotation {
    Annotation() : legendEntry(qbcCreateObject(qbFindPackageOnPath("qv")->getClass("LegendEntry"), nullptr)) {}
    ~Annotation() { qbiReleaseReference(legendEntry); }
    // A copy would release the same entry a second time.
    Annotation(const Annotation&) = delete;
    QBInterface* legendEntry;
};

// A class whose objects are not part of the tree. Each object owns one Record.
template <class Record>
class RecordClass : public QBClass {
public:
    RecordClass(const char* name, QBPropInfo* property) : QBClass(name) {
        // The signature without arguments lets objects be created from nothing.
        addConstructorSignature(new QBMethodSignature);
        addProperty(property);
    }
    using QBClass::createInstance;
    QBInterface* createInstance(QBInterface*, dqArray_tag**, int) override {
        // The record has an owner until the interface exists, so it is freed if that construction
        // throws. Afterwards destroyInstance deletes it.
        auto record = std::make_unique<Record>();
        auto* made = new QBInterface(record.get(), this);
        record.release();
        return made;
    }
    void destroyInstance(QBInterface* i) override { delete static_cast<Record*>(i->getObject()); }
};

class LegendEntryQBC final : public RecordClass<LegendEntry> {
public:
    LegendEntryQBC() : RecordClass("LegendEntry", new LegendDisplayPropInfo) {}

private:
    struct LegendDisplayPropInfo final : QBPropInfoTemplate {
        LegendDisplayPropInfo() : QBPropInfoTemplate("IconDisplayStyle", &displayStyles()) {}
        void* getValue(QBDatabaseClient*, QBInterface* i) override { return displayStyles().copyValue(&styleOf(i)); }
        void setValue(QBDatabaseClient*, QBInterface* i, void* value) override {
            // A null value leaves the style as it was.
            if (value) styleOf(i) = *static_cast<const int*>(value);
        }
        static int& styleOf(QBInterface* i) { return static_cast<LegendEntry*>(i->getObject())->iconDisplayStyle; }
    };
};

class AnnotationQBC final : public RecordClass<Annotation> {
public:
    AnnotationQBC() : RecordClass("Annotation", new LegendEntryPropInfo) {}

private:
    struct LegendEntryPropInfo final : QBPropInfoTemplate {
        LegendEntryPropInfo() : QBPropInfoTemplate("LegendInformation", QBInterfaceType::getType()) {
            // The entry stays the same for the life of the annotation. Callers change the style
            // inside it and cannot replace it.
            setExternalSetAccess(false);
            setInternalSetAccess(false);
        }
        void* getValue(QBDatabaseClient*, QBInterface* i) override {
            // Hands out the annotation's own pointer without adding a reference here.
            return static_cast<Annotation*>(i->getObject())->legendEntry;
        }
        void setValue(QBDatabaseClient*, QBInterface*, void*) override {}
    };
};

}  // namespace
}  // namespace qv::annotation

void registerAnnotationClasses() {
    // The two classes can be added in either order, because the entry's class is looked up only
    // when an Annotation is created.
    QBApplication* package = qbFindPackageOnPath("qv");
    package->addClass(new qv::annotation::LegendEntryQBC);
    package->addClass(new qv::annotation::AnnotationQBC);
}

QBInterface* newAnnotation(const char* iconDisplayStyle) {
    QBInterface* annotation = qbcCreateObject(qbFindPackageOnPath("qv")->getClass("Annotation"), nullptr);
    auto* entry = static_cast<qv::annotation::Annotation*>(annotation->getObject())->legendEntry;
    // An unknown word gives null, and the entry then keeps its initial index 0. A known word gives
    // a pointer to its index, so on is not null either, although its index is 0.
    if (void* style = qv::annotation::displayStyles().stringToValue(iconDisplayStyle))
        qbiSet(entry, entry->getProperty("IconDisplayStyle"), style, 1, nullptr);
    return annotation;
}
