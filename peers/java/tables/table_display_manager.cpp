#include "peers/java/tables/table_display_manager.h"

#include "figure/figure_data.h"
#include "peers/java/conversions/java_conversions.h"
#include "peers/java/packed_properties.h"
#include "peers/java/tables/object_array_converter.h"
#include "platform/window/events/events.h"
#include "ui/display_managers/display_manager_factory.h"

using namespace qv::javaPeers;
using qv::javaFormOf;
using qv::ui::Table;

namespace {

namespace row {
enum {
    addComponent,
    dataChanged,
    updateCellAt,
    removeComponent,
    setBackgroundColor,
    setForegroundColor,
    setPosition,
    setRowStriping,
    setVisible,
    setEnable,
    setFont,
    setColumnName,
    setColumnEditable,
    setColumnFormat,
    setColumnWidth,
    setRearrangeableColumns,
    setRowName,
    setTooltip,
    getControlExtent,
    requestFocus,
    initializePeerProperty,
    count
};
}

constexpr JavaPeerMethodRow methods[] = {
    {"addComponent", "(Lcom/tavrin/qv/peer/UIComponentParent;I)V"},
    {"dataChanged", "(II)V"},
    {"updateCellAt", "(II)V"},
    {"removeComponent", "(Lcom/tavrin/qv/peer/UIComponentParent;)V"},
    {"setBackgroundColor", "([Lcom/tavrin/qv/types/QVColor;)V"},
    {"setForegroundColor", "(Ljava/awt/Color;)V"},
    {"setPosition", "(DDDD)V"},
    {"setRowStriping", "(Z)V"},
    {"setVisible", "(Z)V"},
    {"setEnable", "(I)V"},
    {"setFont", "(Ljava/lang/String;DII)V"},
    {"setColumnName", "([Ljava/lang/Object;)V"},
    {"setColumnEditable", "([Z)V"},
    {"setColumnFormat", "([Ljava/lang/Object;)V"},
    {"setColumnWidth", "([Ljava/lang/Object;)V"},
    {"setRearrangeableColumns", "(Z)V"},
    {"setRowName", "([Ljava/lang/Object;)V"},
    {"setTooltip", "(Ljava/lang/String;)V"},
    {"getControlExtent", "()Lcom/tavrin/qv/types/QVRectangle;"},
    {"requestFocus", "()V"},
    {"initializePeerProperty",
     "([D[Ljava/lang/String;[Lcom/tavrin/qv/types/QVColor;[Z[Ljava/lang/Object;[Ljava/lang/Object;IIII)V"},
};
static_assert(std::size(methods) == row::count);

// A container without a peer cannot hide the table, so the table's own peer has to be hidden.
bool isInHiddenContainer(GObject_tag* table) {
    return !isVisibleUpToFigure(ggo_parent(table)) && !javaPeerOf(ggo_parent(table));
}

java::Ref backgroundsOf(const Table& table) { return javaFormOf<NColorPtrJavaConversion>(table.backgroundColor.get()); }

java::Ref editableColumnsOf(const Table& table) {
    const dqArray_tag* flags = table.columnEditable.get();
    if (dqHoldsNothing(flags)) return {};
    return java::Ref(xzjCreateBooleanArray(dqCount(flags), static_cast<const uint8_t*>(dqElements(flags))));
}

java::Ref javaObjectOf(GObject_tag* table) {
    try {
        return java::Ref(QBInterfaceType::getType()->getJavaConversion()->toJava(table->qbi));
    } catch (Exception* failure) {
        qv::raiseAsHostError(failure, "ZEVRA:qv:uitable:CannotMakeJobject");
    }
}

const qv::DisplayManagerEntry entry(qv::Toolkit::java, &UITABLE_object, qv::newManager<UITableJavaDisplayManager>);

}  // namespace

const JavaPeerMethodRow* UITableJavaDisplayManager::getMethodTable(int* count) { return tableOf(methods, count); }

