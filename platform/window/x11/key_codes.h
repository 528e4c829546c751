// Key codes of the layer, as figures store them, from those of the display.
#pragma once

int keyCodeOf(unsigned long keySymbol);  // -1 for keys without a code
unsigned long keySymbolOf(int keyCode);  // one of the symbols with that code; 0 for none
