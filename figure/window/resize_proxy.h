// A figure changes its window through a resize proxy, which knows whether a request is still pending. The window layer
// reports for native windows and for frames on the screen; for other frames the proxy posts the report itself.
#pragma once

#include "figure/properties/position.h"
#include "object_model/properties/record.h"

namespace qv {

class FigureResizeProxy {
public:
    explicit FigureResizeProxy(WinRec* window) : window_(window) {}

    bool reportsGeometryChanges() const;
    bool isResizePending() const;
    void setWindowStyle(int style);
    void setResizable(bool);
    void setWindowRect(const zkrect& place) { request(FigureRect::inner, place); }
    void setOuterRect(const zkrect& place) { request(FigureRect::outer, place); }

    // What the window reports. The proxy may be destroyed by the callbacks that these run.
    void windowResizedWithRects(const zkrect* inner, const zkrect* outer, const zkrect* drawable, bool sizeChanged) {
        figureWindowResized(window_, inner, outer, drawable, sizeChanged);
    }
    void windowMoved(const zkrect* inner, const zkrect* outer, const zkrect* drawable) {
        figureWindowResized(window_, inner, outer, drawable, false);
    }

private:
    struct Request {
        zkrect inner, outer;
        bool sizeChanged;
        int number;
    };
    void request(FigureRect, const zkrect&);
    Request makeRequest(bool sizeChanged) const;
    void apply(Request);

    WinRec* window_;
    int echo_ = 0, postedRequest_ = 0, appliedRequest_ = 0;
};

}  // namespace qv

qv::FigureResizeProxy* win_get_ResizeProxy(WinRec*);  // null for other windows than those of figures

// Handles the window's events if a resize is pending, without drawing it. Returns true if the figure was deleted.
bool figureFlushWindowEvents(WinRec*);

// The get-convert of a figure's or axes' position. The raw getters do not flush: the reactions to a set read through
// them, and an older request would then overwrite the value that was just stored.
template <PropertyRecord::GetConvert* Convert>
dqArray_tag* afterWindowEvents(PropertyRecord* record, GObject_tag* object, DefaultNode* chain,
                               const PropertyValue* value, PropertyEnumTable* words) {
    if (const qv::ObjectRef ref(object); ref) {
        figureFlushWindowEvents(gf_window(get_parent_figure(object)));
        if (!ref.record()) return dqCreateDoubleMatrix(0, 0, 0);
    }
    return Convert(record, object, chain, value, words);
}
