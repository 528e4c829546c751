// The paper on which a figure is printed, and its place there.
#include <cmath>

#include "bridges/dictionary_bridge.h"
#include "figure/properties/position.h"
#include "figure/properties/rows.h"
#include "include/internal/root_services.h"
#include "object_model/object_class.h"
#include "object_model/properties/set_checks.h"
#include "object_model/values/device_pixels.h"
#include "platform/core/saturate.h"
#include "platform/printing/paper.h"

using qv::ObjectRef;
using qv::saturate;

namespace {

// Width and height of a copy in other units
Real_point sizeIn(GObject_tag* figure, UnitPos size, int units) {
    // The size is passed by value, so the conversion in place changes the copy and the figure's
    // stored size keeps its units. The root's window stands in when the figure has none.
    WinRec* window = figureOrRootWindow(figure);
    const zkrect* container = gf_ContainerRect(figure);
    setUnitPosUnits(window, &size, units, container);
    const zevraRect* rect = getUnitPosPosition(window, &size, container);
    return {rect->width, rect->height};
}

void storeSizeInInches(GObject_tag* figure, Real_point inches) {
    UnitPos& size = figureDataOf(figure).paperSize;
    // Saved first, because the assignment below replaces the units together with the size.
    // Converting back afterwards leaves PaperUnits as the user chose it.
    const int units = size.units;
    size = UnitPos({0, 0, inches.x, inches.y}, UNITS_INCHES);
    setUnitPosUnits(figureOrRootWindow(figure), &size, units, gf_ContainerRect(figure));
}

bool isPortrait(const FigureData& data) { return data.paperOrientation == PAPER_PORTRAIT; }
// Swaps the sides: 8.5 by 11 becomes 11 by 8.5. Doing it twice gives the first size again, so the
// same function serves both directions.
Real_point turned(Real_point size) { return {size.y, size.x}; }

void requireExtent(const Real_point& size) {
    // NaN fails the comparisons with 0, but infinity passes them and needs the test for finite
    // values.
    const bool isSound = size.x > 0 && size.y > 0 && std::isfinite(size.x) && std::isfinite(size.y);
    if (!isSound) dqErrorMsgIdAndTxt("ZEVRA:Figure:SetPaperSize", "Width and height must be > 0");
}
Real_point* paperSizeFrom(dqArray_tag* value) {
    // The pointer owns the converted size while it is checked, so it is freed if the check leaves
    // with an exception. On success the caller takes it over; a failed conversion returns null.
    std::unique_ptr<Real_point, qv::Releaser<utFree>> size(Matrix_to_Real_point(value));
    if (size) requireExtent(*size);
    return size.release();
}

// Derives PaperSize from the type and the orientation. The table and customPaperSize both hold
// portrait sizes in inches, so landscape is applied here, in one place, and then the result is
// converted to the figure's units.
void figureSetPaperType(GObject_tag* figure, int type) {
    FigureData& data = figureDataOf(figure);
    WinRec* window = figureOrRootWindow(figure);
    data.paperType = type;
    const Real_point portrait = type == hardcopy::customPaper
                                    ? data.customPaperSize
                                    : Real_point{hcPaperWidth(window, type, 0), hcPaperHeight(window, type, 0)};
    storeSizeInInches(figure, isPortrait(data) ? portrait : turned(portrait));
}

// With PaperPositionMode auto the figure keeps its size on the screen, in the middle of the paper.
void centreOnPaper(GObject_tag* figure, const zkrect& paper) {
    const zkrect* pixels = gf_PixelPositionFast(figure);
    const int width = pixels->right - pixels->left, height = pixels->bottom - pixels->top;
    // The paper starts at 0,0, so its right and bottom are its width and height. A 560 by 420
    // figure on 850 by 1100 paper gets left 145 and top 340. A figure that is larger than the
    // paper gets a negative origin and sticks out equally on both sides.
    const int left = (paper.right - width) / 2, top = (paper.bottom - height) / 2;
    const zkrect centred = {top, left, top + height, left + width};
    setUnitPosPixelRect(gf_window(figure), &figureDataOf(figure).paperPosition, &paper, &centred);
}

zevraRect paperPositionNow(GObject_tag* figure) {
    FigureData& data = figureDataOf(figure);
    WinRec* window = gf_window(figure);
    // Without a window the stored rectangle is returned as it is, even in auto mode.
    if (!window) return data.paperPosition.rect;
    // A copy, because the function returns a static rectangle that its next call overwrites.
    const zkrect paper = *figurePaperRectPixels(figure);
    // In auto mode a read also writes: the centred place replaces the stored PaperPosition before
    // it is returned.
    if (data.paperPositionMode == MODE_AUTO) centreOnPaper(figure, paper);
    return *getUnitPosPosition(window, &data.paperPosition, &paper);
}

zevraRect paperPositionNowIn(GObject_tag* figure, int units) {
    // The position is labelled with the units of PaperSize. This holds because setPaperUnits
    // converts PaperSize and PaperPosition together.
    UnitPos position(paperPositionNow(figure), figureDataOf(figure).paperSize.units);
    const zkrect paper = *figurePaperRectPixels(figure);
    setUnitPosUnits(figureOrRootWindow(figure), &position, units, &paper);
    return *getUnitPosPosition(figureOrRootWindow(figure), &position, &paper);
}

}  // namespace

