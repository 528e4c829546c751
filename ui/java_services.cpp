#include "ui/java_services.h"

#include <utility>

namespace qv {
namespace {

JavaServices* installed = nullptr;

}  // namespace

JavaServices& javaServices() {
    static auto& withoutJava = *new JavaServices;  // objects are still deleted while the process ends
    return installed ? *installed : withoutJava;
}

JavaServices* setJavaServices(JavaServices* services) { return std::exchange(installed, services); }

}  // namespace qv
