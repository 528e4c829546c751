// handle2struct and struct2handle.
#include <bit>

#include "object_model/graphics_object.h"
#include "tests/support/test_host.h"

namespace {

struct SavedFigure : testing::Test {
    SavedFigure() { it.run("f = figure('Visible', 'off'); a = axes; l = line([0 1], [0 1]);"); }
    ~SavedFigure() override {
        it.run("for name = transpose(fields(get(0, 'Default'))), set(0, name{1}, 'remove'), end");
        it.run("delete(get(0, 'Children'))");
    }

    std::vector<std::string> savedNames(const std::string& properties) {
        const dqArray_tag* saved = it.array(properties);
        std::vector<std::string> names;
        for (int k = 0; k < dqFieldCount(saved); ++k) names.emplace_back(dqFieldNameAt(saved, k));
        return names;
    }
    bool saves(const std::string& element, const char* name) {
        return dqFindField(it.array(element + ".properties"), name) >= 0;
    }
    TestHost& it = host();
};

}  // namespace

TEST_F(SavedFigure, RefusesBadArguments) {
    it.run(
        "s = handle2struct(l); e = @(t, h, c) struct('type', t, 'handle', h, 'properties', [], 'children', c, "
        "'special', []); deep = e('axes', 1, []); for k = 1:2000; deep = e('axes', 1, deep); end");
    const char *library = "ZEVRA:Plexiview:qvError", *invalid = "Invalid structure format for graphical object";
    const std::pair<const char*, HostError> cases[] = {
        {"handle2struct(1e9)", {library, "Invalid graphics object handle"}},
        {"handle2struct(f, 'al')", {library, "The optional argument must be 'all'"}},
        {"handle2struct([l f])", {library, "Handles must belong to unrelated objects"}},
        {"struct2handle(s, 'a')", {library, "Second argument must be an array of parent handles"}},
        {"struct2handle(s, a, 'al')", {library, "The optional arguments must be 'convert' and/or 'all'"}},
        {"struct2handle(struct('Type', 'line'), a)", {library, invalid}},
        {"struct2handle(e('line', [], []), a)", {library, invalid}},
        {"struct2handle(e('axes', 1, e(3, 1, [])), f)", {library, invalid}},
        {"struct2handle(deep, f)", {library, invalid}},
        {"struct2handle([s s s], [a a])",
         {"ZEVRA:qv:figfile:SizeMismatch", "Size of parent array must agree with size of structure array"}},
        {"struct2handle([s s], [1e9 a])", {"ZEVRA:qv:figfile:BadHandle", "Invalid parent handle"}},
        {"struct2handle(e('axes', 1, e('figure', 2, [])), f)",
         {"ZEVRA:Plexiview:qvError", "An object of class figure, can not be a child of class axes."}},
    };
    for (const auto& [script, error] : cases) {
        EXPECT_EQ(it.errorOf(script), error) << script;
        EXPECT_EQ(it.value("{get(f, 'Children') == a get(a, 'Children') == l}"), "{true true}") << script;
        EXPECT_NE(it.errorOf("set(l, 'NoSuchName', 1)").identifier, "") << script;  // property errors are on again
    }
}

TEST_F(SavedFigure, SavesWhatDefaultsWouldNotBringBack) {
    it.run("s = handle2struct(a);");
    EXPECT_FALSE(saves("s", "XLim") || saves("s.children", "LineWidth") || saves("s.children", "ButtonDownFcn"));
    it.run("k = line; plain = handle2struct(k); setappdata(k, 'n', 1); marked = handle2struct(k); delete(k);");
    EXPECT_EQ(it.value("plain.properties"), "[]");
    EXPECT_EQ(savedNames("marked.properties"), std::vector<std::string>{"ApplicationData"});

    it.run(
        "set(a, 'XLim', [0 1], 'Units', 'points', 'FontUnits', 'pixels', 'DefaultTextUnits', 'inches');"
        "set(f, 'DefaultLineLineWidth', 0.5, 'DefaultLineTag', 'above'); set(a, 'DefaultLineMarker', 'o');"
        "set(l, 'Marker', 'o', 'Tag', 'above'); s = handle2struct(a); whole = handle2struct(f);");
    EXPECT_TRUE(saves("s", "XLim"));  // manual, though equal to the default
    EXPECT_TRUE(saves("s.children", "LineWidth") && saves("s.children", "Tag"));
    EXPECT_FALSE(saves("s.children", "Marker"));
    EXPECT_FALSE(saves("whole.children.children", "LineWidth") || saves("whole.children.children", "Tag"));
    const std::vector<std::string> names = savedNames("s.properties");
    EXPECT_TRUE(names[0].ends_with("Units") && names[1].ends_with("Units"));
    EXPECT_TRUE(names.back().starts_with("Default") && names.end()[-2].starts_with("Default"));

    it.run("g = struct2handle(whole, 0); k = get(get(g, 'Children'), 'Children');");
    EXPECT_EQ(it.value("{get(k, 'Marker') get(k, 'Tag') get(g, 'DefaultLineTag')}"), "{'o' 'above' 'above'}");
}

