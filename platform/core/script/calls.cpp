// Calls by name, function handles, and the nesting limit of user code.
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "platform/core/exceptions.h"
#include "platform/core/script/calls.h"
#include "platform/core/script/function_handles.h"
#include "platform/core/script/interpreter.h"
#include "platform/core/script/lexer.h"
#include "platform/core/services.h"
#include "platform/core/stack_guard.h"
#include "platform/core/utilities.h"

namespace script {
namespace {

// The user's limit is clamped to this range. Below the minimum, not even the command that resets it could run.
constexpr int lowestLimit = 10, highestLimit = 400;
int level = 0;

// Both hooks are null until inSetMethodHooks is called. Until then callSymbol treats a name that
// is neither a function nor a script file as undefined.
bool (*hasMethod)(const dqArray_tag*, const char*) = nullptr;
bool (*callMethod)(const char*, int, dqArray_tag**, int, dqArray_tag**) = nullptr;

// Passes the arguments to `call` as C arrays and appends its results to `out`.
template <class Call>
void withArrays(Values& arguments, int wanted, Values& out, Call call) {
    // There is room for one result even when none is wanted. The extra input stays null and gives
    // `inputs` an element even without arguments.
    std::vector<dqArray_tag*> inputs(arguments.size() + 1), outputs(std::max(wanted, 1));
    for (size_t i = 0; i < arguments.size(); ++i) inputs[i] = arguments[i].get();
    call(outputs.data(), int(arguments.size()), inputs.data());
    for (dqArray_tag* output : outputs) {
        if (!output) break;
        out.emplace_back(output);
    }
    utInterruptState::ThrowUserInterruptIfEnabled();
}

bool callScriptFile(const std::string& name, Scope* scope, const Values& arguments) {
    const char* path = mdFindFirstFileName((name + ".q").c_str());
    if (!path) return false;
    // Checked after the search, so that a name with arguments but no script file can still turn
    // out to be a method.
    if (!arguments.empty())
        dqErrorMsgIdAndTxt("ZEVRA:args:TooManyInputs", "The script %s takes no arguments.", name.c_str());
    runFile(path, scope);
    return true;
}

// --- function handles

struct Function {
    // Counts the arrays that hold this function, through retain and release below. The release
    // that brings it back to 0 deletes the function.
    int references = 0;
    std::string text;
    Symbol* symbol = nullptr;  // of @name; the rest is for @(a, b) expression
    ScriptPtr script;          // owns the tree
    const Node* tree = nullptr;
    std::vector<std::pair<Symbol*, Value>> captured;
};

Function* functionOf(const void* element) { return static_cast<Function*>(const_cast<void*>(element)); }

bool sameFunction(const void* a, const void* b) {
    const Function &x = *functionOf(a), &y = *functionOf(b);
    return x.text == y.text && std::equal(x.captured.begin(), x.captured.end(), y.captured.begin(), y.captured.end(),
                                          [](const auto& p, const auto& q) {
                                              return p.first == q.first &&
                                                     dqAreMatricesEqualNanOptional(p.second.get(), q.second.get(), 1);
                                          });
}

// The address of this table also marks the handles made here: callHandle and inIsFunctionHandle
// compare it before they treat an element as a Function.
constexpr dqElementOps functionOps = {
    .className = "function handle",
    .subclassName = nullptr,
    .retain = [](void* element) { ++functionOf(element)->references; },
    .release =
        [](void* element) {
            if (--functionOf(element)->references == 0) delete functionOf(element);
        },
    .equal = sameFunction,
    .text = [](const void* element) { return functionOf(element)->text; },
    .toDouble = nullptr,
};

Value wrap(std::unique_ptr<Function> function) {
    Value array(dqMakeObjects(1, 1, dqFUNCTION, &functionOps));
    dqPutObject(array.get(), 0, function.release());
    return array;
}

}  // namespace

CallLevel::CallLevel() {
    // The limit is read anew at each level; 5 counts as 10 and 1000 as 400. The level is raised
    // after the check, because a constructor that throws gets no destructor call to lower it
    // again.
    if (level >= std::clamp(inGetMaxFrameCount(), lowestLimit, highestLimit) || stackIsLow())
        dqErrorMsgIdAndTxt("ZEVRA:RecursionLimit",
                           "Calls are nested too deeply (%d levels): does something call itself?", level);
    ++level;
}
CallLevel::~CallLevel() { --level; }

bool isRunning() { return level > 0; }

static uint64_t commands = 0;
uint64_t commandCount() { return commands; }

void undefined(const char* name) {
    dqErrorMsgIdAndTxt("ZEVRA:UndefinedFunction", "Undefined function or variable '%s'.", name);
}

// Looks for the name in a fixed order: a function of the symbol, a script file, then a method for
// the first argument. A script file adds nothing to `out`. Each call counts as a command, even one
// that fails.
void callSymbol(Symbol& symbol, Scope* scope, Values& arguments, int wanted, Values& out) {
    ++commands;
    if (symbol.function)
        return withArrays(arguments, wanted, out, [&](dqArray_tag** outputs, int count, dqArray_tag** inputs) {
            dqCallGateway(symbol.function, wanted, outputs, count, inputs);
        });
    if (callScriptFile(symbol.name, scope, arguments)) return;
    if (arguments.empty() || !hasMethod || !hasMethod(arguments[0].get(), symbol.name.c_str()))
        undefined(symbol.name.c_str());
    // Methods take their level here; a script file takes its own in runText, and functions called
    // through the gateway take none.
    CallLevel deeper;
    withArrays(arguments, wanted, out, [&](dqArray_tag** outputs, int count, dqArray_tag** inputs) {
        if (!callMethod(symbol.name.c_str(), wanted, outputs, count, inputs)) undefined(symbol.name.c_str());
    });
}

void callHandle(const dqArray_tag* handle, Values& arguments, int wanted, Values& out) {
    if (!dqIs(handle, dqFUNCTION) || dqElementOpsOf(handle) != &functionOps || !dqObjectAt(handle, 0))
        dqErrorMsgIdAndTxt("ZEVRA:NotAFunction", "A %s cannot be called.", dqClassNameOf(handle));
    // The called code may overwrite the variable that holds this handle. The extra copy keeps the
    // function, its tree and its captured values alive until the call is over.
    Value alive = Value::copyOf(handle);
    const Function& function = *functionOf(dqObjectAt(handle, 0));
    CallLevel deeper;
    if (function.symbol) return callSymbol(*function.symbol, nullptr, arguments, wanted, out);
    const std::vector<Symbol*>& names = function.tree->names;
    if (arguments.size() > names.size()) dqErrMsg(StandardError::tooManyInputs);
    Scope scope;
    scope.variables.reserve(names.size() + function.captured.size());
    // Fewer arguments than parameters are accepted, and the remaining names get no variable. The
    // values are moved out of the caller's list.
    for (size_t i = 0; i < arguments.size(); ++i) scope.variables.emplace_back(names[i], std::move(arguments[i]));
    for (const auto& [name, value] : function.captured) scope.variables.emplace_back(name, Value::copyOf(value.get()));
    Walker(*function.script, &scope).evaluateAll(*function.tree->parts[0], wanted, out);
}

// The symbol is not looked up here but at each call, so a handle can be made before its function
// exists. It keeps a pointer, so the symbol must outlive the handle.
Value makeNamedHandle(Symbol& symbol) {
    auto function = std::make_unique<Function>();
    function->text = "@" + symbol.name;
    function->symbol = &symbol;
    return wrap(std::move(function));
}

Value makeTextHandle(const Script& script, const Node& node, Scope* scope) {
    auto function = std::make_unique<Function>();
    function->text = node.text;
    function->script = script.shared_from_this();
    function->tree = &node;
    // Captures the values of this moment: after a = 2, f = @(x) x + a and a = 5, f(1) still gives
    // 3. A name without a variable is left to be resolved when the handle is called.
    for (Symbol* name : node.uses)
        if (Value* variable = findVariable(scope, *name))
            function->captured.emplace_back(name, Value::copyOf(variable->get()));
    return wrap(std::move(function));
}

Value parseFunctionHandle(const std::string& text, Scope* scope) {
    const ScriptPtr script = parseExpression(text, "function handle");
    // Checked before evaluating: with one of these two kinds at the root, evaluation makes a
    // handle and calls nothing. A text such as 'f(3)' is refused.
    if (script->block->kind != NodeKind::functionName && script->block->kind != NodeKind::functionText)
        dqErrorMsgIdAndTxt("ZEVRA:NotAFunction", "'%s' is no function handle.", text.c_str());
    return Walker(*script, scope).evaluate(*script->block);
}

// Parses the whole text first, so a syntax error on the last line keeps the first from running.
// Such an error is recorded as the last error before it is passed on.
void runText(std::string_view text, std::string_view name, Scope* scope) {
    ScriptPtr script;
    try {
        script = parseScript(text, name);
    } catch (const SyntaxError& error) {
        dqSetLastErrIdAndMsg(error.identifier(), error.what());
        throw;
    }
    CallLevel deeper;
    Walker(*script, scope).run(*script->block);
}

std::string readFile(const char* path) {
    std::ifstream file(path, std::ios::binary);
    std::stringstream text;
    // A directory can be opened as a stream on some platforms, hence its own test. Inserting an
    // empty file sets the fail bit because no character arrives; the peek tells that case from a
    // real failure, and the result is an empty string.
    if (!file || std::filesystem::is_directory(path) ||
        !(text << file.rdbuf() || file.peek() == std::ifstream::traits_type::eof()))
        dqErrorMsgIdAndTxt("ZEVRA:CannotReadFile", "The file '%s' cannot be read.", path);
    return text.str();
}

// The file is closed before it runs, since each level of a recursion would hold another one open.
void runFile(const char* path, Scope* scope) { runText(readFile(path), path, scope); }

}  // namespace script

