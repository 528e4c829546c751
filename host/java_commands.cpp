// Commands that make Java values, and the switch between Java frames and native figures.
#include <cmath>

#include "host/host.h"
#include "platform/java/array_elements.h"
#include "platform/java/host_values.h"

namespace program {
namespace {

// jnew(class, arguments...) calls the public constructor that the values fit.
void jnewCommand(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    static java::Class objects("java/lang/Object");
    static java::StaticMethod create("com/tavrin/qv/util/Construction", "create",
                                     "(Ljava/lang/String;[Ljava/lang/Object;)Ljava/lang/Object;");
    if (nrhs < 1) dqErrMsg(StandardError::notEnoughInputs);
    if (nlhs > 1) dqErrMsg(StandardError::tooManyOutputs);
    if (!dqIs(prhs[0], dqCHAR)) dqErrorMsgIdAndTxt("ZEVRA:jnew:BadClassName", "The name of a Java class is expected.");
    xzjInit();
    const auto valueAt = [prhs](int i) { return java::Ref(javaConvertZevraToClosestJavaObject(prhs[i + 1])); };
    java::Ref made = java::checked([&] {
        return create({text(prhs[0]), java::makeObjectArray(objects, nrhs - 1, valueAt)}).object;
    });
    utInterruptState::ThrowUserInterruptIfEnabled();
    if (!made) dqErrorMsgIdAndTxt("ZEVRA:Java:Exception", "A component cannot be made: the display was lost.");
    plhs[0] = jObject2qJava(made.release());
}

// feature('JavaFrames'[, on]) applies to the figures that are created afterwards.
void javaFramesFeature(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    if (nrhs > 1) dqErrMsg(StandardError::tooManyInputs);
    if (nrhs == 0 || nlhs > 0) plhs[0] = dqMakeDouble(svJavaUseAWT());
    if (nrhs == 0) return;
    const double on = dqFirstValue(prhs[0]);
    if (std::isnan(on)) dqErrMsg(StandardError::integerOutOfRange);
    if (on != 0 && !svJavaUseJVM()) xzjInit();  // raises the error that says why
    svGetRunMode().javaAWT = on != 0;
}

constexpr Command commands[] = {{"jnew", jnewCommand}};

}  // namespace

void registerJavaCommands() {
    registerCommands(commands);
    svRegisterFeature("JavaFrames", 0, nullptr, javaFramesFeature);
}

}  // namespace program
