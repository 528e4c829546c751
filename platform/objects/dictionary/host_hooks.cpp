// The hooks that the object systems install in the host when this layer is loaded: an exception translator, method
// calls on object values, and two built-in functions.
#include <cstring>
#include <memory>

#include "platform/core/errors.h"
#include "platform/core/script/interpreter.h"
#include "platform/objects/class_objects.h"
#include "platform/objects/dictionary.h"
#include "platform/objects/dictionary/handle_values.h"

namespace {

// Must be called while an exception is being handled, because the bare throw raises it again to
// find its type. Types other than Exception* leave this function untouched.
void translateException() {
    try {
        throw;
    } catch (Exception* e) {
        const std::unique_ptr<Exception> owned(e);
        const auto* withId = dynamic_cast<ErrorIdException*>(e);
        dqErrorMsgIdAndTxt(withId ? withId->getId() : "", "%s", e->getTempStaticMessage());
    }
}

// The dictionary is asked before the class objects, in the same order as in callMethod, so the
// system that answers here is also the first to get the call.
bool hasMethod(const dqArray_tag* value, const char* name) {
    return qbValueHasMethod(value, name) || omHasMethod(value, name);
}

bool callMethod(const char* name, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    return qbCallValueMethod(name, nlhs, plhs, nrhs, prhs) || omCallMethod(name, nlhs, plhs, nrhs, prhs);
}

void builtin(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    if (nrhs < 2) dqErrMsg(StandardError::notEnoughInputs);
    const std::string name = textOf(prhs[0]);
    if (name != "handle")
        dqErrorMsgIdAndTxt("ZEVRA:UndefinedFunction", "Undefined function or variable '%s'.", name.c_str());
    // The temporary string lives until the end of the full expression, so the pointer stays valid
    // during the call.
    plhs[0] = qbToHandleArray(prhs[1], nrhs > 2 ? textOf(prhs[2]).c_str() : nullptr);
}

void isqvhandle(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    if (nrhs < 1) dqErrMsg(StandardError::notEnoughInputs);
    // The result is ignored on purpose: if no method answered, plhs[0] is still null and the next
    // line supplies false. This needs plhs[0] to be null on entry.
    omCallMethod("isqvhandle", nlhs, plhs, nrhs, prhs);
    if (!plhs[0]) plhs[0] = dqCreateLogicalScalar(false);  // other values, and deleted objects
}

// Only the side effects of this initialiser matter; it runs when the library's static objects are
// set up.
[[maybe_unused]] const bool installed = [] {
    dqAddExceptionTranslator(translateException);
    inSetMethodHooks(hasMethod, callMethod);
    inRegisterFunction("builtin", builtin);
    inRegisterFunction("isqvhandle", isqvhandle);
    return true;
}();

}  // namespace
