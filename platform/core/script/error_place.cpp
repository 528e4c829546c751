/*
 * Remembers the script file and line of the exception being handled. The first place noted for an
 * exception stays while it passes outward, and errorPlace returns it only while that same
 * exception is current.
 */
#include "platform/core/script/error_place.h"

#include <algorithm>
#include <exception>

#include "platform/core/script/tree.h"

namespace script {
namespace {

// Holding the exception keeps its object alive, so a later exception cannot get the same address
// and be taken for this one.
std::exception_ptr notedError;
std::string notedPlace;

}  // namespace

void noteErrorPlace(const Script& script, const Node& node) {
    if (!script.name.ends_with(".q") || notedError == std::current_exception()) return;
    notedError = std::current_exception();
    const auto linesBefore = std::ranges::count(std::string_view(script.text).substr(0, node.start), '\n');
    notedPlace = script.name + ", line " + std::to_string(linesBefore + 1);
}

std::string errorPlace() { return notedError == std::current_exception() ? notedPlace : ""; }

}  // namespace script
