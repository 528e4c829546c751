// Functions of peers/java/beans/ that the object model calls.
#pragma once

struct GObject_tag;

// Lets get and set work on plain Java objects. Does not start the Java machine.
void registerJavaObjectConverter();
bool isBeanForJavaObject(const GObject_tag*);  // true if it wraps a Java object that already existed
