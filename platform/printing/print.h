// Prints a graphics object into a file.
#pragma once

// format: "pdf", "ps", "svg" or "png". resolution: dots per inch, or -1 for the format's own.
void hcPrint(double handle, const char* className, const char* path, const char* format, int resolution = -1);
