// What the dialog commands ask of the window layer, and what they make of its answers.
#include "platform/window/window.h"
#include "tests/commands/command_test.h"

namespace {

std::string asked, during;
const char* chosenNames;  // null: the user cancels, also in the colour and font dialogs

int answerFile(SelectFileParamInfo* info) {
    const auto text = [](const char* given) { return std::string(given ? given : "-") + '|'; };
    asked = text(info->title) + text(info->startDirectory) + text(info->defaultName) +
            text(info->patterns[info->count - 1]) +
            text(info->descriptions ? info->descriptions[info->count - 1] : nullptr) + std::to_string(info->x) +
            (info->multiSelect ? " several" : "");
    if (!chosenNames) return 0;
    info->directory = utStrdup("/dir/");
    info->names = utStrdup(chosenNames);
    info->multiSelect = 1;
    return 1;
}

int answerColor(double* red, double* green, double* blue, const char* title) {
    asked = testing::PrintToString(std::vector{*red, *green, *blue}) + (title ? title : "");
    inEvalCmd(during.c_str(), 0);
    if (chosenNames) *red = 0.5, *green = 0.25, *blue = 0;
    return chosenNames != nullptr;
}

struct DialogCommands : CommandTest {
    DialogCommands() {
        wsDialogHooks = {answerFile, answerFile, answerColor, nullptr};
        chosenNames = nullptr;
        during.clear();
    }
    ~DialogCommands() override { wsDialogHooks = old; }
    void expectAsked(std::initializer_list<Case> cases) {
        for (const Case& each : cases) {
            it.run(each.script);
            EXPECT_EQ(asked, each.expected) << each.script;
        }
    }
    const DialogHooks old = wsDialogHooks;
};

}  // namespace

TEST_F(DialogCommands, AskForFiles) {
    expectAsked({
        {"uiopenfile", "Select File to Open|-|-|*.*|All Files (*.*)|0"},
        {"uiopenfile('data\\*.txt', 'Pick', 'm', 'on')", "Pick|data|-|*.txt|-|0 several"},
        {"uisavefile('/x.tar.gz', 'Location', [7.9 8])", "Select File to Write|/|x.tar.gz|*.gz|-|7"},
        {"uisavefile({'*.a' 'A'; '*.b' 'B'}, '', 'in/new')", "Select File to Write|in|new|*.b|B|0"},
        {"uisavefile('x', 'Old', 3, 4)", "Old|-|x|*.*|All Files (*.*)|3"},
        {"uichoosedir('m', 'l')", "l|m|-|*|-|0"},
    });
    EXPECT_EQ(it.takeWarnings().at(0).identifier, "ZEVRA:FileDialog:ObsoletedSyntax");
    const Case refused[] = {
        {"uiopenfile('x', 1)", "TITLE argument must be a string."},
        {"uiopenfile(cell(2, 3))", "FILTERSPEC argument must be a string or an M by 1 or M by 2 cell array."},
        {"uiopenfile({1})", "All elements of FILTERSPEC cell array must be strings."},
        {"uiopenfile('x', 'y', 1)", "File argument must be a string."},
        {"uichoosedir(1)", "STARTPATH argument must be a string."},
        {"uiopenfile('multi')", "The MultiSelect parameter value must be a string specifying on/off."},
        {"uiopenfile('loc', 1)", "The Location parameter value must be a 2 element vector."},
        {"uisavefile('x', 'y', 'MultiSelect', 'on')", "Unrecognized input arguments."},
    };
    for (const Case& each : refused)
        EXPECT_EQ(it.errorOf(each.script), (HostError{"ZEVRA:FileDialog:IncorrectInput", each.expected}));
}

TEST_F(DialogCommands, ReturnTheChosenFiles) {
    it.run("[a, b, c] = uiopenfile;");
    chosenNames = "a;b.txt";
    it.run("[name, folder, filter] = uiopenfile;");
    expectValues({{"{a b c name folder filter}", "{0 0 0 'a;b.txt' '/dir/' 2}"},
                  {"uiopenfile('MultiSelect', 'on')", "{'a' 'b.txt'}"},
                  {"uichoosedir", "'/dir/'"}});
}

TEST_F(DialogCommands, ChooseColors) {
    it.run("a = axes('Color', 'none');");
    expectAsked({{"uisetcolor('red')", "{ 1, 1, 1 }red"}, {"uisetcolor(f, 'Paper')", "{ 0, 0, 1 }Paper"}});
    expectValues({{"{uisetcolor uisetcolor([1 0 0]) uisetcolor(a) get(a, 'Color')}", "{0 [1 0 0] [0 0 0] 'none'}"}});
    chosenNames = "";
    expectValues({{"{uisetcolor(a) get(a, 'Color')}", "{[0.5 0.25 0] [0.5 0.25 0]}"}});
    expectErrors("ZEVRA:native_uisetcolor:", {{"uisetcolor('a', 'b')", "TitleMustBeLastParam"},
                                              {"uisetcolor(f, 1)", "BadArguments"},
                                              {"uisetcolor(0.123)", "BadHandle"},
                                              {"uisetcolor(0)", "ColorSelectionNotSupported"}});
    during = "delete(f)";
    expectValues({{"uisetcolor(a)", "[0.5 0.25 0]"}});
}
