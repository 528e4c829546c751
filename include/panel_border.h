// The border of a uipanel in a native figure, and where its title goes. Nothing here raises an error of its own.
#pragma once

#include <array>

#include "include/export.h"
#include "platform/window/drawing/colors.h"
#include "platform/window/window_types.h"

struct GObject_tag;

enum class BorderType { none, etchedIn, etchedOut, beveledIn, beveledOut, line };

namespace uipanel {

// Chooses the bands of a border and their colours; a subclass draws them. Colours are borrowed, and a null
// background is not filled.
class QV_EXPORT PanelBorder {
public:
    PanelBorder();
    explicit PanelBorder(const zkrect&);
    PanelBorder(const PanelBorder&);  // without the colours
    virtual ~PanelBorder();

    const zkrect* getRect() const;
    void setRect(const zkrect&);
    int getWidth() const;
    virtual void setWidth(int);
    Color_tag* getBackgroundColor() const;
    void setBackgroundColor(Color_tag*);
    Color_tag* getHighlightColor() const;
    void setHighlightColor(Color_tag*);
    Color_tag* getShadowColor() const;
    void setShadowColor(Color_tag*);

    void calcInternalPoints();
    void drawBorders(BorderType);
    void printPoints() const;

    virtual void drawOuterTopLeft() = 0;
    virtual void drawOuterBottomRight() = 0;
    virtual void drawInnerTopLeft() = 0;
    virtual void drawInnerBottomRight() = 0;
    virtual void fillBackground() = 0;
    virtual void setColor(Color_tag*) = 0;

protected:
    zkrect rect = {};
    int width = 1;
    Color_tag *backgroundColor = nullptr, *highlightColor = nullptr, *shadowColor = nullptr;
    // The outer, middle and inner ring, each from its bottom left corner clockwise
    std::array<Spoint2, 12> points = {};
};

}  // namespace uipanel

// Both do nothing for a panel without a title control. The first may run listeners.
QV_EXPORT void UipanelPositionTitle(WinRec*, GObject_tag* panel);
QV_EXPORT void UipanelOffsetBorderForTitle(GObject_tag* panel, zkrect* border);  // so that the title sits on its line
