// The requests that the dialog commands pass to the window layer, and how they return the user's choice.
#include "platform/window/window.h"
#include "tests/commands/command_test.h"

namespace {

// Puts recording functions in place of the window layer's dialog hooks, so that a script's dialog
// command ends here instead of at a user. A hook writes its request into asked and then answers
// from chosenNames. The test compares that text, or the values that the command made of the
// answer. The colour and font hooks also run the script in during before they answer, which lets
// user code change things while the dialog is up. The hooks are plain functions and can reach the
// fixture only through these variables, so its constructor resets the answer and the script.
std::string asked, during;
const char* chosenNames;  // null: the user cancels, also in the colour and font dialogs

// Records the last filter alone, so count must be at least 1. A null string becomes '-', which
// sets it apart from one without characters.
int answerFile(SelectFileParamInfo* info) {
    const auto text = [](const char* given) { return std::string(given ? given : "-") + '|'; };
    asked = text(info->title) + text(info->startDirectory) + text(info->defaultName) +
            text(info->patterns[info->count - 1]) +
            text(info->descriptions ? info->descriptions[info->count - 1] : nullptr) + std::to_string(info->x) +
            (info->multiSelect ? " several" : "");
    if (!chosenNames) return 0;
    // Both strings are fresh copies, so the pointer in chosenNames, which comes from a literal, is
    // not handed out.
    info->directory = utStrdup("/dir/");
    info->names = utStrdup(chosenNames);
    info->multiSelect = 1;
    return 1;
}

int answerColor(double* red, double* green, double* blue, const char* title) {
    asked = testing::PrintToString(std::vector{*red, *green, *blue}) + (title ? title : "");
    // Runs after the request is recorded and before the answer is written, so the command still
    // waits for its hook when the script takes effect.
    inEvalCmd(during.c_str(), 0);
    if (chosenNames) *red = 0.5, *green = 0.25, *blue = 0;
    return chosenNames != nullptr;
}

int answerFont(WinRec* window, bool given, dqFont* font, const char*) {
    asked = font->getName() + (' ' + std::to_string(int(font->getSize()))) + (given ? " given" : "") +
            (window ? " in window" : "");
    inEvalCmd(during.c_str(), 0);
    // The font changes even when the user cancels, so that the return value alone says whether to
    // apply it. ChooseFonts expects 0 and the old size of 9 in that case.
    font->setSize(20);
    font->setWeight(3);
    return chosenNames != nullptr;
}

struct DialogCommands : CommandTest {
    DialogCommands() {
        wsDialogHooks = {answerFile, answerFile, answerColor, answerFont};
        chosenNames = nullptr;
        during.clear();
    }
    ~DialogCommands() override { wsDialogHooks = old; }
    // A script has to reach a hook, because asked keeps the text of the latest dialog.
    void expectAsked(std::initializer_list<Case> cases) {
        for (const Case& each : cases) {
            it.run(each.script);
            EXPECT_EQ(asked, each.expected) << each.script;
        }
    }
    // This initializer runs before the constructor's body, so it copies the hooks as they were
    // before the replacement.
    const DialogHooks old = wsDialogHooks;
};

}  // namespace

TEST_F(DialogCommands, AskForFiles) {
    // A path is split at its last separator: 'data\*.txt' gives the directory data and the pattern
    // *.txt. For '/x.tar.gz' the pattern comes from the last extension, *.gz, and the position 7.9
    // is cut to 7.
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
    // No names are chosen yet, so the command is cancelled and its three outputs are the number 0.
    it.run("[a, b, c] = uiopenfile;");
    // The one string comes back whole from the plain call and is split at the semicolon when
    // MultiSelect is on.
    chosenNames = "a;b.txt";
    it.run("[name, folder, filter] = uiopenfile;");
    expectValues({{"{a b c name folder filter}", "{0 0 0 'a;b.txt' '/dir/' 2}"},
                  {"uiopenfile('MultiSelect', 'on')", "{'a' 'b.txt'}"},
                  {"uichoosedir", "'/dir/'"}});
}

TEST_F(DialogCommands, ChooseColors) {
    it.run("a = axes('Color', 'none');");
    expectAsked({{"uisetcolor('red')", "{ 1, 1, 1 }red"}, {"uisetcolor(f, 'Paper')", "{ 0, 0, 1 }Paper"}});
    // A cancelled dialog returns the colour that it started from, or 0 without one. 'none' has no
    // channels, so [0 0 0] stands in for it while the property stays as it was.
    expectValues({{"{uisetcolor uisetcolor([1 0 0]) uisetcolor(a) get(a, 'Color')}", "{0 [1 0 0] [0 0 0] 'none'}"}});
    chosenNames = "";
    expectValues({{"{uisetcolor(a) get(a, 'Color')}", "{[0.5 0.25 0] [0.5 0.25 0]}"}});
    expectErrors("ZEVRA:native_uisetcolor:", {{"uisetcolor('a', 'b')", "TitleMustBeLastParam"},
                                              {"uisetcolor(f, 1)", "BadArguments"},
                                              {"uisetcolor(0.123)", "BadHandle"},
                                              {"uisetcolor(0)", "ColorSelectionNotSupported"}});
    // Deleting the figure takes the axes with it. The colour must be returned although there is
    // nothing left to set.
    during = "delete(f)";
    expectValues({{"uisetcolor(a)", "[0.5 0.25 0]"}});
}

TEST_F(DialogCommands, ChooseFonts) {
    it.run("t = text(0, 0, 'a', 'FontName', 'Courier', 'FontSize', 9); all = [t gca uicontrol];");
    expectAsked(
        {{"uisetfont('Title')", "Helvetica 10"},
         {"uisetfont(struct('FontSize', 14, 'FontUnits', 'pixels', 'FontWeight', 'heavy'))", "Helvetica 14 given"},
         {"uisetfont(t)", "Courier 9 given in window"}});
    expectValues({{"{uisetfont(t) get(t, 'FontSize')}", "{0 9}"}});
    chosenNames = "";
    it.run("for h = all, uisetfont(h); end; s = uisetfont;");
    expectValues({{"get(all, {'FontSize' 'FontWeight'})", "{20 'bold'; 20 'bold'; 20 'bold'}"},
                  {"{s.FontName s.FontUnits s.FontSize s.FontWeight s.FontAngle}",
                   "{'Helvetica' 'points' 20 'bold' 'normal'}"}});
    expectErrors("ZEVRA:native_uisetfont:",
                 {{"uisetfont(f)", "FontSelectionNotSupported"}, {"uisetfont(t, 1)", "BadArguments"}});
    during = "delete(f)";
    // No value is compared: what counts is that the command gets past the loss of its text object.
    it.run("s = uisetfont(t);");
}
