// Recursive descent over the tokens of lexer.cpp. Each binary level is a row of one table.
#include <algorithm>
#include <set>
#include <unordered_map>

#include "platform/core/script/lexer.h"
#include "platform/core/script/tree.h"
#include "platform/core/stack_guard.h"

namespace script {
namespace {

// Builds a Node tree from script text by recursive descent, with one token of look-ahead in
// token_. Control runs from statements() through statement() to expression(), which passes through
// the operator levels to operand(); brackets and function bodies lead back to expression(). A
// method starts with token_ on its first token and leaves it on the first one it does not use.
// What a blank, a line end or `end` means depends on inside_ and indexDepth_, set on the way in
// and restored on the way out. Errors are exceptions and restore nothing, so a Parser serves one
// text.
struct BinaryOperator {
    const char* mark;
    int level;  // a higher level binds tighter
    NodeKind kind;
    Operator op;
};
// Rows are found by comparing whole marks, so their order is free. For `||` and `&&` the op is
// just the zero value, which equals `add`, so the kind has to be tested first.
constexpr BinaryOperator binaryOperators[] = {
    {"||", 0, NodeKind::either, {}},
    {"&&", 1, NodeKind::both, {}},
    {"==", 2, NodeKind::binary, Operator::equal},
    {"!=", 2, NodeKind::binary, Operator::notEqual},
    {"<", 2, NodeKind::binary, Operator::less},
    {"<=", 2, NodeKind::binary, Operator::lessEqual},
    {">", 2, NodeKind::binary, Operator::greater},
    {">=", 2, NodeKind::binary, Operator::greaterEqual},
    {"+", 4, NodeKind::binary, Operator::add},
    {"-", 4, NodeKind::binary, Operator::subtract},
    {"*", 5, NodeKind::binary, Operator::multiply},
    {"/", 5, NodeKind::binary, Operator::divide},
};
// binaryLevel() hands these two levels to range() and sign() before it looks at the table, so a
// row with level 3 or 6 would not be found. Ranges bind looser than `+` and tighter than `==`:
// 1:n+1 runs up to n+1.
constexpr int rangeLevel = 3, signLevel = 6;

// Keywords have no token kind of their own and arrive as names. A place that must not take one as
// a variable has to ask here.
bool isKeyword(const std::string& name) {
    constexpr const char* keywords[] = {"for", "while", "if", "elseif", "else", "end", "try", "catch"};
    return std::find(std::begin(keywords), std::end(keywords), name) != std::end(keywords);
}

class Parser {
public:
    // The text is viewed, not copied, so it has to outlive the parser.
    Parser(std::string_view text, std::string_view name) : lexer_(text, name), text_(text) { advance(); }

    NodePtr wholeText() {
        NodePtr block = statements();
        // statements() also stops at `end`, `else`, `elseif` and `catch`. No statement is waiting
        // for them at this level.
        if (token_.kind != TokenKind::textEnd) fail("'" + shown() + "' without a statement to which it belongs");
        return block;
    }
    NodePtr wholeExpression() {
        NodePtr node = expression();
        while (token_.kind == TokenKind::lineEnd) advance();
        if (token_.kind != TokenKind::textEnd) fail("unexpected '" + shown() + "'");
        return node;
    }

private:
    // The context decides what separates elements: blanks and line ends do in brackets, but not in parentheses.
    enum class Inside { statement, parentheses, brackets };

