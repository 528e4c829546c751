// The interpreter's entry points.
#include "platform/core/script/interpreter.h"

#include <algorithm>

#include "platform/core/exceptions.h"
#include "platform/core/script/calls.h"
#include "platform/core/script/lexer.h"

using namespace script;

namespace {

struct State {
    int echo = 0;
    int frameLimit = 400;
    unsigned graphicsStatus = 0;
    int inputRequester = 0;
    bool quitting = false;
} state;

// Copies a call's inputs into Values, which are released even when the call throws. A null entry
// becomes an empty 0x0 double; a count of zero or less gives no values.
Values copies(int count, dqArray_tag** arrays) {
    Values values;
    values.reserve(std::max(count, 0));
    for (int i = 0; i < count; ++i)
        values.push_back(arrays[i] ? Value::copyOf(arrays[i]) : Value(dqCreateDoubleMatrix(0, 0, 0)));
    return values;
}

// plhs has room for one output even when nlhs is 0, so a first result is still handed over then.
// With nlhs 3 and two results, plhs[2] becomes null. Results beyond the room stay owned by
// `results`.
void giveOutputs(Values& results, int nlhs, dqArray_tag** plhs) {
    int room = plhs ? std::max(nlhs, 1) : 0;
    for (int i = 0; i < room; ++i) plhs[i] = i < int(results.size()) ? results[i].give() : nullptr;
}

// Runs f. Returns 0, or 1 after any error, which becomes the last error. Interrupts propagate.
template <class F>
int trapErrors(F f) {
    // The inner handler calls dqThrowHostError while the exception is still being handled; the
    // outer one counts just a QException as failure, and whatever else comes out passes on to the
    // caller. The context belongs to the inner block, so it has ended before either return.
    try {
        try {
            dqContext context(-1);
            f();
        } catch (...) {
            dqThrowHostError();
        }
    } catch (const Tavrin::QException&) {
        return 1;
    }
    return 0;
}

// Calls the function of a callback, given as a handle or a name.
void callFunctionValue(const dqArray_tag* function, Values& arguments) {
    Values results;
    if (!dqIs(function, dqCHAR)) return callHandle(function, arguments, 0, results);
    char* name = dqArrayToString(function);
    Symbol& symbol = symbolFor(name);
    // Freed before the call, because an error thrown by callSymbol would skip a later dqFree.
    dqFree(name);
    callSymbol(symbol, nullptr, arguments, 0, results);
}

}  // namespace

void inCallFcn(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs, const char* name) {
    // Clears the outputs first, so that a caller who catches an error finds nulls and not leftover
    // pointers.
    if (plhs) std::fill_n(plhs, std::max(nlhs, 1), nullptr);
    Values arguments = copies(nrhs, prhs), results;
    CallLevel deeper;
    callSymbol(symbolFor(name), nullptr, arguments, nlhs, results);
    giveOutputs(results, nlhs, plhs);
}

int inCallFcnWithTrap(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs, const char* name) {
    int failed = trapErrors([&] { inCallFcn(nlhs, plhs, nrhs, prhs, name); });
    if (failed && plhs) std::fill_n(plhs, std::max(nlhs, 1), nullptr);
    return failed;
}

int inEvalCmd(const char* command, int trap) {
    auto run = [&] { runText(command ? command : "", "command", nullptr); };
    if (trap) return trapErrors(run);
    run();
    return 0;
}

void inRunCallbackValue(const dqArray_tag* value, const dqArray_tag* handle, const dqArray_tag* eventData) {
    if (dqHoldsNothing(value)) return;
    if (dqIs(value, dqCHAR)) {
        char* text = dqArrayToString(value);
        std::string command = text ? text : "";
        dqFree(text);
        return runText(command, "callback", nullptr);
    }
    Value running = Value::copyOf(value);  // the callback may change the property that holds it
    Values arguments;
    for (const dqArray_tag* given : {handle, eventData})
        arguments.push_back(given ? Value::copyOf(given) : Value(dqCreateDoubleMatrix(0, 0, 0)));
    if (!dqIs(value, dqCELL)) return callFunctionValue(running.get(), arguments);
    // Cell 0 is the function, so further arguments start at 1: {f, 5, 6} runs as f(handle,
    // eventData, 5, 6).
    for (int i = 1; i < dqCount(running.get()); ++i) {
        const dqArray_tag* further = dqCellAt(running.get(), i);
        arguments.push_back(further ? Value::copyOf(further) : Value(dqCreateDoubleMatrix(0, 0, 0)));
    }
    callFunctionValue(dqCellAt(running.get(), 0), arguments);
}

