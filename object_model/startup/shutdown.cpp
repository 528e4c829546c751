// The library's part of the program's exit: figures are asked to close, then the root is deleted with its whole tree.
#include "platform/core/shutdown.h"

#include "bridges/dictionary_bridge.h"
#include "include/internal/figure_services.h"
#include "include/internal/root_services.h"
#include "object_model/object_ref.h"
#include "object_model/startup/library_startup.h"
#include "platform/window/window_proxies.h"

namespace {

bool isShuttingDown = false;

enum class Closed { gone, stays, interrupted };

// Runs the figure's CloseRequestFcn. The figure is deleted if the callback fails, but not if it is interrupted.
Closed askToClose(GObject_tag* root, GObject_tag* figure) {
    qv::ObjectRef ref(figure);
    if (qv::firstChild(root) != figure) setRootCurrentFigureHandle(root, figure);
    if (!ref) return Closed::gone;
    utClearInterruptHandled();
    bool ran = !isFORGEFigure(figure) && figureCloseRequest(gf_window(figure));
    inSetQuitting(false);  // it may have called exit, too, and the callbacks that follow still have to run
    if (utIsInterruptPending() || utIsInterruptHandled()) return Closed::interrupted;
    if (ref && !ran) qbdDestroyObject(ref.get());
    return ref ? Closed::stays : Closed::gone;
}

class QvShutdownObject : public ShutdownObject {
public:
    // Callbacks may close, open and reorder figures, so the next figure is looked up each time. The walk restarts from
    // the front if the last figure that it kept has been deleted.
    bool okToTerminate() override {
        GObject_tag* root = get_root_object();
        if (!root) return true;
        confirmTypingOnLostDisplay();
        QBInterfaceRef lastThatStays;
        const auto place = [&]() -> QBInterface* {
            bool standing = lastThatStays.isAlive() && lastThatStays.get()->getParent() == root->qbi;
            return standing ? lastThatStays.get() : root->qbi->getChildHead();
        };
        // A CloseRequestFcn that opens a new figure each time would otherwise make this loop endless.
        for (int turnsLeft = 2 * root->qbi->getChildCount();; --turnsLeft) {
            inSetQuitting(false);  // as in askToClose, after a DeleteFcn
            QBInterfaceRef next(qbiGetNextSibling(place()));
            if (!next.get()) return true;
            if (turnsLeft <= 0) return false;
            GObject_tag* object = qv::graphicsObjectOf(next.get());
            if (!object || object->classId != FIGURE_object) {
                qbiDestroy(next.get());
                continue;
            }
            Closed closed = askToClose(root, object);
            if (closed == Closed::interrupted) return false;
            if (closed == Closed::gone) continue;
            if (object->visible) return false;
            putAfter(place(), next.get());
            lastThatStays = next;
        }
    }

    void terminate() override {
        isShuttingDown = true;
        if (GObject_tag* root = get_root_object()) qbdDestroyObject(root);
        uiDestroyDeviceFontCache(getRootFontCacheSet());
    }

private:
    static void putAfter(QBInterface* place, QBInterface* child) {
        if (qbiGetPreviousSibling(child) == place) return;
        qbiRemoveSibling(child);
        qbiInsertAfterSibling(place, child);
    }
};

}  // namespace

bool qvIsShuttingDown() { return isShuttingDown; }

void qv::registerShutdownParticipant() { ShutdownRegistry::registerObject(new QvShutdownObject); }
