// Data files: assignments of literal values in the script language. What is no literal is refused before
// anything runs.
#include <algorithm>
#include <fstream>
#include <sstream>

#include "platform/core/exceptions.h"
#include "platform/core/script/walker.h"
#include "platform/core/services.h"

struct vltFile {
    script::ScriptPtr script;  // null after a syntax error
    size_t next = 0;
};

namespace {

using namespace script;

constexpr const char* constantNames[] = {"Inf", "NaN", "pi", "true", "false"};
// Each name here is a function that a data file can run when it is loaded, so add none that does
// more than build a value.
constexpr const char* functionNames[] = {"struct", "reshape", "double", "single", "int8",   "uint8",  "int16",
                                         "uint16", "int32",   "uint32", "int64",  "uint64", "logical"};

template <size_t N>
bool isOneOf(const Symbol& symbol, const char* const (&names)[N]) {
    return std::find(names, names + N, symbol.name) != names + N;
}

// Accepts a tree if each node in it is of a listed kind; a node kind added later is refused until
// it is listed. -[1 pi] passes as negate, matrix, number and name, while [1 sin(2)] fails at the
// call.
bool isLiteral(const Node& node) {
    size_t firstPart = 0;
    switch (node.kind) {
        case NodeKind::number:
        case NodeKind::text:
            return true;
        case NodeKind::name:
            return isOneOf(*node.symbol, constantNames);
        case NodeKind::call:
            // The first part is the called name. It is checked here and left out of the recursion
            // below, which would refuse `struct` because it is no constant.
            if (node.parts[0]->kind != NodeKind::name || !isOneOf(*node.parts[0]->symbol, functionNames)) return false;
            firstPart = 1;
            break;
        case NodeKind::negate:
        case NodeKind::matrix:
        case NodeKind::cell:
        case NodeKind::block:
            break;
        default:
            return false;
    }
    return std::all_of(node.parts.begin() + firstPart, node.parts.end(),
                       [](const NodePtr& part) { return isLiteral(*part); });
}

// The value is the first part and the target the second. Exactly one target is allowed, and it
// must be a plain name, so x(2) = 1 is refused.
bool isLiteralAssignment(const Node& node) {
    return node.kind == NodeKind::assign && node.parts.size() == 2 && node.parts[1]->kind == NodeKind::name &&
           isLiteral(*node.parts[0]);
}

}  // namespace

vltFile* vltOpen(const char* path, const char* mode) {
    if (!path || !mode || std::string_view(mode) != "r") return nullptr;
    std::ifstream stream(path, std::ios::binary);
    std::stringstream text;
    if (!stream || !(text << stream.rdbuf())) return nullptr;
    auto file = std::make_unique<vltFile>();
    try {
        file->script = parseScript(text.str(), path);
    } catch (const Tavrin::QException&) {
    }
    return file.release();
}

// Returns null both at the end and for a statement that fails. After a failed evaluation the next
// call goes on with the following statement, but a statement that is no literal assignment ends
// the reading for good.
dqArray_tag* vltGetNextVariable(vltFile* file) {
    if (!file || !file->script || file->next >= file->script->block->parts.size()) return nullptr;
    const Node& statement = *file->script->block->parts[file->next++];
    if (!isLiteralAssignment(statement)) {
        file->script = nullptr;
        return nullptr;
    }
    try {
        Scope nothing;  // a user's variable named `struct` has no say here
        return Walker(*file->script, &nothing).evaluate(*statement.parts[0]).give();
    } catch (const Tavrin::QException&) {
        return nullptr;
    }
}

void vltClose(vltFile* file) { delete file; }
