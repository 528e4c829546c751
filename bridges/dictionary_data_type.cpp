// The data type of one property. It delegates to the property's record and to the table of value types.
#include "bridges/dictionary_data_type.h"

#include <algorithm>
#include <cstring>
#include <span>
#include <string>

#include "bridges/dictionary_values.h"
#include "include/internal/figure_services.h"
#include "include/internal/java_conversions.h"
#include "object_model/properties/set_checks.h"
#include "object_model/values/conversion.h"

namespace {

using qv::DataType;
using qv::StorageKind;

// Runs a conversion without printing errors, and turns a host error into a dictionary exception.
template <class Convert>
auto trappingErrors(Convert convert) {
    try {
        // The context lives only inside the try block, so it has ended before the handler below
        // builds the dictionary exception.
        dqContext quiet(-1);
        return convert();
    } catch (const Tavrin::QException& e) {
        // Dictionary exceptions are thrown by pointer and do not match this handler, so those from
        // convert reach the caller unchanged.
        throw new GenericException(e.what());
    }
}

// Only words that are neither hidden nor obsolete.
class QVEnumEnumeration final : public Enumeration {
public:
    // From here on next_ stands on a normal word or at the end, which is why hasMoreElements needs
    // no look at the status.
    explicit QVEnumEnumeration(const PropertyEnumTable& words) : words_(words) { skipHidden(); }
    bool hasMoreElements() override { return next_ < words_.count; }
    void* nextElement() override {
        if (!hasMoreElements()) return nullptr;
        // This is the address inside the table entry, not a copy: the receiver must not free it.
        void* value = &words_.entries[next_++].value;
        skipHidden();
        return value;
    }

private:
    void skipHidden() {
        while (hasMoreElements() && words_.entries[next_].status != qv::normal) ++next_;
    }
    const PropertyEnumTable& words_;
    int next_ = 0;
};

// One object serves as the type and as its conversion, enumeration and regexp interfaces; the
// getters return this where the record supports the interface. Values cross these interfaces as
// void*. form_ decides what the pointer means: form_.read turns it into a PropertyValue, and own
// makes a pointer again.
class QVDataType : public QBDataType, public ZevraConversion, public EnumerationType, public RegexpComparison {
public:
    // For the class name "axes" and the property "CameraPositionMode" the registered name is
    // "axesCameraPositionModeType".
    QVDataType(PropertyRecord* record, const char* className)
        : record_(record), form_(propStorageKind(record)), name_(std::string(className) + record->name + "Type") {
        try {
            QBTypeRepository::addType(this);
        } catch (Exception* e) {  // a duplicate name: the type works without the repository
            delete e;
        }
    }
    ~QVDataType() override { QBTypeRepository::removeType(this); }

    const char* getName() const override { return name_.c_str(); }
    int getTypeCode() const override { return qv::typeCodeOf(form_.kind); }
    int getStorageSize() const override { return form_.width; }
    Enumeration* enumerateValues() override {
        // A record with a word table but another storage kind gets null here, though
        // getCellArrayOfPossibleValues still lists its words.
        return record_->enumTable && form_.kind == StorageKind::integer ? new QVEnumEnumeration(*record_->enumTable)
                                                                        : nullptr;
    }
    EnumerationType* getEnumerationType() override {
        // A color-or-none property is not offered as an enumeration even if it has a table. Its
        // null value reads as the text "none".
        return record_->enumTable && !is(DataType::colorOrNone) ? this : nullptr;
    }
    ZevraConversion* getZevraConversion() override { return this; }
    JavaConversion* getJavaConversion() override {
        if (!javaConversion_) javaConversion_ = makeJavaConversion(record_);
        return javaConversion_.get();
    }
    RegexpComparison* getRegexpComparison() override { return is(DataType::string) ? this : nullptr; }
    bool matches(const char* pattern, const char* text) override {
        return is(DataType::string) && utRegexp(pattern, text);
    }

