// print and openfigure: figures as pages, and as files that can be opened again.
#include <algorithm>

#include "host/host.h"
#include "platform/core/data_files/data_files.h"
#include "platform/core/error_advice.h"
#include "platform/core/name_case.h"
#include "platform/printing/document_proxy.h"
#include "platform/printing/print.h"

namespace program {
namespace {

// Gives the field name right after the first "properties" in the path, or "" when that word is
// missing or stands last. For {"children", "properties", "UserData", "x"} the holder is at index
// 1, three entries remain from there, and the result is "UserData".
std::string propertyOnPath(const std::vector<std::string>& fields) {
    const auto holder = std::ranges::find(fields, "properties");
    return fields.end() - holder > 1 ? holder[1] : "";
}

void saveFigure(double figure, const std::string& path) {
    const dqArray_tag* saved = call("handle2struct", {dqMakeDouble(figure)});
    // Starts out as a failure, so that a structure that comes back empty is reported in the same
    // way as a file that cannot be written. A real write replaces both the text and the list of
    // omitted values.
    vltWritten written = {"The figure's Serializable is off", {}};
    if (!dqHoldsNothing(saved)) written = vltWrite(path.c_str(), "figure", saved);
    if (!written.failure.empty()) hcRaiseCannotWrite(path.c_str(), written.failure.c_str());
    // One warning for each omitted value, so a property that holds two of them is named twice.
    for (const std::vector<std::string>& fields : written.omitted)
        dqWarningMsgIdAndTxt("ZEVRA:figfile:ValueNotSaved",
                             "A value in the property %s cannot be saved; [] takes its place.",
                             propertyOnPath(fields).c_str());
}

[[noreturn]] void refuseOptions() {
    // The error is thrown here and caught at once, so that the advice is added while it is being
    // handled. The bare throw then passes the same error on, which also keeps the promise of
    // [[noreturn]].
    try {
        dqErrMsg(StandardError::unknownOption);
    } catch (...) {
        dqAdvise("It prints the current figure, which figure(h) chooses, as in: print -dpng plot.png");
        throw;
    }
}

// print [-d<format>] <path>: the current figure on a page, as an image or as a figure file. Without a format, and with
// -dqfile as the File menu sends it, the name's ending decides.
void print(int, dqArray_tag**, int nrhs, dqArray_tag** prhs) {
    if (nrhs < 1) dqErrMsg(StandardError::notEnoughInputs);
    // The path is the last argument and the format, if given, the first. With one argument the
    // default takes the place of the format and passes the test for "-d" below.
    std::string path = text(prhs[nrhs - 1]), format = nrhs > 1 ? text(prhs[0]) : "-dqfile";
    if (nrhs > 2 || !format.starts_with("-d")) refuseOptions();
    // A lone word such as -dpng is a format whose file name was forgotten. With a dot in it, as in
    // -draft.png, it is accepted as a name.
    if (nrhs == 1 && path.starts_with("-d") && path.find('.') == std::string::npos)
        dqErrorMsgIdAndTxt("ZEVRA:print:NoFileName", "The file's name is missing, as in: print -dpng plot.png");
    format.erase(0, 2);
    // Without a dot rfind gives npos, and npos + 1 wraps to 0, so the whole path becomes the
    // format. A path of just "plot" is then refused below as the format 'plot'.
    if (format == "qfile") format = path.substr(path.rfind('.') + 1);
    format = foldName(format);
    if (format != "fig" && !hcIsFormat(format.c_str()))
        dqErrorMsgIdAndTxt("ZEVRA:print:BadFormat", "A figure is printed as pdf, ps, svg, png or fig, not as '%s'.",
                           format.c_str());
    dqArray_tag* figure = getProperty(0, "CurrentFigure");
    if (dqHoldsNothing(figure)) dqErrorMsgIdAndTxt("ZEVRA:print:NoFigure", "There is no figure to print.");
    if (format == "fig")
        saveFigure(firstNumber(figure), path);
    else
        hcPrint(firstNumber(figure), "figure", path.c_str(), format.c_str(), hardcopy::defaultResolution);
}

[[noreturn]] void badFile(const std::string& path, const char* reason) {
    dqErrorMsgIdAndTxt("ZEVRA:figfile:BadFile", "'%s' is not a figure file: %s", path.c_str(), reason);
}

// The order of the tests matters: the count guards values[0], and the field is read after the
// value has proved to be a structure with exactly one element.
bool isOneFigure(const std::vector<dqArray_tag*>& values) {
    return values.size() == 1 && dqIs(values[0], dqSTRUCT) && dqCount(values[0]) == 1 &&
           text(dqFieldAt(values[0], 0, "type")) == "figure";
}

// h = openfigure(path)
void openfigure(int nlhs, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    if (nrhs < 1) dqErrMsg(StandardError::notEnoughInputs);
    if (nrhs > 1) dqErrMsg(StandardError::tooManyInputs);
    if (nlhs > 1) dqErrMsg(StandardError::tooManyOutputs);
    const std::string path = text(prhs[0]);
    const vltContents contents = vltRead(path.c_str());
    // A file that cannot be read gets an error of its own. Content that is damaged, empty or
    // something other than one figure ends in badFile, with the reason added.
    if (contents.failure == vltContents::Failure::cannotRead)
        dqErrorMsgIdAndTxt("ZEVRA:figfile:CannotRead", "Cannot read '%s': %s", path.c_str(), contents.reason.c_str());
    if (contents.failure == vltContents::Failure::badFile) badFile(path, contents.reason.c_str());
    if (!isOneFigure(contents.values)) badFile(path, contents.values.empty() ? "It is empty" : "It holds no figure");

    dqArray_tag* figure = nullptr;
    try {
        // The structure is rebuilt under the root object, 0. Errors of the library that come out
        // of this call are raised again as a bad file, so that the user sees the path next to the
        // reason.
        figure = call("struct2handle", {contents.values[0], dqMakeDouble(0), dqMakeText("convert")});
    } catch (const Tavrin::QException& error) {
        badFile(path, error.what());  // a broken structure, or objects under parents that cannot hold them
    }
    if (number("ishandle", {figure}) == 1) alignSubplots(firstNumber(figure));  // its CreateFcn may have deleted it
    // The handle is returned on request, even if the figure was deleted meanwhile; alignment is
    // skipped in that case.
    if (nlhs > 0) plhs[0] = figure;
}

constexpr Command commands[] = {{"print", print}, {"openfigure", openfigure}};

}  // namespace

void registerFigureFileCommands() { registerCommands(commands); }

}  // namespace program
