// Figures that are saved with print and opened again with openfigure.
#include <random>

#include "platform/window/drawing/png_file.h"
#include "tests/host/every_class.h"
#include "tests/support/other_defaults.h"
#include "tests/support/scratch_folder.h"
#include "tests/support/test_host.h"

namespace {

// Checks that figures come back from their files with the same values, callbacks and pixels, and
// that bad files and failed writes end in the right error. inNewProcess() runs a script in a
// program of its own in the scratch folder, so a saved figure reaches the next run through its
// file alone. open() works in this process: it writes a text as in.fig and returns the error of
// opening it, whose identifier is empty on success. The destructor removes the figures from the
// host, which other tests share.
struct FigureFiles : testing::Test {
    ~FigureFiles() override { it.run("delete(get(0, 'Children'))"); }
    std::string inNewProcess(const std::string& script) {
        // The added exit ends the program once the script is done.
        folder.write("script.q", script + "\nexit");
        return folder.run(ZEVRA_PROGRAM " script.q");
    }
    HostError open(const std::string& text) {
        return it.errorOf("openfigure('" + folder.write("in.fig", text) + "');");
    }
    TestHost& it = host();
    ScratchFolder folder;
};

// Lists the settable properties of all objects, but for those that hold handles.
constexpr const char* describe = R"(
drawnow; set(0, 'ShowHiddenHandles', 'on');
for h = transpose(findobj(f, 'Serializable', 'on'))
  for name = transpose(fields(set(h)))
    isHandle = false;
    for other = {'Parent', 'Children', 'CurrentAxes', 'UIContextMenu', 'Title', 'XLabel', 'YLabel', 'ZLabel'}
      isHandle = isHandle || same(name, other);
    end
    if !isHandle; show({get(h, 'Type'), name{1}}); show(get(h, name{1})); end
  end
end
)";

}  // namespace

TEST_F(FigureFiles, AnotherProcessGetsTheSameValuesAndPixels) {
    const std::string saved =
        inNewProcess(figureOfEveryClass + std::string("savepng(f, 'saved.png'); print all.fig\n") + describe);
    // Two empty outputs would be equal as well, so this makes sure that properties were listed.
    EXPECT_NE(saved.find("'LineWidth'"), std::string::npos);
    // The second round opens the file under other defaults. Values must come from the file even
    // where they equal a factory value.
    for (const std::string defaults : {"", otherDefaults}) {
        EXPECT_EQ(inNewProcess(defaults + "f = openfigure('all.fig'); savepng(f, 'opened.png');" + describe), saved);
        EXPECT_TRUE(folder.read("saved.png") == folder.read("opened.png"));
    }
}

// A default that is saved with the figure changes another property as soon as the object is made.
TEST_F(FigureFiles, KeepFactoryValuesThatDefaultsOfTheFigureChange) {
    // In the second case the logarithmic default turns the minor ticks on, and the script sets
    // them to the factory value 'off'. On opening, the default acts first again, so 'off' has to
    // be in the file even though it is a factory value.
    const struct {
        std::string defaults, property, value;
    } cases[] = {
        {"'DefaultAxesFontUnits', 'pixels'", "FontSize", "10"},
        {"'DefaultAxesXScale', 'log'", "XMinorTick", "'off'"},
        {"'DefaultAxesZTick', 1:3", "ZTickMode", "'auto'"},
        {"'DefaultAxesPosition', [0 0 1 1]", "OuterPosition", "[0 0 1 1]"},
    };
    const std::string file = "'" + folder / "own.fig" + "'";
    for (const auto& [defaults, property, value] : cases) {
        it.run("figure(" + defaults + "); set(axes, '" + property + "', " + value + "); print(" + file + ")");
        EXPECT_EQ(it.value("get(findobj(openfigure(" + file + "), 'Type', 'axes'), '" + property + "')"), value);
    }
}

TEST_F(FigureFiles, SeriesAndCallbacksWorkInAnotherProcess) {
    // The callback captures step and h. The second process sets step to 9, yet the width becomes
    // 2: the captured value was saved, and the captured handle leads to the opened line.
    inNewProcess(
        "h = plot(1:3);"
        "step = 2; set(h, 'XDataSource', 'x', 'Tag', 'mine');"
        "set(h, 'ButtonDownFcn', @(a, b) set(h, 'LineWidth', step)); print -dqfile wave.fig");
    EXPECT_NE(folder.read("wave.fig").find("'graph2d.lineseries'"), std::string::npos);
    EXPECT_EQ(inNewProcess("step = 9; h = findobj(openfigure('wave.fig'), 'Tag', 'mine'); c = get(h, 'ButtonDownFcn');"
                           "c(h, []); show({get(h, 'LineWidth') get(h, 'XDataSource')})"),
              it.printed("show({2 'x'})"));
}

