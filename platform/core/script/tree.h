// The syntax tree that the parser builds and the walker runs, and the symbols that its names refer to.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/core/arrays/arrays.h"
#include "platform/core/script/value.h"

namespace script {

// One entry for each name that a script has mentioned. Variables of the base workspace and commands are stored in the
// entry, so a name needs no look-up at run time. Entries are never removed.
struct Symbol {
    std::string name;
    Value variable;  // of the base workspace
    dqGateway function = nullptr;
};
Symbol& symbolFor(std::string_view name);

enum class NodeKind {
    // expressions
    number,
    text,
    name,
    colon,
    end,
    negate,
    negation,
    binary,
    both,
    either,
    range,
    matrix,
    cell,
    call,
    cellIndex,
    field,
    functionName,
    functionText,
    // statements
    evaluate,
    assign,
    command,
    loopOver,
    loopWhile,
    choose,
    attempt,
    block
};

enum class Operator { add, subtract, multiply, divide, power, equal, notEqual, less, lessEqual, greater, greaterEqual };

struct Node;
using NodePtr = std::unique_ptr<Node>;

// One record for all kinds; `parts` holds
//   binary, both, either: two sides            range: start, end, or start, step, end
//   matrix, cell: rows, as blocks of elements  call, cellIndex: what is indexed, then the arguments
//   field: the struct; `text` the field        command: the words, as texts
//   assign: the value, then the targets        attempt: body, handler; `symbol` the error
//   loopOver: values, body; `symbol` variable  choose: condition, block, condition, block, ... [block]
//   functionText: the expression; `names` its parameters, `uses` the other names that it reads, `text` its source
struct Node {
    NodeKind kind;
    Operator op = Operator::add;
    bool printed = false;       // statement without semicolon
    size_t start = 0, end = 0;  // of a statement, in the script's text; a row has a start
    double number = 0;
    Symbol* symbol = nullptr;
    std::string text;
    std::vector<NodePtr> parts;
    std::vector<Symbol*> names, uses;
    Value value;    // of a constant, made once
    int depth = 1;  // of the tree below; limited, because walking it takes stack
};

// The tree of one text. Function handles made from it keep it alive.
struct Script : std::enable_shared_from_this<Script> {
    std::string name;
    std::string text;
    NodePtr block;
};
using ScriptPtr = std::shared_ptr<const Script>;

// Raises "ZEVRA:SyntaxError" with name, line and column. `expression`: a single expression instead of
// statements.
ScriptPtr parseScript(std::string_view text, std::string_view name);
ScriptPtr parseExpression(std::string_view text, std::string_view name);

}  // namespace script
