// Which display manager a class gets from each toolkit. The peers fill the table while the library loads:
//
//   const qv::DisplayManagerEntry entry(qv::Toolkit::native, &UIPANEL_object,
//                                       qv::newManager<UIPanelNativeDisplayManager>);
//
// A class without an entry gets no manager, and its objects work without one.
#pragma once

#include "ui/display_managers/display_manager.h"

namespace qv {

enum class Toolkit { native, java };
Toolkit toolkitOf(GObject_tag*);  // of the window of the object's figure; native without one

using DisplayManagerMaker = DisplayManagerPtr(GObject_tag*);
template <class Manager>
DisplayManagerPtr newManager(GObject_tag* object) {
    return DisplayManagerPtr(new Manager(object));
}

// While it exists, an entry overrides earlier ones for the same toolkit and class. A null maker means no manager.
class DisplayManagerEntry {
public:
    DisplayManagerEntry(Toolkit, const int* classId, DisplayManagerMaker*);
    DisplayManagerEntry(const DisplayManagerEntry&) = delete;
    ~DisplayManagerEntry();

    const Toolkit toolkit;
    const int* const classId;
    DisplayManagerMaker* const make;
};

DisplayManagerPtr makeDisplayManager(GObject_tag*, Toolkit);  // null without an entry
// Returns the object's manager. One is made and stored when it has none; an object keeps its first kind.
DisplayManager* ensureDisplayManager(GObject_tag*, Toolkit);

}  // namespace qv
