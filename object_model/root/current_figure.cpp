// The current figure: finding it, changing it, and creating one on demand.
#include "bridges/dictionary_bridge.h"
#include "include/internal/figure_services.h"
#include "include/internal/root_services.h"
#include "include/property_access.h"
#include "object_model/object_ref.h"
#include "platform/java/frames.h"

GObject_tag* findFirstFigureChild(GObject_tag* object) { return goFindChildOfClass(object, FIGURE_object); }
GObject_tag* findFirstVisibleFigureChild(GObject_tag* object) {
    return goFindVisibleChildOfClass(object, FIGURE_object);
}

std::vector<qv::ObjectRef> allFigures() {
    std::vector<qv::ObjectRef> figures;
    qv::forEachChild(get_root_object(), [&](GObject_tag* child) {
        if (child->classId == FIGURE_object) figures.emplace_back(child);
    });
    return figures;
}

GObject_tag* getCurrentFigureOrCreate(GObject_tag* root) {
    if (GObject_tag* current = findFirstVisibleFigureChild(root)) return current;
    inEvalCmd("figure;", 1);
    return qv::firstChild(root);
}

GObject_tag* currentFigureForCommand() {
    GObject_tag* figure = getCurrentFigureOrCreate(get_root_object());
    // The current one may be running its DeleteFcn.
    if (!figure || figure->classId != FIGURE_object || !goIsLiveObject(figure))
        dqErrorMsgIdAndTxt("ZEVRA:Figure:NoFigure", "There is no figure.");
    return figure;
}

QBInterface* get_root_CurrentFigureHiddenHandle_qbi() {
    GObject_tag* root = get_root_object();
    GObject_tag* figure = findFirstFigureChild(root);
    if (!figure && root) figure = getCurrentFigureOrCreate(root);
    return figure ? figure->qbi : nullptr;
}
dqArray_tag* get_root_CurrentFigureHiddenHandle_array() {
    return objectToHandleArray(qv::graphicsObjectOf(get_root_CurrentFigureHiddenHandle_qbi()));
}

void setRootCurrentFigureHandle(GObject_tag*, GObject_tag* figure) {
    if (figure) goSetDouble(get_root_object(), "CurrentFigure", figure->handle);
}

int makeFigureCurrentAndShow(GObject_tag* root, GObject_tag* figure) {
    if (figure->classId != FIGURE_object) dqErrorMsgIdAndTxt("ZEVRA:Root:ValidFigureHandle", "Object must be a figure");
    qv::ObjectRef ref(figure);
    const bool isHiddenFrame = QKV_IsJavaFrame(gf_window(figure)) && !QKV_IsWindowShowing(gf_window(figure));
    if (isHiddenFrame || findFirstFigureChild(root) != figure) {
        ws_ProcessPendingEventsWaitForWindows(0);
        if (!ref) return 1;
    }
    goSetDouble(root, "CurrentFigure", figure->handle);
    if (!ref) return 1;
    if (isFORGEFigure(figure)) return 0;
    if (!figure->visible)
        goSetInt(figure, "Visible", 1);
    else
        wm_ShowWindow(gf_window(figure));
    return !ref;
}
int set_root_CurrentFigure(GObject_tag* root, GObject_tag* figure) { return makeFigureCurrentAndShow(root, figure); }

GObject_tag* figureUnderPointerOr(GObject_tag* object) {
    WinRec* window = ws_FindWindow();
    GObject_tag* figure = window && gwr_ObjectClass(window) == WINOBJ_FIGURE ? win_to_figure(window) : nullptr;
    return figure ? figure : object;
}
