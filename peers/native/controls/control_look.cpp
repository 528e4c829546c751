// Gives the widget of a control its colours, its font, its place and its image.
#include "include/internal/figure_services.h"
#include "platform/window/text/glyphs.h"
#include "ui/controls/uicontrol_setters.h"
#include "ui/display_managers/cdata_pixels.h"

#include "peers/native/controls/control_record.h"

#include <X11/IntrinsicP.h>
#include <X11/extensions/shape.h>
#include <Xm/RowColumn.h>

using namespace qv::native;
using Style = UicontrolStyle;

namespace {

void changeShadeAllocation(UicontrolWsd& record, decltype(wm_AllocateFixedColors)* change) {
    GObject_tag* figure = record.figure.record();
    Color_tag* const shades[] = {&record.shades[0], &record.shades[1], &record.shades[2]};
    change(gf_window(figure), shades, std::size(shades), figure ? figure_get_ColortablePtr(figure) : nullptr);
}

// The widgets beside the main one that have colours of their own.
std::vector<Widget> furtherParts(const UicontrolWsd& record) {
    std::vector<Widget> parts;
    if (record.style == Style::popupmenu) {
        parts = popupItems(record);
        parts.insert(parts.end(), {pulldownOf(record), XmOptionButtonGadget(record.main)});
    } else if (record.outer) {
        parts = {resourceOf<Widget>(record.outer, XmNhorizontalScrollBar),
                 resourceOf<Widget>(record.outer, XmNverticalScrollBar), record.outer};
    }
    return parts;
}

// Start and length along one side of the window. The window system counts in 16 bits, and a scroll bar keeps an image
// of its own size; so a control that is much larger than the window is cut off outside the window.
std::pair<short, unsigned short> extentAlong(int from, int to, int windowLength) {
    constexpr int slack = 1024;
    if (to - from > windowLength + 2 * slack) {
        from = std::max(from, -slack);
        to = std::min(to, windowLength + slack);
    }
    return {qv::saturate<int16_t>(from), qv::saturate<int16_t>(std::max(to - from, 1))};
}

XRectangle widgetPlace(const zkrect& place, GObject_tag* figure) {
    const zkrect window = *gf_PixelPositionFast(figure);
    const auto [x, width] = extentAlong(place.left, place.right, window.right - window.left);
    const auto [y, height] = extentAlong(place.top, place.bottom, window.bottom - window.top);
    return {x, y, width, height};
}

bool hasMark(Style style) { return style == Style::radiobutton || style == Style::checkbox; }

WidgetArguments sliderShape(const XRectangle& place) {
    const bool horizontal = place.height <= place.width;
    const bool hasRoomForArrows = std::max(place.width, place.height) > 4 * std::min(place.width, place.height);
    return {{XmNorientation, horizontal ? XmHORIZONTAL : XmVERTICAL},
            {XmNprocessingDirection, horizontal ? XmMAX_ON_RIGHT : XmMAX_ON_TOP},
            {XmNshowArrows, hasRoomForArrows}};
}

Pixmap makePixmap(const UicontrolWsd& record, const dqArray_tag* cdata) {
    const int height = dqDims(cdata)[0], width = dqDims(cdata)[1];
    if (std::max(width, height) > qv::ui::largestImageSide) dqErrMsg(StandardError::outOfMemory);
    std::vector<uint32_t> pixels = qv::packCData(cdata);
    for (uint32_t& pixel : pixels) pixel &= 0xffffff;
    zjrDisplayInformation* display = ZJR_WidgetToDisplayInfo(record.main);
    const std::unique_ptr<XImage, qv::Releaser<ZJR_DestroyImage>> image(
        ZJR_CreateImage(gf_window(record.figure.record()), pixels.data(), width, height, nullptr));
    if (!image) return None;
    const Pixmap pixmap = XCreatePixmap(display->getXDisplay(), RootWindowOfScreen(XtScreen(record.main)), width,
                                        height, ZJR_GetDisplayDepth(display));
    XPutImage(display->getXDisplay(), pixmap, ZJR_DefaultGC(display), image.get(), 0, 0, 0, 0, width, height);
    return pixmap;
}

// Edit fields and lists begin with their first line. Others have room above it if they are high.
bool needsRoomForAccents(const UicontrolWsd& record, const NStrings& strings, DeviceFont* font) {
    int accents = 0;
    for (int i = 0; i < strings.getCount(); ++i)
        accents = std::max(accents, accentsAbove(font, strings.getStringAt(i)));
    if (accents == 0 || record.style == Style::listbox) return accents > 0;
    constexpr int edge = shadowThickness + highlightThickness;
    const int height = record.place.height, line = font->height + font->descent;
    if (record.style == Style::text) return accents > height - line;
    if (record.style != Style::edit) return accents > (height - line) / 2 - edge;
    // Higher lines must not hide the last one.
    const int lines = std::min(strings.getCount(), (height - 2 * edge) / line);
    return lines <= 1 || lines * (line + accents) <= height - 2 * edge;
}

}  // namespace

