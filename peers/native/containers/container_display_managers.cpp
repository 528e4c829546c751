/*
 * Paints containers into a native figure's window or render buffer and carries their visibility
 * down to the widgets inside them. Listeners attached once per class undraw before a property
 * changes and redraw after it, and each kind of container names its properties through
 * visibleProperties. Visibility travels by recursion: setChildrenShown calls showContainerChild
 * for a child, which calls setChildrenShown again for a nested container. Property reads and
 * callbacks may delete objects on the way, so several methods test getObject() again before going
 * on.
 */
#include "peers/native/containers/container_display_managers.h"

#include <set>

#include "include/internal/figure_services.h"
#include "include/property_access.h"
#include "object_model/listeners/fixed_color.h"
#include "peers/native/containers/panel_border.h"
#include "ui/containers/uicontainer.h"
#include "ui/display_managers/display_manager_factory.h"
#include "ui/display_managers/flow_child_limits.h"

namespace {

// Adds the reaction to each property, unless that has been tried for the class before.
void listenOnce(int classId, std::span<const char* const> properties, qv::Reaction* before, qv::Reaction* after,
                const char* errorId) {
    // The flag keeps the two directions apart: a class enters once as {id, true} for undraw and
    // once as {id, false} for redraw. The listeners belong to the class and not to one object, so
    // later containers of the class need none of their own.
    static std::set<std::pair<int, bool>> tried;
    if (!tried.emplace(classId, before != nullptr).second) return;
    std::vector<qv::ListenerBinding> bindings;
    for (const char* property : properties) bindings.push_back({property, before, after});
    qv::attachListeners(qv::dictionaryClassOf(classId), bindings, errorId);
}

}  // namespace

// The color is allocated before the base class renders, and unrender gives it back before the base
// class unrenders. The two have to stay a pair.
void UIContainerNativeDisplayManager::render(DisplayManager* parent) {
    allocateFixedColor(getObject(), uicontainerGetBackgroundColor(getObject()));
    ContainerDisplayManager::render(parent);
}

void UIContainerNativeDisplayManager::unrender(DisplayManager* parent) {
    deallocateFixedColor(getObject(), uicontainerGetBackgroundColor(getObject()));
    ContainerDisplayManager::unrender(parent);
}

void UIContainerNativeDisplayManager::allocateColorOf(const char* property) {
    changeColorOf(property, allocateFixedColor);
}
void UIContainerNativeDisplayManager::deallocateColorOf(const char* property) {
    changeColorOf(property, deallocateFixedColor);
}

// Runs on both sides of a change of the property: the old color is deallocated while it is still
// the value, and the new one allocated once it is set.
void UIContainerNativeDisplayManager::changeColorOf(const char* property, void (*change)(GObject_tag*, Color_tag*)) {
    if (!getObject()) return;
    void* color = goGetPointer(getObject(), property);
    if (!getObject()) return;  // a listener of the read has deleted it
    change(getObject(), static_cast<Color_tag*>(color));
    // Released only after the change, which still uses the pointer.
    goReleasePointer(getObject(), property, color);
}

// With Clipping off, the region of the whole drawing replaces the one that the last axes has left set.
UIContainerNativeDisplayManager::Clip::Clip(GObject_tag* container, zkrect rect)
    : window(gf_window(get_parent_figure(container))), kept_(window) {
    ClipRegion shown;
    // Narrows the rectangle to what the enclosing containers leave visible. It is a copy, so the
    // caller can still paint its own full rectangle and let the clip cut it.
    clipRectToUiContainers(container, &rect);
    shown.add(rect);
    wm_SetClipRegion(window, container->clipping ? &shown : gf_InvalidRegion(get_parent_figure(container)));
}

void UIContainerNativeDisplayManager::draw(GObject_tag* container, int, TransformedData*, void*) {
    Color_tag* color = uicontainerGetBackgroundColor(container);
    // A container without a background color paints nothing, and what lies behind it stays
    // visible.
    if (!container->visible || !color || !gf_window(get_parent_figure(container))) return;
    const zkrect place = *getUiContainerPixelPosition(container);
    const Clip clip(container, place);
    allocateFixedColor(container, color);
    wm_SetFGColorPtr(clip.window, color);
    wm_PaintRect(clip.window, &place);
}

