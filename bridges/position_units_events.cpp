// Changes the units of a position property. Its listeners are notified of the converted value as if it had been set,
// although the object does not move.
#include "bridges/dictionary_bridge.h"
#include "include/internal/figure_services.h"
#include "include/internal/root_services.h"

namespace {

// These overloads let changeUnits treat both position types alike, although the functions behind
// them have different names.
void convert(WinRec* window, UnitPos* position, int units, const zkrect* reference) {
    setUnitPosUnits(window, position, units, reference);
}
void convert(WinRec* window, RelativeUnitPos* position, int units, const zkrect* reference) {
    setUnitPosUnits0(window, position, units, reference);
}
zevraRect rectOf(WinRec* window, UnitPos* position, const zkrect* reference) {
    return *getUnitPosPosition(window, position, reference);
}
zevraRect rectOf(WinRec* window, RelativeUnitPos* position, const zkrect* reference) {
    return *getUnitPosPosition0(window, position, reference);
}

WinRec* figureWindow(QBInterface* i) { return gf_window(get_parent_figure(static_cast<GObject_tag*>(i->getObject()))); }
// Falls back to the root window when the object has no figure window, as may happen once a
// listener has run.
WinRec* anyWindow(QBInterface* i) {
    WinRec* window = figureWindow(i);
    return window ? window : get_root_window(get_root_object());
}

template <class Position>
void changeUnits(QBInterface* i, Position* position, int units, const zkrect* reference, const char* propertyName,
                 bool pointOnly) {
    if (qbiIsDestroyed(i)) return;
    WinRec* window = reference ? figureWindow(i) : nullptr;
    // Without a reference or a figure window, the units change at once and no events are sent.
    if (!window) return convert(get_root_window(get_root_object()), position, units, reference);

    // Keeps the interface valid while listeners run, so that it can still be asked whether it was
    // destroyed.
    QBInterfaceRef hold(i);
    const zkrect container = *reference;  // a listener may change the container, or delete the object
    // Converting a copy gives the new value for the event, while listeners still find the old
    // units in the property.
    Position converted = *position;
    convert(window, &converted, units, &container);
    zevraRect rect = rectOf(window, &converted, &container);
    // Properties whose value is only a location pass x and y without the size.
    Real_point point = {rect.x, rect.y};
    void* newValue = pointOnly ? static_cast<void*>(&point) : &rect;

    QBPropInfo* property = i->getProperty(propertyName);
    qbiSendPropertyPreSetEvent(i, property, newValue, 1);
    // The position may have gone with the object, so it must not be touched after this.
    if (qbiIsDestroyed(i)) return;
    // Converts the position itself instead of assigning the copy, so a change that a listener made
    // to it is kept. The window is looked up again, because the earlier one may no longer be the
    // right one.
    convert(anyWindow(i), position, units, &container);
    qbiSendPropertyPostSetEvent(i, property, newValue, 1);
}

}  // namespace

void qbdSetUnitPosUnits(QBInterface* i, UnitPos* position, int units, const zkrect* reference, const char* property,
                        bool pointOnly) {
    changeUnits(i, position, units, reference, property, pointOnly);
}
void qbdSetRelativeUnitPosUnits(QBInterface* i, RelativeUnitPos* position, int units, const zkrect* reference,
                                const char* property, bool pointOnly) {
    changeUnits(i, position, units, reference, property, pointOnly);
}
