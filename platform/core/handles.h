// Handles: the doubles by which scripts name graphics objects.
//
// Figures have the integers from 1, the root 0. Every other object gets a handle that is never an integer and
// never given out twice in a process; code that reads saved data relies on this to distinguish handles from ordinary
// numbers.
#pragma once

double new_handle(void* object);         // new non-integer handle
double new_figure_handle(void* object);  // smallest free integer from 1
// False when the handle is taken or negative; the root takes 0.
bool assign_figure_handle(void* object, int handle);
void destroy_handle(double handle);     // unknown handles are ignored
void* handle2pointer(double handle);    // null for a destroyed handle
bool is_handle_integer(double handle);  // finite, integral, 0 or more
int get_max_integer_handle();

// Private tables of the same kind for other modules. They do not own the records.
struct HandleTable_tag;
HandleTable_tag* newHandleTable();  // null when memory is short
void destroyHandleTable(HandleTable_tag* table);
// Replaces an existing binding; false for NaN.
bool bind_handle_in_table(HandleTable_tag* table, double handle, void* record);
void* handle2pointer_in_table(HandleTable_tag* table, double handle);  // null when absent
void unbind_handle_in_table(HandleTable_tag* table, double handle);
