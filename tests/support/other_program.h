// Another program, where the user has selected and copied a text. It answers only when the test lets it.
#pragma once

#include <string_view>

#include <X11/Xatom.h>
#include <X11/Xlib.h>

// Plays a second X client with its own connection, which owns two selections through a window of
// one pixel that is not mapped. Requests wait in its queue until answer() is called, so the test
// decides when the asker is served. A short text goes out in one property. A longer one is
// announced with INCR, and each deletion of the property by the asker then brings the next part,
// taken off the front of text_.
class OtherProgram {
public:
    // It gives the text away in a single form, and in parts if one is not enough.
    explicit OtherProgram(std::string_view text, const char* form = "UTF8_STRING", size_t sizeOfPart = 100)
        : text_(text), form_(atom(form)), sizeOfPart_(sizeOfPart) {
        for (const Atom selection : {XA_PRIMARY, atom("CLIPBOARD")})
            XSetSelectionOwner(link_, selection, window_, CurrentTime);
        // The toolkit talks to the server over another connection, so the ownership must have
        // arrived there before the test goes on.
        XSync(link_, False);
    }
    OtherProgram(const OtherProgram&) = delete;
    ~OtherProgram() { XCloseDisplay(link_); }

    bool offersSelection() { return XGetSelectionOwner(link_, XA_PRIMARY) == window_; }

    // Handles all that has come since.
    void answer() {
        // XPending does not block, so the loop ends when nothing more has come.
        for (XEvent event; XPending(link_);) {
            XNextEvent(link_, &event);
            if (event.type == SelectionRequest)
                answer(event.xselectionrequest);
            else if (event.type == PropertyNotify && event.xproperty.state == PropertyDelete)
                writeNextPart();
        }
        XSync(link_, False);
    }

private:
    void answer(const XSelectionRequestEvent& request) {
        asked_ = request;
        // With parts of 100, a text of 100 goes whole, while one of 250 goes as 100, 100, 50 and
        // an empty part that marks the end.
        const bool hasText = asked_.target == form_, isLong = text_.size() > sizeOfPart_;
        if (hasText && isLong) {
            // Deletions are reported only to a client that has asked for them, so this must come
            // before the asker hears of the property.
            XSelectInput(link_, asked_.requestor, PropertyChangeMask);
            write(atom("INCR"), "");
        } else if (hasText) {
            write(form_, text_);
        }
        XEvent reply = {};
        reply.xselection.type = SelectionNotify;
        reply.xselection.requestor = asked_.requestor;
        reply.xselection.selection = asked_.selection;
        reply.xselection.target = asked_.target;
        // None tells the asker that the text cannot be had in the form it wants.
        reply.xselection.property = hasText ? asked_.property : None;
        reply.xselection.time = asked_.time;
        XSendEvent(link_, asked_.requestor, False, NoEventMask, &reply);
    }
    void writeNextPart() {
        if (text_.empty()) XSelectInput(link_, asked_.requestor, NoEventMask);  // this is the last
        write(form_, text_.substr(0, sizeOfPart_));
        text_.remove_prefix(std::min(text_.size(), sizeOfPart_));
    }
    void write(Atom type, std::string_view part) {
        XChangeProperty(link_, asked_.requestor, asked_.property, type, 8, PropModeReplace,
                        reinterpret_cast<const unsigned char*>(part.data()), int(part.size()));
    }
    Atom atom(const char* name) { return XInternAtom(link_, name, False); }

    // Must stay the first member: window_ and form_ are made through it, and members are
    // initialised in the order of their declaration.
    Display* const link_ = XOpenDisplay(nullptr);
    const Window window_ = XCreateSimpleWindow(link_, DefaultRootWindow(link_), 0, 0, 1, 1, 0, 0, 0);
    std::string_view text_;
    const Atom form_;
    const size_t sizeOfPart_;
    XSelectionRequestEvent asked_ = {};
};
