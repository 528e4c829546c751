/*
 * Ties property names to the display manager hooks that run before or after a set, one table per
 * container class. Registration joins the rows of a class with those that all five classes share
 * and passes them on under the class's id. The strategy templates merely choose which facts to
 * register. For Java containers there is also a step that asks for the container's pixel position
 * and hands it to the Java side.
 */
#include "ui/display_managers/container_strategies.h"

#include <vector>

#include "object_model/values/owned_values.h"
#include "platform/java/calls.h"
#include "ui/containers/uijavacontainer.h"

namespace qv {

struct ContainerClassFacts {
    // A pointer, so the id is read when the hooks are registered and not when these constants are
    // initialised.
    const int* classId;
    std::span<const PropertyHook> hooks;
};

namespace {

using Manager = DisplayManager;

// Each class has its own rows for these properties, so the hooks of uicontainer do not also run for its subclasses.
constexpr PropertyHook sharedHooks[] = {
    afterSet<&Manager::positionChanged>("Position"),
    beforeSet<&Manager::parentChanging>("Parent"),
    afterSet<&Manager::parentChanged>("Parent"),
    beforeSet<&Manager::backgroundColorChanging>("BackgroundColor"),
    afterSet<&Manager::backgroundColorChanged>("BackgroundColor"),
    afterSet<&Manager::visibleChanged>("Visible"),
};
constexpr PropertyHook plainHooks[] = {beforeSet<&Manager::positionChanging>("Position")};
// There is no positionChanging row here, so a Java container's resize is judged against the
// rectangle of its last positionChanged.
constexpr PropertyHook javaHooks[] = {afterSet<&Manager::opaqueChanged>("Opaque")};
constexpr PropertyHook panelHooks[] = {
    beforeSet<&Manager::positionChanging>("Position"),
    beforeSet<&Manager::foregroundColorChanging>("ForegroundColor"),
    afterSet<&Manager::foregroundColorChanged>("ForegroundColor"),
    beforeSet<&Manager::highlightColorChanging>("HighlightColor"),
    afterSet<&Manager::highlightColorChanged>("HighlightColor"),
    beforeSet<&Manager::shadowColorChanging>("ShadowColor"),
    afterSet<&Manager::shadowColorChanged>("ShadowColor"),
    afterSet<&Manager::titleChanged>("Title"),
    afterSet<&Manager::titlePositionChanged>("TitlePosition"),
    afterSet<&Manager::fontChanged>("FontAngle"),
    afterSet<&Manager::fontChanged>("FontUnits"),
    afterSet<&Manager::fontChanged>("FontSize"),
    afterSet<&Manager::fontChanged>("FontName"),
    afterSet<&Manager::fontChanged>("FontWeight"),
    afterSet<&Manager::borderTypeChanged>("BorderType"),
    afterSet<&Manager::borderWidthChanged>("BorderWidth"),
};

void registerHooksOf(const ContainerClassFacts& facts) {
    // The two tables become one list for a single call: a panel registers 16 rows of its own and 6
    // shared ones, a plain container 1 and 6.
    std::vector<PropertyHook> hooks(facts.hooks.begin(), facts.hooks.end());
    hooks.insert(hooks.end(), std::begin(sharedHooks), std::end(sharedHooks));
    registerPropertyHooks(*facts.classId, hooks);
}

}  // namespace

const ContainerClassFacts plainContainerFacts = {&UICONTAINER_object, plainHooks},
                          flowContainerFacts = {&UIFLOWCONTAINER_object, plainHooks},
                          gridContainerFacts = {&UIGRIDCONTAINER_object, plainHooks},
                          javaContainerFacts = {&UIJAVACONTAINER_object, javaHooks},
                          panelFacts = {&UIPANEL_object, panelHooks};

template <const ContainerClassFacts& Facts>
void ContainerStrategy<Facts>::registerClassListeners(void*) {
    registerHooksOf(Facts);
}

// The member function is defined only in this source, so each set of facts that is used elsewhere
// needs its instantiation here.
template class ContainerStrategy<plainContainerFacts>;
template class ContainerStrategy<flowContainerFacts>;
template class ContainerStrategy<gridContainerFacts>;
template class ContainerStrategy<javaContainerFacts>;
template class ContainerStrategy<panelFacts>;

}  // namespace qv

void UIJavaContainerDisplayManagerImpl::setJavaComponentPixelPosition(DisplayManager* manager) {
    // The call below may run code that deletes the container; this reference is tested again
    // before the container is used.
    const qv::ObjectRef container(manager->getObject());
    if (!container || !qv::javaContainerOf(container.get()).figureChild) return;

    // The second argument, 1, asks for the position within the figure instead of within the direct
    // parent.
    const ArrayPtr handle(objectToHandleArray(container.get())), inFigure(dqMakeDouble(1));
    dqArray_tag* arguments[] = {handle.get(), inFigure.get()};
    dqArray_tag* result = nullptr;
    if (inCallFcnWithTrap(1, &result, 2, arguments, "getpixelposition") != 0) return;
    const ArrayPtr position(result);
    // The Java method gets exactly four doubles, so a shorter result or one without real data
    // leaves the component where it was.
    if (!container || !result || !dqReals(result) || dqCount(result) < 4) return;
    // Looked up at the first call and kept for later ones.
    static java::Method setPixelPosition(qv::figureChildClass, "setPixelPosition", "([D)V");
    setPixelPosition(qv::javaContainerOf(container.get()).figureChild.get(),
                     {java::Ref(xzjCreateDoubleArray(4, dqReals(result)))});
}
