#include "ui/display_managers/container_strategies.h"

#include <vector>

#include "object_model/values/owned_values.h"
#include "platform/java/calls.h"
#include "ui/containers/uijavacontainer.h"

namespace qv {

struct ContainerClassFacts {
    const int* classId;
    const char* mapName;
    std::span<const char* const> ownProperties;  // their ids follow the shared ones in this order
    std::span<const HookBinding> hooks;
};

namespace {

using Manager = DisplayManager;

constexpr const char* sharedProperties[] = {"BackgroundColor", "Visible", "Parent", "Position"};
constexpr const char* flowProperties[] = {"FlowDirection"};
constexpr const char* gridProperties[] = {"HorizontalWeight", "VerticalWeight", "GridSize", "Margin"};
constexpr const char* javaProperties[] = {"Opaque"};
constexpr const char* panelProperties[] = {"BorderType",     "BorderWidth", "FontAngle",  "FontName",
                                           "FontSize",       "FontUnits",   "FontWeight", "ForegroundColor",
                                           "HighlightColor", "ShadowColor", "Title",      "TitlePosition"};

// Each class has its own rows for these properties, so the hooks of uicontainer do not also run for its subclasses.
constexpr HookBinding sharedHooks[] = {
    afterSet<&Manager::positionChanged>("Position"),
    beforeSet<&Manager::parentChanging>("Parent"),
    afterSet<&Manager::parentChanged>("Parent"),
    beforeSet<&Manager::backgroundColorChanging>("BackgroundColor"),
    afterSet<&Manager::backgroundColorChanged>("BackgroundColor"),
    afterSet<&Manager::visibleChanged>("Visible"),
};
constexpr HookBinding plainHooks[] = {beforeSet<&Manager::positionChanging>("Position")};
constexpr HookBinding javaHooks[] = {afterSet<&Manager::opaqueChanged>("Opaque")};
constexpr HookBinding panelHooks[] = {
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

ContainerDisplayManagerImpl::PropertyIdMap numberProperties(const ContainerClassFacts& facts) {
    ContainerDisplayManagerImpl::PropertyIdMap ids;
    const auto add = [&ids](const char* name) { ids.emplace(name, static_cast<int>(ids.size())); };
    std::ranges::for_each(sharedProperties, add);
    std::ranges::for_each(facts.ownProperties, add);
    add("Type");
    return ids;
}

void registerHooksOf(const ContainerClassFacts& facts) {
    std::vector<HookBinding> hooks(facts.hooks.begin(), facts.hooks.end());
    hooks.insert(hooks.end(), std::begin(sharedHooks), std::end(sharedHooks));
    registerHooks(*facts.classId, hooks);
}

}  // namespace

const ContainerClassFacts plainContainerFacts = {&UICONTAINER_object, "Uicontainer", {}, plainHooks},
                          flowContainerFacts = {&UIFLOWCONTAINER_object, "Uiflowcontainer", flowProperties, plainHooks},
                          gridContainerFacts = {&UIGRIDCONTAINER_object, "Uigridcontainer", gridProperties, plainHooks},
                          javaContainerFacts = {&UIJAVACONTAINER_object, "qvjavacomponent", javaProperties, javaHooks},
                          panelFacts = {&UIPANEL_object, "Uipanel", panelProperties, panelHooks};

template <const ContainerClassFacts& Facts>
void ContainerStrategy<Facts>::registerClassListeners(void*) {
    static bool isRegistered = false;
    if (!std::exchange(isRegistered, true)) registerHooksOf(Facts);
}

template <const ContainerClassFacts& Facts>
PropertyMap_tag* ContainerStrategy<Facts>::getClassPropertyMap() {
    static PropertyMap_tag* map = nullptr;
    if (!map) addIdsToPropertyMap(map = newPropertyMap(Facts.mapName));
    return map;
}

template <const ContainerClassFacts& Facts>
const ContainerDisplayManagerImpl::PropertyIdMap& ContainerStrategy<Facts>::getPropertyIdMap() {
    static const auto& ids = *new PropertyIdMap(numberProperties(Facts));  // figures are still deleted at exit
    return ids;
}

template class ContainerStrategy<plainContainerFacts>;
template class ContainerStrategy<flowContainerFacts>;
template class ContainerStrategy<gridContainerFacts>;
template class ContainerStrategy<javaContainerFacts>;
template class ContainerStrategy<panelFacts>;

}  // namespace qv

int ContainerDisplayManagerImpl::getPropertyId(const char* name) {
    const PropertyIdMap& ids = getPropertyIdMap();
    const auto found = ids.find(name);
    return found == ids.end() ? -1 : found->second;
}

void ContainerDisplayManagerImpl::addIdsToPropertyMap(PropertyMap_tag* map) {
    std::vector<const char*> names;
    std::vector<int> ids;
    for (const auto& [name, id] : getPropertyIdMap()) {
        names.push_back(name.c_str());
        ids.push_back(id);
    }
    addPropertiesToPropertyMap(map, static_cast<int>(names.size()), names.data(), ids.data());
}

void UIJavaContainerDisplayManagerImpl::setJavaComponentPixelPosition(DisplayManager* manager) {
    const qv::ObjectRef container(manager->getObject());
    if (!container || !qv::javaContainerOf(container.get()).figureChild) return;

    const ArrayPtr handle(objectToHandleArray(container.get())), inFigure(dqMakeDouble(1));
    dqArray_tag* arguments[] = {handle.get(), inFigure.get()};
    dqArray_tag* result = nullptr;
    if (inCallFcnWithTrap(1, &result, 2, arguments, "getpixelposition") != 0) return;
    const ArrayPtr position(result);
    if (!container || !result || !dqReals(result) || dqCount(result) < 4) return;
    static java::Method setPixelPosition(qv::figureChildClass, "setPixelPosition", "([D)V");
    setPixelPosition(qv::javaContainerOf(container.get()).figureChild.get(),
                     {java::Ref(xzjCreateDoubleArray(4, dqReals(result)))});
}
