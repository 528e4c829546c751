#include "figure/print/paper_colors.h"

#include <algorithm>
#include <cmath>

#include "figure/drawing/inside_transform.h"
#include "include/axes.h"
#include "include/internal/axes_services.h"
#include "include/internal/figure_services.h"
#include "include/property_access.h"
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

// Laying the figure out has not placed the objects in the axes.
zkrect boundsOnPage(GObject_tag* object) {
    GO_TransformObject(object);
    return object->bounds;
}

struct Place {
    double x, y, depth;  // larger depths are farther away
    Point pixel() const { return {saturate<int16_t>(y), saturate<int16_t>(x)}; }
};

// The middle of a text and of its four sides.
std::vector<Place> placesInText(const zkrect& r, double depth) {
    const double x = (r.left + r.right) / 2, y = (r.top + r.bottom) / 2;
    return {{x, y, depth},
            {r.left + 1.0, y, depth},
            {r.right - 2.0, y, depth},
            {x, r.top + 1.0, depth},
            {x, r.bottom - 2.0, depth}};
}

// At equal distances along the lines of an object. Its corners, if only markers show.
std::vector<Place> placesOf(GObject_tag* object) {
    struct Side {
        Place from, to;
        double length() const { return std::hypot(to.x - from.x, to.y - from.y); }
    };
    constexpr int mostPrimitives = 100, placeCount = 25;
    const ObjectRef ref(object);
    const TransformedPtr data(GO_GetTransformedData(object, 0, nullptr));
    std::vector<Side> sides;
    for (int i = 0; data && ref && i < object->primitiveCount; i += object->primitiveCount / mostPrimitives + 1) {
        const std::unique_ptr<DepthSortPolygon, Releaser<freeDepthSortPolygon>> outline(
            GO_GetSubobjPoly(object, i, data.get()));
        const auto corner = [&](int k) { return Place{outline->x[k], outline->y[k], outline->z[k]}; };
        for (int k = 0; outline && k < outline->count; ++k) {
            const int next = (k + 1) % outline->count;
            if (outline->x[k] != noPixel && outline->x[next] != noPixel) sides.push_back({corner(k), corner(next)});
        }
    }
    if (sides.empty()) return {};
    if (object->classId == TEXT_object) return placesInText(object->bounds, sides[0].from.depth);

    double length = 0;
    if (goGetInt(object, "LineStyle") != LINE_NONE)
        for (const Side& side : sides) length += side.length();
    const double step = length / placeCount;
    std::vector<Place> places;
    double next = step / 2;  // from the start of the side to the next place
    for (const Side& side : sides) {
        const auto& [a, b] = side;
        if (!(step > 0)) places.push_back(a);
        for (; next < side.length() && step > 0; next += step) {
            const double part = next / side.length();
            places.push_back(
                {a.x + part * (b.x - a.x), a.y + part * (b.y - a.y), a.depth + part * (b.depth - a.depth)});
        }
        next -= side.length();
    }
    return places;
}

// An object that hides what lies behind it.
struct Cover {
    ObjectRef object;
    zkrect bounds;
    bool isSimple;  // enough to find out which places it covers; otherwise it counts as filling its bounds
};

