// The bridge for C++ callers: an owner for references, and methods that are looked up at their first call.
//
//   static java::Method setTitle("com/tavrin/qv/peer/FigurePeer", "setTitle", "(Ljava/lang/String;)V");
//   setTitle(frame.get(), {"Figure 1"});
#pragma once

#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "platform/java/bridge.h"

namespace java {

// Owns one count of an object. Copies share the record.
class Ref {
public:
    Ref() = default;
    explicit Ref(xzjObject* owned) : object_(owned) {}
    static Ref share(xzjObject* borrowed) { return Ref(xzjNewGlobalRef(borrowed)); }
    Ref(const Ref& other) : object_(xzjNewGlobalRef(other.object_)) {}
    Ref(Ref&& other) noexcept : object_(other.release()) {}
    Ref& operator=(Ref other) noexcept {
        std::swap(object_, other.object_);
        return *this;
    }
    ~Ref() { xzjReleaseObject(object_); }

    xzjObject* get() const { return object_; }
    xzjObject* release() { return std::exchange(object_, nullptr); }  // the caller owns it
    explicit operator bool() const { return object_; }

private:
    xzjObject* object_ = nullptr;
};

Ref makeString(std::string_view utf8);
std::string textOf(xzjObject* string);           // empty for what is no String
std::string getJavaObjectClassName(xzjObject*);  // as getName() gives it; empty for null
bool isInstance(xzjObject*, xzjClass*);

// An argument or a result. Numbers are converted to the type that the signature names.
struct Value {
    Value() = default;
    Value(bool value) : integer(value), real(value), isNumber(true) {}
    Value(int value) : integer(value), real(value), isNumber(true) {}
    Value(int64_t value) : integer(value), real(double(value)), isNumber(true) {}
    Value(double value);
    Value(std::nullptr_t) {}
    Value(xzjObject* borrowed) : object(Ref::share(borrowed)) {}
    Value(Ref value) : object(std::move(value)) {}
    Value(const char* text) : object(xzjCreateString(text)) {}
    Value(const std::string& text) : object(makeString(text)) {}
    Value(const void*) = delete;  // other pointers would become booleans

    int toInt() const { return int(integer); }
    bool toBool() const { return integer != 0; }

    int64_t integer = 0;
    double real = 0;
    bool isNumber = false;
    Ref object;
};
using Arguments = std::initializer_list<Value>;

// Calls a method or constructor; the receiver of a static method or a constructor is not used. A call that fails, or
// that an interrupt or a lost display cut short, returns 0 and null.
Value call(xzjMethod*, xzjObject* receiver, std::span<const Value>);
inline Value call(xzjMethod* method, xzjObject* receiver, Arguments arguments = {}) {
    return call(method, receiver, std::span(arguments.begin(), arguments.size()));
}

// Runs calls and raises "ZEVRA:Java:Exception" if one of them threw.
template <class Calls>
auto checked(Calls calls) {
    xzjClearExceptionError();
    xzjDoNotOverwriteExceptionMessage();
    auto result = calls();
    xzjErrorIfException();
    return result;
}

// For static variables: what they find is kept for the process.
class Class {
public:
    constexpr explicit Class(const char* name) : name_(name) {}
    xzjClass* get() { return found_ ? found_ : found_ = xzjFindClass(name_); }
    bool has(xzjObject* object) { return object && isInstance(object, get()); }

private:
    const char* name_;
    xzjClass* found_ = nullptr;
};

// A method or a field, which is looked up at its first use.
template <class Found, Found* (*lookUp)(xzjClass*, const char* name, const char* signature)>
class Member {
public:
    constexpr Member(const char* className, const char* name, const char* signature)
        : class_(className), name_(name), signature_(signature) {}
    Found* get() { return found_ ? found_ : found_ = lookUp(class_.get(), name_, signature_); }

protected:
    Class class_;

private:
    const char *name_, *signature_;
    Found* found_ = nullptr;
};

struct Method : Member<xzjMethod, xzjGetMethod> {
    using Member::Member;
    Value operator()(xzjObject* receiver, Arguments arguments = {}) {
        // Without an object, the machine is not started. With one, it runs, but not in a forked child.
        return receiver && isRunning() ? call(get(), receiver, arguments) : Value();
    }
};

struct StaticMethod : Member<xzjMethod, xzjGetStaticMethod> {
    using Member::Member;
    Value operator()(Arguments arguments = {}) { return call(get(), nullptr, arguments); }
};

struct Field : Member<xzjField, xzjGetField> {
    using Member::Member;
    int intOf(xzjObject* object) { return xzjGetIntField(object, get()); }
    bool boolOf(xzjObject* object) { return xzjGetBooleanField(object, get()); }
    Ref objectOf(xzjObject* object) { return Ref(xzjGetObjectField(object, get())); }
};

struct StaticField : Member<xzjField, xzjGetStaticField> {
    using Member::Member;
    int toInt() { return xzjGetStaticIntField(class_.get(), get()); }
};

class Constructor {
public:
    constexpr Constructor(const char* className, const char* signature) : class_(className), signature_(signature) {}
    Ref operator()(Arguments arguments = {}) {
        if (!found_) found_ = xzjGetConstructor(class_.get(), signature_);
        return call(found_, nullptr, arguments).object;
    }

private:
    Class class_;
    const char* signature_;
    xzjMethod* found_ = nullptr;
};

}  // namespace java
