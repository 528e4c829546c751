// The classes of graphics objects, by id.
#include "platform/core/object_classes.h"

#include <deque>
#include <string>
#include <vector>

#include "platform/core/text_and_memory.h"

namespace {

// Keeps the classes in one registry, where a class id is its position in byId. Registering appends
// to the deque and to byId, and unregistering only empties the slot, so later ids do not shift.
// Both then rebuild the table that callers see, which borrows its names from the deque.
struct ObjectClass {
    std::string name;
    int parent;
    void* (*creator)();
};

struct Registry {
    std::deque<ObjectClass> classes;       // a deque, so that pointers to them and their names stay valid
    std::vector<const ObjectClass*> byId;  // null: unregistered. Faster than an index into the deque
    std::vector<utEnumEntry> words;
    utEnumTable table{};

    const ObjectClass* find(int id) const { return id >= 0 && size_t(id) < byId.size() ? byId[id] : nullptr; }

    void rebuildTable() {
        words.clear();
        for (size_t id = 0; id < byId.size(); ++id)
            if (byId[id]) words.push_back({byId[id]->name.c_str(), int(id), 0, nullptr, nullptr});
        // push_back may have moved the words, so the table needs their address again after each
        // rebuild.
        table.count = int(words.size());
        table.entries = words.data();
    }
};

Registry& registry() {
    static Registry& all = *new Registry;
    return all;
}

}  // namespace

int utRegisterObjectClass(const char* name, int parent, void* (*creator)()) {
    // For a known name the new parent and creator are ignored. An unregistered name is not found
    // here and gets a new id.
    const int known = utGetClassNum(name);
    if (known >= 0) return known;
    Registry& all = registry();
    all.byId.push_back(&all.classes.emplace_back(name, parent, creator));
    all.rebuildTable();
    return int(all.byId.size()) - 1;
}

void utUnregisterObjectClass(int id) {
    Registry& all = registry();
    if (!all.find(id)) return;
    all.byId[id] = nullptr;
    all.rebuildTable();
}

void* utCreateZKObject(int id) {
    const ObjectClass* found = registry().find(id);
    return found && found->creator ? found->creator() : nullptr;
}

// Walks from id up through the parents. An unregistered class on the way ends the walk with false,
// even if the ancestor lies beyond it.
bool utInstanceOf(int ancestor, int id) {
    if (ancestor < 0) return false;
    const Registry& all = registry();
    while (const ObjectClass* found = all.find(id)) {
        if (id == ancestor) return true;
        // Ids must fall at each step, or the loop might not end: a class 5 registered with parent
        // 5 stops here.
        if (found->parent >= id) return false;  // a parent always has a smaller id
        id = found->parent;
    }
    return false;
}

int get_any_object_type(const void* object) { return *static_cast<const int*>(object); }

const char* utGetClassName(int id) {
    const ObjectClass* found = registry().find(id);
    return found ? found->name.c_str() : "";
}

int utGetClassNum(const char* name) {
    const auto& classes = registry().byId;
    for (size_t id = 0; id < classes.size(); ++id)
        if (classes[id] && utStrmatchi(classes[id]->name.c_str(), name)) return int(id);
    return -1;
}

utEnumTable* utGetQRVClassesEnumStrs() { return &registry().table; }
