/*
 * Keeps one borrowed proxy per class number in a map that registration and lookup share.
 */
#include "platform/printing/document_proxy.h"

#include <map>

namespace hardcopy {
namespace {

std::map<int, PrintableDocumentProxy*>& proxies() {
    // Allocated on first use and not freed, so it serves static initializers as well as code that
    // runs at exit.
    static auto& byClass = *new std::map<int, PrintableDocumentProxy*>;
    return byClass;
}

}  // namespace

PrintableDocumentProxy::~PrintableDocumentProxy() = default;

bool PrintableDocumentProxyRegistry::registerPDP(int classId, PrintableDocumentProxy* proxy) {
    return proxy && proxies().emplace(classId, proxy).second;
}

PrintableDocumentProxy* PrintableDocumentProxyRegistry::find(int classId) {
    const auto found = proxies().find(classId);
    return found == proxies().end() ? nullptr : found->second;
}

}  // namespace hardcopy
