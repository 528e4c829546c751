/*
 * Checks and stores the control properties that affect more than their own field. A check function
 * turns the user's array into a value to store or raises an error; the setter then stores it and,
 * where the control's values may no longer fit together, has them validated. Style is the most
 * involved: it may change Value, splits the strings again and rebuilds the peer. Since that can
 * run user code that deletes the control, it tests an ObjectRef between the steps.
 */
#include "ui/controls/uicontrol_setters.h"

#include "ui/controls/uicontrol.h"

using namespace qv::ui;

namespace {

bool offersChoices(UicontrolStyle style) {
    return style == UicontrolStyle::popupmenu || style == UicontrolStyle::listbox;
}

// 'a|b|c' is a short way to write three choices. In other styles a newline starts another string.
void splitForStyle(NStrings& strings, UicontrolStyle style) {
    // A single text 'a|b' becomes two choices, but a one-element cell array keeps its bar as part
    // of the text. Several strings count as already split.
    constexpr int cellFormat = 1;
    if (!offersChoices(style))
        strings.applyDelimiter('\n');
    else if (strings.getCount() == 1 && strings.getFormat() != cellFormat)
        strings.applyDelimiter('|');
}

}  // namespace

// Validates without a warning. A control that is not in a figure is skipped.
void qv::ui::recheckControl(GObject_tag* object) {
    if (get_parent_figure(object) && !validateUicontrolForRendering(object, CHECK_SILENTLY)) GO_InvalObject(object);
}

Real_point* checkSliderStep(dqArray_tag* array) {
    // Owned here until both checks have passed; release then hands it to the caller.
    std::unique_ptr<Real_point, qv::Releaser<utFree>> step(Matrix_to_Real_point(array));
    // Written as a negation so that NaN, for which every comparison is false, is refused too. The
    // page step below has no upper limit, so 1.5 is accepted.
    if (!(step->x >= 0 && step->x <= 1))
        dqErrorMsgIdAndTxt("ZEVRA:qv:uicontrol:LineIncrementOutOfRange",
                           "Slider step line increment must be between 0 and 1 inclusive");
    if (!(step->y > 0))
        dqErrorMsgIdAndTxt("ZEVRA:qv:uicontrol:PageIncrementOutOfRange",
                           "Slider step page increment must be greater than 0");
    return step.release();
}

// Keeps uint8 data as it is and turns other numeric types into full doubles. An empty array is
// accepted whatever its shape; otherwise the image must be rows by columns by 3.
dqArray_tag* checkUicontrolCData(dqArray_tag* array) {
    if (dqIs(array, dqCHAR))
        dqErrorMsgIdAndTxt("ZEVRA:qv:uicontrol:BadType", "Numeric Matrix required for image CData");
    dqArray_tag* image = dqIs(array, dqUINT8) ? dqMustBeFull(array) : dqMustBeFullDouble(array);
    // Owns the image only if the conversion made a new array. Otherwise it is the caller's
    // argument and must not be destroyed here.
    const ArrayPtr converted(image == array ? nullptr : image);
    if (dqHoldsNothing(image)) return dqCreateSharedCopyNotOnArrayList(image);
    const int* sizes = dqDims(image);
    if (dqDimCount(image) != 3 || sizes[2] != 3)
        dqErrorMsgIdAndTxt("ZEVRA:qv:uicontrol:ExpectedTruecolor", "uicontrol CData property must be Truecolor");
    // Only finite values are held to the range, so NaN and infinities pass.
    if (const double* values = dqReals(image))
        if (std::any_of(values, values + dqCount(image), [](double v) { return std::isfinite(v) && (v < 0 || v > 1); }))
            dqErrorMsgIdAndTxt("ZEVRA:qv:uicontrol:ElementOutOfRange",
                               "TrueColor CData contains element out of range 0.0 <= value <= 1.0");
    if (std::max(sizes[0], sizes[1]) > largestImageSide) dqErrMsg(StandardError::outOfMemory);
    return dqCreateSharedCopyNotOnArrayList(image);
}

void uicontrolSetStyle(GObject_tag* object, PropertyValue value, PropertyRecord*) {
    const auto style = static_cast<UicontrolStyle>(value.asInt());
    const qv::ObjectRef ref(object);
    // Choices count from 1, so a Value of 0 would be invalid in the new style. An empty Value also
    // reads as 0 and becomes 1. Both calls can run listeners, hence the tests of the reference.
    if (offersChoices(style) && uicontrolGetValue(object) == 0 && ref) uicontrolSetValue(object, 1);
    if (!ref) return;
    // Strings stored under another style are split now: 'a|b' on a push button turns into two
    // choices in a popup menu.
    splitForStyle(controlOf(object).string, style);
    const DisplayManager::Use use(managerOf(object));
    if (renderedManager(object))
        uicontrolGetDisplayManager(object)->changeStyle(nullptr, style);
    else
        uicontrolSetStyleValue(object, style);
    // A control without a peer needs a validation, which either creates the peer or warns about the values.
    if (ref && !renderedManager(object)) GO_InvalObject(object);
}

void uicontrolSetString(GObject_tag* object, PropertyValue value, PropertyRecord*) {
    Control& control = controlOf(object);
    NStrings strings = value.p ? *value.as<const NStrings>() : NStrings();
    splitForStyle(strings, control.style);
    // A shorter list must not leave ListboxTop past its end, or the rendered list box would become
    // invalid and lose its peer. With the top at 8, three new strings move it to 3, and none move
    // it to 1. An unrendered control keeps its value, so String and ListboxTop can be set in
    // either order.
    if (renderedManager(object) && strings.getCount() < control.listboxTop)
        control.listboxTop = std::max(strings.getCount(), 1);
    control.string = std::move(strings);
    recheckControl(object);
}

void uicontrolSetSliderStep(GObject_tag* object, PropertyValue value, PropertyRecord*) {
    Control& control = controlOf(object);
    if (value.p) control.sliderStep = *value.as<const Real_point>();
    // A slider with a valid peer needs no validation, because the hook on SliderStep tells its
    // display manager.
    const bool lacksPeer = managerOf(object) && !renderedManager(object);
    if (lacksPeer || control.style != UicontrolStyle::slider || control.invalidMark) GO_InvalObject(object);
}

void uicontrolSetListboxTop(GObject_tag* object, PropertyValue value, PropertyRecord*) {
    // Numbers beyond the range of int are clamped to its limits. The value is stored for any
    // style, but only a list box has a rule about it.
    controlOf(object).listboxTop = qv::saturate<int>(value.d);
    if (controlOf(object).style == UicontrolStyle::listbox) recheckControl(object);
}

// Removing the image also clears the trueColor flag; storing one leaves the flag alone.
void uicontrolSetCData(GObject_tag* object, PropertyValue value, PropertyRecord* record) {
    qv::storeField(controlOf(object).cdata, value, record);
    if (!value.p) object->trueColor = false;
}
