// The window layer's side of a Java frame. For the sources of this folder; the other side is FigurePeer.java.
#pragma once

#include "platform/java/event_channel.h"
#include "platform/window/modality.h"
#include "platform/window/window_state.h"

namespace java {

inline constexpr char figurePeerClass[] = "com/tavrin/qv/peer/FigurePeer";

class FramePeer : public ScreenPeer {
public:
    FramePeer(WinRec*, xzjObject* frame);
    ~FramePeer() override;
    static FramePeer* of(WinRec*);          // null for null and for a native window
    static FramePeer* withNumber(int64_t);  // null once the frame is gone
    static bool exists();                   // any frame

    void show(bool) override;
    void raise() override;
    void raiseClicked() override;
    void setRect(const zkrect&, bool outer) override;
    void setTitle(const char*) override;
    void setStyle(int) override;
    void setHeldOff(bool) override;
    void setResizable(bool) override;
    void setCursor(int pointer) override;
    void setBackground(uint32_t) override;
    void present(const zkrect& damage) override;
    void getRects(zkrect* inner, zkrect* outer) override;
    bool isMapped() override;

    WinRec* window() const { return window_; }
    bool isHeldOff() const { return heldOff_; }
    xzjObject* frame() const { return frame_.get(); }
    void copyPixels(zkrect part);  // into the frame's picture; all of them if the buffer has a new size
    void takeReport(const Message&);

    bool hasNewReport = false;

private:
    WinRec* window_;
    Ref frame_, pixels_;
    zkrect pixelBounds_{};
    zkrect unpainted_{};  // what has changed in the frame's picture since Swing was last told to repaint it
    int64_t number_;
    int lastRequest_ = 0;  // reports that were made before Java saw it are out of date
    bool mapped_ = false, heldOff_ = false;
};

void layPeersOver(WinRec*, const zkrect&, uint32_t* pixels);  // over captured pixels, row by row

}  // namespace java
