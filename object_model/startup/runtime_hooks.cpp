#include "object_model/startup/runtime_hooks.h"

namespace {

struct Hooks {
    void* (*current)() = nullptr;
    void (*acquire)(void*) = nullptr;
    void (*release)(void*) = nullptr;
    void (*figureCreated)(GObject_tag*) = nullptr;
    void (*figureDestroyed)(GObject_tag*) = nullptr;
    void* (*figureInstance)(GObject_tag*) = nullptr;
} hooks;

}  // namespace

void qv_set_qpn_hooks(void* (*current)(), void (*acquire)(void*), void (*release)(void*),
                      void (*figureCreated)(GObject_tag*), void (*figureDestroyed)(GObject_tag*),
                      void* (*figureInstance)(GObject_tag*)) {
    hooks = {current, acquire, release, figureCreated, figureDestroyed, figureInstance};
}

void* qpnCurrentInstance() { return hooks.current ? hooks.current() : nullptr; }
void qpnNotifyFigureCreated(GObject_tag* figure) {
    if (hooks.figureCreated) hooks.figureCreated(figure);
}
void qpnNotifyFigureDestroyed(GObject_tag* figure) {
    if (hooks.figureDestroyed) hooks.figureDestroyed(figure);
}
void* qpnFigureInstance(GObject_tag* figure) { return hooks.figureInstance ? hooks.figureInstance(figure) : nullptr; }

QpnInstanceRef::QpnInstanceRef(void* instance) : instance_(instance) {
    if (instance_ && hooks.acquire) hooks.acquire(instance_);
}
QpnInstanceRef::~QpnInstanceRef() {
    if (instance_ && hooks.release) hooks.release(instance_);
}
