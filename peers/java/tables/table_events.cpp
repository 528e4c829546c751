// The events of a table's peer. Each gets a record of its own, because a callback may handle further events.
#include "peers/java/peer_event.h"
#include "peers/java/tables/table_display_manager.h"
#include "platform/java/array_elements.h"
#include "platform/window/events/events.h"

using namespace qv::javaPeers::peerEvent;

namespace {

// JavaViewContainer is a virtual base of the manager, so static_cast cannot go down from it. The
// reference form throws std::bad_cast for a view of another kind instead of giving null.
UITableJavaDisplayManager& managerOf(JavaViewContainer& view) { return dynamic_cast<UITableJavaDisplayManager&>(view); }

// Returns false without a value, and for one of another class.
bool describeEdit(UI_EventRecord& edit, xzjObject* javaEvent) {
    static java::Class doubles("java/lang/Double"), booleans("java/lang/Boolean"), strings("java/lang/String");
    static java::Method doubleValue("java/lang/Double", "doubleValue", "()D");
    static java::Method booleanValue("java/lang/Boolean", "booleanValue", "()Z");
    const int row = getRow(javaEvent).toInt(), column = getColumn(javaEvent).toInt();
    // Keeps the Ref in scope for as long as value, the bare pointer taken from it, is used below.
    const java::Ref found = getValue(javaEvent).object;
    xzjObject* value = found.get();
    if (doubles.has(value))
        edit.initializeCellEditNumeric(row, column, doubleValue(value).real);
    else if (booleans.has(value))
        edit.initializeCellEditBoolean(row, column, booleanValue(value).toBool());
    else if (strings.has(value))
        edit.initializeCellEditString(row, column, java::textOf(value).c_str());
    else
        return false;
    // Only here has the record been initialized, so callers use it only after a true result.
    return true;
}

}  // namespace

JavaEventMap UITableJavaDisplayManager::getEventMap() {
    return {{"UicontrolKey", onKey}, {"UITableCellEditAction", onCellEdit}, {"SelectionChanged", onSelectionChanged}};
}

// Stores the edit before the key's own callbacks run, so that onCellEdit finds it when the edit
// event follows. A key event without a usable value goes straight on to keyEvent and leaves
// storedEdit as it was.
void UITableJavaDisplayManager::onKey(JavaViewContainer& view, xzjObject* javaEvent) {
    const qv::ObjectRef table(managerOf(view).getObject());
    UI_EventRecord confirmed;
    if (table && describeEdit(confirmed, javaEvent)) {
        ArrayPtr stored = storeCellEdit(table.get(), &confirmed);
        // Storing the edit can delete the table, so the reference is tested again before the
        // manager is used.
        if (!table) return;
        dqSetArrayScope(stored.get(), 0);  // it outlives this event
        managerOf(view).storedEdit = std::move(stored);
    }
    managerOf(view).keyEvent(javaEvent);
}

void UITableJavaDisplayManager::keyEvent(void* javaEvent) {
    qv::javaPeers::fireKeyEvent(*this, static_cast<xzjObject*>(javaEvent), [this](auto event, UI_EventRecord* key) {
        // Reads and tests the object at the moment of firing instead of capturing it once, because
        // a callback may delete the table.
        if (goIsLiveObject(getObject())) fireUitableCallback(getObject(), event, key);
    });
}

void UITableJavaDisplayManager::onCellEdit(JavaViewContainer& view, xzjObject* javaEvent) {
    GObject_tag* table = managerOf(view).getObject();
    if (!goIsLiveObject(table)) return;
    UI_EventRecord edit;
    // The stored edit is taken out whatever the event's state says, so it cannot be reported again
    // with a later edit. When it is not used, the edit is described from the event itself.
    if (ArrayPtr stored = std::move(managerOf(view).storedEdit); stored && getState(javaEvent).toBool())
        qv::ui::queueComponentCallback(table, "CellEditCallback", std::move(stored));
    else if (describeEdit(edit, javaEvent))
        fireCellEditCallback(table, &edit);
}

void UITableJavaDisplayManager::onSelectionChanged(JavaViewContainer& view, xzjObject* javaEvent) {
    GObject_tag* table = managerOf(view).getObject();
    if (!goIsLiveObject(table)) return;
    const std::vector<int> fromZero =
        java::intsIn(getSelectedIndicesArray(javaEvent).object.get()).value_or(std::vector<int>());
    const ArrayPtr indices(dqCreateNumericMatrix(getSelectedIndicesCount(javaEvent).toInt(), 2, dqDOUBLE, 0));
    // Copies no more than either side holds, so an index array that disagrees with the count
    // cannot overrun the matrix. An array that could not be read counts as empty.
    const size_t count = std::min<size_t>(fromZero.size(), dqCount(indices.get()));
    // Java counts from zero and the callback from one: with a count of 2, {0, 3, 1, 1} is stored
    // as {1, 4, 2, 2}.
    std::transform(fromZero.begin(), fromZero.begin() + count, dqEditReals(indices.get()),
                   [](int index) { return index + 1.0; });

    UI_EventRecord selection;
    selection.initializeCellSelection(indices.get());
    selection.setTarget(managerOf(view).getPeer());
    fireUitableCallback(table, ComponentEvent::cellSelection, &selection);
}
