// Raising errors, the last error, and turning foreign exceptions into host errors.
#include "platform/core/errors.h"

#include <algorithm>
#include <iterator>
#include <new>
#include <string_view>
#include <utility>
#include <vector>

#include "platform/core/error_advice.h"
#include "platform/core/exceptions.h"
#include "platform/core/format_text.h"
#include "platform/core/utilities.h"

namespace {

struct StandardErrorText {
    StandardError number;
    const char* identifier;
    const char* text;
};
// One line for each standard error.
constexpr StandardErrorText standardErrors[] = {
    {StandardError::tooManyInputs, "ZEVRA:args:TooManyInputs", "Too many input arguments."},
    {StandardError::notEnoughInputs, "ZEVRA:args:NotEnoughInputs", "Not enough input arguments."},
    {StandardError::tooManyOutputs, "ZEVRA:args:TooManyOutputs", "Too many output arguments."},
    {StandardError::expectedNumericData, "ZEVRA:args:ExpectedNumericData", "Data arguments must be numeric."},
    {StandardError::sizesDisagree, "ZEVRA:args:SizesDisagree", "The sizes of the data arguments do not agree."},
    {StandardError::groupDoesNotPair, "ZEVRA:args:GroupDoesNotPair",
     "The arrays of a data group must have matching sizes."},
    {StandardError::unknownOption, "ZEVRA:args:UnknownOption", "Unknown option."},
    {StandardError::outOfMemory, "ZEVRA:OutOfMemory", "Out of memory. Type HELP MEMORY for your options"},
    {StandardError::expectedFinite, "ZEVRA:args:ExpectedFinite", "Values must be finite."},
    {StandardError::integerOutOfRange, "ZEVRA:args:IntegerOutOfRange", "Integer value out of range."},
};

struct LastError {
    std::string identifier, text, advice;
};
LastError& lastError() {
    static LastError& error = *new LastError;
    return error;
}

std::string adviceOn(std::string_view text) { return text == lastError().text ? lastError().advice : ""; }

[[noreturn]] void raise(std::string identifier, std::string text, int number = 0) {
    lastError() = {identifier, text, {}};
    throw Tavrin::QException(std::move(identifier), std::move(text), number);
}

void (*warningHook)(const char* id, const char* text) = nullptr;
constinit int errorMode = 1;

std::vector<void (*)()>& translators() {
    static auto& all = *new std::vector<void (*)()>;
    return all;
}

}  // namespace

void dqErrorMsgIdAndTxt(const char* id, const char* format, ...) {
    CORE_FORMAT_TEXT(text, format);
    raise(id ? id : "", text);
}

void dqErrMsg(StandardError which) {
    const int number = static_cast<int>(which);
    const auto* known = std::find_if(std::begin(standardErrors), std::end(standardErrors),
                                     [&](const StandardErrorText& error) { return error.number == which; });
    if (known != std::end(standardErrors)) raise(known->identifier, known->text, number);
    raise("ZEVRA:host:Error", "Host error " + std::to_string(number), number);
}

void dqWarningMsgIdAndTxt(const char* id, const char* format, ...) {
    CORE_FORMAT_TEXT(text, format);
    if (warningHook)
        warningHook(id ? id : "", text.c_str());
    else
        utPrintf("Warning: %s\n", text.c_str());
}

void dqSetWarningHook(void (*hook)(const char* id, const char* text)) { warningHook = hook; }

const char* dqGetLastErrMsg() { return lastError().text.c_str(); }
const char* dqGetLastErrId() { return lastError().identifier.c_str(); }

void dqSetLastErrIdAndMsg(const char* id, const char* text) {
    // Copies first: id and text may point into the last error.
    lastError() = LastError{id ? id : "", text ? text : "", adviceOn(text ? text : "")};
}

void dqAdvise(const std::string& advice) {
    if (lastError().advice.empty()) lastError().advice = advice;
}
std::string dqReportOf(const std::string& text) {
    const std::string advice = adviceOn(text);
    return advice.empty() ? text : text + "\n" + advice;
}

int dqSetErrorMode(int mode) { return std::exchange(errorMode, mode); }

void dqAddExceptionTranslator(void (*translate)()) { translators().push_back(translate); }

void dqThrowHostError() {
    for (size_t i = 0; i < translators().size(); ++i) {
        try {
            translators()[i]();
        } catch (const Tavrin::System::IException&) {
            throw;
        } catch (...) {  // this translator does not handle the type
        }
    }
    try {
        throw;
    } catch (const Tavrin::System::IException&) {
        throw;
    } catch (const std::bad_alloc&) {
        dqErrMsg(StandardError::outOfMemory);
    } catch (const std::exception& e) {
        dqErrorMsgIdAndTxt("ZEVRA:host:Unexpected", "%s", e.what());
    } catch (...) {
        dqErrorMsgIdAndTxt("ZEVRA:host:Unexpected", "Unexpected error");
    }
}

void dqCleanupForThrow() {}
