// The items of a figure's File and Help menus, and what they do in either kind of window. Errors of the commands are
// reported, not raised.
#pragma once

#include <cstddef>

struct GObject_tag;
struct WinRec_tag;

enum class FileItem { newScript = 1, newFigure, open, close, save, saveAs, pagePosition, print, properties };
enum class HelpItem { help, about };

template <class Command>
struct DefaultMenuItem {
    const char* label;
    Command command;
    char accelerator = 0;
};
inline constexpr DefaultMenuItem<FileItem> newItems[] = {{"Q-File", FileItem::newScript},
                                                         {"Figure", FileItem::newFigure}};
inline constexpr DefaultMenuItem<FileItem> fileItems[] = {
    {"Open...", FileItem::open, 'o'},
    {"Close", FileItem::close, 'w'},
    {"Save", FileItem::save, 's'},
    {"Save As...", FileItem::saveAs},
    {"Page Position...", FileItem::pagePosition},
    {"Print...", FileItem::print, 'p'},
    {"Properties...", FileItem::properties},
};
inline constexpr DefaultMenuItem<HelpItem> helpItems[] = {{"Zevra Help...", HelpItem::help},
                                                          {"About Zevra...", HelpItem::about}};
inline constexpr size_t mostWindowMenuItems = 40;

// What the commands need of a figure's window.
struct DefaultMenuToolkit {
    void (*showPointer)(GObject_tag* figure, int pointer);
    void (*requestClose)(GObject_tag* figure);
    const char* (*savedFile)(GObject_tag* figure);  // null until Save As has written one
    void (*noteSavedFile)(GObject_tag* figure, const char* path);
    void (*showAboutBox)(GObject_tag* figure);
    void (*showMessage)(GObject_tag* figure, const char* text);
};

// The label names the command in an error report.
void fileMenuActivate(GObject_tag* figure, FileItem, const char* label, const DefaultMenuToolkit&);
void helpMenuActivate(GObject_tag* figure, HelpItem, const char* label, const DefaultMenuToolkit&);
void runFrameMenuCommand(WinRec_tag*, const char* option);  // a known option of uimenufcn, for a Java frame
