// Properties that an object has beyond those of its graphics class. Containers and scripts add them to single objects,
// and a dictionary class that derives from the graphics class brings its own.
#pragma once

#include "bridges/dictionary_bridge.h"
#include "object_model/properties/rows.h"
#include "platform/objects/dictionary/delivery.h"

namespace qv {

// Returns the added property's name as a text that is never freed, or null. Names of the class's own properties win,
// also where they are abbreviated.
const char* findAddedProperty(const GObject_tag*, const char* name);

// Rows for added properties. They may be used during this scope, even if a listener removes the properties.
class AddedRows {
public:
    explicit AddedRows(const GObject_tag*);               // of all that a listing shows
    AddedRows(const GObject_tag*, const char* fullName);  // of one; none if it has been removed
    const std::vector<PropertyRecord*>& records() const { return records_; }

private:
    InterfaceHold hold_;
    std::vector<PropertyRow> rows_;
    std::vector<PropertyRecord*> records_;
};

}  // namespace qv
