/*
 * Pins what built-in functions print when called from script text, and the identifier and message
 * of the errors they raise. Each row holds a script and its whole expected output, one printed
 * line for each unsuppressed value.
 */
#include "tests/platform/core/script/run.h"

TEST(Builtins, GiveWhatScriptsExpect) {
    // sprintf reuses its format for each element, and '%d' writes what is no whole number it can
    // hold in another notation: [1 2.5 1e20] gives '1,2.5,1e+20,'. Halves round away from zero, so
    // round(-2.5) is -3. mod(-1, 3) is -1 + 3 = 2. Conversions to integers stop at the ends of the
    // range, so uint64(-1) is 0, and NaN becomes 0.
    expectPrinted({
        {"sprintf('%d %5.2f %s|', 3, pi, 'ab')", "ans = '3  3.14 ab|'"},
        {"sprintf('%d,', [1 2.5 1e20]), sprintf('100%%'), sprintf('%s', 65)",
         "ans = '1,2.5,1e+20,'\nans = '100%'\nans = '65'"},
        {"sprintf('%g %d %+.1f', 0/0, 0/0, Inf - Inf)", "ans = 'nan nan +nan'"},
        {"sprintf('%3000000000d', 1)", "error ZEVRA:sprintf:TooLong: The formatted text is too long."},
        {"sprintf('%n', 1)", "error ZEVRA:sprintf:BadFormat: The format '%n' is not understood."},
        {"str2double(' 1.5 '), str2double('1x'), str2double(''), str2double('-Inf')",
         "ans = 1.5\nans = NaN\nans = NaN\nans = -Inf"},
        {"getcolumn('x', 2, 'expression')", "ans = 'x(:,2)'"},
        {"fields(struct('a', 1, 'b', 2))", "ans = {'a'; 'b'}"},
        {"char({'ab', 'cde'}), double('a'), logical([0 2])", "ans = ['ab '; 'cde']\nans = 97\nans = [false true]"},
        {"size(struct('a', {1, 2})), size(struct([])), size(cell(2, 3))", "ans = [1 1]\nans = [0 0]\nans = [2 3]"},
        {"min([3 1 NaN]), max([1 5; 7 2]), max(3, [1 4]), sum([1 2; 3 4])",
         "ans = 1\nans = [7 5]\nans = [3 4]\nans = [4 6]"},
        {"mod(-1, 3), mod(5, 0), round(-2.5), any([0 1]), all([]), isnan([1 NaN])",
         "ans = 2\nans = 5\nans = -3\nans = true\nans = true\nans = [false true]"},
        {"flipud([1 2; 3 4]), transpose([1 2]), reshape(1:4, 2, 2)",
         "ans = [3 4; 1 2]\nans = [1; 2]\nans = [1 3; 2 4]"},
        {"reshape(1:4, 3, 2)", "error ZEVRA:SizesDisagree: The new shape has to hold as many elements as before: 4."},
        {"int64(1e300), uint64(-1), int32(NaN)", "ans = int64(9223372036854775807)\nans = uint64(0)\nans = int32(0)"},
        {"check(1 == 2, 'sums')", "error ZEVRA:check:Failed: Check failed: sums."},
        {"checkerror('ZEVRA:UndefinedFunction', 'nothing1')", ""},
        {"checkerror('A:b', 'x = 1;')", "error ZEVRA:check:Failed: 'x = 1;' should have raised A:b."},
        {"error('50%')", "error : 50%"},
    });
}
