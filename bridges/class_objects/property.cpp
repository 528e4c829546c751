// The properties of wrappers. They read and write the object's record directly: no listener runs, and nothing is
// redrawn.
#include <climits>
#include <optional>
#include <string>

#include "bridges/class_objects/members.h"
#include "bridges/class_objects/wrapper.h"
#include "object_model/properties/engine.h"
#include "object_model/properties/set_checks.h"

namespace qv::wrappers {
namespace {

using vzob::VZOValue;

// The data type of a single property, with copying, comparing and freeing left to its record. The
// name joins class and property, so that equal property names in two classes do not clash:
// "figure" and "Color" give "figureColorType".
class QFLVZODataType : public vzob::VZODataType {
public:
    QFLVZODataType(const char* className, PropertyRecord* record)
        : record_(record), name_(std::string(className) + record->name + "Type") {}

    const char* getName() const override { return name_.c_str(); }
    VZOValue getDefaultValue() override { return toSlot(propFactoryValue(record_)); }
    int getTypeCode() const override { return typeCodeOf(propStorageKind(record_)); }
    int getBitSize() const override { return CHAR_BIT * getStorageSize(); }
    int getStorageSize() const override {
        // Indexed by the storage kind, so the order int, double, pointer must match that
        // enumeration. A double of 8 bytes gives a bit size of 64.
        constexpr int byStorageKind[] = {sizeof(int), sizeof(double), sizeof(void*)};
        return byStorageKind[static_cast<int>(propStorageKind(record_))];
    }
    bool isEqual(VZOValue a, VZOValue b) override { return propValuesEqual(record_, fromSlot(a), fromSlot(b)); }
    VZOValue copy(VZOValue value) override { return toSlot(propCopyValue(record_, fromSlot(value))); }
    void destroy(VZOValue value) override { propFreeValue(record_, fromSlot(value)); }

private:
    PropertyRecord* record_;
    std::string name_;
};

// Runs the property's set-check on a copy of its row that only keeps the result. Other code relies on what the check
// guarantees: sizes above 0, the shape of arrays, the class of objects behind handles.
class SafeValue : PropertyRecord {
public:
    // The base is a copy of the row, so the changes below do not reach the real one. A check that
    // follows the two cleared links finds null.
    explicit SafeValue(const PropertyRecord& record) : PropertyRecord(record) {
        dictionaryInfo = nullptr;
        modeLink = nullptr;
        // A check that stores a corrected value calls this in place of the real setter, and the
        // object stays unchanged. The cast is valid because of() passes this as the record.
        rawSet = [](GObject_tag*, PropertyValue checked, PropertyRecord* self) {
            static_cast<SafeValue*>(self)->kept_ = propCopyValue(self, checked);
        };
    }
    // The value returned by of() may be this kept copy, so the SafeValue must live until the value
    // has been stored.
    ~SafeValue() {
        if (kept_) propFreeValue(this, *kept_);
    }
    // A copy would free the kept value a second time.
    SafeValue(const SafeValue&) = delete;

