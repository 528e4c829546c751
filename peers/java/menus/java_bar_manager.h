// What the Java display managers of menus, context menus, tool bars and tools share.
#pragma once

#include "peers/java/packed_properties.h"
#include "ui/display_managers/bar_display_manager.h"

namespace qv::javaPeers {

template <class Base>
class JavaBarManager : public Base, public virtual DefaultJavaViewContainer {
public:
    using Base::Base;

    bool isRendered() const override { return getPeer() != nullptr; }
    void unrender(DisplayManager* parent) override {
        this->unrenderChildren();
        if (getPeer()) destroyPeerView(parent);
    }

protected:
    // The owner's object comes first: when a child is removed, its Parent may already be the new one.
    xzjObject* parentPeer(DisplayManager* owner) const {
        GObject_tag* child = owner ? nullptr : this->getObject();
        return getContainerJavaPeer(owner ? owner->getObject() : child ? ggo_parent(child) : nullptr);
    }
};

bool isSplitTool(const GObject_tag*);

// Makes the Java display manager of an object's class. Returns null for a class without one.
DisplayManagerPtr newJavaManager(QBInterface*);

}  // namespace qv::javaPeers
