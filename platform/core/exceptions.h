// Errors of the host, and the guards that restore its state when one is thrown. Errors are thrown by value and caught
// by const reference; raise them with the functions in errors.h.
#pragma once

#include <exception>
#include <string>

struct WinRec_tag;

// The window layer installs its current-window functions here; `set` must accept a window that was destroyed.
void utSetWindowStateHooks(WinRec_tag* (*get)(), void (*set)(WinRec_tag*));

// Saves the interrupt-enabled state and the current window. The destructor restores both during stack unwinding, and
// does nothing otherwise.
class _utCleanupControl {
public:
    _utCleanupControl();
    ~_utCleanupControl();
    _utCleanupControl(const _utCleanupControl&) = delete;
    _utCleanupControl& operator=(const _utCleanupControl&) = delete;

    void RestoreWM();  // restores the current window

protected:
    int interruptsEnabled_;

private:
    WinRec_tag* window_;
    int exceptions_;
};

namespace Tavrin::System {

// Base class of everything the host throws.
class IException : public std::exception {};

// The user's interrupt. Callers also throw it themselves when a figure is deleted while a movie plays.
class InterruptException : public IException {
public:
    const char* what() const noexcept override;
};

// Ends all running scripts and callbacks; see inSetQuitting.
class DebuggerQuitException : public IException {
public:
    const char* what() const noexcept override;
};

// Guard around code that runs user code.
class MacroCleanup : public _utCleanupControl {
public:
    void RestoreSignals();  // restores the interrupt-enabled state; may be called more than once
};

}  // namespace Tavrin::System

namespace Tavrin {

// An error with an identifier and a text.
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