    // Returns what to store in place of the value, borrowed. Raises an error if the value is rejected.
    PropertyValue of(GObject_tag* object, PropertyValue value, dqArray_tag* asArray) {
        const SetErrorContext context("Bad value for", utGetClassName(object->classId), name);
        try {
            // A property without a check accepts the value as it is. A check that returns 0
            // without storing anything also leaves the given value, and one that stored a
            // replacement gives that. Any other return value ends in refuseValue, which does not
            // return.
            SetCheck* check = propSetCheckFcn(this);
            if (!check || check(asArray, object, this, nullptr, name, enumTable) == 0) return kept_.value_or(value);
        } catch (const Tavrin::QException& error) {
            refuseValue(error.what());
        }
        refuseValue();
    }

private:
    std::optional<PropertyValue> kept_;
};

class QFLVZOPropInfo : public vzob::VZOPropInfo {
public:
    QFLVZOPropInfo(const char* className, PropertyRecord* record)
        : record_(record),
          type_(className, record),
          typeName_((std::string("qflvzob.") + type_.getName()).c_str()),
          conversion_(newConversion(record)) {
        // The package and the repository get plain pointers to members of this object, so it must
        // stay alive and in place while they use them.
        getQflvzobPackage()->addDataType(&type_);
        vzob::VZOTypeRepository::addConversion("any", typeName_.getID().c_str(), conversion_.get());
    }

private:
    const char* getName() const override { return record_->name; }
    vzob::VZODataTypePtr getDataType() const override { return typeName_; }
    // The lower number is the wider access: 0 lets everybody set the property, 2 keeps the public
    // out.
    int getSetAccess() const override {
        constexpr int everybody = 0, notThePublic = 2;
        return has(canSet) ? everybody : notThePublic;
    }
    bool isDefaultable() const override { return has(canDefault); }
    bool isResettable() const override { return has(canReset); }
    bool isTransient() const override { return !has(isSaved); }
    bool isCopied() const override { return has(qv::isCopied); }
    bool isObservable() const override { return has(isObserved); }
    bool isInspected() const override { return has(qv::isInspected); }
    // A property with a linked mode does not abort, even if its flag says so: a set to an equal
    // value still goes through.
    bool isAbortSet() const override { return has(abortsSet) && !record_->modeLink; }
    bool isVisible() const override { return record_->status == normal || record_->status == overridesCommon; }
    bool isObsolete() const override { return record_->status == obsolete || record_->status == silentlyObsolete; }
    // Handles stay numbers here: the conversion gives wrappers, which set-checks do not know.
    dqArray_tag* arrayFor(VZOValue slot) const {
        // The exception among context menus: -1 means that there is none and goes through the
        // conversion, while a real handle such as 3.5 becomes the double 3.5.
        constexpr double noMenu = -1;
        const double handle = fromSlot(slot).d;
        if (record_->dataType == DataType::handle) return dqMakeDouble(handle);
        if (record_->dataType == DataType::contextMenu && handle != noMenu) return dqMakeDouble(handle);
        return static_cast<dqArray_tag*>(conversion_->toGeneral(slot).p);
    }
    bool has(Access flag) const { return record_->access & flag; }

    // A wrapper that has outlived its object gives an empty slot, not an error.
    VZOValue getValue(vzob::VZOInterface* wrapper) override {
        GObject_tag* object = objectOf(wrapper);
        if (!object) return {};
        const dqContext context(quietErrors);
        return toSlot(fetchValue(record_, object, Asker::dictionary));
    }

    // The order matters: check, look up the object again, then store. The value may be borrowed
    // from safe, which therefore lives to the end of the method.
    void setValue(vzob::VZOInterface* wrapper, VZOValue slot) override {
        if (!objectOf(wrapper)) return;
        const dqContext context(quietErrors);
        SafeValue safe(*record_);
        const PropertyValue value = safe.of(objectOf(wrapper), fromSlot(slot), arrayFor(slot));
        if (GObject_tag* object = objectOf(wrapper))  // again: a check may run user code
            storeValue(record_, object, value, Asker::dictionary);
    }

    // The counterpart of getValue for values held by pointer. The object may have gone since the
    // value was read, and is then passed on as null.
    void releaseValue(vzob::VZOInterface* wrapper, VZOValue value) override {
        if (value.p) releasePointerValue(record_, objectOf(wrapper), fromSlot(value), Asker::dictionary);
    }

    // Members are initialised in this order. typeName_ is made from the name of type_, so it has
    // to come after it.
    PropertyRecord* record_;
    QFLVZODataType type_;
    vzob::VZODataTypePtr typeName_;
    std::unique_ptr<vzob::VZOTypeConversion> conversion_;
};

}  // namespace

// The class name goes into the name of the data type. The builder receives the new property, and
// nothing here deletes it.
void addProperty(vzob::VZOClassBuilder& builder, PropertyRecord* record) {
    builder.addProperty(new QFLVZOPropInfo(builder.getName().c_str(), record));
}

}  // namespace qv::wrappers
