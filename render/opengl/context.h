// The one OpenGL context of the process: version 4.3 core, without a drawable, never destroyed. Another one follows if
// the program ends EGL for it. The two builds of the plug-in differ only in the source that implements this.
//
// Where the driver can, it keeps its work when another context becomes current. Finishing it each time made figures
// with many textures take half as long again.
#pragma once

#include "render/opengl/context_use.h"

namespace qv::opengl {

const char* makeContext(AnyContext& made);  // not current yet; returns the reason for a failure, or null
bool isContextAlive();                      // while this is false, no OpenGL function may be called
bool isSoftwareContext();                   // known without asking the driver

using AnyFunction = void (*)();
AnyFunction findFunction(const char* name);

}  // namespace qv::opengl
