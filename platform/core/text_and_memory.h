// Memory, text, sets of pointers and clocks.
#pragma once

#include <cstddef>

// Memory. Null on failure, which utOutOfMemoryCheck turns into standard error 18.
void* utMalloc(size_t size);
void* utCalloc(size_t n, size_t size);
void utFree(void* p);
char* utStrdup(const char* text);   // null in, null out
void* utOutOfMemoryCheck(void* p);  // returns p

// Text
bool utStrmatchi(const char* a, const char* b);  // equal without regard to case; null reads as ""
bool utIsMultiByteLead(int byte);                // first byte of a two-byte UTF-8 character

// Insertion-ordered set of pointers; it does not own them.
struct Set_tag;
Set_tag* utCreateSet();
void utDestroySet(Set_tag* set);
bool utAddToSet(Set_tag* set, void* element);       // false when already there
bool utRemoveFromSet(Set_tag* set, void* element);  // false when not there
int utGetSetCount(const Set_tag* set);
void* utGetSetElement(const Set_tag* set, int i);  // null if i is out of range

// Time
double utCPUtime();  // processor seconds
struct utClock {
    int days;  // since 1970, so that a schedule survives midnight and month ends
    int hours;
    int minutes;
    double seconds;
};
utClock utWallClock();
