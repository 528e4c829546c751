// Editing a text in place: the property Editing, and the functions through which editors read and update the text.
#include "include/internal/text_editing.h"

#include <climits>

#include "axes/object_transforms.h"
#include "figure/figure_data.h"
#include "figure/window/java_frame.h"
#include "include/internal/axes_services.h"
#include "object_model/listeners/announcement.h"
#include "object_model/redraw.h"
#include "platform/core/saturate.h"
#include "platform/window/events/queue.h"
#include "plot_objects/text/text_object.h"

using qv::EditedString;
using qv::ObjectRef;

namespace {

// Returns null without a window, and for a Java frame that has no editor.
qv::TextEditor* editorOf(GObject_tag* figure) {
    WinRec* window = gf_window(figure);
    if (!window) return nullptr;
    if (!QKV_IsJavaFrame(window)) return qv::nativeTextEditor;
    static const svFeatureEntry* const editsInJava = svFindFeatureEntry("JavaTextObjectEdit");
    return editsInJava && editsInJava->value ? qv::javaTextEditor : nullptr;
}

qv::TextEditor* editorAttachedTo(GObject_tag* text) {
    GObject_tag* figure = get_parent_figure(text);
    qv::TextEditor* editor = editorOf(figure);
    return editor && editor->editedText(figure) == text ? editor : nullptr;
}

void startEditing(GObject_tag* text) {
    const ObjectRef ref(text);
    textDataOf(text)->editIsPending = false;  // or the events below would start it a second time
    // Copied first: those events may include the release of a quick click, which clears the figure's saved press.
    GObject_tag* figure = get_parent_figure(text);
    const KeysForText keys(gf_window(figure));
    const std::unique_ptr<UI_EventRecord> press(wm_copy_event(gf_window(figure), gf_SavedPressEvent(figure))),
        release(wm_copy_event(gf_window(figure), gf_SavedReleaseEvent(figure)));
    qv::stopEditingText(figure);
    if (ref) ws_ProcessPendingEvents(0);
    // Callbacks may have moved the text, or started an edit of their own.
    if (!ref || editorAttachedTo(text)) return;
    qv::stopEditingText(get_parent_figure(text));
    if (!ref) return;

    {
        const qv::RedrawScope atOnce(true, true);
        qv::text::changeAndRedraw(text, [](TextData& data) { data.editing = true; });
    }
    if (!ref) return;
    qv::TextEditor* editor = editorOf(get_parent_figure(text));
    textDataOf(text)->editIsPending = !editor;
    if (editor) editor->start(text, press.get(), release.get());
}

void requireText(const GObject_tag* object, const char* function, const char* errorId) {
    if (!object || object->classId != TEXT_object || !textDataOf(object))
        dqErrorMsgIdAndTxt(errorId, "Internal Error: unexpected object type in %s", function);
}

NStrings linesOf(const char* string) {
    NStrings lines;
    lines.append(string ? string : "");
    lines.applyDelimiter('\n');
    return lines;
}

char* newJoinedString(const NStrings& lines) {
    std::string joined;
    for (int i = 0; i < lines.getCount(); ++i) joined.append(i > 0 ? "\n" : "").append(lines.getStringAt(i));
    return utStrdup(joined.c_str());
}

// Returns the offset from the anchor down to the top of the first line.
int topOffset(WinRec* window, int verticalAlignment, int lineSpacing, int height) {
    switch (verticalAlignment) {
        case V_MIDDLE:
            return -(height + 1) / 2;
        case V_CAP:
            return wm_StringCapHeight(window) - wm_StringHeight(window);
        case V_BASELINE:
            return wm_StringDescent(window) - lineSpacing;
        case V_BOTTOM:
            return -height;
        default:
            return 0;
    }
}

// Measures the string without markup and rotation, as an editor shows it.
void text_string_bounds(GObject_tag* text, const char* string, zkrect* bounds) {
    const ObjectRef ref(text);
    double anchor[3] = {};
    {
        const qv::axes::TransformsAbove transforms(text);
        if (ref) text_to_pixel(text, anchor);
    }
    WinRec* window = ref ? gf_window(get_parent_figure(text)) : nullptr;
    if (!window) return;

    const TextData& data = *textDataOf(text);
    wm_SetWindowFont(window, data.font.get());
    wm_SetTextAlignment(window, data.horizontalAlignment, data.verticalAlignment);
    wm_SetTextRotation(window, 0);
    const NStrings lines = linesOf(string);
    const int lineSpacing = wm_LineSpacing(window);
    const int height = qv::saturate<int16_t>(double(lineSpacing) * lines.getCount());
    *bounds = {0, INT_MAX, height, INT_MIN};
    for (int i = 0; i < lines.getCount(); ++i) {
        zkrect extent = {};
        wm_GetTextExtent(window, lines.getStringAt(i), &extent);
        bounds->left = std::min(bounds->left, extent.left);
        bounds->right = std::max(bounds->right, extent.right);
    }
    *bounds = withinReach(*bounds);
    guiOffsetRect(bounds, qv::saturate<int16_t>(anchor[0]),
                  qv::saturate<int16_t>(anchor[1]) + topOffset(window, data.verticalAlignment, lineSpacing, height));
}

const Color_tag* colorBehind(GObject_tag* text) {
    if (const Color_tag* own = get_text_backgroundcolor(text)) return own;
    GObject_tag *axes = get_parent_axes(text), *figure = get_parent_figure(text);
    if (const Color_tag* ofAxes = axes ? get_axis_color(axes) : nullptr) return ofAxes;
    return figure ? gf_BackgroundColor(figure) : nullptr;
}

void storeEditedString(const ObjectRef& text, const char* string) {
    NStrings lines = linesOf(string);
    const NStrings& present = textDataOf(text.get())->string;
    lines.setFormat(present.getFormat());
    if (lines.equals(present)) return;
    qv::announceChange(text, "String", lines, [&] { store_text_string(text.get(), lines); });
}

}  // namespace

