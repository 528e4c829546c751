// Methods that every handle object has.
#pragma once

struct dqArray_tag;

void getHandles(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);   // (h), (h, name), (h, cell of names)
void setHandles(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);   // (h), (h, name), (h, name, value, ...)
void findHandles(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);  // (h, "-depth", d, name, value, ...)
