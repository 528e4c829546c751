// The methods of the tools' peers, and the differences between the four tools.
#pragma once

#include "platform/java/calls.h"
#include "ui/toolbars/tool_objects.h"

namespace qv::javaPeers {

inline constexpr char toolPeer[] = "com/tavrin/qv/peer/AbstractToolPeer";
inline constexpr char plainToolPeer[] = "com/tavrin/qv/peer/AbstractPlainToolPeer";
inline constexpr char splitToolPeer[] = "com/tavrin/qv/peer/AbstractSplitButtonPeer";
inline java::Method addToToolbar(toolPeer, "addToolbutton", "(Lcom/tavrin/qv/peer/ToolbarPeer;)V");
// Looked up in AbstractPlainToolPeer, so the receiver has to be of that class, while addToToolbar
// accepts an AbstractToolPeer. The signature names the parent, here a split button and not a
// toolbar.
inline java::Method addToSplitTool(plainToolPeer, "addToolbutton", "(Lcom/tavrin/qv/peer/AbstractSplitButtonPeer;)V");
inline java::Method removeFromToolbar(toolPeer, "removeToolbutton", "(Lcom/tavrin/qv/peer/ToolbarPeer;)V");
// Removal needs the same parent peer as an argument, unlike a menu's removeMenu, which takes none.
inline java::Method removeFromSplitTool(plainToolPeer, "removeToolbutton",
                                        "(Lcom/tavrin/qv/peer/AbstractSplitButtonPeer;)V");
// An int[] and two ints, the arguments that sendCData passes as pixels, width and height.
inline java::Method setCData(toolPeer, "setCData", "([III)V");
inline java::Method setEnable(toolPeer, "setEnable", "(Z)V");
inline java::Method setSeparator(toolPeer, "setSeparator", "(Z)V");
inline java::Method setState(toolPeer, "setState", "(Z)V");
inline java::Method setTooltipString(toolPeer, "setTooltipString", "(Ljava/lang/String;)V");
inline java::Method setVisible(toolPeer, "setVisible", "(Z)V");
inline java::Method showMenu(splitToolPeer, "showMenu", "()V");
inline java::Method initializePeerProperty(toolPeer, "initializePeerProperty", "([D[Ljava/lang/String;[III)V");

// Tells the tools apart by data instead of by subclass. The constants below cover the four
// combinations of the two flags: toggleSplitTool, for example, has both set and pushTool neither.
// They are initialised by position, so the order of the fields matters.
struct ToolKind {
    const char* peerClass;
    bool toggles, hasDropDown;
};

inline constexpr ToolKind pushTool = {"com/tavrin/qv/peer/ToolPushButtonPeer", false, false};
inline constexpr ToolKind toggleTool = {"com/tavrin/qv/peer/ToolToggleButtonPeer", true, false};
inline constexpr ToolKind splitTool = {"com/tavrin/qv/peer/SplitButtonPeer", false, true};
inline constexpr ToolKind toggleSplitTool = {"com/tavrin/qv/peer/ToggleSplitButtonPeer", true, true};

}  // namespace qv::javaPeers
