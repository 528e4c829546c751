// The uipanel: a container with a border and a title. Its display manager draws both and subtracts them from the area
// that the children get.
#pragma once

#include "include/panel_border.h"
#include "platform/window/text/fonts.h"
#include "ui/containers/uicontainer.h"

namespace qv {

enum class TitlePosition { leftTop, centerTop, rightTop, leftBottom, centerBottom, rightBottom };

struct Panel : Container {
    BorderType borderType = BorderType::etchedIn;
    int borderWidth = 0;
    ColorPtr shadowColor, highlightColor, foregroundColor;
    dqFont font;
    NStrings title;
    TitlePosition titlePosition = TitlePosition::leftTop;
};
inline Panel& panelOf(GObject_tag* object) { return *static_cast<Panel*>(object); }

// A display manager that shows the title in a uicontrol, which the property TitleHandle gets and sets.
class TitleControlOwner {
public:
    virtual GObject_tag* getTitleControl() = 0;      // made on first use; null when its CreateFcn deleted it
    virtual void setTitleControl(GObject_tag*) = 0;  // a uicontrol of the panel, or null; deletes the previous one

protected:
    ~TitleControlOwner() = default;
};

void referPanelFontToHeight(GObject_tag* panel);  // a normalized font size is a fraction of the panel's pixel height

}  // namespace qv

inline dqFont* uipanelGetFont(GObject_tag* panel) { return &qv::panelOf(panel).font; }
inline Color_tag* uipanelGetForegroundColor(GObject_tag* panel) { return qv::panelOf(panel).foregroundColor.get(); }
inline int uipanelGetFontUnits(GObject_tag* panel) { return uipanelGetFont(panel)->getUnits(); }
double uipanelGetFontSizeInUnits(GObject_tag* panel, int units);
