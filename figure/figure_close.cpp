// A figure is asked to close. Its CloseRequestFcn decides; the standard one deletes the figure.
#include "bridges/dictionary_bridge.h"
#include "figure/figure_input.h"
#include "figure/figure_native_record.h"
#include "figure/root_object.h"
#include "object_model/callbacks.h"

using qv::ObjectRef;

namespace {

class CloseRequest {  // one at a time for each figure
public:
    explicit CloseRequest(GObject_tag* figure) : figure_(figure) { mark(true); }
    ~CloseRequest() { mark(false); }
    CloseRequest(const CloseRequest&) = delete;

private:
    void mark(bool running) {
        FigureNativeRecord* record = figureNativeRecord(figure_.record());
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
    if (!figure || figureNativeRecord(figure.get())->closeRequestRunning) return 0;
    const CloseRequest request(figure.get());
    return goCallInternalCallback(figure.get(), figureDataOf(figure.get()).closeRequestFcn.get(), "CloseRequestFcn",
                                  nullptr, nullptr, nullptr, dqCreateDoubleMatrix(0, 0, 0));
}
