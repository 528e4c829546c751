// Calls of a peer's methods, so that a property hook is one line:
//
//   void enableChanged(int value) override { callPeer(*this, setEnable, {value}); }
//   void titleChanged() override { callPeer(*this, "setTitle", {stringsOf(title)}); }
//
// Without a peer, or if the method does not resolve, nothing happens and the result is 0 or null. Arguments are
// converted by the method's signature (see platform/java/calls.h), and what they own is released after the call.
#pragma once

#include <span>

#include "peers/java/java_view_container.h"

class NStrings;
class dqFont;
struct Color_tag;

namespace qv::javaPeers {

// A row of the view's method table, or a name in its signature map.
class PeerMethod {
public:
    PeerMethod(int row) : row_(row) {}
    PeerMethod(const char* name) : name_(name) {}
    xzjMethod* of(JavaViewContainer& view, bool constructor) const {
        return name_ ? view.getMethodByName(name_, constructor) : view.getMethodByIndex(row_, constructor);
    }

private:
    int row_ = -1;
    const char* name_ = nullptr;
};

java::Value callPeer(JavaViewContainer&, PeerMethod, java::Arguments = {});
// For createPeer. Both return a new reference, or null.
xzjObject* constructPeer(JavaViewContainer&, PeerMethod constructor, java::Arguments = {});
xzjObject* constructPeer(const char* className, const char* signature = "()V", java::Arguments = {});

// Methods with several arguments for one value
void sendPosition(JavaViewContainer&, PeerMethod, std::span<const double, 4>);  // (DDDD)V
void sendFont(JavaViewContainer&, PeerMethod, const dqFont&, double points);    // (String, size, angle, weight)
void sendCData(JavaViewContainer&, PeerMethod, const dqArray_tag* cdata);       // (pixels, width, height)

// Arguments. A `const char*` becomes a String by itself; see javaFormOf in java_conversions.h for other types.
java::Ref awtColor(const Color_tag*);  // java.awt.Color; null for null
const char* familyOf(const dqFont&);   // the installed family that plots use too: Java knows no aliases like Helvetica
java::Ref doublesOf(std::span<const double>);
enum class TextUse { plain, menu, tooltip };  // the contexts in which texts are translated
java::Ref translated(const char*, TextUse);   // an empty String for null
java::Ref stringsOf(const NStrings&, TextUse = TextUse::plain);

// Sets a flag for a scope, such as one that keeps a hook from sending a value back to the peer that it came from.
class RaisedFlag {
public:
    explicit RaisedFlag(bool& flag) : flag_(flag) { flag_ = true; }
    RaisedFlag(const RaisedFlag&) = delete;
    ~RaisedFlag() { flag_ = false; }

private:
    bool& flag_;
};

// CData as peers take it: 0xAARRGGBB row by row; null and no size without a picture.
struct PeerImage {
    explicit PeerImage(const dqArray_tag* cdata);
    java::Ref pixels;
    int width = 0, height = 0;
};

}  // namespace qv::javaPeers
