// The base of all peers, shown with a view of its own.
#include "peers/java/java_view_container.h"

#include "peers/java/peer_call.h"
#include "peers/java/posted_peer_input.h"
#include "tests/peers/java/controls/peer_calls.h"

namespace {

using namespace qv::javaPeers;

constexpr char peerClass[] = "com/tavrin/qv/peer/TextObjectEdit";
java::Constructor create(peerClass, "()V");
java::Method addControl(peerClass, "addControl", "(Lcom/tavrin/qv/peer/UIComponentParent;I)V");
java::Method setVisible(peerClass, "setControlVisible", "(Z)V");
java::Method getString(peerClass, "getControlString", "()[Ljava/lang/String;");

// The smallest container that can show a peer: it adds the peer to the given parent and counts the
// actions that come back. The counter belongs to the caller and has to outlive the view.
struct View : DefaultJavaViewContainer {
    View(xzjObject* parent, int& actions) : parent(parent), actions(actions) {}
    xzjObject* createPeer(DisplayManager*) override { return create().release(); }
    void attachPeer(DisplayManager*) override { callPeer(*this, addControl, {parent, 0}); }
    void detachPeer(DisplayManager*) override {}
    void updatePeer(bool) override { callPeer(*this, setVisible, {true}); }
    void onPeerAction(xzjObject*) override { ++actions; }
    JavaEventMap getEventMap() override { return {{"UicontrolAction", invokePeerActionHandler}, {"Unknown", nullptr}}; }

    xzjObject* parent;
    int& actions;
};

using ViewContainer = InFrame;

TEST_F(ViewContainer, CallsOnlyMethodsThatExistOnAPeer) {
    int actions = 0;
    View view(nullptr, actions);
    // Without a peer the call gives a null object instead of failing. After createPeerView the
    // same call returns the string array, which shows that the null came from the missing peer and
    // not from the method.
    EXPECT_FALSE(callPeer(view, getString).object);
    view.createPeerView(nullptr);
    EXPECT_TRUE(callPeer(view, getString).object);
    static java::Method unknown(peerClass, "noSuchMethod", "()[Ljava/lang/String;");
    static java::Method ofUnknownClass("com/tavrin/qv/peer/NoSuchPeer", "getControlString", "()[Ljava/lang/String;");
    // The lookup fails in two ways, by a name that the class lacks and by a class that does not
    // exist, and both have to end in a null result although the view has a peer by now.
    for (java::Method* method : {&unknown, &ofUnknownClass}) EXPECT_FALSE(callPeer(view, *method).object);
}

TEST_F(ViewContainer, TakesItsPeerDownWhenItIsDeleted) {
    static java::Method hasChildren("com/tavrin/qv/peer/FigurePeer", "hasChildren", "()Z");
    xzjObject* figure = QKV_getFigurePeer(windowOf("f"));
    int actions = 0;
    auto view = std::make_unique<View>(figure, actions);
    view->createPeerView(nullptr);
    // This first action shows that a posted event reaches the view at the next drawnow. Without
    // it, the unchanged count at the end would prove nothing.
    postToPeer(view->getPeer(), {});
    it.run("drawnow");
    EXPECT_EQ(actions, 1);
    EXPECT_TRUE(hasChildren(figure).toBool());

    // The action is posted while the view lives but is due only at the drawnow after its deletion.
    // The count must stay at 1, so an event that is still queued may not call into the deleted
    // view, and the figure must have lost its child.
    postToPeer(view->getPeer(), {});
    view.reset();
    it.run("drawnow");
    EXPECT_EQ(actions, 1);
    EXPECT_FALSE(hasChildren(figure).toBool());
}

}  // namespace
