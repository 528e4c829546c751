// Owner of one host array that is on no context's list, as the interpreter keeps its values.
#pragma once

#include <utility>

#include "platform/core/arrays/arrays.h"

namespace script {

class Value {
public:
    Value() = default;
    explicit Value(dqArray_tag* array) : array_(array) {  // takes ownership
        if (array_) dqSetArrayScope(array_, 0);
    }
    Value(Value&& other) noexcept : array_(std::exchange(other.array_, nullptr)) {}
    Value& operator=(Value&& other) noexcept {
        Value old(std::move(*this));
        array_ = std::exchange(other.array_, nullptr);
        return *this;
    }
    ~Value() { dqReleaseArray(array_); }

    static Value copyOf(const dqArray_tag* array) {
        Value value;
        value.array_ = dqCreateSharedCopyNotOnArrayList(array);
        return value;
    }

    dqArray_tag* get() const { return array_; }
    explicit operator bool() const { return array_; }
    dqArray_tag* take() { return std::exchange(array_, nullptr); }  // the caller owns it
    dqArray_tag* give() {                                           // the innermost context owns it
        if (array_) dqSetArrayScope(array_, 1);
        return take();
    }

private:
    dqArray_tag* array_ = nullptr;
};

}  // namespace script
