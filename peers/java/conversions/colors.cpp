// Conversions of colours and opacities.
#include <algorithm>

#include "axes/axes_data.h"
#include "object_model/values/owned_values.h"
#include "peers/java/conversions/doubles_class.h"
#include "peers/java/conversions/java_conversions.h"
#include "platform/java/array_elements.h"

namespace {

constexpr char meshColorClass[] = "com/tavrin/qv/types/QVMeshColor", alphaClass[] = "com/tavrin/qv/types/QVAlpha";
constexpr int noStyle = -1;  // the colour or the number counts

constinit qv::DoublesClass<3> colors("com/tavrin/qv/types/QVColor", {"getRed", "getGreen", "getBlue"});
constinit qv::DoublesClass<3> meshColors(meshColorClass, {"getRed", "getGreen", "getBlue"});
constinit qv::DoublesClass<1> alphas(alphaClass, {"getAlpha"});

bool isFraction(double number) { return number >= 0 && number <= 1; }

Color_tag* newColor(const std::optional<std::array<double, 3>>& rgb) {
    if (!rgb || !std::ranges::all_of(*rgb, isFraction)) return nullptr;
    return create_ColorPtrFromRGB((*rgb)[0], (*rgb)[1], (*rgb)[2]);
}

}  // namespace

xzjObject* ColorPtrJavaConversion::toJava(const void* value) {
    const auto* color = static_cast<const Color_tag*>(value);
    return color ? colors.make({color->red, color->green, color->blue}).release() : nullptr;
}
void* ColorPtrJavaConversion::toInternal(xzjObject* object) { return newColor(colors.read(object)); }

xzjObject* NColorPtrJavaConversion::toJava(const void* value) {
    const auto* list = static_cast<const ColorList*>(value);
    if (!list) return nullptr;
    const auto colorAt = [&](int i) { return qv::javaFormOf<ColorPtrJavaConversion>(list->colors[i]); };
    return java::makeObjectArray(colors.javaClass(), list->count, colorAt).release();
}
void* NColorPtrJavaConversion::toInternal(xzjObject* object) {
    const auto elements = java::objectsIn(object);
    if (!elements) return nullptr;
    std::unique_ptr<ColorList, qv::Releaser<destroy_ColorList>> list(qv::newValue(ColorList{0, nullptr}));
    const size_t size = std::max<size_t>(elements->size(), 1) * sizeof(Color_tag*);
    list->colors = static_cast<Color_tag**>(utOutOfMemoryCheck(utMalloc(size)));
    for (const java::Ref& element : *elements) {
        Color_tag* color = newColor(colors.read(element.get()));
        if (!color) return nullptr;  // nothing that reads a list expects a gap in it
        list->colors[list->count++] = color;
    }
    return list.release();
}

xzjObject* MeshColorJavaConversion::toJava(const void* value) {
    static java::Constructor withColor(meshColorClass, "(DDDI)V"), withStyle(meshColorClass, "(II)V");
    const auto* spec = static_cast<const ColorSpec*>(value);
    if (!spec) return nullptr;
    if (spec->mode != noStyle) return withStyle({spec->mode, styleSet}).release();
    return withColor({spec->color->red, spec->color->green, spec->color->blue, styleSet}).release();
}
void* MeshColorJavaConversion::toInternal(xzjObject* object) {
    static java::Method getStyle(meshColorClass, "getStyle", "()I");
    if (!meshColors.javaClass().has(object)) return nullptr;
    const int style = getStyle(object).toInt();
    const ColorPtr color(style == noStyle ? newColor(meshColors.read(object)) : nullptr);
    const ColorSpec spec = {style, color.get()};
    return style != noStyle || color ? dup_ColorSpec(&spec) : nullptr;
}

xzjObject* AlphaJavaConversion::toJava(const void* value) {
    static java::Constructor withAlpha(alphaClass, "(DI)V"), withStyle(alphaClass, "(II)V");
    const auto* spec = static_cast<const AlphaSpec*>(value);
    if (!spec) return nullptr;
    return (spec->mode == noStyle ? withAlpha({spec->value, styleSet}) : withStyle({spec->mode, styleSet})).release();
}
void* AlphaJavaConversion::toInternal(xzjObject* object) {
    static java::Method getStyle(alphaClass, "getStyle", "()I");
    const auto alpha = alphas.read(object);
    if (!alpha) return nullptr;
    const int style = getStyle(object).toInt();
    if (style != noStyle) return qv::newValue(AlphaSpec{style, 0});
    return isFraction(alpha->front()) ? qv::newValue(AlphaSpec{noStyle, alpha->front()}) : nullptr;
}
