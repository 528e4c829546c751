// The peer of a window without a display: it stores its position and shows nothing.
#include "platform/window/window_list.h"

WindowPeer::~WindowPeer() = default;

namespace {

class MemoryPeer : public WindowPeer {
public:
    explicit MemoryPeer(const zkrect& place) : place_(place) {}
    void show(bool) override {}
    void raise() override {}
    void setRect(const zkrect& place, bool) override { place_ = place; }
    void setTitle(const char*) override {}
    void setStyle(int) override {}
    void setResizable(bool) override {}
    void setCursor(int) override {}
    void present(const zkrect&) override {}
    void getRects(zkrect* inner, zkrect* outer) override { *inner = *outer = place_; }

private:
    zkrect place_;
};

}  // namespace

std::unique_ptr<WindowPeer> makeMemoryPeer(const zkrect& place) { return std::make_unique<MemoryPeer>(place); }
