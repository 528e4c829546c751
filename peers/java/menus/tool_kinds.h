// The differences between the four tools: the classes and methods of their peers.
#pragma once

#include <array>

#include "ui/display_managers/java_peers.h"
#include "ui/toolbars/tool_objects.h"

namespace qv::javaPeers {

enum class ToolMethod {
    constructor,
    addToToolbar,
    addToSplitTool,
    removeFromToolbar,
    removeFromSplitTool,
    setCData,
    setEnable,
    setSeparator,
    setState,
    setTooltipString,
    setVisible,
    showMenu,
    initializePeerProperty,
    count,
};
// The class that a constructor's row names is the kind's.
inline constexpr JavaPeerMethodRow toolMethods[int(ToolMethod::count)] = {
    {nullptr, "()V"},
    {"addToolbutton", "(Lcom/tavrin/qv/peer/ToolbarPeer;)V"},
    {"addToolbutton", "(Lcom/tavrin/qv/peer/AbstractSplitButtonPeer;)V"},
    {"removeToolbutton", "(Lcom/tavrin/qv/peer/ToolbarPeer;)V"},
    {"removeToolbutton", "(Lcom/tavrin/qv/peer/AbstractSplitButtonPeer;)V"},
    {"setCData", "([III)V"},
    {"setEnable", "(Z)V"},
    {"setSeparator", "(Z)V"},
    {"setState", "(Z)V"},
    {"setTooltipString", "(Ljava/lang/String;)V"},
    {"setVisible", "(Z)V"},
    {"showMenu", "()V"},
    {"initializePeerProperty", "([D[Ljava/lang/String;[III)V"},
};

struct ToolKind {
    const char* peerClass;
    bool toggles, hasDropDown;

    constexpr bool has(ToolMethod method) const {
        if (method == ToolMethod::addToSplitTool || method == ToolMethod::removeFromSplitTool) return !hasDropDown;
        if (method == ToolMethod::showMenu) return hasDropDown;
        return method != ToolMethod::setState || toggles;
    }
    // A kind's table has the methods that its peer has, in the order above.
    constexpr int rowOf(ToolMethod method) const {
        int row = 0;
        for (int before = 0; before < int(method); ++before) row += has(ToolMethod(before));
        return row;
    }
    constexpr auto methodTable() const {
        std::array<JavaPeerMethodRow, std::size(toolMethods)> rows = {};
        for (int method = 0; method < int(ToolMethod::count); ++method)
            if (has(ToolMethod(method))) rows[rowOf(ToolMethod(method))] = toolMethods[method];
        rows[0].name = peerClass;
        return rows;
    }
};

inline constexpr ToolKind pushTool = {"com/tavrin/qv/peer/ToolPushButtonPeer", false, false};
inline constexpr ToolKind toggleTool = {"com/tavrin/qv/peer/ToolToggleButtonPeer", true, false};
inline constexpr ToolKind splitTool = {"com/tavrin/qv/peer/SplitButtonPeer", false, true};
inline constexpr ToolKind toggleSplitTool = {"com/tavrin/qv/peer/ToggleSplitButtonPeer", true, true};

}  // namespace qv::javaPeers
