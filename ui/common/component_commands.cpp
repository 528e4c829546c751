/*
 * Runs the creation commands of controls and tables, and offers dictionary methods that ask an
 * object's peer for something. A command given an object of its own class moves the focus to it,
 * and otherwise creates a new object in the given or default parent. Both paths can run user
 * callbacks that delete the object, so they return an ObjectRef, and the command converts to a
 * handle whatever is left at the end. The dictionary methods share one class that checks the
 * argument and finds the peer before it calls the function for the particular value.
 */
#include "ui/common/component_commands.h"

#include "figure/figure_data.h"
#include "include/internal/root_services.h"
#include "include/internal/text_editing.h"
#include "include/internal/ui_containers.h"
#include "object_model/gateways/gateways.h"
#include "object_model/object_creation.h"
#include "platform/java/host_values.h"
#include "ui/common/component.h"

namespace qv::ui {
namespace {

// Returns a valid parent or an object of the command's own class. Raises an error for anything else.
GObject_tag* leadingObject(dqArray_tag* argument, int classId) {
    const char* name = utGetClassName(classId);
    const std::string id = std::string("ZEVRA:") + name;
    // Two different errors: an argument that could not be a handle at all, such as text, is
    // BadArguments, while a number that names no object, or one of an unsuitable class, is
    // BadHandle.
    if (!dqHoldsNumbers(argument) && !isHandleObject(argument))
        dqErrorMsgIdAndTxt((id + ":BadArguments").c_str(),
                           "Arguments may only include figure, uicontainer, or %s handle and param/value pairs", name);
    GObject_tag* object = Matrix_to_GObject(argument);
    if (!object || (object->classId != classId && !isFigureObject(object) && !isContainerObject(object)))
        dqErrorMsgIdAndTxt((id + ":BadHandle").c_str(), "Invalid figure or %s handle", name);
    return object;
}

ObjectRef giveFocus(GObject_tag* object) {
    // References rather than pointers, because the events handled below can run callbacks that
    // delete the object or its figure.
    const ObjectRef ref(object), figure(get_parent_figure(object));
    if (!figure) return ref;
    set_root_CurrentFigure(get_root_object(), figure.get());
    ws_ProcessPendingEvents(0);
    if (figure) stopEditingText(figure.get());
    // The object may also have been moved to another figure meanwhile. It must not become the
    // current object of a figure that it has left.
    if (!figure || !ref || get_parent_figure(object) != figure.get()) return ref;
    set_figure_CurrentObject(figure.get(), object);
    if (ComponentDisplayManager* manager = renderedManager(object)) manager->requestFocus();
    return ref;
}

ObjectRef create(int classId, GObject_tag* parent, int settingCount, dqArray_tag** settings) {
    const ObjectRef made =
        createObject({.classId = classId, .defaultParent = uiDefaultParent, .draw = Draw::never, .candidate = parent},
                     settingCount, settings);
    // The result is null if the object was deleted during its creation. Creation itself draws
    // nothing, so a visible object with selection handles has its window exposed here.
    if (GObject_tag* object = made.get(); object && object->selectionHandles && object->visible)
        wm_CauseExpose(gf_window(get_parent_figure(object)));
    return made;
}

// A dictionary method that gets a value from an object's peer. It returns nothing when there is no peer.
class PeerMethod final : public QBMethodInfo {
public:
    using Ask = void(ComponentDisplayManager&, int& nlhs, dqArray_tag** plhs);

    // The error identifier is built once from both names: component "uitable" and method
    // "getPrintImage" give "ZEVRA:uitable:getPrintImage".
    PeerMethod(const char* name, Ask* ask, int classId, const char* component)
        : ask_(ask), classId_(classId), errorId_(std::string("ZEVRA:") + component + ":" + name) {
        setName(name);
        auto* signature = new QBMethodSignature("dqArray");
        signature->addArgument(QBInterfaceType::getType());
        addSignature(signature);
    }

    void invoke(QBMethodSignature*, int& nlhs, dqArray_tag** plhs, int count, void** arguments) override {
        // Any count other than one takes the same error path as an object of the wrong class.
        GObject_tag* object = count == 1 ? graphicsObjectOf(static_cast<QBInterface*>(arguments[0])) : nullptr;
        if (!object || object->classId != classId_)
            dqErrorMsgIdAndTxt(errorId_.c_str(), "%s must be called on a valid %s handle", getName(),
                               utGetClassName(classId_));
        ComponentDisplayManager* manager = renderedManager(object);
        // Holds the manager during the call, since asking the peer may have side effects on the
        // object. Without a peer the manager is null, and nlhs and plhs stay untouched.
        const DisplayManager::Use use(manager);
        if (manager) ask_(*manager, nlhs, plhs);
    }

private:
    Ask* ask_;
    int classId_;
    std::string errorId_;
};

void getPrintImage(ComponentDisplayManager& manager, int& nlhs, dqArray_tag** plhs) {
    // Raised to one so that the image is returned even when the caller asked for no output.
    nlhs = std::max(nlhs, 1);
    manager.getPrintImage(nlhs, plhs);
}

void getFORGEView(ComponentDisplayManager& manager, int& nlhs, dqArray_tag** plhs) {
    if (!isFORGEFigure(get_parent_figure(manager.getObject()))) return;
    xzjObject* peer = javaPeerOf(manager.getObject());
    if (!peer) return;
    // Raised only after both checks, so a figure of another kind or a missing peer returns no
    // output.
    nlhs = std::max(nlhs, 1);
    plhs[0] = javaConvertJavaObjectToClosestZevraArray(xzjNewGlobalRef(peer));
}

}  // namespace

void runComponentCommand(int classId, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    runCreationGateway(classId, {}, nlhs, nrhs, prhs, [&] {
        int settingCount = 0;
        dqArray_tag** settings = nullptr;
        const int leading = countLeadingNonPropertyArgs(nrhs, prhs, &settingCount, &settings);
        checkArgumentCounts({.maxInputs = 1}, nlhs, leading);
        GObject_tag* given = leading == 1 ? leadingObject(prhs[0], classId) : nullptr;
        // The class of the leading object decides: uitable(t) focuses t, while uitable(f) with a
        // figure f creates a table in it. The property pairs are used only when creating.
        const ObjectRef result =
            given && given->classId == classId ? giveFocus(given) : create(classId, given, settingCount, settings);
        if (nlhs > 0) plhs[0] = objectToHandleArray(result.get());
    });
}

// The class id selects the objects that the methods accept, and `component` appears only in their
// error identifiers.
void addComponentMethods(QBClass* dictionaryClass, int classId, const char* component) {
    dictionaryClass->addMethod(new PeerMethod("getPrintImage", getPrintImage, classId, component));
    dictionaryClass->addMethod(new PeerMethod("getFORGEView", getFORGEView, classId, component));
}

}  // namespace qv::ui
