// The dictionary's view of one property of a graphics class. Its attributes come from the property's record, and its
// gets and sets call the record's raw functions.
#pragma once

#include <memory>
#include <string_view>

#include "bridges/dictionary_values.h"
#include "platform/objects/dictionary.h"

namespace qv {
// The exception of a bean's getter or setter keeps its identifier on its way through the dictionary.
inline bool isJavaError(std::string_view identifier) { return identifier == "ZEVRA:Java:Exception"; }
}  // namespace qv

class QVPropInfo final : public QBPropInfo {
public:
    QVPropInfo(PropertyRecord* record, const char* className);  // the record points back while the property exists
    ~QVPropInfo() override;
    PropertyRecord* record() const { return record_; }

    void* getFactoryDefault() override;
    void applyFactoryDefault(QBInterface*) override;  // without events
    void applyFactoryDefault(QBInterface*, QBErrorStatus*) override;
    QBDataType* getDataType(QBInterface*) override { return type_.get(); }
    bool isExternalSetAccess() override { return has(qv::canSet); }
    bool isInitAccess() override { return false; }
    bool isDefaultAccess() override { return has(qv::canDefault); }
    bool isResetAccess() override { return has(qv::canReset); }
    bool isSerializeAccess() override { return has(qv::isSaved); }
    bool isCopyAccess() override { return has(qv::isCopied); }
    bool isListenerAccess() override { return has(qv::isObserved); }
    // Setting XLim to its current value must still switch XLimMode to manual.
    bool isAbortSetAccess() override { return has(qv::abortsSet) && !record_->modeLink; }
    bool abortsSetTo(QBDatabaseClient*, QBInterface*, void* value) override;
    bool isInspectAccess() override { return has(qv::isInspected); }
    bool isGrandfathered() override {
        return record_->status == qv::obsolete || record_->status == qv::silentlyObsolete;
    }
    bool isVisible() override { return record_->status == qv::normal || record_->status == qv::overridesCommon; }
    bool isReadOnly() override { return true; }
    QBPropInfo* getGrandfatheredProp(int) override { return this; }
    void* getValueE(QBDatabaseClient*, QBInterface*, QBErrorStatus*) override;
    void setValueE(QBDatabaseClient*, QBInterface*, void* value, QBErrorStatus*) override;
    void releaseValue(QBDatabaseClient*, QBInterface*, void* value) override;

private:
    bool has(uint32_t access) const { return record_->access & access; }
    void* lend(PropertyValue number);

    PropertyRecord* record_;
    const qv::ValueForm form_;
    bool isLent_ = false;
    PropertyValue buffer_;  // the number of the last get, until it is released
    std::unique_ptr<QBDataType> type_;
};
