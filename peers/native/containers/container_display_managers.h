// The display managers of containers in native figures. A container has no widget: the library paints it, and shows
// and hides the widgets inside it. The panel's is in panel_display_manager.h.
#pragma once

#include "include/render_buffer.h"
#include "platform/window/drawing/clip_kept.h"
#include "ui/display_managers/container_display_manager.h"

class UIContainerNativeDisplayManager : public ContainerDisplayManager {
public:
    using ContainerDisplayManager::ContainerDisplayManager;

    void render(DisplayManager* parent) override;
    void unrender(DisplayManager* parent) override;
    bool isRendered() const override { return true; }
    void draw(GObject_tag*, int, TransformedData*, void*) override;
    void drawZBuffer(GObject_tag*, TransformedData*, RenderBuffer*) override;
    void backgroundColorChanging() override { deallocateColorOf("BackgroundColor"); }
    void backgroundColorChanged() override { allocateColorOf("BackgroundColor"); }
    void visibleChanged(int value) override;
    void addPreSetListeners(void*) override;
    void addPostSetListeners(void*) override;
    void setChildrenShown(int shown, Depth = Depth::descendants) override;
    std::unique_ptr<ContainerDisplayManagerImpl> createLayoutImpl() override;

protected:
    // The properties whose changes need a redraw, and the error identifier for a name that the class does not have.
    struct VisibleProperties {
        std::span<const char* const> names;
        const char* errorId;
    };
    virtual VisibleProperties visibleProperties() const;

    void allocateColorOf(const char* property);
    void deallocateColorOf(const char* property);
    bool neitherIsBeingDeleted(QBInterface* child) const;

    // Clips the window to the visible part of a rectangle of the container, until the end of the scope.
    class Clip {
    public:
        Clip(GObject_tag* container, zkrect);
        WinRec* const window;

    private:
        ClipKept kept_;
    };

private:
    void changeColorOf(const char* property, void (*change)(GObject_tag*, Color_tag*));
};

// Shows or hides the peer of one child of a container, and those below it. Its Visible property stays as it is.
void showContainerChild(GObject_tag* child, int shown);
