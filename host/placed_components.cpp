// jplace: a Swing component in a uijavacontainer. No event reports all that can move or hide a container (a layout, a
// panel's title, any container above it), so the components are brought up to date at the end of each commit.
#include <algorithm>
#include <vector>

#include "host/host.h"
#include "include/dictionary_objects.h"
#include "include/figures.h"
#include "include/property_access.h"
#include "include/ui_objects.h"
#include "platform/core/script/value.h"
#include "platform/java/calls.h"
#include "platform/java/frames.h"
#include "platform/java/host_values.h"
#include "platform/objects/dictionary.h"

namespace program {
namespace {

constexpr char childClass[] = "com/tavrin/qv/peer/FigureChild";
java::Constructor newChild(childClass, "(Lcom/tavrin/qv/peer/FigurePeer;Ljava/awt/Component;)V");
java::Method removeChild(childClass, "remove", "()V"), setVisible(childClass, "setVisible", "(Z)V"),
    setPixelPosition(childClass, "setPixelPosition", "([D)V");

struct Placed {
    QBInterfaceRef container;
    java::Ref component;
    script::Value value;               // the component's callbacks last only while some Java value refers to it
    java::Ref frame = {}, child = {};  // both null while the container is not in a Java frame
};

std::vector<Placed>& placedComponents() {
    static auto& all = *new std::vector<Placed>;  // figures are still deleted at exit
    return all;
}

GObject_tag* objectOf(double handle) { return static_cast<GObject_tag*>(handle2pointer(handle)); }
GObject_tag* containerOf(const Placed& placed) {
    return placed.container.isAlive() ? objectOf(qvConvertQBInterfaceToHandle(placed.container.get())) : nullptr;
}
xzjObject* frameOf(GObject_tag* object) {
    return object ? QKV_getFigurePeer(gf_window(get_parent_figure(object))) : nullptr;
}

bool isShown(GObject_tag* object) {
    for (const GObject_tag* figure = get_parent_figure(object); object != figure; object = ggo_parent(object))
        if (!ggo_visible(object)) return false;
    return true;
}

void moveToFrame(Placed& placed, xzjObject* frame) {
    removeChild(placed.child.get());
    placed.frame = java::Ref::share(frame);
    placed.child = frame ? newChild({frame, placed.component}) : java::Ref();
    // The property has no listeners, so no user code runs while the list is walked.
    if (GObject_tag* container = containerOf(placed)) goSetPointer(container, "FigureChild", placed.child.get());
}

void follow(Placed& placed) {
    GObject_tag* container = containerOf(placed);
    if (frameOf(container) != placed.frame.get()) moveToFrame(placed, frameOf(container));
    if (!placed.child) return;
    const zkrect place = *getUiContainerPixelPosition(container);
    const zkrect& figure = *gf_PixelPositionFast(get_parent_figure(container));
    const double position[] = {place.left + 1.0, double(figure.bottom) - figure.top - place.bottom + 1,
                               double(place.right) - place.left, double(place.bottom) - place.top};
    setPixelPosition(placed.child.get(), {java::Ref(xzjCreateDoubleArray(std::size(position), position))});
    setVisible(placed.child.get(), {isShown(container)});
}

void followContainers() {
    std::ranges::for_each(placedComponents(), follow);
    std::erase_if(placedComponents(), [](const Placed& placed) { return !placed.container.isAlive(); });
}

java::Ref componentIn(const dqArray_tag* value) {
    static java::Class components("java/awt/Component"), windows("java/awt/Window");
    java::Ref component(dqCount(value) == 1 ? qJava2jObject(value) : nullptr);
    if (!components.has(component.get()) || windows.has(component.get()))
        dqErrorMsgIdAndTxt("ZEVRA:jplace:BadComponent", "A Swing component that is not a window is expected.");
    return component;
}

// c = jplace(component[, parent])
void jplaceCommand(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    if (nrhs < 1) dqErrMsg(StandardError::notEnoughInputs);
    if (nrhs > 2) dqErrMsg(StandardError::tooManyInputs);
    if (nlhs > 1) dqErrMsg(StandardError::tooManyOutputs);
    const java::Ref component = componentIn(prhs[0]);
    const double parent = nrhs > 1 ? firstNumber(prhs[1]) : number("gcf", {});
    if (!frameOf(objectOf(parent)))
        dqErrorMsgIdAndTxt("ZEVRA:jplace:BadParent",
                           "The parent must be a figure that is a Java frame, or a container in one.");
    dqArray_tag* handle = call("uijavacontainer", {dqMakeDouble(parent), dqMakeText("JavaPeer"), prhs[0]});
    if (nlhs > 0) plhs[0] = handle;
    GObject_tag* container = objectOf(firstNumber(handle));
    if (!container) return;  // its CreateFcn has deleted it

    [[maybe_unused]] static const bool isFollowing = (svRegisterDatabaseCommitCallback(followContainers), true);
    follow(
        placedComponents().emplace_back(QBInterfaceRef(ggo_qbi(container)), component, script::Value::copyOf(prhs[0])));
}

constexpr Command commands[] = {{"jplace", jplaceCommand}};

}  // namespace

void registerPlacementCommand() { registerCommands(commands); }

}  // namespace program
