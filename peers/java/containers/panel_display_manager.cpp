// The display manager of a uipanel with a Swing panel, which paints the border and the title. The children are placed
// against the panel's whole rectangle.
#include "peers/java/containers/container_display_managers.h"
#include "peers/java/peer_call.h"
#include "ui/containers/uipanel.h"
#include "ui/display_managers/display_manager_factory.h"

using namespace qv::javaPeers;

namespace {

class UIPanelJavaDisplayManager final : public UIContainerJavaDisplayManager {
public:
    using UIContainerJavaDisplayManager::UIContainerJavaDisplayManager;

    void foregroundColorChanged(QBInterface*, void*, void* color) override { sendColor("setForegroundColor", color); }
    void highlightColorChanged(QBInterface*, void*, void* color) override { sendColor("setHighlightColor", color); }
    void shadowColorChanged(QBInterface*, void*, void* color) override { sendColor("setShadowColor", color); }
    void titlePositionChanged(QBInterface*, void*, void* code) override { sendCode("setTitlePosition", code); }
    void borderTypeChanged(QBInterface*, void*, void* code) override { sendCode("setBorderType", code); }
    void borderWidthChanged(QBInterface*, void*, void* pixels) override { sendCode("setBorderWidth", pixels); }

    // The stored title is split into lines; the value that was set is not.
    void titleChanged(QBInterface*, void*, void*) override {
        if (!getPeer() || !getObject()) return;
        callPeer(*this, "setTitle", {stringsOf(qv::panelOf(getObject()).title)});
    }

    void fontChanged(QBInterface*, void*, void*) override {
        if (!getPeer() || !getObject()) return;
        qv::referPanelFontToHeight(getObject());
        const dqFont& font = *uipanelGetFont(getObject());
        sendFont(*this, "setFont", font, font.getPointSizeForJava());
    }

    std::unique_ptr<ContainerDisplayManagerImpl> createLayoutImpl() override {
        return std::make_unique<UIPanelDisplayManagerImpl>();
    }

    xzjObject* createPeer(DisplayManager*) override { return constructPeer("com/tavrin/qv/peer/ui/UIPanelPeer"); }

    void initializePeer() override {
        UIContainerJavaDisplayManager::initializePeer();
        sendPointer("HighlightColor", &DisplayManager::highlightColorChanged);
        sendPointer("ShadowColor", &DisplayManager::shadowColorChanged);
        sendPointer("ForegroundColor", &DisplayManager::foregroundColorChanged);
        sendInt("BorderType", &DisplayManager::borderTypeChanged);
        sendInt("BorderWidth", &DisplayManager::borderWidthChanged);
        fontChanged(nullptr, nullptr, nullptr);
        sendInt("TitlePosition", &DisplayManager::titlePositionChanged);
        sendPointer("Title", &DisplayManager::titleChanged);
    }

    JavaMethodSignatureMap getMethodSignatureMap() override {
        static const JavaMethodSignatureMap& methods = containerMethodsWith({
            {"setForegroundColor", "(Ljava/awt/Color;)V"},
            {"setHighlightColor", "(Ljava/awt/Color;)V"},
            {"setShadowColor", "(Ljava/awt/Color;)V"},
            {"setTitle", "([Ljava/lang/String;)V"},
            {"setTitlePosition", "(I)V"},
            {"setFont", "(Ljava/lang/String;DII)V"},
            {"setBorderType", "(I)V"},
            {"setBorderWidth", "(I)V"},
        });
        return methods;
    }

private:
    void sendColor(const char* method, const void* color) {
        if (getPeer()) callPeer(*this, method, {awtColor(static_cast<const Color_tag*>(color))});
    }
    void sendCode(const char* method, const void* value) { callPeer(*this, method, {qv::hookInt(value)}); }
};

const qv::DisplayManagerEntry entry(qv::Toolkit::java, &UIPANEL_object, qv::newManager<UIPanelJavaDisplayManager>);

}  // namespace
