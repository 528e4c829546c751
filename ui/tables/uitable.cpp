// The class of tables: its properties and its command.
#include "ui/tables/uitable.h"

#include "object_model/startup/library_startup.h"
#include "object_model/values/equality.h"
#include "ui/common/component_commands.h"
#include "ui/common/component_rows.h"
#include "ui/tables/uitable_checks.h"

using namespace qv;
using namespace qv::ui;

namespace {

constexpr zevraRect factoryPosition = {20, 20, 300, 300};
// Fractions and packed bytes describe the same colour: 0xf5 is 245, and 245/255 is about 0.9608.
// The factory list points to these objects, so they must last as long as the class.
Color_tag stripes[] = {whiteColor, {0.9608, 0.9608, 0.9608, 0, 0, 0xf5f5f5}};
Color_tag* stripePointers[] = {&stripes[0], &stripes[1]};
// The count has to equal the number of entries in stripePointers.
constexpr ColorList factoryBackground = {2, stripePointers};

// Runs once for ColumnName and once for RowName, so each record gets a list of its own. It is
// allocated with new because the record keeps the pointer after this function returns.
void initialiseNumbered(PropertyRecord* record) {
    auto* names = new NStrings;
    names->append("numbered");
    record->factory = names;
}
void initialiseAutoWidth(PropertyRecord* record) {
    // The text is only a temporary, freed at the end of the statement. The record keeps the shared
    // copy, which is made off the array list.
    record->factory = dqCreateSharedCopyNotOnArrayList(ArrayPtr(dqMakeText("auto")).get());
}

void uitableSetData(GObject_tag* object, PropertyValue value, PropertyRecord*) {
    ArrayPtr data(dqCreateSharedCopyNotOnArrayList(value.as<const dqArray_tag>()));
    // Stays 0 for a matrix that is not a cell array, so the loop below is skipped.
    const int cells = dqIs(data.get(), dqCELL) ? dqCount(data.get()) : 0;
    // Cells that were never filled have no class. They get a 0-by-0 double, so that code such as
    // targetOf and previousValue finds an array in every cell. In a 2-by-2 cell array with one
    // filled cell, three are replaced.
    for (int i = 0; i < cells; ++i)
        if (dqClassOf(dqCellAt(data.get(), i)) == dqNO_CLASS) dqPutInCell(data.get(), i, dqCreateDoubleMatrix(0, 0, 0));
    // The previous array is released here, so pointers taken from the old data are no longer
    // valid.
    tableOf(object).data = std::move(data);
}

// Properties with rules of their own go through convertAndStore, which applies a check from
// uitable_checks.cpp. Data also has its own setter, to fill empty cells, and its own comparison.
// Factory values that must be allocated at run time come from an initialise function, because this
// table is a compile-time constant. RowStriping has the factory value 1, in line with the initial
// value in Table.
constexpr PropertyRow rows[] = {
    row<DataType::colorList>("BackgroundColor", field<&Table::backgroundColor>)
        .check(convertAndStore<checkUitableBackgroundColor>)
        .factory(&factoryBackground),
    row<DataType::callback>("CellEditCallback", field<&Table::cellEditCallback>),
    row<DataType::array>("ColumnFormat", field<&Table::columnFormat>).check(convertAndStore<checkColumnFormat>),
    row<DataType::array>("ColumnEditable", field<&Table::columnEditable>).check(convertAndStore<checkColumnEditable>),
    shared::stringList<&Table::columnName>("ColumnName").initialise(initialiseNumbered),
    row<DataType::array>("ColumnWidth", field<&Table::columnWidth>)
        .check(convertAndStore<checkColumnWidth>)
        .initialise(initialiseAutoWidth),
    row<DataType::array>("Data", field<&Table::data>)
        .set(uitableSetData)
        .check(convertAndStore<checkUitableData>)
        .equal(CellMatrix_isEqual),
    shared::enable,
    shared::extent,
    shared::fontAngle,
    shared::fontName,
    shared::fontSize,
    shared::fontUnits,
    shared::fontWeight,
    shared::foregroundColor,
    shared::keyPressFcn,
    shared::parent,
    shared::position.factory(&factoryPosition),
    onOffRow<&Table::rearrangeableColumns>("RearrangeableColumns"),
    shared::stringList<&Table::rowName>("RowName").initialise(initialiseNumbered),
    onOffRow<&Table::rowStriping>("RowStriping").factory(1),
    row<DataType::callback>("CellSelectionCallback", field<&Table::cellSelectionCallback>),
    onOffRow<&Table::sortable>("Sortable").status(hidden),
    shared::tooltipString,
    shared::units,
    shared::visible,
};
static_assert(namesAreUnique(rows));

// The table sets no condition of its own; whether it may be shown depends on its ancestors alone.
bool uitableOkToRender(GObject_tag* object, int) { return ancestorsAllowPeer(object); }

void setUpClass(QBClass* tables) {
    addComponentMethods(tables, UITABLE_object, "Uitable");
    tables->addEvent(uitableActionEventInfo());
}

// The table takes part in no drawing here: both render functions return 0 without touching their
// arguments. Hit testing, screen changes and validation use the functions of controls, so a change
// to those affects tables too.
const ClassDescriptor tableClass = {
    .name = "uitable",
    .id = &UITABLE_object,
    .rows = rows,
    .record = objectRecordOf<Table>(),
    .methods = {.transform = noTransform,
                .destroy = uiObjectDestroy,
                .objectInRect = uicontrolObjectInRect,
                .screenChanged = uicontrolScreenChanged,
                .render = [](GObject_tag*, int, TransformedData*, void*) { return 0; },  // the peer shows it
                .zBufferRenderer = [](GObject_tag*, TransformedData*, RenderBuffer*) { return 0; },
                .okToRender = uitableOkToRender,
                .preValidate = uicontrolPreValidate,
                .validate = uicontrolValidate},
    .defaultParent = uiDefaultParent,
    .setUp = setUpClass,
    .description = "uitable object",
};
// Has to stay below tableClass, which must be initialised first.
const ClassRegistration registration(tableClass);

void qvUitable(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    runComponentCommand(UITABLE_object, nlhs, plhs, nrhs, prhs);
    // Comes last because it may leave by a long jump, which would skip any statement or destructor
    // still to come.
    utLongjmpIfInterruptPending();
}
const GatewaySlot slot("uitable", qvUitable);

}  // namespace
