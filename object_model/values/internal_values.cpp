// Values of properties without host arrays, for searches and copies of many objects. Where a property does not allow
// it, the value is a host array, which the caller treats the same way.
#include "bridges/dictionary_bridge.h"
#include "object_model/properties/engine.h"

namespace {

bool isInternal(const PropertyRef* ref) {
    const PropertyRecord* record = ref->record;
    return record && ref->kind == qv::NameKind::property && record->access & qv::convertsInternally &&
           propTypeEntry(record->dataType).arrayToValue;
}

void releaseArray(PropertyValue value, PropertyRecord*, GObject_tag*) { dqReleaseArray(value.as<dqArray_tag>()); }

constexpr int keepErrorMode = 1, noErrorReports = 0;  // for a dqContext

// Runs a conversion. After a host error everything that it made is freed.
template <class Conversion>
PropertyValue attempt(bool* failed, int errorMode, Conversion&& convert) {
    dqContext context(errorMode);
    *failed = false;
    try {
        return convert();
    } catch (const Tavrin::QException&) {
        context.fail();
        *failed = true;
        return {};
    }
}

}  // namespace

PropertyValue goGetInternalValue(GObject_tag* object, PropertyRef* ref,
                                 void (**release)(PropertyValue, PropertyRecord*, GObject_tag*), bool* failed) {
    bool internal = isInternal(ref);
    *release = internal ? goReleaseInternalValue : releaseArray;
    return attempt(failed, keepErrorMode, [&]() -> PropertyValue {
        return internal ? qv::fetchValue(ref->record, object, qv::Asker::user) : goGetProperty(object, ref);
    });
}

PropertyValue goArrayToInternalValue(GObject_tag*, PropertyRef* ref, dqArray_tag* array,
                                     void (**release)(void*, PropertyRecord*), bool* failed) {
    *release = nullptr;
    *failed = false;
    if (!isInternal(ref)) return array;
    PropertyValue value = attempt(failed, noErrorReports, [&] { return propArrayToValue(ref->record, array); });
    if (!*failed) *release = propTypeEntry(ref->record->dataType).free;
    return value;
}

bool goValuesEqual(GObject_tag*, PropertyRef* ref, PropertyValue a, PropertyValue b) {
    if (isInternal(ref)) return propValuesEqual(ref->record, a, b);
    return dqAreMatricesEqualNanOptional(a.as<dqArray_tag>(), b.as<dqArray_tag>(), 0) == 1;
}
