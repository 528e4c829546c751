/*
 * Pins the script language by what short scripts print, from arithmetic and indexing to control
 * flow and syntax errors. Most tests pass rows of script and expected output to one helper, which
 * adds the error that ended a script to its output. Variables outlive a run, so a row that needs
 * an unset variable uses a name no other row sets, such as unmade1. Later tests run scripts from
 * files, on other stacks and beyond the nesting limits.
 */
#include <ucontext.h>

#include <fstream>
#include <thread>

#include "tests/platform/core/script/run.h"

TEST(Script, PrintsValuesReadably) {
    expectPrinted({
        {"x = {1, 'a'; [1 2 3], struct('k', 2)}", "x = {1 'a'; [1 2 3] struct('k', 2)}"},
        {"x = 123456, y = 0.123456789, z = 12345.678", "x = 123456\ny = 0.12346\nz = 12346"},
        {"x = [1 2; 3 4.5]", "x = [1 2; 3 4.5]"},
        {"1/0, -1/0, 0/0, -0", "ans = Inf\nans = -Inf\nans = NaN\nans = 0"},
        {"x = 'it''s'", "x = 'it''s'"},
        {"s.a = 1; s.b = 'x'; s", "s =\n  a: 1\n  b: 'x'"},
        {"true, uint8(7), single(1.5), complex(1, -2)", "ans = true\nans = uint8(7)\nans = single(1.5)\nans = 1-2i"},
        {"f = @(h, e) delete(h)", "f = @(h, e) delete(h)"},
        {"zeros(1, 2, 0)", "ans = []"},
        {"zeros(1, 2, 2)", "ans(:, :, 1) =\n  0  0\nans(:, :, 2) =\n  0  0"},
        {"x = 5; # nothing", ""},
    });
}

// Power binds tighter than a leading sign, so -2 ^ 2 is -4, and a range binds tighter than a
// comparison, so 1:3 == [1 5 3] compares three elements. && and || work element by element on
// matrices, yet skip the right side when a scalar on the left decides, which is why undefinedName
// raises nothing. Integers stop at the ends of their range: uint8(250) + 10 is 255.
TEST(Script, Calculates) {
    expectPrinted({
        {"1 + 2 * 3 ^ 2, -2 ^ 2, 2 ^ -1, (1 + 2) * 3", "ans = 19\nans = -4\nans = 0.5\nans = 9"},
        {"[1 2 3] * 2 + [1 1 1]", "ans = [3 5 7]"},
        {"[1 2 3] + [1 2]", "error ZEVRA:SizesDisagree: The sizes of the two sides disagree."},
        {"1:3 == [1 5 3], 3 != 3, !0", "ans = [true false true]\nans = false\nans = true"},
        {"0:0.1:0.3, 3:-1:1, 1:0", "ans = [0 0.1 0.2 0.3]\nans = [3 2 1]\nans = []"},
        {"uint8(250) + 10, int8(-100) - 100, uint8(2.5)", "ans = uint8(255)\nans = int8(-128)\nans = uint8(3)"},
        {"double([1 1 0] && [2 0 0]), double(0 || [0 3]), double([1 0] || 0)",
         "ans = [1 0 0]\nans = [0 1]\nans = [1 0]"},
        {"0 && undefinedName, 1 || undefinedName", "ans = false\nans = true"},
        {"complex(1, 2) * complex(1, -2)", "ans = 5+0i"},
        {"'a' + 1", "ans = 98"},
    });
}

// Within brackets a blank separates elements, and a sign belongs to the next number if a blank
// stands only before it: [1 -2] has two elements, [1 - 2] has one. A single class wins for the
// whole matrix. Text turns 65 into 'A' and true into character 1, uint8 rounds 2.6 to 3, and a
// cell takes 'a' in as an element. Empty parts add nothing. Inside braces, "f 3" is two elements
// and not a command with a word.
TEST(Script, BuildsMatrices) {
    expectPrinted({
        {"[1 -2], [1 - 2], [1 , 2\n3 , 4]", "ans = [1 -2]\nans = -1\nans = [1 2; 3 4]"},
        {"['ab', 'c'; 'def']", "ans = ['abc'; 'def']"},
        {"[65 'b' true], [uint8(1) 2.6]", "ans = 'Ab\x01'\nans = uint8([1 3])"},
        {"[{1}, 'a'], [[], 5], ['' 'x']", "ans = {1 'a'}\nans = 5\nans = 'x'"},
        {"x = [struct('a', 1), struct('a', 2)]; [x.a]", "ans = [1 2]"},
        {"[struct('a', 1), struct('b', 2)]",
         "error ZEVRA:array:FieldsDisagree: Joined structs must have the same fields."},
        {"[[1; 2], 3]", "error ZEVRA:SizesDisagree: The parts of a matrix differ in their number of rows: 2 and 1."},
        {"{1, 2; 3}", "error ZEVRA:SizesDisagree: The rows of a cell have different lengths: 2 and 1."},
        {"f = @(x) x + 1; c = {@sin, f 3}", "c = {@sin @(x) x + 1 3}"},
    });
}

