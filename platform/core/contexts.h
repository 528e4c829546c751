// Automatic clean-up: lists of arrays and memory blocks, kept by contexts and call frames.
//
// Arrays and blocks belong to the innermost context until they are destroyed, stored in a container or made
// persistent. Contexts and call frames are local variables: they close in reverse order.
#pragma once

#include <cstddef>

struct dqArray_tag;
using dqGateway = void (*)(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);

struct dqListLink {
    dqListLink* previous;
    dqListLink* next;
};

// Where the lists of a context begin. There is one list of arrays and one of blocks; what was added after the
// mark belongs to the context, so merging it into the outer one costs nothing.
class dqListMark {
public:
    dqListMark(const dqListMark&) = delete;
    dqListMark& operator=(const dqListMark&) = delete;

protected:
    dqListMark();
    ~dqListMark();    // what is left passes to the outer context
    void freeRest();  // frees what was added since the mark
    dqListLink start_;

private:
    size_t firstBlock_;
    size_t outerFirstBlock_;
};

// Merges what is left into the outer context when it closes normally; frees it during stack unwinding or after fail().
// The error mode is always restored.
class dqContext : dqListMark {
public:
    // -1: error mode 1 becomes -1 while open; 0: mode 0 while open; 1: unchanged.
    explicit dqContext(int errorMode = 1);
    ~dqContext();
    void fail() { failed_ = true; }

private:
    int exceptions_;
    int oldMode_;
    bool failed_ = false;
};

// Surrounds every gateway call and every event, timer or toolkit handler. The destructor frees everything that was not
// passed to keep().
class dqCallFrame : dqListMark {
public:
    dqCallFrame() = default;
    ~dqCallFrame() { freeRest(); }
    // Passes arrays on to the outer context. One that is given twice, or is still in a container, becomes a
    // copy.
    void keep(int n, dqArray_tag** out);
};

// All gateways are called through this. The gateway gets its own headers for the arguments, and `plhs` (room for one
// entry even when nlhs is 0) starts cleared. A null `plhs` asks for no outputs. Errors are rethrown as host errors.
void dqCallGateway(dqGateway f, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs);

// Memory on the list of the innermost context; standard error 18 on failure. The blocks are plain malloc
// blocks: once off the list, dqFree, utFree and free release them alike.
void* dqMalloc(size_t size);
void* dqCalloc(size_t n, size_t size);
void* dqRealloc(void* p, size_t size);  // the block stays on or off the list; with a null p it is dqMalloc
void dqFree(void* p);                   // listed or persistent; null is ignored

// Persistent memory: off the list from the start.
void* dqMallocEx(size_t size);
void dqFreeEx(void* p);

bool dqIsOnAllocList(const void* p);
void dqRemoveFromAllocList(void* p);  // an unlisted block is left alone
