/*
 * Decides whether a get or set call stays with the library or goes to a method of the objects
 * themselves. Handle objects go straight to their method. A Java object becomes a plain number or
 * is converted by the host, and numeric handles are converted unless everything they name belongs
 * to the library alone. A call that finds no conversion or no method returns false, which leaves
 * it to the caller.
 */
#include "object_model/gateways/forwarded_calls.h"

#include <algorithm>
#include <cstring>
#include <memory>
#include <vector>

#include "bridges/dictionary_bridge.h"
#include "object_model/object_class.h"
#include "object_model/properties/class_property_map.h"
#include "platform/core/name_case.h"

namespace {

// The values are bits and are joined with |, so a call that touches both sorts gives 3, and 0
// means that nothing was recognised.
enum Owner { nobody = 0, library = 1, somebodyElse = 2 };

// Objects of one class behave alike, so only one of each class is examined.
struct Kind {
    QBClass* dictionaryClass;
    GObject_tag* example;
};

// Handles without a dictionary object or class are skipped. If that leaves no kinds, the
// classification can only be based on the names in the arguments.
std::vector<Kind> kindsOf(const dqArray_tag* handles) {
    std::vector<Kind> kinds;
    for (int i = 0; i < dqCount(handles); ++i) {
        QBInterface* object = qvHandleToQBInterface(dqReals(handles)[i]);
        QBClass* dictionaryClass = object ? object->getDatabaseClass() : nullptr;
        if (!dictionaryClass) continue;
        auto same = [dictionaryClass](const Kind& kind) { return kind.dictionaryClass == dictionaryClass; };
        if (std::none_of(kinds.begin(), kinds.end(), same))
            kinds.push_back({dictionaryClass, qv::graphicsObjectOf(object)});
    }
    return kinds;
}

// Both conditions count: a class derived from a library class but declared in another package is
// somebody else's.
bool isLibraryClass(const QBClass* c) {
    const QBApplication* package = c->getPackage();
    return package && std::strcmp(package->getName(), "qv") == 0 && qbdIsGObjectClass(c);
}

// A property found in the class is the library's only if it has a property record. One without a
// record was added by somebody else.
Owner ownerOfProperty(const Kind& kind, const char* name) {
    try {
        QBPropInfo* property = kind.dictionaryClass->getProperty(name);
        if (!property) return nobody;
        return qbdPropInfoRecord(property) ? library : somebodyElse;
    } catch (AmbiguousPropertyException* ambiguous) {
        delete ambiguous;
    }
    // The dictionary found the name ambiguous. For a builtin class the library's own property map
    // has the last word, and any match there, even an ambiguous one, leaves the name to the
    // library.
    if (kind.example && IsBuiltinGraphicsClass(kind.example->classId)) {
        PropertyRecord* record = nullptr;
        return qv::classMapLookup(*kind.example->propertyMap, name, &record) == qv::Match::none ? nobody : library;
    }
    propFindFailedError("Ambiguous", kind.dictionaryClass->getName(), name);
    return nobody;
}

// Walks the arguments as set reads them. A text or a cell of names is followed by its value, which
// the extra step of `i` skips, while a struct holds its own values and takes one place. For
// ("Color", "r", s) the names are "Color" and the fields of s; "r" is never taken for a name. With
// get the extra step just ends the loop.
std::vector<std::string> namesIn(int argCount, dqArray_tag** args) {
    std::vector<std::string> names;
    for (int i = 0; i < argCount; ++i) {
        if (dqIs(args[i], dqCHAR)) {
            names.push_back(qv::textOf(args[i++]));
        } else if (dqIs(args[i], dqSTRUCT)) {
            for (int k = 0; k < dqFieldCount(args[i]); ++k) names.push_back(dqFieldNameAt(args[i], k));
        } else if (dqIs(args[i], dqCELL)) {
            for (int k = 0; k < dqCount(args[i]); ++k)
                if (dqIs(dqCellAt(args[i], k), dqCHAR)) names.push_back(qv::textOf(dqCellAt(args[i], k)));
            ++i;
        }
    }
    return names;
}

// The object goes first, as the method expects. The second way of calling is tried only if the
// first reports that it did not make the call.
bool callMethod(const char* method, dqArray_tag* object, int nlhs, dqArray_tag** plhs, int argCount,
                dqArray_tag** args) {
    std::vector<dqArray_tag*> all{object};
    all.insert(all.end(), args, args + argCount);
    int count = static_cast<int>(all.size());
    return qbCallValueMethod(method, nlhs, plhs, count, all.data()) ||
           omCallMethod(method, nlhs, plhs, count, all.data());
}

// Converts the objects to dictionary handle objects. Returns null if the host declines the conversion.
dqArray_tag* convertedByHost(dqArray_tag* objects, const char* option) {
    // The option is counted in the call below only if it is given, so the null entry is never
    // passed on.
    dqArray_tag* inputs[] = {dqMakeText("handle"), objects, option ? dqMakeText(option) : nullptr};
    dqArray_tag* result = nullptr;
    return inCallFcnWithTrap(1, &result, option ? 3 : 2, inputs, "builtin") == 0 ? result : nullptr;
}

class SwitchOff {  // turns a feature switch off for a scope
public:
    // `entry_` has to be declared before `old_`, because members are initialised in that order and
    // `old_` reads through it. An unknown switch name gives a null entry, and the object then does
    // nothing.
    explicit SwitchOff(const char* name)
        : entry_(svFindFeatureEntry(name)), old_(entry_ ? std::exchange(entry_->value, 0) : 0) {}
    // Being a destructor, this also restores the switch when an exception leaves the scope.
    ~SwitchOff() {
        if (entry_) entry_->value = old_;
    }
    SwitchOff(const SwitchOff&) = delete;

private:
    svFeatureEntry* entry_;
    int old_;
};

// A Java object may stand for one of ours; then its number takes its place.
bool becomesNumber(dqArray_tag*& javaObject) {
    // The argument is a reference, so the caller's handle is replaced, but only once every test
    // has passed.
    if (!svIsFeatureEnabled("EnableJavaAsGObject")) return false;
    dqArray_tag* number = dqToFullDouble(javaObject);
    if (!number || dqCount(number) != 1 || dqFirstValue(number) == -1) return false;
    javaObject = number;
    return true;
}

// A set of a Java object's callbacks asks for the properties that stand for them.
const char* javaOption(const char* method, int argCount, dqArray_tag** args) {
    // Only the first name is looked at; a callback property later in the list does not bring in
    // the option.
    if (std::strcmp(method, "set") != 0 || argCount < 1) return nullptr;
    return foldName(qv::textOf(args[0])).find("callback") == std::string::npos ? nullptr : "callbackProperties";
}

}  // namespace

