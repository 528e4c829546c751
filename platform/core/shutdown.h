// Objects that can veto the program's exit and are notified of it.
#pragma once

#include <string>

class ShutdownObject {
public:
    explicit ShutdownObject(const char* name = nullptr);
    virtual ~ShutdownObject();  // unregisters the object
    ShutdownObject(const ShutdownObject&) = delete;
    ShutdownObject& operator=(const ShutdownObject&) = delete;

    virtual bool isOkToExit();     // called first; must not change anything
    virtual bool okToTerminate();  // may close things; false keeps the program running
    virtual void preTerminate();
    virtual void terminate();  // called once

private:
    std::string name_;
};

class ShutdownRegistry {
public:
    static void registerObject(ShutdownObject* object);  // takes ownership
    // Calls isOkToExit and then okToTerminate on every object. If all return true, calls preTerminate on all, then
    // terminates and deletes them in reverse order.
    static bool requestExit();
    static bool isExitRequested();  // while requestExit runs
};
