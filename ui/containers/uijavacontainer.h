// The container that hosts a Java component; its class is named "qvjavacomponent".
#pragma once

#include "platform/java/bridge.h"
#include "ui/containers/uicontainer.h"

namespace qv {

using JavaReference = std::unique_ptr<xzjObject, Releaser<xzjDeleteGlobalRef>>;  // a global reference

inline constexpr char figureChildClass[] = "com.tavrin.qv.peer.FigureChild";

struct JavaContainer : Container {
    bool opaque = false;  // whether the library's renderers draw it
    JavaReference javaPeer;
    JavaReference figureChild;  // the child of the Java figure that wraps the component
};
inline JavaContainer& javaContainerOf(GObject_tag* object) { return *static_cast<JavaContainer*>(object); }

}  // namespace qv

dqArray_tag* uijavacontainerGetPrintImage(GObject_tag*);  // a new array; 0-by-0 without a component