// Its depth matters to nothing: what lies in the container clears the depths first. The farthest one is never clipped.
void UIContainerNativeDisplayManager::drawZBuffer(GObject_tag* container, TransformedData*, RenderBuffer* buffer) {
    if (!container->visible) return;
    Color_tag* color = uicontainerGetBackgroundColor(getObject());
    if (!color) return;
    allocateFixedColor(getObject(), color);
    // The order is top, left, bottom, right: a buffer 600 wide and 400 high gives {0, 0, 400,
    // 600}.
    zkrect r = {0, 0, buffer->height, buffer->width};
    // Keeps the part of the container that lies in the buffer, and stops if there is none.
    if (!guiSectRect(getUiContainerPixelPosition(getObject()), &r, &r)) return;
    const auto corner = [](int x, int y) { return TriVertex{double(x), double(y), qv::farthestDepth}; };
    const TriVertex a = corner(r.left, r.bottom), b = corner(r.right, r.bottom), c = corner(r.left, r.top),
                    d = corner(r.right, r.top);
    // The two triangles share the diagonal from b, bottom right, to c, top left, and together
    // cover the rectangle.
    buffer->drawTriangleFlat(buffer, &a, &b, &c, &color->red);
    buffer->drawTriangleFlat(buffer, &b, &c, &d, &color->red);
}

void UIContainerNativeDisplayManager::addPreSetListeners(void*) {
    // The call is virtual, so a flow, grid, Java container or panel gets listeners for its own
    // list of properties.
    const auto [names, errorId] = visibleProperties();
    listenOnce(getObject()->classId, names, qv::undraw, nullptr, errorId);
}

void UIContainerNativeDisplayManager::addPostSetListeners(void*) {
    const auto [names, errorId] = visibleProperties();
    listenOnce(getObject()->classId, names, nullptr, qv::redraw, errorId);
}

UIContainerNativeDisplayManager::VisibleProperties UIContainerNativeDisplayManager::visibleProperties() const {
    // Static because the result holds only a span of the array, which has to outlive the call.
    static constexpr const char* names[] = {"BackgroundColor", "Clipping", "Parent", "Position", "Selected", "Visible"};
    return {names, "ZEVRA:Uicontainer:InternalError"};
}

std::unique_ptr<ContainerDisplayManagerImpl> UIContainerNativeDisplayManager::createLayoutImpl() {
    return std::make_unique<UIContainerDisplayManagerImpl>();
}

void showContainerChild(GObject_tag* child, int shown) {
    // A bean is shown through its Visible property. Other children are told through their display
    // manager, and only once they are rendered.
    if (utInstanceOf(Bean_class, child->classId))
        goSetInt(child, "Visible", shown);
    else if (DisplayManager* manager = getDisplayManager(child); manager && manager->isRendered()) {
        const DisplayManager::Use use(manager);
        // A nested container passes the request on and weighs its own visibility there. A control
        // or table whose own Visible is off is left alone, so that it does not appear along with
        // its container.
        if (isContainerObject(child))
            uicontainerGetDisplayManager(child)->setChildrenShown(shown);
        else if (isControlOrTableObject(child) && child->visible)
            manager->visibleChanged(shown);
    }
}

// A container paints its whole rectangle, over unchanged objects too, so the whole figure is invalidated.
void UIContainerNativeDisplayManager::setChildrenShown(int shown, Depth depth) {
    if (!getObject()) return;
    // A request to show counts only if the container and everything above it are visible. With a
    // hidden parent, shown = 1 becomes 0 and the children are hidden.
    shown = shown && isVisibleUpToFigure(getObject());
    // The children are held by reference, because showing one may delete another, whose reference
    // then tests as null. With a depth other than descendants, nested containers are passed over.
    for (const qv::ObjectRef& child : qv::childrenOf(getObject()))
        if (child && (depth == Depth::descendants || !isContainerObject(child.get())))
            showContainerChild(child.get(), shown);
    // The container itself may have been deleted in the loop, so it is tested again.
    if (getObject()) GO_InvalObject(get_parent_figure(getObject()));
}

// Drawing a container shows or hides its widgets, but a figure that uses QV2 is never drawn.
void UIContainerNativeDisplayManager::visibleChanged(int value) {
    if (getObject() && goUsesQV2(get_parent_figure(getObject()))) setChildrenShown(value);
}

bool UIContainerNativeDisplayManager::neitherIsBeingDeleted(QBInterface* child) const {
    // getObject() is tested first, because the last test reads through it.
    return getObject() && qbdIsObjectAlive(child) && qbdIsObjectAlive(getObject()->qbi);
}

namespace {

// What the flow and the grid share
class LayoutContainerNativeDisplayManager : public UIContainerNativeDisplayManager {
public:
    using UIContainerNativeDisplayManager::UIContainerNativeDisplayManager;

    // Passes the change on in each figure, whereas the base class does so only in one that uses
    // QV2.
    void visibleChanged(int value) override { setChildrenShown(value); }

