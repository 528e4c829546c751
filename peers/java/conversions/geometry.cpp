// Conversions of points, rectangles and views.
#include <algorithm>
#include <bit>

#include "object_model/values/conversion.h"
#include "peers/java/conversions/doubles_class.h"
#include "peers/java/conversions/java_conversions.h"

namespace {

// Class lookup takes names with slashes, while getJavaClassName returns the dotted form of the
// same names.
constexpr char pointClass[] = "java/awt/Point", rectangleClass[] = "java/awt/Rectangle";

// These objects are constant-initialized, so they are usable before any dynamic initialization
// runs. Their constructors and getters are looked up at first use. The getters must stand in the
// order of the doubles in the C++ type, because values are copied by position.
constinit qv::DoublesClass<2> realPoints("com/tavrin/qv/types/QVPoint", {"getX", "getY"});
constinit qv::DoublesClass<3> spacePoints("com/tavrin/qv/types/QVPoint3", {"getX", "getY", "getZ"});
constinit qv::DoublesClass<4> realRectangles("com/tavrin/qv/types/QVRectangle",
                                             {"getX", "getY", "getWidth", "getHeight"});
constinit qv::DoublesClass<2> views("com/tavrin/qv/types/QVView", {"getAzimuth", "getElevation"});

// T consists of the same doubles as the Java class, in the same order.
template <class T, size_t Count>
xzjObject* makeFrom(qv::DoublesClass<Count>& type, const void* value) {
    // Null has to be caught before the cast value is dereferenced.
    if (!value) return nullptr;
    // The bit_cast compiles only if T is exactly as large as Count doubles, but it can't notice
    // fields in another order. The release passes the reference on to the caller.
    return type.make(std::bit_cast<std::array<double, Count>>(*static_cast<const T*>(value))).release();
}
template <class T, size_t Count>
T* newFrom(const std::optional<std::array<double, Count>>& numbers) {
    // An empty optional, which read gives for null or a foreign object, becomes a null pointer
    // here, so the callers need no test of their own.
    return numbers ? qv::newValue(std::bit_cast<T>(*numbers)) : nullptr;
}

// Callers compute in double, since an int sum or difference could overflow before it could be
// limited. With left -2000000000 and right 2000000000 the width is 4000000000, which a double
// holds exactly and an int can't.
int limitedToInt(double number) { return qv::saturate<int>(number, 0); }

}  // namespace

xzjObject* PointJavaConversion::toJava(const void* value) {
    static java::Constructor create(pointClass, "(II)V");
    const auto* point = static_cast<const Point*>(value);
    // The Java constructor takes the horizontal coordinate first, whereas Point declares v before
    // h.
    return point ? create({int{point->h}, int{point->v}}).release() : nullptr;
}
void* PointJavaConversion::toInternal(xzjObject* object) {
    static java::Class points(pointClass);
    static java::Field x(pointClass, "x", "I"), y(pointClass, "y", "I");
    if (!points.has(object)) return nullptr;
    return qv::newValue(Point{.v = int16_t(y.intOf(object)), .h = int16_t(x.intOf(object))});
}

xzjObject* RectJavaConversion::toJava(const void* value) {
    static java::Constructor create(rectangleClass, "(IIII)V");
    const auto* r = static_cast<const zkrect*>(value);
    if (!r) return nullptr;
    // Java wants a size where zkrect has edges: left 10 and right 50 give x 10 and width 40.
    return create({r->left, r->top, limitedToInt(double(r->right) - r->left), limitedToInt(double(r->bottom) - r->top)})
        .release();
}
void* RectJavaConversion::toInternal(xzjObject* object) {
    static java::Class rectangles(rectangleClass);
    static java::Field x(rectangleClass, "x", "I"), y(rectangleClass, "y", "I"), width(rectangleClass, "width", "I"),
        height(rectangleClass, "height", "I");
    if (!rectangles.has(object)) return nullptr;
    const int left = x.intOf(object), top = y.intOf(object);
    // The far edges are rebuilt from the size, so x 10 and width 40 give right 50. An edge beyond
    // the int range is limited, and such a rectangle doesn't come back with the same width.
    return qv::newValue(zkrect{.top = top,
                               .left = left,
                               .bottom = limitedToInt(double(top) + height.intOf(object)),
                               .right = limitedToInt(double(left) + width.intOf(object))});
}

xzjObject* RealPointJavaConversion::toJava(const void* value) { return makeFrom<Real_point>(realPoints, value); }
void* RealPointJavaConversion::toInternal(xzjObject* object) { return newFrom<Real_point>(realPoints.read(object)); }

xzjObject* RealPoint3JavaConversion::toJava(const void* value) { return makeFrom<Real_point3>(spacePoints, value); }
void* RealPoint3JavaConversion::toInternal(xzjObject* object) { return newFrom<Real_point3>(spacePoints.read(object)); }

// The four doubles cross unchanged, by position, as x, y, width and height. No edges are computed
// here, unlike in RectJavaConversion.
xzjObject* RealRectJavaConversion::toJava(const void* value) { return makeFrom<zevraRect>(realRectangles, value); }
void* RealRectJavaConversion::toInternal(xzjObject* object) { return newFrom<zevraRect>(realRectangles.read(object)); }

// A Real_point serves as the pair of angles, azimuth first and elevation second.
xzjObject* ViewJavaConversion::toJava(const void* value) { return makeFrom<Real_point>(views, value); }
void* ViewJavaConversion::toInternal(xzjObject* object) {
    const auto angles = views.read(object);
    // A NaN or infinite angle makes the whole view null. The points and rectangles above are
    // passed on without such a test.
    return angles && std::ranges::all_of(*angles, utFinite) ? newFrom<Real_point>(angles) : nullptr;
}
