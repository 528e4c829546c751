/*
 * Composes the texts of the dictionary's exceptions, collects exceptions by pointer, and defines
 * the two client objects. A collector owns what is added to it until it is cleared or the last
 * error is taken out, which passes ownership to the caller.
 */
#include "platform/objects/dictionary/errors.h"

#include <utility>

namespace {

std::string quoted(const char* before, const char* word, const char* after) {
    // A null word is shown as empty quotes, since building a std::string from null is undefined.
    return std::string(before) + "'" + (word ? word : "") + "'" + after;
}

std::string ofClass(const char* what, const char* property, const char* className) {
    return quoted(what, property, " of class ") + quoted("", className, ".");
}

}  // namespace

Exception::Exception(std::string text) : text_(std::move(text)) {}
Exception::~Exception() = default;

const char* Exception::getTempStaticMessage() const {
    // One string serves all exceptions, so the next call overwrites the text. It is never deleted
    // and stays readable during process exit.
    static auto* last = new std::string;
    *last = text_;
    return last->c_str();
}

ErrorIdException::ErrorIdException(std::string id, std::string text) : Exception(std::move(text)), id_(std::move(id)) {}
const char* ErrorIdException::getId() const { return id_.c_str(); }

InvalidPropertyException::InvalidPropertyException(const char* property, const char* className)
    : Exception(ofClass("Invalid property ", property, className)) {}
// Uses the inherited constructor that takes a finished text; a handler for
// InvalidPropertyException* catches this one too.
AmbiguousPropertyException::AmbiguousPropertyException(const char* property, const char* className)
    : InvalidPropertyException(ofClass("Ambiguous property ", property, className)) {}
InvalidEnumValueException::InvalidEnumValueException(const char* word)
    : Exception(quoted("Invalid value ", word, ".")) {}
AmbiguousEnumValueException::AmbiguousEnumValueException(const char* word)
    : Exception(quoted("Ambiguous value ", word, ".")) {}

void QBErrorStatus::clear() {
    for (Exception* e : errors_) delete e;
    errors_.clear();
}

void QBErrorStatus::add(Exception* e) {
    if (e) errors_.push_back(e);
}

Exception* QBErrorStatus::getLastError() const { return errors_.empty() ? nullptr : errors_.back(); }

const char* QBErrorStatus::getLastMessage() const {
    return errors_.empty() ? nullptr : errors_.back()->getTempStaticMessage();
}

Exception* QBErrorStatus::takeLastError() {
    Exception* last = getLastError();
    if (last) errors_.pop_back();
    return last;
}

// Constant initialization makes both clients usable from static initializers in other files.
constinit QBDatabaseClient QBDatabaseClient::internalClient_(false);
constinit QBDatabaseClient QBDatabaseClient::externalClient_(true);
