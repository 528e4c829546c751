/*
 * Keeps a Java table peer in step with a native table object. Rendering creates the peer through
 * createPeerView or, if there is one, updates its position and attaches it to its parent. A new
 * peer gets its properties in one packed call, and later changes arrive through a hook for each
 * property. The flag attached records whether the peer has been added to its parent, and
 * peerForExtent allows a peer to exist just for measuring. Work that processes events has to look
 * up the table again afterwards, as it may be gone.
 */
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

constexpr char peerClass[] = "com/tavrin/qv/peer/ui/UITablePeer";
java::Constructor create(peerClass, "(Ljava/lang/Object;)V");

namespace peer {
java::Method addComponent(peerClass, "addComponent", "(Lcom/tavrin/qv/peer/UIComponentParent;I)V");
java::Method dataChanged(peerClass, "dataChanged", "(II)V");
java::Method updateCellAt(peerClass, "updateCellAt", "(II)V");
java::Method removeComponent(peerClass, "removeComponent", "(Lcom/tavrin/qv/peer/UIComponentParent;)V");
// Takes an array of colours, while the foreground below is a single Color.
java::Method setBackgroundColor(peerClass, "setBackgroundColor", "([Lcom/tavrin/qv/types/QVColor;)V");
java::Method setForegroundColor(peerClass, "setForegroundColor", "(Ljava/awt/Color;)V");
java::Method setPosition(peerClass, "setPosition", "(DDDD)V");
java::Method setRowStriping(peerClass, "setRowStriping", "(Z)V");
java::Method setVisible(peerClass, "setVisible", "(Z)V");
java::Method setEnable(peerClass, "setEnable", "(I)V");
java::Method setFont(peerClass, "setFont", "(Ljava/lang/String;DII)V");
java::Method setColumnName(peerClass, "setColumnName", "([Ljava/lang/Object;)V");
java::Method setColumnEditable(peerClass, "setColumnEditable", "([Z)V");
java::Method setColumnFormat(peerClass, "setColumnFormat", "([Ljava/lang/Object;)V");
java::Method setColumnWidth(peerClass, "setColumnWidth", "([Ljava/lang/Object;)V");
java::Method setRearrangeableColumns(peerClass, "setRearrangeableColumns", "(Z)V");
java::Method setRowName(peerClass, "setRowName", "([Ljava/lang/Object;)V");
java::Method setTooltip(peerClass, "setTooltip", "(Ljava/lang/String;)V");
java::Method getControlExtent(peerClass, "getControlExtent", "()Lcom/tavrin/qv/types/QVRectangle;");
java::Method requestFocus(peerClass, "requestFocus", "()V");
// The arrays are numbers, texts, background colours, editable flags, column widths and column
// formats. The four ints are the data's rows and columns, then the counts of row names and column
// names.
java::Method initializePeerProperty(
    peerClass, "initializePeerProperty",
    "([D[Ljava/lang/String;[Lcom/tavrin/qv/types/QVColor;[Z[Ljava/lang/Object;[Ljava/lang/Object;IIII)V");
}  // namespace peer

// A container without a peer cannot hide the table, so the table's own peer has to be hidden.
bool isInHiddenContainer(GObject_tag* table) {
    // With a parent peer the answer is false even while the parent is hidden, since hiding that
    // peer covers the table.
    return !isVisibleUpToFigure(ggo_parent(table)) && !javaPeerOf(ggo_parent(table));
}

java::Ref backgroundsOf(const Table& table) { return javaFormOf<NColorPtrJavaConversion>(table.backgroundColor.get()); }

java::Ref editableColumnsOf(const Table& table) {
    const dqArray_tag* flags = table.columnEditable.get();
    // No flags give null instead of an empty array. The elements are read as one byte each, so the
    // property has to hold logicals.
    if (dqHoldsNothing(flags)) return {};
    return java::Ref(xzjCreateBooleanArray(dqCount(flags), static_cast<const uint8_t*>(dqElements(flags))));
}

java::Ref javaObjectOf(GObject_tag* table) {
    try {
        return java::Ref(QBInterfaceType::getType()->getJavaConversion()->toJava(table->qbi));
    } catch (Exception* failure) {
        // Nothing is returned after this call, so it must leave by raising the error.
        qv::raiseAsHostError(failure, "ZEVRA:qv:uitable:CannotMakeJobject");
    }
}

const qv::DisplayManagerEntry entry(qv::Toolkit::java, &UITABLE_object, qv::newManager<UITableJavaDisplayManager>);

}  // namespace

// Guards the hooks that read the table's properties. Null stands for a missing peer as well as a
// missing object, so no arguments are converted when nobody would receive them.
Table* UITableJavaDisplayManager::shownTable() const {
    return getPeer() && getObject() ? &qv::ui::tableOf(getObject()) : nullptr;
}

// The life of the peer

