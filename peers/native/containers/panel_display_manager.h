// The display manager of a uipanel in a native figure. It paints the border (panel_display_manager.cpp) and shows the
// title in a hidden text uicontrol on the border's line (panel_title.cpp).
#pragma once

#include "peers/native/containers/container_display_managers.h"
#include "ui/containers/uipanel.h"

class UIPanelNativeDisplayManager final : public UIContainerNativeDisplayManager, public qv::TitleControlOwner {
public:
    using UIContainerNativeDisplayManager::UIContainerNativeDisplayManager;

    void render(DisplayManager* parent) override;
    void unrender(DisplayManager* parent) override;
    void draw(GObject_tag*, int, TransformedData*, void*) override;
    void drawZBuffer(GObject_tag*, TransformedData*, RenderBuffer*) override;
    void fontChanged() override { updateTitle(); }
    void foregroundColorChanging() override { deallocateColorOf("ForegroundColor"); }
    void foregroundColorChanged() override { colorChanged("ForegroundColor"); }
    void backgroundColorChanged() override { colorChanged("BackgroundColor"); }
    void highlightColorChanging() override { deallocateColorOf("HighlightColor"); }
    void highlightColorChanged() override { colorChanged("HighlightColor"); }
    void shadowColorChanging() override { deallocateColorOf("ShadowColor"); }
    void shadowColorChanged() override { colorChanged("ShadowColor"); }
    void titleChanged() override { updateTitle(); }
    void objectDestroyed(QBInterface* source, void* clientData) override;
    void childRemoved(QBInterface* child, void* clientData) override;
    void installChildListeners(void* clientData) override;
    void adjustInnerRect(zkrect*) override;
    void fitTitleToHeight() override;
    std::unique_ptr<ContainerDisplayManagerImpl> createLayoutImpl() override;

    GObject_tag* getTitleControl() override;
    void setTitleControl(GObject_tag*) override;
    void updateTitle();    // copies the panel's Title, font and colours to the title control
    void positionTitle();  // places the title control and makes it visible
    void offsetBorderForTitle(zkrect* border) const;

private:
    VisibleProperties visibleProperties() const override;
    void colorChanged(const char* property);
    void changeOwnColors(void (*change)(GObject_tag*, Color_tag*));
    void drawBorder(uipanel::PanelBorder&&);
    bool placeTitle();
    zkrect borderRect() const;

    void createTitleControl();
    // Check again after each set on the control: a listener may have deleted the control or the panel.
    bool hasTitleControl() const { return getObject() && titleControl_; }
    bool mayPlaceTitle() const;
    bool showsTitle() const { return hasTitleControl() && qv::panelOf(getObject()).title.getCount() > 0; }
    void sizeTitleToText();
    zkrect titleRect() const;

    qv::ObjectRef titleControl_;
    int narrowedTo_ = 0;  // the width in pixels that the panel leaves for a longer title; 0 if all of it is shown
    std::unique_ptr<QBListener> titleHandleListener_;
};

namespace qv {
inline bool isAtTop(TitlePosition position) { return position <= TitlePosition::rightTop; }
}  // namespace qv
