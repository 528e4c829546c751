// The position of an axes. Position is the plot box, and OuterPosition adds the room for labels. The one that was set
// last stays fixed. The other is derived from it with the larger of TightInset, which the labels need, and LooseInset.
#include <algorithm>
#include <cfloat>
#include <cmath>

#include "axes/axes_object.h"
#include "axes/properties/automatic_values.h"
#include "axes/properties/setters.h"
#include "axes/update_steps.h"
#include "bridges/dictionary_bridge.h"
#include "include/internal/figure_services.h"
#include "include/internal/root_services.h"
#include "include/internal/ui_containers.h"
#include "include/property_access.h"
#include "object_model/object_ref.h"
#include "object_model/redraw.h"
#include "object_model/values/conversion.h"
#include "platform/window/drawing/rectangles.h"

using qv::ObjectRef;

namespace {

constexpr UnitPos AxesData::*places[] = {&AxesData::position, &AxesData::outerPosition};  // by ActivePositionProperty

WinRec* anyWindow(GObject_tag* axes) {
    WinRec* window = gf_window(get_parent_figure(axes));
    return window ? window : get_root_window(get_root_object());
}

// The reference rectangle of an axes, for functions that take a null pointer when there is none.
class Reference {
public:
    explicit Reference(GObject_tag* axes) : rect_(axisReferenceRect(axes)) {}
    const zkrect* get() const { return rect_ ? &*rect_ : nullptr; }
    explicit operator bool() const { return rect_.has_value(); }

private:
    std::optional<zkrect> rect_;
};

bool liesInContainer(GObject_tag* axes) {
    const GObject_tag* parent = ggo_parent(axes);
    return parent && utInstanceOf(UICONTAINER_object, parent->classId);
}

// Converts to window pixels. Returns an empty rectangle without a figure.
zkrect pixelsOf(GObject_tag* axes, UnitPos place) {
    const Reference reference(axes);
    zkrect pixels = {};
    if (!reference) return pixels;
    getUnitPosPixelRect(anyWindow(axes), &place, reference.get(), &pixels);
    if (liesInContainer(axes)) guiOffsetRect(&pixels, reference.get()->left, reference.get()->top);
    return pixels;
}

// The derived rectangle needs an update pass first, whose listeners may delete the axes.
zevraRect* currentRect(GObject_tag* axes, ActivePositionProperty which) {
    const ObjectRef ref(axes);
    WinRec* window = gf_window(get_parent_figure(axes));
    if (axesDataOf(axes).activePositionProperty != which) updateAxisRenderData(axes);
    if (!ref.record()) return nullptr;
    return getUnitPosPosition(window, &(axesDataOf(axes).*places[which]), Reference(axes).get());
}

void setRect(GObject_tag* axes, const zevraRect& given, ActivePositionProperty which) {
    const zevraRect rect = given;  // copied: a listener may change the original
    const ObjectRef ref(axes);
    const zkrect before = pixelsOf(axes, axesDataOf(axes).*places[which]);
    if (axesDataOf(axes).activePositionProperty != which) goSetInt(axes, "ActivePositionProperty", which);
    if (!ref.record()) return;
    UnitPos& place = axesDataOf(axes).*places[which];
    place.setPosition(rect.x, rect.y, rect.width, rect.height);
    if (!axisReferenceRect(axes)) return;
    if (pixelsOf(axes, place) != before) return qv::axes::changeAndRedraw(axes, [](AxesData&) {});
    try {
        sync_axis_positions(axes);
    } catch (const AxesDeleted&) {  // by a listener
    }
}

// Insets
struct Inset {
    double left, bottom, right, top;
    explicit Inset(const zevraRect& r) : left(r.x), bottom(r.y), right(r.width), top(r.height) {}
};

Inset scaled(Inset inset, double width, double height) {
    inset.left *= width, inset.right *= width;
    inset.bottom *= height, inset.top *= height;
    return inset;
}
Inset larger(Inset a, const Inset& b) {
    a.left = std::max(a.left, b.left), a.right = std::max(a.right, b.right);
    a.bottom = std::max(a.bottom, b.bottom), a.top = std::max(a.top, b.top);
    return a;
}

constexpr double smallestSize = 100 * DBL_EPSILON;

bool differs(double next, double current) { return std::abs(next - current) > std::abs(next) * 16 * DBL_EPSILON; }
bool differs(const zevraRect& a, const zevraRect& b) {
    return differs(a.x, b.x) || differs(a.y, b.y) || differs(a.width, b.width) || differs(a.height, b.height);
}

// Returns a rectangle as large as the box of which a normalized LooseInset is a fraction. That is OuterPosition, or if
// it is derived, Position with these margins alone: labels that need more room make OuterPosition larger.
zkrect looseBox(GObject_tag* axes) {
    const AxesData& data = axesDataOf(axes);
    const zkrect outer = pixelsOf(axes, data.outerPosition);
    if (data.activePositionProperty == ACTIVE_OUTER_POSITION) return outer;
    UnitPos inset = data.looseInset;
    const bool isNormalized = inset.getUnits() == UNITS_NORMALIZED;
    if (!isNormalized) setUnitPosUnits0(anyWindow(axes), &inset, UNITS_PIXELS, &outer);
    const Inset loose(*getUnitPosPosition0(anyWindow(axes), &inset, &outer));
    const auto around = [isNormalized](int size, double margins) {
        return qv::saturate<int>(std::round(isNormalized ? size / (1 - margins) : size + margins));
    };
    const zkrect position = pixelsOf(axes, data.position);
    const int width = around(position.right - position.left, loose.left + loose.right),
              height = around(position.bottom - position.top, loose.bottom + loose.top);
    return width > 0 && height > 0 ? zkrect{0, 0, height, width} : outer;
}

// Gives all four rectangles the units of Position at the end of the scope, even if a listener raised an error.
struct UnitsKeptAlike {
    const ObjectRef& ref;
    const Reference& reference;
    const zkrect& loose;

