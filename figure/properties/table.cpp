// The properties of figures. See position.cpp and paper.cpp for the getters and setters of positions and paper, and
// handlers.cpp for the effects on the window.
#include "figure/drawing/renderer.h"
#include "figure/figure_data.h"
#include "figure/properties/factory_values.h"
#include "figure/properties/rows.h"
#include "figure/properties/value_checks.h"
#include "figure/window/display.h"
#include "figure/window/java_frame.h"
#include "figure/window/native_record.h"
#include "figure/window/resize_proxy.h"
#include "include/internal/render_services.h"
#include "include/render_buffer.h"
#include "object_model/object_deletion.h"
#include "object_model/properties/set_checks.h"
#include "object_model/properties/words.h"
#include "object_model/redraw.h"
#include "platform/printing/paper.h"

using namespace qv;
using namespace qv::figure;

namespace {

// Current state
PropertyValue currentObject(GObject_tag* figure, const PropertyRecord*) {
    // A hidden object reads as -1, just like no object at all, so callers cannot tell the two
    // apart. The stored pointer is left alone, and the object is reported again once its handle is
    // visible.
    GObject_tag* object = get_figure_CurrentObjectPtr(figure);
    return object && goIsHandleVisible(object) ? object->handle : -1.0;
}
// Drops the record argument, so that goGetParentHandle fits the getter signature that a row
// expects.
PropertyValue parentOf(GObject_tag* figure, const PropertyRecord*) { return goGetParentHandle(figure); }

// Appearance
template <auto Member>
void setAndRepaint(GObject_tag* figure, PropertyValue value, PropertyRecord* record) {
    // The value is stored before the figure is invalidated, so that a redraw finds the new one.
    // The member is a template argument because a setter gets no other hint about its field: each
    // instantiation serves one field, as in the Alphamap row.
    Field<Member>::set(figure, value, record);
    GO_InvalObject(figure);
}
// An equal colour ends here, with neither a store nor a repaint. The comparison has to come before
// the store, which replaces the colour it compares with.
void setColor(GObject_tag* figure, PropertyValue value, PropertyRecord* record) {
    if (!suIsSameColor(figureDataOf(figure).color.get(), value.as<Color_tag>()))
        setAndRepaint<&FigureData::color>(figure, value, record);
}
void setColormap(GObject_tag* figure, PropertyValue value, PropertyRecord* record) {
    Field<&FigureData::colormap>::set(figure, value, record);
    // The map is stored for every figure, but only a Java frame is asked to redraw, together with
    // its children. For other windows this setter requests nothing.
    if (QKV_IsJavaFrame(gf_window(figure))) GO_RequestRedraw(figure, REDRAW_WITH_CHILDREN);
}
// Storing the mode is unconditional, the repaint is the rare case. It takes a real change to auto,
// a render buffer in true colour and a window with an indexed visual.
void setDithermapMode(GObject_tag* figure, PropertyValue value, PropertyRecord*) {
    constexpr int indexedVisual = 1, trueColorBuffer = 3;  // only then are colours dithered
    const int mode = value.asInt();
    // std::exchange stores the mode and hands back the old one, so even the early return comes
    // after the store. Auto to auto returns by the first test, auto to another mode by the second,
    // and only another mode to auto goes on.
    if (std::exchange(figureDataOf(figure).dithermapMode, mode) == mode || mode != MODE_AUTO) return;
    // The pointer can be null, so the condition below tests it before reading the kind. A figure
    // without a buffer is not invalidated here.
    const RenderBuffer* buffer = gf_RenderBuffer(figure);
    if (buffer && buffer->kind == trueColorBuffer && wm_GetVisualType(gf_window(figure)) == indexedVisual)
        GO_InvalObject(figure);
}
// Neither this nor the getter touches FigureData: visibility is a member of the object itself,
// which is why the Visible row names two functions and no field.
void setVisible(GObject_tag* figure, PropertyValue on, PropertyRecord*) { set_figure_visible(figure, on.asInt()); }
PropertyValue isVisible(GObject_tag* figure, const PropertyRecord*) { return int(figure->visible); }

// Reading Renderer has an effect: the renderer is brought up to date first, so that the answer is
// not a stale one.
PropertyValue rendererInUse(GObject_tag* figure, const PropertyRecord*) {
    // Guards against the figure being deleted during the update: afterwards it is reached through
    // ref and no longer through the raw pointer, which could dangle.
    const ObjectRef ref(figure);
    updateFigureRenderer(figure);
    return get_figure_CurrentRenderer(ref.get());
}

void setPointer(GObject_tag* figure, PropertyValue value, PropertyRecord*) {
    // A reference, so the assignment at the end writes to the figure itself.
    int& pointer = figureDataOf(figure).pointer;
    // Setting the pointer that is already in use returns before the crosshair call and so has no
    // effect at all.
    if (pointer == value.asInt()) return;
    // This runs while the old pointer is still stored, so code that looks at the pointer during
    // the call sees the one being left. The point (-1, -1) lies outside the figure, whose pixels
    // count from 0.
    sf_CrosshairPoint(figure, {-1, -1});
    pointer = value.asInt();
}

// Docking. Only Java frames can be docked, and figures that are about to get one.
bool isDockable(GObject_tag* figure) {
    // Without a window the answer is a forecast: svJavaUseAWT takes the place of the frame test.
    // If Java is disabled the result is false in both cases, and neither is consulted.
    WinRec* window = gf_window(figure);
    return svIsJavaEnabled() && (window ? QKV_IsJavaFrame(window) : svJavaUseAWT());
}

// Only 'docked' is checked; the other styles are stored as they come. Storing is the last step, so
// a refused or ignored 'docked' leaves the previous style in place.
void setWindowStyle(GObject_tag* figure, PropertyValue value, PropertyRecord*) {
    if (value.asInt() == STYLE_DOCKED) {
        // In standalone mode the request is dropped silently: a figure that is 'normal' stays
        // 'normal', and the caller gets no error.
        if (svIsStandaloneMode()) return;
        // This also judges a figure that has no window yet, so docking can be refused before there
        // is a frame to dock.
        if (!isDockable(figure))
            dqErrorMsgIdAndTxt("ZEVRA:Figure:SetWindowStyle",
                               "Cannot set WindowStyle to 'docked' on a non-Java figure.");
    }
    figureDataOf(figure).windowStyle = value.asInt();
}
// The checks depend on the direction: two concern switching the controls on, one switching them
// off. The flag is written only after they have passed.
void setDockControls(GObject_tag* figure, PropertyValue value, PropertyRecord*) {
    FigureData& data = figureDataOf(figure);
    const bool on = value.asInt();
    // Dropped without an error, as 'docked' is in setWindowStyle. A request for 'off' still goes
    // on to the checks below.
    if (on && svIsStandaloneMode()) return;
    // A figure without a window passes here, whatever kind of window it gets later. That is looser
    // than setWindowStyle, where isDockable decides for such figures too.
    if (on && gf_window(figure) && !isDockable(figure))
        dqErrorMsgIdAndTxt("ZEVRA:Figure:SetDockControlsOn", "Cannot set DockControls to 'on' for a non-Java figure");
    // The order of two sets matters: on a docked figure WindowStyle must first become 'normal' or
    // 'modal', and only then can DockControls be switched off.
    if (!on && data.windowStyle == STYLE_DOCKED)
        dqErrorMsgIdAndTxt("ZEVRA:Figure:SetDockControlsOff",
                           "Cannot set DockControls to 'off' while WindowStyle is 'docked'");
    data.dockControls = on;
}

// Displays and visuals
void rootDisplayAsName(PropertyRecord* record) {
    // The name of the root's display is known only at run time, so the constexpr row cannot hold
    // it and this function fills it in. The record gets its own copy, passed as an untyped pointer
    // like the other factory values that are not numbers.
    record->factory = static_cast<const void*>(utStrdup(rootDisplayName()));
}
// On success the new name stays and the old one is released on return. On failure the figure gets
// its old name back, and the caller gets an error.
void setDisplay(GObject_tag* figure, PropertyValue value, PropertyRecord* record) {
    // Refused before the stored name is touched, so there is nothing to put back.
    if (QKV_IsJavaFrame(gf_window(figure))) dqErrorMsgIdAndTxt("ZEVRA:Figure:XDisplay", "Cannot set XDisplay.");
    // Stored first: the new window reads the display's name from the figure.
    TextPtr before = std::move(figureDataOf(figure).xDisplay);
    Field<&FigureData::xDisplay>::set(figure, value, record);
    // The figure goes on owning the name; the call is only lent a raw pointer to it.
    if (applyFigureXDisplay(figure, figureDataOf(figure).xDisplay.get())) return;
    // Must come before the error, because control leaves the function there: otherwise the figure
    // would keep the name of a display that it could not be moved to. The assignment also releases
    // the rejected name.
    figureDataOf(figure).xDisplay = std::move(before);
    dqErrorMsgIdAndTxt("ZEVRA:Figure:SetXDisplay", "Cannot open that display");
}
// The number has to be asked of the display, so it is filled in when the record is initialised and
// cannot be a constant in the table.
void displaysVisual(PropertyRecord* record) { record->factory = ws_GetDisplayVisualNumber(nullptr); }
void setVisual(GObject_tag* figure, PropertyValue value, PropertyRecord*) {
    // The figure remembers the number whether or not it has a window. A window that already exists
    // is switched at once as well.
    figureDataOf(figure).xVisual = value.asInt();
    if (WinRec* window = gf_window(figure)) wm_SetVisual(window, value.asInt());
}

PropertyValue javaFrameOf(GObject_tag* figure, const PropertyRecord*) {
    // A figure without a native record reads as null. Otherwise the frame is only lent: the record
    // goes on holding it, so the result is good for no longer than the record keeps that frame.
    const FigureNativeRecord* record = figureNativeRecord(figure);
    return record ? record->javaFrame.get() : nullptr;
}

// The values of enumerated properties, besides those in properties/words.h
constexpr PropertyEnumEntry menuBarWords[] = {word("none", BAR_NONE), word("figure", BAR_FIGURE)};
// BAR_NONE and BAR_FIGURE are shared with the menu bar. BAR_AUTO is offered only for the tool bar,
// where it is also the factory value.
constexpr PropertyEnumEntry toolBarWords[] = {word("none", BAR_NONE), word("auto", BAR_AUTO),
                                              word("figure", BAR_FIGURE)};
// The order of the words does not decide the default: NextPlot starts as 'add' although 'new'
// comes first, because its row names NEXT_ADD as the factory value.
constexpr PropertyEnumEntry nextPlotWords[] = {word("new", NEXT_NEW), word("add", NEXT_ADD),
                                               word("replace", NEXT_REPLACE),
                                               word("replacechildren", NEXT_REPLACE_CHILDREN)};
constexpr PropertyEnumEntry pointerWords[] = {word("crosshair", POINTER_CROSSHAIR),
                                              word("fullcrosshair", POINTER_FULLCROSSHAIR),
                                              word("arrow", POINTER_ARROW),
                                              word("ibeam", POINTER_IBEAM),
                                              word("watch", POINTER_WATCH),
                                              word("topl", POINTER_TOPL),
                                              word("topr", POINTER_TOPR),
                                              word("botl", POINTER_BOTL),
                                              word("botr", POINTER_BOTR),
                                              word("left", POINTER_LEFT),
                                              word("top", POINTER_TOP),
                                              word("right", POINTER_RIGHT),
                                              word("bottom", POINTER_BOTTOM),
                                              word("circle", POINTER_CIRCLE),
                                              word("cross", POINTER_CROSS),
                                              word("fleur", POINTER_FLEUR),
                                              word("custom", POINTER_CUSTOM),
                                              word("hand", POINTER_HAND)};
// SelectionType has copiedStateAccess, so its value goes along to a copy of the figure but is not
// saved with it.
constexpr PropertyEnumEntry selectionTypeWords[] = {word("normal", SELECT_NORMAL), word("open", SELECT_OPEN),
                                                    word("alt", SELECT_ALT), word("extend", SELECT_EXTEND)};
// Being listed is not enough for 'docked': setWindowStyle can still ignore or refuse it.
constexpr PropertyEnumEntry windowStyleWords[] = {word("normal", STYLE_NORMAL), word("modal", STYLE_MODAL),
                                                  word("docked", STYLE_DOCKED)};
// Paper has its own list, apart from the unitsTable of Units. The factory value of Units, pixels,
// is not offered here.
constexpr PropertyEnumEntry paperUnitsWords[] = {word("inches", UNITS_INCHES), word("centimeters", UNITS_CENTIMETERS),
                                                 word("normalized", UNITS_NORMALIZED), word("points", UNITS_POINTS)};
constexpr PropertyEnumEntry orientationWords[] = {word("portrait", PAPER_PORTRAIT), word("landscape", PAPER_LANDSCAPE),
                                                  word("rotated", PAPER_ROTATED)};
constexpr int undocumentedWord = 1;  // not listed while HideUndocumented is on
// The single letters are the ANSI sizes and not short forms of the numbered sheets: 'A' is a
// different size from A0 to A5, and 'B' from B0 to B5. '<custom>' names no particular sheet.
constexpr PropertyEnumEntry paperTypeWords[] = {word("usletter", hardcopy::usLetter),
                                                word("uslegal", hardcopy::usLegal),
                                                word("A0", hardcopy::a0),
                                                word("A1", hardcopy::a1),
                                                word("A2", hardcopy::a2),
                                                word("A3", hardcopy::a3),
                                                word("A4", hardcopy::a4),
                                                word("A5", hardcopy::a5),
                                                word("B0", hardcopy::b0),
                                                word("B1", hardcopy::b1),
                                                word("B2", hardcopy::b2),
                                                word("B3", hardcopy::b3),
                                                word("B4", hardcopy::b4),
                                                word("B5", hardcopy::b5),
                                                word("arch-A", hardcopy::archA),
                                                word("arch-B", hardcopy::archB),
                                                word("arch-C", hardcopy::archC),
                                                word("arch-D", hardcopy::archD),
                                                word("arch-E", hardcopy::archE),
                                                word("A", hardcopy::ansiA),
                                                word("B", hardcopy::ansiB),
                                                word("C", hardcopy::ansiC),
                                                word("D", hardcopy::ansiD),
                                                word("E", hardcopy::ansiE),
                                                word("tabloid", hardcopy::tabloid),
                                                word("a4letter", hardcopy::a4Letter, undocumentedWord),
                                                word("<custom>", hardcopy::customPaper)};

// These have to be constexpr and stand before the rows, whose constant initialisers use them. A
// new word only needs an entry in its array above, since enumTable is given the whole array.
constexpr PropertyEnumTable menuBarTable = enumTable(menuBarWords), toolBarTable = enumTable(toolBarWords),
                            nextPlotTable = enumTable(nextPlotWords), pointerTable = enumTable(pointerWords),
                            selectionTypeTable = enumTable(selectionTypeWords),
                            windowStyleTable = enumTable(windowStyleWords),
                            paperUnitsTable = enumTable(paperUnitsWords),
                            orientationTable = enumTable(orientationWords), paperTypeTable = enumTable(paperTypeWords);

// Both are left, bottom, width, height. The paper rectangle is centred on the letter sheet below:
// (8.5 - 8) / 2 = 0.25 at the sides, and (11 - 6) / 2 = 2.5 at the top and bottom. A change to one
// of the two therefore calls for a change to the other.
constexpr zevraRect factoryPosition = {100, 100, 660, 520}, factoryPaperPosition = {0.25, 2.5, 8, 6};
// In inches. PaperSize and x_CustomPaperSize both start from it, so that they agree in a new
// figure. The rows keep its address, as they do for the rectangles above, so it must live as long
// as the table.
constexpr Real_point letterSize = {8.5, 11};

// Shared by Dithermap and ShareColors. The two %s are filled in when the warning is given, so an
// edit has to keep both of them.
constexpr const char* noLongerUseful =
    "%s %s is no longer useful with TrueColor displays,\nand will be removed in a future release.";

// State can be read and set, but has no default and is not saved. Some of it is copied with the figure.
constexpr uint32_t stateAccess = readOnlyAccess | canSet | abortsSet, copiedStateAccess = stateAccess | isCopied;
// Clears a single flag and leaves the rest of allAccess as it is. It is for the colour and alpha
// maps and for DithermapMode.
constexpr uint32_t notInspected = allAccess & ~isInspected;
// A visual's number has a meaning only on the display it came from, so a saved figure must not
// carry it to another one. XVisualMode is kept out of saved figures in the same way.
constexpr uint32_t visualAccess = allAccess & ~(canReset | isSaved);
constexpr auto enumeration = DataType::enumeration;

template <auto Member>
constexpr PropertyRow onOff(const char* name) {
    // Such a row starts as on. Calls chained after it can replace what is set here, as
    // IntegerHandle does with the table that also knows yes and no. UseQV2 is written out in full
    // instead, because it does not take the factory value 1.
    return row<enumeration>(name, field<Member>).values(onOffTable).factory(1);
}
template <auto Member>
constexpr PropertyRow callback(const char* name) {
    // Callbacks are read from and stored in their field directly, with no setter of their own.
    // CloseRequestFcn is the one that adds an initialiser for its factory value.
    return row<DataType::callback>(name, field<Member>);
}

// A field serves both reading and writing, unless get or set names a function to take its place.
// Rows without a field, such as Position, therefore name their own functions. Values known at
// compile time come from factory, the others from initialise, which runs later on the record.
// changedBy names the properties that alter this one when they are set: after a change of Units
// from pixels, the same Position reads as other numbers. A row that lacks such an entry would not
// be known to depend on the other property.
constexpr PropertyRow rows[] = {
    row<enumeration>("CurrentKey", field<&FigureData::currentKey>)
        .values(keyNameTable)
        .factory(-1)
        .access(readOnlyAccess)
        .status(hidden),
    row<DataType::string>("HelpTopicMap", field<&FigureData::helpTopicMap>).status(hidden),
    row<DataType::realVector>("Alphamap", field<&FigureData::alphamap>)
        .set(setAndRepaint<&FigureData::alphamap>)
        .factory(&factoryAlphamap)
        .access(notInspected),
    onOff<&FigureData::backingStore>("BackingStore").status(hidden),
    row<DataType::realVector>("Children")
        .get(goGetChildrenIncludingSceneViewer)
        .set(goSetChildrenOrder)
        .convert(HandleList_get_convert_fcn)
        .check(Matrix_to_Children_set_check_fcn)
        .access(canSet),
    callback<&FigureData::closeRequestFcn>("CloseRequestFcn").initialise(closereqAsCallback),
    row<DataType::colorOrNone>("Color", field<&FigureData::color>)
        .set(setColor)
        .values(noColorTable)
        .factory(&blackColor),
    row<DataType::realVector>("Colormap", field<&FigureData::colormap>)
        .set(setColormap)
        .check(Colormap_set_check_fcn)
        .convert(Colormap_get_convert_fcn)
        .factory(&factoryColormap)
        .access(notInspected),
    row<DataType::handle>("CurrentObject", field<&FigureData::currentObject>).get(currentObject).access(stateAccess),
    row<DataType::point>("CurrentPoint").get(currentPointOf).set(setCurrentPoint).access(stateAccess),
    row<DataType::realVector>("Dithermap", field<&FigureData::dithermap>)
        .check(Colormap_set_check_fcn)
        .convert(Colormap_get_convert_fcn)
        .factory(&factoryDithermap)
        .access(notInspected)
        .status(obsolete)
        .warning("ZEVRA:Plexiview:SupersededProperty:Dithermap", noLongerUseful),
    row<enumeration>("DithermapMode", field<&FigureData::dithermapMode>)
        .set(setDithermapMode)
        .values(modeTable)
        .access(notInspected)
        .status(hidden),
    onOff<&FigureData::doubleBuffer>("DoubleBuffer")
        .status(earlyWarning)
        .warning("ZEVRA:Plexiview:ObsoletedProperty:DoubleBuffer",
                 "%s %s property will be grandfathered with QV2 as always on by default."),
    row<DataType::realVector>("FixedColors", field<&FigureData::fixedColors>)
        .convert(Colormap_get_convert_fcn)
        .access(readOnlyAccess),
    onOff<&FigureData::integerHandle>("IntegerHandle").values(onOffYesNoTable),
    onOff<&FigureData::invertHardcopy>("InvertHardcopy"),
    row<enumeration>("MenuBar", field<&FigureData::menuBar>).values(menuBarTable).factory(BAR_FIGURE),
    row<DataType::colorCount>("MinColormap", field<&FigureData::minColormap>)
        .check(Matrix_to_nonnegative_int_set_check_fcn)
        .factory(64),
    row<DataType::string>("Name", field<&FigureData::name>),
    row<DataType::string>("FileName", field<&FigureData::fileName>),
    row<enumeration>("NextPlot", field<&FigureData::nextPlot>).values(nextPlotTable).factory(NEXT_ADD),
    onOff<&FigureData::numberTitle>("NumberTitle"),
    row<enumeration>("PaperUnits")
        .get(paperUnitsOf)
        .set(setPaperUnits)
        .values(paperUnitsTable)
        .access(allAccess & ~canReset),
    row<enumeration>("PaperOrientation", field<&FigureData::paperOrientation>)
        .set(setPaperOrientation)
        .values(orientationTable),
    row<DataType::position>("PaperPosition")
        .get(paperPositionOf)
        .set(setPaperPosition)
        .factory(&factoryPaperPosition)
        .changedBy("PaperUnits")
        .access(allAccess & ~canReset),
    row<enumeration>("PaperPositionMode", field<&FigureData::paperPositionMode>).values(modeTable),
    row<DataType::point>("PaperSize")
        .get(paperSizeOf)
        .set(setPaperSize)
        .check(PaperSize_set_check_fcn)
        .factory(&letterSize)
        .changedBy("PaperUnits", "PaperOrientation"),
    // Copies and saved figures get the size from it, because PaperSize is [1 1] in normalized units.
    row<DataType::point>("x_CustomPaperSize")
        .get(customPaperSizeOf)
        .set(setCustomPaperSize)
        .check(PaperSize_set_check_fcn)
        .factory(&letterSize)
        .changedBy("PaperSize")
        .status(hidden),
    row<enumeration>("PaperType", field<&FigureData::paperType>)
        .set(setPaperType)
        .values(paperTypeTable)
        .access(allAccess & ~abortsSet)
        .changedBy("PaperSize"),
    row<DataType::handle>("Parent")
        .get(parentOf)
        .set(goReparentByHandle)
        .check(Matrix_to_Parent_set_check_fcn)
        .access(stateAccess)
        .status(overridesCommon),
    row<enumeration>("Pointer", field<&FigureData::pointer>)
        .set(setPointer)
        .values(pointerTable)
        .factory(POINTER_ARROW),
    row<DataType::array>("PointerShapeCData", field<&FigureData::pointerShapeCData>)
        .check(PointerShapeCData_set_check_fcn)
        .initialise(onesAsPointerShape),
    row<DataType::array>("PointerShapeHotSpot", field<&FigureData::pointerShapeHotSpot>)
        .check(PointerShapeHotSpot_set_check_fcn)
        .initialise(topLeftAsHotSpot),
    row<DataType::position>("Position")
        .get(positionOf)
        .convert(afterWindowEvents<fetchAndConvert<zevraRect_to_Matrix>>)
        .set(setPosition)
        .check(Position_set_check_fcn)
        .factory(&factoryPosition)
        .changedBy("Units")
        .access(allAccess & ~(canReset | abortsSet)),
    row<DataType::position>("OuterPosition")
        .get(outerPositionOf)
        .convert(afterWindowEvents<fetchAndConvert<zevraRect_to_Matrix>>)
        .set(setOuterPosition)
        .check(Position_set_check_fcn)
        .access(readOnlyAccess | canSet)
        .status(hidden),
    row<enumeration>("ActivePositionProperty", field<&FigureData::activePositionProperty>)
        .set(setActivePositionProperty)
        .values(activePositionTable)
        .factory(ACTIVE_OUTER_POSITION)
        .access(readOnlyAccess | canSet)
        .status(hidden),
    row<DataType::array>("PrintTemplate", field<&FigureData::printTemplate>)
        .check(Template_set_check_fcn)
        .status(hidden),
    row<DataType::array>("ExportTemplate", field<&FigureData::exportTemplate>)
        .check(Template_set_check_fcn)
        .status(hidden),
    row<enumeration>("Renderer", field<&FigureData::renderer>).get(rendererInUse).values(rendererNames),
    row<enumeration>("RendererMode", field<&FigureData::rendererMode>).values(modeTable).factory(MODE_AUTO),
    onOff<&FigureData::resize>("Resize").check(Resize_set_check_fcn),
    row<enumeration>("SelectionType", field<&FigureData::selectionType>)
        .values(selectionTypeTable)
        .factory(SELECT_NORMAL)
        .access(copiedStateAccess),
    onOff<&FigureData::shareColors>("ShareColors")
        .values(onOffYesNoTable)
        .status(obsolete)
        .warning("ZEVRA:Plexiview:SupersededProperty:ShareColors", noLongerUseful),
    row<enumeration>("ToolBar", field<&FigureData::toolBar>).values(toolBarTable).factory(BAR_AUTO),
    row<enumeration>("Units")
        .get(unitsOf)
        .set(setUnits)
        .values(unitsTable)
        .factory(UNITS_PIXELS)
        .access(allAccess & ~canReset),
    row<enumeration>("Visible")
        .get(isVisible)
        .set(setVisible)
        .values(onOffTable)
        .factory(1)
        .access(allAccess & ~abortsSet)
        .status(overridesCommon),
    onOff<&FigureData::dockControls>("DockControls").set(setDockControls).access(allAccess & ~canReset),
    row<DataType::array>("WaitStatus", field<&FigureData::waitStatus>).access(copiedStateAccess).status(hidden),
    row<enumeration>("WindowStyle", field<&FigureData::windowStyle>)
        .set(setWindowStyle)
        .values(windowStyleTable)
        .access(allAccess & ~canReset),
    row<DataType::string>("XDisplay", field<&FigureData::xDisplay>)
        .set(setDisplay)
        .check(XDisplay_set_check_fcn)
        .initialise(rootDisplayAsName),
    row<DataType::integer>("XVisual", field<&FigureData::xVisual>)
        .set(setVisual)
        .check(XVisual_set_check_fcn)
        .convert(XVisual_get_convert_fcn)
        .print(printXVisualValues)
        .info(XVisualSetInfo)
        .initialise(displaysVisual)
        .access(visualAccess),
    row<enumeration>("XVisualMode", field<&FigureData::xVisualMode>)
        .values(modeTable)
        .factory(MODE_AUTO)
        .access(visualAccess),
    row<enumeration>("UseQV2", field<&FigureData::usesQV2>).values(onOffTable).access(copiedStateAccess).status(hidden),
    row<DataType::integer>("CurrentModifier", field<&FigureData::currentModifier>)
        .convert(fetchAndConvert<KeyModifiers_to_Matrix>)
        .access(readOnlyAccess)
        .status(hidden),
    callback<&FigureData::helpFcn>("HelpFcn").status(hidden),
    row<DataType::handle>("CurrentAxes", field<&FigureData::currentAxes>)
        .get(currentAxesOf)
        .check(CurrentAxes_set_check_fcn)
        .convert(CurrentAxes_get_convert_fcn)
        .access(stateAccess),
    row<DataType::integer>("CurrentCharacter", field<&FigureData::currentCharacter>)
        .check(CurrentCharacter_set_check_fcn)
        .convert(fetchAndConvert<char_to_Matrix>)
        .access(copiedStateAccess),
    callback<&FigureData::keyPressFcn>("KeyPressFcn"),
    callback<&FigureData::keyReleaseFcn>("KeyReleaseFcn"),
    row<DataType::javaObject>("JavaFrame")
        .get(javaFrameOf)
        .access(0)
        .status(obsolete)
        .warning("ZEVRA:Plexiview:ObsoletedProperty:JavaFrame",
                 "%s %s property will be obsoleted in a future release. For more information see "
                 "<a href=\"help:javaframe\">the JavaFrame resource</a>"),
    callback<&FigureData::resizeFcn>("ResizeFcn"),
    callback<&FigureData::windowKeyPressFcn>("WindowKeyPressFcn"),
    callback<&FigureData::windowKeyReleaseFcn>("WindowKeyReleaseFcn"),
    callback<&FigureData::windowButtonDownFcn>("WindowButtonDownFcn"),
    callback<&FigureData::windowButtonMotionFcn>("WindowButtonMotionFcn"),
    callback<&FigureData::windowButtonUpFcn>("WindowButtonUpFcn"),
    callback<&FigureData::windowScrollWheelFcn>("WindowScrollWheelFcn"),
};
// Properties are told apart by name, and changedBy refers to them by name too, so a second row
// with the same name would be ambiguous. The build stops here instead.
static_assert(namesAreUnique(rows));

}  // namespace

// The span only points at the rows, which stay private to the unnamed namespace and live as long
// as the program. constinit makes the build fail if a row ever needs code at run time, so no
// static object can find the span still empty. The extern declaration in rows.h gives this const
// object external linkage; without that include it would be local to this file.
constinit const std::span<const PropertyRow> figureRows = rows;
