/*
 * Keeps a registry of functions that make display managers, keyed by toolkit and object class.
 * Entries add themselves when constructed and leave when destroyed, and a lookup compares the
 * object's class id with theirs.
 */
#include "ui/display_managers/display_manager_factory.h"

#include <ranges>
#include <vector>

#include "figure/window/java_frame.h"
#include "include/figures.h"

namespace qv {
namespace {

std::vector<const DisplayManagerEntry*>& entries() {
    static auto& all = *new std::vector<const DisplayManagerEntry*>;  // outlives the entries of every source
    return all;
}

}  // namespace

Toolkit toolkitOf(GObject_tag* object) {
    WinRec* window = object ? gf_window(get_parent_figure(object)) : nullptr;
    return window && QKV_IsJavaFrame(window) ? Toolkit::java : Toolkit::native;
}

DisplayManagerEntry::DisplayManagerEntry(Toolkit toolkit, const int* classId, DisplayManagerMaker* make)
    : toolkit(toolkit), classId(classId), make(make) {
    // The registry keeps this address, so an entry must stay where it was constructed.
    entries().push_back(this);
}
DisplayManagerEntry::~DisplayManagerEntry() { std::erase(entries(), this); }

DisplayManagerPtr makeDisplayManager(GObject_tag* object, Toolkit toolkit) {
    // The latest entry wins. One with a null maker ends the search, so it hides earlier entries
    // for the same class.
    for (const DisplayManagerEntry* entry : entries() | std::views::reverse)
        if (entry->toolkit == toolkit && *entry->classId == object->classId)
            return entry->make ? entry->make(object) : nullptr;
    return nullptr;
}

DisplayManager* ensureDisplayManager(GObject_tag* object, Toolkit toolkit) {
    // An existing manager is kept whatever toolkit is asked for.
    if (!getDisplayManager(object)) setDisplayManager(object, makeDisplayManager(object, toolkit));
    return getDisplayManager(object);
}

}  // namespace qv
