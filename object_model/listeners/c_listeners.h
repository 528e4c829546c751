// The lists that hold the listener records of include/listeners.h. Whoever owns a list notifies it.
#pragma once

#include "include/listeners.h"
#include "object_model/listeners/listener_list.h"

ListenerList* newDestructionListenerList();
ListenerList* newChildListenerList();
ListenerList* newAccessListenerList();
