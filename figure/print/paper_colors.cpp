#include "figure/print/paper_colors.h"

#include <algorithm>
#include <cmath>

#include "figure/drawing/inside_transform.h"
#include "include/axes.h"
#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "object_model/class_tests.h"
#include "object_model/object_class.h"
#include "object_model/redraw.h"
#include "platform/core/saturate.h"
#include "platform/window/drawing/rectangles.h"

namespace qv {
namespace {

constexpr Color_tag white = {1, 1, 1, 0, -1, 0xffffff};

double luminance(const Color_tag& c) { return 0.3 * c.red + 0.6 * c.green + 0.1 * c.blue; }
double contrast(const Color_tag& a, const Color_tag& b) { return std::abs(luminance(a) - luminance(b)); }

struct ClassWithColors {
    const int* id;
    DrawnColorsRegistration::ColorsOf* colorsOf;
};
std::vector<ClassWithColors>& classesWithColors() {
    static auto& all = *new std::vector<ClassWithColors>;
    return all;
}

DrawnColors drawnColorsOf(GObject_tag* object) {
    for (const ClassWithColors& known : classesWithColors())
        if (utInstanceOf(*known.id, object->classId)) return known.colorsOf(object);
    return {};
}

bool isLabel(GObject_tag* object) {
    return object->classId == TEXT_object && get_axis_label_index(object) != notALabel;
}

Point pointAt(int x, int y) { return {saturate<int16_t>(y), saturate<int16_t>(x)}; }
Point middleOf(const zkrect& r) { return pointAt((r.left + r.right) / 2, (r.top + r.bottom) / 2); }

// Laying the figure out has not placed the objects in the axes.
zkrect boundsOnPage(GObject_tag* object) {
    GO_TransformObject(object);
    return object->bounds;
}

// An object that hides what lies behind it.
struct Cover {
    ObjectRef object;
    zkrect bounds;
    bool fillsBounds;

    bool hides(Point p, bool isInTransform) const {
        const zkrect pixel = {p.v, p.h, p.v, p.h};
        return guiPointInRect(&p, &bounds) && (fillsBounds || isInTransform || GO_ObjectInRect(object.get(), &pixel));
    }
};

void addCovers(GObject_tag* parent, bool isTransformed, std::vector<Cover>& found) {
    const InsideTransform inside(parent);
    isTransformed = isTransformed || get_transform_matrix(parent);
    for (const ObjectRef& child : childrenOf(parent)) {
        if (!child || !child.get()->visible) continue;
        constexpr int mostFaces = 100;  // looking at each face of a large mesh would take longer than drawing it
        const bool isSimple = !isTransformed && child.get()->primitiveCount <= mostFaces;
        if (drawnColorsOf(child.get()).coversGround) found.push_back({child, boundsOnPage(child.get()), !isSimple});
        if (child) addCovers(child.get(), isTransformed, found);
    }
}

}  // namespace
}  // namespace qv

DrawnColorsRegistration::DrawnColorsRegistration(const int* classId, ColorsOf* colorsOf) {
    qv::classesWithColors().push_back({classId, colorsOf});
}

namespace qv {

// What lies behind the children of an axes or a container, as far as it is not paper.
struct PaperColors::Ground {
    GObject_tag* axes = nullptr;
    bool hasFace = false;                           // the axes has a colour of its own
    std::optional<Color_tag> panel = {};            // the face of the container around it; none: paper
    std::optional<std::vector<Cover>> covers = {};  // found when first needed
    bool isInTransform = false;                     // whose matrix would move the covers, so only their bounds count

    void findCovers() {
        if (axes && !covers) addCovers(axes, false, covers.emplace());
    }

