// Property values through the dictionary, which takes a pointer value as it is, but a number by its address and in the
// width of its data type.
#pragma once

#include <algorithm>
#include <bit>
#include <cstdint>

#include "object_model/properties/engine.h"
#include "platform/objects/dictionary.h"

namespace qv {

// How the dictionary takes the values of one data type.
struct ValueForm {
    explicit ValueForm(StorageKind ownKind)  // of the library's own properties
        : kind(ownKind), width(ownKind == StorageKind::integer ? 4 : 8) {}
    explicit ValueForm(QBDataType* type)  // of any property; null holds pointers
        : kind(qbdtIsTypeObject(type)   ? StorageKind::pointer
               : qbdtIsTypeDouble(type) ? StorageKind::real
                                        : StorageKind::integer),
          width(type ? type->getStorageSize() : 8) {}

    bool isNumber() const { return kind != StorageKind::pointer; }
    bool isSupported() const {
        if (!isNumber() || width == 4 || width == 8) return true;
        return kind == StorageKind::integer && (width == 1 || width == 2);
    }

    // Returns the pointer, or the address of the number, which is converted in place.
    void* pass(PropertyValue& value) const {
        if (!isNumber()) return value.p;
        if (kind == StorageKind::real && width == 4)
            value.bits = std::bit_cast<uint32_t>(static_cast<float>(value.d));
        else if (kind == StorageKind::integer && width == 8)
            value.bits = static_cast<uint64_t>(int64_t{value.asInt()});
        return &value;  // the low bytes of an int come first, so they also serve as a shorter one
    }
    // Reads what the dictionary passes. A null address and an unsupported width give 0.
    PropertyValue read(const void* value) const {
        if (!isNumber() || !value) return value;
        if (kind == StorageKind::real) {
            if (width == 8) return *static_cast<const double*>(value);
            return width == 4 ? double{*static_cast<const float*>(value)} : 0.0;
        }
        switch (width) {
            case 1:
                return int{*static_cast<const int8_t*>(value)};
            case 2:
                return int{*static_cast<const int16_t*>(value)};
            case 4:
                return *static_cast<const int32_t*>(value);
            case 8:
                return static_cast<int>(std::clamp<int64_t>(*static_cast<const int64_t*>(value), INT32_MIN, INT32_MAX));
            default:
                return 0;
        }
    }

    StorageKind kind;
    int width;  // in bytes
};

}  // namespace qv

// Listeners run. Failures are raised while property errors are on.
void goSetQBDProp(QBInterface*, QBPropInfo*, qv::ValueForm, PropertyValue, qv::Asker);
PropertyValue goGetQBDProp(QBInterface*, QBPropInfo*, qv::ValueForm, qv::Asker);  // a pointer needs a qbiRelease