void addCovers(GObject_tag* parent, bool isTransformed, std::vector<Cover>& found) {
    const InsideTransform inside(parent);
    isTransformed = isTransformed || get_transform_matrix(parent);
    for (const ObjectRef& child : childrenOf(parent)) {
        if (!child || !child.get()->visible) continue;
        constexpr int mostFaces = 100;  // looking at each face of a large mesh would take longer than drawing it
        const bool isSimple = !isTransformed && child.get()->primitiveCount <= mostFaces;
        if (drawnColorsOf(child.get()).coversGround) found.push_back({child, boundsOnPage(child.get()), isSimple});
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
    Panel panel = {};                               // the face of the container around it; none: paper
    std::optional<std::vector<Cover>> covers = {};  // found when first needed
    size_t coversAbove = 0;                         // the first of them, which are drawn after the present object
    bool isInTransform = false;                     // whose matrix would move the covers, so only their bounds count

    void findCovers() {
        if (axes && !covers) addCovers(axes, false, covers.emplace());
    }

    enum class Behind { paper, face, hidden };  // hidden: a face in front of the place covers it
    Behind behind(const Place&, bool isLabel);
    bool isMostlyPaper(GObject_tag* object);
};

PaperColors::Ground::Behind PaperColors::Ground::behind(const Place& place, bool isLabel) {
    const Point at = place.pixel();
    const zkrect pixel = {at.v, at.h, at.v, at.h};
    // The plot box in space does not fill its bounds, beside which labels stand.
    Behind found =
        hasFace && !isLabel && guiPointInRect(&at, get_axis_smallbounds(axes)) ? Behind::face : Behind::paper;
    const bool isSorted = get_axis_draw_sort_mode(axes) != ORDER_OF_CHILDREN;
    for (size_t i = 0; i < covers->size(); ++i) {
        const Cover& cover = (*covers)[i];
        if (!cover.object || !guiPointInRect(&at, &cover.bounds)) continue;
        const bool isExact = cover.isSimple && !isInTransform;
        if (isExact && !GO_ObjectInRect(cover.object.get(), &pixel)) continue;
        constexpr double nearlySame = 1e7;  // what lies on a slanted face is not deeper by more within a pixel
        const double above = isExact && isSorted ? place.depth - cover.object.get()->hitDepth : 0;
        if (above > nearlySame || (above >= -nearlySame && i < coversAbove)) return Behind::hidden;
        found = Behind::face;
    }
    return found;
}

// Counts only what can be seen of the object.
bool PaperColors::Ground::isMostlyPaper(GObject_tag* object) {
    if (!axes) return true;
    findCovers();
    int onPaper = 0, onFaces = 0;
    for (const Place& place : placesOf(object)) {
        const Behind found = behind(place, isLabel(object));
        onPaper += found == Behind::paper;
        onFaces += found == Behind::face;
    }
    return onPaper > onFaces;
}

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
    for (const ObjectRef& text : textsWithColors_)
        if (ColorChange* markup = text ? drawnColorsOf(text.get()).markup : nullptr) *markup = nullptr;
    for (const ObjectRef& axes : axesWithFace_)
        if (axes) setTickLabelColors(axes.get(), nullptr);
    if (FigureNativeRecord* record = figure_ ? figureNativeRecord(figure_.get()) : nullptr) {
        record->figureColor = std::move(figureColor_);
        wm_SetBGColorPtr(record->window, record->figureColor.get());
    }
}

// On a panel with a colour of its own, whichever is seen better.
Color_tag PaperColors::seenOn(const Panel& panel, const Color_tag& color) const {
    const Color_tag onPaper = seenOnPaper(color);
    const bool staysOnPanel = panel && contrast(color, *panel) >= contrast(onPaper, *panel);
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

// On a panel, a ground keeps its colour.
bool PaperColors::keepsGround(const DrawnColors& colors, const Ground& behind) const {
    return colors.ground && (behind.panel || !suIsSameColor(colors.ground, &background_));
}

// Whether the object shows the figure's background, or has a ground of the same colour, which then becomes white too.
bool PaperColors::isPaper(GObject_tag* object, const DrawnColors& colors, const Ground& behind) {
    if (keepsGround(colors, behind)) return false;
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
        if (!child->visible && !isAxesObject(child)) continue;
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
        labels[i] = seenOn(behind.panel, own);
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
    if (colors.coversGround) {
        ++ground.coversAbove;
        return;
    }
    const ObjectRef ref(object);
    if (ground.hasFace && !isLabel(object) && object->clipping) return;
    if (keepsGround(colors, ground)) return;
    const auto staysSame = [&](const Color_tag* line) {
        const Color_tag onPaper = line ? seenOn(ground.panel, *line) : white;
        return !line || suIsSameColor(line, &onPaper);
    };
    if (!colors.ground && !colors.markup && std::ranges::all_of(colors.lines, staysSame)) return;
    if (!ground.isMostlyPaper(object) || !ref) return;
    const DrawnColors present = drawnColorsOf(object);  // an axes that places its label may give it a new color
    change(object, present.ground, white);
    for (Color_tag* line : present.lines)
        if (line) change(object, line, seenOn(ground.panel, *line));
    if (!present.markup) return;
    *present.markup = [this, panel = ground.panel](const Color_tag& color) { return seenOn(panel, color); };
    textsWithColors_.push_back(ref);
}

}  // namespace qv
