// Commands about figures and axes that the library calls by name: newplot, closereq, getpixelposition and
// others. They work through get, set and delete, as scripts do.
#include <algorithm>
#include <cmath>
#include <vector>

#include "host/host.h"
#include "include/figures.h"
#include "include/ui_objects.h"
#include "include/value_conversions.h"

namespace program {
namespace {

using Arrays = std::vector<dqArray_tag*>;

void setProperty(double object, const char* name, dqArray_tag* value) {
    call("set", {dqMakeDouble(object), dqMakeText(name), value}, 0);
}
std::string textProperty(double object, const char* name) { return text(getProperty(object, name)); }

// NaN for an empty value, such as the figure of the root.
double handleProperty(double object, const char* name) { return firstNumber(getProperty(object, name)); }
bool isObject(double handle) { return !std::isnan(handle) && number("ishandle", {dqMakeDouble(handle)}) != 0; }

// The object itself or the nearest one above it of that type; NaN when there is none.
double enclosing(double object, const char* type) {
    while (isObject(object) && textProperty(object, "Type") != type)
        object = object == 0 ? NAN : handleProperty(object, "Parent");
    return isObject(object) ? object : NAN;
}

double currentFigure() {
    double figure = handleProperty(0, "CurrentFigure");
    return isObject(figure) ? figure : number("figure", {});
}
double currentAxes(double figure) {
    double axes = handleProperty(figure, "CurrentAxes");
    return isObject(axes) ? axes : number("axes", {dqMakeText("Parent"), dqMakeDouble(figure)});
}

// Resets the object, but keeps its position and NextPlot.
void resetInPlace(double object) {
    constexpr const char* kept[] = {"Units", "Position", "NextPlot"};
    Arrays values;
    for (const char* name : kept) values.push_back(getProperty(object, name));
    call("reset", {dqMakeDouble(object)}, 0);
    for (size_t i = 0; i < values.size(); ++i)
        if (isObject(object) && !dqAreMatricesEqualNanOptional(getProperty(object, kept[i]), values[i], 1))
            setProperty(object, kept[i], values[i]);
}

// Deletes the children of an object, except those that are spared.
void deleteChildren(double object, const std::vector<double>& spared) {
    dqArray_tag* children = dqMustBeFullDouble(getProperty(object, "Children"));
    std::vector<double> going(dqReals(children), dqReals(children) + dqCount(children));
    std::erase_if(going, [&](double child) { return std::ranges::find(spared, child) != spared.end(); });
    if (going.empty()) return;
    dqArray_tag* handles = dqCreateDoubleMatrix(static_cast<int>(going.size()), 1, 0);
    std::ranges::copy(going, dqEditReals(handles));
    call("delete", {handles}, 0);
}

// Returns an object and its ancestors below `top`, from the inside out. The list is empty for `top` itself.
std::vector<double> pathBelow(double object, double top) {
    std::vector<double> path;
    for (; object != top && isObject(object); object = handleProperty(object, "Parent")) path.push_back(object);
    return path;
}

// Clears a figure or an axes according to its NextPlot. The caller handles "new". Each spared object is the
// parent of the one before it, and loses its other children.
void honourNextPlot(double object, const std::vector<double>& spared) {
    std::string mode = textProperty(object, "NextPlot");
    if (mode != "replace" && mode != "replacechildren") return;
    deleteChildren(object, spared);
    for (size_t i = 1; i < spared.size(); ++i)
        if (isObject(spared[i])) deleteChildren(spared[i], {spared[i - 1]});
    if (mode == "replace" && isObject(object)) resetInPlace(object);
}

void newplot(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    if (nrhs > 1) dqErrMsg(StandardError::tooManyInputs);
    double given = nrhs ? firstNumber(prhs[0]) : NAN;
    double axes = nrhs ? enclosing(given, "axes") : NAN;
    if (nrhs && !isObject(axes)) dqErrorMsgIdAndTxt("ZEVRA:newplot:BadHandle", "newplot needs an axes.");

    double figure = nrhs ? enclosing(axes, "figure") : currentFigure();
    if (!isObject(figure)) dqErrorMsgIdAndTxt("ZEVRA:newplot:NoFigure", "The axes has no figure.");
    std::vector<double> spared = pathBelow(given, axes);
    if (textProperty(figure, "NextPlot") == "new") {
        figure = number("figure", {});
        axes = NAN;
        spared.clear();
    } else {
        // A plot object cannot be spared without its axes and the containers around that.
        honourNextPlot(figure, spared.empty() ? spared : pathBelow(axes, figure));
    }
    if (!isObject(figure)) return;  // a callback closed it; callers check whether their axes still exists
    if (!isObject(axes)) axes = currentAxes(figure);
    honourNextPlot(axes, spared);
    if (isObject(axes)) plhs[0] = handleValue(axes);
}

// The default CloseRequestFcn. Deletes the figure of the running callback, or else the current figure.
void closereq(int, dqArray_tag**, int, dqArray_tag**) {
    double figure = enclosing(handleProperty(0, "CallbackObject"), "figure");
    if (!isObject(figure)) figure = handleProperty(0, "CurrentFigure");
    if (isObject(figure)) call("delete", {dqMakeDouble(figure)}, 0);
}

void gcf(int, dqArray_tag** plhs, int, dqArray_tag**) { plhs[0] = handleValue(currentFigure()); }
void gca(int, dqArray_tag** plhs, int, dqArray_tag**) { plhs[0] = handleValue(currentAxes(currentFigure())); }
void gcbo(int, dqArray_tag** plhs, int, dqArray_tag**) { plhs[0] = getProperty(0, "CallbackObject"); }

// getpixelposition(object[, 1]): [x y width height] in its parent, or with 1 in its figure.
void getpixelposition(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    if (nrhs < 1) dqErrMsg(StandardError::notEnoughInputs);
    double object = firstNumber(prhs[0]);
    if (!isObject(object)) dqErrorMsgIdAndTxt("ZEVRA:getpixelposition:BadHandle", "getpixelposition needs an object.");
    bool inFigure = nrhs > 1 && dqFirstValue(prhs[1]) != 0;
    plhs[0] = dqCreateDoubleMatrix(1, 4, 0);
    double* result = dqEditReals(plhs[0]);
    const double figure = enclosing(object, "figure");  // pixels are those of its window
    for (bool first = true; isObject(object); first = false) {
        double parent = handleProperty(object, "Parent");
        dqArray_tag* position =
            call("qvconvertunits", {dqMakeDouble(figure), getProperty(object, "Position"), getProperty(object, "Units"),
                                    dqMakeText("pixels"), dqMakeDouble(parent)});
        const double* values = dqReals(position);
        if (!values || dqCount(position) < 4) return;
        if (first) {
            std::copy(values, values + 4, result);
        } else {
            // Positions count from 1.
            result[0] += values[0] - 1;
            result[1] += values[1] - 1;
        }
        if (!inFigure || textProperty(parent, "Type") == "figure" || parent == 0) return;
        // The children of a container lie inside its border and title.
        if (const zkrect* inner = getUiContainerInnerPixelPosition(Matrix_to_GObject(dqMakeDouble(parent)))) {
            const zkrect& window = *gf_PixelPosition(Matrix_to_GObject(dqMakeDouble(figure)));
            result[0] += inner->left;
            result[1] += window.bottom - window.top - inner->bottom;
            return;
        }
        object = parent;
    }
}

// Commands of the default menus that this program does not have.
constexpr char noEditor[] =
    "This program has no editor. Write scripts with any text editor, and run them by name. "
    "Open figure files with openfigure.",
               noHelp[] = "This program has no help browser. Run zevra --help to learn where its pages are.",
               noPageDialog[] =
                   "This program has no page dialog. Set the figure's PaperPosition, PaperType and "
                   "PaperOrientation.",
               noPrintDialog[] =
                   "This program has no print dialog. Use print, or Save As, with a name that ends in .pdf, "
                   ".ps, .svg or .png.",
               noPropertyEditor[] = "This program has no property editor. Use get and set.";
template <const char* Advice>
void notAvailable(int, dqArray_tag**, int, dqArray_tag**) {
    dqErrorMsgIdAndTxt("ZEVRA:NotAvailable", "%s", Advice);
}

constexpr Command commands[] = {
    {"newplot", newplot},
    {"closereq", closereq},
    {"gcf", gcf},
    {"gca", gca},
    {"gcbo", gcbo},
    {"getpixelposition", getpixelposition},
    {"pagedlg", notAvailable<noPageDialog>},
    {"printdlg", notAvailable<noPrintDialog>},
    {"propedit", notAvailable<noPropertyEditor>},
    {"doc", notAvailable<noHelp>},
    {"edit", notAvailable<noEditor>},
    // Hooks that the library calls by name. This host has nothing to do in them.
    {"initprintexporttemplate", nothing},
    {"printdmfile", nothing},
    {"qv2init", nothing},
    {"osginit", nothing},
    {"chart2init", nothing},
};

}  // namespace

void registerFigureCommands() { registerCommands(commands); }

}  // namespace program
