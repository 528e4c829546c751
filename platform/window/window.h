// Umbrella header of the window layer, without the toolkit's widgets (x11/toolkit.h).
#pragma once

#include "platform/window/dialogs.h"
#include "platform/window/drawing/colors.h"
#include "platform/window/drawing/draw_target.h"
#include "platform/window/drawing/drawing.h"
#include "platform/window/drawing/png_file.h"
#include "platform/window/drawing/rectangles.h"
#include "platform/window/drawing/window_colors.h"
#include "platform/window/events/events.h"
#include "platform/window/screens.h"
#include "platform/window/text/fonts.h"
#include "platform/window/window_peer.h"
#include "platform/window/window_proxies.h"
#include "platform/window/window_records.h"
#include "platform/window/window_types.h"
#include "platform/window/windows.h"
