// Position, OuterPosition, Units and CurrentPoint. A set only stores: a listener then moves the window,
// and what the window reports comes back through figureWindowResized.
#include "figure/properties/position.h"

#include <cstring>

#include "bridges/dictionary_bridge.h"
#include "figure/input/input.h"
#include "figure/properties/rows.h"
#include "figure/window/guards.h"
#include "figure/window/java_frame.h"
#include "figure/window/resize_proxy.h"
#include "include/internal/axes_services.h"
#include "include/internal/root_services.h"
#include "include/property_access.h"
#include "object_model/properties/set_checks.h"
#include "object_model/redraw.h"
#include "platform/window/monitors.h"

using qv::ObjectRef;

namespace {

// The result points into the figure, so converting or setting through it changes the stored
// rectangle.
UnitPos* unitPosOf(GObject_tag* figure, FigureRect which) {
    return which == FigureRect::outer ? get_figure_OuterPositionUnitPos(figure) : get_figure_PositionUnitPos(figure);
}

zkrect pixelRect(GObject_tag* figure, FigureRect which) {
    zkrect rect;
    getUnitPosPixelRect(figureOrRootWindow(figure), unitPosOf(figure, which), gf_ContainerRect(figure), &rect);
    return rect;
}

zevraRect rectInUnits(GObject_tag* figure, FigureRect which) {
    return *getUnitPosPosition(gf_window(figure), unitPosOf(figure, which), gf_ContainerRect(figure));
}

zevraRect roundedInPixels(const FigureData& data, const zevraRect& given) {
    // The units of Position stand for those of OuterPosition too, because setUnits changes both
    // together. In pixels 100.4 becomes 100; other units keep their fractions.
    if (data.position.units != UNITS_PIXELS) return given;
    return {utDoubleScalarRound(given.x), utDoubleScalarRound(given.y), utDoubleScalarRound(given.width),
            utDoubleScalarRound(given.height)};
}

void fitContents(GObject_tag* figure) {
    const zkrect pixels = *gf_PixelPosition(figure);
    // The contents start at 0,0 whatever the window's place: top 200, left 100, bottom 620, right
    // 660 gives a height of 420 and a width of 560.
    const zkrect bounds = {0, 0, pixels.bottom - pixels.top, pixels.right - pixels.left};
    const ObjectRef ref(figure);
    sgo_bounds(figure, &bounds);  // listeners are notified of them
    // The bounds' listeners may have deleted the figure, so the reference is tested first. The
    // axes below are computed again just for a visible figure whose positionSetFlag is on.
    if (ref && figure->visible && figureNativeRecord(figure)->positionSetFlag) recomputeAxesBelow(figure);
}

bool isDocked(GObject_tag* figure) {
    // The data is tested before it is read, so a figure without data counts as not docked.
    return figureData(figure) && figureDataOf(figure).windowStyle == STYLE_DOCKED && QKV_IsJavaFrame(gf_window(figure));
}

}  // namespace

// Conversions need a window to measure with. Before the figure has one of its own, the root's
// window is used.
WinRec* figureOrRootWindow(GObject_tag* figure) {
    WinRec* window = gf_window(figure);
    return window ? window : get_root_window(get_root_object());
}

void recomputeAxesBelow(GObject_tag* object) {
    for (const ObjectRef& child : qv::childrenOf(object)) {  // axes notify their listeners
        // Computing one axes can run listeners that delete its siblings; their references then
        // test as empty.
        if (!child) continue;
        // The walk stops at an axes and goes down through other objects, so axes inside containers
        // are reached as well.
        if (child.get()->classId == AXES_object)
            recompute_axis_render_data(child.get());
        else
            recomputeAxesBelow(child.get());
    }
}

// Pixels
const zkrect* gf_ContainerRect(GObject_tag* figure) {
    // A docked figure is placed relative to its container and any other figure relative to the
    // screen, so a rectangle must be converted with the container that is valid at that moment.
    return isDocked(figure) ? QKV_GetContainerRect(gf_window(figure)) : getRootScreenRect(get_root_object());
}

const zkrect* figurePixelPosition(GObject_tag* figure, bool flush) {
    // Null if flushing the window's events returns true, so callers that ask for a flush must test
    // the result.
    return flush && figureFlushWindowEvents(gf_window(figure)) ? nullptr : gf_PixelPosition(figure);
}

