// Lets recursive code detect that the stack is running out, so that it raises an error instead of crashing.
#pragma once

bool stackIsLow();
void measureStackAgain();  // call after the JVM has put its guard pages into the stack