Table* UITableJavaDisplayManager::shownTable() const {
    return getPeer() && getObject() ? &qv::ui::tableOf(getObject()) : nullptr;
}

// The life of the peer

void UITableJavaDisplayManager::render(DisplayManager* parent) {
    if (!std::exchange(listenersInstalled, true)) attachToObject(static_cast<DisplayManager*>(this));
    if (!getPeer()) return createPeerView(parent);
    updatePeer(false);
    attachPeer(parent);
}

void UITableJavaDisplayManager::unrender(DisplayManager* parent) {
    if (getPeer()) destroyPeerView(parent);
}

bool UITableJavaDisplayManager::canCreatePeer(DisplayManager*) {
    return getObject() && (peerForExtent || mayHavePeer(getObject()));
}

bool UITableJavaDisplayManager::shouldAttachPeer(DisplayManager*) {
    return getObject() && (!goUsesQV2(get_parent_figure(getObject())) || isVisibleUpToFigure(getObject()));
}

xzjObject* UITableJavaDisplayManager::createPeer(DisplayManager*) {
    const java::Ref table = javaObjectOf(getObject());
    attached = false;
    return constructPeer("com/tavrin/qv/peer/ui/UITablePeer", "(Ljava/lang/Object;)V", {table});
}

void UITableJavaDisplayManager::attachPeer(DisplayManager* parent) {
    if (attached || !getPeer() || !shouldAttachPeer(parent)) return;
    addToParentPeer(*this, row::addComponent, getObject());
    attached = true;
}

void UITableJavaDisplayManager::detachPeer(DisplayManager*) {
    if (getObject()) callPeer(*this, row::removeComponent, {parentPeerOf(getObject())});
}

// The new peer is attached by the next render.
void UITableJavaDisplayManager::recreatePeer() {
    if (!shownTable()) return;
    const Use use(this);
    destroyPeerView(nullptr);
    setPeer(createPeer(nullptr));
    updatePeer(true);
    if (getPeer()) addEventListeners(this);
}

void UITableJavaDisplayManager::updatePeer(bool initial) {
    updatePosition();
    if (initial) initializePeer();
}

void UITableJavaDisplayManager::initializePeer() {
    Table* table = shownTable();
    if (!table) return;
    PackedProperties packed;
    packed.add(positionForPeer(*this)).add(table->visible && !isInHiddenContainer(table)).add(int(table->enable));
    packed.addColor(table->foregroundColor.get()).addFont(*uitableGetFont(table), sentFont.note(table));
    packed.add(table->rowStriping).add(table->rearrangeableColumns);
    packed.addText(table->tooltip.get()).addTexts(table->columnName).addTexts(table->rowName);

    JavaObjectArrayConverter widths(dqIs(table->columnWidth.get(), dqCELL) ? table->columnWidth.get() : nullptr);
    JavaObjectArrayConverter formats(table->columnFormat.get());
    const dqArray_tag* data = table->data.get();
    callPeer(*this, row::initializePeerProperty,
             {packed.doubles(), packed.strings(), backgroundsOf(*table), editableColumnsOf(*table), widths.getArray(),
              formats.getArray(), dqRows(data), dqGetN(data), table->rowName.getCount(), table->columnName.getCount()});
}

// Properties

void UITableJavaDisplayManager::updatePosition() {
    if (shownTable()) sendPosition(*this, row::setPosition, positionForPeer(*this));
}

void UITableJavaDisplayManager::updateFont() {
    if (Table* table = shownTable()) sentFont.send(*this, row::setFont, table);
}

void UITableJavaDisplayManager::visibleChanged(int on) {
    if (!getObject()) return;
    if (on && (!getPeer() || !attached)) GO_InvalObject(getObject());  // the redraw renders it, which attaches it
    if (Table* table = shownTable())
        callPeer(*this, row::setVisible, {on && !isInHiddenContainer(table)});
    else if (on && listenersInstalled)
        createPeerView(nullptr);
}

void UITableJavaDisplayManager::foregroundColorChanged() {
    if (Table* table = shownTable()) callPeer(*this, row::setForegroundColor, {awtColor(table->foregroundColor.get())});
}