const zkrect* figurePaperRectPixels(GObject_tag* figure) {
    static zkrect rect;
    const Real_point size = sizeIn(figure, figureDataOf(figure).paperSize, UNITS_DEVICE_PIXELS);
    // The order is top, left, bottom, right, so the height comes before the width. The result is
    // static and good until the next call.
    rect = {0, 0, qv::wholePixels(size.y), qv::wholePixels(size.x)};
    return &rect;
}
const double* gf_boundingbox(GObject_tag* figure) {
    static zevraRect box;
    box = paperPositionNowIn(figure, UNITS_NORMALIZED);
    // Callers read x, y, width and height as four doubles in a row from here, and must do so
    // before the next call overwrites the box.
    return &box.x;
}
const zkrect* gf_PaperPositionInPixels(GObject_tag* figure) {
    static zkrect rect;
    const zevraRect position = paperPositionNowIn(figure, UNITS_PIXELS);
    // Just the size of the place on the paper is kept; the origin is set to 0.
    rect = {0, 0, qv::wholePixels(position.height), qv::wholePixels(position.width)};
    return &rect;
}
void figurePaperSize(GObject_tag* figure, int units, double size[2]) {
    // Normalized units measure the paper by itself, so the answer is 1 by 1. A conversion would
    // relate it to the screen or the docking container instead.
    const Real_point converted =
        units == UNITS_NORMALIZED ? Real_point{1, 1} : sizeIn(figure, figureDataOf(figure).paperSize, units);
    size[0] = converted.x;
    size[1] = converted.y;
}
void figurePaperPos(GObject_tag* figure, int units, double position[4]) {
    zevraRect rect = {0, 0, 1, 1};
    if (units != UNITS_NORMALIZED) {
        // Converts a copy, so that asking in other units leaves the stored PaperPosition alone.
        UnitPos copy = figureDataOf(figure).paperPosition;
        setUnitPosUnits(figureOrRootWindow(figure), &copy, units, gf_ContainerRect(figure));
        rect = *getUnitPosPosition(figureOrRootWindow(figure), &copy, gf_ContainerRect(figure));
    }
    const double sides[] = {rect.x, rect.y, rect.width, rect.height};
    std::copy(std::begin(sides), std::end(sides), position);
}
void figureCustomSize(GObject_tag* figure, double size[2]) {
    size[0] = figureDataOf(figure).customPaperSize.x;
    size[1] = figureDataOf(figure).customPaperSize.y;
}

