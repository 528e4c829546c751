// Window rectangles, y down from 0, and host rectangles, y up from 1, against a reference rectangle.
#include <cerrno>
#include <climits>

#include "object_model/values/conversion.h"
#include "platform/window/drawing/rectangles.h"

void Rect_to_zevraRect(const zkrect* rect, zevraRect* out, const zkrect* reference) {
    double height = double(reference->bottom) - reference->top;
    *out = {.x = rect->left + 1.0,
            .y = height - rect->bottom + 1,
            .width = double(rect->right) - rect->left,
            .height = double(rect->bottom) - rect->top};
}

void zevraRect_to_Rect(const zevraRect* rect, zkrect* out, const zkrect* reference) {
    const auto pixel = [](double value) { return qv::saturate<int>(value); };
    guiSetRect(out, pixel(reference->left + rect->x - 1), pixel(reference->bottom - (rect->y + rect->height - 1)),
               pixel(rect->x - 1 + rect->width + reference->left), pixel(reference->bottom - (rect->y - 1)));
}

// Unlimited sides stay ten pixels away from the ends of int, so that sums with line widths do not overflow.
void RealRect_to_Rect(zkrect* out, const double edges[4]) {
    constexpr int lowest = -2147483638, highest = 2147483637;
    const auto low = [](double value) {
        if (value > INT_MAX) errno = ERANGE;
        return value <= lowest ? lowest : qv::saturate<int>(value, lowest);
    };
    const auto high = [](double value) {
        if (value < INT_MIN) errno = ERANGE;
        return value >= highest ? highest : qv::saturate<int>(value, highest);
    };
    *out = {.top = low(edges[1]), .left = low(edges[0]), .bottom = high(edges[3]), .right = high(edges[2])};
}
