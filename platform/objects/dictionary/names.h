// A hash table keyed by names in any case.
#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/name_case.h"

const char* internName(std::string_view name);  // one address for all names that differ only in case

// Reads eight bytes at a time; setting bit 5 makes both cases of a letter alike.
inline uint64_t nameHash(std::string_view name) {
    constexpr uint64_t fold = 0x2020202020202020u, factor = 0x9E3779B97F4A7C15u;
    const char* p = name.data();
    const size_t n = name.size();
    uint64_t hash = n * factor;
    const auto mix = [&](uint64_t word) {
        hash = (hash ^ (word | fold)) * factor;
        hash ^= hash >> 32;
    };
    const auto load = [](const char* from, auto word) {
        std::memcpy(&word, from, sizeof word);
        return word;
    };
    if (n >= 8) {
        for (size_t at = 0; at + 8 < n; at += 8) mix(load(p + at, uint64_t()));
        mix(load(p + n - 8, uint64_t()));  // overlaps the word before it
    } else if (n >= 4) {
        mix(load(p, uint32_t()) | uint64_t(load(p + n - 4, uint32_t())) << 32);
    } else if (n > 0) {
        mix(uint64_t(uint8_t(p[0])) | uint64_t(uint8_t(p[n / 2])) << 8 | uint64_t(uint8_t(p[n - 1])) << 16);
    }
    return hash;
}

// A look-up builds no string. Names are views of text that the entries own.
template <class T>
class NameTable {
public:
    T* find(std::string_view name) const {
        if (slots_.empty()) return nullptr;
        const uint64_t hash = nameHash(name);
        for (size_t at = hash & mask();; at = (at + 1) & mask()) {
            const Slot& slot = slots_[at];
            if (!slot.thing) return nullptr;
            if (slot.hash == hash && sameName(slot.name, name)) return slot.thing;
        }
    }
    bool add(std::string_view name, T* thing) {  // false when the name is there
        if (find(name)) return false;
        if (2 * (count_ + 1) > slots_.size()) grow();
        put({name, nameHash(name), thing});
        ++count_;
        return true;
    }

private:
    struct Slot {
        std::string_view name;
        uint64_t hash = 0;
        T* thing = nullptr;
    };
    size_t mask() const { return slots_.size() - 1; }
    void put(const Slot& slot) {
        size_t at = slot.hash & mask();
        while (slots_[at].thing) at = (at + 1) & mask();
        slots_[at] = slot;
    }
    void grow() {
        std::vector<Slot> old(slots_.empty() ? 16 : 2 * slots_.size());
        old.swap(slots_);
        for (const Slot& slot : old)
            if (slot.thing) put(slot);
    }
    std::vector<Slot> slots_;
    size_t count_ = 0;
};
