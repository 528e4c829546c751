// The methods of MenuPeer.java.
#pragma once

#include "platform/java/calls.h"

namespace qv::javaPeers::menuPeer {

// JNI lookups want the class name with slashes, not dots. The handles below are inline, so the
// source files that include them share one object per method.
inline constexpr char type[] = "com/tavrin/qv/peer/MenuPeer";
inline java::Constructor create(type, "(I)V");
// Four handles carry the Java name addMenu, and the parameter type in the signature picks the
// overload. A call through the wrong handle would hand Java a parent of the wrong class.
inline java::Method addToFigure(type, "addMenu", "(Lcom/tavrin/qv/peer/FigurePeer;)V");
inline java::Method addToMenu(type, "addMenu", "(Lcom/tavrin/qv/peer/MenuPeer;)V");
inline java::Method addToContextMenu(type, "addMenu", "(Lcom/tavrin/qv/peer/ContextMenuPeer;)V");
inline java::Method addToSplitTool(type, "addMenu", "(Lcom/tavrin/qv/peer/AbstractSplitButtonPeer;)V");
inline java::Method removeMenu(type, "removeMenu", "()V");
inline java::Method setAccelerator(type, "setAccelerator", "(Ljava/lang/String;)V");
inline java::Method setChecked(type, "setChecked", "(Z)V");
inline java::Method setEnable(type, "setEnable", "(Z)V");
inline java::Method setForegroundColor(type, "setForegroundColor", "(Ljava/awt/Color;)V");
inline java::Method setLabel(type, "setLabel", "(Ljava/lang/String;)V");
inline java::Method setPosition(type, "setPosition", "(I)V");
inline java::Method setSeparator(type, "setSeparator", "(Z)V");
inline java::Method setVisible(type, "setVisible", "(Z)V");
inline java::Method finishMenuAction(type, "finishMenuAction", "()V");
// Takes double[], String[], int[], int and int, the order in which PackedProperties::send passes
// doubles, strings, pixels, width and height.
inline java::Method initializePeerProperty(type, "initializePeerProperty", "([D[Ljava/lang/String;[III)V");
inline java::Method setParentFigure(type, "setParentFigure", "(Lcom/tavrin/qv/peer/FigurePeer;)V");

}  // namespace qv::javaPeers::menuPeer