void inRegisterFunction(const char* name, dqGateway f) { symbolFor(name).function = f; }
bool inIsFunction(const char* name) { return symbolFor(name).function; }

std::string inQuoteWord(const char* text) {
    std::string word = "'";
    // Doubles each quote, which readQuoted in the lexer turns back into one: it's becomes 'it''s'.
    // Null gives a pair of quotes, an empty word.
    for (const char* c = text ? text : ""; *c; ++c) word += *c == '\'' ? "''" : std::string(1, *c);
    return word + "'";
}

dqArray_tag* inMakeFunctionHandle(const char* source) { return parseFunctionHandle(source, nullptr).give(); }

void inCallFunctionHandle(const dqArray_tag* f, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    Values arguments = copies(nrhs, prhs), results;
    callHandle(f, arguments, nlhs, results);
    giveOutputs(results, nlhs, plhs);
}

void inRunFile(const char* path) { runFile(path, nullptr); }
void inRunText(const char* text, const char* name) { runText(text, name, nullptr); }

// Any syntax error before the end of the text returns false, so that the prompt stops collecting
// lines. An unclosed quote is such an error, as the lexer reports it at its opening quote.
bool inNeedsMoreInput(const char* text) {
    try {
        parseScript(text, "");
    } catch (const SyntaxError& error) {
        return error.endReached;
    }
    return false;
}

// Errs towards true: a needless true costs one full parse, while a wrong false would keep the
// prompt waiting after the text is complete. For "3, 4];" the bracket count falls to -1, which
// gives true; for "[1, 2]" it returns to 0, which gives false.
bool inMayCompleteInput(const char* line) {
    const std::string_view text(line);
    const auto isInName = [&](size_t at) {
        // The cast keeps std::isalnum defined for bytes above 127. At the start of the line, `at -
        // 1` wraps to the largest size_t, which the size test rejects.
        return at < text.size() && (std::isalnum(uint8_t(text[at])) || text[at] == '_');
    };
    for (size_t at = 0; (at = text.find("end", at)) != text.npos; at += 3)
        if (!isInName(at - 1) && !isInName(at + 3)) return true;  // of a block, whatever else it may be in this line
    const auto isOneOf = [](const Token& token, std::string_view marks) {
        return token.kind == TokenKind::mark && token.text.size() == 1 && marks.find(token.text[0]) != marks.npos;
    };
    Lexer lexer(text, "");
    int open = 0;
    try {
        for (Token token = lexer.next(); token.kind != TokenKind::textEnd; token = lexer.next()) {
            if (isOneOf(token, "([{")) ++open;
            if (isOneOf(token, ")]}") && --open < 0) return true;
        }
    } catch (const SyntaxError&) {
        return true;
    }
    return false;
}

dqArray_tag* inGetVariable(const char* name) { return dqCreateSharedCopy(symbolFor(name).variable.get()); }
void inSetVariable(const char* name, const dqArray_tag* value) {
    symbolFor(name).variable = value ? Value::copyOf(value) : Value();
}

void inEcho(int on) { state.echo = on; }
int inGetEcho() { return state.echo; }
int inGetMaxFrameCount() { return state.frameLimit; }
void inSetMaxFrameCount(int count) { state.frameLimit = count; }
bool inGetFeatureFreeze() { return false; }
unsigned inGetGraphicsStatus() { return state.graphicsStatus; }
void inSetGraphicsStatus(unsigned status) { state.graphicsStatus = status; }
void inSetQuitting(bool on) { state.quitting = on; }
bool inIsDebuggerQuit() { return state.quitting; }
// The flag is not cleared here, so further calls throw too until inSetQuitting(false).
void inThrowIfQuitting() {
    if (state.quitting) throw Tavrin::System::DebuggerQuitException();
}
int mnGetInputRequester() { return state.inputRequester; }
void mnSetInputRequester(int requester) { state.inputRequester = requester; }
