// Everything of the window layer except the toolkit's widgets (toolkit.h).
#pragma once

#include "platform/window/colors.h"
#include "platform/window/dialogs.h"
#include "platform/window/draw_target.h"
#include "platform/window/drawing.h"
#include "platform/window/events.h"
#include "platform/window/fonts.h"
#include "platform/window/png_file.h"
#include "platform/window/rectangles.h"
#include "platform/window/screens.h"
#include "platform/window/window_colors.h"
#include "platform/window/window_peer.h"
#include "platform/window/window_proxies.h"
#include "platform/window/window_records.h"
#include "platform/window/window_types.h"
#include "platform/window/windows.h"
