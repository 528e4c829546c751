// The dialog for choosing files to open, a file to write or a folder. See file_choice.h for its rules.
#include <Xm/Form.h>
#include <Xm/Label.h>
#include <Xm/List.h>
#include <Xm/PushB.h>
#include <Xm/RowColumn.h>
#include <Xm/TextF.h>

#include "platform/core/utilities.h"
#include "platform/window/dialogs.h"
#include "platform/window/events/events.h"
#include "platform/window/file_choice.h"
#include "platform/window/text/glyphs.h"
#include "platform/window/x11/modal_dialog.h"

namespace fs = std::filesystem;

namespace {

// Runs a modal Motif dialog again and again until the input names an acceptable file, set of files
// or folder, or the user cancels. Callbacks from the lists and the filter menu only change the
// state; takeInput judges it after the dialog has been accepted. enter keeps the folder, its
// listing and the lists in step, and propose does so for the chosen names and the name field. The
// result goes back in the caller's SelectFileParamInfo, whose mode is cast directly to Purpose, so
// the enumerators must keep their numbers.
enum class Purpose { folder = 0, save = 1, open = 2 };

constexpr int gap = 6, dialogWidth = 480, visibleRows = 12;
constexpr int listsMeetAt = 40;  // percent of the width

// {"a.m", "b.m"} becomes "a.m;b.m". Both the name field and the result for the caller have this
// form.
std::string joined(const std::vector<std::string>& names) {
    std::string all;
    for (const std::string& name : names) all += (all.empty() ? "" : ";") + name;
    return all;
}

// `names` must be the vector that the list was last filled from, since rows are matched to names
// by index alone.
std::vector<std::string> selectedIn(Widget list, const std::vector<std::string>& names) {
    std::vector<std::string> selected;
    for (size_t row : selectedRows(list))
        if (row < names.size()) selected.push_back(names[row]);
    return selected;
}

// Attaches a row of the form right above another one, or at the bottom if `below` is null.
void attachAbove(Widget row, Widget below) {
    // The form ignores XmNbottomWidget when the attachment is XmATTACH_FORM, so one call serves
    // both cases.
    XtVaSetValues(row, XmNleftAttachment, XmATTACH_FORM, XmNrightAttachment, XmATTACH_FORM, XmNbottomAttachment,
                  below ? XmATTACH_WIDGET : XmATTACH_FORM, XmNbottomWidget, below, XmNbottomOffset, below ? gap : 0,
                  nullptr);
}

Widget makeLabel(Widget form, std::string_view text) {
    const Widget label =
        XtVaCreateManagedWidget("label", xmLabelWidgetClass, form, XmNalignment, XmALIGNMENT_BEGINNING, nullptr);
    setWidgetLabel(label, XmNlabelString, text);
    XtVaSetValues(label, XmNrecomputeSize, False, nullptr);  // later texts do not resize the dialog
    return label;
}

// The question is a dialog of its own on top of `asking`. Anything but accepting it counts as a
// no.
bool mayReplace(const std::string& name, const ModalDialog& asking) {
    ModalDialog question("Replace File", "Replace", &asking);
    attachAbove(makeLabel(question.contents(), "\"" + name + "\" exists already. Do you want to replace it?"), nullptr);
    return question.run();
}

// Construct it, then call choose once. The callbacks hold a plain pointer to the object, so it
// must stay in place while its widgets exist.
class FileDialog {
public:
    explicit FileDialog(const SelectFileParamInfo& info)
        : purpose_(static_cast<Purpose>(info.mode)),
          takesSeveral_(purpose_ == Purpose::open && info.multiSelect),
          dialog_(info.title, purpose_ == Purpose::open   ? "Open"
                              : purpose_ == Purpose::save ? "Save"
                                                          : "Choose") {
        for (int i = 0; i < info.count; ++i) filters_.push_back(info.patterns[i]);
        patterns_ = filters_.empty() ? "*" : filters_[0];
        // The widgets must exist before enter and propose, which write into them.
        makeWidgets(info);
        // A position of 0, 0 counts as none given.
        if (info.x != 0 || info.y != 0) dialog_.placeAt(info.x, info.y);
        std::error_code error;
        const fs::path here = fs::current_path(error);
        const fs::path start = resolveName(error ? "/" : here, info.startDirectory ? info.startDirectory : "");
        // Falls back from the requested folder to the current one, and to "/" if the current one
        // cannot be determined.
        enter(isFolder(start) ? start : error ? "/" : here);
        if (info.defaultName) propose({info.defaultName});
    }

