#include "render/opengl_loader.h"

// No plug-in can be loaded yet: figures fall back to the Z-buffer.
bool ensureOpenGLEngine(bool) { return false; }
bool isOpenGLEngineLoaded() { return false; }
