// The Java machine inside the process. It is loaded when it is first needed and is never destroyed.
#pragma once

#include <string>

// Starts the machine, once. Raises "ZEVRA:Java:NotAvailable" with the reason if it cannot be had.
void xzjInit();

namespace java {

void setJar(const std::string& path);  // called by the host program before the start
bool isRunning();                      // never starts the machine
bool start();                          // as xzjInit, but returns false instead of raising
std::string whyNotAvailable();         // after a failed start: the reason and what to install
void refuseForkedChild();              // raises an error in a process forked from one where the machine runs
bool canShowWindows();                 // after the start: Swing has a display

// Waits until the event thread has carried out and painted everything that was posted to it. Returns at once if
// nothing was posted or the machine does not run.
void flushEventThread();

}  // namespace java
