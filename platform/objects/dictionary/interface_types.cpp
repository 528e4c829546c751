// Values that are dictionary objects: one, or a vector of them.
#include "platform/core/scope_end.h"
#include "platform/objects/dictionary/basic_types.h"
#include "platform/objects/dictionary/functions.h"
#include "platform/objects/dictionary/handle_values.h"

// Read at each request, so the conversion may be set after the type object has been created.
static JavaConversion* javaConversion = nullptr;
void qbSetInterfaceJavaConversion(JavaConversion* c) { javaConversion = c; }

namespace {

// Calls take(element, index) for handle objects and for numbers. A destroyed object counts as an empty element.
template <class Take>
void eachInterface(const dqArray_tag* a, Take take) {
    if (isHandleArray(a)) {
        // Empty elements are passed on as null rather than skipped, so that index k stays the
        // position in the array.
        for (int k = 0; k < dqCount(a); ++k) take(qbiIsDestroyed(handleAt(a, k)) ? nullptr : handleAt(a, k), k);
        return;
    }
    dqArray_tag* const full = dqToFullDouble(const_cast<dqArray_tag*>(a));  // only read here
    if (!full) throw new GenericException("Invalid handle");
    // Runs also when take or the lookup of a number throws. The conversion may return a itself,
    // which belongs to the caller and must not be released.
    const AtScopeEnd release([=] {
        if (full != a) dqReleaseArray(full);
    });
    for (int k = 0; k < dqCount(full); ++k) take(interfaceOfNumber(dqReals(full)[k]), k);
}

// The value is the object pointer itself, so a copy is one more reference to the same object, and
// two values are equal when they are the same object.
class InterfaceType : public ConvertingType {
public:
    using ConvertingType::ConvertingType;
    int getTypeCode() const override { return TypeCode::pointer; }
    int getStorageSize() const override { return sizeof(void*); }
    bool isEqual(const void* a, const void* b) override { return a == b; }
    void* copyValue(const void* v) override { return qbiGetReference(asInterface(v)); }
    void releaseValue(void* v) override { qbiReleaseReference(asInterface(v)); }
    JavaConversion* getJavaConversion() override { return javaConversion; }
    // No element gives null and one gives its object; two or more are refused. The result carries
    // a reference that releaseValue gives back.
    void* arrayToValue(const dqArray_tag* a) override {
        if (dqCount(a) > 1) throw new GenericException("Invalid handle");
        QBInterface* found = nullptr;
        eachInterface(a, [&](QBInterface* i, int) { found = i; });
        return qbiGetReference(found);
    }
    dqArray_tag* valueToArray(const void* v) override {
        // Null becomes a 0 by 0 array, an object a 1 by 1 array.
        dqArray_tag* const a = makeHandleArray(v ? 1 : 0, v ? 1 : 0);
        if (v) dqPutObject(a, 0, asInterface(v));
        return a;
    }

private:
    static QBInterface* asInterface(const void* v) { return static_cast<QBInterface*>(const_cast<void*>(v)); }
};

// The value is a vector on the heap that owns its item array and a reference to each object in it.
// Items may be null.
class InterfaceVectorType : public ConvertingType {
public:
    using ConvertingType::ConvertingType;
    int getTypeCode() const override { return TypeCode::pointer; }
    int getStorageSize() const override { return sizeof(void*); }
    bool isEqual(const void* a, const void* b) override {
        // Null equals only null: a vector with no items is a different value.
        if (!a || !b) return a == b;
        const auto &x = vector(a), &y = vector(b);
        // Both ends are given, so vectors of different length are unequal and neither is read past
        // its end.
        return std::equal(x.items, x.items + x.count, y.items, y.items + y.count);
    }
    // The copy has its own item array but shares the objects, with a reference taken for each
    // item.
    void* copyValue(const void* v) override {
        if (!v) return nullptr;
        auto* const copy = make(vector(v).count);
        for (int k = 0; k < copy->count; ++k) copy->items[k] = qbiGetReference(vector(v).items[k]);
        return copy;
    }
    void releaseValue(void* v) override {
        if (!v) return;
        // The references must go first, since the item array is needed to find them.
        for (int k = 0; k < vector(v).count; ++k) qbiReleaseReference(vector(v).items[k]);
        delete[] vector(v).items;
        delete static_cast<QBInterfaceVector*>(v);
    }
    void* arrayToValue(const dqArray_tag* a) override {
        auto* const made = make(dqCount(a));
        try {
            eachInterface(a, [&](QBInterface* i, int k) { made->items[k] = qbiGetReference(i); });
        } catch (...) {
            // make fills the items with null, so a half-filled vector can be released. If element
            // 1 of 3 fails, item 0 gives back its reference and items 1 and 2 are still null.
            releaseValue(made);
            throw;
        }
        return made;
    }
    dqArray_tag* valueToArray(const void* v) override {
        const int count = v ? vector(v).count : 0;
        // n items give an n by 1 array, while null and an empty vector both give 0 by 0.
        dqArray_tag* const a = makeHandleArray(count, count ? 1 : 0);
        // Null items are not written, and their positions stay as makeHandleArray left them.
        for (int k = 0; k < count; ++k)
            if (vector(v).items[k]) dqPutObject(a, k, vector(v).items[k]);
        return a;
    }

private:
    static const QBInterfaceVector& vector(const void* v) { return *static_cast<const QBInterfaceVector*>(v); }
    static QBInterfaceVector* make(int count) {
        return new QBInterfaceVector{count, new QBInterface* [size_t(count)] {}};
    }
};

}  // namespace

// One instance serves the whole program. It is created at the first request and not deleted, so
// its address can be kept.
QBDataType* QBInterfaceType::getType() {
    static auto* type = new InterfaceType("handle");
    return type;
}
QBDataType* QBInterfaceVectorType::getType() {
    static auto* type = new InterfaceVectorType("handle vector");
    return type;
}
