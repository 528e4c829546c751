// The commands uiopenfile, uisavefile and uichoosedir: their arguments and results. The dialogs are the window layer's.
#include <strings.h>

#include <algorithm>
#include <optional>

#include "commands/full_doubles.h"
#include "object_model/gateways/gateways.h"
#include "object_model/startup/library_startup.h"
#include "object_model/values/owned_values.h"
#include "platform/window/dialogs.h"

namespace {

using qv::textOf;
using Arguments = std::span<dqArray_tag*>;

// Turns the arguments of three file commands into one Request, shows the dialog and converts the
// answer into outputs. The commands differ only by Kind, which decides the argument limits, the
// options accepted, the default title and the dialog that opens. Options, or an obsolete trailing
// position, are taken off first, and what remains is read by position. The dialog gets pointers
// into the Request, which must therefore live until ask returns. A cancelled dialog puts 0 into
// every requested output.
enum class Kind { directory, save, open };  // the modes of SelectFileParamInfo

// Runs parallel to defaultDescriptions: an entry added, removed or moved in one table needs the
// same change in the other.
const char* defaultPatterns[] = {"*.q;*.fig;*.vlt", "*.q", "*.fig", "*.vlt", "*.pdf", "*.ps", "*.svg", "*.png", "*.*"};
const char* defaultDescriptions[] = {"All ZEVRA Files",      "Q-files (*.q)",         "Figures (*.fig)",
                                     "VLT-files (*.vlt)",    "PDF documents (*.pdf)", "PostScript documents (*.ps)",
                                     "SVG drawings (*.svg)", "PNG images (*.png)",    "All Files (*.*)"};

// An empty text means "not given".
struct Request {
    std::string title, directory, name;
    // descriptions is either empty or as long as patterns; the dialog is told only one count for
    // both.
    std::vector<std::string> patterns, descriptions;
    int x = 0, y = 0;
    bool multiSelect = false;
};

// The text goes through "%s", so a percent sign in it is not read as a format.
[[noreturn]] void refuse(const char* text) { dqErrorMsgIdAndTxt("ZEVRA:FileDialog:IncorrectInput", "%s", text); }

std::string requireText(const dqArray_tag* argument, const char* otherwise) {
    if (!dqIs(argument, dqCHAR)) refuse(otherwise);
    return textOf(argument);
}

std::string requirePath(const dqArray_tag* argument, const char* otherwise) {
    std::string path = requireText(argument, otherwise);
    // splitDialogPath looks only for "/", so "work\a.q" must become "work/a.q" first.
    std::ranges::replace(path, '\\', '/');
    return path;
}

bool abbreviates(const std::string& text, const char* word) { return stringAbbreviates(text.c_str(), word); }

void splitDialogPath(const std::string& path, std::string* directory, std::string* name, std::string* filter) {
    // Splits "/tmp/a.q" into "/tmp", "a.q" and the filter "*.q". Without a slash, npos + 1 wraps
    // to 0 below and the whole path is the name.
    const size_t slash = path.rfind('/');
    // A file in the root directory keeps its "/": an empty directory would mean the current one.
    *directory = slash == std::string::npos ? "" : path.substr(0, std::max<size_t>(slash, 1));
    *name = path.substr(slash + 1);
    // A caller that passes no filter keeps a name with a star as it is.
    if (!filter) return;
    if (name->find('*') != std::string::npos)
        *filter = std::exchange(*name, "");
    else if (const size_t dot = name->rfind('.'); dot != std::string::npos)
        *filter = '*' + name->substr(dot);
}

bool readMultiSelect(const dqArray_tag* value) {
    // Tested before "on", so a text that abbreviates both words counts as "off".
    if (dqIs(value, dqCHAR) && abbreviates(textOf(value), "off")) return false;
    if (dqIs(value, dqCHAR) && abbreviates(textOf(value), "on")) return true;
    refuse("The MultiSelect parameter value must be a string specifying on/off.");
}

void readLocation(const dqArray_tag* value, Request& request) {
    if (!dqHoldsNumbers(value) || dqCount(value) != 2)
        refuse("The Location parameter value must be a 2 element vector.");
    const qv::FullDoubles place(value);
    request.x = qv::saturate<int>(place[0]);
    request.y = qv::saturate<int>(place[1]);
}

// Returns the positional arguments.
Arguments readOptions(Kind kind, Arguments all, Request& request) {
    // Counts the arguments that belong to no option pair. For ("*.q", "Open", "Location", [10 20])
    // it falls from 4 to 2, and the first two are returned. This relies on the options standing
    // last.
    size_t positional = all.size();
    for (size_t i = 0; i < all.size(); ++i) {
        if (!dqIs(all[i], dqCHAR)) continue;
        const std::string word = textOf(all[i]);
        if (word.empty()) break;
        const dqArray_tag* value = i + 1 < all.size() ? all[i + 1] : nullptr;
        // Only the open dialog knows this option; for the save dialog the word stays a positional
        // argument.
        if (kind == Kind::open && abbreviates(word, "MultiSelect"))
            request.multiSelect = readMultiSelect(value);
        else if (abbreviates(word, "Location"))
            readLocation(value, request);
        else
            continue;
        positional -= 2;
        // Steps over the value, so that a text such as "on" is not examined as an option name.
        ++i;
    }
    // Filter, title and file are all that can remain.
    if (positional > 3) refuse("Unrecognized input arguments.");
    return all.first(positional);
}

bool isObsoleteForm(Arguments all) {
    // The forms are filter, title, X, Y and filter, title, file, X, Y. They cannot be mistaken for
    // a Location pair, where the last argument but one is text.
    return (all.size() == 4 || all.size() == 5) && std::ranges::all_of(all.last(2), dqHoldsNumbers);
}

// The form that ends in X, Y. Returns the arguments before them.
Arguments readObsoletePlace(Arguments all, Request& request) {
    dqWarningMsgIdAndTxt("ZEVRA:FileDialog:ObsoletedSyntax",
                         "This syntax has been obsoleted. Please refer to help or documentation for new syntax.");
    const dqArray_tag *x = all[all.size() - 2], *y = all.back();
    // Two empty arrays pass together, but an empty one beside a number does not.
    if (dqHoldsNothing(x) != dqHoldsNothing(y)) refuse("Both X and Y arguments must be specified for the position.");
    if (!dqHoldsNothing(y) && std::isnan(dqFirstValue(y))) refuse("Y argument must be numeric");
    if (!dqHoldsNothing(x) && std::isnan(dqFirstValue(x))) refuse("X argument must be numeric");
    request.x = qv::saturate<int>(dqFirstValue(x));
    request.y = qv::saturate<int>(dqFirstValue(y));
    return all.first(all.size() - 2);
}

void readFilters(const dqArray_tag* filters, Request& request) {
    constexpr const char* badShape = "FILTERSPEC argument must be a string or an M by 1 or M by 2 cell array.";
    // A plain text can carry more than a filter: "src/a.q" also sets the directory "src" and the
    // name "a.q". An empty cell array comes here too and is refused by requirePath, as it is not
    // text.
    if (!dqIs(filters, dqCELL) || dqHoldsNothing(filters)) {
        std::string pattern;
        splitDialogPath(requirePath(filters, badShape), &request.directory, &request.name, &pattern);
        if (!pattern.empty()) request.patterns = {pattern};
        return;
    }
    if (dqGetN(filters) > 2) refuse(badShape);
    // Cells are numbered by columns, so in a 2 by 2 array cells 0 and 1 are patterns, 2 and 3
    // their descriptions.
    for (int i = 0; i < dqCount(filters); ++i)
        (i < dqRows(filters) ? request.patterns : request.descriptions)
            .push_back(requireText(dqCellAt(filters, i), "All elements of FILTERSPEC cell array must be strings."));
}

Request readRequest(Kind kind, Arguments arguments) {
    Request request;
    if (kind != Kind::directory)
        arguments =
            isObsoleteForm(arguments) ? readObsoletePlace(arguments, request) : readOptions(kind, arguments, request);
    if (arguments.size() > 1) request.title = requireText(arguments[1], "TITLE argument must be a string.");
    if (kind == Kind::directory) {
        if (!arguments.empty()) request.directory = requirePath(arguments[0], "STARTPATH argument must be a string.");
        // Any pattern will do here; it keeps ask from putting in the default file patterns.
        request.patterns = {"*"};
    } else if (!arguments.empty()) {
        readFilters(arguments[0], request);
    }
    // Read after the filter, so the directory and name given here replace those found in it.
    if (arguments.size() > 2)
        splitDialogPath(requirePath(arguments[2], "File argument must be a string."), &request.directory, &request.name,
                        nullptr);
    // Indexed by Kind, so the order must follow its enumerators.
    constexpr const char* titles[] = {"Select Directory to Open", "Select File to Write", "Select File to Open"};
    if (request.title.empty()) request.title = titles[static_cast<int>(kind)];
    return request;
}

struct Choice {
    std::string directory, names;
    int filter;  // from 0
};

// The pointers hold only as long as the texts exist and are not changed.
std::vector<const char*> pointersTo(const std::vector<std::string>& texts) {
    std::vector<const char*> pointers;
    for (const std::string& text : texts) pointers.push_back(text.c_str());
    return pointers;
}

std::optional<Choice> ask(Kind kind, const Request& request) {
    const auto orNull = [](const std::string& text) { return text.empty() ? nullptr : text.c_str(); };
    std::vector<const char*> patterns = pointersTo(request.patterns), descriptions = pointersTo(request.descriptions);
    // Both lists are replaced together, so that their lengths still agree.
    if (patterns.empty()) {
        patterns.assign(std::begin(defaultPatterns), std::end(defaultPatterns));
        descriptions.assign(std::begin(defaultDescriptions), std::end(defaultDescriptions));
    }
    SelectFileParamInfo info = {};
    info.title = svXlate(request.title.c_str());
    info.x = request.x;
    info.y = request.y;
    info.startDirectory = orNull(request.directory);
    info.defaultName = orNull(request.name);
    info.patterns = patterns.data();
    info.descriptions = descriptions.empty() ? nullptr : descriptions.data();
    info.count = static_cast<int>(patterns.size());
    info.defaultPatterns = defaultPatterns;
    info.defaultDescriptions = defaultDescriptions;
    info.mode = static_cast<decltype(info.mode)>(kind);
    info.multiSelect = request.multiSelect;
    const bool chosen = kind == Kind::directory ? wsSelectDir(&info) : wsSelectFile(&info);
    // Taken over before the test of chosen, so that the texts are released after a cancel as well.
    const TextPtr directory(info.directory), names(info.names);
    if (!chosen) return std::nullopt;
    // multiSelect goes in as a flag, but after the call it is read as the index of the chosen
    // filter.
    return Choice{directory ? directory.get() : "", names ? names.get() : "", info.multiSelect};
}

dqArray_tag* namesOf(const std::string& joined, bool multiSelect) {
    // Names arrive joined by semicolons: "a.q;b.q" has one and gives a 1 by 2 cell array. A single
    // name stays plain text, and without multiSelect a semicolon is part of the name.
    const int count = multiSelect ? 1 + static_cast<int>(std::ranges::count(joined, ';')) : 1;
    if (count == 1) return dqMakeText(joined.c_str());
    dqArray_tag* names = dqCreateCellMatrix(1, count);
    size_t start = 0;
    for (int i = 0; i < count; ++i) {
        // For the last name end is npos, and substr then takes all that is left.
        const size_t end = joined.find(';', start);
        dqPutInCell(names, i, dqMakeText(joined.substr(start, end - start).c_str()));
        start = end + 1;
    }
    return names;
}

void qvFileDialog(Kind kind, int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    const bool isDirectory = kind == Kind::directory;
    // Open takes three positional arguments and two option pairs, which makes 7; save has one
    // pair, which makes 5. The obsolete form with a file also needs 5.
    const qv::ArgumentCounts counts = {.maxOutputs = isDirectory ? 1 : 3,
                                       .maxInputs = isDirectory          ? 2
                                                    : kind == Kind::open ? 7
                                                                         : 5};
    utLongjmpIfInterruptPending();
    qv::runGateway(counts, nlhs, nrhs, [&] {
        const Request request = readRequest(kind, {prhs, static_cast<size_t>(nrhs)});
        const std::optional<Choice> choice = ask(kind, request);
        if (!choice) {
            // The first output is filled even when nlhs is 0.
            std::generate_n(plhs, std::max(nlhs, 1), [] { return dqMakeDouble(0); });
            return;
        }
        plhs[0] = isDirectory ? dqMakeText(choice->directory.c_str()) : namesOf(choice->names, request.multiSelect);
        if (nlhs > 1) plhs[1] = dqMakeText(choice->directory.c_str());
        // Callers count filters from 1, so the first pattern is reported as 1.
        if (nlhs > 2) plhs[2] = dqMakeDouble(choice->filter + 1);
    });
    utLongjmpIfInterruptPending();
}

void qvFileOpenDialog(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qvFileDialog(Kind::open, nlhs, plhs, nrhs, prhs);
}
void qvFileSaveDialog(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qvFileDialog(Kind::save, nlhs, plhs, nrhs, prhs);
}
void qvDirectoryDialog(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    qvFileDialog(Kind::directory, nlhs, plhs, nrhs, prhs);
}
const qv::GatewaySlot slots[] = {
    {"uiopenfile", qvFileOpenDialog}, {"uisavefile", qvFileSaveDialog}, {"uichoosedir", qvDirectoryDialog}};

}  // namespace
