// All that user-interface objects ask of Java. As it stands the class behaves as if no object had a Java peer; the Java
// peers install a subclass.
#pragma once

#include <cstdint>
#include <span>

#include "include/graphics_objects.h"

class DisplayManager;
struct xzjObject;

namespace qv {

class JavaServices {
public:
    virtual ~JavaServices() = default;

    virtual xzjObject* newGlobalReference(xzjObject*) { return nullptr; }
    virtual void releaseReference(xzjObject*) {}
    virtual xzjObject* objectInArray(const dqArray_tag*) { return nullptr; }  // borrowed; null for other arrays
    virtual dqArray_tag* arrayOfObject(xzjObject*) { return nullptr; }        // a new array

    // The component of a Java container
    virtual bool isVisible(xzjObject* /*peer*/) { return false; }
    virtual void setPixelPosition(xzjObject* /*figureChild*/, std::span<const double, 4>) {}
    virtual dqArray_tag* printImage(xzjObject* /*figureChild*/, int /*width*/, int /*height*/) { return nullptr; }
};

JavaServices& javaServices();
JavaServices* setJavaServices(JavaServices*);  // not owned; null for the ones above. Returns the previous ones.

}  // namespace qv
