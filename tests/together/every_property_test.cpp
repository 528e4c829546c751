// Every settable property of every class gets another value, in a figure that was drawn before: the figure has to
// repaint what the change shows, whichever renderer draws it, and copies and saved figures have to keep it.
#include <map>
#include <memory>
#include <sstream>

#include "host/windows_of_figures.h"
#include "include/axes.h"
#include "include/graphics_objects.h"
#include "platform/window/hidden_windows.h"
#include "platform/window/window.h"
#include "tests/platform/window/virtual_display.h"
#include "tests/support/other_defaults.h"
#include "tests/support/property_values.h"
#include "tests/support/scratch_folder.h"
#include "tests/support/test_host.h"

namespace {

// OpenGL needs a display, which slows the tests down, so only one run of this program has it. It must start before
// main.
const bool withOpenGL = getenv("TEST_OPENGL");
const auto server = withOpenGL ? std::make_unique<VirtualDisplay>() : nullptr;

struct Scene {
    const char* name;
    const char* make;  // statements that make h in the figure f, whose axes are a
};
std::ostream& operator<<(std::ostream& out, const Scene& scene) { return out << scene.name; }

#define BOX "'Units', 'pixels', 'Position', [60 40 120 80]"
const Scene scenes[] = {
    {"figure", "h = f; plot(1:9);"},
    {"axes", "h = a; surface([1 5 9], [1 5 9], [0 1 0; 1 0 1; 0 1 0] / 2); line([2 7], [3 8]);"},
    {"axes_in_space",
     "h = a; set(a, 'View', [-30 40]); surface([1 5 9], [1 5 9], [0 1 0; 1 0 1; 0 1 0] / 2); light('Position', [1 2 "
     "3]);"},
    {"line", "h = line([2 5 8], [2 7 3], 'Marker', 'o');"},
    {"series", "h = plot([2 5 8], [2 7 3], 'o-', 'YDataSource', 'y'); set(a, 'XLim', [0 10], 'YLim', [0 10]);"},
    {"text", "h = text(2, 4, 'Some text');"},
    {"label", "h = get(a, 'YLabel'); set(h, 'String', 'Label');"},
    {"title", "h = get(a, 'Title'); set(h, 'String', 'Title');"},
    {"patch", "h = patch([2; 6; 4], [2; 3; 7], 'r', 'Marker', 'o');"},
    {"surface", "h = surface([2 6], [2 7], zeros(2), 'Marker', 'o');"},
    {"image", "h = image('XData', [3 5], 'YData', [3 6], 'CData', [1 20; 40 60]);"},
    {"rectangle", "h = rectangle('Position', [2 2 4 5]);"},
    {"light", "patch([2 4 6], [2 7 3], [0.1 0.5 0.2], 'w', 'AmbientStrength', 0); h = light('Position', [2 3 1]);"},
    {"qvgroup", "h = qvgroup('Parent', a); line([2 6], [2 7], 'Parent', h);"},
    {"qvtransform", "h = qvtransform('Parent', a); line([2 6], [2 7], 'Parent', h);"},
    {"uipanel", "h = uipanel(f, 'Title', 'Panel', " BOX "); axes('Parent', h);"},
    {"uicontainer", "h = uicontainer(f, " BOX "); axes('Parent', h);"},
    {"uiflowcontainer", "h = uiflowcontainer(f, " BOX "); uipanel(h); uipanel(h);"},
    {"uigridcontainer", "h = uigridcontainer(f, " BOX ", 'GridSize', [1 2]); uipanel(h); uipanel(h);"},
    {"uicontrol", "h = uicontrol(f, 'String', 'Go');"},
    {"uitable", "h = uitable(f, 'Data', [1 2; 3 4]);"},
    {"uimenu", "h = uimenu(f, 'Label', 'Go');"},
    {"uicontextmenu", "h = uicontextmenu('Parent', f); uimenu(h, 'Label', 'Go');"},
    {"uitoolbar", "h = uitoolbar(f);"},
    {"uipushtool", "h = uipushtool(uitoolbar(f));"},
    {"uitoggletool", "h = uitoggletool(uitoolbar(f));"},
    {"uisplittool", "h = uisplittool(uitoolbar(f));"},
    {"uitogglesplittool", "h = uitogglesplittool(uitoolbar(f));"},
};

// What a copy or a file does not have to keep, and what not every renderer draws.
enum Road { copied = 1, saved = 2, drawn = 4 };
const struct {
    std::string_view property;  // a name, or a scene and a name
    int roads;
} exceptions[] = {
    {"Parent", copied | saved},  // the handles of the copies are others
    {"Children", copied | saved},
    {"UIContextMenu", copied | saved},
    {"CurrentAxes", copied | saved},
    {"CurrentObject", copied | saved},
    {"XLabel", copied | saved},
    {"YLabel", copied | saved},
    {"ZLabel", copied | saved},
    {"axes.Title", copied | saved},
    {"axes_in_space.Title", copied | saved},
    {"Annotation", copied | saved},
    {"Editing", copied | saved},      // ends with the editor
    {"FixedColors", copied | saved},  // those of the window, which fills them when it is drawn
    {"Extent", copied | saved},       // measured
    {"Selected", saved},              // what the user did last, not how the figure looks
    {"SelectionType", saved},
    {"CurrentCharacter", saved},
    {"figure.CurrentPoint", copied | saved},
    {"XDisplay", saved},  // another display has others
    {"XVisual", saved},
    {"XVisualMode", saved},
    {"label.Position", saved},  // placed anew, because the reader's fonts may differ
    {"title.Position", saved},
    {"Renderer", drawn},
    {"RendererMode", drawn},
    {"axes.DrawMode", drawn},  // painters: the order of the objects
    {"light.Color", drawn},    // painters has no light
    {"light.Position", drawn},
    {"light.Style", drawn},
    {"light.Visible", drawn},
    {"AmbientLightColor", drawn},
    {"patch.FaceVertexCData", drawn},  // nor colours in RGB for each corner
    {"surface.EdgeColor", drawn},      // nor blends colours along edges
    {"patch.ZData", drawn},            // in a view from above only the depth buffers see heights
    {"surface.ZData", drawn},
    {"EdgeAlpha", drawn},  // only OpenGL blends with what lies behind
    {"FaceAlpha", drawn},
    {"AlphaData", drawn},
    {"AlphaDataMapping", drawn},
};

class EveryProperty : public testing::TestWithParam<Scene> {
protected:
    EveryProperty() { it.run("set(0, 'ShowHiddenHandles', 'on')"); }
    ~EveryProperty() override {
        it.run("delete(get(0, 'Children')); set(0, 'ShowHiddenHandles', 'off')");
        it.takeWarnings();
    }

