// The display manager of a uipanel with a Swing panel, which paints the border and the title. The children are placed
// against the panel's whole rectangle.
#include "peers/java/containers/container_display_managers.h"
#include "peers/java/peer_call.h"
#include "ui/containers/uipanel.h"
#include "ui/display_managers/display_manager_factory.h"

using namespace qv::javaPeers;

namespace {

constexpr char peerClass[] = "com/tavrin/qv/peer/ui/UIPanelPeer";
java::Constructor create(peerClass, "()V");
java::Method setForegroundColor(peerClass, "setForegroundColor", "(Ljava/awt/Color;)V");
java::Method setHighlightColor(peerClass, "setHighlightColor", "(Ljava/awt/Color;)V");
java::Method setShadowColor(peerClass, "setShadowColor", "(Ljava/awt/Color;)V");
java::Method setTitle(peerClass, "setTitle", "([Ljava/lang/String;)V");
java::Method setTitlePosition(peerClass, "setTitlePosition", "(I)V");
java::Method setFont(peerClass, "setFont", "(Ljava/lang/String;DII)V");
java::Method setBorderType(peerClass, "setBorderType", "(I)V");
java::Method setBorderWidth(peerClass, "setBorderWidth", "(I)V");

class UIPanelJavaDisplayManager final : public UIContainerJavaDisplayManager {
public:
    using UIContainerJavaDisplayManager::UIContainerJavaDisplayManager;

    void foregroundColorChanged() override { sendColor(setForegroundColor, &qv::Panel::foregroundColor); }
    void highlightColorChanged() override { sendColor(setHighlightColor, &qv::Panel::highlightColor); }
    void shadowColorChanged() override { sendColor(setShadowColor, &qv::Panel::shadowColor); }
    void titlePositionChanged(int code) override { callPeer(*this, setTitlePosition, {code}); }
    void borderTypeChanged(int code) override { callPeer(*this, setBorderType, {code}); }
    void borderWidthChanged(int pixels) override { callPeer(*this, setBorderWidth, {pixels}); }

    void titleChanged() override {
        if (!getPeer() || !getObject()) return;
        callPeer(*this, setTitle, {stringsOf(qv::panelOf(getObject()).title)});
    }

    void fontChanged() override {
        if (!getPeer() || !getObject()) return;
        qv::referPanelFontToHeight(getObject());
        const dqFont& font = *uipanelGetFont(getObject());
        sendFont(*this, setFont, font, font.getPointSizeForJava());
    }

    std::unique_ptr<ContainerDisplayManagerImpl> createLayoutImpl() override {
        return std::make_unique<UIPanelDisplayManagerImpl>();
    }

    xzjObject* createPeer(DisplayManager*) override { return create().release(); }

    void initializePeer() override {
        UIContainerJavaDisplayManager::initializePeer();
        highlightColorChanged();
        shadowColorChanged();
        foregroundColorChanged();
        sendInt("BorderType", &DisplayManager::borderTypeChanged);
        sendInt("BorderWidth", &DisplayManager::borderWidthChanged);
        fontChanged();
        sendInt("TitlePosition", &DisplayManager::titlePositionChanged);
        titleChanged();
    }

private:
    void sendColor(java::Method& method, ColorPtr qv::Panel::*color) {
        if (getPeer() && getObject()) callPeer(*this, method, {awtColor((qv::panelOf(getObject()).*color).get())});
    }
};

const qv::DisplayManagerEntry entry(qv::Toolkit::java, &UIPANEL_object, qv::newManager<UIPanelJavaDisplayManager>);

}  // namespace
