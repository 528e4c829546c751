// What the items of a figure's File and Help menus do. Errors of the commands are reported, not raised.
#pragma once

struct GObject_tag;

enum class FileItem { newScript = 1, newFigure, open, close, save, saveAs, pagePosition, print, properties };
enum class HelpItem { help, about };

// The label names the command in an error report.
void fileMenuActivate(GObject_tag* figure, FileItem, const char* label);
void helpMenuActivate(GObject_tag* figure, HelpItem, const char* label);
