// Memory, text, sets of pointers and clocks.
#include "platform/core/text_and_memory.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <unordered_set>
#include <vector>

#include "platform/core/contexts.h"
#include "platform/core/errors.h"
#include "platform/core/name_case.h"

// At least one byte is requested, so that null means failure and not a size of zero.
void* utMalloc(size_t size) { return malloc(std::max<size_t>(size, 1)); }
void* utCalloc(size_t n, size_t size) { return n && size ? calloc(n, size) : calloc(1, 1); }
void utFree(void* p) { dqFree(p); }  // also removes the block from a context's list
char* utStrdup(const char* text) { return text ? strdup(text) : nullptr; }

void* utOutOfMemoryCheck(void* p) {
    if (!p) dqErrMsg(StandardError::outOfMemory);
    return p;
}

bool utStrmatchi(const char* a, const char* b) { return sameName(a ? a : "", b ? b : ""); }

// Expects the byte as 0 to 255: 0xC3 held in a signed char arrives as -61 and is not recognised.
bool utIsMultiByteLead(int byte) { return byte >= 0xC2 && byte <= 0xDF; }

// Both members hold the same elements, the vector for order and index, the hash set for a quick
// membership test. They have to change together.
struct Set_tag {
    std::vector<void*> ordered;
    std::unordered_set<void*> members;
};

Set_tag* utCreateSet() { return new Set_tag; }
void utDestroySet(Set_tag* set) { delete set; }

bool utAddToSet(Set_tag* set, void* element) {
    if (!set->members.insert(element).second) return false;
    set->ordered.push_back(element);
    return true;
}

// Later elements move down by one, so a loop over indexes must not advance after a removal.
bool utRemoveFromSet(Set_tag* set, void* element) {
    if (!set->members.erase(element)) return false;
    set->ordered.erase(std::find(set->ordered.begin(), set->ordered.end(), element));
    return true;
}

int utGetSetCount(const Set_tag* set) { return set ? int(set->ordered.size()) : 0; }

void* utGetSetElement(const Set_tag* set, int i) {
    return i >= 0 && i < utGetSetCount(set) ? set->ordered[i] : nullptr;
}

double utCPUtime() { return double(clock()) / CLOCKS_PER_SEC; }

// Splits the time without a time zone: 90061.5 seconds after the epoch give day 1, 1 hour, 1
// minute and 1.5 seconds. Rounding down keeps the time of day from going negative before 1970.
utClock utWallClock() {
    using namespace std::chrono;
    const auto now = system_clock::now();
    const auto day = floor<days>(now);
    const auto time = now - day;
    const auto minute = floor<minutes>(time);
    return {int(day.time_since_epoch().count()), int(minute.count() / 60), int(minute.count() % 60),
            duration<double>(time - minute).count()};
}
