// rbbox: the user drags a box. One corner stays where it is, the other one follows the pointer until the button is
// released.
#include "figure/input/input.h"
#include "figure/properties/position.h"
#include "include/internal/root_services.h"
#include "object_model/gateways/gateways.h"
#include "object_model/startup/library_startup.h"

namespace {

// Only a single number can be a figure: rectangles and points begin with numbers, too.
GObject_tag* figureAtEnd(int& count, dqArray_tag** arguments) {
    if (count == 0 || !dqIs(arguments[count - 1], dqDOUBLE) || dqCount(arguments[count - 1]) != 1) return nullptr;
    GObject_tag* figure = qv::objectOfHandle(dqFirstValue(arguments[count - 1]), FIGURE_object);
    if (!goIsLiveObject(figure)) return nullptr;
    --count;
    return figure;
}

template <int n>
std::array<double, n> numbersFrom(dqArray_tag* value, const char* complaint) {
    const double* numbers = dqHoldsNumbers(value) && dqCount(value) == n ? dqReals(dqMustBeFullDouble(value)) : nullptr;
    if (!numbers) dqErrorMsgIdAndTxt("ZEVRA:Figure:Rbbox", "%s", complaint);
    std::array<double, n> result;
    std::copy_n(numbers, n, result.begin());
    return result;
}

// The corner that is farther from the pointer
Point cornerOpposite(const zkrect& box, Point pointer) {
    return {static_cast<int16_t>(pointer.v > (box.top + box.bottom) / 2 ? box.top : box.bottom),
            static_cast<int16_t>(pointer.h > (box.left + box.right) / 2 ? box.left : box.right)};
}

Point movingCorner(const zkrect& box, Point fixed) {
    return {static_cast<int16_t>(fixed.v == box.top ? box.bottom : box.top),
            static_cast<int16_t>(fixed.h == box.left ? box.right : box.left)};
}

void qvRbbox(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qv::runGateway({.maxInputs = 4}, nlhs, nrhs, [&] {
        int count = nrhs;
        GObject_tag* figure = figureAtEnd(count, prhs);
        if (!figure) figure = currentFigureForCommand();
        const qv::ObjectRef ref(figure);
        FigureData& data = figureDataOf(figure);
        WinRec* window = gf_window(figure);
        const zkrect inside = *gf_PixelPosition(figure);
        const int units = data.position.units;
        const double step = count > 2 ? Matrix_to_Real(prhs[2]) : 1;

        const zevraRect current = *getUnitPosPosition(window, &data.currentPoint, &inside);
        std::array<double, 2> fixed = {current.x, current.y};
        if (count > 1) fixed = numbersFrom<2>(prhs[1], "Second arg to rbbox must be a valid point");
        std::array<double, 4> initial = {fixed[0], fixed[1], 0, 0};
        if (count > 0) initial = numbersFrom<4>(prhs[0], "First arg to rbbox must be a valid rectangle");

        const auto inPixels = [&](double x, double y, double width, double height) {
            UnitPos position({x, y, width, height}, units);
            zkrect rect;
            getUnitPosPixelRect(window, &position, &inside, &rect);
            return rect;
        };
        zkrect box = inPixels(initial[0], initial[1], initial[2], initial[3]);
        const zkrect fixedPixel = inPixels(fixed[0], fixed[1], 0, 0);
        Point corner = {static_cast<int16_t>(fixedPixel.top), static_cast<int16_t>(fixedPixel.left)};
        if (count < 2) corner = cornerOpposite(box, corner);
        const Point from = movingCorner(box, corner);
        rubber_band_box(window, &box, &corner, nullptr, step, step, -1.0);

        // The next command of a script asks where the drag ended, long before the release is delivered.
        const Point start = ref ? get_figure_CurrentPointPixels(figure) : Point{};  // may run a pending ResizeFcn
        if (ref) {
            const Point to = movingCorner(box, corner);
            figureSetCurrentPointFromPixel(figure, {qv::saturate<int16_t>(start.v + to.v - from.v),
                                                    qv::saturate<int16_t>(start.h + to.h - from.h)});
        }
        if (nlhs == 0) return;
        // The box is returned even if the figure was deleted meanwhile.
        zevraRect result;
        Rect_to_zevraRect(&box, &result, &inside);
        gsConvertZevraRect(get_root_window(get_root_object()), &result.x, UNITS_PIXELS, units, &inside);
        plhs[0] = zevraRect_to_Matrix(&result);
    });
}
const qv::GatewaySlot slot("rbbox", qvRbbox);

}  // namespace