void UITableJavaDisplayManager::render(DisplayManager* parent) {
    // The exchange attaches the listeners on the first render alone. visibleChanged later reads
    // the flag as a sign that the table has been rendered before.
    if (!std::exchange(listenersInstalled, true)) attachToObject(static_cast<DisplayManager*>(this));
    if (!getPeer()) return createPeerView(parent);
    // False leaves out the packed call: an existing peer got its properties when it was new, and
    // the hooks have sent the changes since.
    updatePeer(false);
    attachPeer(parent);
}

void UITableJavaDisplayManager::unrender(DisplayManager* parent) {
    if (getPeer()) destroyPeerView(parent);
}

bool UITableJavaDisplayManager::canCreatePeer(DisplayManager*) {
    // The flag lets a table that otherwise may not have a peer get one for measuring.
    return getObject() && (peerForExtent || mayHavePeer(getObject()));
}

bool UITableJavaDisplayManager::shouldAttachPeer(DisplayManager*) {
    // Where goUsesQV2 is false for the figure, the peer is attached even if invisible. Otherwise
    // the table and what contains it must be visible.
    return getObject() && (!goUsesQV2(get_parent_figure(getObject())) || isVisibleUpToFigure(getObject()));
}

xzjObject* UITableJavaDisplayManager::createPeer(DisplayManager*) {
    const java::Ref table = javaObjectOf(getObject());
    // A new peer has no parent yet and has received nothing, so the state kept for the former one
    // is dropped.
    attached = false;
    sentPart.forget();
    // Gives up the reference to the caller, as the temporary would otherwise release the peer on
    // return.
    return create({table}).release();
}

void UITableJavaDisplayManager::attachPeer(DisplayManager* parent) {
    // Makes repeated calls harmless, since each render that finds a peer comes through here.
    if (attached || !getPeer() || !shouldAttachPeer(parent)) return;
    addToParentPeer(*this, peer::addComponent, getObject());
    attached = true;
}

void UITableJavaDisplayManager::detachPeer(DisplayManager*) {
    if (getObject()) callPeer(*this, peer::removeComponent, {parentPeerOf(getObject())});
}

// The new peer is attached by the next render.
void UITableJavaDisplayManager::recreatePeer() {
    if (!shownTable()) return;
    const Use use(this);
    destroyPeerView(nullptr);
    // The peer has to be set before updatePeer, which reaches it through getPeer.
    setPeer(createPeer(nullptr));
    updatePeer(true);
    if (getPeer()) addEventListeners();
}

void UITableJavaDisplayManager::updatePeer(bool initial) {
    // Runs for a new peer too, although initializePeer packs the position again, because sentPart
    // is sent here and not there.
    updatePosition();
    if (initial) initializePeer();
}

void UITableJavaDisplayManager::initializePeer() {
    Table* table = shownTable();
    if (!table) return;
    PackedProperties packed;
    // The order is fixed by the Java reader. The position goes in as 4 and its four values, then
    // visibility as 1 and a 0 or 1.
    packed.add(positionForPeer(*this)).add(table->visible && !isInHiddenContainer(table)).add(int(table->enable));
    packed.addColor(table->foregroundColor.get()).addFont(*uitableGetFont(table), sentFont.note(table));
    packed.add(table->rowStriping).add(table->rearrangeableColumns);
    // The font's family is already the first text, so two columns and three rows with names give
    // seven texts: family, tooltip, two column names, three row names. The counts at the end of
    // the call come the other way round, rows (3) before columns (2).
    packed.addText(table->tooltip.get()).addTexts(table->columnName).addTexts(table->rowName);

    // The converters are named locals because the arrays they return live only as long as they do.
    // A width that is not a cell array is passed as null.
    JavaObjectArrayConverter widths(dqIs(table->columnWidth.get(), dqCELL) ? table->columnWidth.get() : nullptr);
    JavaObjectArrayConverter formats(table->columnFormat.get());
    const dqArray_tag* data = table->data.get();
    callPeer(*this, peer::initializePeerProperty,
             {packed.doubles(), packed.strings(), backgroundsOf(*table), editableColumnsOf(*table), widths.getArray(),
              formats.getArray(), dqRows(data), dqGetN(data), table->rowName.getCount(), table->columnName.getCount()});
}

// Properties

void UITableJavaDisplayManager::updatePosition() {
    if (!shownTable()) return;
    sendPosition(*this, peer::setPosition, positionForPeer(*this));
    sentPart.send(*this, *this);
}

void UITableJavaDisplayManager::updateFont() {
    if (Table* table = shownTable()) sentFont.send(*this, peer::setFont, table);
}

// Showing a table without a peer asks for a redraw and, if it has been rendered before, creates
// the peer at once. Showing one with an unattached peer asks for the redraw and also sends the
// flag. Hiding one without a peer does nothing.
void UITableJavaDisplayManager::visibleChanged(int on) {
    if (!getObject()) return;
    if (on && (!getPeer() || !attached)) GO_InvalObject(getObject());  // the redraw renders it, which attaches it
    if (Table* table = shownTable())
        callPeer(*this, peer::setVisible, {on && !isInHiddenContainer(table)});
    else if (on && listenersInstalled)
        createPeerView(nullptr);
}

void UITableJavaDisplayManager::foregroundColorChanged() {
    if (Table* table = shownTable())
        callPeer(*this, peer::setForegroundColor, {awtColor(table->foregroundColor.get())});
}

