// Whether there is a connection to an X server, for code that needs nothing else of X.
#pragma once

bool ZJR_x_available();  // a display can be opened; tried once, lazily
bool ZJR_x_connected();  // and has not been lost
bool ZJR_AnyXActive();   // any display open
// X errors and toolkit warnings are ignored, unless a hook is set or ZEVRA_X_ERRORS sends them to the console.
void ZJR_SetComplaintHook(void (*)(const char* text));
