// What must be asked and told before the program ends.
#pragma once

#include <string>

class ShutdownObject {
public:
    explicit ShutdownObject(const char* name = nullptr);
    virtual ~ShutdownObject();  // leaves the registry
    ShutdownObject(const ShutdownObject&) = delete;
    ShutdownObject& operator=(const ShutdownObject&) = delete;

    virtual bool isOkToExit();     // asked first; must not change anything
    virtual bool okToTerminate();  // may close things; false keeps the program running
    virtual void preTerminate();
    virtual void terminate();  // called once

private:
    std::string name_;
};

class ShutdownRegistry {
public:
    static void registerObject(ShutdownObject* object);  // takes the object over
    // Asks everyone both questions. When all agree: preTerminate for all, then terminate in reverse order,
    // and delete.
    static bool requestExit();
};
