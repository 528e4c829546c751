// How folders call functions of peers/, the folder above them, which registers a function for each hook.
#pragma once

#include <type_traits>
#include <utility>

namespace qv {

// Called like a function. Until one is registered it does nothing and returns an empty value.
template <class Signature>
class Hook;
template <class Result, class... Arguments>
class Hook<Result(Arguments...)> {
public:
    Result operator()(Arguments... arguments) const {
        return function_ ? function_(std::forward<Arguments>(arguments)...) : Result();
    }

private:
    template <class>
    friend struct HookRegistration;
    Result (*function_)(Arguments...) = nullptr;
};

// const qv::HookRegistration hook(updateDefaultFrameMenus, updateMenus);
template <class Signature>
struct HookRegistration {
    HookRegistration(Hook<Signature>& hook, std::type_identity_t<Signature>* function) { hook.function_ = function; }
};

}  // namespace qv
