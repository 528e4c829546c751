// The host's exceptions and the clean-up guards.
#include "platform/core/exceptions.h"

#include <cstring>
#include <utility>

#include "platform/core/error_advice.h"
#include "platform/core/errors.h"
#include "platform/core/format_text.h"
#include "platform/core/utilities.h"

namespace {
WinRec_tag* (*getWindow)() = nullptr;
void (*setWindow)(WinRec_tag*) = nullptr;
}  // namespace

void utSetWindowStateHooks(WinRec_tag* (*get)(), void (*set)(WinRec_tag*)) {
    getWindow = get;
    setWindow = set;
}

_utCleanupControl::_utCleanupControl()
    : interruptsEnabled_(utIsInterruptEnabled()),
      window_(getWindow ? getWindow() : nullptr),
      exceptions_(std::uncaught_exceptions()) {}

_utCleanupControl::~_utCleanupControl() {
    if (std::uncaught_exceptions() <= exceptions_) return;
    utSetInterruptEnabled(interruptsEnabled_);
    RestoreWM();
}

void _utCleanupControl::RestoreWM() {
    if (setWindow) setWindow(window_);
}

namespace Tavrin::System {

const char* InterruptException::what() const noexcept { return "Interrupted by the user"; }
const char* DebuggerQuitException::what() const noexcept { return "The debugger was quit"; }

void MacroCleanup::RestoreSignals() { utSetInterruptEnabled(interruptsEnabled_); }

}  // namespace Tavrin::System

namespace Tavrin {

QException::QException(std::string identifier, std::string text, int number)
    : identifier_(std::move(identifier)), text_(std::move(text)), number_(number) {}

const char* QException::identifier() const noexcept { return identifier_.c_str(); }
const char* QException::what() const noexcept { return text_.c_str(); }
int QException::number() const noexcept { return number_; }

void QException::PrintErrorMessage(const char* identifier, const char* format, ...) {
    const int mode = dqSetErrorMode(1);
    dqSetErrorMode(mode);
    if (mode != 1) return;
    CORE_FORMAT_TEXT(text, format);
    utPrintError("%s\n", text.c_str());
    if (identifier && *identifier) utPrintError("%s\n", dqReportOf(dqGetLastErrMsg()).c_str());
}

}  // namespace Tavrin
