// What all display managers of one container class share, whatever their toolkit: the ids by which they read
// properties, and the table of hooks. A strategy holds no state.
#pragma once

#include <map>
#include <string>

#include "include/property_access.h"
#include "ui/display_managers/hook_dispatch.h"

// The ids that all container classes share. The ids of a class's own properties follow, and Type is the last.
enum class ContainerPropertyId { backgroundColor, visible, parent, position };

class ContainerDisplayManagerImpl {
public:
    using PropertyIdMap = std::map<std::string, int, std::less<>>;

    virtual ~ContainerDisplayManagerImpl() = default;
    virtual void registerClassListeners(void* clientData) = 0;  // once per process
    virtual PropertyMap_tag* getClassPropertyMap() = 0;         // lives for the process
    virtual const PropertyIdMap& getPropertyIdMap() = 0;

    int getPropertyId(const char* name);  // exact case; -1 for none
    void addIdsToPropertyMap(PropertyMap_tag*);
};

namespace qv {

struct ContainerClassFacts;
extern const ContainerClassFacts plainContainerFacts, flowContainerFacts, gridContainerFacts, javaContainerFacts,
    panelFacts;

template <const ContainerClassFacts& Facts>
class ContainerStrategy : public ContainerDisplayManagerImpl {
public:
    void registerClassListeners(void* clientData) override;
    PropertyMap_tag* getClassPropertyMap() override;
    const PropertyIdMap& getPropertyIdMap() override;
};

}  // namespace qv

using UIContainerDisplayManagerImpl = qv::ContainerStrategy<qv::plainContainerFacts>;
using UIFlowContainerDisplayManagerImpl = qv::ContainerStrategy<qv::flowContainerFacts>;
using UIGridContainerDisplayManagerImpl = qv::ContainerStrategy<qv::gridContainerFacts>;
using UIPanelDisplayManagerImpl = qv::ContainerStrategy<qv::panelFacts>;

class UIJavaContainerDisplayManagerImpl : public qv::ContainerStrategy<qv::javaContainerFacts> {
public:
    // Moves the Java component of the manager's container to the container's position in its figure.
    void setJavaComponentPixelPosition(DisplayManager*);
};
