// The side of a figure that only Java frames need. The frames themselves are in platform/java/.
#pragma once

#include "include/figures.h"
#include "include/internal/figure_services.h"
#include "platform/java/frames.h"

void set_figure_JavaFrame(GObject_tag* figure, xzjObject* frame);  // borrows it
void installJavaEventAccessors(WindowMethods&);
