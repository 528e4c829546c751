// Turns the data of an event into a struct, by the description of its class (ClassInfo.java).
#include "peers/java/beans/bean_interface.h"
#include "peers/java/beans/bean_object.h"
#include "peers/java/beans/bean_rows.h"
#include "platform/java/array_elements.h"
#include "platform/java/host_values.h"

using namespace qv::beans;

namespace {

using Code = BeanTypeCode;

constexpr char classInfo[] = "com/tavrin/jqe/bean/ClassInfo";

constinit java::StaticMethod getClassInfo(classInfoServer, "getClassInfo", "(I)Lcom/tavrin/jqe/bean/ClassInfo;"),
    isClassArray(classInfoServer, "isClassArray", "(I)Z");
constinit java::Field constantNames(classInfo, "constantNames", "[Ljava/lang/String;"),
    constantTypes(classInfo, "constantTypes", "[I"), fieldNames(classInfo, "fieldNames", "[Ljava/lang/String;"),
    fieldTypes(classInfo, "fieldTypes", "[I"), isArray(classInfo, "isArray", "Z"),
    arrayType(classInfo, "arrayType", "I");

dqArray_tag* emptyArray() { return dqCreateDoubleMatrix(0, 0, 0); }
bool isPrimitive(Code code) { return code > Code::none && !isReference(code); }

java::Value readField(xzjObject* description, xzjObject* object, int number, Code code) {
    static java::Method readers[] = {
        // by type code, with the reader for references in the place of `none`
        {classInfo, "getObjectField", "(Ljava/lang/Object;I)Ljava/lang/Object;"},
        {classInfo, "getByteField", "(Ljava/lang/Object;I)B"},
        {classInfo, "getBooleanField", "(Ljava/lang/Object;I)Z"},
        {classInfo, "getCharField", "(Ljava/lang/Object;I)C"},
        {classInfo, "getShortField", "(Ljava/lang/Object;I)S"},
        {classInfo, "getIntField", "(Ljava/lang/Object;I)I"},
        {classInfo, "getLongField", "(Ljava/lang/Object;I)J"},
        {classInfo, "getFloatField", "(Ljava/lang/Object;I)F"},
        {classInfo, "getDoubleField", "(Ljava/lang/Object;I)D"},
    };
    return readers[isPrimitive(code) ? size_t(code) : 0](description, {object, number});
}

dqArray_tag* pointToArray(xzjObject* point) {
    static java::Field x("java/awt/Point", "x", "I"), y("java/awt/Point", "y", "I");
    const Real_point numbers = {double(x.intOf(point)), double(y.intOf(point))};
    return Real_point_to_Matrix(&numbers);
}

dqArray_tag* fieldToArray(java::Value field, Code code, int depth) {
    xzjObject* object = field.object.get();
    if (code == Code::booleanValue) return dqCreateLogicalScalar(field.toBool());
    if (isPrimitive(code)) return dqMakeDouble(field.real);
    if (code == Code::string) return JString2dqArray(object);
    if (code == Code::stringArray) return jString2qChar_ND(object, 1);
    if (!object) return emptyArray();
    if (code == Code::color) return Color_to_Matrix(ColorPtr(newColorOf(object)).get());
    if (code == Code::point) return pointToArray(object);
    if (const BeanObject* bean = beanAt(beanIndexOf(object))) return dqMakeDouble(bean->handle);
    if (depth > 0) return javaObjectToStruct(object, code, depth - 1);
    return javaConvertJavaObjectToClosestZevraArray(field.object.release());
}

// A null element leaves its fields empty.
dqArray_tag* toStructs(std::span<const java::Ref> objects, xzjObject* description, int depth) {
    const java::Ref constants = constantNames.objectOf(description);
    const auto names = java::objectsIn(fieldNames.objectOf(description).get());
    const auto types = java::intsIn(fieldTypes.objectOf(description).get());
    if (!constants || !constantTypes.objectOf(description) || !names || !types) return emptyArray();
    const int firstField = xzjGetArrayLength(constants.get());
    dqArray_tag* structs = dqMakeStruct(int(objects.size()), 1, 0, nullptr);
    for (size_t f = 0; f < std::min(names->size(), types->size()); ++f) {
        const std::string name = java::textOf((*names)[f].get());
        const auto code = Code((*types)[f]);
        dqNewField(structs, name.c_str());
        for (size_t i = 0; i < objects.size(); ++i) {
            if (!objects[i]) continue;
            java::Value field = readField(description, objects[i].get(), firstField + int(f), code);
            dqPutInField(structs, int(i), name.c_str(), fieldToArray(std::move(field), code, depth));
        }
    }
    return structs;
}

dqArray_tag* arrayToHost(xzjObject* array, const java::Ref& description, int depth) {
    const auto code = Code(arrayType.intOf(description.get()));
    if (isPrimitive(code)) return jPrimitiveArray2dqArray(array);
    const std::vector<java::Ref> elements = java::objectsIn(array).value_or(std::vector<java::Ref>());
    if (code != Code::string && !isClassArray({int(code)}).toBool())
        return toStructs(elements, (code == Code::none ? description : getClassInfo({int(code)}).object).get(), depth);
    dqArray_tag* cell = dqCreateCellMatrix(int(elements.size()), 1);
    for (size_t i = 0; i < elements.size(); ++i)
        if (elements[i]) dqPutInCell(cell, int(i), javaObjectToStruct(elements[i].get(), code, depth));
    return cell;
}

}  // namespace

dqArray_tag* javaObjectToStruct(xzjObject* object, BeanTypeCode code, int depth) {
    if (!object || code == Code::none) return emptyArray();
    if (code == Code::string) return JString2dqArray(object);
    const java::Ref description = getClassInfo({int(code)}).object, single = java::Ref::share(object);
    if (!description) return emptyArray();
    return isArray.boolOf(description.get()) ? arrayToHost(object, description, depth)
                                             : toStructs({&single, 1}, description.get(), depth);
}