    // Numbers are passed by address, pointer values as the pointer itself.
    bool isEqual(const void* a, const void* b) override {
        // A missing number has no content to compare: two nulls are equal, and a null differs from
        // every number.
        if (form_.isNumber() && (!a || !b)) return a == b;
        // The comparison by content comes first. Only if it fails do pointer values get a second
        // chance through readAlike, which may have to build host arrays.
        return propValuesEqual(record_, form_.read(a), form_.read(b)) || (!form_.isNumber() && readAlike(a, b));
    }
    // The copy of a number is a new PropertyValue, which releaseValue deletes; other copies go
    // back through propFreeValue.
    void* copyValue(const void* v) override { return v ? own(propCopyValue(record_, form_.read(v))) : nullptr; }
    void releaseValue(void* v) override {
        if (form_.isNumber())
            delete static_cast<PropertyValue*>(v);
        else
            propFreeValue(record_, v);
    }

    void* arrayToValue(const dqArray_tag* array) override {
        auto* source = const_cast<dqArray_tag*>(array);  // conversions only read
        // The virtual convert lets the colormap type use this path too. own runs only after a
        // successful conversion, so a rejected array leaves no number allocated here.
        return own(trappingErrors([&] { return convert(source); }));
    }
    dqArray_tag* valueToArray(const void* v) override {
        // From here on the value is null, and the type decides how that reads: "none", an empty
        // text or a 0-by-0 matrix.
        if (v) return propValueToArray(record_, form_.read(v));
        if (is(DataType::colorOrNone)) return dqMakeText("none");
        bool isText = is(DataType::enumeration) || is(DataType::stringList) || is(DataType::string);
        return isText ? dqMakeText("") : dqCreateDoubleMatrix(0, 0, 0);
    }
    dqArray_tag* getCellArrayOfPossibleValues() override {
        if (!record_->enumTable) return nullptr;
        // The count and the enumeration both take just the normal words, so the cell is filled
        // exactly: three entries with one hidden give a 2-by-1 cell.
        dqArray_tag* cell = dqCreateCellMatrix(getNumberOfValues(), 1);
        QVEnumEnumeration values(*record_->enumTable);
        for (int i = 0; values.hasMoreElements(); ++i)
            dqPutInCell(cell, i, dqMakeText(valueToString(values.nextElement())));
        return cell;
    }

    // Enumerations. These also work for a ColorSpec and an AlphaSpec, whose first field is the mode.
    int getNumberOfValues() override {
        return static_cast<int>(
            std::ranges::count_if(words(), [](const PropertyEnumEntry& e) { return e.status == qv::normal; }));
    }
    const char* valueToString(const void* v) override {
        return utEnumStrs_EnumValue_to_string(record_->enumTable, numberAt(v));
    }
    void* stringToValue(const char* s) override {
        int result = 0;
        int value = utEnumStrs_string_to_EnumValue(record_->enumTable, s, &result, nullptr, nullptr);
        // The result points into the table, as in nextElement. If two words share a value, both
        // give the address of the first entry with it.
        PropertyEnumEntry* entry = result == found ? entryOf(value) : nullptr;
        return entry ? &entry->value : nullptr;
    }
    bool isAmbiguous(const char* s) override {
        int result = 0;
        utEnumStrs_string_to_EnumValue(record_->enumTable, s, &result, nullptr, nullptr);
        return result == ambiguous;
    }
    int getValueStatus(const void* v) override {
        const PropertyEnumEntry* entry = entryOf(numberAt(v));
        // An unknown value and a status outside the range both give -1.
        return entry && entry->status >= qv::normal && entry->status <= qv::obsolete ? entry->status : -1;
    }
    const char* getObsoleteMessage(const char* s) override {
        for (const PropertyEnumEntry& entry : words())
            if (utStrmatchi(entry.name, s)) return entry.warningText;
        return nullptr;
    }
    QBDataType* getValueType() override { return IntDataType::getType(); }

protected:
    virtual PropertyValue convert(dqArray_tag* array) {
        if (is(DataType::colorOrNone)) {
            auto color = qv::checked::colorOrNone(array, record_);
            return color ? *color : refuse(array);
        }
        PropertyValue value = propArrayToValue(record_, array);
        if (form_.kind == StorageKind::integer && record_->enumTable) {
            // This test must precede the next one: -2 is negative too, and an ambiguous word would
            // otherwise be reported as invalid.
            if (value.asInt() == ambiguousValue) throw new AmbiguousEnumValueException(wordIn(array).c_str());
            if (value.asInt() < 0) refuse(array);
        }
        // For these types, null means that the conversion rejected the array.
        bool isNeverNull =
            is(DataType::color) || is(DataType::colorSpec) || is(DataType::callback) || is(DataType::string);
        // For the remaining types a null pointer passes as a value, and isEqual and valueToArray
        // accept it.
        return isNeverNull && !value.p ? refuse(array) : value;
    }

private:
    static constexpr int found = 1, ambiguous = 2, ambiguousValue = -2;  // results of the lookup of a word