// Set both or neither: callSymbol tests `has` for null, but not `call`.
void inSetMethodHooks(bool (*has)(const dqArray_tag*, const char*),
                      bool (*call)(const char*, int, dqArray_tag**, int, dqArray_tag**)) {
    script::hasMethod = has;
    script::callMethod = call;
}

bool inIsFunctionHandle(const dqArray_tag* value) {
    return dqElementOpsOf(value) == &script::functionOps && dqCount(value) == 1 && dqObjectAt(value, 0);
}

std::string inFunctionHandleText(const dqArray_tag* handle) { return script::functionOf(dqObjectAt(handle, 0))->text; }

dqArray_tag* inCapturedValues(const dqArray_tag* handle) {
    dqArray_tag* captured = dqMakeStruct(1, 1, 0, nullptr);
    for (const auto& [symbol, value] : script::functionOf(dqObjectAt(handle, 0))->captured)
        dqPutInField(captured, 0, symbol->name.c_str(), dqCreateSharedCopy(value.get()));
    return captured;
}

// Turns the fields into variables of a temporary scope, from which the parsed handle captures
// those that its text uses. It takes copies, so the scope may end here. The caller owns the
// result.
dqArray_tag* inRebuildFunctionHandle(const std::string& text, const dqArray_tag* captured) {
    using namespace script;
    Scope scope;
    for (int k = 0; k < dqFieldCount(captured); ++k) {
        const char* name = dqFieldNameAt(captured, k);
        scope.variables.emplace_back(&symbolFor(name), Value::copyOf(dqFieldAt(captured, 0, name)));
    }
    return parseFunctionHandle(text, &scope).give();
}
