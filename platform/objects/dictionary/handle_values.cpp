/*
 * Moves dictionary objects into and out of host arrays. A handle array is recognised by the
 * address of its element operations, handleOps, which also tell the host how to count references,
 * compare, print and convert the elements. qbToHandleArray builds such arrays from graphics
 * numbers or Java objects, and toNumbers goes the other way. Both depend on function pointers that
 * other layers install, and each pointer is tested before use because it starts as null.
 */
#include "platform/objects/dictionary/handle_values.h"

#include "platform/core/scope_end.h"
#include "platform/objects/dictionary/functions.h"

static double (*toHandle)(QBInterface*) = nullptr;
static QBInterface* (*toInterface)(double) = nullptr;
static QBInterface* (*wrapJava)(xzjObject*) = nullptr;

void qbiSetQBInterfaceToHandleConverter(double (*f)(QBInterface*)) { toHandle = f; }
void qbiSetHandleToQBInterfaceConverter(QBInterface* (*f)(double)) { toInterface = f; }
void qbSetJavaWrapper(QBInterface* (*wrap)(xzjObject*)) { wrapJava = wrap; }

namespace {

QBInterface* asInterface(const void* element) { return static_cast<QBInterface*>(const_cast<void*>(element)); }

// The result has the dimensions of the input. An empty or destroyed element becomes -1, as does
// every element while no converter is installed.
dqArray_tag* toNumbers(const dqArray_tag* a) {
    dqArray_tag* const numbers = dqMakeNumeric(dqDimCount(a), dqDims(a), dqDOUBLE, 0);
    double* const out = dqEditReals(numbers);
    for (int k = 0; k < dqCount(a); ++k) {
        QBInterface* const i = handleAt(a, k);
        out[k] = toHandle && !qbiIsDestroyed(i) ? toHandle(i) : -1;
    }
    return numbers;
}

constexpr dqElementOps handleOps = {
    .className = "handle.handle",
    .subclassName = "handle",
    .retain = [](void* element) { qbiGetReference(asInterface(element)); },
    .release = [](void* element) { qbiReleaseReference(asInterface(element)); },
    .equal = [](const void* a, const void* b) { return a == b; },
    .text = [](const void* element) -> std::string {
        // An empty element also prints as destroyed, since null counts as destroyed; the test must
        // come before the class is queried.
        QBInterface* const i = asInterface(element);
        if (qbiIsDestroyed(i) || !i->getDatabaseClass()) return "destroyed handle";
        return i->getDatabaseClass()->getFullName();
    },
    .toDouble = toNumbers,
};

// True for objects with properties beyond those of their graphics class, which only the dictionary can reach.
bool hasOwnProperties(QBInterface* i) {
    // One derived class anywhere up the superclass chain is enough. Otherwise the object itself
    // must carry an instance property.
    for (QBClass* c = i->getDatabaseClass(); c; c = c->getSuperClass())
        if (dynamic_cast<QBDerivedClass*>(c)) return true;
    return !i->getInstanceProperties().empty();
}

}  // namespace

bool isHandleArray(const dqArray_tag* a) { return dqElementOpsOf(a) == &handleOps; }

dqArray_tag* makeHandleArray(int rows, int columns) { return dqMakeObjects(rows, columns, dqOPAQUE, &handleOps); }

QBInterface* handleAt(const dqArray_tag* a, int k) {
    return isHandleArray(a) ? static_cast<QBInterface*>(dqObjectAt(a, k)) : nullptr;
}

// A missing converter gives the same error as a number that names no object.
QBInterface* interfaceOfNumber(double handle) {
    QBInterface* const i = toInterface ? toInterface(handle) : nullptr;
    if (!i) throw new GenericException("Invalid handle");
    return i;
}

std::string textOf(const dqArray_tag* a) {
    char* const text = dqArrayToString(a);
    if (!text) throw new GenericException("The value must be a string.");
    const std::string result = text;
    dqFree(text);
    return result;
}

// Locals are destroyed in reverse order, so the converted value is freed while hold still keeps
// the object. This happens whether set returns or throws; if the conversion itself throws, there
// is nothing to free yet.
void setFromArray(QBInterface* i, QBPropInfo* p, const dqArray_tag* value, QBDatabaseClient* c) {
    const QBInterfaceRef hold(i);
    QBDataType* const type = p->getDataType(i);
    void* const converted = qbdtConvertFromZevra(type, value);
    const AtScopeEnd release([=] { qbdtDestroy(type, converted); });
    i->set(c, p, converted);
}

dqArray_tag* qbToHandleArray(const dqArray_tag* value, const char*) {
    // Elements are not examined here, so an array with destroyed handles passes through unchanged.
    if (isHandleArray(value)) return dqCreateSharedCopy(value);
    const bool isJava = dqIs(value, dqJAVA) && wrapJava;
    if (dqHoldsNothing(value) || (!isJava && !dqReals(value))) throw new GenericException("Invalid handle");
    dqArray_tag* const handles = makeHandleArray(dqRows(value), dqGetN(value));
    for (int k = 0; k < dqCount(value); ++k) {
        QBInterface* i;
        if (isJava) {
            i = wrapJava(static_cast<xzjObject*>(dqObjectAt(value, k)));
        } else {
            // The wrapper returns a new reference but interfaceOfNumber does not, so one is added
            // here. Both branches then owe exactly one release.
            i = interfaceOfNumber(dqReals(value)[k])->getReference();
        }
        const bool converts = i && (isJava || hasOwnProperties(i));
        // The array takes its own reference when the object is stored, so ours is released
        // afterwards, and before the throw so that a rejected object does not keep it.
        if (converts) dqPutObject(handles, k, i);
        qbiReleaseReference(i);
        if (!converts) throw new GenericException("Invalid handle");
    }
    return handles;
}