    ~UnitsKeptAlike() {
        GObject_tag* axes = ref.record();
        if (!axes) return;
        AxesData& data = axesDataOf(axes);
        const int units = data.position.getUnits();
        setUnitPosUnits(anyWindow(axes), &data.outerPosition, units, reference.get());
        setUnitPosUnits0(anyWindow(axes), &data.tightInset, units, reference.get());
        setUnitPosUnits0(anyWindow(axes), &data.looseInset, units, reference ? &loose : nullptr);
    }
};

}  // namespace

std::optional<zkrect> axisReferenceRect(GObject_tag* axes) {
    if (liesInContainer(axes))
        if (const zkrect* inner = getUiContainerInnerPixelPosition(ggo_parent(axes))) return *inner;
    GObject_tag* figure = get_parent_figure(axes);
    return figure ? std::optional(*gf_PixelPosition(figure)) : std::nullopt;
}

// Getters
zevraRect* get_axis_position(GObject_tag* axes) { return currentRect(axes, ACTIVE_POSITION); }
zevraRect* get_axis_OuterPosition(GObject_tag* axes) { return currentRect(axes, ACTIVE_OUTER_POSITION); }
zevraRect* get_axis_TightInset(GObject_tag* axes) {
    const ObjectRef ref(axes);
    updateAxisRenderData(axes);
    if (!ref.record()) return nullptr;
    return getUnitPosPosition0(gf_window(get_parent_figure(axes)), &axesDataOf(axes).tightInset, Reference(axes).get());
}
zevraRect* get_axis_LooseInset(GObject_tag* axes) {
    const zkrect outer = pixelsOf(axes, axesDataOf(axes).outerPosition);  // normalized values are fractions of this
    return getUnitPosPosition0(gf_window(get_parent_figure(axes)), &axesDataOf(axes).looseInset, &outer);
}

const zkrect* get_axis_PixelPosition(GObject_tag* axes) {
    static zkrect pixels;
    pixels = pixelsOf(axes, axesDataOf(axes).position);
    return &pixels;
}

