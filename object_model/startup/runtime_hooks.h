// Hooks for a host that runs several instances of itself. Each figure belongs to one instance.
#pragma once

#include "include/library.h"

struct GObject_tag;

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
