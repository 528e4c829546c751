#include "include/line_stream.h"

#include <new>

#include "include/internal/axes_services.h"
#include "plot_objects/line/line_object.h"
#include "plot_objects/line/line_points.h"

namespace {

using Values = std::unique_ptr<double[], qv::Releaser<utFree>>;
Values newValues(size_t count) { return Values(static_cast<double*>(utMalloc(count * sizeof(double)))); }

// If `larger` is given, it is swapped with the old block. That block is freed later, because new values may lie in it.
void replaceValues(NReals& old, const NReals& values, Values& larger) {
    std::copy_n(values.data, values.count, larger ? larger.get() : old.data);
    if (larger) larger.reset(std::exchange(old.data, larger.release()));
    old.count = values.count;
}

// Returns false, and changes nothing, if there is no memory.
bool replaceData(LineData& line, const NReals& x, const NReals& y) {
    constexpr int slack = 100;
    Values largerX, largerY;
    if (line.cache->dataCapacity < x.count) {
        const size_t capacity = static_cast<size_t>(x.count) + slack;
        largerX = newValues(capacity);
        largerY = newValues(capacity);
        if (!largerX || !largerY) return false;
        line.cache->dataCapacity = qv::saturate<int>(static_cast<double>(capacity));
    }
    replaceValues(*line.x, x, largerX);
    replaceValues(*line.y, y, largerY);
    return true;
}

int sharedCapacity(const LineData& line) { return line.x->count == line.y->count ? line.x->count : 0; }

void drawNow(GObject_tag* object) {
    const qv::ObjectRef ref(object);
    TransformedData* points = qv::line::transform(object, 0, nullptr);
    if (ref && points) {
        object->redrawRequested = true;
        qv::line::paint(object, -1, points, nullptr);
        object->redrawRequested = false;
    }
    dqFree(points);  // its blocks stay with the line
}

}  // namespace

void destroyLinePointCache(LinePointCache* cache) { delete cache; }

// Setting XData or YData replaces its block with one of the exact size. If their lengths now differ, the capacity
// becomes 0, so that the next samples reallocate both.
void qv::line::keepStreamCapacity(const PropertyChange& change) {
    LineData* line = lineDataOf(change.object);
    if (line && line->cache) line->cache->dataCapacity = sharedCapacity(*line);
}

int CreateCacheInfoIfNeeded(GObject_tag* object) {
    LineData& line = *lineDataOf(object);
    if (line.cache) return 0;
    line.cache.reset(new (std::nothrow) LinePointCache);
    if (!line.cache) return 1;
    line.cache->dataCapacity = sharedCapacity(line);
    return 0;
}

int SetAndDrawXYDataFast(GObject_tag* object, const NReals* x, const NReals* y, int first) {
    LineData* line = lineDataOf(object);
    const int count = x->count;
    if (!line || !line->cache || y->count != count || first < 0 || first > count) return 1;
    if ((line->z->count != 0 && line->z->count != count) || !replaceData(*line, *x, *y)) return 1;

    GObject_tag* axes = get_parent_axes(object);
    if (!axes || !get_axis_contentsvisible(axes)) return 0;
    struct FirstIndex {  // resets the index after this drawing
        FirstIndex(GObject_tag* object, int first) : line(object) { lineDataOf(object)->cache->firstIndex = first; }
        ~FirstIndex() {
            if (GObject_tag* object = line.get()) lineDataOf(object)->cache->firstIndex = 0;
        }
        const qv::ObjectRef line;
    };
    const FirstIndex only(object, first);
    drawNow(object);
    return 0;
}
