/*
 * Carries out the choices of a figure's File and Help menus, by handing command strings to the
 * interpreter or by calling the toolkit of the figure's kind of window. Guard objects make the
 * figure current, show the watch and, for File items, expose the handle; pointer and visibility
 * are put back when they go out of scope. Choice runs a command and shows its failure in the
 * figure's window. Dialogs and commands can run callbacks that delete the figure, so it is held
 * through an ObjectRef and tested again afterwards.
 */
#include "peers/default_menu_commands.h"

#include <optional>

#include "figure/figure_data.h"
#include "include/figures.h"
#include "include/internal/root_services.h"
#include "object_model/listeners/callbacks.h"
#include "platform/core/script/interpreter.h"
#include "platform/window/dialogs.h"

using namespace qv;

namespace {

// The figure is current and shows the watch while a command runs.
class BusyFigure {
public:
    BusyFigure(GObject_tag* figure, const DefaultMenuToolkit& toolkit) : figure_(figure), toolkit_(toolkit) {
        setRootCurrentFigureHandle(get_root_object(), figure);
        show(POINTER_WATCH);
    }
    BusyFigure(const BusyFigure&) = delete;
    ~BusyFigure() {
        // The pointer is taken from the figure's data at this moment and not remembered from the
        // start, so a pointer that the command has set is the one shown. The figure may have been
        // deleted by then.
        if (figure_) show(figureDataOf(figure_.get()).pointer);
    }

private:
    void show(int pointer) const {
        if (gf_window(figure_.get())) toolkit_.showPointer(figure_.get(), pointer);
    }
    ObjectRef figure_;
    const DefaultMenuToolkit& toolkit_;
};

// Commands find their figure as the current one, which a hidden handle never is. Listeners are not told, so that the
// value comes back on every path.
class VisibleHandle {
public:
    explicit VisibleHandle(GObject_tag* figure)
        : figure_(figure), before_(std::exchange(figure->handleVisibility, on)) {}
    VisibleHandle(const VisibleHandle&) = delete;
    ~VisibleHandle() {
        if (figure_) figure_.get()->handleVisibility = before_;
    }

private:
    static constexpr int on = 0;
    ObjectRef figure_;
    int before_;
};

// One choice of an item. Who uses the menus may not see the terminal, so a failure is reported in the window too.
class Choice {
public:
    Choice(GObject_tag* figure, const char* label, const DefaultMenuToolkit& toolkit)
        : figure_(figure), label_(label), toolkit_(toolkit) {}

    // With the figure as the callback object. Returns true when the command ran without an error.
    bool run(const std::string& command) const {
        const ArrayPtr text(dqMakeText(command.c_str()));
        // Running the text as a callback is what lets a command use gcbo, as the Properties item
        // does. evaluate sets no callback object.
        const CallbackPtr callback(MatrixToQCallback(text.get()));
        const bool ran = goCallInternalCallback(figure_.get(), callback.get(), label_, nullptr, nullptr, nullptr,
                                                dqCreateDoubleMatrix(0, 0, 0));
        if (!ran) showError();
        return ran;
    }
    void evaluate(const std::string& command) const {
        // Zero means success. The message goes to the terminal as well as to the window.
        if (inEvalCmd(command.c_str(), 1) == 0) return;
        utPrintf("%s\n", dqGetLastErrMsg());
        showError();
    }

private:
    void showError() const {
        // The command may have deleted the figure or its window before it failed, and then there
        // is nowhere to show a message.
        if (figure_ && gf_window(figure_.get())) toolkit_.showMessage(figure_.get(), dqGetLastErrMsg());
    }
    ObjectRef figure_;
    const char* label_;
    const DefaultMenuToolkit& toolkit_;
};

std::optional<std::string> chooseFile(const char* title, const char* pattern, int mode) {
    SelectFileParamInfo request = {};
    request.title = title;
    // The request points at this function's own parameter, so it must not be used after the
    // return.
    request.patterns = &pattern;
    request.count = 1;
    request.mode = mode;
    if (!wsSelectFile(&request)) return std::nullopt;
    // The two strings of the request are released on return. They are joined as they come, without
    // a separator, and a null one counts as empty.
    const TextPtr folder(request.directory), name(request.names);
    return std::string(folder ? folder.get() : "") + (name ? name.get() : "");
}
constexpr int toWrite = 1, toOpen = 2;

bool saveTo(const char* path, const Choice& choice) { return choice.run("print -dqfile " + inQuoteWord(path)); }

void saveAs(const ObjectRef& figure, const Choice& choice, const DefaultMenuToolkit& toolkit) {
    const std::optional<std::string> path = chooseFile("Save Figure Window", "*.fig", toWrite);
    if (path && figure) setRootCurrentFigureHandle(get_root_object(), figure.get());  // callbacks ran meanwhile
    // The figure is tested before the save and again after it, since both the dialog and the print
    // command can delete it. The path is noted after a successful save, so a failed one does not
    // change what Save writes to.
    if (!path || !figure || !saveTo(path->c_str(), choice)) return;
    if (figure) toolkit.noteSavedFile(figure.get(), path->c_str());
}

}  // namespace

void fileMenuActivate(GObject_tag* figure, FileItem item, const char* label, const DefaultMenuToolkit& toolkit) {
    const ObjectRef ref(figure);
    // This must come before BusyFigure, which makes the figure current, because a hidden handle
    // cannot be current. Destruction runs the other way round: the pointer returns first, then the
    // visibility.
    const VisibleHandle visible(figure);
    const BusyFigure busy(figure, toolkit);
    if (!gf_window(ref.get())) return;
    const Choice choice(figure, label, toolkit);
    switch (item) {
        case FileItem::newScript:
            return choice.evaluate("edit");
        case FileItem::newFigure:
            return choice.evaluate("figure;");
        case FileItem::open:
            if (const auto path = chooseFile("Open Q-File", "*.q", toOpen))
                choice.evaluate("edit " + inQuoteWord(path->c_str()));
            return;
        case FileItem::close:
            return toolkit.requestClose(figure);
        case FileItem::save:
            if (const char* path = toolkit.savedFile(figure)) saveTo(path, choice);
            return;
        case FileItem::saveAs:
            return saveAs(ref, choice, toolkit);
        case FileItem::pagePosition:
            return void(choice.run("pagedlg"));
        case FileItem::print:
            return void(choice.run("printdlg"));
        case FileItem::properties:
            return void(choice.run("propedit(gcbo)"));
    }
}

void helpMenuActivate(GObject_tag* figure, HelpItem item, const char* label, const DefaultMenuToolkit& toolkit) {
    const ObjectRef ref(figure);
    const BusyFigure busy(figure, toolkit);
    // The raw pointer is used below, so the reference must first show that the figure still
    // exists.
    if (!ref) return;
    if (item == HelpItem::about)
        toolkit.showAboutBox(figure);
    else
        Choice(figure, label, toolkit).run("doc");
}
