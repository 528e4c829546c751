// The base of all peers, shown with a view of its own.
#include "peers/java/java_view_container.h"

#include "peers/java/lookup_cache.h"
#include "peers/java/peer_call.h"
#include "peers/java/posted_peer_input.h"
#include "tests/peers/java/controls/peer_calls.h"

namespace {

using namespace qv::javaPeers;

struct View : DefaultJavaViewContainer {
    static constexpr JavaPeerMethodRow methods[] = {{"com/tavrin/qv/peer/TextObjectEdit", "()V"},
                                                    {"addControl", "(Lcom/tavrin/qv/peer/UIComponentParent;I)V"},
                                                    {"setControlVisible", "(Z)V"},
                                                    {"noSuchMethod", "()V"}};
    View(xzjObject* parent, int& actions) : parent(parent), actions(actions) {}
    xzjObject* createPeer(DisplayManager*) override { return constructPeer(*this, 0); }
    void attachPeer(DisplayManager*) override { callPeer(*this, 1, {parent, 0}); }
    void detachPeer(DisplayManager*) override {}
    void updatePeer(bool) override { callPeer(*this, 2, {true}); }
    void onPeerAction(QBInterface*, JavaViewContainer*, xzjObject*) override { ++actions; }
    JavaEventMap getEventMap() override { return {{"UicontrolAction", invokePeerActionHandler}, {"Unknown", nullptr}}; }
    const JavaPeerMethodRow* getMethodTable(int* count) override { return tableOf(methods, count); }

    xzjObject* parent;
    int& actions;
};

using ViewContainer = InFrame;

TEST_F(ViewContainer, ResolvesOnlyRowsThatExistOnAPeer) {
    int actions = 0;
    View view(nullptr, actions);
    EXPECT_FALSE(view.getMethodByIndex(1, false));
    view.createPeerView(nullptr);
    EXPECT_TRUE(view.getMethodByIndex(1, false));
    for (const int row : {-1, 3, 4}) EXPECT_FALSE(view.getMethodByIndex(row, false)) << row;
    bool found = false;
    EXPECT_FALSE(lookupJavaCache("com.tavrin.qv.peer.TextObjectEditnoSuchMethod()V", &found));
    EXPECT_TRUE(found) << "a failure is remembered";
}

TEST_F(ViewContainer, TakesItsPeerDownWhenItIsDeleted) {
    static java::Method hasChildren("com/tavrin/qv/peer/FigurePeer", "hasChildren", "()Z");
    xzjObject* figure = QKV_getFigurePeer(windowOf("f"));
    int actions = 0;
    auto view = std::make_unique<View>(figure, actions);
    view->createPeerView(nullptr);
    postToPeer(view->getPeer(), {});
    it.run("drawnow");
    EXPECT_EQ(actions, 1);
    EXPECT_TRUE(hasChildren(figure).toBool());

    postToPeer(view->getPeer(), {});
    view.reset();
    it.run("drawnow");
    EXPECT_EQ(actions, 1);
    EXPECT_FALSE(hasChildren(figure).toBool());
}

}  // namespace
