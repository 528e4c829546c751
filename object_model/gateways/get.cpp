// The command get: get(h), get(h, name), get(h, {names}).
#include <cstring>
#include <vector>

#include "include/dictionary_objects.h"
#include "object_model/gateways/forwarded_calls.h"

namespace {

// Reading a property may run listeners, so every handle is looked up again before it is used.
GObject_tag* live(double handle, const char* errorId) {
    GObject_tag* object = qv::objectOfHandle(handle, HObject_class);
    // Each caller passes its own identifier, which tells at what point the handle was found dead:
    // on entry, before reading all properties, or before reading a named one.
    if (!object) dqErrorMsgIdAndTxt(errorId, "Invalid handle");
    return object;
}

// The whole list is checked before anything is read, so one bad handle stops the command before
// any listener can run.
std::vector<double> liveOnly(std::vector<double> handles) {
    for (double handle : handles) live(handle, "ZEVRA:get:BadHandle2");
    return handles;
}

std::vector<double> handlesOf(dqArray_tag* handleObjects) {
    GObject_tag** objects = MatrixToQBDGObjectArray(handleObjects);
    std::vector<double> handles;
    // A null entry becomes -1 instead of being dropped, so the list keeps its length and liveOnly
    // gets to judge it.
    for (int i = 0; i < dqCount(handleObjects); ++i) handles.push_back(objects[i] ? objects[i]->handle : -1);
    return handles;
}

std::vector<double> handlesIn(dqArray_tag* value) {
    if (qv::isHandleObject(value)) return liveOnly(handlesOf(value));
    dqArray_tag* full = dqToFullDouble(value);
    if (!full) dqErrorMsgIdAndTxt("ZEVRA:get:BadHandle1", "Invalid handle");
    // The numbers are copied, so the array can be released at once. It is released only if the
    // conversion made a new one; otherwise it is still the caller's argument.
    std::vector<double> handles(dqReals(full), dqReals(full) + dqCount(full));
    if (full != value) dqReleaseArray(full);
    return liveOnly(handles);
}

// A plain text is treated as a list of one. All names are checked before the first property is
// read. An empty cell gives an empty list, not an error.
std::vector<std::string> namesIn(const dqArray_tag* value) {
    const bool many = dqIs(value, dqCELL);
    std::vector<std::string> names;
    for (int i = 0; i < (many ? dqCount(value) : 1); ++i) {
        const dqArray_tag* name = many ? dqCellAt(value, i) : value;
        if (!dqIs(name, dqCHAR) || dqHoldsNothing(name))
            dqErrorMsgIdAndTxt("ZEVRA:get:BadPropertyName", "Invalid property name");
        names.push_back(qv::textOf(name));
    }
    return names;
}

dqArray_tag* emptyDouble() { return dqCreateDoubleMatrix(0, 0, 0); }

dqArray_tag* propertyOf(double handle, const std::string& name) {
    dqArray_tag* value = goGetPropertyAsArray(live(handle, "ZEVRA:get:BadHandle4"), name.c_str());
    // A null result becomes an empty matrix, so that outputs and cells get a real array.
    return value ? value : emptyDouble();
}

dqArray_tag* allPropertiesOf(double handle) {
    GObject_tag* object = live(handle, "ZEVRA:get:BadHandle3");
    return HO_GetProperty(object, nullptr);
}

// The order of the fields counts as well as their names.
bool haveSameFields(const dqArray_tag* a, const dqArray_tag* b) {
    if (dqFieldCount(a) != dqFieldCount(b)) return false;
    for (int k = 0; k < dqFieldCount(a); ++k)
        if (std::strcmp(dqFieldNameAt(a, k), dqFieldNameAt(b, k)) != 0) return false;
    return true;
}

// One row for each object.
dqArray_tag* allPropertiesOf(const std::vector<double>& handles) {
    // A single object gives its struct unchanged, without the comparison and the moving of values
    // below.
    if (handles.size() == 1) return allPropertiesOf(handles[0]);
    dqArray_tag* all = dqMakeStruct(static_cast<int>(handles.size()), 1, 0, nullptr);
    for (size_t i = 0; i < handles.size(); ++i) {
        dqArray_tag* one = allPropertiesOf(handles[i]);
        // The result starts without fields and takes those of the first object; the test of `i`
        // stops this loop at once for later rows. Every later object must then have the same
        // fields.
        for (int k = 0; i == 0 && k < dqFieldCount(one); ++k) dqNewField(all, dqFieldNameAt(one, k));
        if (!haveSameFields(all, one))
            dqErrorMsgIdAndTxt("ZEVRA:get:ObjectsMustBeSameType", "Objects must all be of same type");
        for (int k = 0; k < dqFieldCount(one); ++k) {
            const char* name = dqFieldNameAt(one, k);
            // The value is moved, not copied: it leaves `one` before `one` is released below. A
            // field without a value is left unset.
            if (dqArray_tag* value = dqTakeField(one, 0, name)) dqPutInField(all, static_cast<int>(i), name, value);
        }
        dqReleaseArray(one);
    }
    return all;
}

void printListing(const std::vector<double>& handles) {
    if (handles.size() > 1)
        dqErrorMsgIdAndTxt("ZEVRA:get:VectorNotAllowed",
                           "Vector of handles not permitted for get(H) with no left hand side");
    // There is at least one handle here, because getProperties returns early for an empty list.
    GObject_tag* object = live(handles[0], "ZEVRA:get:BadHandle3");
    HO_GetListing(object);
}

dqArray_tag* namedProperties(const std::vector<double>& handles, const dqArray_tag* which) {
    const std::vector<std::string> names = namesIn(which);
    // Only one object with a plain text name gives the bare value. A cell of names, even of one
    // name, or several objects give a cell array with a row per object and a column per name.
    if (!dqIs(which, dqCELL) && handles.size() == 1) return propertyOf(handles[0], names[0]);
    const size_t rows = handles.size();
    dqArray_tag* values = dqCreateCellMatrix(static_cast<int>(rows), static_cast<int>(names.size()));
    // Cells are stored column by column. With 3 objects and 2 names, the second object's second
    // property has i = 1 and k = 1 and goes to index 1 + 1 * 3 = 4.
    for (size_t i = 0; i < rows; ++i)
        for (size_t k = 0; k < names.size(); ++k)
            dqPutInCell(values, static_cast<int>(i + k * rows), propertyOf(handles[i], names[k]));
    return values;
}

}  // namespace