    // --- tokens
    void advance() {
        // Taken before the old token is replaced. Line ends skipped below do not count, so this
        // stays the end of a token that the parser has seen.
        lastEnd_ = token_.end;
        // inside_ is read at the moment of the fetch, so a change to it must come before the
        // advance() that is to follow the new rule.
        do token_ = lexer_.next();
        while (inside_ == Inside::parentheses && token_.kind == TokenKind::lineEnd);
    }
    bool take(const char* mark) {
        if (!token_.is(mark)) return false;
        advance();
        return true;
    }
    void expect(const char* mark) {
        if (!take(mark)) fail(std::string("expected '") + mark + "' before " + described());
    }
    void expectCommaOr(const char* close) {
        // The closing mark stays for the caller, while a comma is used up. The callers loop until
        // they see the closing mark, so f(1,) passes and has one argument.
        if (!token_.is(close) && !take(",")) fail(std::string("expected ',' or '") + close + "' before " + described());
    }
    std::string shown() const { return std::string(text_.substr(token_.start, token_.end - token_.start)); }
    std::string described() const {
        if (token_.kind == TokenKind::textEnd) return "the end of the text";
        if (token_.kind == TokenKind::lineEnd) return "the end of the line";
        return "'" + shown() + "'";
    }
    [[noreturn]] void fail(const std::string& what) const {
        // Points at the present token. Where token_ has already moved past the mistake, as in
        // assignment(), lexer_.fail() is called with a saved offset instead.
        lexer_.fail(token_.start, what + (openBrackets_.empty() ? "" : stillOpen("; the '", openBrackets_.back())));
    }
    // Names the place of the opening, if it is in another line than the error.
    std::string stillOpen(const char* link, const Token& opening) const {
        const size_t line = lexer_.lineOf(opening.start);
        if (line == lexer_.lineOf(token_.start)) return "";
        return link + opening.text + "' of line " + std::to_string(line) + " is still open";
    }
    bool atOneOf(std::initializer_list<const char*> words) const {
        return std::any_of(words.begin(), words.end(), [&](const char* word) { return token_.isName(word); });
    }

    // --- nodes
    template <class... Parts>
    NodePtr make(NodeKind kind, Parts... parts) {
        auto node = std::make_unique<Node>();
        node->kind = kind;
        (add(*node, std::move(parts)), ...);
        return node;
    }
    void add(Node& node, NodePtr part) {
        // A part must be complete before it is added, because later growth below it does not reach
        // this depth. Chains count as well as brackets: in 1+1+... each operator adds a level, so
        // 1000 operands give depth 1000 and pass, and 1001 fail.
        node.depth = std::max(node.depth, part->depth + 1);
        if (node.depth > 1000) fail("this expression is nested too deeply");
        node.parts.push_back(std::move(part));
    }
    NodePtr constant(NodeKind kind, dqArray_tag* value) {
        NodePtr node = make(kind);
        // Value takes the array off the context's list, so the constant lives as long as its node.
        node->value = Value(value);
        return node;
    }
    NodePtr nameNode(const std::string& name) {
        NodePtr node = make(NodeKind::name);
        node->symbol = &symbolFor(name);
        // Each enclosing anonymous function captures the name, up to the one that has it as a parameter.
        for (auto f = functionTexts_.rbegin(); f != functionTexts_.rend(); ++f) {
            auto has = [&](const std::vector<Symbol*>& list) {
                return std::find(list.begin(), list.end(), node->symbol) != list.end();
            };
            // In @(x) @(y) x + y + k, the inner function gets x and k as `uses`. The outer one
            // gets k alone, since the search for x ends at its parameter.
            if (has((*f)->names)) break;
            if (!has((*f)->uses)) (*f)->uses.push_back(node->symbol);
        }
        return node;
    }

    // --- expressions
    NodePtr expression() { return binaryLevel(0); }

    NodePtr binaryLevel(int level) {
        if (level == rangeLevel) return range();
        if (level == signLevel) return sign();
        NodePtr left = binaryLevel(level + 1);
        for (;;) {
            const BinaryOperator* found = nullptr;
            for (const BinaryOperator& row : binaryOperators)
                if (row.level == level && token_.is(row.mark)) found = &row;
            // In [a -b] the `-` is in the table, yet it is left alone here, and rows() reads it as
            // the sign of the next element.
            if (!found || startsElement()) return left;
            advance();
            // The right side is read one level tighter, so equal levels group from the left: 8 - 3
            // - 2 is (8 - 3) - 2 = 3.
            left = make(found->kind, std::move(left), binaryLevel(level + 1));
            left->op = found->op;
        }
    }

    // Blanks distinguish a sign from an operator: [1 -2] has two elements, and [1 - 2] has one.
    bool startsElement() const {
        // An opening bracket follows the same rule: [f (1)] has two elements and [f(1)] has one.
        // Parentheses within the brackets switch it off, so [(1 -2)] is the single element -1.
        return inside_ == Inside::brackets && token_.blankBefore &&
               ((token_.is("+") || token_.is("-")) ? !token_.blankAfter : token_.is("(") || token_.is("{"));
    }

