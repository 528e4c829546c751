// Bean classes: graphics classes whose properties and callbacks are the properties and events of a Java class.
// bean_description.cpp reads the Java class, bean_object.h has the objects.
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "object_model/object_class.h"
#include "peers/java/conversions/java_value.h"

// What a property of a bean class has beyond its PropertyRecord.
struct BeanPropertyRecord {
    using Converter = JavaValue(dqArray_tag*, BeanTypeCode);

    std::string name;
    BeanTypeCode code = BeanTypeCode::none;  // for an event, the type of its data
    int position = 0;                        // in the Java class's list of properties, or of events
    Converter* converter = nullptr;          // only for a property that is stored as a JavaValue
    bool isIndexed = false, isSimple = false;
    xzjMethod *getter = nullptr, *setter = nullptr;  // null if the class lacks it

    std::deque<std::string> wordTexts{};
    std::vector<PropertyEnumEntry> words{};
    PropertyEnumTable wordTable{};
};

struct BeanClassRecord {
    std::string name;
    int classNumber = -1;
    java::Ref beanInterface, javaClass;
    int propertyCount = 0, eventCount = 0;

    // The bean's properties, a callback and its data for each event, Children and Parent. `parts` has the same order
    // and lacks the last two.
    std::vector<qv::PropertyRow> rows;
    std::deque<BeanPropertyRecord> parts;
    qv::ClassDescriptor descriptor{};
    qv::ObjectClass* objectClass = nullptr;  // its copies of the rows are the ones in use

    PropertyRecord& callbackRecord(int event) { return objectClass->rows[size_t(propertyCount + 2 * event)]; }
    PropertyRecord& eventDataRecord(int event) { return objectClass->rows[size_t(propertyCount + 2 * event + 1)]; }
};

// The creator completes a new object of the class. `extra` may be null. A failure leaves nothing registered.
int registerBeanClass(const std::string& name, const std::string& javaClassName, const char* extra,
                      void (*creator)(GObject_tag*));
void removeBeanClass(const std::string& name);

namespace qv::beans {

BeanClassRecord* findBeanClass(int classNumber);              // null for any other class
const BeanPropertyRecord& beanPartOf(const PropertyRecord*);  // of a bean's property or of one of its event records

void readDescription(BeanClassRecord&);  // fills in the rows and the parts

}  // namespace qv::beans