    // Returns false when the user cancels.
    bool choose(SelectFileParamInfo& info) {
        // Refused input brings the dialog back with its contents as they were. On cancel `info` is
        // left untouched.
        do {
            if (!dialog_.run()) return false;
        } while (!takeInput());
        // Appending an empty name adds the final slash: "/tmp" becomes "/tmp/", while "/" stays as
        // it is. The copies are not freed here.
        info.directory = utStrdup((folder_ / "").c_str());
        info.names = purpose_ == Purpose::folder ? nullptr : utStrdup(joined(names_).c_str());
        // On input this field said whether several files may be chosen; on return it holds the
        // index of the filter, counted from 0.
        info.multiSelect = filter_;
        return true;
    }

private:
    template <void (FileDialog::*Handler)(Widget, XtPointer)>
    void on(Widget widget, const char* callback) {
        // Xt takes a plain function, so the handler is a template argument and the lambda captures
        // nothing; the object travels as client data. ws_RunHandler keeps exceptions from passing
        // through the toolkit's C code.
        XtAddCallback(
            widget, callback,
            [](Widget source, XtPointer self, XtPointer details) {
                ws_RunHandler([=] { (static_cast<FileDialog*>(self)->*Handler)(source, details); });
            },
            this);
    }

    // From the top: the folder's path, the lists, the name, the filters, and a line that says why a name was refused.
    void makeWidgets(const SelectFileParamInfo& info) {
        const Widget form = dialog_.contents();
        const bool showsFiles = purpose_ != Purpose::folder;
        path_ = makeLabel(form, " ");
        XtVaSetValues(path_, XmNwidth, onThisScreen(dialogWidth), XmNtopAttachment, XmATTACH_FORM, XmNleftAttachment,
                      XmATTACH_FORM, XmNrightAttachment, XmATTACH_FORM, nullptr);
        // Made before the lists, because they are attached to its top edge.
        const Widget caption = makeLabel(form, showsFiles ? "File name:" : "Folder name:");
        // The folders take the left 40 percent and the files 41 to 100. When a folder is chosen
        // there is no file list, files_ stays null and the folders get the full width.
        folders_ = makeList("folders", XmBROWSE_SELECT, 0, showsFiles ? listsMeetAt : 100, caption);
        on<&FileDialog::onFolderSelected>(folders_, XmNbrowseSelectionCallback);
        if (showsFiles) {
            files_ =
                makeList("files", takesSeveral_ ? XmEXTENDED_SELECT : XmBROWSE_SELECT, listsMeetAt + 1, 100, caption);
            on<&FileDialog::onFilesSelected>(files_,
                                             takesSeveral_ ? XmNextendedSelectionCallback : XmNbrowseSelectionCallback);
        }
        name_ = makeField(form, "name");
        const Widget filters = showsFiles && info.count > 0 ? makeFilterMenu(info) : nullptr;
        remark_ = makeLabel(form, " ");
        // The rows are stacked from the bottom up, each on the one below. The lists hang between
        // the path and the caption and so take up whatever height is left.
        attachAbove(remark_, nullptr);
        if (filters) attachAbove(filters, remark_);
        attachAbove(name_, filters ? filters : remark_);
        attachAbove(caption, name_);
        // Must follow attachAbove, which has set the usual gap; the caption is to sit right on its
        // field.
        XtVaSetValues(caption, XmNbottomOffset, 0, nullptr);
        dialog_.startWithFocusOn(name_);
    }

