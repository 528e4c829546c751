// Types whose values are words.
#include "platform/objects/dictionary/basic_types.h"
#include "platform/objects/dictionary/handle_values.h"
#include "platform/objects/dictionary/names.h"

EnumStringType::EnumStringType(const char* name) : name_(name) {}
void EnumStringType::addValue(const char* word) { words_.push_back({word, int(words_.size())}); }
const char* EnumStringType::getName() const { return name_.c_str(); }
int EnumStringType::getTypeCode() const { return TypeCode::integer; }
int EnumStringType::getStorageSize() const { return sizeof(int); }

int EnumStringType::find(const char* s) const {
    const std::string start = foldName(s ? s : "");
    int found = -1;
    for (const Word& word : words_) {
        const std::string folded = foldName(word.text);
        if (folded == start) return word.value;
        if (!start.empty() && folded.starts_with(start)) found = found == -1 ? word.value : -2;
    }
    return found;
}

const EnumStringType::Word* EnumStringType::wordOf(const void* v) const {
    const int number = v ? *static_cast<const int*>(v) : -1;
    return number >= 0 && size_t(number) < words_.size() ? &words_[size_t(number)] : nullptr;
}

Enumeration* EnumStringType::enumerateValues() {
    struct Words : Enumeration {
        explicit Words(std::deque<Word>& words) : words(words) {}
        bool hasMoreElements() override { return next < words.size(); }
        void* nextElement() override { return hasMoreElements() ? &words[next++].value : nullptr; }
        std::deque<Word>& words;
        size_t next = 0;
    };
    return new Words(words_);
}

bool EnumStringType::isEqual(const void* a, const void* b) {
    return a && b ? *static_cast<const int*>(a) == *static_cast<const int*>(b) : a == b;
}

// Values point into words_, so a copy costs nothing and need not be released.
void* EnumStringType::copyValue(const void* v) {
    const Word* const word = wordOf(v);
    return word ? const_cast<int*>(&word->value) : nullptr;
}
void EnumStringType::releaseValue(void*) {}

int EnumStringType::getNumberOfValues() { return int(words_.size()); }
const char* EnumStringType::valueToString(const void* v) {
    const Word* const word = wordOf(v);
    return word ? word->text.c_str() : nullptr;
}
void* EnumStringType::stringToValue(const char* s) {
    const int number = find(s);
    return copyValue(&number);
}
bool EnumStringType::isAmbiguous(const char* s) { return find(s) == -2; }
int EnumStringType::getValueStatus(const void* v) { return wordOf(v) ? 0 : -1; }
const char* EnumStringType::getObsoleteMessage(const char*) { return nullptr; }
QBDataType* EnumStringType::getValueType() { return this; }
EnumerationType* EnumStringType::getEnumerationType() { return this; }
ZevraConversion* EnumStringType::getZevraConversion() { return this; }

void* EnumStringType::arrayToValue(const dqArray_tag* a) {
    const std::string word = textOf(a);
    if (isAmbiguous(word.c_str())) throw new AmbiguousEnumValueException(word.c_str());
    if (void* const value = stringToValue(word.c_str())) return value;
    throw new InvalidEnumValueException(word.c_str());
}

dqArray_tag* EnumStringType::valueToArray(const void* v) { return dqMakeText(valueToString(v)); }

dqArray_tag* EnumStringType::getCellArrayOfPossibleValues() {
    dqArray_tag* const cell = dqCreateCellMatrix(int(words_.size()), 1);
    for (const Word& word : words_) dqPutInCell(cell, word.value, dqMakeText(word.text.c_str()));
    return cell;
}

namespace {

// The same two words in one byte: 1 on, 0 off.
class OnOffType : public ConvertingType, public EnumerationType {
public:
    OnOffType() : ConvertingType("on/off"), words_("on/off") {
        words_.addValue("off");
        words_.addValue("on");
    }
    int getTypeCode() const override { return TypeCode::integer; }
    int getStorageSize() const override { return 1; }
    bool isEqual(const void* a, const void* b) override { return a && b ? isOn(a) == isOn(b) : a == b; }
    void* copyValue(const void* v) override { return v ? &bytes_[isOn(v)] : nullptr; }
    void releaseValue(void*) override {}
    int getNumberOfValues() override { return 2; }
    const char* valueToString(const void* v) override { return v ? isOn(v) ? "on" : "off" : nullptr; }
    void* stringToValue(const char* s) override { return byteOf(words_.stringToValue(s)); }
    bool isAmbiguous(const char* s) override { return words_.isAmbiguous(s); }
    int getValueStatus(const void* v) override { return v ? 0 : -1; }
    const char* getObsoleteMessage(const char*) override { return nullptr; }
    QBDataType* getValueType() override { return this; }
    EnumerationType* getEnumerationType() override { return this; }
    void* arrayToValue(const dqArray_tag* a) override {
        if (dqIs(a, dqLOGICAL) && dqCount(a) == 1) return &bytes_[dqFirstValue(a) != 0];
        return byteOf(words_.arrayToValue(a));
    }
    dqArray_tag* valueToArray(const void* v) override { return dqMakeText(valueToString(v)); }
    dqArray_tag* getCellArrayOfPossibleValues() override { return words_.getCellArrayOfPossibleValues(); }

private:
    static bool isOn(const void* v) { return *static_cast<const uint8_t*>(v) != 0; }
    void* byteOf(const void* number) { return number ? &bytes_[*static_cast<const int*>(number)] : nullptr; }
    EnumStringType words_;
    uint8_t bytes_[2] = {0, 1};
};

}  // namespace

QBDataType* onOffType() {
    static auto* type = new OnOffType;
    return type;
}
