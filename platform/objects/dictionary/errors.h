// Errors of the object dictionary, their collector, and the clients on whose behalf calls are made.
#pragma once

#include <string>
#include <vector>

struct dqArray_tag;
struct xzjObject;
class JavaConversion;
class QBInterface;
class QBClass;
class QBPropInfo;
class QBEvent;
class QBEventInfo;
class QBListener;
class QBApplication;
class QBDataType;

class Exception {  // thrown as a pointer; the catcher deletes it
public:
    explicit Exception(std::string text);
    virtual ~Exception();
    const char* getTempStaticMessage() const;  // in a static buffer: readable after the exception is deleted

private:
    std::string text_;
};

class GenericException : public Exception {
public:
    using Exception::Exception;
};

class ErrorIdException : public Exception {  // carries a host message identifier
public:
    ErrorIdException(std::string id, std::string text);
    const char* getId() const;

private:
    std::string id_;
};

class InvalidPropertyException : public Exception {  // no such property
public:
    InvalidPropertyException(const char* property, const char* className);

protected:
    using Exception::Exception;
};

class AmbiguousPropertyException : public InvalidPropertyException {  // an abbreviation that fits several
public:
    AmbiguousPropertyException(const char* property, const char* className);
};

class InvalidEnumValueException : public Exception {
public:
    explicit InvalidEnumValueException(const char* word);
};

class AmbiguousEnumValueException : public Exception {
public:
    explicit AmbiguousEnumValueException(const char* word);
};

class QBErrorStatus {  // collects errors instead of throwing them; deletes what it still holds
public:
    QBErrorStatus() = default;
    QBErrorStatus(const QBErrorStatus&) = delete;
    QBErrorStatus& operator=(const QBErrorStatus&) = delete;
    ~QBErrorStatus() {
        if (hasError()) clear();
    }
    void add(Exception* e);  // takes ownership
    bool hasError() const { return !errors_.empty(); }
    int getErrorCount() const { return int(errors_.size()); }
    Exception* getLastError() const;     // stays owned by the collector; null when empty
    const char* getLastMessage() const;  // null when empty
    Exception* takeLastError();          // removed: the caller throws or deletes it; null when empty

private:
    void clear();
    std::vector<Exception*> errors_;
};

class QBDatabaseClient {
public:
    static QBDatabaseClient* getInternalClient() { return &internalClient_; }  // library code
    static QBDatabaseClient* getExternalClient() { return &externalClient_; }  // host language
    bool isExternal() const { return external_; }

private:
    explicit constexpr QBDatabaseClient(bool external) : external_(external) {}
    static QBDatabaseClient internalClient_, externalClient_;
    bool external_;
};