    // It never returns; the return type only lets the call stand as a branch of a conditional
    // expression.
    [[noreturn]] static PropertyValue refuse(const dqArray_tag* array) {
        throw new InvalidEnumValueException(wordIn(array).c_str());
    }
    static std::string wordIn(const dqArray_tag* array) {
        char text[256] = "non-char";
        if (dqIs(array, dqCHAR)) dqCopyString(array, text, sizeof text);
        return text;
    }

    // Whether get shows the same for different values: for an empty one and for none, which is null, and for texts that
    // were given in another form.
    bool readAlike(const void* a, const void* b) {
        // Two values go on only if they are string lists, and two nulls stop here. One null and
        // one value go on, to see whether the value reads as empty.
        if (a && b ? !is(DataType::stringList) : a == b) return false;  // before the cost of a frame
        const dqCallFrame frame;
        if (a && b) return dqAreMatricesEqualNanOptional(valueToArray(a), valueToArray(b), 0) == 1;
        const dqArray_tag* array = valueToArray(a ? a : b);
        // An empty text thus equals none, but an empty cell array does not.
        return dqHoldsNothing(array) && (dqHoldsNumbers(array) || dqIs(array, dqCHAR) || dqIs(array, dqLOGICAL));
    }
    bool is(DataType type) const { return record_->dataType == type; }
    void* own(PropertyValue value) const { return form_.isNumber() ? new PropertyValue(value) : value.p; }

    std::span<PropertyEnumEntry> words() const {
        const PropertyEnumTable* table = record_->enumTable;
        return table ? std::span(table->entries, static_cast<size_t>(table->count)) : std::span<PropertyEnumEntry>();
    }
    PropertyEnumEntry* entryOf(int value) const {
        auto at = std::ranges::find(words(), value, &PropertyEnumEntry::value);
        return at == words().end() ? nullptr : &*at;
    }
    // Null becomes -1, which convert refuses as the value of an integer property with a word
    // table.
    static int numberAt(const void* v) { return v ? *static_cast<const int32_t*>(v) : -1; }

    PropertyRecord* record_;
    const qv::ValueForm form_;
    std::string name_;
    std::unique_ptr<JavaConversion> javaConversion_;  // made on first use
};

// Validates a colormap and stores it column by column, all reds first.
class QVColormapType final : public QVDataType {
public:
    using QVDataType::QVDataType;

protected:
    PropertyValue convert(dqArray_tag* array) override {
        dqArray_tag* map = checkColormapMatrix(array);
        // The count covers the whole matrix: a map of 64 rows and 3 columns gives 192 numbers,
        // with the greens starting at index 64.
        NReals columns = {dqCount(map), const_cast<double*>(dqReals(map))};  // only copied from
        NReals* copy = dup_NReals(&columns);
        // The check may return an array other than the caller's, and only that one is released
        // here. This must follow the copy, because columns points into map.
        if (map != array) dqReleaseArray(map);
        return copy;
    }
};

}  // namespace

std::unique_ptr<QBDataType> makePropertyDataType(PropertyRecord* record, const char* className) {
    // A colormap is recognized by its get conversion, not by its data type, so a record with
    // another getConvert loses the colormap check.
    if (record->getConvert == Colormap_get_convert_fcn) return std::make_unique<QVColormapType>(record, className);
    return std::make_unique<QVDataType>(record, className);
}
