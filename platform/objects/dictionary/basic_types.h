// The dictionary's own data types.
#pragma once

#include "platform/objects/dictionary/types.h"

class ConvertingType : public QBDataType, public ZevraConversion {  // a type that is its own conversion
public:
    explicit ConvertingType(const char* name) : name_(name) {}
    const char* getName() const override { return name_; }
    ZevraConversion* getZevraConversion() override { return this; }

private:
    const char* name_;
};

QBDataType* hostArrayType();
QBDataType* onOffType();