TEST_F(SavedFigure, LeavesOutWhatIsNotSerializable) {
    it.run("set(l, 'Serializable', 'off'); s = handle2struct(l, 'ALLof');");
    EXPECT_EQ(it.value("{size(handle2struct(l)) size(s) size(struct2handle(s, a)) size(struct2handle(s, a, 'All'))}"),
              "{[0 1] [1 1] [0 1] [1 1]}");
}

TEST_F(SavedFigure, RestoresLabelsAndTheOrderOfChildren) {
    it.run(
        "set(get(a, 'YLabel'), 'String', 'y'); text(0, 0, 'x'); set(get(a, 'Title'), 'String', 't');"
        "s = handle2struct(a); s.children(3).properties.String = 'default';"  // no special word here
        "b = struct2handle(s, f); kids = get(b, 'Children');");
    EXPECT_EQ(it.value("s.special"), "[4; 0; 2; 0]");
    EXPECT_EQ(it.value("{get(get(b, 'Title'), 'String') get(get(b, 'YLabel'), 'String') get(kids(1), 'String') "
                       "get(kids(2), 'Type') get(f, 'CurrentAxes') == b}"),
              "{'t' 'y' 'default' 'line' true}");
}

// PaperSize is [1 1] in these units.
TEST_F(SavedFigure, KeepsTheSizeOfAPaperInNormalizedUnits) {
    it.run(
        "set(f, 'PaperOrientation', 'landscape', 'PaperSize', [9 7], 'PaperUnits', 'normalized');"
        "g = [copyobj(f, 0) struct2handle(handle2struct(f), 0)]; set(g, 'PaperUnits', 'inches');");
    EXPECT_EQ(it.value("get(g, {'PaperSize' 'PaperType'})"), "{[9 7] '<custom>'; [9 7] '<custom>'}");
}

TEST_F(SavedFigure, TheTopmostAxesIsCurrentWhereTheFileDoesNotSay) {
    it.run("set(axes, 'Tag', 'top'); s = handle2struct(f); s.special = []; g = struct2handle(s, 0);");
    EXPECT_EQ(it.value("get(get(g, 'CurrentAxes'), 'Tag')"), "'top'");
}

TEST_F(SavedFigure, ConvertTranslatesHandlesInValues) {
    it.run(
        "set(a, 'UserData', {[l f 7] struct('h', l) @() l}); s = handle2struct(f);"
        "plain = get(get(struct2handle(s, 0), 'Children'), 'UserData');"
        "b = get(struct2handle(s, 0, 'Convert'), 'Children'); k = get(b, 'Children'); u = get(b, 'UserData');"
        "captured = u{3}; old = s.children.properties.UserData;");
    EXPECT_EQ(it.value("{same(u{1}, [k f 7]) u{2}.h == k captured() == k plain{2}.h == l old{2}.h == l}"),
              "{true true true true true}");
}

TEST_F(SavedFigure, SkipsUnknownTypesAndRefusedValues) {
    it.run(
        "s = handle2struct(l); s.properties.LineWidth = -1; s.properties.Nonsense = 1; s.properties.Tag = 'kept';"
        "s.properties.i_Own = 5; t = s; t.type = 'GObject'; u = s; u.type = 'no.where';"
        "h = struct2handle([t s u], a);");
    const char* unknown = "ZEVRA:struct2handle:UnrecognizedObjectType";
    EXPECT_EQ(it.takeWarnings(), (std::vector<HostError>{{unknown, "Unrecognized object type: no.where"},
                                                         {unknown, "Unrecognized object type: GObject"}}));
    EXPECT_EQ(it.value("{get(h, 'LineWidth') get(h, 'Tag') get(h, 'Own')}"), "{0.5 'kept' 5}");

    it.run(
        "s = handle2struct(f); s.properties.Position = [NaN 1 1 1]; s.properties.PointerShapeCData = 1;"
        "g = struct2handle(s, 0);");
    EXPECT_EQ(it.value("{any(isnan(get(g, 'Position'))) size(get(g, 'PointerShapeCData'))}"), "{false [16 16]}");
}

