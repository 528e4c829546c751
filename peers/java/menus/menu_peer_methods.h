// The methods of MenuPeer.java.
#pragma once

#include "ui/display_managers/java_peers.h"

namespace qv::javaPeers::menuPeer {

enum Row {
    constructor,
    addToFigure,
    addToMenu,
    addToContextMenu,
    addToSplitTool,
    removeMenu,
    setAccelerator,
    setChecked,
    setEnable,
    setForegroundColor,
    setLabel,
    setPosition,
    setSeparator,
    setVisible,
    finishMenuAction,
    initializePeerProperty,
    setParentFigure,
};
inline constexpr JavaPeerMethodRow methods[] = {
    {"com/tavrin/qv/peer/MenuPeer", "(I)V"},
    {"addMenu", "(Lcom/tavrin/qv/peer/FigurePeer;)V"},
    {"addMenu", "(Lcom/tavrin/qv/peer/MenuPeer;)V"},
    {"addMenu", "(Lcom/tavrin/qv/peer/ContextMenuPeer;)V"},
    {"addMenu", "(Lcom/tavrin/qv/peer/AbstractSplitButtonPeer;)V"},
    {"removeMenu", "()V"},
    {"setAccelerator", "(Ljava/lang/String;)V"},
    {"setChecked", "(Z)V"},
    {"setEnable", "(Z)V"},
    {"setForegroundColor", "(Ljava/awt/Color;)V"},
    {"setLabel", "(Ljava/lang/String;)V"},
    {"setPosition", "(I)V"},
    {"setSeparator", "(Z)V"},
    {"setVisible", "(Z)V"},
    {"finishMenuAction", "()V"},
    {"initializePeerProperty", "([D[Ljava/lang/String;[III)V"},
    {"setParentFigure", "(Lcom/tavrin/qv/peer/FigurePeer;)V"},
};

}  // namespace qv::javaPeers::menuPeer
