// The Java field that lies over a text while it is edited (TextObjectEdit.java). A figure makes one when it first needs
// it, and keeps it. See plot_objects/text/text_editing.cpp for the text's side.
#include "figure/input/posted_input.h"
#include "figure/window/java_frame.h"
#include "include/internal/axes_services.h"
#include "include/internal/root_services.h"
#include "include/internal/text_editing.h"
#include "peers/java/peer_call.h"
#include "peers/java/posted_peer_input.h"
#include "platform/java/array_elements.h"
#include "platform/window/events/queue.h"
#include "platform/window/text/glyphs.h"
#include "plot_objects/text/text_object.h"

using namespace qv::javaPeers;
using qv::EditedString;
using qv::ObjectRef;

namespace {

constexpr char peerClass[] = "com/tavrin/qv/peer/TextObjectEdit";
java::Constructor create(peerClass, "()V");
java::Method holdKeys(peerClass, "holdKeys", "()V");
java::Method takeFocus(peerClass, "EXTERNAL_RequestControlFocus", "()V");
java::Method addControl(peerClass, "addControl", "(Lcom/tavrin/qv/peer/UIComponentParent;I)V");
java::Method removeControl(peerClass, "removeControl", "()V");
java::Method setString(peerClass, "setControlString", "([Ljava/lang/String;)V");
java::Method getString(peerClass, "getControlString", "()[Ljava/lang/String;");
java::Method setBackgroundColor(peerClass, "setControlBackgroundColor", "(Ljava/awt/Color;)V");
java::Method setForegroundColor(peerClass, "setControlForegroundColor", "(Ljava/awt/Color;)V");
java::Method setPosition(peerClass, "EXTERNAL_SetPosition", "(DDDD)V");
java::Method setVisible(peerClass, "setControlVisible", "(Z)V");
java::Method setFont(peerClass, "setControlFont", "(Ljava/lang/String;DII)V");
java::Method setTextAlign(peerClass, "setControlTextAlign", "(I)V");
java::Method setTextVertAlign(peerClass, "setControlTextVertAlign", "(I)V");

class TextObjEditJavaView final : public TextEditView, public DefaultJavaViewContainer {
public:
    explicit TextObjEditJavaView(GObject_tag* figure) : figure_(figure) { createPeerView(nullptr); }
    ~TextObjEditJavaView() override { destroyPeerView(nullptr); }

    // Also a text that is being deleted, which ends its edit itself.
    GObject_tag* getEditedObject() const { return edited_.record(); }
    // Both run listeners, which may delete the figure and this view with it.
    void beginEdit(GObject_tag* text, EditedString);
    void endEdit();
    std::optional<std::string> typedText();