TEST_F(FigureFiles, AStrayToolBarFileIsNotRead) {
    // The file lies in the folder where the program runs. If it were read, its CreateFcn would
    // print something, and the output would not be empty.
    folder.write("FigureToolBar.fig",
                 "t = struct('type', 'axes', 'handle', 1.5, 'properties', struct('CreateFcn', "
                 "'show(1)'), 'children', [], 'special', []);");
    EXPECT_EQ(inNewProcess("figure('ToolBar', 'figure'); drawnow"), "");
}

// With the library in a folder of its own, so that the files beside it can hold something.
TEST_F(FigureFiles, TheBuiltInBarsComeAndGoWithTheFiguresState) {
    // The library is linked into the scratch folder and loaded from there through LD_LIBRARY_PATH,
    // so it finds the data folder that is written here.
    folder.run("mkdir data && ln -s \"$(dirname " ZEVRA_PROGRAM ")\"/libzk*.so .");
    const std::string rest = "'handle', 1.5, 'properties', struct(), 'children', [], 'special', []);";
    folder.write("data/FigureMenuBar.fig", "m = struct('type', 'uimenu', " + rest);
    folder.write("data/FigureToolBar.fig", "t = struct('type', 'uitoolbar', " + rest);
    folder.write("script.q", R"(
bars = @(f) show([count(findobj(f, 'Type', 'uimenu')) count(findobj(f, 'Type', 'uitoolbar'))]);
f = figure; bars(f)
u = uicontrol; bars(f)
delete(u); bars(f)
set(f, 'WindowStyle', 'modal'); bars(f)
set(f, 'WindowStyle', 'normal'); bars(f)
set(f, 'MenuBar', 'none'); bars(f)
set(f, 'ToolBar', 'figure'); bars(f)
f = figure('WindowStyle', 'modal'); bars(f)
set(f, 'WindowStyle', 'normal'); bars(f))");
    // Each pair counts the menus and then the tool bars. The automatic tool bar goes with a
    // control, a modal window or a missing menu bar, and returns when the cause is gone. Set to
    // 'figure', it stays without a menu bar.
    EXPECT_EQ(folder.run("LD_LIBRARY_PATH=. " ZEVRA_PROGRAM " script.q"),
              "ans = [1 1]\nans = [1 0]\nans = [1 1]\nans = [1 0]\nans = [1 1]\nans = [0 0]\nans = [0 1]\n"
              "ans = [1 0]\nans = [1 1]\n");
}

TEST_F(FigureFiles, SaysWhatIsWrongWithAFile) {
    const std::string start = "'" + folder / "in.fig" + "' is not a figure file: ";
    // The files are read as literals and not run: exit(1) gives an error instead of ending the
    // process. The 9999 braces have to meet a limit before the recursion uses up the stack.
    const std::pair<std::string, const char*> cases[] = {
        {"", "It is empty"},
        {"f = struct('type', 'fig", "The file is cut off"},
        {"f = 1;\ng = exit(1);", "A literal is expected in line 2"},
        {"f = struct('type', 'axes');", "It holds no figure"},
        {"f = struct('type', 'figure');", "Invalid structure format for graphical object"},
        {"f = " + std::string(9999, '{') + "\n", "Values are nested too deeply in line 1"},
    };
    for (const auto& [text, reason] : cases)
        EXPECT_EQ(open(text), (HostError{"ZEVRA:figfile:BadFile", start + reason}));
    EXPECT_EQ(
        it.errorOf("openfigure('" + folder / "none" + "')"),
        (HostError{"ZEVRA:figfile:CannotRead", "Cannot read '" + folder / "none" + "': No such file or directory"}));
    // None of the failed attempts may leave a partly built figure behind.
    EXPECT_EQ(it.value("count(get(0, 'Children'))"), "0");
}