    Widget makeList(const char* name, int policy, int left, int right, Widget below) {
        const Widget list = XmCreateScrolledList(dialog_.contents(), const_cast<char*>(name), nullptr, 0);
        XtVaSetValues(list, XmNselectionPolicy, policy, XmNvisibleItemCount, visibleRows, nullptr);
        // The list lies in a scrolled window, and it is that parent which is the form's child and
        // takes the attachments.
        XtVaSetValues(XtParent(list), XmNtopAttachment, XmATTACH_WIDGET, XmNtopWidget, path_, XmNtopOffset, gap,
                      XmNleftAttachment, XmATTACH_POSITION, XmNleftPosition, left, XmNrightAttachment,
                      XmATTACH_POSITION, XmNrightPosition, right, XmNbottomAttachment, XmATTACH_WIDGET, XmNbottomWidget,
                      below, XmNbottomOffset, gap, XmNresizable, False, nullptr);
        XtManageChild(list);
        on<&FileDialog::onDoubleClick>(list, XmNdefaultActionCallback);
        return list;
    }

    Widget makeFilterMenu(const SelectFileParamInfo& info) {
        Widget choices = XmCreatePulldownMenu(dialog_.contents(), const_cast<char*>("choices"), nullptr, 0);
        // The position of a button in the menu is the index of its filter, and onFilterChosen
        // relies on that. Another item among them would shift the filters.
        for (int i = 0; i < info.count; ++i) {
            const char* description = info.descriptions ? info.descriptions[i] : nullptr;
            const Widget choice = XtVaCreateManagedWidget("choice", xmPushButtonWidgetClass, choices, nullptr);
            setWidgetLabel(choice, XmNlabelString, description && *description ? description : info.patterns[i]);
            on<&FileDialog::onFilterChosen>(choice, XmNactivateCallback);
        }
        Arg pulldown = {const_cast<char*>(XmNsubMenuId), reinterpret_cast<XtArgVal>(choices)};
        const Widget menu = XmCreateOptionMenu(dialog_.contents(), const_cast<char*>("filters"), &pulldown, 1);
        setWidgetLabel(menu, XmNlabelString, "Files of type:");
        XtManageChild(menu);
        return menu;
    }

    void onFolderSelected(Widget, XtPointer) {
        // For files, selecting a folder leaves the name field alone, so a name already typed is
        // not lost.
        if (purpose_ == Purpose::folder) propose(selectedIn(folders_, listing_.folders));
    }
    void onFilesSelected(Widget, XtPointer) { propose(selectedIn(files_, listing_.files)); }
    void onFilterChosen(Widget choice, XtPointer) {
        // The resource is a short, and XtVaGetValues writes exactly that size through the pointer.
        short index = 0;
        XtVaGetValues(choice, XmNpositionIndex, &index, nullptr);
        filter_ = index;
        patterns_ = filters_.at(index);
        enter(folder_);
    }
    // Return in a list also calls this, but is left to the dialog's default button.
    void onDoubleClick(Widget list, XtPointer details) {
        const XEvent* event = static_cast<XmListCallbackStruct*>(details)->event;
        if (event && event->type == KeyPress) return;
        if (list == files_) return dialog_.accept();
        enterSelectedFolder();
    }

    void enter(const fs::path& folder) {
        folder_ = folder;
        listing_ = listFolder(folder_, patterns_);
        setWidgetLabel(path_, XmNlabelString, "Folder: " + folder_.string());
        // A remark about the previous input no longer applies in the new listing.
        setWidgetLabel(remark_, XmNlabelString, " ");
        fillList(folders_, listing_.folders);
        if (files_) fillList(files_, listing_.files);
    }

    bool enterSelectedFolder() {
        const std::vector<std::string> selected = selectedIn(folders_, listing_.folders);
        if (selected.empty()) return false;
        enter(resolveName(folder_, selected[0]));
        // When saving, the name is kept while the user moves between folders. Otherwise it
        // belonged to the folder just left.
        if (purpose_ != Purpose::save) propose({});
        return true;
    }