// The meaning of end depends on its place: for the 2 by 3 matrix, a(end) is element 6, but a(end,
// 1) is row 2 and gives 4. Elements count down the columns first, so z(1, 2, 2) is 1 + 2 + 4 = 7.
// With fewer subscripts than dimensions, the last one covers the rest: z(2, end) reads column 2 *
// 2 = 4 and gives 8. c{[1 3]} yields several values, which the brackets join to [1 4 5] with sum
// 10.
TEST(Script, ReadsParts) {
    expectPrinted({
        {"a = [1 2 3; 4 5 6]; a(2, 3), a(end), a(end, 1), a(:, 2), a(1, [1 3])",
         "ans = 6\nans = 6\nans = 4\nans = [2; 5]\nans = [1 3]"},
        {"a = 1:5; a(a > 3), a([true false true]), a(:)", "ans = [4 5]\nans = [1 3]\nans = [1; 2; 3; 4; 5]"},
        {"z = reshape(1:8, 2, 2, 2); z(1, 2, 2), z(2, end), z(:, :, 2), size(z(:, 1, :))",
         "ans = 7\nans = 8\nans = [5 7; 6 8]\nans = [2 1 2]"},
        {"c = {1, 'x', [4 5]}; c{end}(2), c(2), sum([c{[1 3]}])", "ans = 5\nans = {'x'}\nans = 10"},
        {"s = struct('a', {{1, 2}}); s.a{1}{2}", "ans = 2"},
        {"x = 'hello'; x([1 end])", "ans = 'ho'"},
    });
}

