// Conversion between X key symbols and the key codes that figures store.
#pragma once

int keyCodeOf(unsigned long keySymbol);  // -1 for keys without a code
unsigned long keySymbolOf(int keyCode);  // one of the symbols with that code; 0 for none
