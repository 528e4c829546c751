// What only few objects have, kept outside the node so that a plain one stays small.
#pragma once

#include <algorithm>
#include <cstring>
#include <memory>
#include <utility>
#include <vector>

#include "platform/objects/dictionary/interface.h"
#include "platform/objects/dictionary/properties.h"
#include "platform/objects/dictionary/types.h"

struct QBInterface::Kept {  // numbers are stored here, pointers are a copy made by the type
    int key;
    QBDataType* type;
    bool isPointer;
    union {
        uint64_t number;
        void* pointer;
    };
    void* value() const { return isPointer ? pointer : const_cast<uint64_t*>(&number); }
    Kept(int k, QBDataType* t) : key(k), type(t), isPointer(t->getTypeCode() == TypeCode::pointer), number(0) {}
    ~Kept() {
        if (isPointer && pointer) type->releaseValue(pointer);
    }
    Kept(const Kept&) = delete;
    Kept& operator=(const Kept&) = delete;
    void set(const void* v) {  // the copy comes first: v may be the present value
        if (!isPointer) {
            std::memmove(&number, v, std::min(sizeof number, size_t(type->getStorageSize())));
            return;
        }
        void* const old = std::exchange(pointer, v ? type->copyValue(v) : nullptr);
        if (old) type->releaseValue(old);
    }
};

struct QBInterface::Extras {
    std::vector<std::pair<int, void*>> attachments;  // all but the first
    std::vector<QBPropInfo*> properties;
    std::vector<std::unique_ptr<QBPropInfo>> removedProperties;  // an operation may still use them
    std::vector<std::unique_ptr<Kept>> values;                   // on the heap, so that their addresses are stable
};
