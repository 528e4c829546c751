// Hooks for a host that runs several instances of itself: figures tell which one they belong to.
#pragma once

#include "include/export.h"

struct GObject_tag;

// All may be null: then they are not called, and every instance is null.
QV_EXPORT void qv_set_qpn_hooks(void* (*current)(), void (*acquire)(void*), void (*release)(void*),
                                void (*figureCreated)(GObject_tag*), void (*figureDestroyed)(GObject_tag*),
                                void* (*figureInstance)(GObject_tag*));

void* qpnCurrentInstance();
void qpnNotifyFigureCreated(GObject_tag* figure);
void qpnNotifyFigureDestroyed(GObject_tag* figure);
void* qpnFigureInstance(GObject_tag* figure);

// Keeps an instance while host code runs on its behalf.
class QpnInstanceRef {
public:
    explicit QpnInstanceRef(void* instance);
    ~QpnInstanceRef();
    QpnInstanceRef(const QpnInstanceRef&) = delete;
    QpnInstanceRef& operator=(const QpnInstanceRef&) = delete;

private:
    void* instance_;
};
