/*
 * Runs a syntax tree directly: run takes the statements of a block in order, runStatement picks
 * the action for each, and evaluate or evaluateAll turns expression nodes into values. evaluate
 * gives exactly one value, while evaluateAll appends zero or more to a list, and the two call each
 * other for nested nodes. A name in an expression is looked up as a variable first and called as a
 * function otherwise. Operands are borrowed without a copy where isQuiet shows that nothing
 * evaluated in between can change them. subscripts keeps indexed_ up to date, from which lastIndex
 * works out the value of `end`.
 */
#include "platform/core/script/walker.h"

#include <algorithm>

#include "platform/core/arrays/element_types.h"
#include "platform/core/exceptions.h"
#include "platform/core/script/arithmetic.h"
#include "platform/core/script/error_place.h"
#include "platform/core/script/indexing.h"
#include "platform/core/script/interpreter.h"
#include "platform/core/services.h"
#include "platform/core/stack_guard.h"
#include "platform/core/utilities.h"

namespace script {

// An entry that holds an empty Value counts as no variable, so the name is then treated as a
// function. Without a scope the value sits in the symbol itself and needs no search.
Value* findVariable(Scope* scope, Symbol& symbol) {
    if (!scope) return symbol.variable ? &symbol.variable : nullptr;
    for (auto& [name, value] : scope->variables)
        if (name == &symbol) return value ? &value : nullptr;
    return nullptr;
}

// A new entry starts empty, and findVariable does not report it until something is assigned.
// Adding an entry may move the others, so the reference must be used before the next variable is
// made.
Value& makeVariable(Scope* scope, Symbol& symbol) {
    if (!scope) return symbol.variable;
    for (auto& [name, value] : scope->variables)
        if (name == &symbol) return value;
    return scope->variables.emplace_back(&symbol, Value()).second;
}

// --- statements

namespace {
void stopWhenAsked() {
    utInterruptState::ThrowUserInterruptIfEnabled();
    inThrowIfQuitting();
}
}  // namespace

void Walker::run(const Node& block) {
    for (const NodePtr& statement : block.parts) {
        // Stands outside the try, so what it throws does not get this statement as its place at
        // this level.
        stopWhenAsked();
        if (inGetEcho())
            utPrintf("%s\n", script_.text.substr(statement->start, statement->end - statement->start).c_str());
        try {
            runStatement(*statement);
        } catch (const Tavrin::QException&) {
            // While an error unwinds through nested blocks, each level reports its own statement,
            // the innermost first.
            noteErrorPlace(script_, *statement);
            throw;
        }
    }
}

void Walker::runStatement(const Node& node) {
    switch (node.kind) {
        case NodeKind::evaluate: {
            // With 0 wanted outputs a call need not return anything; whatever it does return is
            // still collected for printing.
            Values results;
            evaluateAll(*node.parts[0], 0, results);
            if (node.printed) print(*node.parts[0], results);
            break;
        }
        case NodeKind::command: {
            Values words, results;
            for (const NodePtr& word : node.parts) words.push_back(evaluate(*word));
            // The words go straight to the function of that name; unlike in an expression, no
            // variable is looked up here.
            callSymbol(*node.symbol, scope_, words, 0, results);
            if (node.printed) print(node, results);
            break;
        }
        case NodeKind::assign:
            assign(node);
            break;
        case NodeKind::loopOver:
            loopOver(node);
            break;
        case NodeKind::loopWhile:
            // The condition is evaluated again before each pass, so the body ends the loop by
            // changing what it depends on.
            while (isTrue(evaluate(*node.parts[0]).get())) {
                stopWhenAsked();
                run(*node.parts[1]);
            }
            break;
        case NodeKind::choose:
            // The parts are pairs of a condition and a block, and an odd count means that the last
            // part is a block without a condition. With 5 parts, i takes 0, 2 and 4, and at 4 i +
            // 1 equals the size, so part 4 runs unconditionally. With 4 parts and no true
            // condition nothing runs.
            for (size_t i = 0; i < node.parts.size(); i += 2) {
                bool otherwise = i + 1 == node.parts.size();
                if (!otherwise && !isTrue(evaluate(*node.parts[i]).get())) continue;
                run(*node.parts[otherwise ? i : i + 1]);
                break;
            }
            break;
        case NodeKind::attempt:
            attempt(node);
            break;
        default:
            break;
    }
}

// Only a plain name that is a variable prints under its own name. A call, a command or a
// calculation prints as "ans", once for each value that is not empty.
void Walker::print(const Node& expression, const Values& values) {
    const char* name = expression.kind == NodeKind::name && findVariable(scope_, *expression.symbol)
                           ? expression.symbol->name.c_str()
                           : "ans";
    for (const Value& value : values)
        if (value) ioPrintValue(name, value.get(), nullptr);
}

void Walker::loopOver(const Node& node) {
    // This Value has to live as long as the loop, because both `a` and `row` point into it while
    // the body runs.
    Value values = evaluate(*node.parts[0]);
    const dqArray_tag* a = values.get();
    // A single row without imaginary part is read number by number, which avoids an indexing call
    // for each pass.
    const double* row = dqRows(a) == 1 && !dqHasImaginary(a) ? dqReals(a) : nullptr;
    // An array without rows gives no passes, even if it has columns: 0 by 3 runs the body zero
    // times.
    int columns = dqRows(a) == 0 ? 0 : dqGetN(a);
    for (int i = 0; i < columns; ++i) {
        if (row) {
            makeVariable(scope_, *node.symbol) = Value(dqMakeDouble(row[i]));
        } else {
            // Stands for the subscripts (:, i + 1): the empty Value is the colon, and columns
            // count from 1, so pass 0 takes column 1.
            const Value column[] = {Value(), Value(dqMakeDouble(i + 1))};
            makeVariable(scope_, *node.symbol) = elements(a, column);
        }
        stopWhenAsked();  // needed here, because an empty body never checks
        run(*node.parts[1]);
    }
}

void Walker::attempt(const Node& node) {
    Value error;
    try {
        // Lives only within the try block, so it has ended before the handler below creates the
        // error struct.
        dqContext context;
        run(*node.parts[0]);
        return;
    } catch (const Tavrin::QException& e) {
        const char* fields[] = {"identifier", "message"};
        // The struct is built here because `e` is gone after the handler, while the second block
        // runs later.
        error = Value(dqMakeStruct(1, 1, 2, fields));
        dqPutInField(error.get(), 0, "identifier", dqMakeText(e.identifier()));
        dqPutInField(error.get(), 0, "message", dqMakeText(e.what()));
    }
    // Without a second block the error is dropped and execution goes on after the statement.
    if (node.parts.size() < 2) return;
    if (node.symbol) makeVariable(scope_, *node.symbol) = std::move(error);
    // Runs outside the try, so an error raised here passes on to the caller instead of being
    // caught again.
    run(*node.parts[1]);
}

// --- expressions

Value Walker::evaluate(const Node& node) {
    // Kinds that make one value themselves return from the switch. Names, calls, brace indexes and
    // fields fall through to evaluateAll, which handles them without coming back here for the same
    // node.
    switch (node.kind) {
        case NodeKind::number:
        case NodeKind::text:
            return Value::copyOf(node.value.get());
        case NodeKind::binary:
            return binary(node);
        case NodeKind::negate:
            return negated(evaluate(*node.parts[0]).get());
        case NodeKind::negation:
            return inverted(evaluate(*node.parts[0]).get());
        case NodeKind::both:
        case NodeKind::either: {
            const bool isEither = node.kind == NodeKind::either;
            const Value left = evaluate(*node.parts[0]);
            // A left side with one element can settle the result, and then the right side is not
            // evaluated. For `0 && f()`, isEither is false and isTrue(0) is false, so they match
            // and the result is false without calling f. For `1 && f()` they differ, and both
            // sides are combined.
            if (dqCount(left.get()) == 1 && isTrue(left.get()) == isEither)
                return Value(dqCreateLogicalScalar(isEither));
            return (isEither ? either : both)(left.get(), evaluate(*node.parts[1]).get());
        }
        case NodeKind::range:
            return range(node);
        case NodeKind::matrix:
            return matrix(node, nullptr);
        case NodeKind::cell:
            return cell(node);
        case NodeKind::end:
            return lastIndex();
        case NodeKind::functionName:
            return makeNamedHandle(*node.symbol);
        case NodeKind::functionText:
            return makeTextHandle(script_, node, scope_);
        default:
            break;
    }
    if (node.kind == NodeKind::name)
        if (Value* variable = findVariable(scope_, *node.symbol)) return Value::copyOf(variable->get());
    Values results;
    evaluateAll(node, 1, results);
    // No value, or an empty first one, is an error. Further values are dropped, so a field of
    // three structs gives that of the first.
    if (results.empty() || !results[0]) dqErrorMsgIdAndTxt("ZEVRA:NoOutput", "This expression has no value.");
    return std::move(results[0]);
}

// True when evaluating the node calls no function by name or handle, so a borrowed pointer to a
// variable stays good meanwhile. A name without a variable would be a call and is not quiet.
// Answering false for a harmless node costs only a copy.
bool Walker::isQuiet(const Node& node) {
    switch (node.kind) {
        case NodeKind::number:
        case NodeKind::text:
        case NodeKind::colon:
        case NodeKind::end:
            return true;
        case NodeKind::name:
            return findVariable(scope_, *node.symbol);
        case NodeKind::binary:
            return isQuiet(*node.parts[0]) && isQuiet(*node.parts[1]);
        default:
            return false;
    }
}

// The result is usable only while `keep` lives and the variable is unchanged. `keep` stays empty
// when a constant or variable was borrowed, which call relies on to tell the two cases apart.
const dqArray_tag* Walker::borrow(const Node& node, Value& keep) {
    if (node.value) return node.value.get();
    if (node.kind == NodeKind::name)
        if (Value* variable = findVariable(scope_, *node.symbol)) return variable->get();
    keep = evaluate(node);
    return keep.get();
}

Value Walker::binary(const Node& node) {
    Value left, right;
    const dqArray_tag* a = nullptr;
    // The right side is fetched last and nothing runs after it, so it can be borrowed in either
    // case. Only the left one has to survive the evaluation of the other.
    if (isQuiet(*node.parts[1])) {
        a = borrow(*node.parts[0], left);
    } else {
        left = evaluate(*node.parts[0]);  // the other side may change the variable
        a = left.get();
    }
    return calculate(node.op, a, borrow(*node.parts[1], right));
}

Value Walker::range(const Node& node) {
    double ends[3];
    for (size_t i = 0; i < node.parts.size(); ++i) {
        Value keep;
        const dqArray_tag* a = borrow(*node.parts[i], keep);
        if (!isNumeric(a) || dqCount(a) == 0)
            dqErrorMsgIdAndTxt("ZEVRA:badrange", "The ends and the step of a range are numbers.");
        // The number is read out before `keep` goes away at the end of the pass.
        ends[i] = dqFirstValue(a);
    }
    // Two parts are the ends with step 1; with three the step stands in the middle, so 1:2:7
    // arrives as {1, 2, 7}.
    return node.parts.size() == 2 ? numberRange(ends[0], 1, ends[1]) : numberRange(ends[0], ends[1], ends[2]);
}

void Walker::noteRow(const Node& row) {
    if (!scope_) noteErrorPlace(script_, row);  // within a function, the place of the call counts
}

// One part may add several values or none, as c{:} does. A row that ends up without values is
// skipped and never reaches `add`. `add` runs inside the try, so an error in joining a row is
// placed at that row as well.
template <class Add>
void Walker::evaluateRows(const Node& node, Add add) {
    for (const NodePtr& row : node.parts) {
        try {
            Values parts;
            for (const NodePtr& part : row->parts) evaluateAll(*part, 1, parts);
            if (!parts.empty()) add(*row, parts);
        } catch (const Tavrin::QException&) {
            noteRow(*row);
            throw;
        }
    }
}

// Joins each row first and then stacks the rows. For a single row the result of the first step is
// already the whole matrix, so only then may that step append to the target.
Value Walker::matrix(const Node& node, Symbol* target) {
    const auto join = [&](Values& parts, int along) {
        // m = [m more]
        Value* variable = target ? findVariable(scope_, *target) : nullptr;
        // Looked up only after the parts are evaluated, as a pointer from before might no longer
        // be valid. On success the value is moved out of the variable, so the caller has to store
        // the result there again.
        if (variable && appendInPlace(*variable, parts, along)) return std::move(*variable);
        return along == 1 ? joinRow(parts) : joinRows(parts);
    };
    const bool isOneRow = node.parts.size() == 1;
    Values rows;
    int width = 0;  // of the rows so far that are not empty
    const Node* different = nullptr;
    evaluateRows(node, [&](const Node& row, Values& parts) {
        rows.push_back(isOneRow ? join(parts, 1) : joinRow(parts));
        const dqArray_tag* joined = rows.back().get();
        // Rows without elements do not count for the width. With widths 0, 3, 3 and 2, the width
        // becomes 3 and the fourth row is remembered as different.
        if (dqCount(joined) == 0) return;
        if (width == 0) width = dqDims(joined)[1];
        if (width != dqDims(joined)[1] && !different) different = &row;
    });
    if (rows.empty()) return Value(dqCreateDoubleMatrix(0, 0, 0));
    try {
        return isOneRow ? std::move(rows[0]) : join(rows, 0);
    } catch (const Tavrin::QException&) {
        // A different width is not judged here: the remembered row only gives the place if joining
        // fails.
        if (different) noteRow(*different);
        throw;
    }
}

Value Walker::cell(const Node& node) {
    std::vector<Values> rows;
    evaluateRows(node, [&](const Node&, Values& parts) {
        rows.push_back(std::move(parts));
        // The row is already stored, so the first one is compared with itself and sets the length
        // for the rest.
        if (rows.back().size() != rows[0].size())
            dqErrorMsgIdAndTxt("ZEVRA:SizesDisagree", "The rows of a cell have different lengths: %zu and %zu.",
                               rows[0].size(), rows.back().size());
    });
    const int columns = rows.empty() ? 0 : int(rows[0].size());
    Value result(dqCreateCellMatrix(int(rows.size()), columns));
    for (size_t row = 0; row < rows.size(); ++row)
        for (int column = 0; column < columns; ++column)
            dqPutInCell(result.get(), int(column * rows.size() + row), rows[row][column].take());
    return result;
}

Value Walker::lastIndex() {
    // A count of 0 is the initial state, in which no index is being evaluated.
    if (!indexed_.count) dqErrorMsgIdAndTxt("ZEVRA:badsubscript", "'end' stands outside of an index.");
    const dqArray_tag* a = indexed_.array;
    if (indexed_.count == 1) return Value(dqMakeDouble(dqCount(a)));
    if (!a || indexed_.position >= dqDimCount(a)) return Value(dqMakeDouble(a ? 1 : 0));
    double last = dqDims(a)[indexed_.position];
    // The last subscript covers all remaining dimensions together. For a 2 by 3 by 4 array, `end`
    // in a(1, end) is 3 * 4 = 12, while in a(end, 1) it is 2.
    if (indexed_.position == indexed_.count - 1)
        for (int d = indexed_.count; d < dqDimCount(a); ++d) last *= dqDims(a)[d];
    return Value(dqMakeDouble(last));
}

// Part 0 is the indexed expression, hence one subscript less than parts. The outer state is put
// back by a destructor, so after a nested index such as a(b(end) + end), or after an error, `end`
// refers to the outer array again.
Values Walker::subscripts(const Node& node, const dqArray_tag* indexed) {
    Indexed outer = std::exchange(indexed_, {indexed, 0, int(node.parts.size()) - 1});
    struct Restore {
        Indexed &place, old;
        ~Restore() { place = old; }
    } restore{indexed_, outer};
    return list(node, &indexed_.position);
}

// Leaves indexed_ alone, so in a(f(end)) the `end` still belongs to `a`. Functions receive a colon
// as the text ":".
Values Walker::arguments(const Node& node) {
    Values values = list(node, nullptr);
    for (Value& value : values)
        if (!value) value = Value(dqMakeText(":"));
    return values;
}

// The values in parentheses or braces; a colon is an empty Value.
Values Walker::list(const Node& node, int* position) {
    Values values;
    int count = int(node.parts.size()) - 1;
    values.reserve(count);
    for (int i = 0; i < count; ++i) {
        const Node& part = *node.parts[i + 1];
        // Follows the written position, not the number of values, which can differ once c{:} has
        // expanded into several.
        if (position) *position = i;
        if (part.kind == NodeKind::colon) {
            values.emplace_back();
        } else if (part.kind == NodeKind::call || part.kind == NodeKind::cellIndex || part.kind == NodeKind::field) {
            size_t before = values.size();
            evaluateAll(part, 1, values);
            // Only a call must deliver something; an empty c{:} or field list simply adds no
            // arguments.
            if (values.size() == before && part.kind == NodeKind::call)
                dqErrorMsgIdAndTxt("ZEVRA:NoOutput", "An argument has no value.");
        } else {
            values.push_back(evaluate(part));
        }
    }
    return values;
}

void Walker::evaluateAll(const Node& node, int wanted, Values& out) {
    if (node.kind == NodeKind::name) {
        if (Value* variable = findVariable(scope_, *node.symbol)) {
            out.push_back(Value::copyOf(variable->get()));
        } else {
            Values none;
            callSymbol(*node.symbol, scope_, none, wanted, out);
        }
        return;
    }
    if (node.kind == NodeKind::call) return call(node, wanted, out);
    if (node.kind != NodeKind::cellIndex && node.kind != NodeKind::field) {
        out.push_back(evaluate(node));
        return;
    }

    Value keep;
    const Node& inner = *node.parts[0];
    bool quiet = std::all_of(node.parts.begin(), node.parts.end(), [&](const NodePtr& part) { return isQuiet(*part); });
    // If a subscript could run code, as in c{f()}, the array is evaluated into `keep` first, since
    // f might change the variable behind a borrowed pointer.
    const dqArray_tag* a = quiet ? borrow(inner, keep) : (keep = evaluate(inner)).get();
    if (node.kind == NodeKind::field) {
        if (!dqIs(a, dqSTRUCT))
            dqErrorMsgIdAndTxt("ZEVRA:NotAStruct", "A value of class %s has no field '%s'.", dqClassNameOf(a),
                               node.text.c_str());
        if (dqFindField(a, node.text.c_str()) < 0)
            dqErrorMsgIdAndTxt("ZEVRA:nonExistentField", "There is no field '%s'.", node.text.c_str());
        for (int i = 0; i < dqCount(a); ++i) {
            const dqArray_tag* value = dqFieldAt(a, i, node.text.c_str());
            // The field is known to exist by now, so null means an element whose field was never
            // set; it reads as a 0 by 0 matrix.
            out.push_back(value ? Value::copyOf(value) : Value(dqCreateDoubleMatrix(0, 0, 0)));
        }
        return;
    }
    if (!dqIs(a, dqCELL))
        dqErrorMsgIdAndTxt("ZEVRA:NotACell", "Braces need a cell, not a value of class %s.", dqClassNameOf(a));
    for (int number : elementNumbers(a, subscripts(node, a))) {
        const dqArray_tag* value = dqCellAt(a, number);
        out.push_back(value ? Value::copyOf(value) : Value(dqCreateDoubleMatrix(0, 0, 0)));
    }
}

void Walker::call(const Node& node, int wanted, Values& out) {
    // Checked on each nested call, so that runaway recursion ends in a script error and not in a
    // crash.
    if (stackIsLow()) dqErrorMsgIdAndTxt("ZEVRA:RecursionLimit", "Calls are nested too deeply.");
    const Node& called = *node.parts[0];
    // A variable hides a function of the same name, so parentheses mean a call only when no
    // variable is found.
    if (called.kind == NodeKind::name && !findVariable(scope_, *called.symbol)) {
        Values values = arguments(node);
        return callSymbol(*called.symbol, scope_, values, wanted, out);
    }
    Value keep;
    bool quiet = std::all_of(node.parts.begin(), node.parts.end(), [&](const NodePtr& part) { return isQuiet(*part); });
    const dqArray_tag* a = quiet ? borrow(called, keep) : (keep = evaluate(called)).get();
    if (dqIs(a, dqFUNCTION) && dqCount(a) == 1) {
        if (!keep) keep = Value::copyOf(a);  // the function may change the variable that holds it
        Values values = arguments(node);
        return callHandle(keep.get(), values, wanted, out);
    }
    // Anything else is indexed with parentheses, which gives one array whatever `wanted` says.
    out.push_back(elements(a, subscripts(node, a)));
}

}  // namespace script
