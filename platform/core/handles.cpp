// Tables from handles to records.
#include "platform/core/handles.h"

#include <bit>
#include <climits>
#include <cmath>
#include <new>

#include "platform/core/flat_map.h"

struct HandleTable_tag {
    core::FlatMap<void*> records;
};

namespace {

struct ProcessTable : HandleTable_tag {
    uint64_t madeHandles = 0;
    int lowestFreeFigure = 1;  // all integers below it are in use
};

ProcessTable& processTable() {
    static ProcessTable& table = *new ProcessTable;
    return table;
}

// Adding 0.0 turns -0 into 0. Callers exclude NaN, so the result is never the map's noKey.
uint64_t keyOf(double handle) { return std::bit_cast<uint64_t>(handle + 0.0); }

// Odd, so that the handle is never an integer; mixed, so that it is unlikely to equal a user's number.
uint32_t fractionOf(uint64_t count) {
    count = (count + 1) * 0x9E3779B97F4A7C15u;
    return uint32_t(count >> 44) | 1;
}

}  // namespace

double new_handle(void* object) {
    ProcessTable& table = processTable();
    const uint64_t count = ++table.madeHandles;
    const double handle = double(count) + fractionOf(count) * 0x1p-20;
    table.records.set(keyOf(handle), object);
    return handle;
}

double new_figure_handle(void* object) {
    ProcessTable& table = processTable();
    while (table.records.find(keyOf(table.lowestFreeFigure))) ++table.lowestFreeFigure;
    table.records.set(keyOf(table.lowestFreeFigure), object);
    return table.lowestFreeFigure++;
}

bool assign_figure_handle(void* object, int handle) {
    ProcessTable& table = processTable();
    if (handle < 0 || table.records.find(keyOf(handle))) return false;
    table.records.set(keyOf(handle), object);
    return true;
}

void destroy_handle(double handle) {
    ProcessTable& table = processTable();
    if (std::isnan(handle) || !table.records.erase(keyOf(handle))) return;
    if (handle >= 1 && handle < table.lowestFreeFigure && is_handle_integer(handle))
        table.lowestFreeFigure = int(handle);
}

void* handle2pointer(double handle) { return handle2pointer_in_table(&processTable(), handle); }

bool is_handle_integer(double handle) { return std::isfinite(handle) && handle >= 0 && std::trunc(handle) == handle; }

int get_max_integer_handle() { return INT_MAX; }

HandleTable_tag* newHandleTable() { return new (std::nothrow) HandleTable_tag; }
void destroyHandleTable(HandleTable_tag* table) { delete table; }

bool bind_handle_in_table(HandleTable_tag* table, double handle, void* record) {
    if (!table || std::isnan(handle)) return false;
    table->records.set(keyOf(handle), record);
    return true;
}

void* handle2pointer_in_table(HandleTable_tag* table, double handle) {
    if (!table || std::isnan(handle)) return nullptr;
    void** record = table->records.find(keyOf(handle));
    return record ? *record : nullptr;
}

void unbind_handle_in_table(HandleTable_tag* table, double handle) {
    if (table && !std::isnan(handle)) table->records.erase(keyOf(handle));
}
