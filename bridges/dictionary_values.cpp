// Property values through the dictionary.
#include <memory>

#include "bridges/dictionary_bridge.h"
#include "bridges/dictionary_property.h"
#include "bridges/number_widths.h"

namespace {

constexpr const char* pointerSet = "ZEVRA:qv:qbd_interface:goSetQBDPointerProp:CannotSetProperty";
constexpr const char* pointerGet = "ZEVRA:qv:qbd_interface:goGetQBDPointerProp:CannotGetProperty";
constexpr const char* doubleSet = "ZEVRA:qv:qbd_interface:goSetQBDDoubleProp:CannotSetProperty";
constexpr const char* doubleGet = "ZEVRA:qv:qbd_interface:goGetQBDDoubleProp:CannotGetProperty";
constexpr const char* intSet = "ZEVRA:qv:qbd_interface:goSetQBDIntProp:CannotSetProperty";
constexpr const char* intGet = "ZEVRA:qv:qbd_interface:CannotGetProperty";

// Errors of the property engine keep their own identifier when an int was set.
const char* ownIdentifier(const QBErrorStatus& errors, const char* otherwise) {
    const auto* identified = dynamic_cast<const ErrorIdException*>(errors.getLastError());
    return identified ? identified->getId() : otherwise;
}
void report(const QBErrorStatus& errors, const char* id) {
    if (!errors.hasError() || !goPropertyErrorsEnabled()) [[likely]]
        return;
    const char* own = ownIdentifier(errors, id);
    dqErrorMsgIdAndTxt(qv::isJavaError(own) ? own : id, "%s", errors.getLastMessage());
}

void addWidthError(QBErrorStatus& errors, QBPropInfo* property, int width) {
    errors.add(new GenericException("Property '" + std::string(property->getName()) + "' has numbers of " +
                                    std::to_string(width) + " bytes."));
}

int widthOf(QBInterface* i, QBPropInfo* property) {
    QBDataType* type = property->getDataType(i);
    return type ? type->getStorageSize() : 0;
}

template <class Number>
void setNumber(QBInterface* i, Number value, QBPropInfo* property, int flag, QBErrorStatus& errors) {
    int64_t place;
    int width = widthOf(i, property);
    if (storeNumber(&place, width, value)) [[likely]]
        qbiSet(i, property, &place, flag, &errors);
    else
        addWidthError(errors, property, width);
}

template <class Number>
Number getNumber(QBInterface* i, QBPropInfo* property, int flag, const char* errorId) {
    QBErrorStatus errors;
    int64_t place;
    int width = widthOf(i, property);
    Number number = 0;
    if (storeNumber(&place, width, number)) [[likely]] {
        void* value = qbiGet(i, property, flag, &errors);
        loadNumber(value, width, number);
        if (value && !errors.hasError()) [[likely]]
            qbiRelease(i, property, value, flag);
    } else {
        addWidthError(errors, property, width);
    }
    report(errors, errorId);
    return number;
}

}  // namespace

void qv::raiseAsHostError(Exception* e, const char* errorId) {
    const std::unique_ptr<Exception> owned(e);
    dqErrorMsgIdAndTxt(errorId, "%s", e->getTempStaticMessage());
}

void goSetQBDPointerProp(QBInterface* i, void* value, QBPropInfo* property, int flag) {
    QBErrorStatus errors;
    qbiSet(i, property, value, flag, &errors);
    report(errors, pointerSet);
}
void* goGetQBDPointerProp(QBInterface* i, QBPropInfo* property, int flag) {
    QBErrorStatus errors;
    void* value = qbiGet(i, property, flag, &errors);
    report(errors, pointerGet);
    return value;
}

void goSetQBDDoubleProp(QBInterface* i, double value, QBPropInfo* property, int flag) {
    QBErrorStatus errors;
    setNumber(i, value, property, flag, errors);
    report(errors, doubleSet);
}
void goSetQBDIntProp(QBInterface* i, int value, QBPropInfo* property, int flag) {
    QBErrorStatus errors;
    setNumber(i, value, property, flag, errors);
    if (errors.hasError()) [[unlikely]]
        report(errors, ownIdentifier(errors, intSet));
}
double goGetQBDDoubleProp(QBInterface* i, QBPropInfo* property, int flag) {
    return getNumber<double>(i, property, flag, doubleGet);
}
int goGetQBDIntProp(QBInterface* i, QBPropInfo* property, int flag) {
    return getNumber<int>(i, property, flag, intGet);
}
