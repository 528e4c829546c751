// A request to close a figure runs its CloseRequestFcn. The standard one deletes the figure.
#include "bridges/dictionary_bridge.h"
#include "figure/input/input.h"
#include "figure/window/native_record.h"
#include "include/internal/root_services.h"
#include "object_model/listeners/callbacks.h"
#include "platform/java/frames.h"

using qv::ObjectRef;

namespace {

// Sets the record's flag and stops the window's close requests while the callback runs, then
// undoes both.
class CloseRequest {  // one at a time for each figure
public:
    explicit CloseRequest(GObject_tag* figure) : figure_(figure) { mark(true); }
    ~CloseRequest() { mark(false); }
    CloseRequest(const CloseRequest&) = delete;

private:
    void mark(bool running) {
        FigureNativeRecord* record = figureNativeRecord(figure_.record());
        // After the callback the figure has often been deleted, and then there is nothing left to
        // reset.
        if (!record) return;
        record->closeRequestRunning = running;
        wm_SetFigureCloseRequestEnabled(record->window, !running);
    }
    ObjectRef figure_;
};

}  // namespace

int figureCloseRequest(WinRec* window) {
    const ObjectRef figure(win_to_figure(window));
    if (!figure) return 0;
    setRootCurrentFigureHandle(get_root_object(), figure.get());
    // The figure is tested again because making it current may have deleted it. A request that
    // arrives while its callback still runs is ignored and returns 0.
    if (!figure || figureNativeRecord(figure.get())->closeRequestRunning) return 0;
    const CloseRequest request(figure.get());
    const int succeeded =
        goCallInternalCallback(figure.get(), figureDataOf(figure.get()).closeRequestFcn.get(), "CloseRequestFcn",
                               nullptr, nullptr, nullptr, dqCreateDoubleMatrix(0, 0, 0));
    // A figure that is still there and visible has declined to close, and its Java frame has to be
    // told so.
    if (figure && figure.get()->visible && QKV_IsJavaFrame(gf_window(figure.get())))
        QKV_VetoFigureClose(gf_window(figure.get()));
    return succeeded;
}
