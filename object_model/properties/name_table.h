// Finds the property record of a whole name, in any case, with one probe and without making a string.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

struct PropertyRecord;

namespace qv {

class NameTable {
public:
    NameTable() = default;
    explicit NameTable(std::span<PropertyRecord* const> records);  // keeps the first of names that differ only in case
    PropertyRecord* find(const char* name) const;                  // null for none

private:
    struct Key {                       // in lower case
        uint64_t first = 0, last = 0;  // eight characters each; they overlap in short names
        size_t length = 0;
        bool operator==(const Key&) const = default;
    };
    struct Slot {
        Key key;
        PropertyRecord* record = nullptr;
    };
    static Key keyOf(const char* name);
    const Slot& slotOf(const char* name, const Key&) const;  // the name's slot, or the free slot for it

    std::vector<Slot> slots_;  // a power of two, at most half full
};

}  // namespace qv
