// Classes of dictionary objects, their methods, and the packages (applications) that hold them by name.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "platform/objects/dictionary/events.h"

class QBMethodSignature {
public:
    explicit QBMethodSignature(const char* returnType = nullptr);
    void addArgument(QBDataType* type, bool repeating = false);
    void addArgument(const char* typeName, bool repeating = false);
    int getArgumentCount() const { return int(arguments_.size()); }
    QBDataType* getArgumentType(int i) const;  // null when the named type is unknown
    bool isRepeating(int i) const { return arguments_[size_t(i)].repeating; }

private:
    struct Argument {
        QBDataType* type;
        std::string typeName;  // looked up at the call when there is no type yet
        bool repeating;
    };
    std::string returnType_;
    std::vector<Argument> arguments_;
};

class QBMethodInfo {
public:
    virtual ~QBMethodInfo();
    void setName(const char* name);
    const char* getName() const { return name_.c_str(); }
    void addSignature(QBMethodSignature* s);  // owned
    const std::vector<std::unique_ptr<QBMethodSignature>>& getSignatures() const { return signatures_; }
    // args are values of the declared types (QBInterface*, double*, dqArray_tag*). The method may raise nlhs from 0
    // to 1.
    virtual void invoke(QBMethodSignature* s, int& nlhs, dqArray_tag** plhs, int nargs, void** args) = 0;

private:
    std::string name_;
    std::vector<std::unique_ptr<QBMethodSignature>> signatures_;
};

class QBClass : public QBListenerManagerHost {
public:
    explicit QBClass(const char* name = "", QBClass* superClass = nullptr);
    QBClass(const QBClass&) = delete;
    QBClass& operator=(const QBClass&) = delete;
    virtual ~QBClass();
    void setName(const char* name);
    const char* getName() const { return name_.c_str(); }
    virtual const char* getFullName();                      // "package.name"
    QBApplication* getPackage() const { return package_; }  // null until added to one
    void setSuperClass(QBClass* c);
    QBClass* getSuperClass() const { return superClass_; }
    bool isA(const QBClass* c) const {  // the class itself or a subclass
        return c && c->line_.size() <= line_.size() && line_[c->line_.size() - 1] == c;
    }
    void addProperty(QBPropInfo* p);  // owned; overrides an inherited one; throws GenericException when the class has
                                      // that name itself
    QBPropInfo* getProperty(
        const char* name);  // any case, unique abbreviations; null for none; throws AmbiguousPropertyException
    const std::vector<QBPropInfo*>&
    getProperties();                          // own ones in the order added, then the inherited ones not overridden
    void addEvent(QBEventInfo* e);            // declares the event
    void addExistingEvent(QBEventInfo* e);    // the same, for an info that another class declared
    QBEventInfo* getEvent(const char* name);  // inherited ones too; null for none
    const std::vector<QBEventInfo*>& getEvents();
    void addMethod(QBMethodInfo* m);                     // owned
    QBMethodInfo* getMethod(const char* name);           // inherited ones too; null for none
    void addConstructorSignature(QBMethodSignature* s);  // owned
    void setJavaInterfaces(std::vector<std::string> names);
    const std::vector<std::string>& getJavaInterfaces() const { return javaInterfaces_; }
    void setGlobal(bool on, bool unused);  // stored, with no effect
    void addReference();                   // classes live until their owner deletes them; nothing to do
    // Whether another class derives from this one, or an interface is of it, also that of a destroyed object. The class
    // has to stay as long.
    bool isInUse() const { return interfaces_ > 0 || !subclasses_.empty(); }
    // Calls createInstance, links a tree object under parent if it has no parent yet, and calls qbiActivate. Returns
    // null if no object was created or it was destroyed meanwhile. The caller releases the result.
    QBInterface* createObject(QBDatabaseClient* c, QBInterface* parent, dqArray_tag** args = nullptr, int count = 0,
                              QBMethodSignature* s = nullptr);

    virtual QBInterface* createInstance(QBInterface* parent);  // default: the overload below, without arguments
    virtual QBInterface* createInstance(QBInterface* parent, dqArray_tag** args, int count);  // default null
    virtual bool isTreeClass();              // instances live in the tree and are destroyed explicitly; default false
    virtual bool acceptsInTree(QBClass* c);  // whether an instance may be a child of one of class c; default false
    virtual bool isOkToDestroy(QBDatabaseClient* c, QBInterface* i);  // default true
    virtual void destroyInstance(QBInterface* i);                     // frees the object behind i; default nothing

protected:
    Listeners listenersOf(QBPropInfo* source, QBEventInfo* event, bool create) override;

private:
    friend class QBPropInfo;
    friend class QBInterface;
    friend class QBApplication;
    struct Members;  // own and inherited members by name
    const Members& members();
    void forgetMembers();
    void rebuildLine();
    std::string name_, fullName_;
    QBClass* superClass_ = nullptr;
    QBApplication* package_ = nullptr;
    std::vector<const QBClass*> line_;  // from the topmost superclass down to this class
    std::vector<QBClass*> subclasses_;
    std::vector<QBPropInfo*> ownProperties_;
    std::vector<QBEventInfo*> ownEvents_;
    std::vector<std::unique_ptr<QBMethodInfo>> ownMethods_;
    std::vector<std::unique_ptr<QBMethodSignature>> constructors_;
    std::vector<std::string> javaInterfaces_;
    std::unique_ptr<Members> members_;  // made by the first lookup after a change
    bool global_ = false;
    int interfaces_ = 0;
};

// A class made at run time over an existing one, as host-language packages do. It creates an instance of the
// superclass, re-classes its interface, and adds stored properties (QBPropInfoTemplate).
class QBDerivedClass : public QBClass {
public:
    QBDerivedClass(const char* name, QBClass* superClass);
    using QBClass::createInstance;
    QBInterface* createInstance(QBInterface* parent, dqArray_tag** args,
                                int count) override;  // pairs naming its own properties are applied here
    bool isTreeClass() override;                      // this and the following delegate to the superclass
    bool acceptsInTree(QBClass* c) override;
    bool isOkToDestroy(QBDatabaseClient* c, QBInterface* i) override;
    void destroyInstance(QBInterface* i) override;
};

class QBApplication {  // an application is a package
public:
    explicit QBApplication(const char* name, bool unused = true);
    const char* getName() const { return name_.c_str(); }
    void setJavaPackageName(const char* name);
    const char* getJavaPackageName() const { return javaPackageName_.c_str(); }
    void addClass(QBClass* c);                                   // throws GenericException when the name is taken
    QBClass* getClass(const char* name);                         // exact name; null for none
    static QBClass* getClassFromFullName(const char* fullName);  // "package.class"

private:
    friend class QBClass;
    std::string name_, javaPackageName_;
    std::vector<QBClass*> classes_;
};

class QBApplicationManager {
public:
    static void addApplication(QBApplication* a);
    static QBApplication* getApplication(const char* name);  // null for none
};