    // Looks at the middle of the object and of its four sides.
    bool covered(const zkrect& r) {
        if (!axes) return false;
        findCovers();
        const Point middle = middleOf(r);
        const Point places[] = {middle, pointAt(r.left + 1, middle.v), pointAt(r.right - 2, middle.v),
                                pointAt(middle.h, r.top + 1), pointAt(middle.h, r.bottom - 2)};
        const auto isHidden = [&](Point p) {
            return std::ranges::any_of(
                *covers, [&](const Cover& cover) { return cover.object && cover.hides(p, isInTransform); });
        };
        return std::ranges::count_if(places, isHidden) > std::ssize(places) / 2;
    }
};

PaperColors::PaperColors(GObject_tag* figure, const Color_tag& background)
    : figure_(figure),
      background_(background),
      figureColor_(std::exchange(figureNativeRecord(figure)->figureColor, ColorPtr(copy_ColorPtr(&white)))) {}

// The destructor also runs if this raises an error, because the other constructor has finished.
PaperColors::PaperColors(GObject_tag* figure) : PaperColors(figure, *gf_BackgroundColor(figure)) {
    Ground paper;
    adaptChildren(figure, paper);
}

// Code that ran meanwhile may have deleted an object, or given it another colour.
PaperColors::~PaperColors() {
    for (const Change& change : changes_) {
        GObject_tag* owner = change.owner.get();
        if (!owner) continue;
        const DrawnColors colors = drawnColorsOf(owner);
        const bool isOwn = change.color == colors.ground || std::ranges::count(colors.lines, change.color);
        if (isOwn && suIsSameColor(change.color, &change.onPaper)) *change.color = change.onScreen;
    }
    for (const ObjectRef& axes : axesWithFace_)
        if (axes) setTickLabelColors(axes.get(), nullptr);
    if (FigureNativeRecord* record = figure_ ? figureNativeRecord(figure_.get()) : nullptr) {
        record->figureColor = std::move(figureColor_);
        wm_SetBGColorPtr(record->window, record->figureColor.get());
    }
}

// On a panel with a colour of its own, whichever is seen better.
Color_tag PaperColors::seenOn(const Ground& ground, const Color_tag& color) const {
    const Color_tag onPaper = seenOnPaper(color);
    const bool staysOnPanel = ground.panel && contrast(color, *ground.panel) >= contrast(onPaper, *ground.panel);
    return staysOnPanel ? color : onPaper;
}

// A colour stays if it stands out from white at least as much as it did from the figure's background. Otherwise light
// and dark change places; the hue remains, but no darker than it has to be.
Color_tag PaperColors::seenOnPaper(const Color_tag& color) const {
    if (contrast(color, white) >= contrast(color, background_)) return color;
    const auto [low, high] = std::minmax({color.red, color.green, color.blue});
    const double shift = 1 - low - high;
    Color_tag changed = color;
    for (double* channel : {&changed.red, &changed.green, &changed.blue}) *channel += shift;
    constexpr double lightest = 0.5;
    const double scale = std::min(1.0, lightest / std::max(luminance(changed), lightest));
    for (double* channel : {&changed.red, &changed.green, &changed.blue}) *channel *= scale;
    changed.pixel = packedColor(changed);
    return changed;
}

void PaperColors::change(GObject_tag* owner, Color_tag* color, const Color_tag& onPaper) {
    if (!color || suIsSameColor(color, &onPaper)) return;
    changes_.push_back({ObjectRef(owner), color, *color, onPaper});
    color->red = onPaper.red;
    color->green = onPaper.green;
    color->blue = onPaper.blue;
    color->pixel = onPaper.pixel;
}

// Whether the object shows the figure's background, or has a ground of the same colour, which then becomes white too.
// On a panel, a ground keeps its colour.
bool PaperColors::isPaper(GObject_tag* object, const DrawnColors& colors, const Ground& behind) {
    if (colors.ground && (behind.panel || !suIsSameColor(colors.ground, &background_))) return false;
    change(object, colors.ground, white);
    return true;
}

void PaperColors::adaptChildren(GObject_tag* parent, Ground& ground) {
    const bool isTransform = get_transform_matrix(parent);
    if (isTransform) ground.findCovers();
    const bool wasInTransform = std::exchange(ground.isInTransform, ground.isInTransform || isTransform);
    const InsideTransform inside(parent);
    for (const ObjectRef& ref : childrenOf(parent)) {
        GObject_tag* child = ref.get();
        if (!child || isUIComponentObject(child)) continue;  // a page shows no controls
        const DrawnColors colors = drawnColorsOf(child);
        if (isAxesObject(child))
            adaptAxes(child, colors, ground);
        else if (!isContainerObject(child))
            adaptLines(child, colors, ground);
        if (!ref || isAxesObject(child)) continue;
        if (isContainerObject(child) && !isPaper(child, colors, ground)) {
            Ground panel = {.panel = *colors.ground};
            adaptChildren(child, panel);
        } else {
            adaptChildren(child, ground);
        }
    }
    ground.isInTransform = wasInTransform;
}

void PaperColors::adaptAxes(GObject_tag* axes, const DrawnColors& colors, const Ground& behind) {
    Ground ground = {.axes = axes, .hasFace = !isPaper(axes, colors, behind), .panel = behind.panel};
    // Tick labels stand beside the box, and its lines in front of it.
    std::array<Color_tag, 3> labels = {};
    for (size_t i = 0; i < labels.size(); ++i) {
        if (!colors.lines[i]) continue;
        const Color_tag own = *colors.lines[i];
        labels[i] = seenOn(behind, own);
        const bool standsOut = ground.hasFace && contrast(own, *colors.ground) >= contrast(labels[i], *colors.ground);
        if (!standsOut) change(axes, colors.lines[i], labels[i]);
    }
    if (ground.hasFace) {
        setTickLabelColors(axes, &labels);
        axesWithFace_.emplace_back(axes);
    }
    adaptChildren(axes, ground);
}

void PaperColors::adaptLines(GObject_tag* object, const DrawnColors& colors, Ground& ground) {
    if (colors.coversGround || !object->visible) return;
    const ObjectRef ref(object);
    if (ground.hasFace && !isLabel(object)) {
        if (object->clipping) return;
        const Point middle = middleOf(boundsOnPage(object));
        if (guiPointInRect(&middle, get_axis_smallbounds(ground.axes))) return;
    }
    if (!ref || !isPaper(object, colors, ground)) return;
    for (Color_tag* line : colors.lines) {
        if (!line) continue;
        const Color_tag onPaper = seenOn(ground, *line);
        if (suIsSameColor(line, &onPaper)) continue;
        if (ground.covered(boundsOnPage(object)) || !ref) return;
        change(object, line, onPaper);
    }
}

}  // namespace qv