void UITableJavaDisplayManager::backgroundColorChanged() {
    if (Table* table = shownTable()) callPeer(*this, row::setBackgroundColor, {backgroundsOf(*table)});
}

void UITableJavaDisplayManager::rowStripingChanged(int on) { callPeer(*this, row::setRowStriping, {on != 0}); }

void UITableJavaDisplayManager::rearrangeableColumnsChanged(int on) {
    callPeer(*this, row::setRearrangeableColumns, {on != 0});
}

void UITableJavaDisplayManager::enableChanged(int code) { callPeer(*this, row::setEnable, {code}); }

void UITableJavaDisplayManager::columnNameChanged() {
    if (Table* table = shownTable()) callPeer(*this, row::setColumnName, {stringsOf(table->columnName)});
}

void UITableJavaDisplayManager::rowNameChanged() {
    if (Table* table = shownTable()) callPeer(*this, row::setRowName, {stringsOf(table->rowName)});
}

void UITableJavaDisplayManager::tooltipStringChanged() {
    if (Table* table = shownTable())
        callPeer(*this, row::setTooltip, {javaFormOf<StringJavaConversion>(table->tooltip.get())});
}

void UITableJavaDisplayManager::columnEditableChanged() {
    if (Table* table = shownTable()) callPeer(*this, row::setColumnEditable, {editableColumnsOf(*table)});
}

void UITableJavaDisplayManager::columnFormatChanged() {
    if (Table* table = shownTable())
        callPeer(*this, row::setColumnFormat, {JavaObjectArrayConverter(table->columnFormat.get()).getArray()});
}

void UITableJavaDisplayManager::columnWidthChanged() {
    Table* table = shownTable();
    if (!table) return;
    const dqArray_tag* widths = table->columnWidth.get();
    const ArrayPtr inCell(dqIs(widths, dqCHAR) ? dqCreateCellMatrix(1, 1) : nullptr);
    if (inCell) dqSetCopyInCell(inCell.get(), 0, widths);
    JavaObjectArrayConverter converter(dqIs(widths, dqCELL) ? widths : inCell.get());
    callPeer(*this, row::setColumnWidth, {converter.getArray()});
}

void UITableJavaDisplayManager::dataChanged() {
    if (Table* table = shownTable())
        callPeer(*this, row::dataChanged, {dqRows(table->data.get()), dqGetN(table->data.get())});
}

void UITableJavaDisplayManager::updateCellAt(int cellRow, int column) {
    callPeer(*this, row::updateCellAt, {cellRow, column});
}

// Requests

int UITableJavaDisplayManager::getSelectionType() { return SELECT_NORMAL; }

void UITableJavaDisplayManager::requestFocus() { callPeer(*this, row::requestFocus); }

void UITableJavaDisplayManager::getPrintImage(int, dqArray_tag** plhs) {
    if (Table* table = shownTable()) printPeer(*this, table, plhs);
}

void UITableJavaDisplayManager::extentQueried() {
    if (!getPeer()) {
        peerForExtent = true;
        createPeerView(nullptr);
    }
    const java::Ref rectangle = measure();
    if (getObject()) storeExtent(getObject(), rectangle.get());
}

// The events that are handled meanwhile may delete the table, or show it.
java::Ref UITableJavaDisplayManager::measure() {
    if (!shownTable()) return {};
    const java::Ref figure = java::Ref::share(getContainerJavaPeer(get_parent_figure(getObject())));
    const bool isAddedForMeasuring = !attached && !shouldAttachPeer(nullptr);
    if (isAddedForMeasuring) callPeer(*this, row::addComponent, {figure, 0});
    ws_ProcessPendingEvents(0);
    java::Ref rectangle = callPeer(*this, row::getControlExtent).object;
    if (isAddedForMeasuring && !attached) {
        callPeer(*this, row::removeComponent, {figure});
        ws_ProcessPendingEvents(0);
    }
    return rectangle;
}
