// Tells recursive code when the thread's stack runs out, so that it ends in an error and not in a crash.
#pragma once

bool stackIsLow();
void measureStackAgain();  // after the Java machine has put its guard pages into the stack
