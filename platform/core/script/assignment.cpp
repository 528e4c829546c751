// Assignment to variables and to parts of them, such as s.curves{3}(end + 1).color = 'r'.
#include <algorithm>

#include "platform/core/scope_end.h"
#include "platform/core/script/indexing.h"
#include "platform/core/script/walker.h"
#include "platform/core/services.h"

namespace script {
namespace {

struct Access {
    const Node* node;  // call, cellIndex or field
    Values subscripts;
    bool is(NodeKind kind) const { return node->kind == kind; }
    const char* field() const { return node->text.c_str(); }
};
using Path = std::span<const Access>;

void mustBe(const dqArray_tag* container, dqClassID wanted) {
    if (dqCount(container) == 0 || dqIs(container, wanted)) return;
    if (wanted == dqCELL)
        dqErrorMsgIdAndTxt("ZEVRA:NotACell", "Braces need a cell, not a value of class %s.", dqClassNameOf(container));
    dqErrorMsgIdAndTxt("ZEVRA:NotAStruct", "A value of class %s has no fields to assign to.", dqClassNameOf(container));
}

// Returns the index of the element selected by scalar subscripts or by none, or -1 if it does not exist yet.
int presentElement(const dqArray_tag* container, Subscripts subscripts) {
    if (subscripts.empty()) return dqCount(container) == 1 ? 0 : -1;
    return singleElement(container, subscripts);
}

// Returns the index of the struct whose field is assigned. Creates or grows the container if necessary.
int structToChange(Value& container, Subscripts subscripts) {
    mustBe(container.get(), dqSTRUCT);
    if (int one = presentElement(container.get(), subscripts); one >= 0) return one;
    if (!subscripts.empty()) return elementToChange(container, subscripts, dqSTRUCT);
    if (dqCount(container.get()) > 1)
        dqErrorMsgIdAndTxt("ZEVRA:badsubscript", "Which of the %d structs shall change? Give it a subscript.",
                           dqCount(container.get()));
    const Value first[] = {Value(dqMakeDouble(1))};
    return elementToChange(container, first, dqSTRUCT);
}

// Stores `value` at `path` inside `container`. An inner part is taken out while it changes, so that its elements are
// not shared and can change in place. An error leaves the container as it was.
void assignPart(Value& container, Path path, Value value) {
    const Access& access = path[0];
    if (access.is(NodeKind::call) && path.size() == 1) return setElements(container, access.subscripts, value.get());

    if (access.is(NodeKind::call)) path = path.subspan(1);
    const char* field = access.is(NodeKind::cellIndex) ? nullptr : path[0].field();
    if (field && !path[0].is(NodeKind::field))
        dqErrorMsgIdAndTxt("ZEVRA:badsubscript", "Only a field name can follow a subscript in parentheses.");
    const bool isLast = path.size() == 1, isThere = presentElement(container.get(), access.subscripts) >= 0;
    Value before = isLast || isThere ? Value() : Value::copyOf(container.get());
    if (!field) mustBe(container.get(), dqCELL);
    const int element =
        field ? structToChange(container, access.subscripts) : elementToChange(container, access.subscripts, dqCELL);
    auto put = [&](Value part) {
        if (field)
            dqPutInField(container.get(), element, field, part.give());
        else
            dqPutInCell(container.get(), element, part.give());
    };
    if (isLast) return put(std::move(value));
    Value inner(field ? dqTakeField(container.get(), element, field) : dqTakeCell(container.get(), element));
    const bool isNew = !inner;
    try {
        assignPart(inner, path.subspan(1), std::move(value));
    } catch (...) {
        if (!isThere)
            container = std::move(before);
        else if (!isNew)
            put(std::move(inner));
        throw;
    }
    put(std::move(inner));
}

// The element or field that an access reads, null when there is none yet.
const dqArray_tag* follow(const dqArray_tag* a, const Access& access, const Access* before) {
    if (access.is(NodeKind::cellIndex)) {
        int element = dqIs(a, dqCELL) ? singleElement(a, access.subscripts) : -1;
        return element < 0 ? nullptr : dqCellAt(a, element);
    }
    if (!access.is(NodeKind::field) || !dqIs(a, dqSTRUCT)) return a;
    int element = before && before->is(NodeKind::call) ? singleElement(a, before->subscripts) : 0;
    return element < 0 ? nullptr : dqFieldAt(a, element, access.field());
}

const Node& rootOf(const Node& target) {
    const Node* root = &target;
    while (root->kind != NodeKind::name) root = root->parts[0].get();
    return *root;
}

}  // namespace

void Walker::assign(const Node& node) {
    size_t targets = node.parts.size() - 1;
    if (targets == 1) {
        const Node &value = *node.parts[0], &target = *node.parts[1];
        const bool mayAppend = value.kind == NodeKind::matrix && target.kind == NodeKind::name;
        assignTo(target, mayAppend ? matrix(value, target.symbol) : evaluate(value));
    } else {
        Values values;
        evaluateAll(*node.parts[0], int(targets), values);
        if (values.size() < targets)
            dqErrorMsgIdAndTxt("ZEVRA:NoOutput", "There are %d variables, but the number of values is %d.",
                               int(targets), int(values.size()));
        for (size_t i = 0; i < targets; ++i) assignTo(*node.parts[i + 1], std::move(values[i]));
    }
    if (!node.printed) return;
    for (size_t i = 1; i <= targets; ++i) {
        Symbol& symbol = *rootOf(*node.parts[i]).symbol;
        if (Value* variable = findVariable(scope_, symbol)) ioPrintValue(symbol.name.c_str(), variable->get(), nullptr);
    }
}

void Walker::assignTo(const Node& target, Value value) {
    if (!value) dqErrorMsgIdAndTxt("ZEVRA:NoOutput", "There is no value to assign.");
    if (target.kind == NodeKind::name) {
        makeVariable(scope_, *target.symbol) = std::move(value);
        return;
    }
    std::vector<Access> path;
    const Node* root = &target;
    for (; root->kind != NodeKind::name; root = root->parts[0].get()) path.push_back({root, {}});
    std::reverse(path.begin(), path.end());
    Symbol& symbol = *root->symbol;
    {
        // Evaluate all subscripts first: they may read the variable, or run code that changes it.
        Value* variable = findVariable(scope_, symbol);
        Value before = variable ? Value::copyOf(variable->get()) : Value();
        const dqArray_tag* part = before.get();
        for (size_t i = 0; i < path.size(); ++i) {
            if (!path[i].is(NodeKind::field)) path[i].subscripts = subscripts(*path[i].node, part);
            part = follow(part, path[i], i > 0 ? &path[i - 1] : nullptr);
        }
    }
    Value container = std::move(makeVariable(scope_, symbol));
    const AtScopeEnd putBack([&] { makeVariable(scope_, symbol) = std::move(container); });
    assignPart(container, path, std::move(value));
}

}  // namespace script
