// Methods of classes, and their calls with host arrays.
#include <cstring>
#include <vector>

#include "platform/objects/dictionary/functions.h"
#include "platform/objects/dictionary/handle_methods.h"
#include "platform/objects/dictionary/handle_values.h"

QBMethodSignature::QBMethodSignature(const char* returnType) : returnType_(returnType ? returnType : "") {}
void QBMethodSignature::addArgument(QBDataType* type, bool repeating) { arguments_.push_back({type, "", repeating}); }
// The name is looked up when the argument type is requested, so the type need not exist yet when
// the signature is built.
void QBMethodSignature::addArgument(const char* typeName, bool repeating) {
    arguments_.push_back({nullptr, typeName, repeating});
}

QBDataType* QBMethodSignature::getArgumentType(int i) const {
    // There is no range check: i must be at least 0 and below the number of declared arguments.
    const Argument& argument = arguments_[size_t(i)];
    return argument.type ? argument.type : QBTypeRepository::getType(argument.typeName.c_str());
}

QBMethodInfo::~QBMethodInfo() = default;
void QBMethodInfo::setName(const char* name) { name_ = name; }
// Takes ownership of s. Signatures are tried in the order added, so put the more specific one
// first.
void QBMethodInfo::addSignature(QBMethodSignature* s) { signatures_.emplace_back(s); }

namespace {

// Owns the converted values and destroys them with their types, also after a conversion that
// stopped halfway or a method that threw.
class Arguments {  // values made for one call
public:
    Arguments() = default;
    Arguments(const Arguments&) = delete;
    Arguments& operator=(const Arguments&) = delete;
    ~Arguments() {
        for (size_t k = 0; k < values_.size(); ++k) qbdtDestroy(types_[k], values_[k]);
    }
    bool convert(const QBMethodSignature& s, int count, dqArray_tag** arrays) {
        const int declared = s.getArgumentCount();
        const bool open = declared > 0 && s.isRepeating(declared - 1);
        // A repeating last argument may be missing or occur many times. With 3 declared, 2 or more
        // are accepted; without repetition exactly 3.
        if (open ? count < declared - 1 : count != declared) return false;
        for (int k = 0; k < count; ++k) {
            // Surplus arguments take the last declared type: with 3 declared and 5 given, indices
            // 2, 3 and 4 all use type 2.
            QBDataType* const type = s.getArgumentType(std::min(k, declared - 1));
            if (!type) return false;
            try {
                values_.push_back(qbdtConvertFromZevra(type, arrays[k]));
            } catch (Exception* e) {
                // A failed conversion only means that this signature does not fit. The error ends
                // here, so it is deleted.
                delete e;
                return false;
            }
            // Added only after the conversion succeeded, so that both vectors keep the same length
            // for the destructor.
            types_.push_back(type);
        }
        return true;
    }
    void** values() { return values_.data(); }

private:
    std::vector<QBDataType*> types_;
    std::vector<void*> values_;
};

// Calls the method with the first signature that the arguments fit.
void callMethod(QBMethodInfo& method, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    for (const auto& signature : method.getSignatures()) {
        // New for each signature, so values from a failed attempt are destroyed before the next
        // one. Those that fit live until invoke returns.
        Arguments arguments;
        if (arguments.convert(*signature, nrhs, prhs))
            return method.invoke(signature.get(), nlhs, plhs, nrhs, arguments.values());
    }
    throw new GenericException("Method '" + std::string(method.getName()) + "' does not accept these arguments.");
}

// Of objects of several classes, the first one that has the method decides.
QBMethodInfo* classMethod(const dqArray_tag* value, const char* name) {
    // Null elements and objects without a class are passed over. An empty array has no class
    // method.
    for (int k = 0; k < dqCount(value); ++k) {
        QBInterface* const i = handleAt(value, k);
        QBMethodInfo* const method = i && i->getDatabaseClass() ? i->getDatabaseClass()->getMethod(name) : nullptr;
        if (method) return method;
    }
    return nullptr;
}

// Available on handle arrays whatever their class, even empty ones. A class method of the same
// name takes precedence.
constexpr struct {
    const char* name;
    dqGateway call;
} commonMethods[] = {{"get", getHandles}, {"set", setHandles}, {"find", findHandles}};

dqGateway commonMethod(const char* name) {
    for (const auto& method : commonMethods)
        if (std::strcmp(method.name, name) == 0) return method.call;
    return nullptr;
}

}  // namespace

bool qbValueHasMethod(const dqArray_tag* value, const char* name) {
    return isHandleArray(value) && (classMethod(value, name) || commonMethod(name));
}

// Returns false, with nothing called, if the first argument has no such method. That argument is
// also passed on, so signatures must declare the object first.
bool qbCallValueMethod(const char* name, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    if (nrhs < 1 || !qbValueHasMethod(prhs[0], name)) return false;
    try {
        if (QBMethodInfo* const method = classMethod(prhs[0], name))
            callMethod(*method, nlhs, plhs, nrhs, prhs);
        else
            commonMethod(name)(nlhs, plhs, nrhs, prhs);
    } catch (Exception*) {
        // Errors thrown as Exception pointers are turned into host errors; other kinds pass
        // through to the caller.
        dqThrowHostError();
    }
    return true;
}
