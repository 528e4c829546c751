// Hash map from 64-bit keys to small values, for the tables with the most look-ups: handles and memory blocks.
#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

namespace core {

// Open addressing with linear probing. The key `noKey` cannot be stored.
template <class Value>
class FlatMap {
public:
    static constexpr uint64_t noKey = ~uint64_t{0};

    Value* find(uint64_t key) {
        if (size_ == 0) return nullptr;
        Slot& slot = slots_[place(key)];
        return slot.key == key ? &slot.value : nullptr;
    }

    void set(uint64_t key, Value value) {
        if ((size_ + 1) * 4 > slots_.size() * 3) grow();
        Slot& slot = slots_[place(key)];
        if (slot.key != key) ++size_;
        slot = {key, value};
    }

    bool erase(uint64_t key) {
        if (size_ == 0) return false;
        size_t hole = place(key);
        if (slots_[hole].key != key) return false;
        // Shifts later entries into the hole if probing for them would otherwise stop there.
        for (size_t i = next(hole); slots_[i].key != noKey; i = next(i)) {
            size_t wanted = home(slots_[i].key);
            if (((i - wanted) & mask()) < ((i - hole) & mask())) continue;
            slots_[hole] = slots_[i];
            hole = i;
        }
        slots_[hole].key = noKey;
        --size_;
        return true;
    }

private:
    struct Slot {
        uint64_t key = noKey;
        Value value{};
    };

    size_t mask() const { return slots_.size() - 1; }
    size_t next(size_t i) const { return (i + 1) & mask(); }
    size_t home(uint64_t key) const {
        key ^= key >> 32;
        key *= 0x9E3779B97F4A7C15u;
        return (key >> 32) & mask();
    }
    // Returns the key's slot, or the free slot where it would go.
    size_t place(uint64_t key) const {
        size_t i = home(key);
        while (slots_[i].key != key && slots_[i].key != noKey) i = next(i);
        return i;
    }
    void grow() {
        std::vector<Slot> old(slots_.empty() ? 64 : slots_.size() * 2);
        old.swap(slots_);
        for (const Slot& slot : old)
            if (slot.key != noKey) slots_[place(slot.key)] = slot;
    }

    std::vector<Slot> slots_;
    size_t size_ = 0;
};

}  // namespace core
