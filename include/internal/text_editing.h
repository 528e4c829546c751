// Editing a text in place: the calls between texts, figures and the editors. The exported functions that
// editors call are in include/texts.h. Nearly all of these can run listeners, which may delete the text or its figure.
#pragma once

#include <optional>
#include <string>

#include "include/graphics_objects.h"
#include "include/texts.h"

class UI_EventRecord;

int get_text_editing(GObject_tag* text);  // also on while the edit waits for a window
void set_text_editing(GObject_tag* text, int on);

namespace qv {

enum class EditedString { keep, reload };

// The editors of one kind of figure. An edit ends with a call of UpdateObjectText.
class TextEditor {
public:
    virtual GObject_tag* editedText(GObject_tag* figure) = 0;  // null for none
    // The events are those of the click that asked for the edit, and may be null.
    virtual void start(GObject_tag* text, const UI_EventRecord* press, const UI_EventRecord* release) = 0;
    virtual void update(GObject_tag* text, EditedString) = 0;  // follows the text's place, font and colours
    virtual void stop(GObject_tag* figure) = 0;
    virtual std::optional<std::string> typedText(GObject_tag* figure) = 0;  // as it stands in the editor

protected:
    ~TextEditor() = default;
};
// The editors of native figures and of Java frames, which peers/ sets; null for none. That of Java frames is used while
// the switch "JavaTextObjectEdit" is on.
inline constinit TextEditor *nativeTextEditor = nullptr, *javaTextEditor = nullptr;

// These do nothing unless a text of the figure is being edited.
void stopEditingText(GObject_tag* figure);
void storeTypedText(GObject_tag* figure);  // the edit goes on
void moveEditorToText(GObject_tag* figure);

}  // namespace qv
