// A Java class that consists of a few doubles: one constructor takes them all, and each has a getter.
#pragma once

#include <array>
#include <optional>
#include <string>

#include "platform/java/calls.h"

namespace qv {

// For static variables, as java::Class is.
template <size_t Count>
class DoublesClass {
public:
    using Numbers = std::array<double, Count>;

    constexpr DoublesClass(const char* name, std::array<const char*, Count> getters)
        : class_(name), getterNames_(getters) {}

    java::Class& javaClass() { return class_; }

    java::Ref make(const Numbers& numbers) {
        if (!constructor_)
            constructor_ = xzjGetConstructor(class_.get(), ('(' + std::string(Count, 'D') + ")V").c_str());
        std::array<java::Value, Count> arguments;
        for (size_t i = 0; i < Count; ++i) arguments[i] = numbers[i];
        return java::call(constructor_, nullptr, arguments).object;
    }

    // Returns nothing for null and for an object of another class.
    std::optional<Numbers> read(xzjObject* object) {
        if (!class_.has(object)) return std::nullopt;
        Numbers numbers;
        for (size_t i = 0; i < Count; ++i) {
            if (!getters_[i]) getters_[i] = xzjGetMethod(class_.get(), getterNames_[i], "()D");
            numbers[i] = xzjCallDoubleMethod(object, getters_[i]);
        }
        return numbers;
    }

private:
    java::Class class_;
    std::array<const char*, Count> getterNames_;
    xzjMethod* constructor_ = nullptr;
    std::array<xzjMethod*, Count> getters_{};
};

}  // namespace qv