void UITableJavaDisplayManager::backgroundColorChanged() {
    if (Table* table = shownTable()) callPeer(*this, peer::setBackgroundColor, {backgroundsOf(*table)});
}

// Needs no table, as the value comes with the call and callPeer does nothing without a peer. The
// comparison makes a boolean for the signature's Z.
void UITableJavaDisplayManager::rowStripingChanged(int on) { callPeer(*this, peer::setRowStriping, {on != 0}); }

void UITableJavaDisplayManager::rearrangeableColumnsChanged(int on) {
    callPeer(*this, peer::setRearrangeableColumns, {on != 0});
}

// Passed on as a number and not reduced to a boolean, as the peer's method takes an int.
void UITableJavaDisplayManager::enableChanged(int code) { callPeer(*this, peer::setEnable, {code}); }

void UITableJavaDisplayManager::columnNameChanged() {
    if (Table* table = shownTable()) callPeer(*this, peer::setColumnName, {stringsOf(table->columnName)});
}

void UITableJavaDisplayManager::rowNameChanged() {
    if (Table* table = shownTable()) callPeer(*this, peer::setRowName, {stringsOf(table->rowName)});
}

void UITableJavaDisplayManager::tooltipStringChanged() {
    if (Table* table = shownTable())
        callPeer(*this, peer::setTooltip, {javaFormOf<StringJavaConversion>(table->tooltip.get())});
}

void UITableJavaDisplayManager::columnEditableChanged() {
    if (Table* table = shownTable()) callPeer(*this, peer::setColumnEditable, {editableColumnsOf(*table)});
}

void UITableJavaDisplayManager::columnFormatChanged() {
    // The temporary converter lives until the end of the whole statement, so its array is still
    // valid during the call.
    if (Table* table = shownTable())
        callPeer(*this, peer::setColumnFormat, {JavaObjectArrayConverter(table->columnFormat.get()).getArray()});
}

void UITableJavaDisplayManager::columnWidthChanged() {
    Table* table = shownTable();
    if (!table) return;
    const dqArray_tag* widths = table->columnWidth.get();
    // A text is wrapped in a 1-by-1 cell and reaches Java as an Object[] with one String. Given to
    // the converter directly, a text of four characters would become four nulls. Anything that is
    // neither text nor cell array is sent as null.
    const ArrayPtr inCell(dqIs(widths, dqCHAR) ? dqCreateCellMatrix(1, 1) : nullptr);
    if (inCell) dqSetCopyInCell(inCell.get(), 0, widths);
    JavaObjectArrayConverter converter(dqIs(widths, dqCELL) ? widths : inCell.get());
    callPeer(*this, peer::setColumnWidth, {converter.getArray()});
}

void UITableJavaDisplayManager::dataChanged() {
    // Sends the new size alone, not the values.
    if (Table* table = shownTable())
        callPeer(*this, peer::dataChanged, {dqRows(table->data.get()), dqGetN(table->data.get())});
}

void UITableJavaDisplayManager::updateCellAt(int cellRow, int column) {
    callPeer(*this, peer::updateCellAt, {cellRow, column});
}

// Requests

int UITableJavaDisplayManager::getSelectionType() { return SELECT_NORMAL; }

void UITableJavaDisplayManager::requestFocus() { callPeer(*this, peer::requestFocus); }

void UITableJavaDisplayManager::getPrintImage(int, dqArray_tag** plhs) {
    if (Table* table = shownTable()) printPeer(*this, table, plhs);
}

void UITableJavaDisplayManager::extentQueried() {
    if (!getPeer()) {
        // Set before createPeerView, so that canCreatePeer agrees even for a table that may not
        // have a peer otherwise.
        peerForExtent = true;
        createPeerView(nullptr);
    }
    const java::Ref rectangle = measure();
    // Asks for the object again, because measuring processes events that may have deleted it.
    if (getObject()) storeExtent(getObject(), rectangle.get());
}

// The events that are handled meanwhile may delete the table, or show it.
java::Ref UITableJavaDisplayManager::measure() {
    if (!shownTable()) return {};
    // Holds its own reference to the figure's peer, so the removal below addresses the same parent
    // even if the table is gone by then.
    const java::Ref figure = java::Ref::share(getContainerJavaPeer(get_parent_figure(getObject())));
    // A peer that is unattached and should stay so is put into the figure for the measurement. The
    // decision is kept, since the events below can change what it rests on.
    const bool isAddedForMeasuring = !attached && !shouldAttachPeer(nullptr);
    if (isAddedForMeasuring) callPeer(*this, peer::addComponent, {figure, 0});
    ws_ProcessPendingEvents(0);
    java::Ref rectangle = callPeer(*this, peer::getControlExtent).object;
    // If the events attached the table properly in the meantime, removing it now would take a
    // shown table off the screen.
    if (isAddedForMeasuring && !attached) {
        callPeer(*this, peer::removeComponent, {figure});
        ws_ProcessPendingEvents(0);
    }
    return rectangle;
}