const zkrect* gf_PixelPosition(GObject_tag* figure) {
    // This function and the two below have a buffer each, so a result survives calls of the other
    // two but not the next call of the same function.
    static zkrect rect;
    return &(rect = pixelRect(figure, FigureRect::inner));
}
const zkrect* gf_PixelPositionFast(GObject_tag* figure) {
    static zkrect rect;
    return &(rect = pixelRect(figure, FigureRect::inner));
}
const zkrect* gf_PixelOuterPositionFast(GObject_tag* figure) {
    static zkrect rect;
    return &(rect = pixelRect(figure, FigureRect::outer));
}

void figureSetCurrentPointFromPixel(GObject_tag* figure, Point point) {
    // A point is converted as a rectangle of one pixel: v 10 and h 20 give top 10, left 20, bottom
    // 11, right 21.
    const zkrect pixel = {point.v, point.h, point.v + 1, point.h + 1};
    // Without a position after the flush, CurrentPoint keeps its old value.
    if (const zkrect* inside = figurePixelPosition(figure, true))
        setUnitPosPixelRect(figureOrRootWindow(figure), &figureDataOf(figure).currentPoint, inside, &pixel);
}

namespace qv::figure {

// Position and OuterPosition
PropertyValue positionOf(GObject_tag* figure, const PropertyRecord*) {
    static zevraRect rect;
    rect = rectInUnits(figure, FigureRect::inner);
    return &rect;
}
PropertyValue outerPositionOf(GObject_tag* figure, const PropertyRecord*) {
    static zevraRect rect;
    rect = rectInUnits(figure, FigureRect::outer);
    return &rect;
}

// While the library rewrites both rectangles, ActivePositionProperty does not change and its listeners are not
// notified.
void makeActive(GObject_tag* figure, int which) {
    if (figureDataOf(figure).positionLocks == 0) goSetInt(figure, "ActivePositionProperty", which);
}

void setPosition(GObject_tag* figure, PropertyValue value, PropertyRecord* record) {
    if (!value.p) return;
    // Copied and rounded before makeActive, whose listeners can run other code and even delete the
    // figure.
    const zevraRect rect = roundedInPixels(figureDataOf(figure), *value.as<const zevraRect>());
    const ObjectRef ref(figure);
    makeActive(figure, ACTIVE_POSITION);
    if (!ref) return;
    FigureData& data = figureDataOf(figure);
    // Compares addresses and not numbers: a user who sets the same numbers as the factory value
    // has still chosen a place. keepNewFigureOnMonitors reads this flag and leaves such a figure
    // alone.
    if (data.positionLocks == 0) data.hasFactoryPosition = record && value.p == record->factory.p;
    data.position.setPosition(rect.x, rect.y, rect.width, rect.height);
    // Comes last, because it notifies listeners and nothing after it may rely on the figure.
    if (gf_window(figure)) fitContents(figure);
}
void setOuterPosition(GObject_tag* figure, PropertyValue value, PropertyRecord*) {
    if (!value.p) return;
    const zevraRect rect = roundedInPixels(figureDataOf(figure), *value.as<const zevraRect>());
    const ObjectRef ref(figure);
    makeActive(figure, ACTIVE_OUTER_POSITION);
    if (!ref) return;
    FigureData& data = figureDataOf(figure);
    // Setting the outer rectangle counts as the user's choice of a place, unless the library is
    // rewriting both rectangles under a lock.
    if (data.positionLocks == 0) data.hasFactoryPosition = false;
    // The contents are not fitted here, since Position is unchanged until the window reports its
    // new inner rectangle.
    data.outerPosition.setPosition(rect.x, rect.y, rect.width, rect.height);
}
void setActivePositionProperty(GObject_tag* figure, PropertyValue value, PropertyRecord*) {
    FigureData& data = figureDataOf(figure);
    // Ignored under a lock, so that a rewrite of both rectangles cannot change which of them the
    // user set last.
    if (data.positionLocks == 0) data.activePositionProperty = value.asInt();
}

int Position_set_check_fcn(dqArray_tag* value, GObject_tag* figure, PropertyRecord* record, DefaultNode* list,
                           const char* name, PropertyEnumTable* table) {
    // For a docked figure the value is not even converted: the user gets a warning that names the
    // property, and both rectangles stay as they are.
    if (!isDocked(figure)) return Matrix_to_zevraRect_set_check_fcn(value, figure, record, list, name, table);
    if (std::strcmp(record->name, "Position") == 0)
        dqWarningMsgIdAndTxt("ZEVRA:Figure:SetPosition", "Cannot set Position while WindowStyle is 'docked'");
    else
        dqWarningMsgIdAndTxt("ZEVRA:Figure:SetOuterPosition", "Cannot set OuterPosition while WindowStyle is 'docked'");
    return 0;
}

// Units
PropertyValue unitsOf(GObject_tag* figure, const PropertyRecord*) { return figureDataOf(figure).position.units; }

void setUnits(GObject_tag* figure, PropertyValue value, PropertyRecord*) {
    FigureData& data = figureDataOf(figure);
    const int units = value.asInt();
    // The events below are sent through the figure's interface, so nothing is done before it
    // exists.
    if (units == data.position.units || !figure->qbi) return;

    WinRec* window = gf_window(figure);
    // Both are measured in the old units and copied out of static storage, as later calls would
    // overwrite them.
    const zkrect container = *gf_ContainerRect(figure), inside = *gf_PixelPosition(figure);
    const ObjectRef ref(figure);
    // Held to the end of the function. The sets below write the same places in new units, so they
    // must not change ActivePositionProperty or the mark of the factory position.
    const FigurePositionLock lock(figure);
    // Without a window nothing can be measured: the first read with a window converts.
    setUnitPosUnits(window, &data.position, units, window ? &container : nullptr);
    setUnitPosUnits(window, &data.outerPosition, units, window ? &container : nullptr);
    // CurrentPoint is measured inside the figure, so it is converted with the inner rectangle and
    // not with the container.
    setUnitPosUnits(window, &data.currentPoint, units, window ? &inside : nullptr);
    if (!window) return;

    // Listeners of the three get their values in the new units.
    zevraRect position = *getUnitPosPosition(window, &data.position, &container);
    // Sets the value that is already stored, just to notify the listeners. They can delete the
    // figure, hence the test after it.
    goSetPointer(figure, "Position", &position);
    if (!ref) return;
    // Read after the listeners of Position have run, so it includes a change that they made.
    zevraRect outerPosition = rectInUnits(figure, FigureRect::outer);
    goSetPointer(figure, "OuterPosition", &outerPosition);
    if (!ref) return;
    // A set would notify nobody, because CurrentPoint has this value already.
    Real_point point = {figureDataOf(figure).currentPoint.rect.x, figureDataOf(figure).currentPoint.rect.y};
    QBPropInfo* property = qbiGetPropertyByName(ref.interface(), "CurrentPoint");
    qbiSendPropertyPreSetEvent(ref.interface(), property, &point, 1);
    // The listeners before the change may already have deleted the figure.
    if (ref) qbiSendPropertyPostSetEvent(ref.interface(), property, &point, 1);
}

// CurrentPoint
PropertyValue currentPointOf(GObject_tag* figure, const PropertyRecord*) {
    static Real_point point;
    const zevraRect* rect =
        getUnitPosPosition(gf_window(figure), &figureDataOf(figure).currentPoint, gf_PixelPosition(figure));
    point = {rect->x, rect->y};
    return &point;
}
void setCurrentPoint(GObject_tag* figure, PropertyValue value, PropertyRecord*) {
    const auto* point = value.as<const Real_point>();
    // Moves the origin and leaves the size of the stored rectangle alone.
    if (point) figureDataOf(figure).currentPoint.setOrigin(point->x, point->y);
}

}  // namespace qv::figure