// Setters
void set_axis_Position(GObject_tag* axes, const zevraRect& rect) { setRect(axes, rect, ACTIVE_POSITION); }
void set_axis_OuterPosition(GObject_tag* axes, const zevraRect& rect) { setRect(axes, rect, ACTIVE_OUTER_POSITION); }

// The axes does not move. The listeners of all four rectangles are notified of the converted values.
void set_axis_units(GObject_tag* axes, int units) {
    if (!axes->qbi || axesDataOf(axes).position.getUnits() == units) return;
    const ObjectRef ref(axes);
    const Reference reference(axes);
    const zkrect loose = looseBox(axes);
    if (WinRec* window = gf_window(get_parent_figure(axes))) set_current_Window(window);

    const UnitsKeptAlike alike{ref, reference, loose};
    AxesData& data = axesDataOf(axes);
    qbdSetUnitPosUnits(ref.interface(), &data.position, units, reference.get(), "Position", false);
    if (ref.record())
        qbdSetUnitPosUnits(ref.interface(), &data.outerPosition, units, reference.get(), "OuterPosition", false);
    if (ref.record())
        qbdSetRelativeUnitPosUnits(ref.interface(), &data.tightInset, units, reference.get(), "TightInset", false);
    if (ref.record())
        qbdSetRelativeUnitPosUnits(ref.interface(), &data.looseInset, units, reference ? &loose : nullptr, "LooseInset",
                                   false);
}

// Throws AxesDeleted when a listener deletes the axes.
void sync_axis_positions(GObject_tag* axes) {
    AxesData& data = axesDataOf(axes);
    const Reference reference(axes);
    WinRec* window = gf_window(get_parent_figure(axes));
    if (!reference || !window) return;
    const bool isNormalized = axesDataOf(axes).position.getUnits() == UNITS_NORMALIZED;
    const Inset tight(*getUnitPosPosition0(window, &data.tightInset, reference.get())),
        loose(*get_axis_LooseInset(axes));
    const zevraRect position = *getUnitPosPosition(window, &data.position, reference.get()),
                    outer = *getUnitPosPosition(window, &data.outerPosition, reference.get());

    if (data.activePositionProperty == ACTIVE_OUTER_POSITION) {
        const Inset margin = larger(isNormalized ? scaled(loose, outer.width, outer.height) : loose, tight);
        const zevraRect next = {outer.x + margin.left, outer.y + margin.bottom,
                                std::max(outer.width - margin.left - margin.right, smallestSize),
                                std::max(outer.height - margin.bottom - margin.top, smallestSize)};
        if (differs(next, position)) writeback_axis_position_rect(axes, next, "Position", &data.position);
        return;
    }
    const double width = 1 - loose.left - loose.right, height = 1 - loose.bottom - loose.top;
    if (isNormalized && (width <= 0 || height <= 0)) return;  // no outer rectangle has such margins
    const Inset margin =
        larger(isNormalized ? scaled(loose, position.width / width, position.height / height) : loose, tight);
    const zevraRect next = {position.x - margin.left, position.y - margin.bottom,
                            margin.left + position.width + margin.right, margin.bottom + position.height + margin.top};
    if (differs(next, outer)) writeback_axis_position_rect(axes, next, "OuterPosition", &data.outerPosition);
}

// A selected axes is also hit where its handles are.
bool axes_ObjectInRect(GObject_tag* axes, const zkrect* rect) {
    const bool isPoint = rect->top == rect->bottom && rect->left == rect->right;
    const auto hits = [&](const zkrect& place) {
        const Point point = {qv::saturate<int16_t>(rect->top), qv::saturate<int16_t>(rect->left)};
        return isPoint ? guiPointInRect(&point, &place) : guiSectRect(rect, &place);
    };
    return hits(axes->bounds) || (axes->selected && axes->selectionHighlight && hits(*get_axis_PixelPosition(axes)));
}
