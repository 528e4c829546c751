// The one OpenGL context of the process: version 4.3 core, without a drawable, never destroyed. The two builds of the
// plug-in differ only in the source that implements this.
#pragma once

namespace qv::opengl {

const char* makeContext();  // and makes it current; returns why that failed, or null
bool isContextAlive();      // false: nothing of OpenGL may be called any more
bool isSoftwareContext();   // known without asking the driver

using AnyFunction = void (*)();
AnyFunction findFunction(const char* name);

}  // namespace qv::opengl
