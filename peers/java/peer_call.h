// Calls of a peer's methods, so that a property hook is one line:
//
//   java::Method setEnable(peerClass, "setEnable", "(I)V");
//   void enableChanged(int value) override { callPeer(*this, setEnable, {value}); }
//
// A method of a class or an interface can be called on the peers of all subclasses. Without a peer nothing happens, and
// the result is 0 or null. Arguments are converted by the method's signature (see platform/java/calls.h), and what they
// own is released after the call.
#pragma once

#include <span>

#include "peers/java/java_view_container.h"

class NStrings;
class dqFont;
struct Color_tag;

namespace qv::javaPeers {

// Asks for the peer only now, since making the arguments may have run user code that took it away.
inline java::Value callPeer(const JavaViewContainer& view, java::Method& method, java::Arguments arguments = {}) {
    return method(view.getPeer(), arguments);
}

// Methods with several arguments for one value
void sendPosition(JavaViewContainer&, java::Method&, std::span<const double, 4>);  // (DDDD)V
void sendFont(JavaViewContainer&, java::Method&, const dqFont&, double points);    // (String, size, angle, weight)
void sendCData(JavaViewContainer&, java::Method&, const dqArray_tag* cdata);       // (pixels, width, height)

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
