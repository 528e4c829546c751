// What changes of a figure's properties do to its window.
#pragma once

#include <span>

#include "object_model/listeners/property_listeners.h"

extern const std::span<const qv::ListenerBinding> figureListeners;
void applyFigurePropertiesToWindow(GObject_tag* figure);  // all of them, for a new window
void listenToFigures();                                   // the listeners that the table has no form for; once
void attachWrapperNotifications(QBClass* figures);