    void propose(std::vector<std::string> names) {
        names_ = std::move(names);
        // The field gets the validUtf8 form while names_ keeps the original bytes. takeInput
        // compares the two to detect an edit.
        XmTextFieldSetString(name_, validUtf8(joined(names_)).data());
        XmTextFieldSetInsertionPosition(name_, XmTextFieldGetLastPosition(name_));
    }

    // Returns false so that callers can refuse and leave in one statement.
    bool refuse(const std::string& reason) {
        setWidgetLabel(remark_, XmNlabelString, reason);
        return false;
    }

    // Handles the accepted input. Returns true if it is a final choice, which is then in folder_ and names_.
    bool takeInput() {
        // Return in the folder list opens the selected folder instead of ending the dialog; with
        // nothing selected, the input is judged as usual.
        if (dialog_.wasAcceptedByKey() && XmGetFocusWidget(folders_) == folders_ && enterSelectedFolder()) return false;
        // The field cannot show every byte of a name, so its text is used only if the user has changed it.
        const std::string typed = textOfField(name_);
        // Edited text is one name, even with semicolons: if "a;b" stood for two files, changing it
        // to "a;c" asks for a single file "a;c".
        if (typed != validUtf8(joined(names_))) names_ = {typed};
        // Several names can only come from the file list, so folders, patterns and endings need
        // not be considered.
        if (names_.size() > 1) return allExist();

        const std::string name = names_.empty() ? "" : names_[0];
        const fs::path path = resolveName(folder_, name);
        if (purpose_ == Purpose::folder) {
            if (!isFolder(path)) return refuse("There is no such folder.");
            folder_ = path;
            return true;
        }
        // With no name given, the button opens the folder that is selected.
        if (name.empty() && enterSelectedFolder()) return false;
        if (isFolder(path)) return browse(path);
        if (!isFolder(path.parent_path())) return refuse("There is no such folder.");
        // A typed "*.txt" becomes the pattern and lists the folder anew, unless a file really has
        // that name. It holds until a filter is chosen.
        if (name.find('*') != std::string::npos && !isTaken(path)) {
            patterns_ = path.filename();
            return browse(path.parent_path());
        }
        return takeFile(path);
    }

    bool browse(const fs::path& folder) {
        enter(folder);
        // Clears the name, or the next acceptance would judge the same input again.
        propose({});
        return false;
    }

    bool allExist() {
        // The first missing file is reported, and one is enough to refuse the whole selection.
        for (const std::string& name : names_)
            if (!isTaken(folder_ / name)) return refuse("\"" + name + "\" does not exist.");
        return true;
    }

    bool takeFile(fs::path path) {
        // An existing name is taken as it stands, so a file without the usual ending can still be
        // chosen. The checks below apply to the completed name.
        if (!isTaken(path)) path.replace_filename(withDefaultEnding(path.filename(), patterns_));
        if (purpose_ == Purpose::open && !isTaken(path)) return refuse("There is no such file.");
        // Checked once more, since the name with its ending may be that of a folder.
        if (isFolder(path)) return browse(path);
        if (purpose_ == Purpose::save && isTaken(path) && !mayReplace(path.filename(), dialog_)) return false;
        // The name may have led to another folder: for /tmp/sub/a.txt, folder_ becomes /tmp/sub
        // and names_ holds a.txt.
        folder_ = path.parent_path();
        names_ = {path.filename()};
        return true;
    }

    // Declared ahead of takesSeveral_ and dialog_, whose initializers read it.
    const Purpose purpose_;
    const bool takesSeveral_;
    std::vector<std::string> filters_;
    int filter_ = 0;
    std::string patterns_;  // those of the filter, unless the user has typed others
    fs::path folder_;
    FolderListing listing_;
    std::vector<std::string> names_;  // the names last put into the name field

    // Declared after the state above, so it is destroyed before what its callbacks use.
    ModalDialog dialog_;
    Widget path_ = nullptr, folders_ = nullptr, files_ = nullptr, name_ = nullptr, remark_ = nullptr;
};

}  // namespace

// Without a display no dialog is built, and the result is 0 as for a cancel.
int showFileDialog(SelectFileParamInfo* info) { return displayConnected() && FileDialog(*info).choose(*info); }
