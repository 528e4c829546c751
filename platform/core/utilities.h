// Plain helpers over the C library: memory, enumerated strings, object classes, messages, console,
// interrupts, sets, libraries, text, time and a little mathematics.
#pragma once

#include <cstdarg>
#include <cstddef>
#include <string>

// Memory. Null on failure, which utOutOfMemoryCheck turns into standard error 18.
void* utMalloc(size_t size);
void* utCalloc(size_t n, size_t size);
void utFree(void* p);
char* utStrdup(const char* text);   // null in, null out
void* utOutOfMemoryCheck(void* p);  // returns p

// Enumerated strings: the words that a property accepts, with their values.
struct utEnumEntry {
    const char* name;
    int value;
    int status;
    const char* warningId;
    const char* warningText;
};
struct utEnumTable {
    int count;
    utEnumEntry* entries;
    void* reserved;
};
// The value of a word, in any case, or of a unique abbreviation; -1 no match, -2 ambiguous. result: 0 none, 1
// found, 2 ambiguous. The last two receive the entry's warning, or nulls. Any of the three pointers may be
// null.
int utEnumStrs_string_to_EnumValue(const utEnumTable* table, const char* text, int* result, const char** warnId,
                                   const char** warnText);
// The first entry with the value, or null.
const char* utEnumStrs_EnumValue_to_string(const utEnumTable* table, int value);

// Classes of graphics objects. Ids ascend and are never reused; names are compared without regard to case.
//
// A new id, or that of a known name. parent: -1 for none; creator: may be null.
int utRegisterObjectClass(const char* name, int parent, void* (*creator)());
void utUnregisterObjectClass(int id);
void* utCreateZKObject(int id);               // runs the creator; null without one
bool utInstanceOf(int ancestor, int id);      // true for the class itself and its descendants; false for -1
int get_any_object_type(const void* object);  // the class id: the record's first int
const char* utGetClassName(int id);           // "" for an unknown id
int utGetClassNum(const char* name);          // -1 when unknown
utEnumTable* utGetQRVClassesEnumStrs();       // all classes in id order, value = id; always the same table

// Message catalogues
struct utMessageKey {
    short number;
    short facility;
};
struct utMessageCatalogue {
    int count;
    int facility;
    const utMessageKey* keys;
    const char* const* identifiers;
    const char* const* texts;
    const char* domain;
    void* reserved[2];
};
void utAddMessageCatalogue(const utMessageCatalogue* catalogue);  // becomes the primary one; not copied
// The message's length. id = facility * 65536 + number, or the bare number in the primary catalogue; "" when
// unknown. The text is always terminated.
int ut_vsprintm(char* out, size_t limit, int id, va_list arguments);

// Console
int utPrintf(const char* format, ...) __attribute__((format(printf, 1, 2)));
int utPrintError(const char* format, ...) __attribute__((format(printf, 1, 2)));  // on the standard error, at once
void utSetConsoleSink(std::string* sink);  // collects console text instead; null restores stdout
// Receives a copy of all console text; null: no diary.
void utSetDiaryHook(void (*write)(const char* text, size_t length));

// Interrupts. SIGINT or a caller makes one pending; it stays pending while interrupts are disabled. Consuming one marks
// it handled, which callback evaluation reads to empty its queue.
class utInterruptMode {
public:
    explicit utInterruptMode(int mode);  // 0 defers interrupts until the end of the scope, 1 allows them
    ~utInterruptMode();
    utInterruptMode(const utInterruptMode&) = delete;
    utInterruptMode& operator=(const utInterruptMode&) = delete;

private:
    int old_;
};
class utInterruptState {
public:
    static void ThrowUserInterruptIfEnabled();  // pending and enabled: throws InterruptException
};
void utLongjmpIfInterruptPending();  // the same, under its older name
bool utIsInterruptPending();         // does not consume it; true also while deferred
bool utHandlePendingInterrupt();     // true when one was pending; consumes it without throwing
int utSetInterruptEnabled(int on);   // returns the old state
int utIsInterruptEnabled();
void utSetInterruptPending(int on);  // safe in a signal handler
bool utIsInterruptHandled();
void utClearInterruptHandled();

// Insertion-ordered set of pointers; it does not own them.
struct Set_tag;
Set_tag* utCreateSet();
void utDestroySet(Set_tag* set);
bool utAddToSet(Set_tag* set, void* element);       // false when already there
bool utRemoveFromSet(Set_tag* set, void* element);  // false when not there
int utGetSetCount(const Set_tag* set);
void* utGetSetElement(const Set_tag* set, int i);  // null if i is out of range

// Shared libraries. A relative name is looked for beside this library, and nowhere else.
void* utLoadLibrary(const char* name, bool* error);            // error is set on failure
void* utFindSymbolInLibrary(void* library, const char* name);  // null when missing
void utUnloadLibrary(void* library);
const char* utGetLibraryError();  // last loader text, "" when none

// Text
bool utStrmatchi(const char* a, const char* b);        // equal without regard to case; null reads as ""
bool utRegexp(const char* pattern, const char* text);  // found anywhere in the text; a bad pattern is false
bool utIsMultiByteLead(int byte);                      // first byte of a two-byte UTF-8 character

// Numbers and time
bool utFinite(double value);  // neither infinite nor NaN
double utGetRealMax();
double utDoubleScalarRound(double value);  // nearest integer, halves away from zero
double utCPUtime();                        // processor seconds
struct utClock {
    int days;  // since 1970, so that a schedule survives midnight and month ends
    int hours;
    int minutes;
    double seconds;
};
utClock utWallClock();

double muFdlibm_atan(double x);
double muFdlibm_tan(double x);
double muFdlibm_pow(double x, double y);
double muFdlibm_hypot(double x, double y);
namespace mu {
// Repeated multiplication; the reciprocal for negative exponents.
double DoubleScalarIntPower(double base, double exponent);
}  // namespace mu

// QR factorisation of a column-major m-by-n matrix by reflections. xzDgeqrf leaves R in the upper triangle
// and the reflections below; xzDorgqr then replaces that by Q, its column signs chosen so that R has a
// positive diagonal: the Q of a rotation matrix is the matrix itself.
void xzDgeqrf(int m, int n, double* a, int lda, double* tau);
void xzDorgqr(int m, int n, int k, double* a, int lda, const double* tau);
