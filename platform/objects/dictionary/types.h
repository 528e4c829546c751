// Data types of dictionary properties: how a value is compared, copied, released and turned into a host array.
#pragma once

#include <deque>
#include <string>

#include "platform/objects/dictionary/errors.h"
#include "platform/objects/type_code.h"

class Enumeration {  // made on request, deleted by the caller
public:
    virtual ~Enumeration();
    virtual bool hasMoreElements() = 0;
    virtual void* nextElement() = 0;  // address of the current value, then moves on
};

class ZevraConversion {  // host arrays to values and back
public:
    virtual ~ZevraConversion();
    virtual void* arrayToValue(
        const dqArray_tag* a) = 0;  // new value, released with the type's releaseValue; throws on a bad array
    virtual dqArray_tag* valueToArray(const void* v) = 0;  // new host array; v may be null
    virtual dqArray_tag* getCellArrayOfPossibleValues();   // n-by-1 cell of strings; default null
};

class EnumerationType {
public:
    virtual ~EnumerationType();
    virtual int getNumberOfValues() = 0;
    virtual const char* valueToString(const void* v) = 0;
    virtual void* stringToValue(
        const char* s) = 0;  // the type's own value, not released; null when unknown or ambiguous
    virtual bool isAmbiguous(const char* s) = 0;
    virtual int getValueStatus(const void* v) = 0;              // 0 normal, 1, 2, or -1 for no such value
    virtual const char* getObsoleteMessage(const char* s) = 0;  // null when there is none
    virtual QBDataType* getValueType() = 0;
};

class RegexpComparison {
public:
    virtual ~RegexpComparison();
    virtual bool matches(const char* pattern, const char* text) = 0;
};

class QBDataType {
public:
    virtual ~QBDataType();
    virtual const char* getName() const = 0;  // also its key in the type repository
    virtual Enumeration* enumerateValues();   // default null
    virtual int getTypeCode() const = 0;      // a TypeCode
    virtual const char* getCategory() const;  // "Fundamental"
    virtual int getBitSize() const;           // 8 times the storage size
    virtual bool isEqual(const void* a, const void* b) = 0;
    virtual int compare(const void* a, const void* b);  // 0 equal, 2 different
    virtual int getStorageSize() const = 0;  // bytes: 1, 2, 4 int; 4, 8 floating point; sizeof(void*) pointer
    virtual void* copyValue(const void* v) = 0;
    virtual void releaseValue(void* v) = 0;
    virtual EnumerationType* getEnumerationType();  // these four: default null, never owned by the caller
    virtual ZevraConversion* getZevraConversion();
    virtual JavaConversion* getJavaConversion();
    virtual RegexpComparison* getRegexpComparison();
};

// Types by name. Always there: "ZEVRA array" and "dqArray" (one type, values are dqArray_tag*), "on/off" (a byte,
// 1 on), "handle", "handle vector", "int", "double".
class QBTypeRepository {
public:
    static QBDataType* getType(const char* name, bool create = true);  // null when unknown
    static void addType(QBDataType* t);     // not owned; throws GenericException when the name is taken
    static void removeType(QBDataType* t);  // nothing when another type holds the name
};

struct QBInterfaceVector {  // items may be null; one reference on each
    int count;
    QBInterface** items;
};

class QBInterfaceType {
public:
    static QBDataType* getType();
};  // value: QBInterface*, one reference
class QBInterfaceVectorType {
public:
    static QBDataType* getType();
};  // value: QBInterfaceVector*
class IntDataType {
public:
    static QBDataType* getType();
};  // 4-byte int
class DoubleDataType {
public:
    static QBDataType* getType();
};  // 8-byte double
class PointDataType {
public:
    static QBDataType* getType();
};  // address of two int16: vertical, horizontal
class Real_pointDataType {
public:
    static QBDataType* getType();
};  // address of two doubles

class EnumStringType : public QBDataType,
                       public EnumerationType,
                       public ZevraConversion {  // words as ints 0, 1, 2, ...
public:
    explicit EnumStringType(const char* name);
    void addValue(const char* word);  // numbered in this order
    const char* getName() const override;
    int getTypeCode() const override;
    int getStorageSize() const override;
    Enumeration* enumerateValues() override;
    bool isEqual(const void* a, const void* b) override;
    void* copyValue(const void* v) override;  // null for a number without a word
    void releaseValue(void* v) override;
    int getNumberOfValues() override;
    const char* valueToString(const void* v) override;  // the word as it was added; null for a number without one
    void* stringToValue(const char* s) override;        // ignores case; accepts a unique abbreviation
    bool isAmbiguous(const char* s) override;
    int getValueStatus(const void* v) override;
    const char* getObsoleteMessage(const char* s) override;
    QBDataType* getValueType() override;
    void* arrayToValue(const dqArray_tag* a) override;
    dqArray_tag* valueToArray(const void* v) override;
    dqArray_tag* getCellArrayOfPossibleValues() override;
    EnumerationType* getEnumerationType() override;
    ZevraConversion* getZevraConversion() override;

private:
    struct Word {
        std::string text;
        int value;
    };
    int find(const char* s) const;  // number of the word; -1 unknown, -2 ambiguous
    const Word* wordOf(const void* v) const;
    std::string name_;
    std::deque<Word> words_;  // values point into it, so elements must not move
};
