// The rows from which the properties of a bean class are made, and the functions in them. The rows have no name yet.
#pragma once

#include "object_model/properties/rows.h"
#include "peers/java/beans/bean_class.h"

// Makes a host value of a Java object as its class is described: a struct, or for an array one element each. Objects in
// fields are taken apart `depth` levels further. In event_structs.cpp.
dqArray_tag* javaObjectToStruct(xzjObject*, BeanTypeCode, int depth);

namespace qv::beans {

PropertyRow propertyTemplate(BeanTypeCode);  // in bean_accessors.cpp
Color_tag* newColorOf(xzjObject* awtColor);  // null for null

BeanPropertyRecord::Converter* converterFor(BeanTypeCode);  // in java_value_types.cpp

PropertyRow callbackTemplate();  // in bean_events.cpp
PropertyRow eventDataTemplate();

PropertyRecord::RawSet setBeanParent;  // in bean_object.cpp
PropertyRecord::SetCheck checkBeanParent;

}  // namespace qv::beans
