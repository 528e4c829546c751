// Asks another program for the text that the user has selected or copied there.
#pragma once

#include <functional>

#include "platform/window/x11/toolkit.h"

// Returns at once. The event loop calls `receive` when the text has come, as UTF-8. It is not called if the other
// program has no text or does not answer.
void requestSelection(zjrDisplayInformation*, Atom selection, std::function<void(const char* text)> receive);