WidgetArguments qv::native::colorResources(const UicontrolWsd& record) {
    const Color_tag& foreground = *record.control().foregroundColor;
    const Color_tag& background = *record.control().backgroundColor;
    const Color_tag& selected = record.shades[UicontrolWsd::select];
    WidgetArguments resources = {{XmNbackground, background},
                                 {XmNforeground, foreground},
                                 {XmNhighlightColor, foreground},
                                 {XmNtopShadowColor, record.shades[UicontrolWsd::topShadow]},
                                 {XmNtopShadowPixmap, XmUNSPECIFIED_PIXMAP},  // else stippled on white
                                 {XmNbottomShadowColor, record.shades[UicontrolWsd::bottomShadow]}};
    if (hasMark(record.style)) resources.add({{XmNselectColor, foreground}, {XmNunselectColor, background}});
    if (record.style == Style::slider || record.style == Style::listbox) resources.add(XmNtroughColor, selected);
    return resources.add(XmNarmColor, selected);
}

void qv::native::releaseShades(UicontrolWsd& record) { changeShadeAllocation(record, wm_DeallocateFixedColors); }

void ui_ChangeControlColor(GObject_tag* object) {
    UicontrolWsd* record = widgetsOf(object);
    if (!record) return;
    if (keepsOldImage(*record)) return replaceWidgets(object);
    releaseShades(*record);
    ZJR_CalcControlColors(record->control().backgroundColor.get(), &record->shades[UicontrolWsd::topShadow],
                          &record->shades[UicontrolWsd::bottomShadow], &record->shades[UicontrolWsd::select]);
    changeShadeAllocation(*record, wm_AllocateFixedColors);
    const WidgetArguments resources = colorResources(*record);
    record->set(resources);
    if (!record->pending)
        for (const Widget part : furtherParts(*record)) resources.applyTo(part);
}

DeviceFont* qv::native::fittingFont(const UicontrolWsd& record) {
    WinRec* window = gf_window(record.figure.record());
    DeviceFont* font = uicontrolGetDeviceFont(record.owner.record());
    const bool isTyped = record.style == Style::edit && !record.pending;
    NStrings typed;
    if (isTyped) {
        const std::string text = textOfWidget(record.main);
        font = uiGetFontWithLetters(window, font, text);
        typed.append(text.c_str());
        typed.applyDelimiter('\n');
    }
    const NStrings& strings = isTyped ? typed : record.control().string;
    return needsRoomForAccents(record, strings, font) ? uiGetFontWithRoom(window, font) : font;
}

namespace {

void placeWidget(const UicontrolWsd& record) {
    const XRectangle& place = record.place;
    if (record.pending)
        return record.set({{XmNx, place.x}, {XmNy, place.y}, {XmNwidth, place.width}, {XmNheight, place.height}});
    if (record.style == Style::popupmenu) return layOutPopupMenu(record);
    // With each new font the toolkit widens these margins to the size of the mark, and cuts letters off at them.
    if (hasMark(record.style)) record.set({{XmNmarginTop, 0}, {XmNmarginBottom, 0}});
    if (record.style == Style::listbox) chooseScrollBars(record);
    // Not as resources: the drawing area would refuse what reaches beyond it. Twice, because the scrolled window of a
    // list takes another size when it gets or loses a scroll bar.
    for (int round = 0; round < 2; ++round)
        XtConfigureWidget(record.outermost(), place.x, place.y, place.width, place.height, 0);
}

// Widgets draw their edge over letters that have no room.
WidgetArguments edgeResource(const UicontrolWsd& record, const DeviceFont& font) {
    const bool hasEdge = hasMark(record.style) || record.style == Style::edit || record.style == Style::pushbutton ||
                         record.style == Style::togglebutton || record.style == Style::listbox;
    if (!hasEdge || !record.font) return {};
    if (record.style == Style::listbox && record.pending) return {};  // its scroll bars would take it, too
    const int frames = record.style == Style::listbox ? 2 : 1;        // a list has one around its current row, too
    const int needed = record.font->ascent + record.font->descent + 2 * (shadowThickness + frames * highlightThickness);
    const Dimension thickness = font.hasRoomForAccents && needed > record.place.height ? 1 : shadowThickness;
    if (!record.pending && thickness == resourceOf<Dimension>(record.main, XmNshadowThickness)) return {};
    return {{XmNshadowThickness, thickness}};
}

// Chooses the font for the text and the place of a control, and gives the widget whatever has changed. Without a new
// text, an edit field keeps what is typed.
void fitControl(GObject_tag* object, const NStrings* newText) {
    if (!widgetsOf(object)) return;
    // First, because a new height may change the font. That comes back here, and gives a popup menu new widgets.
    const zkrect pixels = qv::ui::managerOf(object)->placeForPeer();
    UicontrolWsd* record = widgetsOf(object);
    if (!record) return;
    const XRectangle place = widgetPlace(pixels, record->figure.record()), old = std::exchange(record->place, place);
    const bool isResized = old.width != place.width || old.height != place.height;
    if (newText && !record->pending) showStrings(*record, *newText);

    DeviceFont* font = fittingFont(*record);
    ZJR_AllocateSystemFont(font);
    const bool hasNewFont = std::exchange(record->font, ZJR_XftFontOf(font)) != ZJR_XftFontOf(font);
    if (hasNewFont && !record->pending && record->style == Style::popupmenu) return replaceWidgets(object);

    WidgetArguments changes = edgeResource(*record, *font);
    if (hasNewFont) changes.addFont(font, ZJR_WinrecToDisplayInfo(gf_window(record->figure.record())));
    if (newText || hasNewFont || (isResized && record->style == Style::text))
        changes.add(labelResources(*record, newText ? *newText : record->control().string));
    if (isResized && record->style == Style::slider) changes.add(sliderShape(place));
    record->set(changes);
    // A list counts the rows that fit only for a new height, which the drawing area refuses it at the bottom.
    if (hasNewFont && record->outer) XtResizeWidget(record->outer, place.width, place.height + 1, 0);
    placeWidget(*record);
    if (!record->pending) cutOffControl(*record);
}

}  // namespace

