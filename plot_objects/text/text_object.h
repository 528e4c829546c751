// Texts: one or more lines at a point of their axes. The labels and titles of axes are texts too.
// The properties are in text_object.cpp, positions and sizes in text_position.cpp, the drawing in text_drawing.cpp.
#pragma once

#include "include/internal/print_services.h"
#include "include/internal/text_editing.h"
#include "include/texts.h"
#include "object_model/object_class.h"
#include "object_model/values/units.h"
#include "platform/printing/tex_layout.h"
#include "plot_objects/common/shared_property_rows.h"

constexpr int UNITS_DATA = 6;  // only for texts: Position is in the data coordinates of the axes
enum TextInterpreter { INTERPRETER_TEX = 0, INTERPRETER_LATEX = 1, INTERPRETER_NONE = 2 };

struct TextData {
    ColorPtr color, backgroundColor, edgeColor;  // the latter two may be null: none
    ColorChange markupColors;                    // while it is drawn on paper; otherwise empty
    int lineStyle = LINE_SOLID;                  // of the box, like the next two
    double lineWidth = 0.5, margin = 2;          // points
    int horizontalAlignment = H_LEFT, verticalAlignment = V_MIDDLE;
    double rotation = 0;  // degrees, from 0 up to 360
    std::unique_ptr<dqFont> font = std::make_unique<dqFont>();
    NStrings string;  // an entry for each line

    UnitPos position{{}, UNITS_DATA};   // x and y; in other units than data from the lower left corner of the plot box
    double z = 0;                       // in data units; in others the pixel depth
    Real_point3 reportedPosition = {};  // what the getters returned last
    zevraRect extent = {};

    int interpreter = INTERPRETER_TEX;
    bool warned = false;  // a warning about invalid markup has been given
    bool dviIsStale = false;
    int dviMode = MODE_AUTO;
    ArrayPtr dvi;  // null if there is none or it has not been built yet

    bool editing = false;        // the text is not drawn while this is set
    bool editIsPending = false;  // Editing was set on while it had no window

    TextPtr displayName;
    qv::plot::AnnotationSlot annotation;

    bool isEmpty() const { return string.getCount() == 0 || (string.getCount() == 1 && !*string.getStringAt(0)); }
    bool hasEdge() const { return lineWidth != 0 && lineStyle != LINE_NONE && edgeColor; }
    void forgetLayout() {
        warned = false;
        dvi.reset();
        dviIsStale = true;
    }
};
// Returns null once the object is being destroyed.
inline TextData* textDataOf(const GObject_tag* text) { return static_cast<TextData*>(text->privateData); }

// More getters are in internal/plot_services.h.
GObject_tag* create_text_object();  // without a parent
GObject_tag* text_default_parent(GObject_tag* candidate);
const Color_tag* get_text_backgroundcolor(GObject_tag*);  // null for none
const NStrings* get_text_string(GObject_tag*);
bool is_axis_label_text(GObject_tag*);
void text_undraw(GObject_tag*);
void text_request_redraw(GObject_tag*);  // for a label it also lays out and redraws the axes

void store_text_string(GObject_tag*, NStrings);  // splits entries at newlines; sends no event and does not redraw

// These erase and redraw the text.
void set_text_string(GObject_tag*, const NStrings&);  // an entry with newlines becomes several lines
void set_text_string_cstr(GObject_tag*, const char*);
void set_text_font(GObject_tag*, dqFont*);  // takes ownership; may be the text's own font, changed in place

// text_position.cpp
void set_text_position(GObject_tag*, const Real_point3&);
void set_text_units(GObject_tag*, int units);   // the text stays where it is on the screen
void update_text_font_reference(GObject_tag*);  // normalized sizes are fractions of the plot box
double get_text_fontsize(GObject_tag*);
void set_text_fontunits(GObject_tag*, int units);
const zevraRect* get_text_extent(GObject_tag*);

dqArray_tag* get_text_dvi(GObject_tag*);  // null unless the Interpreter is latex
void set_text_dvimode(GObject_tag*, int mode);

namespace qv::text {

WinRec* windowOf(GObject_tag*);         // the root window if the text has no figure
const zkrect* plotBoxOf(GObject_tag*);  // null outside an axes
bool liesFlat(GObject_tag*);            // true if the text needs no sorting by depth

// Erases the text, changes it and requests a redraw. Listeners may delete it meanwhile.
template <class Change>
void changeAndRedraw(GObject_tag* text, Change change) {
    const ObjectRef ref(text);
    text_undraw(text);
    if (TextData* data = ref.record() ? textDataOf(text) : nullptr) change(*data);
    if (ref) text_request_redraw(text);
}

// text_editing.cpp. The first two do nothing unless an editor is attached to the text.
void refreshEditor(GObject_tag*, EditedString);
void detachEditor(GObject_tag*);
bool isLeftToEditor(GObject_tag*);  // true while it is edited; refreshes the editor in place of a drawing

// text_drawing.cpp
TransformedData* text_transform(GObject_tag*, int objectIndex, DepthSortEntry*);
int overhang(GObject_tag*);  // pixels by which glyphs can extend beyond the bounds
DepthSortPolygon* text_subobj_poly(GObject_tag*, int primitive, TransformedData*);
bool text_ok_to_render(GObject_tag*, int);
bool text_object_in_rect(GObject_tag*, const zkrect*);
int text_render(GObject_tag*, int primitive, TransformedData*, void* passThrough);
int text_zbuffer_render(GObject_tag*, TransformedData*, RenderBuffer*);

}  // namespace qv::text
