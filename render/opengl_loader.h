// The OpenGL engine lives in a plug-in (render/opengl/) that is loaded when it is first needed.
#pragma once

struct dqArray_tag;

// Returns whether OpenGL can be used. Never raises an error. `verbose` allows messages about each step, where
// "OpenGLLoadStatus" has turned them on.
bool ensureOpenGLEngine(bool verbose);
bool isOpenGLEngineLoaded();  // the plug-in has registered its engine, usable or not

// feature('OpenGLLoadStatus'[, n]): returns 1 once the plug-in is loaded. n = 1 loads it, 2 also reports each step.
void openGLLoadStatusGateway(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);