namespace qv::figure {

// PaperType and PaperOrientation
void setPaperType(GObject_tag* figure, PropertyValue value, PropertyRecord*) {
    figureSetPaperType(figure, value.asInt());
}
void setPaperOrientation(GObject_tag* figure, PropertyValue value, PropertyRecord*) {
    FigureData& data = figureDataOf(figure);
    // The same orientation changes nothing, which also keeps a PaperSize from being derived again.
    if (data.paperOrientation == value.asInt()) return;
    // Must be stored before the call below, which reads it to decide whether to swap the sides.
    data.paperOrientation = value.asInt();
    figureSetPaperType(figure, data.paperType);
}

// PaperSize
PropertyValue paperSizeOf(GObject_tag* figure, const PropertyRecord*) {
    static Real_point size;
    UnitPos& stored = figureDataOf(figure).paperSize;
    const zevraRect* rect = getUnitPosPosition(gf_window(figure), &stored, gf_ContainerRect(figure));
    // The size is static and is overwritten by the next read, for whichever figure that is.
    size = stored.units == UNITS_NORMALIZED ? Real_point{1, 1} : Real_point{rect->width, rect->height};
    return &size;
}
int PaperSize_set_check_fcn(dqArray_tag* value, GObject_tag* figure, PropertyRecord* record, DefaultNode* list,
                            const char* name, PropertyEnumTable* table) {
    return convertAndStore<paperSizeFrom>(value, figure, record, list, name, table);
}
void setPaperSize(GObject_tag* figure, PropertyValue value, PropertyRecord*) {
    if (!value.p) return;
    const Real_point given = *value.as<const Real_point>();
    // paperSizeFrom has checked values that came through the set check. This one covers a size
    // that reaches the setter by another way.
    requireExtent(given);
    FigureData& data = figureDataOf(figure);
    data.paperSize.setPosition(0, 0, given.x, given.y);
    // Custom until a named size matches. If none does, this type and the custom size below stay.
    data.paperType = hardcopy::customPaper;
    Real_point inches = sizeIn(figure, data.paperSize, UNITS_INCHES);
    // 11 by 8.5 inches in landscape is turned to 8.5 by 11 before it is stored and looked up, as
    // both need portrait.
    if (!isPortrait(data)) inches = turned(inches);
    data.customPaperSize = inches;
    const int named = hcMatchSize(inches.x, inches.y);
    // Storing the named type writes PaperSize again from the table, turned back for landscape, so
    // a near match ends up with the table's exact size.
    if (named >= 0) figureSetPaperType(figure, named);
}

// x_CustomPaperSize: what PaperSize is with the PaperType "<custom>", in inches and portrait
PropertyValue customPaperSizeOf(GObject_tag* figure, const PropertyRecord*) {
    return &figureDataOf(figure).customPaperSize;
}
void setCustomPaperSize(GObject_tag* figure, PropertyValue value, PropertyRecord*) {
    if (!value.p) return;
    FigureData& data = figureDataOf(figure);
    data.customPaperSize = *value.as<const Real_point>();
    // With a named type the new size just waits in customPaperSize until the type becomes custom.
    if (data.paperType == hardcopy::customPaper) figureSetPaperType(figure, hardcopy::customPaper);
}

// PaperUnits
PropertyValue paperUnitsOf(GObject_tag* figure, const PropertyRecord*) { return figureDataOf(figure).paperSize.units; }
void setPaperUnits(GObject_tag* figure, PropertyValue value, PropertyRecord*) {
    const int units = value.asInt();
    FigureData& data = figureDataOf(figure);
    if (units == data.paperSize.units) return;
    // Listeners can delete the figure at each event below, so the reference is tested after both
    // of them before the figure's data is touched again.
    const ObjectRef ref(figure);

    // Listeners of PaperSize and PaperPosition get their values in the new units.
    static QBPropInfo* const property = objectClassOf(FIGURE_object)->dictionaryClass->getProperty("PaperSize");
    Real_point size;
    // Fills both members through the address of the first one, so x and y must stay next to each
    // other in Real_point.
    figurePaperSize(figure, units, &size.x);
    qbiSendPropertyPreSetEvent(ref.interface(), property, &size, 1);
    if (!ref) return;
    setUnitPosUnits(figureOrRootWindow(figure), &data.paperSize, units, gf_ContainerRect(figure));
    qbiSendPropertyPostSetEvent(ref.interface(), property, &size, 1);
    if (!ref) return;
    // Measured after PaperSize has been converted, and copied out of the static rectangle, because
    // PaperPosition is converted relative to the paper.
    const zkrect paper = *figurePaperRectPixels(figure);
    qbdSetUnitPosUnits(ref.interface(), &data.paperPosition, units, &paper, "PaperPosition", false);
}

// PaperPosition
PropertyValue paperPositionOf(GObject_tag* figure, const PropertyRecord*) {
    static zevraRect rect;
    rect = paperPositionNow(figure);
    return &rect;
}
void setPaperPosition(GObject_tag* figure, PropertyValue value, PropertyRecord*) {
    const auto* rect = value.as<const zevraRect>();
    // Stores the numbers in the units that PaperPosition has already. A null value is ignored.
    if (rect) figureDataOf(figure).paperPosition.setPosition(rect->x, rect->y, rect->width, rect->height);
}

}  // namespace qv::figure
