// The commit applies all pending changes of properties at once. The host, drawnow and the event loop call it.
#include "include/internal/figure_services.h"
#include "include/internal/ui_containers.h"
#include "object_model/object_ref.h"
#include "object_model/root/root_data.h"

void markRootUpdatePending() {
    if (RootData* data = rootData()) data->updatePending = true;
}

void addRootUpdateListener(UpdateListener_tag* listener) {
    if (RootData* data = rootData()) addListenerToList(data->updateListeners, listener);
}

namespace {

void commitEachWindow() {
    for (const qv::ObjectRef& figure : allFigures())
        if (figure) figureCommitWindow(figure.get());
}

// The update listeners run once more right before a window is drawn. If they change a window that was drawn already, it
// is drawn again in a second round.
bool changedDuringRound = false;

void commitWindows() {
    changedDuringRound = false;
    commitEachWindow();
    if (changedDuringRound) commitEachWindow();
}

void notifyUpdateListeners(GObject_tag* root) {
    // Cleared first: what the listeners themselves change is for the next commit.
    if (std::exchange(rootData()->updatePending, false))
        notifyListenerList(rootData()->updateListeners, root->handle, 0, nullptr);
}

}  // namespace

void commitAllDatabaseUpdates() {
    GObject_tag* root = get_root_object();
    if (!root) return;
    notifyUpdateListeners(root);
    commitWindows();
    svCommitDatabaseUpdateCallbacks();
    flushJavaPeerQueue();
}

void commitUpdatesBeforeDrawing() {
    GObject_tag* root = get_root_object();
    if (!root || !rootData()->updatePending) return;
    changedDuringRound = true;
    notifyUpdateListeners(root);
}
