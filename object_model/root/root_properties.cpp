// The root's properties. Many of them are settings of the interpreter and the console, kept there.
#include <cstring>

#include "bridges/dictionary_bridge.h"
#include "include/internal/figure_services.h"
#include "object_model/object_class.h"
#include "object_model/properties/set_checks.h"
#include "object_model/properties/words.h"
#include "object_model/root/root_data.h"
#include "object_model/values/conversion.h"
#include "platform/core/name_case.h"

namespace {

using namespace qv;

// A setting kept elsewhere, behind a function that reads it and one that writes it
template <auto Get>
PropertyValue readInt(GObject_tag*, const PropertyRecord*) {
    return int(Get());
}
template <auto Set>
void writeInt(GObject_tag*, PropertyValue value, PropertyRecord*) {
    Set(value.asInt());
}
template <auto Get>
PropertyValue readText(GObject_tag*, const PropertyRecord*) {
    return static_cast<const void*>(Get());
}
template <auto Set>
void writeText(GObject_tag*, PropertyValue value, PropertyRecord*) {
    Set(value.p ? value.as<const char>() : "");
}

bool automaticFileUpdates = true;
int getAutomaticFileUpdates() { return automaticFileUpdates; }
void setAutomaticFileUpdates(int on) { automaticFileUpdates = on; }

void setDiary(int on) { nmDiaryFcn(on ? "on" : "off"); }
void setErrorMessage(const char* text) { dqSetLastErrIdAndMsg("", text); }
void setMore(int on) { ioMoreControl(!on); }
int getFormat() { return GetPrtfmt() - 1; }
void setFormat(int format) { SetPrtfmt(format + 1); }
int isCompact() { return std::strcmp(GetNewline(), "\n") != 0; }
void setCompact(int on) { std::strcpy(GetNewline(), on ? "" : "\n"); }

// Screen
constexpr int blackAndWhiteDepth = 1;
int realDepth(GObject_tag* root) { return wm_GetScreenDepth(rootDataOf(root).window); }
PropertyValue isBlackAndWhite(GObject_tag* root, const PropertyRecord*) {
    return int(rootDataOf(root).screenDepth == blackAndWhiteDepth);
}
void setBlackAndWhite(GObject_tag* root, PropertyValue on, PropertyRecord*) {
    rootDataOf(root).screenDepth = on.asInt() ? blackAndWhiteDepth : realDepth(root);
}
void setScreenDepth(GObject_tag* root, PropertyValue depth, PropertyRecord*) {
    rootDataOf(root).screenDepth = depth.asInt() ? depth.asInt() : realDepth(root);
}

void defaultResolution(PropertyRecord* record) { record->factory = ws_DefaultScreenPixelsPerInch(); }
void setResolution(GObject_tag* root, PropertyValue value, PropertyRecord*) {
    if (std::exchange(rootDataOf(root).screenPixelsPerInch, value.d) != value.d) rootScreenChanged(root);
}
void setFixedWidthFontName(GObject_tag* root, PropertyValue value, PropertyRecord*) {
    auto& name = rootDataOf(root).fixedWidthFontName;
    if (value.p == name.get()) return;
    name.reset(value.p ? static_cast<char*>(utOutOfMemoryCheck(utStrdup(value.as<const char>()))) : nullptr);
    rootScreenChanged(root);
}

void convertFromPixels(const RootData& data, double rect[4]) {
    gsConvertZevraRect(data.window, rect, UNITS_PIXELS, data.units, ws_GetScreenRect());
}

zevraRect screenSizeIn(RootData& data, int units) {
    zevraRect size;
    Rect_to_zevraRect(&data.screen, &size, ws_GetScreenRect());
    gsConvertZevraRect(data.window, &size.x, UNITS_PIXELS, units, ws_GetScreenRect());
    return size;
}
PropertyValue screenSize(GObject_tag* root, const PropertyRecord*) {
    RootData& data = rootDataOf(root);
    data.screenSize = screenSizeIn(data, data.units);
    return &data.screenSize;
}
// For the listeners of ScreenSize, a change of units is a change of size.
void setUnits(GObject_tag* root, PropertyValue value, PropertyRecord*) {
    static QBPropInfo* const property = objectClassOf(ROOT_object)->dictionaryClass->getProperty("ScreenSize");
    RootData& data = rootDataOf(root);
    zevraRect size = screenSizeIn(data, value.asInt());
    qbiSendPropertyPreSetEvent(root->qbi, property, &size, 1);
    data.units = value.asInt();
    qbiSendPropertyPostSetEvent(root->qbi, property, &size, 1);
}

// Each row [left top right bottom] in pixels
PropertyValue monitorPositions(GObject_tag* root, const PropertyRecord*) {
    RootData& data = rootDataOf(root);
    int count = wm_GetNumberOfMonitors(data.window);
    dqArray_tag* positions = dqCreateDoubleMatrix(count, 4, 0);
    double* columns = dqEditReals(positions);
    for (int i = 0; i < count; ++i) {
        zkrect monitor;
        wm_GetMonitorScreenRect(data.window, i, &monitor);
        double edges[] = {double(monitor.left), double(monitor.bottom), double(monitor.right), double(monitor.top)};
        convertFromPixels(data, edges);
        for (int column = 0; column < 4; ++column) columns[column * count + i] = edges[(4 - column) % 4];
    }
    dqReleaseArray(std::exchange(data.monitorPositions, dqCreateSharedCopyNotOnArrayList(positions)));
    return data.monitorPositions;
}

// Pointer
PropertyValue pointerLocation(GObject_tag* root, const PropertyRecord*) {
    RootData& data = rootDataOf(root);
    Point pointer;
    ws_FindPointer(&pointer);
    double place[] = {pointer.h + 1.0, double(ws_ScreenHeight() - pointer.v), 1, 1};
    convertFromPixels(data, place);
    data.pointerLocation = {place[0], place[1]};
    return &data.pointerLocation;
}
void setPointerLocation(GObject_tag* root, PropertyValue value, PropertyRecord*) {
    const RootData& data = rootDataOf(root);
    const auto* given = value.as<const Real_point>();
    double place[] = {given->x, given->y, 1, 1};
    gsConvertZevraRect(data.window, place, data.units, UNITS_PIXELS, ws_GetScreenRect());
    Point pointer = {saturate<int16_t>(ws_ScreenHeight() - place[1]), saturate<int16_t>(place[0] - 1)};
    ws_WarpPointer(&pointer);
}
PropertyValue pointerWindow(GObject_tag* root, const PropertyRecord*) {
    ws_ProcessPendingEvents(0);
    GObject_tag* figure = figureUnderPointerOr(root);
    return figure->handle;
}

// Console
int16_t consoleCount(int count) {
    if (count > INT16_MAX) dqErrMsg(StandardError::integerOutOfRange);
    return int16_t(count);
}
PropertyValue commandWindowSize(GObject_tag* root, const PropertyRecord*) {
    Point& size = rootDataOf(root).commandWindowSize;
    size = {consoleCount(ioGetNumWindowRows()), consoleCount(ioGetNumWindowColumns())};
    return &size;
}
PropertyValue language(GObject_tag* root, const PropertyRecord*) {
    return static_cast<const void*>(get_root_Language(root));
}
void setLanguage(GObject_tag* root, PropertyValue value, PropertyRecord*) {
    set_root_Language(root, value.as<const char>());
}

// Current figure: the first of the root's visible figures
PropertyValue currentFigure(GObject_tag* root, const PropertyRecord*) {
    GObject_tag* figure = findFirstVisibleFigureChild(root);
    return figure ? figure->handle : -1.0;
}
void setCurrentFigure(GObject_tag*, PropertyValue value, PropertyRecord*) {
    goMoveToFront(static_cast<GObject_tag*>(handle2pointer(value.d)));
}
int checkCurrentFigure(dqArray_tag* value, GObject_tag* root, PropertyRecord* record, DefaultNode* list,
                       const char* name, PropertyEnumTable*) {
    constexpr const char* id = "ZEVRA:Root:ValidFigureHandle";
    if (dqHoldsNothing(value)) return storeChecked(-1.0, root, record, list, name);
    GObject_tag* figure = nullptr;
    if (HObject_check(value, &figure)) dqErrorMsgIdAndTxt(id, "Argument specified must be a valid figure handle");
    if (figure->classId != FIGURE_object)
        dqErrorMsgIdAndTxt(id, "%s handle passed to 'CurrentFigure' property - valid figure handle required",
                           utGetClassName(figure->classId));
    return storeChecked(figure->handle, root, record, list, name);
}

// The terminal mode is gone; its properties can still be read.
[[noreturn]] void refuseTerminal() {
    dqErrorMsgIdAndTxt("ZEVRA:TerminalSupport", "Terminal mode is no longer supported");
}
void setTerminal(GObject_tag*, PropertyValue, PropertyRecord*) { refuseTerminal(); }
int checkTerminal(dqArray_tag*, GObject_tag*, PropertyRecord*, DefaultNode*, const char*, PropertyEnumTable*) {
    refuseTerminal();
}
PropertyValue terminalCommand(GObject_tag*, const PropertyRecord*) { return static_cast<const void*>(""); }
PropertyValue terminalOneWindow(GObject_tag*, const PropertyRecord*) { return 1; }
PropertyValue terminalProtocol(GObject_tag* root, const PropertyRecord*) {
    return int(gwr_winSysData(rootDataOf(root).window) != nullptr);
}
PropertyValue terminalDimensions(GObject_tag* root, const PropertyRecord*) {
    RootData& data = rootDataOf(root);
    data.terminalDimensions = {saturate<int16_t>(data.screen.bottom), saturate<int16_t>(data.screen.right)};
    return &data.terminalDimensions;
}

constexpr PropertyEnumEntry formatEntries[] = {
    word("short", 0),  word("long", 1),      word("shortE", 2),  word("longE", 3), word("shortG", 4),
    word("longG", 5),  word("hex", 6),       word("bank", 7),    word("+", 8),     word("rational", 9),
    word("debug", 10), word("shortEng", 11), word("longEng", 12)};
constexpr PropertyEnumTable formatTable = enumTable(formatEntries);
constexpr PropertyEnumEntry spacingEntries[] = {word("loose", 0), word("compact", 1)};
constexpr PropertyEnumTable spacingTable = enumTable(spacingEntries);
constexpr PropertyEnumEntry protocolEntries[] = {word("none", 0), word("x", 1), word("tek401x", 2), word("tek410x", 3)};
constexpr PropertyEnumTable protocolTable = enumTable(protocolEntries);

// Settings of the session have no defaults, are not reset and get no factory value. State is not saved either.
constexpr uint32_t settingAccess = allAccess & ~(canDefault | factoryAtCreation | canReset);
constexpr uint32_t stateAccess = settingAccess & ~isSaved;

template <DataType Type>
constexpr PropertyRow setting(const char* name, PropertyRecord::RawGet* get, PropertyRecord::RawSet* set) {
    return row<Type>(name).get(get).set(set).access(settingAccess);
}
template <DataType Type>
constexpr PropertyRow terminal(const char* name, PropertyRecord::RawGet* get) {
    return row<Type>(name).get(get).set(setTerminal).check(checkTerminal).access(stateAccess).status(silentlyObsolete);
}
template <DataType Type>
constexpr PropertyRow computed(const char* name, PropertyRecord::RawGet* get) {
    return row<Type>(name).get(get).readOnly();
}
constexpr auto enumeration = DataType::enumeration;

constexpr PropertyRow rows[] = {
    setting<enumeration>("AutomaticFileUpdates", readInt<getAutomaticFileUpdates>, writeInt<setAutomaticFileUpdates>)
        .values(onOffTable)
        .factory(1)
        .status(silentlyObsolete),
    setting<enumeration>("BlackAndWhite", isBlackAndWhite, setBlackAndWhite).values(onOffTable).status(hidden),
    row<DataType::array>("CallbackObject", field<&RootData::callbackObject>).readOnly(),
    computed<DataType::pixelPoint>("CommandWindowSize", commandWindowSize),
    row<DataType::handle>("CurrentFigure")
        .get(currentFigure)
        .set(setCurrentFigure)
        .check(checkCurrentFigure)
        .access(readOnlyAccess | canSet),
    setting<enumeration>("Diary", readInt<nmIsDiaryEnabled>, writeInt<setDiary>).values(onOffTable),
    setting<DataType::string>("DiaryFile", readText<nmGetDiaryFile>, writeText<nmSetDiaryFile>),
    setting<enumeration>("Echo", readInt<inGetEcho>, writeInt<inEcho>).values(onOffTable),
    setting<DataType::string>("ErrorMessage", readText<dqGetLastErrMsg>, writeText<setErrorMessage>).status(hidden),
    row<DataType::string>("FixedWidthFontName", field<&RootData::fixedWidthFontName>)
        .set(setFixedWidthFontName)
        .factory(static_cast<const void*>("Courier New"))
        .access(allAccess & ~(canDefault | canReset)),
    setting<enumeration>("Format", readInt<getFormat>, writeInt<setFormat>).values(formatTable),
    setting<enumeration>("FormatSpacing", readInt<isCompact>, writeInt<setCompact>).values(spacingTable),
    row<enumeration>("HideUndocumented", field<&RootData::hideUndocumented>)
        .values(onOffYesNoTable)
        .factory(1)
        .status(hidden),
    setting<DataType::string>("Language", language, setLanguage),
    computed<DataType::array>("MonitorPositions", monitorPositions),
    setting<enumeration>("More", readInt<ioIsMoreOn>, writeInt<setMore>).values(onOffTable),
    row<DataType::point>("PointerLocation").get(pointerLocation).set(setPointerLocation).access(stateAccess),
    computed<DataType::handle>("PointerWindow", pointerWindow),
    row<DataType::integer>("RecursionLimit")
        .get(readInt<inGetMaxFrameCount>)
        .set(writeInt<inSetMaxFrameCount>)
        .check(Matrix_to_nonnegative_int_set_check_fcn)
        .factory(INT32_MAX),
    row<DataType::integer>("ScreenDepth", field<&RootData::screenDepth>)
        .set(setScreenDepth)
        .check(Matrix_to_nonnegative_int_set_check_fcn)
        .access(stateAccess),
    row<DataType::real>("ScreenPixelsPerInch", field<&RootData::screenPixelsPerInch>)
        .set(setResolution)
        .check(Matrix_to_positive_Real_set_check_fcn)
        .initialise(defaultResolution),
    computed<DataType::position>("ScreenSize", screenSize),
    row<enumeration>("ShowHiddenHandles", field<&RootData::showHiddenHandles>).values(onOffYesNoTable),
    terminal<DataType::string>("TerminalHideGraphCommand", terminalCommand),
    terminal<enumeration>("TerminalOneWindow", terminalOneWindow).values(onOffYesNoTable),
    terminal<DataType::pixelPoint>("TerminalDimensions", terminalDimensions),
    terminal<enumeration>("TerminalProtocol", terminalProtocol).values(protocolTable),
    terminal<DataType::string>("TerminalShowGraphCommand", terminalCommand),
    setting<enumeration>(
        "Units", [](GObject_tag* root, const PropertyRecord*) -> PropertyValue { return rootDataOf(root).units; },
        setUnits)
        .values(unitsTable),
};
static_assert(namesAreUnique(rows));

}  // namespace

constinit const std::span<const PropertyRow> rootRows = rows;

const char* get_root_Language(GObject_tag* root) { return rootDataOf(root).language.c_str(); }

void set_root_Language(GObject_tag* root, const char* text) {
    constexpr size_t longest = 32;
    std::string& stored = rootDataOf(root).language;
    if (!text) text = "";
    const std::string_view language(text, strnlen(text, longest));
    if (sameName(stored, language)) return;
    stored = language == "C" ? "C" : foldName(language);
    ioLanguageSwitcher(text);
}
