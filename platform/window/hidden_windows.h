// Windows that are not shown are not repainted, unless their pixels are needed for a capture.
#pragma once

struct WinRec_tag;

void wm_CommitUpdatesEvenIfHidden(WinRec_tag*);  // as wm_CommitUpdates; the window stays hidden
