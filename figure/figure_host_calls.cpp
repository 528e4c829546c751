// Calls from figures and plots into the host, and their notifications for it.
#include "bridges/dictionary_bridge.h"
#include "figure/figure_data.h"
#include "figure/figure_events.h"

// Calls the host function newplot, either to get axes back or to prepare for a given object, and
// passes notices on to events and warnings. Both calls release the handle arrays they hold once
// the host has returned.
GObject_tag* callNewplot() {
    dqArray_tag* result = nullptr;
    inCallFcn(1, &result, 0, nullptr, "newplot");
    GObject_tag* axes = nullptr;  // also stays null if a callback has deleted it
    if (result) HObject_check(result, &axes);
    // The array is released before the check below, since an error would leave the function. A
    // missing result, a deleted object and an object of another class all end in that error.
    dqReleaseArray(result);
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
                         "more information, see \"Changes to -nojvm Startup Option\" in %s/docs/scripts.md",
                         utGetLibraryFolder().c_str());
}
