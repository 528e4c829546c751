// The exit sequence of the registered shutdown objects.
#include "platform/core/shutdown.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace {
// Never destroyed, because objects that end late in program exit still remove themselves from it.
std::vector<ShutdownObject*>& participants() {
    static auto& all = *new std::vector<ShutdownObject*>;
    return all;
}

// Compares pointers without following them, so it can be asked about an object that is already
// gone.
bool takesPart(ShutdownObject* object) {
    return std::find(participants().begin(), participants().end(), object) != participants().end();
}

bool exitRequested = false;
// Marks an exit as requested while it lives and then restores the earlier value, so a nested
// request does not clear the outer one.
struct ExitRequest {
    ~ExitRequest() { exitRequested = wasRequested; }
    const bool wasRequested = std::exchange(exitRequested, true);
};
}  // namespace

ShutdownObject::ShutdownObject(const char* name) : name_(name ? name : "") {}
ShutdownObject::~ShutdownObject() { std::erase(participants(), this); }
bool ShutdownObject::isOkToExit() { return true; }
bool ShutdownObject::okToTerminate() { return true; }
void ShutdownObject::preTerminate() {}
void ShutdownObject::terminate() {}

void ShutdownRegistry::registerObject(ShutdownObject* object) {
    if (object && !takesPart(object)) participants().push_back(object);
}

bool ShutdownRegistry::isExitRequested() { return exitRequested; }

bool ShutdownRegistry::requestExit() {
    const ExitRequest request;
    // Iterates over a copy: closing things may remove participants, which are then skipped.
    const std::vector<ShutdownObject*> asked = participants();
    // Both rounds of questions come before preTerminate, so a refusal leaves each object
    // unterminated.
    for (ShutdownObject* object : asked)
        if (takesPart(object) && !object->isOkToExit()) return false;
    for (ShutdownObject* object : asked)
        if (takesPart(object) && !object->okToTerminate()) return false;
    for (ShutdownObject* object : asked)
        if (takesPart(object)) object->preTerminate();
    // Goes backwards through the live list, last registered first. An object still listed after
    // terminate is deleted, and its destructor takes it off the list, which lets the loop end.
    while (!participants().empty()) {
        ShutdownObject* last = participants().back();
        last->terminate();
        if (takesPart(last)) delete last;
    }
    return true;
}