    NodePtr range() {
        NodePtr first = binaryLevel(rangeLevel + 1);
        if (!token_.is(":")) return first;
        advance();
        NodePtr second = binaryLevel(rangeLevel + 1);
        if (!take(":")) return make(NodeKind::range, std::move(first), std::move(second));
        // Parts keep the order of the source: 1:2:9 gives 1, 2, 9 with the step in the middle. The
        // number of parts tells whether parts[1] is the end or the step.
        return make(NodeKind::range, std::move(first), std::move(second), binaryLevel(rangeLevel + 1));
    }

    NodePtr sign() {
        // The limit in add() takes effect when nodes are joined on the way back up. A long run of
        // signs or brackets uses the stack on the way down, so it is checked here and in
        // operand().
        if (stackIsLow()) fail("this expression is nested too deeply");
        // The minus covers the whole power after it: -2^2 is -(2^2) = -4.
        if (take("-")) return make(NodeKind::negate, sign());
        if (take("+")) return sign();
        if (take("!")) return make(NodeKind::negation, sign());
        return power();
    }

    NodePtr power() {
        NodePtr base = accesses(operand());
        while (token_.is("^")) {
            advance();
            // An exponent is one operand with at most one sign, and powers group from the left:
            // 2^3^2 is (2^3)^2 = 64, and 2^-1^2 is (2^-1)^2 = 0.25.
            NodePtr exponent = token_.is("-") || token_.is("+") ? signedExponent() : accesses(operand());
            base = make(NodeKind::binary, std::move(base), std::move(exponent));
            base->op = Operator::power;
        }
        return base;
    }
    NodePtr signedExponent() {
        if (take("-")) return make(NodeKind::negate, accesses(operand()));
        advance();
        return accesses(operand());
    }

    NodePtr accesses(NodePtr node) {
        // Wraps the node from the inside out: a(1){2}.b becomes a field of a cell index of a call.
        // In brackets a blank before `(`, `{` or `.` ends the chain.
        while (!startsElement()) {
            if (token_.is("(")) {
                node = make(NodeKind::call, std::move(node));
                arguments(*node, ")");
            } else if (token_.is("{")) {
                node = make(NodeKind::cellIndex, std::move(node));
                arguments(*node, "}");
            } else if (token_.is(".") && !(inside_ == Inside::brackets && token_.blankBefore)) {
                advance();
                // Any name will do, keywords included, so s.end is a field.
                if (token_.kind != TokenKind::name) fail("expected a field name before " + described());
                node = make(NodeKind::field, std::move(node));
                node->text = token_.text;
                advance();
            } else {
                break;
            }
        }
        return node;
    }

    void arguments(Node& call, const char* close) {
        // Braces that index follow the rules of parentheses, not those of a cell literal: c{3 -1}
        // has one argument, 2.
        within(Inside::parentheses, close, [&] {
            // A counter and not a flag: in x(y(end) + end) the second `end` must still be a number
            // after the inner index has closed.
            ++indexDepth_;
            while (!token_.is(close)) {
                add(call, argument());
                expectCommaOr(close);
            }
            --indexDepth_;
        });
    }
    NodePtr argument() {
        if (!token_.is(":")) return expression();
        advance();
        if (!token_.is(",") && !token_.is(")") && !token_.is("}")) fail("unexpected " + described());
        return make(NodeKind::colon);
    }

    // Runs `body` between an opening mark, the present token, and `close`.
    template <class Body>
    void within(Inside place, const char* close, Body body) {
        // The new place must be set before advance(), or a line end right after an opening
        // parenthesis would reach the body. The body has to stop on the closing mark without
        // taking it.
        Inside outer = std::exchange(inside_, place);
        openBrackets_.push_back(token_);
        advance();
        body();
        // Checked before pop_back(), so that fail() can still name the line of the opening
        // bracket.
        if (!token_.is(close)) fail(std::string("expected '") + close + "' before " + described());
        openBrackets_.pop_back();
        inside_ = outer;  // before advancing, so that a line end after the closing bracket is not skipped
        advance();
    }

    NodePtr operand() {
        if (stackIsLow()) fail("this expression is nested too deeply");
        if (token_.kind == TokenKind::number) {
            NodePtr node = constant(NodeKind::number, dqMakeDouble(token_.number));
            node->number = token_.number;
            advance();
            return node;
        }
        if (token_.kind == TokenKind::text) {
            NodePtr node = constant(NodeKind::text, dqMakeText(token_.text.c_str()));
            advance();
            return node;
        }
        if (token_.kind == TokenKind::name) return nameOrEnd();
        if (token_.is("(")) {
            NodePtr node;
            within(Inside::parentheses, ")", [&] { node = expression(); });
            return node;
        }
        if (token_.is("[")) return rows(NodeKind::matrix, "]");
        if (token_.is("{")) return rows(NodeKind::cell, "}");
        if (token_.is("@")) return function();
        fail("expected a value before " + described());
    }

