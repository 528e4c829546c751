// The display manager of a uitable in a Java frame. The peer reads Data by itself, and is only told its size and which
// cell has changed. See table_events.cpp for what comes back.
#pragma once

#include "peers/java/component_peers.h"
#include "ui/tables/uitable.h"

class UITableJavaDisplayManager final : public UITableDisplayManager, public virtual DefaultJavaViewContainer {
public:
    using UITableDisplayManager::UITableDisplayManager;

    void render(DisplayManager* parent) override;
    void unrender(DisplayManager* parent) override;
    bool isRendered() const override { return getPeer(); }
    void performAction(void*) override {}  // each event has a handler of its own

    void fontChanged() override { updateFont(); }
    void foregroundColorChanged() override;
    void backgroundColorChanged() override;
    void rowStripingChanged(int) override;
    void positionChanged() override { updatePosition(); }
    void columnNameChanged() override;
    void columnEditableChanged() override;
    void columnFormatChanged() override;
    void columnWidthChanged() override;
    void rearrangeableColumnsChanged(int) override;
    void rowNameChanged() override;
    void enableChanged(int) override;
    void extentQueried() override;
    void visibleChanged(int on) override;
    void tooltipStringChanged() override;
    void dataChanged() override;

    int getSelectionType() override;
    void updateCellAt(int row, int column) override;
    void updateFont() override;
    void updatePosition() override;
    void requestFocus() override;
    void stackPeers(GObject_tag* figure) override { qv::javaPeers::stackPeersOf(figure); }
    void getPrintImage(int nlhs, dqArray_tag** plhs) override;
    void keyEvent(void* javaEvent) override;
    void recreatePeer() override;

    bool canCreatePeer(DisplayManager*) override;
    bool shouldAttachPeer(DisplayManager*) override;
    xzjObject* createPeer(DisplayManager*) override;
    void attachPeer(DisplayManager*) override;
    void detachPeer(DisplayManager*) override;
    void updatePeer(bool initial) override;
    JavaEventMap getEventMap() override;

private:
    static void onKey(JavaViewContainer&, xzjObject* javaEvent);
    static void onCellEdit(JavaViewContainer&, xzjObject* javaEvent);
    static void onSelectionChanged(JavaViewContainer&, xzjObject* javaEvent);

    qv::ui::Table* shownTable() const;  // null without a peer or an object
    void initializePeer();
    java::Ref measure();

    bool listenersInstalled = false;
    bool attached = false;  // the peer has been added to its parent's
    qv::javaPeers::SentFont sentFont;
    qv::javaPeers::SentPart sentPart;
    ArrayPtr storedEdit;         // by the key that ended it; its callback runs when the edit itself arrives
    bool peerForExtent = false;  // Extent was read: from then on a hidden table has a peer too
};