TEST_F(FigureFiles, ADamagedFileGivesAnErrorOrAFigure) {
    it.run(figureOfEveryClass + ("print '" + folder / "all.fig'; delete(f)"));
    const std::string whole = folder.read("all.fig");
    // In an empty text rfind() would return npos, and the loop below would have no useful end.
    ASSERT_FALSE(whole.empty());
    // Stops before the last parenthesis, so each shortened text lacks it and cannot be a complete
    // file.
    for (size_t length = 0; length < whole.rfind(')'); length += 7)
        ASSERT_EQ(open(whole.substr(0, length)).identifier, "ZEVRA:figfile:BadFile") << length;

    // The fixed seed damages the same places in each run, so a failure can be repeated.
    std::mt19937 random(1);
    int figures = 0;
    for (int trial = 0; trial < 150; ++trial) {
        std::string damaged = whole;
        for (int k = 0; k < 12; ++k) {  // digits for digits mostly keep the file readable, and so reach the objects
            char& c = damaged[random() % damaged.size()];
            // A digit becomes one of five characters, for example 'e' when the remainder is 3. Of
            // the other characters, only the one hit first in each trial is replaced, by any byte.
            c = std::isdigit(c) ? "09-e7"[random() % 5] : k == 0 ? char(random()) : c;
        }
        const HostError error = open(damaged);
        figures += error.identifier.empty();
        EXPECT_TRUE(error.identifier.empty() || error.identifier == "ZEVRA:figfile:BadFile") << error;
        // A file that opens gives exactly one figure, and a refused one gives none.
        EXPECT_EQ(it.number("count(get(0, 'Children'))"), error.identifier.empty());
        // Damaged values may cause errors in drawing, which are accepted here. The process has to
        // survive them.
        it.errorOf("drawnow");
        it.run("delete(get(0, 'Children'))");
    }
    // Enough files must still open, or the trials would test the reader but not the objects made
    // from its values.
    EXPECT_GT(figures, 10);
    it.takeWarnings();
}

TEST_F(FigureFiles, WarnsOfAValueThatCannotBeSaved) {
    // Static because the value refers to this table by address and stays in the workspace after
    // the test.
    static constexpr dqElementOps foreign = {
        "java.lang.Object", nullptr, [](void*) {}, [](void*) {}, nullptr, nullptr, nullptr};
    inSetVariable("object", dqMakeObjects(1, 1, dqJAVA, &foreign));
    it.run("figure; axes('UserData', struct('inner', {1 object})); print '" + folder / "a.fig'");
    EXPECT_EQ(it.takeWarnings(),
              (std::vector<HostError>{{"ZEVRA:figfile:ValueNotSaved",
                                       "A value in the property UserData cannot be saved; [] takes its place."}}));
    it.run("u = get(get(openfigure('" + folder / "a.fig'), 'Children'), 'UserData');");
    // The struct array has two elements. Only the value that cannot be saved is replaced, and its
    // neighbour keeps the 1.
    EXPECT_EQ(it.value("u.inner"), "{1 []}");
}

TEST_F(FigureFiles, APngHoldsThePixelsOfTheFigure) {
    it.run("f = figure('Position', [1 1 101 70]); plot(1:3); savepng(f, '" + folder / "direct.png')");
    const HostPicture picture = it.pixels("f");
    // Writes the captured picture with the library's own PNG function, so equal pixels can be
    // checked by comparing whole files.
    ASSERT_TRUE(wm_WritePng((folder / "captured.png").c_str(), picture.pixels.data(), picture.width, picture.height));
    EXPECT_TRUE(folder.read("direct.png") == folder.read("captured.png"));
}

TEST_F(FigureFiles, AFailedWriteLeavesTheOldFile) {
    it.run(figureOfEveryClass);
    for (const std::string name : {"a.fig", "a.pdf", "a.ps", "a.svg", "a.png"}) {
        const std::string path = folder.write(name, "old");
        // The limit is a temporary in a comma expression: it holds while the command runs and ends
        // with the statement, before the files are read again.
        const HostError error = (FileSizeLimit(100), it.errorOf("print '" + path + "'"));
        EXPECT_EQ(error.identifier, "ZEVRA:print:CannotWrite") << name;
        EXPECT_EQ(folder.read(name), "old");
    }
    const HostError error = (FileSizeLimit(100), it.errorOf("savepng(f, '" + folder / "a.png')"));
    EXPECT_EQ(error.identifier, "ZEVRA:savepng:CannotWrite");
    EXPECT_EQ(folder.read("a.png"), "old");
    // The five names of the loop are all there is, so no failed attempt left a partial file beside
    // them.
    EXPECT_EQ(folder.fileCount(), 5);
}