// Assigning beyond the end grows the target and fills the gap with zeros, or with [] in cells and
// struct fields. Copies are values: after b = a, a change to either must not show in the other,
// also when both go on growing. A scalar spreads over the whole selection, but any other count has
// to match it. A numeric target keeps its class, so storing 'a' gives 97.
TEST(Script, ChangesParts) {
    // In a(6:10) = a, the five old elements have to be read before the target grows to ten. The
    // fresh1 row creates everything along its path at once: a struct, a cell of two and a struct
    // array of three, hence the size [1 3]. For rows1(end + 1, :), the empty matrix takes its
    // width of 3 from the value stored.
    expectPrinted({
        {"clearx1 = []; clearx1(3) = 5", "clearx1 = [0 0 5]"},
        {"a = [1 2; 3 4]; a(:, end + 1) = [5; 6]; a(1, :) = 0", "a = [0 0 0; 3 4 6]"},
        {"a = [1 2; 3 4]; b = a; b(1) = 9; a, b", "a = [1 2; 3 4]\nb = [9 2; 3 4]"},
        {"fresh1.curves{2}(3).color = 'r'; fresh1.curves{2}(3).color, size(fresh1.curves{2})",
         "ans = 'r'\nans = [1 3]"},
        {"a = []; for k = 1:5, a(end + 1) = k; end; b = a; a(7) = 7; b(end + 1) = 9; a = [a b]",
         "a = [1 2 3 4 5 0 7 1 2 3 4 5 9]"},
        {"c = {}; for k = 1:5, c{end + 1} = k; end; d = c; c(end + 1) = d(1); d{end + 1} = 9; c = [c d]",
         "c = {1 2 3 4 5 1 1 2 3 4 5 9}"},
        {"a = [1 2; 3 4]; a(3, :) = 5; a(5, 3) = 6", "a = [1 2 0; 3 4 0; 5 5 0; 0 0 0; 0 0 6]"},
        {"c = {1 2}; c{3, 1} = 3; c(2, :) = 4; c{3, 2} = 5", "c = {1 2; 4 4; 3 5}"},
        {"s = []; s(1).a = 1; s(1).b = 2; t = s; s(3).b = 3; s(4) = t; a = {s(1).b, s(2).a, s(3).b, s(4).a, count(t)}",
         "a = {2 [] 3 1 1}"},
        {"a = 1:4; a(5) = 5; a(6:10) = a", "a = [1 2 3 4 5 1 2 3 4 5]"},
        {"c = {1}; c{end + 1} = 'x'; c(end + 1) = 5", "c = {1 'x' 5}"},
        {"a = [1 2]; b = a; a = [a 3 b]; a = [a; a]; a = [a [6; 7]]; a = [a; 1:6]; a, b",
         "a = [1 2 3 1 2 6; 1 2 3 1 2 7; 1 2 3 4 5 6]\nb = [1 2]"},
        {"a = [true false]; a = [a true]; class(a), a = [a 2]; a = [a []]; a = [a 'b']; class(a), t = 'a'; t = [t 'b' "
         "t]",
         "ans = 'logical'\nans = 'char'\nt = 'aba'"},
        {"c = {1}; d = c; c = [c {'x' 2}]; c = [c 3]; c = [c; c]; size(c), c{2, 4}, d",
         "ans = [2 4]\nans = 3\nd = {1}"},
        {"[a, b] = size(ones(2, 3))", "a = 2\nb = 3"},
        {"z = zeros(2, 2); z(:, :, 2) = [1 2; 3 4]; size(z), z(2, 1, 2)", "ans = [2 2 2]\nans = 3"},
        {"x = 1:3; x(2) = 'a'; x(5) = 1", "x = [1 97 3 0 1]"},
        {"x = [1 2 3]; x(count(x) + 1) = x(1)", "x = [1 2 3 1]"},
        {"a = [1 2 3]; a([1 2]) = [4 5 6]",
         "error ZEVRA:SizesDisagree: 3 values cannot be stored in a selection of 2."},
        {"x = 1:3; x(2) = []",
         "error ZEVRA:SizesDisagree: No value to store. To remove elements, select the others: x = x([1 3:end]) "
         "or m = m(2:end, :)."},
        {"rows1 = []; rows1(end + 1, :) = [1 2 3]; rows1(end + 1, :) = [4 5 6]", "rows1 = [1 2 3; 4 5 6]"},
        {"planes1([1 2], :, 2) = [1 2 3; 4 5 6]; planes1(:, :, 2), planes2(1, :, :) = ones(1, 3, 2); size(planes2)",
         "ans = [1 2 3; 4 5 6]\nans = [1 3 2]"},
        {"c = {1}; c{} = 2", "error ZEVRA:badsubscript: An assignment needs a subscript."},
        {"x = 5; x.a = 1", "error ZEVRA:NotAStruct: A value of class double has no fields to assign to."},
        {"x = 5; x{1} = 1", "error ZEVRA:NotACell: Braces need a cell, not a value of class double."},
    });
}

// A failing assignment may not leave behind anything its path would have created. Storing three
// values in x(2:3) fails, and c must not have grown to four elements by then. s.b.c(0) fails on
// the subscript, and s must have no field b afterwards. unmade1 must stay undefined.
TEST(Script, AFailedAssignmentChangesNothing) {
    expectPrinted({
        {"c = {1}; try, c{[3 4]} = 5; catch, end, c", "c = {1}"},
        {"c = {1}; try, c{4}.x(2:3) = [1 2 3]; catch, end, c", "c = {1}"},
        {"a = [1 2]; try, a = [a; 3]; catch, end, try, a = [a 3; 4]; catch, end, a", "a = [1 2]"},
        {"s = struct('a', 1); try, s.b.c(0) = 5; catch, end, s.a(3) = 2", "s =\n  a: [1 0 2]"},
        {"try, unmade1.x(0) = 5; catch, end, unmade1",
         "error ZEVRA:UndefinedFunction: Undefined function or variable 'unmade1'."},
    });
}

// A loop takes one column at a time, so [1 2; 3 4] gives [1; 3] and then [2; 4], and a cell gives
// cells of one element rather than their contents. A plain name after catch receives the error,
// but show('x') or an if there is already the first statement of the handler. An empty condition
// counts as false.
TEST(Script, Decides) {
    expectPrinted({
        {"for i = 1:3, if i == 1, show('a'), elseif i == 2, show('b'), else, show('c'), end, end", "a\nb\nc"},
        {"x = 3; while x, x = x - 1; end, x", "x = 0"},
        {"for c = [1 2; 3 4]\n c\nend", "c = [1; 3]\nc = [2; 4]"},
        {"for c = {1, 'a'}, c, end", "c = {1}\nc = {'a'}"},
        {"try, error('My:id', 'no %s', 'way'), catch e, e.identifier, e.message, end", "ans = 'My:id'\nans = 'no way'"},
        {"try, nothing1, end, show('on')", "on"},
        {"try, nothing1, catch show('x'), end, show('y')", "x\ny"},
        {"try, nothing1, catch if 1, show('x'), end, end", "x"},
        {"if [], 1, else, 2, end", "ans = 2"},
    });
}