// The factory Position counts from the lower left corner of the screen, where there may be no monitor.
void keepNewFigureOnMonitors(GObject_tag* figure) {
    // Pixels for the title, menus and tools, which grow with the resolution
    const int aboveContents = qv::saturate<int>(80 * ws_DefaultScreenPixelsPerInch() / 96);
    constexpr int leastWidth = 100;  // of the title, so that the user can move the window
    // Just a figure that still has its factory place is moved. A place that was set on purpose is
    // kept, even off the monitors.
    if (!figureDataOf(figure).hasFactoryPosition) return;
    const zkrect place = *gf_PixelPositionFast(figure);
    const zkrect title = {place.top - aboveContents, place.left, place.top, place.right};
    const std::vector<zkrect> monitors = monitorRects();
    const auto showsTitle = [&](const zkrect& monitor) {
        // The strip above the contents must fit between the monitor's top and bottom and overlap
        // it by 100 pixels in width. On a monitor from 0 to 1920, a title from 1850 to 2410
        // overlaps by 70 and does not count.
        return monitor.top <= title.top && monitor.bottom >= title.bottom &&
               std::min(monitor.right, title.right) - std::max(monitor.left, title.left) >= leastWidth;
    };
    if (std::ranges::any_of(monitors, showsTitle)) return;
    const zkrect& monitor = monitors.front();
    const int width = place.right - place.left, height = place.bottom - place.top;
    // Keeps the distances from the left and lower edges, now counted on this monitor. The left
    // edge is limited last, so a window wider than the monitor starts at its left side. The top
    // leaves room for the title: on a monitor that starts at 0, with 80 pixels above the contents,
    // it is at least 80.
    const int left = std::max(std::min(monitor.left + place.left, monitor.right - width), monitor.left),
              top = std::max(monitor.bottom - (ws_ScreenHeight() - place.top), monitor.top + aboveContents);
    const zkrect moved = {top, left, top + height, left + width};
    // Stores the place and sends the events without running the setter, so the window follows but
    // the figure still counts as being at its factory position.
    setFigurePositionFromPixels(figure, gf_ContainerRect(figure), &moved, FigureRect::inner);
}