    NodePtr nameOrEnd() {
        std::string name = token_.text;
        // Has to come before the keyword test, which would refuse `end` here too.
        if (name == "end" && indexDepth_ > 0) {
            advance();
            return make(NodeKind::end);
        }
        if (isKeyword(name)) fail("expected a value before '" + name + "'");
        advance();
        return nameNode(name);
    }

    NodePtr rows(NodeKind kind, const char* close) {
        NodePtr node = make(kind);
        within(Inside::brackets, close, [&] {
            // Stopping at the end of the text leaves the error to within(), which reports the
            // missing bracket. Otherwise operand() would complain of a missing value.
            const auto ended = [&] { return token_.is(close) || token_.kind == TokenKind::textEnd; };
            while (!ended()) {
                NodePtr row = make(NodeKind::block);
                row->start = token_.start;
                while (!ended() && !token_.is(";") && token_.kind != TokenKind::lineEnd) {
                    add(*row, expression());
                    // [x' y'] would be x beside the text ' y'.
                    if (!take(",") && token_.kind == TokenKind::text && !token_.blankBefore)
                        fail("expected a blank or ',' before " + described());
                }
                // A separator right after the opening mark yields a row without elements. It is
                // dropped, so [; 1 2] has one row.
                if (!row->parts.empty()) add(*node, std::move(row));
                while (token_.is(";") || token_.kind == TokenKind::lineEnd) advance();
            }
        });
        return node;
    }

    // @name, or @(a, b) expression
    NodePtr function() {
        size_t start = token_.start;
        advance();
        if (token_.kind == TokenKind::name) {
            NodePtr node = make(NodeKind::functionName);
            // Looked up without nameNode(), so an enclosing anonymous function does not capture
            // the name.
            node->symbol = &symbolFor(token_.text);
            node->text = "@" + token_.text;
            advance();
            return node;
        }
        if (!token_.is("(")) fail("expected a name or '(' after '@'");
        NodePtr node = make(NodeKind::functionText);
        within(Inside::parentheses, ")", [&] {
            while (!token_.is(")")) {
                if (token_.kind != TokenKind::name) fail("expected a parameter name before " + described());
                node->names.push_back(&symbolFor(token_.text));
                advance();
                expectCommaOr(")");
            }
        });
        // The parameters must be known by now, because nameNode() checks them while the body is
        // read.
        functionTexts_.push_back(node.get());
        // In x(@() end) the `end` does not belong to the index around the function, so it is
        // refused as a keyword.
        int outerIndexDepth = std::exchange(indexDepth_, 0);
        // The body still obeys the surrounding brackets: {@(x) x +1} holds a function and the
        // number 1, while {@(x) x + 1} holds one function.
        add(*node, expression());
        indexDepth_ = outerIndexDepth;
        functionTexts_.pop_back();
        // token_ is already beyond the body, so the source text is cut at lastEnd_, without the
        // blanks or separator that follow.
        node->text = text_.substr(start, lastEnd_ - start);
        return node;
    }

    // --- statements
    // Up to a word that goes on with the surrounding statement, or ends it.
    NodePtr statements() {
        if (stackIsLow()) fail("these statements are nested too deeply");
        NodePtr block = make(NodeKind::block);
        for (;;) {
            while (token_.is(";") || token_.is(",") || token_.kind == TokenKind::lineEnd) advance();
            // The word is not consumed. closed(), condition() and attempt() look at it to decide
            // how to go on.
            if (token_.kind == TokenKind::textEnd || atOneOf({"elseif", "else", "catch", "end"})) return block;
            size_t start = token_.start;
            NodePtr node = statement();
            node->start = start;
            node->end = lastEnd_;
            // The separator is looked at and left for the next round: in `a = 1, b = 2;` the first
            // statement prints and the second does not.
            bool silent = token_.is(";");
            if (!silent && !token_.is(",") && token_.kind != TokenKind::lineEnd && token_.kind != TokenKind::textEnd)
                fail("unexpected " + described());
            node->printed = !silent;
            add(*block, std::move(node));
        }
    }

