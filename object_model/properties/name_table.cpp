// Open addressing, with names read eight characters at a time. Most gets and sets by name pass here: a probe costs a
// few nanoseconds.
#include "object_model/properties/name_table.h"

#include <bit>
#include <cstring>

#include "object_model/properties/record.h"
#include "platform/core/name_case.h"

namespace qv {
namespace {

constexpr uint64_t eachByte(uint64_t byte) { return byte * 0x0101010101010101u; }

// Eight characters with A to Z converted to lower case.
uint64_t small(uint64_t characters) {
    uint64_t seven = characters & eachByte(0x7f);
    uint64_t aboveZ = seven + eachByte(0x7f - 'Z');
    uint64_t fromA = seven + eachByte(0x80 - 'A');
    uint64_t capitals = (fromA ^ aboveZ) & ~characters & eachByte(0x80);
    return characters | capitals >> 2;
}

template <class Word>
uint64_t load(const char* from) {
    Word word;
    std::memcpy(&word, from, sizeof word);
    return small(word);
}

}  // namespace

inline NameTable::Key NameTable::keyOf(const char* name) {
    size_t length = std::strlen(name);
    if (length >= 8) return {load<uint64_t>(name), load<uint64_t>(name + length - 8), length};
    if (length >= 4) return {load<uint32_t>(name), load<uint32_t>(name + length - 4), length};
    Key key = {0, 0, length};
    for (size_t i = 0; i < length; ++i) key.first = key.first << 8 | load<uint8_t>(name + i);
    return key;
}

NameTable::NameTable(std::span<PropertyRecord* const> records) : slots_(std::bit_ceil(2 * records.size() + 1)) {
    for (PropertyRecord* record : records) {
        Key key = keyOf(record->name);
        Slot& slot = const_cast<Slot&>(slotOf(record->name, key));
        if (!slot.record) slot = {key, record};
    }
}

PropertyRecord* NameTable::find(const char* name) const {
    return slots_.empty() ? nullptr : slotOf(name, keyOf(name)).record;
}

const NameTable::Slot& NameTable::slotOf(const char* name, const Key& key) const {
    uint64_t hash = (key.first ^ std::rotl(key.last, 29) ^ key.length) * 0x9e3779b97f4a7c15u;
    for (size_t place = hash >> 32;; ++place) {
        const Slot& slot = slots_[place & (slots_.size() - 1)];
        if (!slot.record) return slot;
        const auto middle = [&](const char* whole) { return std::string_view(whole + 8, key.length - 16); };
        if (slot.key == key && (key.length <= 16 || sameName(middle(slot.record->name), middle(name)))) return slot;
    }
}

}  // namespace qv
