// GObject: a dictionary object as Java sees it. Its properties cross through the Java conversions of their data types.
#include "platform/core/contexts.h"
#include "platform/java/host_values.h"
#include "platform/java/jni_access.h"
#include "platform/objects/dictionary.h"

using namespace java;

namespace {

constexpr char objectClass[] = "com/tavrin/qv/GObject";
// Which side a property access is made as: `getProperty` reads and releases as the internal
// client, `setProperty` writes as the external one.
constexpr int internalClient = 1, externalClient = 0;

// Returns a copy of the reference, which stays usable if Java releases the number meanwhile; an
// unknown number gives an empty one. The number must belong to something kept by `toJava` below,
// since the cast from void cannot check the type.
QBInterfaceRef keptInterface(int64_t number) {
    const auto kept = std::static_pointer_cast<QBInterfaceRef>(keptForJava(number));
    return kept ? *kept : QBInterfaceRef();
}

// Resolves a number and a name step by step, each step needing the one before. Once constructed,
// `info`, `type` and `conversion` are not null, so the callers need no checks. A failure throws,
// and `runNative` passes it on to Java.
struct Property {
    Property(int64_t number, jstring javaName) : object(keptInterface(number)) {
        if (qbiIsDestroyed(object.get())) throw new GenericException("Invalid handle");
        const std::string name = utf8Of(javaName);
        info = object.get()->getProperty(name.c_str());
        if (!info) throw new InvalidPropertyException(name.c_str(), object.get()->getDatabaseClass()->getName());
        type = info->getDataType(object.get());
        conversion = type ? type->getJavaConversion() : nullptr;
        if (!conversion) throw new GenericException("Property '" + name + "' has no Java form.");
    }
    QBInterfaceRef object;
    QBPropInfo* info;
    QBDataType* type;
    JavaConversion* conversion;
};

jobject getProperty(JNIEnv* caller, jclass, jlong number, jstring name) {
    return runNative(caller, [&] {
        const dqCallFrame frame;
        const Property property(number, name);
        const auto release = [&](void* value) {
            qbiRelease(property.object.get(), property.info, value, internalClient);
        };
        // Declared after `property` because locals are destroyed in reverse order and the deleter
        // still uses it. The value is released only after the conversion to Java, also if that
        // throws.
        const std::unique_ptr<void, decltype(release)> value(
            qbiGet(property.object.get(), property.info, internalClient, nullptr), release);
        return Ref(property.conversion->toJava(value.get()));
    });
}

void setProperty(JNIEnv* caller, jclass, jlong number, jstring name, jobject javaValue) {
    runNative(caller, [&] {
        const dqCallFrame frame;
        const Property property(number, name);
        const auto destroy = [&](void* value) { qbdtDestroy(property.type, value); };
        // The value remains ours: it is destroyed with the property's data type after `qbiSet` has
        // returned or thrown.
        const std::unique_ptr<void, decltype(destroy)> value(property.conversion->toInternal(borrow(javaValue).get()),
                                                             destroy);
        // Null from Java may become a null value and is passed on. An object that converts to
        // nothing is an error, such as a String for a property that takes a GObject.
        if (javaValue && !value) throw new GenericException("The value does not fit the property.");
        qbiSet(property.object.get(), property.info, value.get(), externalClient, nullptr);
        return Ref();
    });
}

// Carries dictionary objects across by number. `toJava` keeps a reference and gives Java a GObject
// that holds its number; `toInternal` reads the number back and looks the reference up.
class InterfaceJavaConversion : public JavaConversion {
    void* toInternal(xzjObject* object) override {
        static Class objects(objectClass);
        static Method getNumber(objectClass, "getNumber", "()J");
        // The class is tested first, as `getNumber` exists only on a GObject.
        return objects.has(object) ? qbiGetReference(keptInterface(getNumber(object).integer).get()) : nullptr;
    }
    xzjObject* toJava(const void* value) override {
        static Constructor create(objectClass, "(J)V");
        // The machine has to run before the constructor can be called; if it does not start, the
        // result is null as for a null value.
        if (!value || !start()) return nullptr;
        auto* interface = static_cast<QBInterface*>(const_cast<void*>(value));
        return create({keepForJava(std::make_shared<QBInterfaceRef>(interface))}).release();
    }
    const char* getJavaClassName() override { return "com.tavrin.qv.GObject"; }
};

// Registers the conversion while the program is loaded; the comma expression only supplies a value
// for the variable.
[[maybe_unused]] const bool installed = (qbSetInterfaceJavaConversion(new InterfaceJavaConversion), true);

}  // namespace

bool java::startInterfaceObjects() {
    // Each signature must match its function's parameters after JNIEnv and jclass: J is the jlong
    // number. The jclass means that both methods are static in Java.
    return registerNatives(
        objectClass,
        {{"getProperty", "(JLjava/lang/String;)Ljava/lang/Object;", reinterpret_cast<void*>(getProperty)},
         {"setProperty", "(JLjava/lang/String;Ljava/lang/Object;)V", reinterpret_cast<void*>(setProperty)}});
}