    NodePtr statement() {
        if (token_.kind == TokenKind::name) {
            if (token_.text == "for") return closed(&Parser::forLoop);
            if (token_.text == "while") return closed(&Parser::whileLoop);
            if (token_.text == "if") return closed(&Parser::condition);
            if (token_.text == "try") return closed(&Parser::attempt);
            if (isCommand()) return command();
        }
        size_t start = token_.start;
        // Targets are read as an ordinary expression, and a following `=` then turns it into an
        // assignment. No binary level knows `=`, so the expression ends there.
        NodePtr node = expression();
        if (!token_.is("=")) return make(NodeKind::evaluate, std::move(node));
        return assignment(std::move(node), start);
    }

    bool isCommand() const {
        // Assignments earlier in the text count before anything has run: after `a = 1`, the line
        // `a -1` is a subtraction. Variables already in the base workspace count too, so the same
        // text can parse differently at another time.
        return lexer_.startsWords(token_.end) && !isKeyword(token_.text) && !assigned_.count(token_.text) &&
               !symbolFor(token_.text).variable;
    }
    NodePtr command() {
        NodePtr node = make(NodeKind::command);
        node->symbol = &symbolFor(token_.text);
        // Works because nothing beyond the name has been fetched yet. commandWords() moves the
        // lexer past the words, and the advance() below then loads what follows them.
        for (const std::string& word : lexer_.commandWords(token_.end))
            add(*node, constant(NodeKind::text, dqMakeText(word.c_str())));
        advance();
        return node;
    }

    NodePtr assignment(NodePtr target, size_t start) {
        std::vector<NodePtr> targets;
        if (target->kind == NodeKind::matrix) {
            // [a, b] was read as a matrix with one row, whose elements become the targets. [a; b]
            // and [] have two rows and none, and fail.
            if (target->parts.size() != 1) lexer_.fail(start, "expected a list of variables before '='");
            targets = std::move(target->parts[0]->parts);
        } else {
            targets.push_back(std::move(target));
        }
        for (const NodePtr& each : targets) {
            // Follows the first parts down to what is indexed: s.a{2}(1) leads to the name s, but
            // 'text'(1) leads to a constant and fails.
            const Node* root = each.get();
            while (root->kind == NodeKind::call || root->kind == NodeKind::cellIndex || root->kind == NodeKind::field)
                root = root->parts[0].get();
            if (root->kind != NodeKind::name) lexer_.fail(start, "only a variable or a part of one can be assigned to");
            assigned_.insert(root->symbol->name);
        }
        expect("=");
        NodePtr node = make(NodeKind::assign, expression());
        for (NodePtr& each : targets) add(*node, std::move(each));
        return node;
    }