void qvGet(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qv::checkArgumentCounts({.minInputs = 1, .maxInputs = 2}, nlhs, nrhs);
    // A local copy of the pointer, since forwardCall may replace it with a number. The host's
    // argument list stays as it was.
    dqArray_tag* handles = prhs[0];
    if (!qv::forwardCall("get", handles, nlhs, plhs, nrhs - 1, prhs + 1))
        qv::getProperties(handles, nlhs, plhs, nrhs - 1, prhs + 1);
}

void qv::getProperties(dqArray_tag* handles, int nlhs, dqArray_tag** plhs, int argCount, dqArray_tag** args) {
    // The handles are not counted among these arguments, so the limit of 1 leaves room for the
    // names only.
    runGateway({.maxInputs = 1}, nlhs, argCount, [&] {
        const dqArray_tag* const names = argCount > 0 ? args[0] : nullptr;
        // No objects is not an error. The result is an empty cell for a cell of names and an empty
        // matrix otherwise, and the names are not checked.
        if (dqHoldsNothing(handles)) {
            plhs[0] = names && dqIs(names, dqCELL) ? dqCreateCellMatrix(0, 0) : emptyDouble();
            return;
        }
        const std::vector<double> objects = handlesIn(handles);
        // A named value is stored even if no output was asked for. Without names, the number of
        // outputs decides between returning a struct and printing the listing.
        if (names)
            plhs[0] = namedProperties(objects, names);
        else if (nlhs > 0)
            plhs[0] = allPropertiesOf(objects);
        else
            printListing(objects);
    });
}
