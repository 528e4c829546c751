// The dictionary events that figures send besides running their callbacks.
#pragma once

#include "platform/objects/dictionary.h"
#include "platform/window/window_types.h"

// The kinds of events. Each exists from its first use on.
QBEventInfo* getWindowKeyPressEventInfo();
QBEventInfo* getWindowKeyReleaseEventInfo();
QBEventInfo* getWindowButtonDownEventInfo();
QBEventInfo* getWindowButtonUpEventInfo();
QBEventInfo* getWindowButtonMotionEventInfo();
QBEventInfo* getResizeEventInfo();          // also of containers
QBEventInfo* getResizeEventInternalInfo();  // of no class: listeners are attached to it directly
QBEventInfo* getSerializeEventInfo();
QBEventInfo* getFigureUpdateEventInfo();
QBEventInfo* getWindowPreChangeEventInfo(QBInterface* figure);  // these two are added to the class at first use
QBEventInfo* getWindowPostChangeEventInfo(QBInterface* figure);

void addFigureEvents(QBClass* figures);              // those that figures have from the start
void addExistingResizeEvent(const char* className);  // for another class of the application

// An error in a listener propagates to the sender.
void sendFigureEvent(QBInterface* source, QBEventInfo*);  // of the kinds without data
void sendWindowButtonEvent(QBInterface* figure, QBEventInfo*, Point, QBInterface* hitObject);  // hitObject may be null
void sendSerializeEvent(QBInterface* source, bool before);
