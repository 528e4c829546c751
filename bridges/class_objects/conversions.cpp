// Conversions for the class object system: between wrappers and handles, and between host arrays and property values.
#include "bridges/class_objects/members.h"
#include "bridges/class_objects/wrapper.h"
#include "include/internal/figure_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/values/conversion.h"

namespace qv::wrappers {
namespace {

using vzob::VZOValue;

// The general form is a handle as a double and the specific form is a wrapper. Neither direction
// raises an error here: a wrapper without an object becomes -1, and a handle without an object
// becomes a null wrapper.
class QFLVZOWrapperConversion : public vzob::VZOTypeConversion {
    VZOValue toGeneral(VZOValue wrapper) override {
        const GObject_tag* object = objectOf(static_cast<vzob::VZOInterface*>(wrapper.p));
        return toSlot(object ? hoGetHandle(object) : -1.0);
    }
    VZOValue toSpecific(VZOValue handle) override {
        const GObject_tag* object = objectOfHandle(handle.d, GObject_class);
        return toSlot(object ? goGetVZOWrapper(object).get() : nullptr);  // borrowed from the object
    }
};

// Null while setQflvzoDoubleConversion has the conversion switched off, so callers must check it.
vzob::VZOTypeConversion* wrapperConversion() { return vzob::VZOTypeRepository::getConversion("double", "qflvzo"); }

// Converts one property, described by its record, between a host array as the general form and the
// stored value as the specific form.
class QFLVZOTypeConversion : public vzob::VZOTypeConversion {
public:
    explicit QFLVZOTypeConversion(PropertyRecord* record) : record_(record) {}

private:
    VZOValue toGeneral(VZOValue value) override {
        dqArray_tag* array = arrayFor(fromSlot(value));
        // The caller gets an array even where arrayFor has none: an unset value becomes an empty 0
        // by 0 matrix.
        return toSlot(array ? array : dqCreateDoubleMatrix(0, 0, 0));
    }

    dqArray_tag* arrayFor(PropertyValue value) const {
        const StorageKind kind = propStorageKind(record_);
        // A parent is stored as a handle, but users of class objects expect a wrapper.
        if (kind == StorageKind::real && utStrmatchi(record_->name, "parent")) return handleToWrapperArray(value.d);
        // From here on only null pointers are left. Text gives an empty text and a colour gives
        // none, the word that toSpecific accepts for a null colour.
        if (kind != StorageKind::pointer || value.p) return propValueToArray(record_, value);
        if (record_->dataType == DataType::stringList || record_->dataType == DataType::string) return dqMakeText("");
        return record_->dataType == DataType::colorOrNone ? dqMakeText("none") : nullptr;
    }

    VZOValue toSpecific(VZOValue slot) override {
        auto* array = static_cast<dqArray_tag*>(slot.p);
        const dqContext context(quietErrors);
        const PropertyValue value = propArrayToValue(record_, array);
        const StorageKind kind = propStorageKind(record_);
        // A negative index means that the word is not in the property's table, so the message can
        // name the word.
        if (kind == StorageKind::integer && record_->enumTable && value.asInt() < 0) refuseWord(array);
        const bool meansNone = record_->dataType == DataType::colorOrNone && utStrmatchi(textOf(array).c_str(), "none");
        // A null pointer stands for a failed conversion, except where the user wrote none for a
        // colour, since null is the right value there.
        if (kind == StorageKind::pointer && !value.p && !meansNone) refuseValue();
        return toSlot(value);
    }

    [[noreturn]] static void refuseWord(const dqArray_tag* array) {
        constexpr size_t longest = 255;
        if (!dqIs(array, dqCHAR)) refuseValue();
        // Quotes at most the first 255 characters. Only text gets here, because refuseValue does
        // not return.
        refuseValue(textOf(array).substr(0, longest).c_str());
    }

    PropertyRecord* record_;
};

class QFLVZOColormapTypeConversion : public QFLVZOTypeConversion {
    using QFLVZOTypeConversion::QFLVZOTypeConversion;

    VZOValue toSpecific(VZOValue slot) override {
        const dqContext context(quietErrors);  // frees a converted array
        const dqArray_tag* map = checkColormapMatrix(static_cast<dqArray_tag*>(slot.p));
        // A colormap has three columns, so 64 rows give 192 numbers. The record only borrows the
        // array's data, and the cast is needed because its pointer is not const.
        const NReals values = {3 * dqRows(map), const_cast<double*>(dqReals(map))};
        // The value must be a copy, because the array may be freed with the context at the end of
        // this function.
        return toSlot(dup_NReals(&values));
    }
};

}  // namespace

// The text is passed as an argument and not as the format, so a percent sign in it is printed as
// it stands.
void refuseValue(const char* text) { dqErrorMsgIdAndTxt("ZEVRA:qv:BadProp", "%s", text); }

std::unique_ptr<vzob::VZOTypeConversion> newConversion(PropertyRecord* record) {
    // A colormap is recognised by its get converter and not by the property's name.
    if (record->getConvert == Colormap_get_convert_fcn) return std::make_unique<QFLVZOColormapTypeConversion>(record);
    return std::make_unique<QFLVZOTypeConversion>(record);
}

}  // namespace qv::wrappers

using namespace qv::wrappers;

void setQflvzoDoubleConversion(bool on) {
    // One object serves for the whole run, so switching off and on again registers the same one.
    static auto* const conversion = new QFLVZOWrapperConversion;
    if (on)
        vzob::VZOTypeRepository::addConversion("double", "qflvzo", conversion);
    else
        vzob::VZOTypeRepository::removeConversion("double", "qflvzo");
}

double wrapperToHandleDouble(vzob::VZOInterface* wrapper) {
    // Gives -1 while the conversion is off, the same answer as for a wrapper without an object.
    return wrapperConversion() ? wrapperConversion()->toGeneral(toSlot(wrapper)).d : -1;
}

dqArray_tag* handleToWrapperArray(double handle) {
    // Without the conversion there is no array, and a parent read through arrayFor then appears as
    // an empty matrix.
    if (!wrapperConversion()) return nullptr;
    return arrayOf(
        vzob::VZOInterfacePtr(static_cast<vzob::VZOInterface*>(wrapperConversion()->toSpecific(toSlot(handle)).p)));
}
