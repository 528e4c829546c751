// The on-screen side of a window. It receives only finished pixels, never drawing calls.
#pragma once

#include <cstdint>

#include "platform/window/window_types.h"

class UI_EventRecord;
class WmToolbar;

class WindowPeer {
public:
    virtual ~WindowPeer();
    virtual void show(bool) = 0;
    virtual void raise() = 0;
    virtual void raiseClicked() { raise(); }  // without the keyboard, if the peer can do that
    virtual void setRect(const zkrect&, bool outer) = 0;
    virtual void setTitle(const char*) = 0;
    virtual void setStyle(int) = 0;
    virtual void setResizable(bool) = 0;
    virtual void setCursor(int pointer) = 0;
    virtual void present(const zkrect& damage) = 0;
    virtual void getRects(zkrect* inner, zkrect* outer) = 0;
    virtual void setBackground(uint32_t) {}               // 0x00RRGGBB, seen where nothing was presented yet
    virtual bool isMapped() { return true; }              // a shown window may take a while until it is on the screen
    virtual void setColorTable(Colortable_tag*) {}        // borrowed
    virtual WmToolbar* makeToolbar() { return nullptr; }  // null: this peer shows none
    virtual void dropLayout() {}                          // what is in the window will go piece by piece, and it last
    virtual void finishLayout() {}                        // of bars that have changed
    virtual void offerKeyToMenus(const UI_EventRecord&) {}
};