// The first letter may be of either case, but the rest must match exactly: "defaultLineColor"
// passes, "DEFAULTLineColor" does not. The bare word "Default" passes too.
bool isDefaultOrFactoryName(const char* name) {
    auto beginsWith = [name](const char* word) {
        return capitalLetter(*name) == *word && std::strncmp(name + 1, word + 1, std::strlen(word) - 1) == 0;
    };
    return *name && (beginsWith("Default") || beginsWith("Factory"));
}

int isQV1GetSetCall(dqArray_tag* handles, int argCount, dqArray_tag** args) {
    const std::vector<Kind> kinds = kindsOf(handles);
    int owners = nobody;
    // Without names the whole object is asked for, so the class alone decides.
    if (argCount == 0) {
        for (const Kind& kind : kinds) owners |= isLibraryClass(kind.dictionaryClass) ? library : somebodyElse;
        return owners;
    }
    // An object outside the library's class tree sets bit 1 whatever the names are.
    for (const Kind& kind : kinds)
        if (!qbdIsGObjectClass(kind.dictionaryClass)) owners |= somebodyElse;
    for (const std::string& name : namesIn(argCount, args)) {
        // Such a name is settled here without asking the classes.
        if (isDefaultOrFactoryName(name.c_str())) {
            owners |= library;
            continue;
        }
        for (const Kind& kind : kinds) owners |= ownerOfProperty(kind, name.c_str());
    }
    return owners;
}

bool qv::forwardCall(const char* method, dqArray_tag*& handles, int nlhs, dqArray_tag** plhs, int argCount,
                     dqArray_tag** args) {
    if (isHandleObject(handles) && dqHoldsNothing(handles)) return false;  // there is no class to ask
    // It is already a dictionary object and needs no conversion.
    if (dqIs(handles, dqOPAQUE)) return callMethod(method, handles, nlhs, plhs, argCount, args);

    dqArray_tag* objects = nullptr;
    if (dqIs(handles, dqJAVA)) {
        // `handles` now holds the graphics handle, and the caller goes on with that.
        if (becomesNumber(handles)) return false;
        objects = convertedByHost(handles, javaOption(method, argCount, args));
    } else if (dqReals(handles) && !dqHasSparseStore(handles) && isQV1GetSetCall(handles, argCount, args) != library) {
        // Reached for the results 0, 2 and 3. The switch stays off until the conversion has
        // returned, and is back on before the method runs.
        SwitchOff noWarnings("QV2EarlyWarnings");
        objects = convertedByHost(handles, nullptr);
    }
    // A failed conversion leaves `objects` null and so returns false, and the library then handles
    // the call and reports its errors.
    return objects && callMethod(method, objects, nlhs, plhs, argCount, args);
}
