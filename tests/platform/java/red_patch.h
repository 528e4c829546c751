// The peer of src/zevratest/Patch.java.
#pragma once

#include "platform/java/calls.h"

// Being inline, these are single objects shared by all sources that include the header.
inline java::Constructor makePatch("zevratest/Patch", "()V");
inline java::Method addPatchTo("zevratest/Patch", "addTo", "(Lcom/tavrin/qv/peer/FigurePeer;DDDD)V");
inline java::Method addPatchAsBar("zevratest/Patch", "addAsBar", "(Lcom/tavrin/qv/peer/FigurePeer;I)V");