    // A fresh figure each time, because what one value hides would hide the next one too.
    void make() {
        it.run(
            "delete(get(0, 'Children')); f = figure('Position', [20 20 288 192], 'Color', 'w');"
            "a = axes('XLim', [0 10], 'YLim', [0 10], 'ZLim', [-1 1]);" +
            std::string(GetParam().make) + "drawnow");
    }
    void set(const std::string& property, const std::string& value) {
        it.errorOf("set(h, '" + property + "', " + value + ")");        // some words need a display
        it.run("if !ishandle(f), f = get(0, 'Children'); h = f; end");  // IntegerHandle changes the handle
    }

    std::vector<std::string> textsOf(const std::string& cell) {
        std::vector<std::string> texts;
        for (int i = 1, count = int(it.number("count(" + cell + ")")); i <= count; ++i) {
            const std::string quoted = it.value(cell + "{" + std::to_string(i) + "}");
            texts.push_back(quoted.substr(1, quoted.size() - 2));
        }
        return texts;
    }

    // Calls check(property, values) for each property that does not hold a handle. The values are all its words, and
    // the value of the table.
    template <class Check>
    void forEachProperty(Check check) {
        make();
        const std::string type = textsOf("{get(h, 'Type')}")[0];
        for (const std::string& property : textsOf("fields(set(h))")) {
            if (isException(property, copied)) continue;
            std::vector<std::string> values;
            for (const std::string& word : textsOf("set(h, '" + property + "')")) values.push_back("'" + word + "'");
            if (const char* listed = valueFor(type, property)) values.push_back(listed);
            EXPECT_FALSE(values.empty()) << property << " needs a line in property_values.h";
            check(property, values);
        }
    }
    // A figure without a colour keeps whatever was there before.
    static bool dependsOnTheLastPicture(const std::string& property, const std::string& value) {
        return GetParam().name == std::string("figure") && property == "Color" && value == "'none'";
    }
    static bool isException(const std::string& property, Road road) {
        for (const auto& [name, roads] : exceptions)
            if ((roads & road) && (name == property || name == GetParam().name + ("." + property))) return true;
        return false;
    }

