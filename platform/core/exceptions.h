// Errors of the host, and the guards that put its state back when one passes.
// Errors are thrown by value and caught by const reference; raise them with the functions in errors.h.
#pragma once

#include <exception>
#include <string>

struct WinRec_tag;

// The window part installs its current-window functions here; `set` accepts a window that has died.
void utSetWindowStateHooks(WinRec_tag* (*get)(), void (*set)(WinRec_tag*));

// Notes the interrupt-enabled state and the current window when made. While an exception passes, its end puts
// both back; otherwise it does nothing.
class _utCleanupControl {
public:
    _utCleanupControl();
    ~_utCleanupControl();
    _utCleanupControl(const _utCleanupControl&) = delete;
    _utCleanupControl& operator=(const _utCleanupControl&) = delete;

    void RestoreWM();  // puts the current window back

protected:
    int interruptsEnabled_;

private:
    WinRec_tag* window_;
    int exceptions_;
};

namespace Tavrin::System {

// Root of everything the host throws.
class IException : public std::exception {};

// The user's interrupt. Callers also throw it themselves when a figure vanishes under a movie.
class InterruptException : public IException {
public:
    const char* what() const noexcept override;
};

// Handed on to outer callbacks after a debugger quit; this host has no debugger.
class DebuggerQuitException : public IException {
public:
    const char* what() const noexcept override;
};

// Guard around code that runs user code.
class MacroCleanup : public _utCleanupControl {
public:
    void RestoreSignals();  // puts the interrupt-enabled state back; may be called more than once
};

}  // namespace Tavrin::System

namespace Tavrin {

// Every error with identifier and text.
class QException : public System::IException {
public:
    QException(std::string identifier, std::string text, int number = 0);

    const char* identifier() const noexcept;  // text with colons, may be empty
    const char* what() const noexcept override;
    int number() const noexcept;  // 0 unless it is one of the numbered standard errors

    // Prints the text on the console and, with a non-empty identifier, the text of the last error below it.
    // Prints nothing while the error mode is not 1.
    static void PrintErrorMessage(const char* identifier, const char* format, ...)
        __attribute__((format(printf, 2, 3)));

private:
    std::string identifier_;
    std::string text_;
    int number_;
};

}  // namespace Tavrin
