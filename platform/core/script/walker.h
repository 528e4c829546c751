// Executes syntax trees. See calls.cpp for calls of names and function handles.
#pragma once

#include <vector>

#include "platform/core/script/tree.h"

namespace script {

using Values = std::vector<Value>;

// Variables of one call of a function handle. A null scope is the base workspace, whose variables live in the
// symbols.
struct Scope {
    std::vector<std::pair<Symbol*, Value>> variables;
};

Value* findVariable(Scope* scope,
                    Symbol& symbol);  // null when it has no value; valid until the next new variable
Value& makeVariable(Scope* scope, Symbol& symbol);

class Walker {
public:
    Walker(const Script& script, Scope* scope) : script_(script), scope_(scope) {}
    void run(const Node& block);
    Value evaluate(const Node& node);  // exactly one value
    // Evaluates a call to `wanted` outputs, or c{...} and s.f to all their elements. `wanted` is 0 for a statement,
    // which needs no value but prints one that is returned.
    void evaluateAll(const Node& node, int wanted, Values& out);

private:
    struct Indexed {  // what `end` refers to
        const dqArray_tag* array;
        int position, count;
    };

    void runStatement(const Node& node);
    void assign(const Node& node);  // this and assignTo are in assignment.cpp
    void assignTo(const Node& target, Value value);
    void loopOver(const Node& node);
    void attempt(const Node& node);
    void print(const Node& expression, const Values& values);

    Value binary(const Node& node);
    // Calls `add` with each row and its values. An error names the line of its row, as a table may fill many.
    template <class Add>
    void evaluateRows(const Node& node, Add add);
    void noteRow(const Node& row);
    Value matrix(const Node& node, Symbol* target);  // target: the variable that the result is for, or null
    Value cell(const Node& node);
    Value range(const Node& node);
    Value lastIndex();
    void call(const Node& node, int wanted, Values& out);
    Values arguments(const Node& node);
    Values subscripts(const Node& node, const dqArray_tag* indexed);  // `end` has a meaning there
    Values list(const Node& node, int* position);
    // Returns a constant or variable without copying it; evaluates any other node into `keep`.
    const dqArray_tag* borrow(const Node& node, Value& keep);
    bool isQuiet(const Node& node);

    const Script& script_;
    Scope* scope_;
    Indexed indexed_{};
};

// --- calls

void callSymbol(Symbol& symbol, Scope* scope, Values& arguments, int wanted, Values& out);
void callHandle(const dqArray_tag* handle, Values& arguments, int wanted, Values& out);
Value makeNamedHandle(Symbol& symbol);
Value makeTextHandle(const Script& script, const Node& node, Scope* scope);
[[noreturn]] void undefined(const char* name);

}  // namespace script
