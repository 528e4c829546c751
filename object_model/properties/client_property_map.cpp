// Client property maps: another library assigns its own ids to properties, and then accesses them without a name
// lookup.
#include <algorithm>
#include <new>
#include <vector>

#include "include/property_access.h"
#include "object_model/properties/class_property_map.h"

struct PropertyMap_tag {
    int classId;
    std::vector<int> indexOf;   // by client id; -1 for none
    std::vector<int> clientOf;  // by index in the class map
};

namespace {

int entryOf(const std::vector<int>& entries, int place) {
    return place >= 0 && static_cast<size_t>(place) < entries.size() ? entries[static_cast<size_t>(place)] : -1;
}
void growTo(std::vector<int>& entries, int last) {
    if (last >= 0 && entries.size() <= static_cast<size_t>(last)) entries.resize(static_cast<size_t>(last) + 1, -1);
}
// Returns -1 for an unknown or ambiguous name.
int classFindPropertyIndex(int classId, const char* name) {
    PropertyRecord* record = nullptr;
    return qv::classFindProperty(classId, name, &record) == qv::Match::found ? record->mapIndex : -1;
}

}  // namespace

PropertyMap_tag* newPropertyMap(const char* className) {
    int classId = utGetClassNum(className);
    return classId == -1 ? nullptr : new (std::nothrow) PropertyMap_tag{classId, {}, {}};
}

int addPropertyToPropertyMap(PropertyMap_tag* map, const char* name, int clientId) {
    return addPropertiesToPropertyMap(map, 1, &name, &clientId);
}

// Skips names that do not resolve, and returns the result for the last name. When memory runs out it returns 0 and
// leaves the map unchanged.
int addPropertiesToPropertyMap(PropertyMap_tag* map, int n, const char* const* names, const int* clientIds) {
    try {
        std::vector<int> indices;
        int lastIndex = -1, lastClient = -1;
        for (int i = 0; i < n; ++i) {
            int index = clientIds[i] < 0 ? -1 : classFindPropertyIndex(map->classId, names[i]);
            indices.push_back(index);
            lastIndex = std::max(lastIndex, index);
            if (index != -1) lastClient = std::max(lastClient, clientIds[i]);
        }
        growTo(map->indexOf, lastClient);
        growTo(map->clientOf, lastIndex);
        for (int i = 0; i < n; ++i) {
            int index = indices[static_cast<size_t>(i)];
            if (index == -1) continue;
            map->indexOf[static_cast<size_t>(clientIds[i])] = index;
            map->clientOf[static_cast<size_t>(index)] = clientIds[i];
        }
        return indices.empty() ? -1 : indices.back();
    } catch (const std::bad_alloc&) {
        return 0;
    }
}

int propertyMapClientToIndex(const PropertyMap_tag* map, int clientId) { return entryOf(map->indexOf, clientId); }
int propertyMapIndexToClient(const PropertyMap_tag* map, int classIndex) { return entryOf(map->clientOf, classIndex); }
int propertyMapLength(const PropertyMap_tag* map) { return static_cast<int>(map->indexOf.size()); }
int propertyMapClass(const PropertyMap_tag* map) { return map->classId; }
