// How a class reacts to changes of its properties: a table of bindings, attached once for all its objects.
//
//   constexpr ListenerBinding lineListeners[] = {
//       // property, before the change, after it
//       {"Color", releaseColor, takeColor},
//       {"XData", nullptr, dataChanged<0>},
//   };
//
// Reactions run inside the set: an error that they raise ends it. One property may be in several rows.
#pragma once

#include <span>

#include "object_model/properties/record.h"

class QBClass;

namespace qv {

class CurrentValue {  // read lazily, because some getters run a whole update first
public:
    virtual PropertyValue get() const = 0;
    operator PropertyValue() const { return get(); }
    template <class T>
    T* as() const {
        return get().as<T>();
    }
    int32_t asInt() const { return get().asInt(); }

protected:
    ~CurrentValue() = default;
};

struct PropertyChange {
    GObject_tag* object;
    const CurrentValue& current;  // the old value before the change, the new value after it
    PropertyValue next;           // the value about to be set, or just set
    bool fromSet;                 // false: the value was announced (a change of units, for example), not set
    PropertyRecord* record;
};
using Reaction = void(const PropertyChange&);

struct ListenerBinding {
    const char* property;
    Reaction* before;
    Reaction* after;
};

// Raises the given identifier with the dictionary's text for a name that the class does not have.
void attachListeners(QBClass*, std::span<const ListenerBinding>, const char* badPropertyId);

// Reactions that many classes share.
Reaction undraw;             // before: erases the object, or marks its place for repaint
Reaction redraw;             // after: requests a redraw of the object and its descendants
Reaction eraseModeCheck;     // before a change of EraseMode
Reaction allocateColor;      // after, for plain colours: allocates a fixed colour in the figure
Reaction releaseColor;       // before
Reaction allocateMeshColor;  // the same for colours with named modes
Reaction releaseMeshColor;
Reaction lineSmoothingChanged;  // after: updates Transparent

}  // namespace qv
