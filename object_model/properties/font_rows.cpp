#include "object_model/properties/font_rows.h"

#include "object_model/listeners/announcement.h"

void qv::font::changeUnits(GObject_tag* object, FontOfObject* fontOf, int units) {
    if (!fontOf(object)) return;
    dqFont converted = *fontOf(object);
    converted.setUnits(units);
    announceChange(ObjectRef(object), "FontSize", converted.getSize(), [&] { *fontOf(object) = converted; });
}