// What windows report
void figureWindowResized(WinRec* window, const zkrect* inner, const zkrect* outer, const zkrect* drawable,
                         bool sizeChanged) {
    GObject_tag* figure = win_to_figure(window);
    // A late report can come for a figure that is already gone.
    if (!goIsLiveObject(figure)) return;
    const utInterruptMode deferred(0);
    const ObjectRef ref(figure);
    // While ResizeFcnHold is on, the guard is told that the size did not change, even if it did.
    const FigurePositionSetGuard setting(figure, sizeChanged && !get_figure_ResizeFcnHold(figure));

    // A copy, since the sets below run listeners that can ask for the container again.
    const zkrect container = *gf_ContainerRect(figure);
    zevraRect position, outerPosition;
    Rect_to_zevraRect(inner, &position, &container);
    Rect_to_zevraRect(outer, &outerPosition, &container);
    FigureData& data = figureDataOf(figure);
    // The raw pixels are stored before the properties are set, so that listeners already find the
    // new ones.
    data.lastWindowRect = *inner;
    data.lastOuterRect = *outer;
    data.drawableRect = *drawable;
    {
        // The window reports both rectangles, which says nothing about the one the user set last,
        // so the lock keeps ActivePositionProperty and the factory mark as they are. It ends
        // before the repaint and the resize dispatch.
        const FigurePositionLock lock(figure);
        const int units = figureDataOf(figure).position.units;
        gsConvertZevraRect(window, &position.x, UNITS_PIXELS, units, &container);
        gsConvertZevraRect(window, &outerPosition.x, UNITS_PIXELS, units, &container);
        QKV_clearWaitForResize(window);
        // The outer rectangle goes first, because setting Position also fits the contents and
        // notifies their listeners, who should find both up to date.
        goSetPointer(figure, "OuterPosition", &outerPosition);
        if (ref) goSetPointer(figure, "Position", &position);
        if (!ref) return;
    }
    GO_InvalObject(figure);
    // The figure may have been deleted or given another window meanwhile, and this report would
    // then no longer concern it.
    if (!ref || gf_window(figure) != window) return;

    FigureNativeRecord& record = *figureNativeRecord(figure);
    // Resize is dispatched just from the outermost set, when positionSets is 1. A report that
    // arrives inside another one leaves that to the outer call, so the callback does not run twice
    // for one change.
    if (record.positionSetFlag && record.positionSets == 1 && !record.positionChangedDuringResize)
        figureDispatchResize(figure);
    else if (sizeChanged)
        record.positionChangedDuringResize = false;
}

// Stores without any event, so neither listeners nor the window learn of it. Use
// setFigurePositionFromPixels where they must.
void storeFigureRect(GObject_tag* figure, FigureRect which, const zkrect& pixels) {
    setUnitPosPixelRect(gf_window(figure), unitPosOf(figure, which), gf_ContainerRect(figure), &pixels);
}

void setFigurePositionFromPixels(GObject_tag* figure, const zkrect* reference, const zkrect* pixels, FigureRect which) {
    const bool isOuter = which == FigureRect::outer;
    const ObjectRef ref(figure);
    // The conversion is done on a copy, so that listeners before the change still find the old
    // rectangle in the figure while they are given the new one.
    UnitPos reported = *unitPosOf(figure, which);
    setUnitPosPixelRect(gf_window(figure), &reported, reference, pixels);
    zevraRect rect = *getUnitPosPosition(gf_window(figure), &reported, reference);

    QBPropInfo* property = qbiGetPropertyByName(ref.interface(), isOuter ? "OuterPosition" : "Position");
    qbiSendPropertyPreSetEvent(ref.interface(), property, &rect, 1);
    // A listener may have deleted the figure, and its rectangle with it, so the pointer is fetched
    // again below and not kept from above.
    if (!ref) return;
    unitPosOf(figure, which)->setPosition(rect.x, rect.y, rect.width, rect.height);
    // The event after the change is what makes the position listener move the window, so the
    // rectangle must be stored by now.
    qbiSendPropertyPostSetEvent(ref.interface(), property, &rect, 1);
}