// A handle captures variables when it is made: f keeps k = 2, so f(1, 3) is 1 * 2 + 3 = 5 although
// k is 5 by then. A name followed by a blank and a word passes that word as text, as in show
// -dqfile. If the name is a variable, the same form is arithmetic, so d -1 gives 2.
TEST(Script, CallsFunctions) {
    expectPrinted({
        {"k = 2; f = @(x, y) x * k + y; k = 5; f(1, 3)", "ans = 5"},
        {"f = @(x) @(y) x + y; g = f(1); g(2)", "ans = 3"},
        {"f = @size; [r, c] = f(ones(2, 3))", "r = 2\nc = 3"},
        {"f = @(e) show(e); f('quiet')", "quiet"},
        {"f = @(x) x; f(1, 2)", "error ZEVRA:args:TooManyInputs: Too many input arguments."},
        {"x = show('nothing back')", "nothing back\nerror ZEVRA:NoOutput: This expression has no value."},
        {"show hello", "hello"},
        {"show 'two words; one'", "two words; one"},
        {"show -dqfile", "-dqfile"},
        {"d = 3; d -1", "ans = 2"},
    });
}

// A single subscript is checked against the number of elements and several against their own
// dimensions, and the message says which. Sizes such as 1e6 by 1e6 have to end in an error too.
// missing1 may not be set by any script in this process.
TEST(Script, EndsInOneClearError) {
    expectPrinted({
        {"missing1", "error ZEVRA:UndefinedFunction: Undefined function or variable 'missing1'."},
        {"missing1(2)", "error ZEVRA:UndefinedFunction: Undefined function or variable 'missing1'."},
        {"x = 1:3; x(4)", "error ZEVRA:IndexOutOfRange: Index 4 is out of range: the number of elements is 3."},
        {"x = ones(2); x(3, 1)", "error ZEVRA:IndexOutOfRange: Index 3 is out of range: the size of dimension 1 is 2."},
        {"x = {1}; x{2}", "error ZEVRA:IndexOutOfRange: Index 2 is out of range: the number of elements is 1."},
        {"x = {1}; x{0}", "error ZEVRA:badsubscript: Subscripts are positive whole numbers or logical values, not 0."},
        {"x = 1; x(1e300)",
         "error ZEVRA:badsubscript: Subscripts are positive whole numbers or logical values, not 1e+300."},
        {"x = 1; x(NaN) = 1",
         "error ZEVRA:badsubscript: Subscripts are positive whole numbers or logical values, not nan."},
        {"zeros(1e6, 1e6)", "error ZEVRA:args:IntegerOutOfRange: Integer value out of range."},
        {"x = []; x(1e9, 1e9) = 1", "error ZEVRA:args:IntegerOutOfRange: Integer value out of range."},
        {"x = struct('a', 1); x.b", "error ZEVRA:nonExistentField: There is no field 'b'."},
    });
}

