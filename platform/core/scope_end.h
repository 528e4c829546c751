// Clean-up at the end of a scope, also after an error.
#pragma once

#include <exception>
#include <utility>

// The clean-up may run user code: its errors propagate, unless an earlier one already ends the scope.
template <class CleanUp>
class AtScopeEnd {
public:
    explicit AtScopeEnd(CleanUp cleanUp) : cleanUp_(std::move(cleanUp)) {}
    AtScopeEnd(const AtScopeEnd&) = delete;
    ~AtScopeEnd() noexcept(false) {
        try {
            cleanUp_();
        } catch (...) {
            if (std::uncaught_exceptions() == exceptions_) throw;
        }
    }

private:
    CleanUp cleanUp_;
    int exceptions_ = std::uncaught_exceptions();
};
