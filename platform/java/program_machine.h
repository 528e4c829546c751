// A Java program that has loaded the library runs in a Java machine, and a process can have only one.
#pragma once

#include <jni.h>

#include <string>

namespace java {

JavaVM* machineOfProgram();  // null unless the program is written in Java

// Lets the machine find the classes of the jar. Returns why that cannot be, or an empty text.
std::string joinProgram(JavaVM*, JNIEnv*, const std::string& jar);
bool isHeadless(JNIEnv*);

}  // namespace java
