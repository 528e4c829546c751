// What start-up asks of printing.
#pragma once

void registerFigurePrintProxies();  // for figures and axes; a second call repeats only what failed