    void onPeerAction(xzjObject*) override { endEdit(); }
    xzjObject* createPeer(DisplayManager*) override { return create().release(); }
    void attachPeer(DisplayManager*) override { callPeer(*this, addControl, {getContainerJavaPeer(figure_), 0}); }
    void detachPeer(DisplayManager*) override { callPeer(*this, removeControl); }
    void updatePeer(bool) override {}
    JavaEventMap getEventMap() override { return {{"UicontrolAction", invokePeerActionHandler}}; }

private:
    GObject_tag* figure_;
    ObjectRef edited_;
};

TextObjEditJavaView* viewOf(GObject_tag* figure) {
    return static_cast<TextObjEditJavaView*>(get_figure_TextEditView(figure));
}

// Null once the text or its figure has gone, or the edit has ended.
TextObjEditJavaView* viewEditing(const ObjectRef& text) {
    TextObjEditJavaView* view = text ? viewOf(get_parent_figure(text.get())) : nullptr;
    return view && view->getEditedObject() == text.get() ? view : nullptr;
}

void TextObjEditJavaView::beginEdit(GObject_tag* text, EditedString string) {
    const ObjectRef ref = edited_ = ObjectRef(text);
    TextEditInfo info;
    GetObjectTextInfo(text, &info);
    const TextPtr lines(info.string);
    if (viewEditing(ref) != this) return;

    if (info.background) callPeer(*this, setBackgroundColor, {awtColor(info.background)});
    callPeer(*this, setForegroundColor, {awtColor(info.foreground)});
    if (string == EditedString::reload) callPeer(*this, setString, {stringsOf(textDataOf(text)->string)});
    sendFont(*this, setFont, *get_text_font(text), get_text_font(text)->getPointSizeForJava());
    callPeer(*this, setTextAlign, {info.horizontalAlignment});
    callPeer(*this, setTextVertAlign, {info.verticalAlignment});
    const zkrect& box = info.bounds;
    callPeer(*this, setPosition, {box.left, box.bottom, box.right - box.left, box.bottom - box.top});
    callPeer(*this, setVisible, {true});
}

std::optional<std::string> TextObjEditJavaView::typedText() {
    const auto lines = java::objectsIn(callPeer(*this, getString).object.get());
    if (!lines) return std::nullopt;
    std::string joined;
    const char* separator = "";
    for (const java::Ref& line : *lines) joined.append(std::exchange(separator, "\n")).append(java::textOf(line.get()));
    return joined;
}

// The text is stored last: a listener of its String may start the next edit.
void TextObjEditJavaView::endEdit() {
    const ObjectRef text = std::exchange(edited_, {});
    const std::optional<std::string> typed = text ? typedText() : std::nullopt;
    callPeer(*this, setVisible, {false});
    if (text) UpdateObjectText(text.get(), typed ? typed->c_str() : nullptr);
}

void typeInto(TextObjEditJavaView& view, const std::vector<UI_EventRecord>& keys) {
    for (const UI_EventRecord& key : keys) {
        const UI_EventRecord::Details& typed = key.details();
        if (key.getType() != UIEV_KEY_DOWN || utIsMultiByteLead(typed.keyChar)) continue;  // another event follows
        const std::u32string letter = decodeUtf8(key.typedText());
        UI_EventRecord whole;
        whole.initializeKeyDown(typed.keyCode, letter.empty() ? typed.keyChar : int(letter[0]), typed.modifiers);
        postToPeer(view.getPeer(), {.key = &whole, .kind = "key"});
    }
}

void startTextObjectEdit(GObject_tag* text) {
    const ObjectRef ref(text);
    GObject_tag* figure = get_parent_figure(text);
    if (!viewOf(figure)) set_figure_TextEditView(figure, std::make_unique<TextObjEditJavaView>(figure));
    if (TextObjEditJavaView* view = viewOf(figure)) view->beginEdit(text, EditedString::reload);
    if (viewEditing(ref)) setRootCurrentFigureHandle(get_root_object(), get_parent_figure(text));
    if (TextObjEditJavaView* view = viewEditing(ref)) callPeer(*view, holdKeys);
    ws_ProcessPendingEvents(0);
    TextObjEditJavaView* view = viewEditing(ref);
    if (!view) return;
    typeInto(*view, KeysForText::take());
    callPeer(*view, takeFocus);
}

GObject_tag* figureTextEditObject(GObject_tag* figure) {
    return viewOf(figure) ? viewOf(figure)->getEditedObject() : nullptr;
}
void figureStopTextEdit(GObject_tag* figure) {
    if (viewOf(figure)) viewOf(figure)->endEdit();
}
void figureUpdateTextEdit(GObject_tag* text, EditedString string) {
    if (TextObjEditJavaView* view = viewOf(get_parent_figure(text))) view->beginEdit(text, string);
}

class JavaEditor final : public qv::TextEditor {
public:
    JavaEditor() { qv::javaTextEditor = this; }
    GObject_tag* editedText(GObject_tag* figure) override { return figureTextEditObject(figure); }
    void start(GObject_tag* text, const UI_EventRecord*, const UI_EventRecord*) override { startTextObjectEdit(text); }
    void update(GObject_tag* text, EditedString string) override { figureUpdateTextEdit(text, string); }
    void stop(GObject_tag* figure) override { figureStopTextEdit(figure); }
    std::optional<std::string> typedText(GObject_tag* figure) override { return viewOf(figure)->typedText(); }
};
JavaEditor javaEditor;

// For post(text, 'key', k), and post(text, 'action'[, string]), which ends the edit.
bool workEditor(GObject_tag* object, const PostedInput& input) {
    const TextObjEditJavaView* view = viewEditing(ObjectRef(object));
    if (view) postToPeer(view->getPeer(), input);
    return view;
}
const qv::PostedInputSlot slot(workEditor);

}  // namespace
