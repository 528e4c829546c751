// The library in programs that others wrote: loaded with a module, in a forked child, and in a Java program.
#include <dlfcn.h>
#include <unistd.h>

#include <gtest/gtest.h>

#include "tests/platform/window/virtual_display.h"

namespace {

// Uses the library from processes that are not its own program: through a module loaded at run
// time, in a forked child and in a Java program. The pixel that drawGlass returns tells how it was
// drawn, blended with a display and opaque in memory. The display server is a global, so it is set
// up before the first test starts the library. The module is loaded once, and a forked child
// inherits the state it has by then.
VirtualDisplay server;
// Half of red over black is 0.5 * 255, rounded to 128, or 0x80.
constexpr uint32_t blended = 0x800000, opaque = 0xff0000;  // blending needs a display

struct Module {
    // RTLD_LOCAL keeps the library's symbols from the rest of the program. The order of the
    // members matters, because the next one looks its function up in this handle.
    void* library = dlopen(EMBEDDING_MODULE, RTLD_NOW | RTLD_LOCAL);
    uint32_t (*drawGlass)(bool inFrame) = reinterpret_cast<uint32_t (*)(bool)>(dlsym(library, "drawGlass"));
};
const Module& module() {
    static const Module only;
    return only;
}

TEST(Embedding, AModuleOfItsOwnDrawsTransparentFaces) { EXPECT_EQ(module().drawGlass(false), blended); }

TEST(Embedding, AForkedChildDrawsInMemory) {
    // Starts the library in the parent, so the child inherits a connection it may not use.
    ASSERT_EQ(module().drawGlass(false), blended);
    const auto drawInChild = [] {
        // Ends a child that hangs. Death by a signal is not exit code 0, so the test then fails.
        alarm(60);  // seconds
        // Leaves without running the exit handlers and destructors that were copied from the
        // parent.
        _exit(module().drawGlass(false) == opaque ? 0 : 1);
    };
    EXPECT_EXIT(drawInChild(), testing::ExitedWithCode(0), "");
    EXPECT_EQ(module().drawGlass(false), blended);
}

TEST(Embedding, AForkedChildHasNoFiguresBesideJava) {
    ASSERT_EQ(module().drawGlass(true), blended);
    const auto drawInChild = [] {
        alarm(60);  // seconds
        try {
            module().drawGlass(true);
        } catch (const std::exception& error) {
            // The expected pattern is matched against the child's error output, so the message has
            // to be written there. If nothing is thrown, the child does not exit by itself and the
            // test fails.
            std::fputs(error.what(), stderr);
            _exit(0);
        }
    };
    EXPECT_EXIT(drawInChild(), testing::ExitedWithCode(0), "^Java runs in the process from which this one was forked");
    EXPECT_EQ(module().drawGlass(true), blended);
}

std::string printedByJavaProgram(const std::string& argument) {
    std::string text;
    // Error output is joined to the normal output, since the warning is part of what is compared.
    FILE* output = popen(("java --enable-native-access=ALL-UNNAMED tests/host/Embedding.java '" EMBEDDING_MODULE "' " +
                          argument + " 2>&1")
                             .c_str(),
                         "r");
    for (int c; (c = fgetc(output)) != EOF;) text += static_cast<char>(c);
    EXPECT_EQ(pclose(output), 0);
    return text;
}

TEST(Embedding, AJavaProgramHasFrames) {
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "Java would have to be built with the sanitizers";
#endif
    EXPECT_EQ(printedByJavaProgram(""), "800000 FigureFrame");
    EXPECT_EQ(printedByJavaProgram("swing"),
              "800000Warning: Java is not available: the library was started on Swing's own thread. Figures are native "
              "windows.\n");
}

}  // namespace