// Places read name, line and column, counted from 1, and "test" is the name the helper gives its
// text. An error at the end lies one past the last character, hence column 12 for the eleven of
// "for i = 1:3". The whole text is parsed before anything runs, so show('not run') prints nothing.
TEST(Script, NamesThePlaceOfASyntaxError) {
    // The reported quote need not be the faulty one. In the row with 'green, the text goes on to
    // the quote before blue in column 21, so the quote after blue opens a new text and column 26
    // is reported.
    expectPrinted({
        {"x = 'abc", "error ZEVRA:SyntaxError: test:1:5: this quote is never closed"},
        {"x = 2; [x' x']",
         "error ZEVRA:SyntaxError: test:1:10: expected a blank or ',' before '' x''; a text has a quote at each end, "
         "and transpose(x) turns a matrix"},
        {"x = 2; y = x'",
         "error ZEVRA:SyntaxError: test:1:13: this quote is never closed; a text has a quote at each end, and "
         "transpose(x) turns a matrix"},
        {"x = {'red', 'green, 'blue'}",
         "error ZEVRA:SyntaxError: test:1:26: this quote is never closed; a text has a quote at each end, and "
         "transpose(x) turns a matrix"},
        {"x = 2; x.^2",
         "error ZEVRA:SyntaxError: test:1:10: expected a field name before '^'; without the '.', it works element by "
         "element"},
        {"x = [1 ...\n2]",
         "error ZEVRA:SyntaxError: test:1:8: expected a value before '.'; inside brackets, a statement goes on in the "
         "next line"},
        {"show(1 ...\n, 2)",
         "error ZEVRA:SyntaxError: test:1:9: expected a field name before '.'; inside brackets, a statement goes on in "
         "the next line"},
        {"% note", "error ZEVRA:SyntaxError: test:1:1: unexpected character; a comment starts with '#'"},
        {"x = 1 | 2", "error ZEVRA:SyntaxError: test:1:7: unexpected character; 'or' is written '||'"},
        {"x = 1 && || 2", "error ZEVRA:SyntaxError: test:1:10: expected a value before '||'"},
        {"x = 1 ~= 2", "error ZEVRA:SyntaxError: test:1:7: unexpected character; 'not' is written '!'"},
        {"[~, n] = size(1)",
         "error ZEVRA:SyntaxError: test:1:2: unexpected character; a name is needed there, used or not"},
        {"x = {1, 2", "error ZEVRA:SyntaxError: test:1:10: expected '}' before the end of the text"},
        {"show('it's')",
         "error ZEVRA:SyntaxError: test:1:10: expected ',' or ')' before 's'; a text ends at the next quote, and one "
         "within it is written twice"},
        {"x = ('a']", "error ZEVRA:SyntaxError: test:1:9: expected ')' before ']'"},
        {"x = 1 = 2", "error ZEVRA:SyntaxError: test:1:7: unexpected '='"},
        {"for i = 1:3", "error ZEVRA:SyntaxError: test:1:12: expected 'end' before the end of the text"},
        {"3 = x", "error ZEVRA:SyntaxError: test:1:1: only a variable or a part of one can be assigned to"},
        {"show('not run'); x = $", "error ZEVRA:SyntaxError: test:1:22: unexpected character"},
        {"12abc", "error ZEVRA:SyntaxError: test:1:3: a number is followed by a letter"},
        {"x = 1\nend", "error ZEVRA:SyntaxError: test:2:1: 'end' without a statement to which it belongs"},
    });
}

TEST(Script, NamesTheLineInWhichSomethingWasOpened) {
    expectPrinted({
        {"x = 1\ny = (2 + \n  3 4)",
         "error ZEVRA:SyntaxError: test:3:5: expected ')' before '4'; the '(' of line 2 is still open"},
        {"x = [1 2\ny\nz = 3",
         "error ZEVRA:SyntaxError: test:3:3: expected a value before '='; the '[' of line 1 is still open"},
        {"try\n  if 1\ncatch e, end",
         "error ZEVRA:SyntaxError: test:3:1: expected 'end' before 'catch'; the 'if' of line 2 is still open"},
        {"for i = 1:3\n  if i, i, end\n",
         "error ZEVRA:SyntaxError: test:3:1: expected 'end' before the end of the text; the 'for' of line 1 is still "
         "open"},
        {"for i = 1:3\n  while i\n    if i, i, end\nend\ni",
         "error ZEVRA:SyntaxError: test:5:2: expected 'end' before the end of the text; perhaps the 'while' of line 2 "
         "is "
         "still open"},
        {"for i = 1:3\n    if i\n\ti\n\tend\n",
         "error ZEVRA:SyntaxError: test:5:1: expected 'end' before the end of the text; the 'for' of line 1 is still "
         "open"},
        {"for i = 1:3\n  if i\n  else if 2, i, end\n  end\n",
         "error ZEVRA:SyntaxError: test:5:1: expected 'end' before the end of the text; the 'for' of line 1 is still "
         "open"},
        {"if 1\n  2\nelse if 3\n  4\nend",
         "error ZEVRA:SyntaxError: test:5:4: expected 'end' before the end of the text; perhaps the 'if' of line 3 is "
         "still open"},
    });
}

