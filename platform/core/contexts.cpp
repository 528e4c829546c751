// The list of arrays and the list of memory blocks, and the contexts and call frames that clean them up.
#include "platform/core/contexts.h"

#include <algorithm>
#include <cstdlib>
#include <exception>
#include <utility>

#include "platform/core/arrays/store.h"
#include "platform/core/flat_map.h"
#include "platform/core/pass_memory.h"

using namespace core;

namespace {

constinit dqListLink arrays = {&arrays, &arrays};

// The blocks in allocation order, with null where one was freed, and the index of each.
struct BlockList {
    std::vector<void*> blocks;
    FlatMap<uint32_t> places;
    size_t firstOfContext = 0;

    static uint64_t key(const void* p) { return reinterpret_cast<uintptr_t>(p); }

    void add(void* p) {
        places.set(key(p), uint32_t(blocks.size()));
        blocks.push_back(p);
    }
    bool remove(const void* p) {
        const uint32_t* place = places.find(key(p));
        if (!place) return false;
        blocks[*place] = nullptr;
        places.erase(key(p));
        // Never shrink below the start of the innermost context: the next block belongs to that context.
        while (blocks.size() > firstOfContext && !blocks.back()) blocks.pop_back();
        return true;
    }
};

BlockList& blockList() {
    static BlockList& list = *new BlockList;
    return list;
}

void* listed(void* p) {
    if (!p) dqErrMsg(StandardError::outOfMemory);
    try {
        blockList().add(p);
    } catch (...) {
        free(p);
        throw;
    }
    return p;
}

}  // namespace

dqArray_tag* core::onList(dqArray_tag* a) {
    linkBefore(&arrays, a);
    return a;
}

dqListMark::dqListMark() : start_{arrays.previous, &arrays} {
    start_.previous->next = arrays.previous = &start_;
    BlockList& list = blockList();
    firstBlock_ = list.blocks.size();
    outerFirstBlock_ = std::exchange(list.firstOfContext, firstBlock_);
}

dqListMark::~dqListMark() {
    start_.previous->next = start_.next;
    start_.next->previous = start_.previous;
    blockList().firstOfContext = outerFirstBlock_;
}

void dqListMark::freeRest() {
    // Releasing an object may run code that creates arrays; they are appended to the list and freed too.
    while (start_.next != &arrays) freeHeader(static_cast<dqArray_tag*>(arrays.previous));
    BlockList& list = blockList();
    while (list.blocks.size() > firstBlock_) {
        void* p = list.blocks.back();
        list.blocks.pop_back();
        if (!p) continue;
        list.places.erase(BlockList::key(p));
        free(p);
    }
}

dqContext::dqContext(int errorMode) : exceptions_(std::uncaught_exceptions()), oldMode_(dqSetErrorMode(errorMode)) {
    if (errorMode != 0 && oldMode_ != 1) dqSetErrorMode(oldMode_);  // reports that are off already stay as they are
}

dqContext::~dqContext() {
    if (failed_ || std::uncaught_exceptions() > exceptions_) freeRest();
    dqSetErrorMode(oldMode_);
}

void dqCallFrame::keep(int n, dqArray_tag** out) {
    for (int i = 0; i < n; ++i) {
        if (!out[i]) continue;
        if (out[i]->place == Place::container || std::find(out, out + i, out[i]) != out + i)
            out[i] = shareHeader(out[i]);
        endLoan(out[i]);
        unlink(out[i]);
        linkBefore(&start_, out[i]);
    }
}

void dqCallGateway(dqGateway f, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    dqArray_tag* unwanted;
    if (!plhs) return dqCallGateway(f, 0, &unwanted, nrhs, prhs);
    const int outputs = std::max(nlhs, 1);
    std::fill_n(plhs, outputs, nullptr);
    dqCallFrame frame;
    const PassMemory forgotten(PassMemory::off);
    try {
        // The gateway gets its own headers, because it may reshape, empty or destroy an argument.
        constexpr int few = 16;
        dqArray_tag* buffer[few];
        std::vector<dqArray_tag*> many(nrhs > few ? nrhs : 0);
        dqArray_tag** arguments = nrhs > few ? many.data() : buffer;
        for (int i = 0; i < nrhs; ++i) arguments[i] = prhs[i] ? onList(aliasHeader(prhs[i])) : nullptr;

        f(nlhs, plhs, nrhs, arguments);
        frame.keep(outputs, plhs);
    } catch (...) {
        std::fill_n(plhs, outputs, nullptr);
        dqThrowHostError();
    }
}

void* dqMalloc(size_t size) { return listed(malloc(std::max<size_t>(size, 1))); }
void* dqCalloc(size_t n, size_t size) { return listed(n && size ? calloc(n, size) : calloc(1, 1)); }

void* dqRealloc(void* p, size_t size) {
    if (!p) return dqMalloc(size);
    BlockList& list = blockList();
    const uint32_t* known = list.places.find(BlockList::key(p));
    const int64_t place = known ? int64_t(*known) : -1;
    const uint64_t oldKey = BlockList::key(p);
    void* moved = realloc(p, std::max<size_t>(size, 1));
    if (!moved) dqErrMsg(StandardError::outOfMemory);
    if (place >= 0 && BlockList::key(moved) != oldKey) {
        list.places.erase(oldKey);
        list.places.set(BlockList::key(moved), uint32_t(place));
        list.blocks[place] = moved;
    }
    return moved;
}

void dqFree(void* p) {
    if (!p) return;
    blockList().remove(p);
    free(p);
}

void* dqMallocEx(size_t size) {
    void* p = malloc(std::max<size_t>(size, 1));
    if (!p) dqErrMsg(StandardError::outOfMemory);
    return p;
}

void dqFreeEx(void* p) { dqFree(p); }

bool dqIsOnAllocList(const void* p) { return p && blockList().places.find(BlockList::key(p)); }

void dqRemoveFromAllocList(void* p) { blockList().remove(p); }