void qv::stopEditingText(GObject_tag* figure) {
    if (TextEditor* editor = editorOf(figure); editor && editor->editedText(figure)) editor->stop(figure);
}

void qv::storeTypedText(GObject_tag* figure) {
    TextEditor* editor = editorOf(figure);
    const ObjectRef text(editor ? editor->editedText(figure) : nullptr);
    const std::optional<std::string> typed = text ? editor->typedText(figure) : std::nullopt;
    if (text && typed) storeEditedString(text, typed->c_str());
}

void qv::moveEditorToText(GObject_tag* figure) {
    TextEditor* editor = editorOf(figure);
    if (GObject_tag* text = editor ? editor->editedText(figure) : nullptr) editor->update(text, EditedString::keep);
}

void qv::text::refreshEditor(GObject_tag* text, EditedString string) {
    if (TextEditor* editor = editorAttachedTo(text)) editor->update(text, string);
}

void qv::text::detachEditor(GObject_tag* text) {
    if (TextEditor* editor = editorAttachedTo(text)) editor->stop(get_parent_figure(text));
}

bool qv::text::isLeftToEditor(GObject_tag* text) {
    const TextData& data = *textDataOf(text);
    if (!data.editing) return false;
    if (GObject_tag* figure = data.editIsPending ? get_parent_figure(text) : nullptr)
        sf_PendingEditText(figure->handle, text->handle);
    if (text->redrawRequested) refreshEditor(text, EditedString::keep);
    return true;
}

int get_text_editing(GObject_tag* text) {
    const TextData* data = textDataOf(text);
    return data && (data->editing || data->editIsPending);
}

void set_text_editing(GObject_tag* text, int on) {
    TextData* data = textDataOf(text);
    if (!data || (!data->editIsPending && data->editing == (on != 0))) return;
    GObject_tag* figure = get_parent_figure(text);
    if (!gf_window(figure)) {
        data->editing = data->editIsPending = on != 0;
    } else if (!on) {
        const ObjectRef ref(text);
        data->editing = data->editIsPending = false;
        qv::text::detachEditor(text);
        if (ref) text_request_redraw(text);  // without a display there was no editor to do it
    } else if (editorOf(figure)) {
        if (!editorAttachedTo(text)) startEditing(text);
    } else if (static bool wasPrinted = false; !std::exchange(wasPrinted, true)) {
        utPrintf("Edittable text objects not implemented for JavaFigures on X11\n");
    }
}

void UpdateObjectText(GObject_tag* text, const char* string) {
    requireText(text, "UpdateObjectText", "ZEVRA:qv:text:UpdateObjectText:UnexpectedObjectType");
    const ObjectRef ref(text);
    const qv::RedrawScope atOnce(true, true);
    // First, so that the edit is over also when a listener of String raises an error or deletes the text.
    textDataOf(text)->editing = false;
    if (ref) qv::markForRepaint(text);
    if (ref && string) storeEditedString(ref, string);
    if (ref) text_request_redraw(text);
}

void GetObjectTextInfo(GObject_tag* text, TextEditInfo* info) {
    requireText(text, "GetObjectTextInfo", "ZEVRA:qv:text:GetObjectTextInfo:UnexpectedObjectType");
    *info = {};
    // Measured first: that runs listeners of the axes, and the pointers below must still be valid afterwards.
    const ObjectRef ref(text);
    TextPtr string(newJoinedString(textDataOf(text)->string));
    text_string_bounds(text, string.get(), &info->bounds);
    if (!ref) return;

    const TextData& data = *textDataOf(text);
    info->window = gf_window(get_parent_figure(text));
    info->string = string.release();
    info->font = uiGetDeviceFont(info->window, data.font.get());
    info->foreground = data.color.get();
    info->background = colorBehind(text);
    info->horizontalAlignment = data.horizontalAlignment;
    info->verticalAlignment = data.verticalAlignment;
}

void GetObjectTextBounds(GObject_tag* text, const char* string, zkrect* bounds) {
    requireText(text, "GetObjectTextBounds", "ZEVRA:qv:text:GetObjectTextBounds:UnexpectedObjectType");
    text_string_bounds(text, string, bounds);
}
