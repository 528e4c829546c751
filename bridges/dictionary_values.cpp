/*
 * Gets and sets dictionary properties for callers that hold a PropertyValue. ValueForm translates
 * between that and what the dictionary passes, and failures are collected in a local status. At
 * the end of each call, report() turns them into a host error with an identifier chosen by storage
 * kind and direction.
 */
#include "bridges/dictionary_values.h"

#include <memory>

#include "bridges/dictionary_bridge.h"
#include "bridges/dictionary_property.h"

using qv::StorageKind;
using qv::ValueForm;

namespace {

struct ErrorIds {
    const char *set, *get;
};
// The storage kind is the index, so the order must follow the values of StorageKind: integer,
// real, pointer.
constexpr ErrorIds errorIds[] = {
    // by storage kind
    {"ZEVRA:qv:qbd_interface:goSetQBDIntProp:CannotSetProperty", "ZEVRA:qv:qbd_interface:CannotGetProperty"},
    {"ZEVRA:qv:qbd_interface:goSetQBDDoubleProp:CannotSetProperty",
     "ZEVRA:qv:qbd_interface:goGetQBDDoubleProp:CannotGetProperty"},
    {"ZEVRA:qv:qbd_interface:goSetQBDPointerProp:CannotSetProperty",
     "ZEVRA:qv:qbd_interface:goGetQBDPointerProp:CannotGetProperty"},
};

// Errors of beans always keep their own identifier, those of the property engine when an int was set.
void report(const QBErrorStatus& errors, StorageKind kind, const char* ErrorIds::*direction) {
    // While property errors are off, a failed get still returns what was read, which is 0 for a
    // number with a null address.
    if (!errors.hasError() || !goPropertyErrorsEnabled()) [[likely]]
        return;
    const bool isIntSet = kind == StorageKind::integer && direction == &ErrorIds::set;
    const auto* identified = dynamic_cast<const ErrorIdException*>(errors.getLastError());
    // For example, an identified error that is not from a bean keeps its identifier when an int is
    // set, but gets the one from the table when an int is read.
    const bool keepsId = identified && (isIntSet || qv::isJavaError(identified->getId()));
    const char* id = keepsId ? identified->getId() : errorIds[static_cast<int>(kind)].*direction;
    dqErrorMsgIdAndTxt(id, "%s", errors.getLastMessage());
}

void addWidthError(QBErrorStatus& errors, QBPropInfo* property, const ValueForm& form) {
    errors.add(new GenericException("Property '" + std::string(property->getName()) + "' has numbers of " +
                                    std::to_string(form.width) + " bytes."));
}

int isInternal(qv::Asker asker) { return asker != qv::Asker::user; }

}  // namespace

void qv::raiseAsHostError(Exception* e, const char* errorId) {
    // The exception is now owned here, and its text is used before it is freed.
    const std::unique_ptr<Exception> owned(e);
    dqErrorMsgIdAndTxt(errorId, "%s", e->getTempStaticMessage());
}

void goSetQBDProp(QBInterface* i, QBPropInfo* property, ValueForm form, PropertyValue value, qv::Asker asker) {
    QBErrorStatus errors;
    if (form.isSupported()) [[likely]]
        qbiSet(i, property, form.pass(value), isInternal(asker), &errors);
    else
        addWidthError(errors, property, form);
    report(errors, form.kind, &ErrorIds::set);
}

PropertyValue goGetQBDProp(QBInterface* i, QBPropInfo* property, ValueForm form, qv::Asker asker) {
    QBErrorStatus errors;
    PropertyValue value;
    if (form.isSupported()) [[likely]] {
        void* passed = qbiGet(i, property, isInternal(asker), &errors);
        value = form.read(passed);
        // Done before report(), which may raise an error and skip the rest. The number has been
        // copied by then, while a pointer stays with the caller, who releases it.
        if (form.isNumber() && passed && !errors.hasError()) qbiRelease(i, property, passed, isInternal(asker));
    } else {
        addWidthError(errors, property, form);
    }
    report(errors, form.kind, &ErrorIds::get);
    return value;
}
