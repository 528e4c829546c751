// Message catalogues and the console.
#pragma once

#include <cstdarg>
#include <cstddef>
#include <string>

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
void utFlushOutput();                      // passes on what was printed, which otherwise waits for more
void utSetConsoleSink(std::string* sink);  // collects console text instead; null restores stdout
// From now on a write to a closed connection, such as a lost display, fails and does not end the program. Printing into
// a pipe that nobody reads still does. A program that ignores or catches the signal of such writes keeps its way. A
// signal handler calls `isDisplayGone`; null: there are connections that nobody can ask about.
void utCatchClosedPipes(bool (*isDisplayGone)());
// Receives a copy of all console text; null: no diary.
void utSetDiaryHook(void (*write)(const char* text, size_t length));
