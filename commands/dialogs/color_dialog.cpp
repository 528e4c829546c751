// The command uisetcolor: lets the user choose a colour, for an object or as a value.
#include "commands/dialogs/chooser_arguments.h"
#include "include/figures.h"
#include "object_model/object_ref.h"
#include "object_model/startup/library_startup.h"
#include "object_model/values/owned_values.h"
#include "platform/window/window.h"

namespace {

// Opens the colour dialog and returns the colour as an array. An argument with one element is
// taken as a handle, whose colour is read, edited and set again; anything else is taken as a
// colour value or as absent. Both ways let the dialog edit one colour in place.
const char* colorPropertyOf(const GObject_tag* object) {
    const int id = object->classId;
    if (id == TEXT_object || id == AXES_object || id == LINE_object || id == FIGURE_object) return "Color";
    if (id == UIMENU_object || id == UICONTROL_object) return "ForegroundColor";
    dqErrorMsgIdAndTxt("ZEVRA:native_uisetcolor:ColorSelectionNotSupported",
                       "Color selection is not supported for %s objects, but only for\n"
                       "objects with Color or ForeGroundColor properties",
                       utGetClassName(id));
}

bool choose(Color_tag& color, const char* title) { return ws_getrgb(&color.red, &color.green, &color.blue, title); }

// The colour is read and set as a host array, because the classes store their colours in different forms.
dqArray_tag* chooseForObject(dqArray_tag* handle, const char* title) {
    GObject_tag* object = nullptr;
    if (HObject_check(handle, &object) || !object)
        dqErrorMsgIdAndTxt("ZEVRA:native_uisetcolor:BadHandle", "Invalid handle");
    // The object may be deleted while the dialog is open, so ref is tested before the colour is
    // set.
    const qv::ObjectRef ref(object);
    const char* property = colorPropertyOf(object);
    if (WinRec* window = gf_window(get_parent_figure(object))) set_current_Window(window);
    dqArray_tag* present = goGetPropertyAsArray(object, property);
    // A property that does not hold three numbers gives the dialog a new colour to start from.
    const bool hasColor = dqHoldsNumbers(present) && dqCount(present) == 3;
    const ColorPtr color(hasColor ? Matrix_to_RGBColor(present) : create_ColorPtr());
    const bool chosen = choose(*color, title);
    // After a cancel a numeric colour is set again, but a setting of another form is left alone.
    if (ref && (chosen || hasColor)) gsDoQfxSet(ref.get()->handle, property, Color_to_Matrix(color.get()));
    return Color_to_Matrix(color.get());
}

dqArray_tag* chooseValue(dqArray_tag* given, const char* title) {
    const ColorPtr color(given ? Matrix_to_Color(given) : create_ColorPtrFromRGB(1, 1, 1));
    if (!color) dqErrorMsgIdAndTxt("ZEVRA:native_uisetcolor:BadColorSpec", "Invalid color specification");
    // The dialog runs first in any case. After a cancel a given colour is still returned, and 0
    // stands for none.
    return choose(*color, title) || given ? Color_to_Matrix(color.get()) : dqMakeDouble(0);
}

void qvUisetcolor(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    const qv::ChooserArguments arguments("uisetcolor", nlhs, nrhs, prhs);
    plhs[0] =
        (dqCount(arguments.subject()) == 1 ? chooseForObject : chooseValue)(arguments.subject(), arguments.title());
}
const qv::GatewaySlot slot("uisetcolor", qvUisetcolor);

}  // namespace
