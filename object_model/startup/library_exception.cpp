/*
 * Carries a formatted catalogue message as a C++ exception and, through a translator installed
 * during static initialisation, turns one that escapes a command into a host error.
 */
#include "include/library_exception.h"

#include <cstdarg>
#include <cstring>
#include <memory>

#include "platform/core/core.h"

namespace qv {
namespace {

// Turns a CQVException that leaves a command into a host error.
void raiseAsHostError() {
    try {
        // Rethrown to find out its type; other types pass on through.
        throw;
    } catch (const CQVException* thrown) {
        // Thrown by pointer, so it must be deleted here.
        std::unique_ptr<const CQVException> owner(thrown);
        dqErrorMsgIdAndTxt("ZEVRA:Plexiview:qvError", "%s", thrown->what());
    }
}
const bool isInstalled = (dqAddExceptionTranslator(raiseAsHostError), true);

}  // namespace

CQVException::CQVException(int identifier, ...) : identifier_(identifier) {
    va_list arguments;
    va_start(arguments, identifier);
    ut_vsprintm(message_, sizeof message_, identifier, arguments);
    va_end(arguments);
}
CQVException::~CQVException() = default;

const char* CQVException::what() const {
    // Shared by all exceptions: the next call overwrites the text.
    static char shown[longest];
    return std::strcpy(shown, message_);
}

}  // namespace qv