TEST_F(SavedFigure, CreateFcnsRunOnceParentsFirstAndMayDelete) {
    it.run(
        "set([f a l], 'CreateFcn', 'order = [order get(gcbo, ''Type'')];'); order = '';"
        "struct2handle(handle2struct(f), 0);");
    EXPECT_EQ(it.value("order"), "'figureaxesline'");
    it.run("set(a, 'CreateFcn', 'delete(get(gcbo, ''Parent''))');");
    EXPECT_EQ(it.value("size(struct2handle(handle2struct(f), 0))"), "[0 1]");
}

TEST_F(SavedFigure, OnlyTheDefaultsOfTheSessionThatConcernItCount) {
    it.run(
        "plot(1:3); line('CreateFcn', 'made = get(text(0, 0, ''x''), ''Color'');'); s = handle2struct(f); n = 0;"
        "set(0, 'DefaultFigureVisible', 'off', 'DefaultFigureToolBar', 'none', 'DefaultFigureColor', 'g',"
        "'DefaultTextColor', 'r', 'DefaultLineLineWidth', 7, 'DefaultLineCreateFcn', 'n = n + get(gcbo, "
        "''LineWidth'');');"
        "g = struct2handle(s, 0); k = findobj(g, 'Type', 'line');");
    EXPECT_EQ(it.value("{get(g, 'Visible') get(g, 'ToolBar') get(g, 'Color') made get(k(1), 'LineWidth') n}"),
              "{'off' 'none' [0 0 0] [1 0 0] 0.5 0.5}");
}

TEST_F(SavedFigure, ARootBringsItsOwnDefaultsAndTheOthersStay) {
    it.run(
        "set(0, 'DefaultLineTag', 'x'); s = handle2struct(0); set(0, 'DefaultLineTag', 'old', 'DefaultTextTag', 'y');"
        "struct2handle(s, 0);");
    EXPECT_EQ(it.value("{get(0, 'DefaultLineTag') get(0, 'DefaultTextTag')}"), "{'x' 'y'}");
}

TEST_F(SavedFigure, TheFigureIsToldBeforeAndAfterAlsoWhenAListenerDeletes) {
    struct Listener : QBListener {
        bool eventFired(QBEvent*) override { return ++calls, inEvalCmd("if ishandle(b); delete(b); end", 1) == 0; }
        int calls = 0;
    } listener;
    QBInterface* figure = static_cast<GObject_tag*>(handle2pointer(it.number("f")))->qbi;
    figure->addListener(figure, figure->getDatabaseClass()->getEvent("SerializeEvent"), &listener);
    EXPECT_EQ(it.errorOf("b = figure; handle2struct([f b])").text, "Invalid graphics object handle");
    EXPECT_EQ(listener.calls, 2);
}

TEST_F(SavedFigure, HandleObjectsAreSavedAsMarkedNumbers) {
    it.run(
        "feature('DoubleHandles', 0); o = get(a, 'Children'); feature('DoubleHandles', 1);"
        "set(a, 'UserData', {o @() o}); s = handle2struct(a); b = struct2handle(s, f, 'convert');"
        "u = get(b, 'UserData'); captured = u{2};");
    EXPECT_EQ(dqImags(it.array("s.properties.UserData{1}"))[0], std::bit_cast<double>(0x7E7868608BF02A05));
    EXPECT_EQ(it.value("{class(u{1}) get(u{1}, 'Parent') == b get(captured(), 'Parent') == b}"),
              "{'handle.handle' true true}");
}

TEST_F(SavedFigure, ContextMenusGetTheirUsersBack) {
    it.run(
        "m = uicontextmenu; k = line; set([l k], 'UIContextMenu', m); s = handle2struct([m a]);"
        "made = struct2handle(s, figure('Visible', 'off')); lines = get(made(2), 'Children');");
    EXPECT_EQ(it.value("{same(s(1).special, [l; k]) get(lines(1), 'UIContextMenu') == made(1) "
                       "get(lines(2), 'UIContextMenu') == made(1)}"),
              "{true true true}");
    it.run("set(k, 'Serializable', 'off'); struct2handle(handle2struct(f), 0);");
    EXPECT_EQ(
        it.takeWarnings(),
        (std::vector<HostError>{{"ZEVRA:struct2handle:CannotFindParent", "Cannot find parent for context menu"}}));
}
