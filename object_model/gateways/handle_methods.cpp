// get and set as methods of handle objects. The commands call the methods of an object's class, which may have its own;
// those of graphics objects lead back to what the commands do with numbers.
#include <vector>

#include "object_model/gateways/gateways.h"
#include "platform/objects/dictionary.h"

namespace {

class CommandMethod final : public QBMethodInfo {
public:
    using Command = void(dqArray_tag* handles, int nlhs, dqArray_tag** plhs, int argCount, dqArray_tag** args);

    CommandMethod(const char* name, Command* command) : command_(command) {
        setName(name);
        auto* anything = new QBMethodSignature;
        anything->addArgument("dqArray", true);
        addSignature(anything);
    }
    void invoke(QBMethodSignature*, int& nlhs, dqArray_tag** plhs, int count, void** values) override {
        std::vector<dqArray_tag*> arguments;
        for (int i = 0; i < count; ++i) arguments.push_back(static_cast<dqArray_tag*>(values[i]));
        command_(arguments[0], nlhs, plhs, count - 1, arguments.data() + 1);
    }

private:
    Command* command_;
};

}  // namespace

void qv::addGetAndSet(QBClass& graphicsClass) {
    graphicsClass.addMethod(new CommandMethod("get", getProperties));
    graphicsClass.addMethod(new CommandMethod("set", setProperties));
}
