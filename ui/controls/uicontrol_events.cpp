// The callbacks and events of a control.
#include "object_model/gateways/gateways.h"
#include "object_model/startup/library_startup.h"
#include "ui/controls/uicontrol.h"

namespace {

// The event data is an empty 0-by-0 array, since an action carries no details.
void queueCallbackOf(GObject_tag* control, qv::CausedBy cause) {
    qv::ui::queueComponentCallback(control, "Callback", ArrayPtr(dqCreateDoubleMatrix(0, 0, 0)), cause);
}

void call_callback(int nlhs, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    qv::checkArgumentCounts({.minInputs = 1, .maxInputs = 1}, nlhs, nrhs);
    GObject_tag* object = Matrix_to_GObject(prhs[0]);
    if (!object || object->classId != UICONTROL_object)
        dqErrorMsgIdAndTxt("ZEVRA:call_callback:BadUiControl", "not a valid uicontrol\n");
    queueCallbackOf(object, qv::CausedBy::other);
}
const qv::GatewaySlot slot("call_callback", call_callback);

}  // namespace

// Made at the first call and kept, so the class setup and the events that are fired share one
// object.
QBEventInfo* uicontrolActionEventInfo() {
    static QBEventInfo* const info = qv::ui::newActionEventInfo();
    return info;
}

// The key is passed on for common events and ignored for an action.
void fireUicontrolCallback(GObject_tag* object, ComponentEvent event, UI_EventRecord* key) {
    if (event != ComponentEvent::action) return qv::ui::fireCommonEvent(object, event, key, uicontrolActionEventInfo());
    // A push button has no value to report, so its action counts as a mere press. Other styles,
    // such as a checkbox, have a changed value behind the action.
    const bool bringsValue = qv::ui::controlOf(object).style != UicontrolStyle::pushbutton;
    queueCallbackOf(object, bringsValue ? qv::CausedBy::other : qv::CausedBy::press);
}
