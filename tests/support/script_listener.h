// For tests of user code that runs in the middle of something else.
#pragma once

#include "object_model/graphics_object.h"
#include "platform/core/core.h"
#include "platform/objects/dictionary.h"

// Runs a script after each set of the property.
class ScriptListener : public QBListener {
public:
    ScriptListener(GObject_tag* object, const char* property, const char* script) : script_(script) {
        object->qbi->addListener(object->qbi->getProperty(property), QBPropInfo::propertyPostSetEvent(), this);
    }
    bool eventFired(QBEvent*) override { return inEvalCmd(script_, 1) == 0; }

private:
    const char* script_;
};
