#include "ui/containers/child_placement.h"

#include "include/figures.h"
#include "include/property_access.h"
#include "object_model/redraw.h"
#include "ui/containers/uicontainer.h"

void setChildPixelPosition(WinRec* window, GObject_tag* child, const zkrect& reference, const zkrect& rect) {
    const char* property = isAxesObject(child) ? "OuterPosition" : "Position";
    const qv::ObjectRef ref(child);  // a get runs listeners, which may delete the child
    const int units = goGetInt(child, "Units");
    auto* stored = ref ? static_cast<zevraRect*>(goGetPointer(child, property)) : nullptr;
    if (!stored || !ref) return;
    const zevraRect before = *stored;
    goReleasePointer(child, property, stored);

    UnitPos position(before, units);
    setUnitPosPixelRect(window, &position, &reference, &rect);
    // The conversion to normalized units stays pending if the reference has no width or height.
    if (!position.pending && position.rect != before) goSetPointer(child, property, &position.rect);
}

bool qv::validateWithLayout(GObject_tag* container, int okToRender, PlacingOrder order, const Layout& layout) {
    const ObjectRef ref(container);
    if (!goIsParentFigureLive(container) || !uicontainerValidate(container, okToRender) || !ref) return false;

    std::vector<ObjectRef> children = childrenOf(container);
    std::erase_if(children, [](const ObjectRef& child) { return !GO_IsDrawable(child.get()); });
    if (!ref || children.empty()) return true;

    const zkrect inner = *getUiContainerInnerPixelPosition(container);
    const std::vector<zkrect> rects = layout(inner.right - inner.left, inner.bottom - inner.top, children);
    for (size_t step = 0; step < rects.size() && ref; ++step) {
        const size_t i = order == PlacingOrder::frontFirst ? step : rects.size() - 1 - step;
        GObject_tag* child = children[i].get();
        if (child && ggo_parent(child) == container)
            setChildPixelPosition(gf_window(get_parent_figure(container)), child, inner, rects[i]);
    }
    return true;
}
