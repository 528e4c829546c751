// What the object model needs of peers/java/beans/.
#pragma once

struct GObject_tag;

// Lets get and set work on plain Java objects. Does not start the Java machine.
void registerJavaObjectConverter();
bool isBeanForJavaObject(const GObject_tag*);  // it was made to stand for a Java object that existed before
