// Listeners that keep a figure's window in step with its properties.
#pragma once

#include <span>

#include "object_model/listeners/property_listeners.h"

extern const std::span<const qv::ListenerBinding> figureListeners;
void applyFigurePropertiesToWindow(GObject_tag* figure);  // all of them, for a new window
void listenToFigures();                                   // adds the listeners that are not in the table; call it once
void attachWrapperNotifications(QBClass* figures);
