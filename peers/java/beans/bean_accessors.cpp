// Reads and writes the properties of beans through their Java getters and setters. Each kind of Java type has a struct
// that translates between Java's value and the property's; the property owns what `fromJava` returns.
#include "object_model/properties/engine.h"
#include "object_model/properties/set_checks.h"
#include "object_model/properties/words.h"
#include "peers/java/beans/bean_interface.h"
#include "peers/java/beans/bean_object.h"
#include "peers/java/beans/bean_rows.h"
#include "peers/java/conversions/java_conversions.h"

namespace qv::beans {
namespace {

using Code = BeanTypeCode;

struct Integer {
    static PropertyValue fromJava(java::Value value, Code) { return value.toInt(); }
    static java::Value toJava(PropertyValue value, Code) { return value.asInt(); }
};

// The property is an enumeration over onOffTable, so it holds 0 or 1 as an int. On the way to Java
// a nonzero number counts as true.
struct Boolean {
    static PropertyValue fromJava(java::Value value, Code) { return int(value.toBool()); }
    static java::Value toJava(PropertyValue value, Code) { return value.asInt() != 0; }
};

struct Real {
    static PropertyValue fromJava(java::Value value, Code) { return value.real; }
    static java::Value toJava(PropertyValue value, Code) { return value.d; }
};

struct Text {
    static PropertyValue fromJava(java::Value value, Code) {
        return StringJavaConversion().toInternal(value.object.get());
    }
    static java::Value toJava(PropertyValue value, Code) { return value.as<const char>(); }
};

struct AwtColor {
    static PropertyValue fromJava(java::Value value, Code) { return newColorOf(value.object.get()); }
    static java::Value toJava(PropertyValue value, Code code) {
        // Looked up once, with the code of the first call. That holds because propertyTemplate
        // uses this struct for Code::color alone; a second color class would need its own
        // constructor.
        static xzjMethod* const create = xzjGetConstructor(findBeanTypeClass(code), "(FFF)V");
        const auto* color = value.as<const Color_tag>();
        // A null pointer stands for the color "none" and becomes a Java null. Otherwise the
        // components go over as fractions, the form that newColorOf produces.
        return color ? java::call(create, nullptr, {color->red, color->green, color->blue}) : nullptr;
    }
};

struct AwtPoint {
    static PropertyValue fromJava(java::Value value, Code) {
        return PointJavaConversion().toInternal(value.object.get());
    }
    static java::Value toJava(PropertyValue value, Code) { return javaFormOf<PointJavaConversion>(value.p); }
};

struct AwtRectangle {
    static PropertyValue fromJava(java::Value value, Code) {
        // A null Java rectangle reads as a rectangle of zeros, so the property still has a value
        // to point at.
        return value.object ? RectJavaConversion().toInternal(value.object.get()) : newValue(zkrect{});
    }
    static java::Value toJava(PropertyValue value, Code) { return javaFormOf<RectJavaConversion>(value.p); }
};

struct Doubles {
    static PropertyValue fromJava(java::Value value, Code code) {
        // One struct serves both array types, and the code picks the number of dimensions: 1 for
        // doubleArray, otherwise 2. toJava makes the same choice through the Java signature, "[D"
        // or "[[D", so the two must stay in step.
        dqArray_tag* array = jDouble2qDouble_ND(value.object.get(), code == Code::doubleArray ? 1 : 2);
        dqSetArrayScope(array, 0);
        return array;
    }
    static java::Value toJava(PropertyValue value, Code code) {
        return java::Ref(qNumericArray2jDouble_ND(value.as<dqArray_tag>(), code == Code::doubleArray ? "[D" : "[[D"));
    }
};

struct Typed {
    // The Java value is kept as it is, on the heap and together with its type code. toJava
    // dereferences it without a test, so setProperty has to stop null values first.
    static PropertyValue fromJava(java::Value value, Code code) { return new JavaValue{std::move(value), code}; }
    static java::Value toJava(PropertyValue value, Code) { return value.as<JavaValue>()->value; }
};

struct Object {
    // release hands the Java reference to the property. Otherwise it would end with value when
    // this function returns.
    static PropertyValue fromJava(java::Value value, Code) { return value.object.release(); }
    static java::Value toJava(PropertyValue value, Code) { return value.as<xzjObject>(); }
};

// A property of type Integer takes no Double, which is what a number becomes, and an empty array of ints is not null.
std::optional<PropertyValue> objectOfType(dqArray_tag* array, PropertyRecord* record) {
    static java::StaticMethod boxed("com/tavrin/jqe/bean/ClassInfoServer", "boxed",
                                    "(Ljava/lang/Object;I)Ljava/lang/Object;");
    // Conversion takes two steps: first to the nearest Java object, then through boxed, which gets
    // the type code of this property. The intermediate reference is dropped on return.
    const java::Ref closest(javaConvertZevraToClosestJavaObject(array));
    return PropertyValue(boxed({closest, int(beanPartOf(record).code)}).object.release());
}

// Without the Java method, or before the object has its instance, a get gives 0 or null and a set does nothing.
template <class Kind>
PropertyValue getProperty(GObject_tag* object, const PropertyRecord* record) {
    const BeanPropertyRecord& part = beanPartOf(record);
    xzjObject* instance = beanOf(object).instance.get();
    // The code goes along because a Kind such as Doubles serves more than one Java type.
    return Kind::fromJava(java::checked([&] { return java::call(part.getter, instance); }), part.code);
}

template <class Kind>
void setProperty(GObject_tag* object, PropertyValue value, PropertyRecord* record) {
    // A null value leaves the bean as it is. Typed::toJava would dereference it, while AwtColor
    // and Object pass null on to the setter.
    if (std::is_same_v<Kind, Typed> && !value.p) return;
    const BeanPropertyRecord& part = beanPartOf(record);
    // The argument is held in a local, so that a Java object made for it lives until the setter
    // has returned.
    const java::Value argument = Kind::toJava(value, part.code);
    java::checked([&] { return java::call(part.setter, beanOf(object).instance.get(), {argument}); });
}

template <DataType Type, class Kind>
constexpr PropertyRow accessed() {
    const PropertyRow made = row<Type>("").get(getProperty<Kind>).set(setProperty<Kind>);
    // Numbers are returned by value and need no release. For pointer storage getProperty makes a
    // new value at each read, so the row needs a release function, which readFactoryValues also
    // calls after copying.
    if (storageKindOf(Type) != StorageKind::pointer) return made;
    return made.release(
        [](PropertyValue value, PropertyRecord* record, GObject_tag*) { propFreeValue(record, value); });
}

dqArray_tag* stringArrayToMatrix(const JavaValue* texts) {
    return jString2qChar_ND(texts ? texts->value.object.get() : nullptr, 1);
}

}  // namespace

Color_tag* newColorOf(xzjObject* color) {
    if (!color) return nullptr;
    const auto find = [](const char* name) { return xzjGetMethod(findBeanTypeClass(Code::color), name, "()I"); };
    // The three methods are looked up at the first color that is not null and then kept for later
    // calls.
    static xzjMethod *const red = find("getRed"), *const green = find("getGreen"), *const blue = find("getBlue");
    // Java's components run from 0 to 255 and the property's from 0 to 1, so 255 becomes 1.0 and
    // 51 becomes 0.2.
    const auto read = [color](xzjMethod* component) { return xzjCallIntMethod(color, component) / 255.0; };
    return create_ColorPtrFromRGB(read(red), read(green), read(blue));
}

// Pairs a Java type with the property's data type and with the struct that translates between
// them. The data type also decides, through its storage kind, whether the row releases its values.
PropertyRow propertyTemplate(BeanTypeCode code) {
    switch (code) {
        case Code::booleanValue:
            return accessed<DataType::enumeration, Boolean>().values(onOffTable);
        case Code::intValue:
            return accessed<DataType::integer, Integer>();
        case Code::doubleValue:
            return accessed<DataType::real, Real>().factory(-1);
        case Code::string:
            return accessed<DataType::string, Text>().factory("");
        case Code::color:
            // noColorTable lets the property take "none", which AwtColor exchanges with Java as
            // null.
            return accessed<DataType::colorOrNone, AwtColor>().values(noColorTable);
        case Code::point:
            return accessed<DataType::pixelPoint, AwtPoint>();
        case Code::rectangle:
            return accessed<DataType::rectangle, AwtRectangle>();
        case Code::doubleArray:
        case Code::doubleMatrix:
            return accessed<DataType::array, Doubles>().check(Matrix_to_numeric_set_check_fcn);
        case Code::stringArray:
            // The value is held as a JavaValue, and stringArrayToMatrix turns it into a character
            // matrix when it is fetched.
            return accessed<DataType::javaValue, Typed>().convert(fetchAndConvert<stringArrayToMatrix>);
        default:
            // The order of the codes matters here. Those below firstOtherClass that have no case
            // above keep their value with its type code; from firstOtherClass on, the property
            // holds a plain Java object, and a set goes through objectOfType. A new code must be
            // placed on the right side of that limit.
            return code < Code::firstOtherClass
                       ? accessed<DataType::javaValue, Typed>()
                       : accessed<DataType::javaObject, Object>().check(convertAndStore<objectOfType>);
    }
}

}  // namespace qv::beans
