// The class uigridcontainer: a container that arranges its children by grid_layout.h whenever it is validated.
#include "object_model/startup/library_startup.h"
#include "ui/containers/child_placement.h"
#include "ui/containers/container_rows.h"
#include "ui/containers/grid_layout.h"

namespace qv {
namespace {

struct GridContainer : Container {
    double margin = 0;
    bool eliminateEmptySpace = false;
    ArrayPtr gridSize;  // [rows columns]
    ArrayPtr horizontalWeight, verticalWeight;
};

constexpr const char* badShapeId = "ZEVRA:UIGRIDCONTAINER:GridSize";  // also used for the weights

void requirePair(const dqArray_tag* value) {
    if (dqRows(value) != 1 || dqGetN(value) != 2)
        dqErrorMsgIdAndTxt(badShapeId, "Grid Layout Matrix must be a 1x2 matrix");
}
void requireRow(const dqArray_tag* value) {
    if (dqRows(value) != 1) dqErrorMsgIdAndTxt(badShapeId, "Grid Layout Matrix must be a 1xN matrix");
}
template <auto RequireShape>
int checkShapeAndNumbers(dqArray_tag* value, GObject_tag* object, PropertyRecord* record, DefaultNode* list,
                         const char* name, PropertyEnumTable* words) {
    RequireShape(value);
    return Matrix_to_numeric_set_check_fcn(value, object, record, list, name, words);
}

void useAsFactoryValue(PropertyRecord* record, std::initializer_list<double> numbers) {
    dqArray_tag* array = dqCreateDoubleMatrix(1, static_cast<int>(numbers.size()), 0);
    std::ranges::copy(numbers, dqEditReals(array));
    dqSetArrayScope(array, 0);
    record->factory = array;
}

template <auto Member>
constexpr PropertyRow weights(const char* name) {
    return row<DataType::array>(name, field<Member>)
        .check(checkShapeAndNumbers<requireRow>)
        .initialise([](PropertyRecord* record) { useAsFactoryValue(record, {NAN}); });
}

constexpr PropertyRow rows[] = {
    container::backgroundColor,
    onOffRow<&GridContainer::eliminateEmptySpace>("EliminateEmptySpace").status(hidden),
    row<DataType::array>("GridSize", field<&GridContainer::gridSize>)
        .check(checkShapeAndNumbers<requirePair>)
        .initialise([](PropertyRecord* record) {
            useAsFactoryValue(record, {1, 1});
        }),
    weights<&GridContainer::horizontalWeight>("HorizontalWeight"),
    container::margin<&GridContainer::margin>(),
    container::parent,
    container::position,
    weights<&GridContainer::verticalWeight>("VerticalWeight"),
    container::units,
    container::resizeFcn,
    container::selected,
    plainVisibleRow,
    container::javaFrame,
};

std::span<const double> numbersOf(const ArrayPtr& array) {
    const double* numbers = array ? dqReals(array.get()) : nullptr;
    return {numbers, numbers ? static_cast<size_t>(dqCount(array.get())) : 0};
}

void warnOfMisfits(const GridContainer& grid, GridShape shape, int children) {
    if (const auto weights = numbersOf(grid.horizontalWeight); !weightsFit(weights, shape.columns))
        dqWarningMsgIdAndTxt("ZEVRA:qv:uigridlayout:WidthDoesNotMatchWeightsSize",
                             "Grid Layout Width %d does not match weights size %d", shape.columns, int(weights.size()));
    if (const auto weights = numbersOf(grid.verticalWeight); !weightsFit(weights, shape.rows))
        dqWarningMsgIdAndTxt("ZEVRA:qv:uigridlayout:HeightDoesNotMatchWeightsSize",
                             "Grid Layout Height %d does not match weights size %d", shape.rows, int(weights.size()));
    if (children > int64_t{shape.rows} * shape.columns)
        dqWarningMsgIdAndTxt("ZEVRA:qv:uigridlayout:ChildrenDoNotFit",
                             "There are %d children to layout in a %dx%d grid.", children, shape.columns, shape.rows);
}

// The child at the back, which is the oldest, takes the first cell.
std::vector<zkrect> cellsInStackingOrder(GridContainer& grid, int width, int height, int children) {
    const std::span<const double> size = numbersOf(grid.gridSize);
    const auto shape = size.size() < 2 ? std::nullopt : gridShape(size[0], size[1], children, grid.eliminateEmptySpace);
    if (!shape) return {};
    warnOfMisfits(grid, *shape, children);
    std::vector<zkrect> cells = gridLayout(width, height, *shape, inDevicePixels(&grid, grid.margin),
                                           numbersOf(grid.horizontalWeight), numbersOf(grid.verticalWeight), children);
    std::ranges::reverse(cells);
    return cells;
}

bool layoutGridContainer(GObject_tag* object, int okToRender) {
    const auto layout = [object](int width, int height, const std::vector<ObjectRef>& children) {
        return cellsInStackingOrder(*static_cast<GridContainer*>(object), width, height, int(children.size()));
    };
    return validateWithLayout(object, okToRender, PlacingOrder::backFirst, layout);
}

void qvUigridcontainer(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    runContainerCommand(UIGRIDCONTAINER_object, nlhs, plhs, nrhs, prhs);
}

const ClassDescriptor gridClass = {.name = "uigridcontainer",
                                   .id = &UIGRIDCONTAINER_object,
                                   .rows = rows,
                                   .record = objectRecordOf<GridContainer>(),
                                   .methods = containerMethods(layoutGridContainer),
                                   .listeners = container::selectionListeners,
                                   .defaultParent = uiDefaultParent,
                                   .initialise = startAsFlatPrimitive,
                                   .description = "uigridcontainer object",
                                   .holdsSceneViewer = true};
const ClassRegistration registration(gridClass);
const GatewaySlot slot("uigridcontainer", qvUigridcontainer);

}  // namespace
}  // namespace qv
