// The class of figures: creation, destruction and dictionary methods. A figure gets its window when it becomes a child
// of the root.
#include "bridges/dictionary_bridge.h"
#include "figure/drawing/drawing.h"
#include "figure/figure_data.h"
#include "figure/figure_events.h"
#include "figure/properties/handlers.h"
#include "figure/properties/rows.h"
#include "figure/window/ndm_figure.h"
#include "include/internal/root_services.h"
#include "object_model/startup/runtime_hooks.h"

namespace {

// Describes the class of figures to the object model in one descriptor, which a static object
// registers. Setting up the class adds the two handle methods and the events. Each new figure then
// passes through takeFigureHandle and each one destroyed through figureDestroy. Drawing,
// validation and property access are handed to functions named in the descriptor.
void takeFigureHandle(GObject_tag* figure) {
    if (figureDataOf(figure).integerHandle) {
        // The handle the object already has is given up before an integer one replaces it. With
        // integerHandle off, the figure keeps the handle it came with.
        destroy_handle(figure->handle);
        hoSetHandle(figure, new_figure_handle(figure));
    }
    qpnNotifyFigureCreated(figure);
}

void figureDestroy(GObject_tag* figure) {
    // This lasts until the function returns and so covers all three steps. The window goes first,
    // while the native record still exists.
    const utInterruptMode deferred(0);
    destroyFigureWindow(figure);
    destroyFigureNativeRecord(figure);
    qpnNotifyFigureDestroyed(figure);
}

// Methods of figure handles
class FigureMethod : public QBMethodInfo {
public:
    // Every argument is declared with the interface type. The cast in objectAt relies on this, so
    // a method with arguments of another type cannot use that helper for them.
    FigureMethod(const char* name, int argumentCount) {
        setName(name);
        auto* signature = new QBMethodSignature;
        for (int i = 0; i < argumentCount; ++i) signature->addArgument(QBInterfaceType::getType());
        addSignature(signature);
    }

protected:
    static GObject_tag* objectAt(void** arguments, int i) {
        return qv::graphicsObjectOf(static_cast<QBInterface*>(arguments[i]));
    }
};

class FigureLayoutDirtyMI final : public FigureMethod {
public:
    FigureLayoutDirtyMI() : FigureMethod("setlayoutdirty", 1) {}
    // Only marks the update event as pending. No event is sent from here.
    void invoke(QBMethodSignature*, int&, dqArray_tag**, int, void** arguments) override {
        set_figure_UpdateEventPending(objectAt(arguments, 0), 1);
    }
};

class FigureDefaultButton final : public FigureMethod {
public:
    FigureDefaultButton() : FigureMethod("setDefaultButton", 2) {}
    void invoke(QBMethodSignature*, int&, dqArray_tag**, int count, void** arguments) override {
        // The count is checked before objectAt reads the second argument.
        if (count != 2)
            dqErrorMsgIdAndTxt("ZEVRA:Figure:SetDefaultButton",
                               "SetDefaultButton must be called with figure handle as the first "
                               "argument and a uicontrol handle as the second argument");
        figureSetDefaultButton(objectAt(arguments, 0), objectAt(arguments, 1));
    }
};

void addMethodsAndEvents(QBClass* figures) {
    figures->addMethod(new FigureLayoutDirtyMI);
    figures->addMethod(new FigureDefaultButton);
    addFigureEvents(figures);
}

// The rectangle test accepts every figure, and okToRender refuses every one. A figure created
// without a parent goes to the root.
const qv::ClassDescriptor figureClass = {
    .name = "figure",
    .id = &FIGURE_object,
    .rows = figureRows,
    .privateRecord = qv::privateRecordOf<FigureData>(),
    .methods = {.transform = figureTransform,
                .destroy = figureDestroy,
                .objectInRect = [](GObject_tag*, const zkrect*) { return true; },
                .screenChanged = figureScreenChanged,
                .render = figureRenderPainters,
                .zBufferRenderer = figureRenderZBuffer,
                .okToRender = [](GObject_tag*, int) { return false; },  // figures are drawn by their windows only
                .validateChildren = figureValidateChildren,
                .preValidate = figurePreValidate},
    .listeners = figureListeners,
    .defaultParent = [](GObject_tag*) { return get_root_object(); },
    .initialise = takeFigureHandle,
    .setUp = addMethodsAndEvents,
    .description = "figure object",
    .holdsSceneViewer = true,
    .badPropertyId = "ZEVRA:qv:figure:BadProperty",
};
// Must stay below figureClass: statics of one source file are initialised in the order of their
// definitions, and this one uses the descriptor.
const qv::ClassRegistration registration(figureClass);

}  // namespace
