// Marks what the graphics library exports to the host and its sibling libraries; everything else is hidden.
#pragma once

#define QV_EXPORT __attribute__((visibility("default")))