    // Only the new child is updated: visiting all children would make filling the container quadratic.
    void childAdded(QBInterface* child, void* clientData) override {
        if (!neitherIsBeingDeleted(child)) return;
        // A child without a graphics object has nothing to show, but the base class is still told
        // of it.
        if (GObject_tag* object = qv::graphicsObjectOf(child))
            showContainerChild(object, isVisibleUpToFigure(getObject()));
        ContainerDisplayManager::childAdded(child, clientData);
    }
};

class UIFlowContainerNativeDisplayManager final : public LayoutContainerNativeDisplayManager {
public:
    using LayoutContainerNativeDisplayManager::LayoutContainerNativeDisplayManager;

    void childAdded(QBInterface* child, void* clientData) override {
        // The constraint properties are added before the base class hears of the child, so they
        // are there by the time it handles it.
        if (neitherIsBeingDeleted(child)) addFlowChildConstraintProperties(child);
        LayoutContainerNativeDisplayManager::childAdded(child, clientData);
    }
    // A child that is being deleted still has a peer to unrender.
    void childRemoved(QBInterface* child, void* clientData) override {
        if (neitherIsBeingDeleted(child)) removeFlowChildConstraintProperties(child);
        // Called even if one of the two is being deleted; only the removal of the properties
        // depends on both being alive.
        ContainerDisplayManager::childRemoved(child, clientData);
    }
    std::unique_ptr<ContainerDisplayManagerImpl> createLayoutImpl() override {
        return std::make_unique<UIFlowContainerDisplayManagerImpl>();
    }

private:
    VisibleProperties visibleProperties() const override {
        // Replaces the base list instead of extending it: Clipping and Selected are left out, and
        // the properties that move the children are added.
        static constexpr const char* names[] = {"BackgroundColor", "Parent",        "Position",
                                                "Visible",         "FlowDirection", "Margin"};
        return {names, "ZEVRA:UIFLOWCONTAINER:Exception"};
    }
};

class UIGridContainerNativeDisplayManager final : public LayoutContainerNativeDisplayManager {
public:
    using LayoutContainerNativeDisplayManager::LayoutContainerNativeDisplayManager;

    std::unique_ptr<ContainerDisplayManagerImpl> createLayoutImpl() override {
        return std::make_unique<UIGridContainerDisplayManagerImpl>();
    }

private:
    VisibleProperties visibleProperties() const override {
        // Size, margin and weights move the cells, so a change of one needs a redraw just as a new
        // position does.
        static constexpr const char* names[] = {"BackgroundColor", "Parent", "Position",         "Visible",
                                                "GridSize",        "Margin", "HorizontalWeight", "VerticalWeight"};
        return {names, "ZEVRA:UIGRIDCONTAINER:Exception"};
    }
};

class UIJavaContainerNativeDisplayManager final : public UIContainerNativeDisplayManager {
public:
    using UIContainerNativeDisplayManager::UIContainerNativeDisplayManager;

    // Does not call the base class: adding a child only invalidates the container.
    void childAdded(QBInterface* child, void*) override {
        if (neitherIsBeingDeleted(child)) invalidateContainer();
    }
    void childRemoved(QBInterface* child, void*) override {
        if (!neitherIsBeingDeleted(child)) return;
        // The base class is not called here either, so the child has to be unrendered by this
        // method, before the container is invalidated.
        unrenderUIObject(qv::graphicsObjectOf(child));
        invalidateContainer();
    }
    void layoutChanged() override {
        // The cast relies on createLayoutImpl below returning this very type, so the two have to
        // change together.
        static_cast<UIJavaContainerDisplayManagerImpl*>(getLayoutImpl())->setJavaComponentPixelPosition(this);
    }
    std::unique_ptr<ContainerDisplayManagerImpl> createLayoutImpl() override {
        return std::make_unique<UIJavaContainerDisplayManagerImpl>();
    }

private:
    VisibleProperties visibleProperties() const override {
        static constexpr const char* names[] = {"BackgroundColor", "Parent", "Position", "Visible", "Opaque"};
        return {names, "ZEVRA:Qvjavacomponent:InternalError"};
    }
};

// Ties each class of container to the manager that native figures create for it. A new kind of
// container needs a row here or, like the panel, an entry in its own file.
const qv::DisplayManagerEntry entries[] = {
    {qv::Toolkit::native, &UICONTAINER_object, qv::newManager<UIContainerNativeDisplayManager>},
    {qv::Toolkit::native, &UIFLOWCONTAINER_object, qv::newManager<UIFlowContainerNativeDisplayManager>},
    {qv::Toolkit::native, &UIGRIDCONTAINER_object, qv::newManager<UIGridContainerNativeDisplayManager>},
    {qv::Toolkit::native, &UIJAVACONTAINER_object, qv::newManager<UIJavaContainerNativeDisplayManager>},
};

}  // namespace
