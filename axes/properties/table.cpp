// The property table of axes. See setters.cpp and layout/axes_position.cpp for the setters that do more than store a
// value, and listeners.cpp for the reactions to a change.
#include <iterator>
#include <optional>
#include <string>

#include "axes/axes_object.h"
#include "axes/axis_render_data.h"
#include "axes/properties/checks.h"
#include "axes/properties/setters.h"
#include "bridges/dictionary_bridge.h"
#include "figure/window/resize_proxy.h"
#include "object_model/object_deletion.h"
#include "object_model/properties/font_rows.h"
#include "object_model/properties/set_checks.h"
#include "object_model/properties/words.h"
#include "object_model/values/equality.h"

using namespace qv;
using namespace qv::axes;

namespace {

// Getters
template <class F>
PropertyValue afterUpdate(GObject_tag* axes, const PropertyRecord* record) {
    // The pass may replace the stored value, so it has to run before F::get reads the field. Its
    // result is not needed, because F::get finds the data through the axes.
    updatedDataOf(axes);
    return F::get(axes, record);
}
// The inverse of set_axis_AspectRatio: a plot box of {4, 2, 1} gives 2 for the first number, a
// data ratio of {2, 1, 1} gives 0.5 for the second. The z parts are not represented in the pair.
PropertyValue aspectRatioPair(GObject_tag* axes, const PropertyRecord*) {
    AxesData& data = updatedDataOf(axes);
    data.aspectRatio[0] = data.plotBoxAspectRatio.x / data.plotBoxAspectRatio.y;
    data.aspectRatio[1] = data.dataAspectRatio.y / data.dataAspectRatio.x;
    // The value points into the axes data, which is why the pair is kept in a field and not in a
    // local array. The same field is what set_axis_AspectRatio compares a new pair with.
    return data.aspectRatio;
}

template <auto Get>
PropertyValue rectOf(GObject_tag* axes, const PropertyRecord*) {
    // The result may be null if the axes was deleted while its layout was brought up to date. The
    // rows built by place therefore convert it with liveRectToArray, which tests for that.
    return Get(axes);
}
dqArray_tag* liveRectToArray(const zevraRect* rect) {
    if (!rect) dqErrorMsgIdAndTxt("ZEVRA:qv:axes:BadAxesHandle", "Invalid axes handle");  // deleted by a listener
    return zevraRect_to_Matrix(rect);
}
template <auto Set>
void setRect(GObject_tag* axes, PropertyValue value, PropertyRecord*) {
    Set(axes, *value.as<const zevraRect>());
}
template <RelativeUnitPos AxesData::*Inset>
void setInset(GObject_tag* axes, PropertyValue value, PropertyRecord*) {
    // Copied before changeAndRedraw invalidates the axes, since listeners may run before the
    // store. The four numbers go to setPosition in their order; for an inset they are margins, not
    // a place and a size.
    const zevraRect inset = *value.as<const zevraRect>();
    changeAndRedraw(axes,
                    [&](AxesData& data) { (data.*Inset).setPosition(inset.x, inset.y, inset.width, inset.height); });
}

// The units have no field of their own. They belong to the position, so Units and Position cannot
// disagree about them.
PropertyValue unitsOf(GObject_tag* axes, const PropertyRecord*) { return axesDataOf(axes).position.getUnits(); }
void setUnits(GObject_tag* axes, PropertyValue value, PropertyRecord*) { set_axis_units(axes, value.asInt()); }

// Visibility is kept in the object record and not in AxesData, and setVisible writes it there. The
// cast gives the 0 or 1 that the on/off words need.
PropertyValue isVisible(GObject_tag* axes, const PropertyRecord*) { return int(axes->visible); }
PropertyValue parentOf(GObject_tag* axes, const PropertyRecord*) { return goGetParentHandle(axes); }

// Reading Children creates the missing labels.
PropertyValue childrenWithLabels(GObject_tag* axes, const PropertyRecord* record) {
    GObject_tag* parent = ggo_parent(axes);
    const ObjectRef ref(axes);
    // Labels are not created while the axes or its parent is being deleted, since that would add
    // children to an object that is being taken down. The existing children are still returned in
    // that case.
    const bool isBeingDeleted = qbdIsObjectBeingDeleted(axes) || (parent && qbdIsObjectBeingDeleted(parent));
    // Creating a label can run listeners, so the reference is tested before each label and once
    // more before the children are read. If the axes is gone, the result is an empty value.
    for (int label = 0; label < axisLabelCount && !isBeingDeleted && ref; ++label) axis_label_child(axes, label);
    return ref.record() ? goGetChildrenIncludingSceneViewer(axes, record) : PropertyValue();
}
template <int Label>
PropertyValue labelHandle(GObject_tag* axes, const PropertyRecord*) {
    // Reading a label property creates the label if it is missing. -1 stands for no label and is
    // also the factory value of the label rows.
    GObject_tag* text = axis_label_child(axes, Label);
    return text ? text->handle : -1.0;
}
template <int Label>
void setLabel(GObject_tag* axes, PropertyValue handle, PropertyRecord*) {
    set_axis_label(axes, Label, static_cast<GObject_tag*>(handle2pointer(handle.d)));
}

// Fonts. The exponent font follows the axes font and cannot be set.
dqFont* mainFont(GObject_tag* axes) { return &axesDataOf(axes).font; }
dqFont* exponentFont(GObject_tag* axes) { return &axesDataOf(axes).expFont; }
template <dqFont AxesData::*Font>
PropertyValue fontSize(GObject_tag* axes, const PropertyRecord*) {
    // The size is read after a pending update pass, for the main and the exponent font alike. The
    // template argument selects which of the two it is.
    return (updatedDataOf(axes).*Font).getSize();
}
template <auto Set>
void setBothFonts(GObject_tag* axes, PropertyValue value, PropertyRecord* record) {
    // For angle, name and weight, which the exponent font shares with the main font. Size and
    // units are not set this way: the exponent size is derived from the main size, and a change of
    // units may need the height of the axes.
    font::write<mainFont, Set>(axes, value, record);
    font::write<exponentFont, Set>(axes, value, record);
}
// For properties that have lost their effect. A set with a valid value is accepted and dropped, so
// that the getter goes on returning what the exponent font really has, or off.
void changeNothing(GObject_tag*, PropertyValue, PropertyRecord*) {}
PropertyValue alwaysOff(GObject_tag*, const PropertyRecord*) { return 0; }

// Modes with reactions of their own
template <auto Set>
void setMode(GObject_tag* axes, PropertyValue value, PropertyRecord*) {
    Set(axes, value.asInt());
}
template <auto Set, int Axis>
void setAxisMode(GObject_tag* axes, PropertyValue value, PropertyRecord*) {
    // A raw setter is not told which axis it serves, so the axis is fixed as a template argument
    // and each row gets an instance of its own. The getters and setters of limits, ticks and
    // labels below do the same.
    Set(axes, Axis, value.asInt());
}
void setAspectRatioPair(GObject_tag* axes, PropertyValue value, PropertyRecord*) {
    set_axis_AspectRatio(axes, *value.as<const Real_point>());
}

template <int Axis>
void setLimitsOf(GObject_tag* axes, PropertyValue value, PropertyRecord* record) {
    // The record is passed on because setLimits names the property in its error message.
    setLimits(axes, Axis, *value.as<const Real_point>(), record);
}

// Ticks and tick labels are stored in the render data. ticksOf returns a copy, which releaseTicks frees.
template <int Axis>
PropertyValue ticksOf(GObject_tag* axes, const PropertyRecord*) {
    const TickList* ticks = updatedDataOf(axes).renderData->ticks[Axis].get();
    // A view of the list in the render data, without a copy. It serves only as the source for
    // dup_NReals, and a missing list becomes an empty vector instead of a null one.
    const NReals values = ticks ? NReals{ticks->count, ticks->values} : NReals{0, nullptr};
    return dup_NReals(&values);
}
void releaseTicks(PropertyValue value, PropertyRecord*, GObject_tag*) { free_NReals(value.as<NReals>()); }
template <int Axis>
void setTicksOf(GObject_tag* axes, PropertyValue value, PropertyRecord*) {
    setTickValues(axes, Axis, value.as<const NReals>());
}
template <int Axis>
PropertyValue tickLabelsOf(GObject_tag* axes, const PropertyRecord*) {
    // Unlike the ticks, the labels are returned as a pointer to the stored strings. The row needs
    // no release function for this reason, and the caller must not free them or keep the pointer
    // over a later change of the labels.
    return &updatedDataOf(axes).renderData->tickLabels[Axis];
}
template <int Axis>
void setTickLabelsOf(GObject_tag* axes, PropertyValue value, PropertyRecord*) {
    setTickLabels(axes, Axis, value.as<const NStrings>());
}

// Transforms, for tests and exports
template <gui_objects::Matrix4x4d TransformBlock::*Matrix>
PropertyValue matrixOf(GObject_tag* axes, const PropertyRecord*) {
    // Points into the transforms of the render data after they were brought up to date. Nothing is
    // copied, so the numbers are those of this pass only until the next one writes them again.
    return (updatedDataOf(axes).renderData->transforms.*Matrix).getPointer();
}
template <double (TransformBlock::*Vector)[3]>
PropertyValue vectorOf(GObject_tag* axes, const PropertyRecord*) {
    // The array decays to a pointer to its first number. The vector rows convert it with columnOf,
    // which reads it as a point.
    return updatedDataOf(axes).renderData->transforms.*Vector;
}
dqArray_tag* columnOf(const Real_point3* vector) {
    // Three rows and one column, so that x, y and z stand below each other.
    dqArray_tag* column = dqCreateDoubleMatrix(3, 1, 0);
    double* numbers = dqEditReals(column);
    numbers[0] = vector->x, numbers[1] = vector->y, numbers[2] = vector->z;
    return column;
}
// The side of the axes to which a manual view angle refers. It was decided when the angle was set, for the size that
// the axes had then, so copies and saved figures need it to look alike.
enum ViewAngleSide { SIDE_AUTO, SIDE_HEIGHT, SIDE_WIDTH };
PropertyValue viewAngleSide(GObject_tag* axes, const PropertyRecord*) {
    const AxesData& data = axesDataOf(axes);
    const std::optional<bool>& toWidth = data.renderData->transforms.isFittedToWidth;
    // An automatic view angle has no side to remember, even if the last pass fitted it to one. A
    // manual angle for which no side has been decided yet also reads as auto. The getter runs no
    // update pass.
    if (data.cameraViewAngleMode == MODE_AUTO || !toWidth) return SIDE_AUTO;
    return *toWidth ? SIDE_WIDTH : SIDE_HEIGHT;
}
void setViewAngleSide(GObject_tag* axes, PropertyValue value, PropertyRecord*) {
    changeAndRedraw(axes, [&](AxesData& data) {
        std::optional<bool>& toWidth = data.renderData->transforms.isFittedToWidth;
        // Three states are stored: nothing for auto, false for height and true for width. Height
        // must not be stored as nothing, or viewAngleSide would report it as auto. The mode of the
        // view angle is left alone here.
        toWidth = value.asInt() == SIDE_AUTO ? std::nullopt : std::optional(value.asInt() == SIDE_WIDTH);
    });
}
PropertyValue renderLimitsOf(GObject_tag* axes, const PropertyRecord*) { return GetArdRenderLimits(axes); }

PropertyValue currentPointOf(GObject_tag* axes, const PropertyRecord*) { return get_axis_CurrentPoint(axes); }
dqArray_tag* pickRayToArray(const Real_point* frontAndBack) {  // a pair for each of x, y and z
    dqArray_tag* array = dqCreateDoubleMatrix(2, 3, 0);
    double* numbers = dqEditReals(array);
    // The numbers are stored by columns. The x pair goes to elements 0 and 1, y to 2 and 3, z to 4
    // and 5, so the first row becomes the front point and the second row the back point. A null
    // pointer skips the loop and leaves the array as it was created.
    for (int axis = 0; axis < 3 && frontAndBack; ++axis)
        numbers[2 * axis] = frontAndBack[axis].x, numbers[2 * axis + 1] = frontAndBack[axis].y;
    return array;
}

// The enumerations that properties/words.h does not have.
constexpr PropertyEnumEntry drawModeWords[] = {word("normal", DRAWING_NORMAL), word("fast", DRAWING_FAST)};
// Serves Layer and also XAxisLocation. The constants for the top and bottom x axis must therefore
// have the same numbers as LAYER_TOP and LAYER_BOTTOM.
constexpr PropertyEnumEntry topBottomWords[] = {word("top", LAYER_TOP), word("bottom", LAYER_BOTTOM)};
constexpr PropertyEnumEntry leftRightWords[] = {word("left", Y_AXIS_LEFT), word("right", Y_AXIS_RIGHT)};
constexpr PropertyEnumEntry nextPlotWords[] = {word("new", NEXT_NEW), word("add", NEXT_ADD),
                                               word("replace", NEXT_REPLACE),
                                               word("replacechildren", NEXT_REPLACE_CHILDREN)};
constexpr PropertyEnumEntry projectionWords[] = {word("orthographic", PROJECTION_ORTHOGRAPHIC),
                                                 word("perspective", PROJECTION_PERSPECTIVE)};
constexpr PropertyEnumEntry tickDirWords[] = {word("in", TICKS_IN), word("out", TICKS_OUT)};
constexpr PropertyEnumEntry directionWords[] = {word("normal", DIRECTION_NORMAL), word("reverse", DIRECTION_REVERSE)};
constexpr PropertyEnumEntry scaleWords[] = {word("linear", SCALE_LINEAR), word("log", SCALE_LOG)};
// The words for ViewAngleSide, used by x_ViewAngleSide alone.
constexpr PropertyEnumEntry sideWords[] = {word("auto", SIDE_AUTO), word("height", SIDE_HEIGHT),
                                           word("width", SIDE_WIDTH)};

constexpr PropertyEnumTable drawModeTable = enumTable(drawModeWords), topBottomTable = enumTable(topBottomWords),
                            leftRightTable = enumTable(leftRightWords), nextPlotTable = enumTable(nextPlotWords),
                            projectionTable = enumTable(projectionWords), tickDirTable = enumTable(tickDirWords),
                            directionTable = enumTable(directionWords), scaleTable = enumTable(scaleWords),
                            sideTable = enumTable(sideWords);

// Factory values
constexpr zevraRect factoryPosition = {0.13, 0.11, 0.775, 0.815}, factoryOuterPosition = {0, 0, 1, 1},
                    factoryLooseInset = {0.13, 0.11, 0.095, 0.075};
constexpr Real_point3 origin = {0, 0, 0}, equalSides = {1, 1, 1};
// Both angles of the flat view are quarter turns, so set_axis_view_values would call it
// two-dimensional.
constexpr Real_point flatView = {0, 90}, factoryTickLength = {0.01, 0.025};

// The last number of each colour repeats its first three as one value with red in the highest
// byte: {1, 1, 0} goes with 0xffff00. Both forms have to be changed together.
constexpr Color_tag lineColors[] = {{0, 1, 1, 0, 0, 0x00ffff}, {1, 0, 1, 0, 0, 0xff00ff}, {1, 1, 0, 0, 0, 0xffff00},
                                    {1, 0, 0, 0, 0, 0xff0000}, {0, 1, 0, 0, 0, 0x00ff00}, {0, 0, 1, 0, 0, 0x0000ff}};
// ColorList wants pointers to colours that are not const, hence the casts. The colours themselves
// are constants, so nobody may write to them or free them through this list. A new colour needs an
// entry here as well, because the count below is taken from lineColors.
Color_tag* lineColorPointers[] = {const_cast<Color_tag*>(&lineColors[0]), const_cast<Color_tag*>(&lineColors[1]),
                                  const_cast<Color_tag*>(&lineColors[2]), const_cast<Color_tag*>(&lineColors[3]),
                                  const_cast<Color_tag*>(&lineColors[4]), const_cast<Color_tag*>(&lineColors[5])};
constexpr ColorList factoryColorOrder = {static_cast<int>(std::size(lineColors)), lineColorPointers};
// The factory value contains a string list that is filled at run time, so it cannot be a constant
// like the others and is made when the row is initialised. It has one entry: a solid line without
// a marker.
void solidLine(PropertyRecord* record) {
    NStrings strings;
    strings.append("-");
    record->factory = new LineStyleList{strings, {LINE_SOLID}, {MARKER_NONE}};
}

// Access flags
constexpr uint32_t hasNoCreationValue = canDefault | factoryAtCreation | canReset | isSaved;
// Without abortsSet, a set reaches the setter even if the value equals the old one. The place
// properties need this since they depend on each other, and FontSize uses the same flags.
constexpr uint32_t placeAccess = allAccess & ~(canReset | abortsSet);
// Parent and Xform have these flags as well. They do work, but their values are neither saved nor
// copied with the axes.
constexpr uint32_t unusedAccess = allAccess & ~(hasNoCreationValue | isCopied);
// A value set under an old name is held by the property with the present name. Saving it under
// both names would store it twice, so only the present one is saved. Defaults under the old name
// remain possible.
constexpr uint32_t renamedAccess = allAccess & ~(factoryAtCreation | canReset | isSaved);

// Older properties warn with an identifier that ends in their name.
const char* kept(const std::string& text) { return utStrdup(text.c_str()); }  // never freed, like the class

void withoutFunction(PropertyRecord* record) {
    // The identifier differs for each property, for example one that ends in
    // NonfunctionalProperty:FontUnderline, so it is put together at run time. It is duplicated
    // because the record keeps the pointer after the temporary string is gone. The text is the
    // same for all and can be a literal.
    record->warningId = kept(std::string("ZEVRA:Plexiview:NonfunctionalProperty:") + record->name);
    record->warningText = "%s %s is non-functional, and will be removed in a future release.";
}
void renamed(PropertyRecord* record, const char* reason) {
    // Reads presentName, so the row must have it before it is initialised; olderName takes care of
    // that. Only the new name and the reason are inserted here. The two %s stay in the text and
    // are filled in when the warning is given.
    const std::string name = record->name, successor = record->presentName;
    record->warningId = kept("ZEVRA:Plexiview:RenamedProperty:" + name);
    record->warningText = kept("%s %s has been renamed " + successor + " for consistency" + reason);
}
void renamedTicks(PropertyRecord* record) {
    renamed(record, "\nwith other axes properties, whose names are singular, not plural.");
}
void renamedLabels(PropertyRecord* record) {
    renamed(record, " with all other\nmode/value property pairs, whose root names are singular, not plural.");
}

// Takes a row that already has its getter and setter and adds what the non-functional properties
// have in common: reduced access, the obsolete status and the warning.
constexpr PropertyRow unused(PropertyRow row) {
    return row.access(unusedAccess).status(obsolete).initialise(withoutFunction);
}
constexpr PropertyRow olderName(PropertyRow row, const char* presentName, void (*warning)(PropertyRecord*)) {
    // The row passed in is built like that of the present name and uses the same getter, setter
    // and storage, so both names show one value. Only the check and the conversion are exchanged
    // for those that handle a renamed property.
    row.record.presentName = presentName;
    return row.check(RenamedProperty_set_check_fcn)
        .convert(RenamedProperty_get_convert_fcn)
        .access(renamedAccess)
        .status(obsolete)
        .initialise(warning);
}

// Row builders
constexpr auto enumeration = DataType::enumeration;

template <class F>
constexpr PropertyRow onOff(const char* name, F kept) {
    // Off is the factory value. Properties that start switched on replace it by a later call of
    // factory in their row, as ContentsVisible does.
    return row<enumeration>(name, kept).values(onOffTable).factory(0);
}
template <class F>
constexpr PropertyRow mode(const char* name, F kept) {
    // A mode without a setter of its own is simply stored in its field, and its reaction comes
    // from the listeners. This is so for the limit modes; the other modes add a setter.
    return row<enumeration>(name, kept).values(modeTable).factory(MODE_AUTO).check(AutomaticMode_set_check_fcn);
}
template <DataType Type, class F>
constexpr PropertyRow computed(const char* name, F kept) {
    // For values that an update pass may compute, such as automatic limits or an automatic camera.
    // A plain getter could return the value from before the last change.
    return row<Type>(name, kept).get(afterUpdate<F>);
}
template <class F>
constexpr PropertyRow cameraVector(const char* name, F kept) {
    // An equal vector is ignored by setAndRedraw, in contrast to the aspect ratios below.
    return computed<DataType::point3>(name, kept).set(setAndRedraw<F>).factory(&origin);
}
template <class F>
constexpr PropertyRow cameraMode(const char* name, F kept) {
    // setCameraMode redraws only on a change to auto. Manual freezes the camera where it is, and
    // the picture stays the same.
    return mode(name, kept).set(setCameraMode<F>);
}
template <class F>
constexpr PropertyRow aspectRatio(const char* name, F kept) {
    // The setter redraws even for an equal ratio. A turn of the Mode to manual requests no redraw
    // by itself, so a set of the ratio does not rely on it.
    return computed<DataType::point3>(name, kept)
        .set(setAlwaysAndRedraw<F>)
        .check(convertAndStore<aspectRatioOf>)
        .factory(&equalSides);
}
template <int Axis>
constexpr PropertyRow limits(const char* name) {
    // The setter only stores the pair. The redraw comes from limitsChanging and limitsChanged in
    // listeners.cpp, which are bound to the property name, so a new limits row needs its bindings
    // there too.
    return computed<DataType::limits>(name, element<&AxesData::limits, Axis>)
        .set(setLimitsOf<Axis>)
        .factory(&unitLimits);
}
template <int Axis>
constexpr PropertyRow limitMode(const char* name) {
    // Has no setter, because limitModeChanged reacts after the store, and only to auto.
    return mode(name, element<&AxesData::limitMode, Axis>);
}
constexpr PropertyRow place(const char* name, PropertyRecord::RawGet* get, PropertyRecord::RawSet* set,
                            const zevraRect* factory) {
    // For the rectangles of the layout. They are expressed in the units of the axes, hence the
    // dependence on Units. The conversion waits for window events first, so that a pending resize
    // is included. The factory LooseInset is the space around the factory Position: 1 - 0.13 -
    // 0.775 = 0.095 on the right and 1 - 0.11 - 0.815 = 0.075 at the top. TightInset is read-only
    // and passes no factory value.
    return row<DataType::position>(name)
        .get(get)
        .set(set)
        .convert(afterWindowEvents<fetchAndConvert<liveRectToArray>>)
        .factory(factory)
        .access(placeAccess)
        .changedBy("Units");
}
constexpr PropertyRow hiddenMatrix(const char* name, PropertyRecord::RawGet* get) {
    // A matrix needs no conversion function here, as its data type covers it. The vectors below
    // are stored as three numbers and need columnOf to become a column.
    return row<DataType::transform>(name).get(get).access(readOnlyAccess).status(hidden);
}
constexpr PropertyRow hiddenVector(const char* name, PropertyRecord::RawGet* get) {
    return row<DataType::point3>(name)
        .get(get)
        .convert(fetchAndConvert<columnOf>)
        .access(readOnlyAccess)
        .status(hidden);
}

// Rows for each axis. A label row lacks abortsSet, because reading the old value would create the label.
template <int Label>
constexpr PropertyRow label(const char* name) {
    // The factory value -1 equals what labelHandle returns without a label. Labels are objects of
    // their own, so their handles are neither saved nor copied: in another axes the same number
    // would refer to the wrong text.
    return row<DataType::handle>(name)
        .get(labelHandle<Label>)
        .set(setLabel<Label>)
        .check(AxisLabel_set_check_fcn)
        .factory(-1.0)
        .access(allAccess & ~(canDefault | factoryAtCreation | isSaved | isCopied | abortsSet));
}
template <int Axis>
constexpr PropertyRow axisColor(const char* name) {
    // The store is plain. The listeners exchange the entry in the colour table around it,
    // releasing the old colour before the change and allocating the new one after it, and then
    // pass the colour on to the axis label.
    return row<DataType::color>(name, element<&AxesData::axisColors, Axis>).factory(&whiteColor);
}
template <int Axis>
constexpr PropertyRow direction(const char* name) {
    return row<enumeration>(name, element<&AxesData::direction, Axis>).values(directionTable);
}
template <int Axis>
constexpr PropertyRow scale(const char* name) {
    // Before the scale changes, scaleChanging also sets the minor ticks and the minor grid of the
    // axis. This is why the rows for these two name the scale in changedBy.
    return row<enumeration>(name, element<&AxesData::scale, Axis>).values(scaleTable);
}
// Indexed with DIM_X, DIM_Y and DIM_Z, so the order must match these constants. There are no
// entries for colour and alpha, which have limits but neither scale nor grid.
constexpr const char *scales[] = {"XScale", "YScale", "ZScale"}, *grids[] = {"XGrid", "YGrid", "ZGrid"};
template <int Axis>
constexpr PropertyRow minorGrid(const char* name) {
    // setAndRedraw needs the type of the field description. A constexpr variable is const, and its
    // const has to be removed from the type again.
    constexpr auto kept = element<&AxesData::minorGrid, Axis>;
    // Both the scale and the grid write this property: with a log scale the minor grid goes on and
    // off with the grid, and a change to linear turns it off.
    return onOff(name, kept)
        .set(setAndRedraw<std::remove_const_t<decltype(kept)>>)
        .changedBy(scales[Axis], grids[Axis]);
}
template <int Axis>
constexpr PropertyRow minorTick(const char* name) {
    // Depends on the scale alone: log turns the minor ticks on, linear turns them off. The grid
    // has no influence on them.
    return onOff(name, element<&AxesData::minorTick, Axis>).changedBy(scales[Axis]);
}
template <int Axis>
constexpr PropertyRow tick(const char* name) {
    // The check lets only increasing values through, so setTickValues need not sort or test them.
    // Since ticksOf returns a copy, the release function belongs to this getter and must be kept
    // with it.
    return row<DataType::realVector>(name)
        .get(ticksOf<Axis>)
        .set(setTicksOf<Axis>)
        .release(releaseTicks)
        .check(Matrix_to_increasing_NReals_set_check_fcn)
        .factory(&noNumbers);
}
template <int Axis>
constexpr PropertyRow tickMode(const char* name) {
    // setTickMode ignores an unchanged mode and makes sure that a manual axis has a tick list.
    return mode(name, element<&AxesData::tickMode, Axis>).set(setAxisMode<setTickMode, Axis>);
}
template <int Axis>
constexpr PropertyRow tickLabel(const char* name) {
    // The older plural name uses this builder too, so a change here applies to both names.
    return row<DataType::stringList>(name).get(tickLabelsOf<Axis>).set(setTickLabelsOf<Axis>).factory(&noStrings);
}
template <int Axis>
constexpr PropertyRow tickLabelMode(const char* name) {
    // A return to auto also discards the labels that were set, so they do not come back with a
    // later change to manual.
    return mode(name, element<&AxesData::tickLabelMode, Axis>).set(setAxisMode<setTickLabelMode, Axis>);
}

// A builder fills in what similar properties share, and the calls after it add to that or replace
// it: TightInset starts as a place and then becomes read-only. A row without a setter stores its
// value in the field, and its redraw has to come from a binding in listeners.cpp. changedBy names
// properties whose change also alters this one, as a set of Position or OuterPosition does with
// ActivePositionProperty. An older name has a row of its own next to the present one. Those rows
// and the present ones must be built with the same axis.
constexpr PropertyRow rows[] = {
    computed<enumeration>("ActivePositionProperty", field<&AxesData::activePositionProperty>)
        .set(setAlwaysAndRedraw<Field<&AxesData::activePositionProperty>>)
        .values(activePositionTable)
        .factory(ACTIVE_OUTER_POSITION)
        .access(allAccess & ~(canReset | isSaved))
        .changedBy("OuterPosition", "Position"),
    limits<DIM_ALPHA>("ALim"),
    limitMode<DIM_ALPHA>("ALimMode"),
    row<DataType::color>("AmbientLightColor", field<&AxesData::ambientLightColor>).factory(&whiteColor),
    row<DataType::pair>("AspectRatio")
        .get(aspectRatioPair)
        .set(setAspectRatioPair)
        .check(convertAndStore<aspectRatioPairOf>)
        .access(allAccess & ~hasNoCreationValue)
        .status(obsolete)
        .warning("ZEVRA:Plexiview:SupersededProperty:AspectRatio",
                 "%s %s has been superseded by DataAspectRatio\nand PlotBoxAspectRatio and will not be supported in "
                 "future releases."),
    onOff("Box", field<&AxesData::box>),
    cameraVector("CameraPosition", field<&AxesData::cameraPosition>),
    cameraMode("CameraPositionMode", field<&AxesData::cameraPositionMode>),
    cameraVector("CameraTarget", field<&AxesData::cameraTarget>),
    cameraMode("CameraTargetMode", field<&AxesData::cameraTargetMode>),
    cameraVector("CameraUpVector", field<&AxesData::cameraUpVector>)
        .check(CameraUpVector_set_check_fcn)
        .convert(CameraUpVector_get_convert_fcn),
    cameraMode("CameraUpVectorMode", field<&AxesData::cameraUpVectorMode>),
    computed<DataType::real>("CameraViewAngle", field<&AxesData::cameraViewAngle>)
        .set(setAndRedraw<Field<&AxesData::cameraViewAngle>>)
        .check(Matrix_to_positive_Real_set_check_fcn)
        .factory(30),
    mode("CameraViewAngleMode", field<&AxesData::cameraViewAngleMode>).set(setMode<set_axis_CameraViewAngleMode>),
    row<DataType::realVector>("Children")
        .get(childrenWithLabels)
        .set(goSetChildrenOrder)
        .convert(HandleList_get_convert_fcn)
        .check(Matrix_to_Children_set_check_fcn)
        .access(canSet)
        .status(overridesCommon),
    limits<DIM_COLOR>("CLim"),
    limitMode<DIM_COLOR>("CLimMode"),
    row<DataType::colorOrNone>("Color", field<&AxesData::color>).values(noColorTable),
    onOff("ContentsVisible", field<&AxesData::contentsVisible>).factory(1).status(hidden),
    row<DataType::point>("CurrentPoint")
        .get(currentPointOf)
        .convert(fetchAndConvert<pickRayToArray>)
        .access(readOnlyAccess),
    row<DataType::colorList>("ColorOrder", field<&AxesData::colorOrder>).factory(&factoryColorOrder),
    aspectRatio("DataAspectRatio", field<&AxesData::dataAspectRatio>),
    mode("DataAspectRatioMode", field<&AxesData::dataAspectRatioMode>).set(setMode<set_axis_DataAspectRatioMode>),
    row<enumeration>("DrawMode", field<&AxesData::drawMode>).values(drawModeTable),
    unused(row<enumeration>("ExpFontAngle")
               .get(font::read<exponentFont, &dqFont::getAngle>)
               .set(changeNothing)
               .values(fontAngleTable)),
    unused(row<DataType::string>("ExpFontName")
               .get(font::read<exponentFont, &dqFont::getName>)
               .set(changeNothing)
               .factory(font::factoryName)),
    unused(row<DataType::real>("ExpFontSize")
               .get(fontSize<&AxesData::expFont>)
               .set(changeNothing)
               .check(Matrix_to_positive_Real_set_check_fcn)
               .factory(6))
        .access(allAccess & ~(canReset | isSaved | abortsSet)),
    unused(row<enumeration>("ExpFontStrikeThrough").get(alwaysOff).set(changeNothing).values(onOffTable)),
    unused(row<enumeration>("ExpFontUnderline").get(alwaysOff).set(changeNothing).values(onOffTable)),
    unused(row<enumeration>("ExpFontUnits")
               .get(font::read<exponentFont, &dqFont::getUnits>)
               .set(changeNothing)
               .values(fontUnitsTable)
               .factory(dqFont::points)),
    unused(row<enumeration>("ExpFontWeight")
               .get(font::read<exponentFont, &dqFont::getWeight>)
               .set(changeNothing)
               .values(fontWeightTable)
               .factory(1)),
    font::angle<mainFont>.set(setBothFonts<&dqFont::setAngle>),
    font::name<mainFont>.set(setBothFonts<&dqFont::setName>),
    font::size<mainFont>.get(fontSize<&AxesData::font>).set(setFontSize).access(placeAccess),
    unused(row<enumeration>("FontStrikeThrough").get(alwaysOff).set(changeNothing).values(onOffTable)),
    unused(row<enumeration>("FontUnderline").get(alwaysOff).set(changeNothing).values(onOffTable)),
    font::units<mainFont>.set(setFontUnits),
    font::weight<mainFont>.set(setBothFonts<&dqFont::setWeight>),
    row<enumeration>("GridLineStyle", field<&AxesData::gridLineStyle>).values(lineStyleTable).factory(LINE_DOT),
    row<enumeration>("Layer", field<&AxesData::layer>).values(topBottomTable).factory(LAYER_BOTTOM),
    row<DataType::lineStyleOrder>("LineStyleOrder", field<&AxesData::lineStyleOrder>).initialise(solidLine),
    row<DataType::real>("LineWidth", field<&AxesData::lineWidth>)
        .check(Matrix_to_positive_Real_set_check_fcn)
        .equal(Real_isNearlyEqual)
        .factory(0.5),
    place("LooseInset", rectOf<get_axis_LooseInset>, setInset<&AxesData::looseInset>, &factoryLooseInset)
        .check(Matrix_to_inset_set_check_fcn)
        .status(hidden),
    row<enumeration>("MinorGridLineStyle", field<&AxesData::minorGridLineStyle>)
        .values(lineStyleTable)
        .factory(LINE_DOT),
    row<enumeration>("NextPlot", field<&AxesData::nextPlot>).values(nextPlotTable).factory(NEXT_REPLACE),
    place("OuterPosition", rectOf<get_axis_OuterPosition>, setRect<set_axis_OuterPosition>, &factoryOuterPosition),
    row<DataType::handle>("Parent")
        .get(parentOf)
        .set(goReparentByHandle)
        .check(Matrix_to_Parent_set_check_fcn)
        .access(unusedAccess)
        .status(overridesCommon),
    aspectRatio("PlotBoxAspectRatio", field<&AxesData::plotBoxAspectRatio>),
    mode("PlotBoxAspectRatioMode", field<&AxesData::plotBoxAspectRatioMode>)
        .set(setMode<set_axis_PlotBoxAspectRatioMode>),
    row<enumeration>("Projection", field<&AxesData::projection>).values(projectionTable),
    place("Position", rectOf<get_axis_position>, setRect<set_axis_Position>, &factoryPosition),
    row<DataType::position>("RenderLimits")
        .get(renderLimitsOf)
        .access(readOnlyAccess)
        .status(obsolete)
        .initialise(withoutFunction),
    row<DataType::pair>("TickLength", field<&AxesData::tickLength>).factory(&factoryTickLength),
    computed<enumeration>("TickDir", field<&AxesData::tickDir>)
        .set(setAndRedraw<Field<&AxesData::tickDir>>)
        .values(tickDirTable)
        .factory(TICKS_IN),
    mode("TickDirMode", field<&AxesData::tickDirMode>).set(setAndRedraw<Field<&AxesData::tickDirMode>>),
    place("TightInset", rectOf<get_axis_TightInset>, setInset<&AxesData::tightInset>, nullptr)
        .check(Matrix_to_inset_set_check_fcn)
        .access(readOnlyAccess),
    label<LABEL_TITLE>("Title"),
    row<enumeration>("Units")
        .get(unitsOf)
        .set(setUnits)
        .values(unitsTable)
        .factory(UNITS_NORMALIZED)
        .access(allAccess & ~canReset),
    computed<DataType::view>("View", field<&AxesData::view>)
        .set(setView)
        .factory(&flatView),  // a manual camera changes it
    computed<enumeration>("WarpToFill", field<&AxesData::warpToFill>)
        .set(setAndRedraw<Field<&AxesData::warpToFill>>)
        .values(onOffTable)
        .factory(1)
        .status(hidden),
    mode("WarpToFillMode", field<&AxesData::warpToFillMode>).set(setMode<set_axis_WarpToFillMode>).status(hidden),
    row<enumeration>("Visible").get(isVisible).set(setVisible).values(onOffTable).factory(1).status(overridesCommon),

    axisColor<DIM_X>("XColor"),
    direction<DIM_X>("XDir"),
    row<DataType::transform>("Xform")
        .get(matrixOf<&TransformBlock::view>)
        .set(setXform)
        .access(unusedAccess)
        .status(hidden),
    hiddenMatrix("x_ViewTransform", matrixOf<&TransformBlock::view>),
    hiddenMatrix("x_ProjectionTransform", matrixOf<&TransformBlock::projection>),
    hiddenMatrix("x_NormRenderTransform", matrixOf<&TransformBlock::normRender>),
    hiddenMatrix("x_ViewPortTransform", matrixOf<&TransformBlock::viewPort>),
    hiddenMatrix("x_RenderTransform", matrixOf<&TransformBlock::render>),
    hiddenVector("x_RenderScale", vectorOf<&TransformBlock::renderScale>),
    hiddenVector("x_RenderOffset", vectorOf<&TransformBlock::renderOffset>),
    row<enumeration>("x_ViewAngleSide").get(viewAngleSide).set(setViewAngleSide).values(sideTable).status(hidden),
    onOff("XGrid", element<&AxesData::grid, DIM_X>),
    label<LABEL_X>("XLabel"),
    row<enumeration>("XAxisLocation", field<&AxesData::xAxisLocation>).values(topBottomTable).factory(X_AXIS_BOTTOM),
    limits<DIM_X>("XLim").equal(RealPair_isEqual),
    limitMode<DIM_X>("XLimMode"),
    minorGrid<DIM_X>("XMinorGrid"),
    minorTick<DIM_X>("XMinorTick"),
    olderName(minorTick<DIM_X>("XMinorTicks"), "XMinorTick", renamedTicks),
    scale<DIM_X>("XScale"),
    tick<DIM_X>("XTick"),
    tickLabel<DIM_X>("XTickLabel"),
    olderName(tickLabel<DIM_X>("XTickLabels"), "XTickLabel", renamedLabels),
    tickLabelMode<DIM_X>("XTickLabelMode"),
    tickMode<DIM_X>("XTickMode"),

    axisColor<DIM_Y>("YColor"),
    direction<DIM_Y>("YDir"),
    onOff("YGrid", element<&AxesData::grid, DIM_Y>),
    label<LABEL_Y>("YLabel"),
    row<enumeration>("YAxisLocation", field<&AxesData::yAxisLocation>).values(leftRightTable),
    limits<DIM_Y>("YLim").equal(RealPair_isEqual),
    limitMode<DIM_Y>("YLimMode"),
    minorGrid<DIM_Y>("YMinorGrid"),
    minorTick<DIM_Y>("YMinorTick"),
    olderName(minorTick<DIM_Y>("YMinorTicks"), "YMinorTick", renamedTicks),
    scale<DIM_Y>("YScale"),
    tick<DIM_Y>("YTick"),
    tickLabel<DIM_Y>("YTickLabel"),
    olderName(tickLabel<DIM_Y>("YTickLabels"), "YTickLabel", renamedLabels),
    tickLabelMode<DIM_Y>("YTickLabelMode"),
    tickMode<DIM_Y>("YTickMode"),

    axisColor<DIM_Z>("ZColor"),
    direction<DIM_Z>("ZDir"),
    onOff("ZGrid", element<&AxesData::grid, DIM_Z>),
    label<LABEL_Z>("ZLabel"),
    limits<DIM_Z>("ZLim").equal(RealPair_isEqual),
    limitMode<DIM_Z>("ZLimMode"),
    minorGrid<DIM_Z>("ZMinorGrid"),
    minorTick<DIM_Z>("ZMinorTick"),
    olderName(minorTick<DIM_Z>("ZMinorTicks"), "ZMinorTick", renamedTicks),
    scale<DIM_Z>("ZScale"),
    tick<DIM_Z>("ZTick"),
    tickLabel<DIM_Z>("ZTickLabel"),
    olderName(tickLabel<DIM_Z>("ZTickLabels"), "ZTickLabel", renamedLabels),
    tickLabelMode<DIM_Z>("ZTickLabelMode"),
    tickMode<DIM_Z>("ZTickMode"),
};
// A name that was copied with its row and not changed stops the build here, instead of leaving two
// rows that answer to one name.
static_assert(namesAreUnique(rows));

}  // namespace

// The span only refers to the rows, which exist for the whole run of the program. It is set up at
// compile time, so code that runs during static initialisation can already use the table.
constinit const std::span<const PropertyRow> axesRows = rows;