    TestHost& it = host();
};

// What the window shows after the repaints that were asked for, and no others.
std::vector<uint32_t> shown() {
    host().run("drawnow");
    WinRec* window = program::windowOfFigure(host().array("f"));
    wm_CommitUpdatesEvenIfHidden(window);
    zkrect rect;
    wm_GetWindowRect(window, &rect);
    return capturePixels(window, {0, 0, rect.bottom - rect.top, rect.right - rect.left});
}

// Another background repaints the whole window. Each axes also computes its layout anew, or a change that it missed
// would be missing from both pictures.
void repaintAll() {
    TestHost& it = host();
    it.run("old = get(f, 'Color'); set(f, 'Color', [0.1 0.9 0.5]); drawnow; set(f, 'Color', old)");
    const dqArray_tag* axes = it.array("findobj(f, 'Type', 'axes')");
    for (int i = 0; i < dqCount(axes); ++i)
        recompute_axis_render_data(static_cast<GObject_tag*>(handle2pointer(dqReals(axes)[i])));
}

TEST_P(EveryProperty, IsRepaintedWhenItChanges) {
    forEachProperty([this](const std::string& property, const std::vector<std::string>& values) {
        std::map<std::string, std::string> drawnBy;  // by value: the renderers that show the change
        std::string all;
        for (const std::string renderer : {"painters", "zbuffer", "opengl"}) {
            if (renderer == "opengl" && !withOpenGL) continue;
            all += renderer + " ";
            make();
            it.run("set(f, 'Renderer', '" + renderer + "')");
            for (const std::string& value : values) {
                if (dependsOnTheLastPicture(property, value)) continue;
                const std::vector<uint32_t> before = shown();
                set(property, value);
                const std::vector<uint32_t> partial = shown();
                repaintAll();
                EXPECT_TRUE(partial == shown()) << property << " = " << value << ", " << renderer;
                if (partial != before) drawnBy[value] += renderer + " ";
            }
        }
        if (isException(property, drawn)) return;
        for (const auto& [value, renderers] : drawnBy) EXPECT_EQ(renderers, all) << property << " = " << value;
    });
}

// The change comes in the middle of the layout, which runs while the figure is drawn.
TEST_P(EveryProperty, IsShownWhenAResizeFcnChangesIt) {
    forEachProperty([this](const std::string& property, const std::vector<std::string>& values) {
        make();
        it.run("w = uiflowcontainer(f, 'Position', [0 0 0.1 0.1]); p = uipanel(w); drawnow");
        for (const std::string& value : values) {
            if (dependsOnTheLastPicture(property, value)) continue;
            it.run(
                "value = " + value + "; name = '" + property +
                "'; set(p, 'ResizeFcn', 'set(h, name, value); if !ishandle(f), f = get(0, ''Children''); h = f; end');"
                "set(w, 'Margin', 7 - get(w, 'Margin'));");
            const std::vector<uint32_t> drawn = shown();
            it.run("set(p, 'ResizeFcn', '')");
            repaintAll();
            EXPECT_TRUE(drawn == shown()) << property << " = " << value;
        }
    });
}

// Prints the object at `place` among those of the figure f.
constexpr const char* describe = "drawnow; all = findobj(f); show(get(all(place)))\n";

// The printed values by property.
std::map<std::string, std::string> valuesIn(const std::string& printed) {
    std::map<std::string, std::string> values;
    std::istringstream lines(printed);
    std::string name;
    for (std::string line; std::getline(lines, line);) {
        const size_t colon = line.find(':');
        if (line.starts_with("  ") && std::isupper(line[2]) && colon != line.npos) name = line.substr(2, colon - 2);
        values[name] += line;
    }
    return values;
}

struct Look {
    std::string values, picture;
};

struct EveryKeptProperty : EveryProperty {
    void makeWith(const std::string& property, const std::string& value) {
        make();
        set(property, value);
        it.run("one = f; all = findobj(f); place = 1; while all(place) != h, place = place + 1; end");
    }
    Look look() {
        const std::vector<uint32_t> pixels = it.pixels("f").pixels;
        return {it.printed(describe), {reinterpret_cast<const char*>(pixels.data()), pixels.size() * sizeof pixels[0]}};
    }
    void expectKept(const Look& seen, const Look& wanted, Road road, const std::string& what) {
        std::map<std::string, std::string> other = valuesIn(seen.values);
        for (const auto& [name, value] : valuesIn(wanted.values)) {
            if (isException(name, road)) continue;
            EXPECT_EQ(other[name], value) << "after " << what;
        }
        EXPECT_TRUE(seen.picture == wanted.picture) << "another picture after " << what;
    }
};

TEST_P(EveryKeptProperty, IsCopiedAndSaved) {
    forEachProperty([this](const std::string& property, const std::vector<std::string>& values) {
        for (const std::string& value : values) {
            if (dependsOnTheLastPicture(property, value)) continue;
            makeWith(property, value);
            const Look wanted = look();
            it.run("f = copyobj(one, 0);");
            expectKept(look(), wanted, copied, property + " = " + value);
            if (isException(property, saved)) continue;
            it.run("f = struct2handle(handle2struct(one), 0, 'convert');");
            expectKept(look(), wanted, saved, property + " = " + value);
        }
    });
}

// A value that changes others is saved with them, after they got their factory values again. Files leave those out as a
// rule.
TEST_P(EveryKeptProperty, LeavesOthersAtTheirFactoryValues) {
    forEachProperty([this](const std::string& property, const std::vector<std::string>& values) {
        const bool makesHugeWindows = GetParam().name == std::string("figure") && property == "Units";
        if (isException(property, saved) || makesHugeWindows) return;
        for (const std::string& value : values) {
            make();
            it.run("one = f; all = findobj(f); place = 1; while all(place) != h, place = place + 1; end");
            std::map<std::string, std::string> before = valuesIn(it.printed(describe));
            makeWith(property, value);
            for (const auto& [other, changed] : valuesIn(it.printed(describe))) {
                if (other == property || changed == before[other] || isException(other, saved)) continue;
                makeWith(property, value);
                if (!it.errorOf("set(h, '" + other + "', 'factory')").identifier.empty()) continue;
                const Look wanted = look();
                it.run("f = struct2handle(handle2struct(one), 0, 'convert');");
                expectKept(look(), wanted, saved, property + " = " + value + " and " + other + " = factory");
            }
        }
    });
}

TEST_P(EveryKeptProperty, IsOpenedByAnotherProcess) {
    const ScratchFolder folder;
    std::vector<std::pair<std::string, Look>> wanted;  // by what was set
    std::string script = otherDefaults + std::string("set(0, 'ShowHiddenHandles', 'on');\n");
    forEachProperty([&](const std::string& property, const std::vector<std::string>& values) {
        if (isException(property, saved)) return;
        makeWith(property, values.back());
        const std::string file = std::to_string(wanted.size());
        it.run("savepng(f, '" + folder / file + ".png'); set(0, 'CurrentFigure', f); print '" + folder / file +
               ".fig'");
        wanted.push_back({property + " = " + values.back(), {it.printed(describe), folder.read(file + ".png")}});
        script += "f = openfigure('" + file + ".fig'); place = " + it.value("place") + "; savepng(f, '" + file +
                  ".png');" + describe + "delete(f); show('--')\n";
    });
    folder.write("open.q", script);
    std::istringstream printed(folder.run(ZEVRA_PROGRAM " -nojvm open.q 2>errors"));
    for (size_t i = 0; i < wanted.size(); ++i) {
        Look seen = {"", folder.read(std::to_string(i) + ".png")};
        for (std::string line; std::getline(printed, line) && line != "--";) seen.values += line + "\n";
        expectKept(seen, wanted[i].second, saved, wanted[i].first);
    }
}

const auto sceneName = [](const testing::TestParamInfo<Scene>& info) { return info.param.name; };
INSTANTIATE_TEST_SUITE_P(Together, EveryProperty, testing::ValuesIn(scenes), sceneName);
INSTANTIATE_TEST_SUITE_P(Together, EveryKeptProperty, testing::ValuesIn(scenes), sceneName);

// What an object refers to, and what its place gives it
TEST(Copies, BelongTogetherLikeTheirSources) {
    TestHost& it = host();
    const struct {
        const char *make, *value, *expected;  // f is the source, g its copy
    } cases[] = {
        {"m = uicontextmenu; line([0 1], [0 1], 'UIContextMenu', m);",
         "get(findobj(g, 'Type', 'line'), 'UIContextMenu') == findobj(g, 'Type', 'uicontextmenu')", "true"},
        {"a = subplot(1, 2, 1); subplot(1, 2, 2); set(a, 'Tag', 'first'); set(f, 'CurrentAxes', a);",
         "get(get(g, 'CurrentAxes'), 'Tag')", "'first'"},
        {"subplot(1, 2, 1); set(subplot(1, 2, 2), 'Tag', 'second');", "get(get(g, 'CurrentAxes'), 'Tag')", "'second'"},
        {"k = qvgroup; h = line([0 1], [0 1], 'Parent', qvgroup('Parent', k)); set(k, 'Visible', 'off');"
         "set(h, 'Visible', 'on');",
         "get(findobj(g, 'Type', 'line'), 'Visible')", "'on'"},
        {"u = uipanel(uiflowcontainer(f)); set(u, 'WidthLimits', [10 50]);",
         "get(findobj(g, 'Type', 'uipanel'), 'WidthLimits')", "[10 50]"},
        {"a = axes('Position', [0.4 0.1 0.2 0.8]); drawnow; set(a, 'CameraViewAngle', 8);",
         "same(pixels(g), pixels(f))", "true"},
        {"a = subplot(1, 3, 2); drawnow; set(a, 'CameraViewAngle', 8);",  // which moves it at the next drawing
         "same(pixels(g), pixels(f))", "true"},
        {"a = axes('View', [-37 30]); surface([1 2 3; 2 3 4; 1 1 1]); set(a, 'CameraViewAngle', 8); drawnow;"
         "set(f, 'Position', [10 10 300 450]); drawnow;",
         "same(pixels(g), pixels(f))", "true"},
        {"t = get(axes, 'Title'); set(t, 'String', 'T', 'Units', 'normalized', 'Position', [0.2 0.5]);",
         "same(pixels(g), pixels(f))", "true"},
        {"plot([5 6 7]); plot([5 6 7], 'YDataSource', 'y');",
         "get(findobj(g, 'Type', 'line'), {'XDataMode' 'YDataSource'})", "{'auto' 'y'}"},
    };
    for (const auto& c : cases)
        for (const char* copy : {"copyobj(f, 0)", "struct2handle(handle2struct(f), 0, 'convert')"}) {
            it.run("f = figure('Position', [10 10 450 300]);" + std::string(c.make) + "g = " + copy + "; drawnow");
            EXPECT_EQ(it.value(c.value), c.expected) << c.make << " " << copy;
            it.run("delete([f g])");
        }
    it.run("f = figure; h = line([0 1], [0 1], 'UIContextMenu', uicontextmenu); g = figure; k = copyobj(h, axes);");
    EXPECT_EQ(it.value("get(k, 'UIContextMenu')"), "[]");  // the menu lies in another figure
    it.run("delete([f g])");
}

}  // namespace
