/*
 * Builds instances of run-time classes by splitting the creation arguments between the class and
 * its superclass. Pairs that name a property defined by the class itself are set aside, the
 * superclass creates the object from the rest, and the pairs are applied once the object has its
 * new class. The remaining virtual methods ask the superclass directly, so one must be set.
 */
#include <vector>

#include "platform/core/arrays/arrays.h"
#include "platform/objects/dictionary/delivery.h"
#include "platform/objects/dictionary/functions.h"
#include "platform/objects/dictionary/handle_values.h"

QBDerivedClass::QBDerivedClass(const char* name, QBClass* superClass) : QBClass(name, superClass) {}

namespace {

struct Setting {
    QBPropInfo* property;
    dqArray_tag* value;
};

// Returns the property that an argument names if this class itself defines it. Otherwise null: the superclass handles
// that argument.
QBPropInfo* namedProperty(QBClass& c, const dqArray_tag* name) {
    if (!dqIs(name, dqCHAR)) return nullptr;
    char text[256];
    if (!dqCopyString(name, text, sizeof text)) return nullptr;
    // An abbreviation that fits several properties throws; the argument then counts as not ours
    // and goes to the superclass.
    try {
        QBPropInfo* const p = c.getProperty(text);
        return p && p->getDefiningClass() == &c ? p : nullptr;
    } catch (Exception* e) {
        delete e;
        return nullptr;
    }
}

void apply(QBInterface* i, const Setting& setting) {
    if (!setting.property->isInitAccess())
        throw new GenericException("Property '" + std::string(setting.property->getName()) + "' is read-only.");
    setFromArray(i, setting.property, setting.value, QBDatabaseClient::getInternalClient());
}

}  // namespace

QBInterface* QBDerivedClass::createInstance(QBInterface* parent, dqArray_tag** args, int count) {
    std::vector<Setting> own;
    std::vector<dqArray_tag*> others;
    for (int k = 0; k < count;) {
        // A name in last place has no value and is passed on alone. For ("Own", 5, "x"), the first
        // two become a Setting, k moves to 2, and "x" goes to the superclass.
        const bool isPair = k + 1 < count && dqIs(args[k], dqCHAR);
        if (QBPropInfo* const p = isPair ? namedProperty(*this, args[k]) : nullptr)
            own.push_back({p, args[k + 1]});
        else
            others.insert(others.end(), args + k, args + k + 1 + isPair);
        k += 1 + isPair;
    }
    QBInterface* const made = others.empty()
                                  ? getSuperClass()->createInstance(parent)
                                  : getSuperClass()->createInstance(parent, others.data(), int(others.size()));
    if (!made) return nullptr;
    // Must precede the settings, whose properties belong to this class and not to the superclass.
    made->setDatabaseClass(this);
    FirstError error;
    error.guard([&] {
        for (const Setting& setting : own) apply(made, setting);
    });
    // The caller gets no pointer in this case, so the object is destroyed and its reference
    // released here.
    if (error) {
        error.guard([&] { qbiDestroy(made); });
        made->releaseExternalReference();
        error.rethrow();
    }
    return made;
}

bool QBDerivedClass::isTreeClass() { return getSuperClass()->isTreeClass(); }
bool QBDerivedClass::acceptsInTree(QBClass* c) { return getSuperClass()->acceptsInTree(c); }
bool QBDerivedClass::isOkToDestroy(QBDatabaseClient* c, QBInterface* i) { return getSuperClass()->isOkToDestroy(c, i); }
void QBDerivedClass::destroyInstance(QBInterface* i) { getSuperClass()->destroyInstance(i); }
