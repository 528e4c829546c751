// The commands on objects of every kind, and the property settings that they share with the creation commands.
#pragma once

#include <functional>
#include <string>
#include <utility>

#include "include/gateways.h"
#include "include/property_access.h"
#include "object_model/graphics_object.h"

void deleteBuiltin(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
void resetBuiltin(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
GObject_tag* goCopyObjectTree(GObject_tag* source, GObject_tag* newParent);  // includes Serializable descendants

dqArray_tag* goGetPropertyAsArray(GObject_tag*, const char* name);  // null name: all properties

// Counts the settings in the longest tail of the arguments that holds nothing else.
int countPropertySettings(int n, dqArray_tag** args, int* tailLength, dqArray_tag*** tail);
int parsePropertyValueArgs(GObject_tag** objects, int objectCount, dqArray_tag** args, int argCount,
                           PropertyRef*** refs, dqArray_tag*** values);
void goSetOnObjects(GObject_tag** objects, int objectCount, PropertyRef** refs, dqArray_tag** values, int count);
bool isDefaultOrFactoryName(const char*);

namespace qv {
// The boundary between the host and a command: checks the argument counts, holds
// interrupts off, and turns the library's own exceptions into host errors.
struct ArgumentCounts {
    int minOutputs = 0, maxOutputs = 1, minInputs = 0, maxInputs = 1 << 30;
};
void runGateway(const ArgumentCounts&, int nlhs, int nrhs, const std::function<void()>& body);
void checkArgumentCounts(const ArgumentCounts&, int nlhs, int nrhs);
// The same for a command that makes objects of a class. An error on its arguments gets advice if a value is missing.
void runCreationGateway(int classId, const ArgumentCounts&, int nlhs, int nrhs, dqArray_tag** prhs,
                        const std::function<void()>& body);

// The commands get and set for objects of this library, whether they are numbers or handle objects.
void getProperties(dqArray_tag* handles, int nlhs, dqArray_tag** plhs, int argCount, dqArray_tag** args);
void setProperties(dqArray_tag* handles, int nlhs, dqArray_tag** plhs, int argCount, dqArray_tag** args);
void addGetAndSet(QBClass&);  // the same two as methods of a dictionary class

std::string textOf(const dqArray_tag*);                   // "" for an array that is not text
bool isHandleObject(const dqArray_tag*);                  // a handle object of the dictionary
GObject_tag* objectOfHandle(double handle, int classId);  // null for a dead handle and for one of another class
// Before figures and axes are copied or saved: moves what the next drawing would move. Listeners may delete objects.
void settleLayouts(const dqArray_tag* handles);

// A parsed list of settings: the same number of name-value pairs for each object, stored object by object.
class PropertySettings {
public:
    PropertySettings(GObject_tag** objects, int objectCount, int argCount, dqArray_tag** args)
        : objectCount_(objectCount),
          count_(parsePropertyValueArgs(objects, objectCount, args, argCount, &refs_, &values_)),
          entries_(objectCount * count_) {}
    ~PropertySettings();
    PropertySettings(const PropertySettings&) = delete;
    void applyTo(GObject_tag** objects) { goSetOnObjects(objects, objectCount_, refs_, values_, count_); }

protected:
    static bool names(const PropertyRef* ref, const char* property);  // the property itself, not its default
    int objectCount_;
    PropertyRef** refs_ = nullptr;
    dqArray_tag** values_ = nullptr;
    int count_;  // settings per object

private:
    int entries_;
};

// Looks a property name up on an object and owns the resulting reference.
class FoundProperty {
public:
    FoundProperty(GObject_tag* object, const char* name) { exists_ = HO_FindProperty(object, name, &ref_); }
    ~FoundProperty() {
        if (ref_) propRefFree(ref_);
    }
    FoundProperty(const FoundProperty&) = delete;
    PropertyRef* get() const { return ref_; }  // null for an unknown name; valid for "DefaultLine", too
    bool isProperty() const { return exists_ && ref_; }
    PropertyRef* release() { return std::exchange(ref_, nullptr); }

private:
    PropertyRef* ref_ = nullptr;
    bool exists_;
};
}  // namespace qv
