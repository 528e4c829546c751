// The dictionary class of a class of graphics objects.
#pragma once

#include "bridges/dictionary_bridge.h"
#include "object_model/object_class.h"

namespace qv {
enum class ClassScope { global, package };
// As qbdRegisterClass, which makes global classes. Throws an Exception* if a class for the package finds its name
// taken.
QBClass* qbdCreateClass(int parentClass, int classId, std::span<PropertyRecord> rows, DefaultParentFcn*, ClassScope);
}  // namespace qv

class QVClass final : public QBClass {
public:
    QVClass(int classId, qv::DefaultParentFcn* defaultParent);
    ~QVClass() override;
    void addProperties(std::span<PropertyRecord> rows, QBClass* superClass);

    const char* getFullName() override { return getName(); }
    using QBClass::createInstance;
    QBInterface* createInstance(QBInterface* parent, dqArray_tag** settings, int count) override;
    bool isTreeClass() override { return true; }
    bool acceptsInTree(QBClass* parent) override { return qbdIsGObjectClass(parent); }
    bool isOkToDestroy(QBDatabaseClient*, QBInterface*) override;  // all but the root
    void destroyInstance(QBInterface*) override;

private:
    void addProperty(PropertyRecord&);

    int classId_;
    qv::DefaultParentFcn* defaultParent_;  // null: there are no instances through the dictionary
};
