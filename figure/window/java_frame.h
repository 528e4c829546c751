// The side of a figure that only Java frames need. The frames themselves are in platform/java/.
#pragma once

#include <memory>

#include "include/figures.h"
#include "include/internal/figure_services.h"
#include "platform/java/frames.h"

void set_figure_JavaFrame(GObject_tag* figure, xzjObject* frame);  // borrows it
void installJavaEventAccessors(WindowMethods&);

// The editor that lies over a text of the figure: peers/java/controls/text_edit_view.cpp. It goes with the window.
class TextEditView {
public:
    virtual ~TextEditView() = default;
};
TextEditView* get_figure_TextEditView(GObject_tag* figure);                        // null for none
void set_figure_TextEditView(GObject_tag* figure, std::unique_ptr<TextEditView>);  // destroys the previous one
void destroyFigureTextEditView(GObject_tag* figure);
