// Prints a graphics object into a file.
#pragma once

// format: "pdf", "ps", "svg" or "png". resolution: dots per inch, 0 for the screen's, or -1 for the format's own. The
// class needs a registered proxy (document_proxy.h). Any failure leaves an old file as it was.
void hcPrint(double handle, const char* className, const char* path, const char* format, int resolution = -1);

bool hcIsFormat(const char* format);
[[noreturn]] void hcRaiseCannotWrite(const char* path, const char* reason);
