#include <unordered_map>

#include "platform/objects/dictionary/basic_types.h"

static std::unordered_map<std::string, QBDataType*>& typesByName() {
    static auto* types = new std::unordered_map<std::string, QBDataType*>{
        {"ZEVRA array", hostArrayType()},
        {"dqArray", hostArrayType()},
        {"on/off", onOffType()},
        {"handle", QBInterfaceType::getType()},
        {"handle vector", QBInterfaceVectorType::getType()},
        {"int", IntDataType::getType()},
        {"double", DoubleDataType::getType()},
    };
    return *types;
}

QBDataType* QBTypeRepository::getType(const char* name, bool) {
    const auto at = typesByName().find(name);
    return at == typesByName().end() ? nullptr : at->second;
}

void QBTypeRepository::addType(QBDataType* t) {
    if (!typesByName().emplace(t->getName(), t).second)
        throw new GenericException("'" + std::string(t->getName()) + "' is already defined.");
}

void QBTypeRepository::removeType(QBDataType* t) {
    const auto at = typesByName().find(t->getName());
    if (at != typesByName().end() && at->second == t) typesByName().erase(at);
}
