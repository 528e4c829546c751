#include "figure/window/java_frame.h"

#include "figure/window/native_record.h"
#include "include/internal/root_services.h"
#include "platform/java/calls.h"

namespace {

void figureActivated(WinRec* window) {
    GObject_tag* figure = win_to_figure(window);
    if (goIsLiveObject(figure)) setRootCurrentFigureHandle(get_root_object(), figure);
}

// The release of a modifier key will go to another window.
void figureDeactivated(WinRec* window) {
    GObject_tag* figure = win_to_figure(window);
    if (goIsLiveObject(figure)) figureDataOf(figure).currentModifier = 0;
}

// The buffer takes a new size at once, so drawing must not wait for the frame's report.
void figureGetDrawableRect(WinRec* window, zkrect* rect) {
    zkrect place;
    QKV_GetWindowRect(window, &place);
    *rect = {0, 0, place.bottom - place.top, place.right - place.left};
    if (FigureData* data = figureData(win_to_figure(window))) data->drawableRect = *rect;
}

}  // namespace

void* QKV_CreatePeerWindow(WinRec* window) {
    GObject_tag* figure = win_to_figure(window);
    if (!goIsLiveObject(figure)) return nullptr;
    const FigureData& data = figureDataOf(figure);
    const java::Ref frame(QKV_CreateWindow(window, "com.tavrin.qv.peer.FigurePeer", data.xVisual, data.usesQV2));
    if (!frame) dqErrorMsgIdAndTxt("ZEVRA:Figure:CreatePeerWindow", "Creation of Java Peer for Figure window failed");
    set_figure_JavaFrame(figure, frame.get());
    return wm_GetPeerWindow(window);
}

void set_figure_JavaFrame(GObject_tag* figure, xzjObject* frame) {
    FigureNativeRecord* record = figureNativeRecord(figure);
    if (!record) return;
    record->javaFrame.reset(xzjNewGlobalRef(frame));
    WinRec* window = record->window;
    if (!window) return;
    QKV_SetJavaFrame(window, frame, get_figure_UseQV2(figure));
    if (figureDataOf(figure).windowStyle == STYLE_DOCKED) wm_SetWindowStyle(window, STYLE_DOCKED);
    gwr_Methods(window)->activated = figureActivated;
    gwr_Methods(window)->deactivated = figureDeactivated;
}

void installJavaEventAccessors(WindowMethods& methods) {
    methods.get_event_type = QKV_get_event_type;
    methods.get_event_point = QKV_get_event_point;
    methods.get_event_char = QKV_get_event_char;
    methods.get_event_scrollcount = QKV_get_event_scrollcount;
    methods.get_event_scrollamount = QKV_get_event_scrollamount;
    methods.get_event_shift_key = QKV_get_event_shift_key;
    methods.get_event_select_type = QKV_get_event_select_type;
    methods.copy_event = QKV_copy_event;
    methods.is_popup_trigger = QKV_is_popup_trigger;
    methods.getDrawableRect = figureGetDrawableRect;
}

TextEditView* get_figure_TextEditView(GObject_tag* figure) {
    const FigureWinClsData* data = figureWindowData(figure);
    return data ? data->textEditView.get() : nullptr;
}

void set_figure_TextEditView(GObject_tag* figure, std::unique_ptr<TextEditView> view) {
    if (FigureWinClsData* data = figureWindowData(figure)) data->textEditView = std::move(view);
}

void destroyFigureTextEditView(GObject_tag* figure) { set_figure_TextEditView(figure, nullptr); }
