// What the display managers of one container class share, whatever their toolkit: the table of hooks. A strategy holds
// no state.
#pragma once

#include "ui/display_managers/hook_dispatch.h"

class ContainerDisplayManagerImpl {
public:
    virtual ~ContainerDisplayManagerImpl() = default;
    virtual void registerClassListeners(void* clientData) = 0;  // once per process
};

namespace qv {

struct ContainerClassFacts;
extern const ContainerClassFacts plainContainerFacts, flowContainerFacts, gridContainerFacts, javaContainerFacts,
    panelFacts;

template <const ContainerClassFacts& Facts>
class ContainerStrategy : public ContainerDisplayManagerImpl {
public:
    void registerClassListeners(void* clientData) override;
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