// Only a text that is right so far and merely stops too early goes on. A misplaced ')' is already
// wrong, and an open quote counts as an error too, not as a reason to read another line.
TEST(Script, KnowsWhenATextGoesOn) {
    const struct {
        const char* text;
        bool goesOn;
    } cases[] = {{"x = 1", false}, {"x = [1 2", true}, {"if x", true},
                 {"f(1,\n", true}, {"x = )", false},   {"x = 'a", false}};
    for (const auto& each : cases) EXPECT_EQ(inNeedsMoreInput(each.text), each.goesOn) << each.text;
}

TEST(Script, RecursionEndsInAnErrorAndNotInACrash) {
    std::string folder = testing::TempDir();
    mdAddPath(folder.c_str());
    // The temporary stream closes at the end of this statement, so the file is complete before the
    // script runs.
    std::ofstream(folder + "/calls_itself.q") << "calls_itself\n";
    EXPECT_TRUE(printed("calls_itself").starts_with("error ZEVRA:RecursionLimit: ")) << printed("calls_itself");
    EXPECT_EQ(printed("1 + 1"), "ans = 2");
    // The limit outlasts a single run, so it is kept here and put back after the check with zero.
    const int limit = inGetMaxFrameCount();
    inSetMaxFrameCount(0);
    EXPECT_EQ(printed("f = @(x) x + 1; f(1)"), "ans = 2") << "a prompt that runs nothing could not set it anew";
    inSetMaxFrameCount(limit);

    std::string nested = "x = " + std::string(100000, '(') + "1" + std::string(100000, ')');
    EXPECT_NE(printed(nested).find("nested too deeply"), std::string::npos);
    // A long sum has no brackets at all, yet its chain of operators has to meet the same limit as
    // nested parentheses.
    std::string sum = "x = 1";
    for (int i = 0; i < 100000; ++i) sum += "+1";
    EXPECT_NE(printed(sum).find("nested too deeply"), std::string::npos);
}

// Coroutines have stacks of their own. A forked child may go on in another thread than its parent's.
TEST(Script, RunsOnOtherStacksThanTheFirst) {
    // Runs once on the thread's own stack first, so that a depth limit tied to that stack would
    // show up as a failure in the runs below.
    ASSERT_EQ(printed("1 + 1"), "ans = 2");
    // Static, because makecontext takes a plain function and a lambda can become one only without
    // captures.
    static std::string result;
    std::vector<char> stack(4 << 20);
    ucontext_t coroutine, here;
    getcontext(&coroutine);
    coroutine.uc_stack = {stack.data(), 0, stack.size()};
    // When the coroutine's function returns, control goes on in this context. Without a link the
    // thread would end there. It has to be set before makecontext.
    coroutine.uc_link = &here;
    makecontext(
        &coroutine, [] { result = printed("1 + 1"); }, 0);
    // Saves the present state in here and comes back once the script has run, so the result can be
    // read on the next line.
    swapcontext(&here, &coroutine);
    EXPECT_EQ(result, "ans = 2");
    std::thread([] { result = printed("1 + 2"); }).join();
    EXPECT_EQ(result, "ans = 3");
}

TEST(Script, ValuesMayBeNestedDeeperThanTheStack) {
    // Each round wraps the old value in one more cell, so c and d end up 200000 levels deep while
    // their outer size stays 1 by 1.
    EXPECT_EQ(printed("c = {}; d = {}; for i = 1:200000, c = {c}; d = {d}; end, size(c)"), "ans = [1 1]");
    // c and d are still there from the run before. Comparing them may give up at this depth, but
    // with an error and not a crash.
    EXPECT_TRUE(printed("same(c, d)").starts_with("error ZEVRA:RecursionLimit: "));
    // Overwriting the variables lets go of both deep values, which must not exhaust the stack
    // either.
    EXPECT_EQ(printed("c = 1, d = 1"), "c = 1\nd = 1");
}

// A script file has no scope of its own: it reads there from the caller and leaves here behind, 21
// * 2 = 42. Its syntax errors name the path of the file in place of the caller's text.
TEST(Script, RunsFilesInTheCallersScope) {
    std::string folder = testing::TempDir();
    mdAddPath(folder.c_str());
    std::ofstream(folder + "/sets_values.q") << "here = there * 2;\n";
    EXPECT_EQ(printed("there = 21; sets_values; here"), "here = 42");
    std::ofstream(folder + "/has_a_fault.q") << "x = 1;\nx = = 2;\n";
    EXPECT_EQ(printed("has_a_fault"),
              "error ZEVRA:SyntaxError: " + folder + "/has_a_fault.q:2:5: expected a value before '='");
}
