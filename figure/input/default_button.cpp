// The push button that the Enter key presses. Only Java frames have one.
#include "figure/figure_data.h"
#include "figure/window/java_frame.h"
#include "include/internal/ui_containers.h"
#include "include/property_access.h"

// Checks that the control is a push button inside this figure and the window a Java frame, then
// passes the control's Java peer to the window. The null test comes first because the later checks
// read both objects.
void figureSetDefaultButton(GObject_tag* figure, GObject_tag* control) {
    constexpr const char* id = "ZEVRA:Figure:SetDefaultButton";
    constexpr int pushButtonStyle = 0;
    if (!figure || !control)
        dqErrorMsgIdAndTxt(id, "setDefaultButton must be called on a figure containing a valid uicontrol");
    if (!QKV_IsJavaFrame(gf_window(figure)))
        dqErrorMsgIdAndTxt(id, "setDefaultButton is not supported on this platform");
    if (control->classId != UICONTROL_object || goGetInt(control, "Style") != pushButtonStyle)
        dqErrorMsgIdAndTxt(id, "setDefaultButton only accepts a uicontrol of style 'pushbutton'");
    if (get_parent_figure(control) != figure)
        dqErrorMsgIdAndTxt(id, "The specified uicontrol must be a child of the specified figure");
    // A control that has no Java peer yet is silently left as it is.
    if (xzjObject* peer = javaPeerOf(control)) QKV_SetDefaultButton(gf_window(figure), peer);
}