// Not with the given font: the control has it already, and its place may change the size once more.
void ui_ChangeControlFont(GObject_tag* object, DeviceFont*) { fitControl(object, nullptr); }
void ui_ChangeControlString(GObject_tag* object, const NStrings* given) {
    fitControl(object, given ? given : &qv::noStrings);
}
void ui_ChangeControlPosition(GObject_tag* object) { fitControl(object, nullptr); }

void qv::native::cutOffControl(UicontrolWsd& record) {
    const Widget widget = record.outermost();
    if (!XtIsRealized(widget)) return;
    const zkrect& part = qv::ui::managerOf(record.owner.record())->shownPart();
    const int width = record.place.width, height = record.place.height;
    const int left = std::clamp(part.left - record.place.x, 0, width),
              top = std::clamp(part.top - record.place.y, 0, height),
              right = std::clamp(part.right - record.place.x, left, width),
              bottom = std::clamp(part.bottom - record.place.y, top, height);
    const bool isWhole = right - left == width && bottom - top == height;
    if (std::exchange(record.isWhole, isWhole) && isWhole) return;
    XRectangle shown = {short(left), short(top), static_cast<unsigned short>(right - left),
                        static_cast<unsigned short>(bottom - top)};
    if (isWhole)
        XShapeCombineMask(XtDisplay(widget), XtWindow(widget), ShapeBounding, 0, 0, None, ShapeSet);
    else
        XShapeCombineRectangles(XtDisplay(widget), XtWindow(widget), ShapeBounding, 0, 0, &shown, 1, ShapeSet,
                                YXBanded);
}

namespace {

void forEachShownWidget(GObject_tag* control, void (*visit)(Widget)) {
    const UicontrolWsd* record = widgetsOf(control);
    if (!record || !record->shown || record->style == Style::slider) return;  // a slider draws itself, without texts
    for (const Widget widget : {record->outer, record->main})
        if (widget) visit(widget);
}

}  // namespace

qv::native::WholeChange::WholeChange(GObject_tag* control) : control_(control) {
    forEachShownWidget(control, ZJR_HoldPicture);
}
qv::native::WholeChange::~WholeChange() { forEachShownWidget(control_.get(), ZJR_DrawAtOnce); }

void ui_SetControlCData(GObject_tag* object, const dqArray_tag* cdata) {
    UicontrolWsd* record = widgetsOf(object);
    if (!record) return;
    if (dqHoldsNothing(cdata)) object->trueColor = false;
    if (record->style != Style::pushbutton && record->style != Style::togglebutton) return;
    const Pixmap old = std::exchange(record->pixmap, dqHoldsNothing(cdata) ? None : makePixmap(*record, cdata));
    const Pixmap shown = record->pixmap != None ? record->pixmap : XmUNSPECIFIED_PIXMAP;
    // A button takes the label's image for the other states only once, and would keep the old one there.
    record->set({{XmNlabelPixmap, shown},
                 {XmNlabelInsensitivePixmap, shown},
                 {XmNselectPixmap, shown},
                 {XmNselectInsensitivePixmap, shown},
                 {XmNlabelType, record->pixmap != None ? XmPIXMAP : XmSTRING}});
    if (old != None) XFreePixmap(XtDisplay(record->main), old);
}
