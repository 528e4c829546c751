// The library in programs that others wrote
#include <dlfcn.h>

#include <gtest/gtest.h>

#include "tests/platform/window/virtual_display.h"

namespace {

VirtualDisplay server;
constexpr uint32_t blended = 0x800000;

struct Module {
    void* library = dlopen(EMBEDDING_MODULE, RTLD_NOW | RTLD_LOCAL);
    uint32_t (*drawGlass)(bool inFrame) = reinterpret_cast<uint32_t (*)(bool)>(dlsym(library, "drawGlass"));
};
const Module& module() {
    static const Module only;
    return only;
}

TEST(Embedding, AModuleOfItsOwnDrawsTransparentFaces) { EXPECT_EQ(module().drawGlass(false), blended); }

}  // namespace
