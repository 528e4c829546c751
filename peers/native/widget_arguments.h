// Lists of resources for Motif widgets. The same code sets a property on a live widget and supplies it to one that is
// about to be made: see setOrDefer. Includes X and Motif, so include it last.
#pragma once

#include <initializer_list>
#include <memory>
#include <string_view>
#include <type_traits>
#include <vector>

#include "platform/window/drawing/colors.h"

#include "platform/window/x11/pixel_format.h"
#include "platform/window/x11/toolkit.h"

namespace qv::native {

using MotifString = std::shared_ptr<std::remove_pointer_t<XmString>>;
inline MotifString motifString(std::string_view text) { return {ZJR_CreateString(text), XmStringFree}; }

class WidgetArguments {
public:
    struct Resource : Arg {
        template <class T>  // a number, a mode or a borrowed pointer
        Resource(const char* resource, T given) : Arg{const_cast<char*>(resource), 0} {
            if constexpr (std::is_pointer_v<T>)
                value = reinterpret_cast<XtArgVal>(given);
            else if constexpr (!std::is_null_pointer_v<T>)
                value = static_cast<XtArgVal>(given);
        }
        Resource(const char* resource, const Color_tag& color) : Resource(resource, packedColor(color)) {
            isColor = true;
        }

        bool isColor = false;
    };

    WidgetArguments() = default;
    WidgetArguments(std::initializer_list<Resource> resources) : list_(resources.begin(), resources.end()) {}

    template <class T>
    WidgetArguments& add(const char* name, T value) {
        list_.push_back(Resource(name, value));
        return *this;
    }
    WidgetArguments& add(const WidgetArguments& more) {
        list_.insert(list_.end(), more.list_.begin(), more.list_.end());
        owned_.insert(owned_.end(), more.owned_.begin(), more.owned_.end());
        return *this;
    }
    // The list owns what these two make. Widgets take copies of their own.
    WidgetArguments& addLabel(const char* name, std::string_view text) { return addOwned(name, motifString(text)); }
    WidgetArguments& addFont(DeviceFont* font, zjrDisplayInformation* display) {
        const XmFontList list = ZJR_CreateFontList(font, display);
        if (!list) return *this;
        add(XmNrenderTable, list);  // the same thing, but one that a user's resources give would replace the font
        return addOwned(XmNfontList, {list, XmFontListFree});
    }

    void applyTo(Widget widget) const {  // null is ignored
        if (!widget || list_.empty()) return;
        std::vector<Arg> resources = argumentsFor(widget);
        XtSetValues(widget, resources.data(), size());
    }
    // With one of Motif's functions such as XmCreatePushButton. The name must not come from the user.
    Widget create(Widget (*make)(Widget, char*, Arg*, Cardinal), Widget parent, const char* name) const {
        ZJR_ResetMotifColorCalculator();
        std::vector<Arg> resources = argumentsFor(parent);
        const Widget made = make(parent, const_cast<char*>(name), resources.data(), size());
        ZJR_PutBackMotifColorCalculator();
        return made;
    }

private:
    // With colours as pixels of the display that the widget is on
    std::vector<Arg> argumentsFor(Widget widget) const {
        std::vector<Arg> resources(list_.begin(), list_.end());
        for (size_t i = 0; i < list_.size(); ++i)
            if (list_[i].isColor) resources[i].value = PixelFormat(widget).pixelOf(uint32_t(list_[i].value));
        return resources;
    }
    Cardinal size() const { return static_cast<Cardinal>(list_.size()); }
    WidgetArguments& addOwned(const char* name, std::shared_ptr<void> value) {
        return add(name, owned_.emplace_back(std::move(value)).get());
    }

    std::vector<Resource> list_;
    std::vector<std::shared_ptr<void>> owned_;
};

// While a widget is being made its resources are collected in `pending`. Afterwards that is null, and they are set.
inline void setOrDefer(Widget widget, WidgetArguments* pending, const WidgetArguments& resources) {
    if (pending)
        pending->add(resources);
    else
        resources.applyTo(widget);
}

// T must be exactly the resource's type: Dimension, Position, Widget, int, Boolean ...
template <class T>
T resourceOf(Widget widget, const char* name) {
    T value{};
    XtVaGetValues(widget, name, &value, nullptr);
    return value;
}

inline std::vector<Widget> childrenOfWidget(Widget composite) {
    const auto first = resourceOf<WidgetList>(composite, XmNchildren);
    return {first, first + resourceOf<Cardinal>(composite, XmNnumChildren)};
}

}  // namespace qv::native