    Symbol* variableName() {
        if (token_.kind != TokenKind::name || isKeyword(token_.text)) fail("expected a variable before " + described());
        Symbol* symbol = &symbolFor(token_.text);
        // Loop and error variables count as assigned from here on, so in `for k = 1:3, k -1, end`
        // the body is a subtraction.
        assigned_.insert(token_.text);
        advance();
        return symbol;
    }
    // Reads a statement that closes with `end`.
    NodePtr closed(NodePtr (Parser::*statement)()) {
        const Token opening = token_;
        // While the body is read, this statement is the enclosing one. The old value must be back
        // before judgeByIndentation(), which compares with the statement outside.
        const size_t outer = std::exchange(enclosing_, opening.start);
        NodePtr node = (this->*statement)();
        if (!token_.isName("end")) fail("expected 'end' before " + described() + openBlock(opening));
        enclosing_ = outer;
        judgeByIndentation(opening);
        advance();
        return node;
    }
    void judgeByIndentation(const Token& opening) {
        // On a single line, opening and `end` share one indentation, which proves nothing.
        if (text_.substr(opening.start, token_.start - opening.start).find('\n') == text_.npos) return;
        // Suppose `while` stands at column 0, an `if` in it at 2, and the one `end` at 0. The `if`
        // takes that `end`: own is 2, last and outer are 0, so it becomes doubtful. When the
        // `while` then finds no `end`, openBlock() names the `if`.
        const size_t own = indentation(opening.start), last = indentation(token_.start);
        const size_t outer = indentation(enclosing_);
        if (last != own && last == outer)
            doubtful_.push_back(opening);
        else if (last == own && own != outer)  // so the statements in it have their own `end`, too
            std::erase_if(doubtful_, [&](const Token& inner) { return inner.start > opening.start; });
    }
    size_t indentation(size_t offset) const {
        // On the first line rfind() gives npos, and npos + 1 is 0, the start of the text. A tab
        // counts as one character.
        const size_t line = text_.substr(0, offset).rfind('\n') + 1;
        return text_.find_first_not_of(" \t", line) - line;
    }
    // Whichever `end` the user forgot, it is the outer statement that lacks one.
    std::string openBlock(const Token& outer) const {
        const auto inner =
            std::ranges::find_if(doubtful_, [&](const Token& opening) { return opening.start > outer.start; });
        return inner == doubtful_.end() ? stillOpen("; the '", outer) : stillOpen("; perhaps the '", *inner);
    }
    NodePtr forLoop() {
        advance();
        Symbol* variable = variableName();
        expect("=");
        NodePtr values = expression();
        NodePtr node = make(NodeKind::loopOver, std::move(values), statements());
        node->symbol = variable;
        return node;
    }
    NodePtr whileLoop() {
        advance();
        NodePtr condition = expression();
        return make(NodeKind::loopWhile, std::move(condition), statements());
    }
    NodePtr condition() {
        // An odd number of parts means that the last one is the `else` block: `if a, x, elseif b,
        // y, else, z, end` gives a, x, b, y, z.
        NodePtr node = make(NodeKind::choose);
        do {
            advance();
            add(*node, expression());
            add(*node, statements());
        } while (token_.isName("elseif"));
        if (token_.isName("else")) {
            advance();
            // `else if` opens a second statement that needs its own `end`. With a single `end` the
            // outer `if` stays open, and this entry lets the message point here.
            if (token_.isName("if")) doubtful_.push_back(token_);  // meant as `elseif`
            add(*node, statements());
        }
        return node;
    }
    NodePtr attempt() {
        advance();
        NodePtr node = make(NodeKind::attempt, statements());
        if (token_.isName("catch")) {
            advance();
            // In `catch show('x')` the name is a call. Taken as the error variable, it would hide the command.
            const bool isCall = text_.substr(token_.end).starts_with('(');
            // A name on the line of `catch` is the error variable. After a line end or comma,
            // token_ is no name, and the handler starts without one.
            if (token_.kind == TokenKind::name && !isKeyword(token_.text) && !isCall) node->symbol = variableName();
            add(*node, statements());
        }
        return node;
    }

    Lexer lexer_;
    std::string_view text_;
    Token token_;
    size_t lastEnd_ = 0;  // end of the previous token
    Inside inside_ = Inside::statement;
    int indexDepth_ = 0;                // above 0, `end` is a number
    std::vector<Node*> functionTexts_;  // the enclosing anonymous functions
    std::vector<Token> openBrackets_;
    size_t enclosing_ = 0;            // start of the innermost statement that still needs an `end`
    std::vector<Token> doubtful_;     // these statements probably took the `end` of the enclosing one
    std::set<std::string> assigned_;  // a name assigned to in this text starts no command
};

ScriptPtr parse(std::string_view text, std::string_view name, NodePtr (Parser::*whole)()) {
    auto script = std::make_shared<Script>();
    script->name = name;
    script->text = text;
    // Offsets in the tree fit script->text, which is a copy, so the caller's text is not needed
    // after this returns.
    script->block = (Parser(text, name).*whole)();
    return script;
}

}  // namespace

Symbol& symbolFor(std::string_view name) {
    // Never destroyed, so the Symbol pointers held by trees stay valid until the program ends.
    static auto& symbols = *new std::unordered_map<std::string_view, std::unique_ptr<Symbol>>;
    auto found = symbols.find(name);
    if (found != symbols.end()) return *found->second;
    auto symbol = std::make_unique<Symbol>();
    symbol->name = name;
    // The key must view the entry's own string, since the argument may be gone after the call. The
    // Symbol stays at its address when the map grows, and the key with it.
    std::string_view key = symbol->name;
    return *symbols.emplace(key, std::move(symbol)).first->second;
}

ScriptPtr parseScript(std::string_view text, std::string_view name) { return parse(text, name, &Parser::wholeText); }

ScriptPtr parseExpression(std::string_view text, std::string_view name) {
    return parse(text, name, &Parser::wholeExpression);
}

}  // namespace script
