// Windows that are not shown are not repainted, unless somebody asks for their pixels.
#pragma once

struct WinRec_tag;

void wm_CommitUpdatesEvenIfHidden(WinRec_tag*);  // as wm_CommitUpdates; the window stays hidden
