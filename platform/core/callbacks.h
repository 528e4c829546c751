// The value of a callback property: a string, a function handle or a cell array.
//
// The value never changes after creation. A reference shares the object and its save-error switch, a copy is
// an object of its own. Null is a valid "no callback" for every function here.
#pragma once

#include <exception>
#include <string>

struct dqArray_tag;

class QCallback {
public:
    // True if the last execution saved its error instead of leaving it to be reported.
    bool wasExceptionCaughtAndSaved() const;
    void setSaveException(bool on);           // turning it off discards a saved error
    std::exception_ptr takeSavedException();  // for the caller to rethrow; null if there is none
    // Where the last execution failed, such as "plot.q, line 3"; empty outside of script files.
    const std::string& errorPlace() const { return errorPlace_; }

private:
    explicit QCallback(const dqArray_tag* value);
    ~QCallback();
    QCallback(const QCallback&) = delete;
    QCallback& operator=(const QCallback&) = delete;

    dqArray_tag* value_;
    int references_ = 1;
    bool saveException_ = false;
    std::exception_ptr saved_;
    std::string errorPlace_;

    friend QCallback* MatrixToQCallback(const dqArray_tag* value);
    friend dqArray_tag* QCallbackToMatrix(const QCallback* callback);
    friend QCallback* CopyQCallback(const QCallback* callback);
    friend QCallback* GetQCallbackReference(QCallback* callback);
    friend void DestroyQCallback(QCallback* callback);
    friend bool CompareQCallback(const QCallback* a, const QCallback* b);
    friend bool IsQCallbackExecutable(const QCallback* callback);
    friend int ExecuteQCallback(QCallback* callback, dqArray_tag* handle, dqArray_tag* eventData);
};

// Null unless the value is a string, a function handle, a cell or an empty array.
QCallback* MatrixToQCallback(const dqArray_tag* value);
dqArray_tag* QCallbackToMatrix(const QCallback* callback);  // new array; "" for null
QCallback* CopyQCallback(const QCallback* callback);        // null only for null
QCallback* GetQCallbackReference(QCallback* callback);      // increments the reference count
void DestroyQCallback(QCallback* callback);                 // releases a copy or a reference
bool IsQCallbackExecutable(const QCallback* callback);      // false for null and for an empty value
// True when both are null or the values are equal.
bool CompareQCallback(const QCallback* a, const QCallback* b);

// Runs the value with `handle` as the root's callback object. Returns 0 on success and 1 after an error or an
// interrupt; never throws.
int ExecuteQCallback(QCallback* callback, dqArray_tag* handle, dqArray_tag* eventData);

// The root's callback object: `get` returns what the root owns, `set` makes the root keep its own copy.
void QCallbackRegisterGetCallbackObjectFcn(dqArray_tag* (*get)());
void QCallbackRegisterSetCallbackObjectFcn(void (*set)(dqArray_tag*));
