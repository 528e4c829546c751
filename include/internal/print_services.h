// The function of printing that start-up calls.
#pragma once

void registerFigurePrintProxies();  // for figures and axes; a second call repeats only what failed
