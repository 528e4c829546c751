// The OpenGL engine lives in a plug-in that is loaded the first time somebody asks for it.
#pragma once

// Whether OpenGL can be used. `verbose` asks for messages about a load that failed.
bool ensureOpenGLEngine(bool verbose);
bool isOpenGLEngineLoaded();
