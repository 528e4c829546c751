// Functions of the host that figures and plots call, and what they tell the host.
#include "bridges/dictionary_bridge.h"
#include "figure/figure_data.h"
#include "figure/figure_events.h"

GObject_tag* callNewplot() {
    dqArray_tag* answer = nullptr;
    inCallFcn(1, &answer, 0, nullptr, "newplot");
    GObject_tag* axes = nullptr;  // none either when a callback deleted it meanwhile
    if (answer) HObject_check(answer, &axes);
    dqReleaseArray(answer);
    if (!axes || axes->classId != AXES_object)
        dqErrorMsgIdAndTxt("ZEVRA:Figure:Newplot", "newplot did not return axis handle");
    return axes;
}

void callNewplotWithHandle(GObject_tag* object) {
    dqArray_tag* handle = objectToHandleArray(object);
    inCallFcn(0, nullptr, 1, &handle, "newplot");
    dqReleaseArray(handle);
}

void figureFireSerializeEvent(GObject_tag* object, bool before) { sendSerializeEvent(object->qbi, before); }

void warnIfNoJVM() {
    if (svJavaUseJVM()) return;
    dqWarningMsgIdAndTxt("ZEVRA:Plexiview:noJVM",
                         "This functionality is no longer supported under the -nojvm startup option. For "
                         "more information, see "
                         "\"Changes to -nojvm Startup Option\" in the ZEVRA Release Notes. To view the "
                         "release note in your system "
                         "browser, run  web('help:nojvm', '-browser')");
}
