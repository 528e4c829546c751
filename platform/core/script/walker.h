// Runs trees. What a name or a function handle does when it is called is in calls.cpp.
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
    // What a call or an index gives: `wanted` outputs, or those elements that c{...} or s.f has. Wanted 0 is
    // a statement, which has no use for a value but prints one.
    void evaluateAll(const Node& node, int wanted, Values& out);

private:
    struct Indexed {  // what `end` refers to
        const dqArray_tag* array;
        int position, count;
    };

    void runStatement(const Node& node);
    void assign(const Node& node);  // this one and the next: assignment.cpp
    void assignTo(const Node& target, Value value);
    void loopOver(const Node& node);
    void attempt(const Node& node);
    void print(const Node& expression, const Values& values);

    Value binary(const Node& node);
    Value matrix(const Node& node);
    Value cell(const Node& node);
    Value range(const Node& node);
    Value lastIndex();
    void call(const Node& node, int wanted, Values& out);
    Values arguments(const Node& node);
    Values subscripts(const Node& node, const dqArray_tag* indexed);  // `end` has a meaning there
    Values list(const Node& node, int* position);
    // The node's value without a copy when evaluating it cannot run user code, else what `keep` then holds.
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
