// Follows the protocol itself: XtGetSelectionValue and Motif use freed memory if the widget that asked is destroyed, or
// something is selected in two others, before the answer comes.
#include "platform/window/x11/selection_request.h"

#include <X11/Xutil.h>

#include <limits>
#include <memory>
#include <utility>

namespace {

constexpr const char* forms[] = {"UTF8_STRING", "COMPOUND_TEXT", "STRING"};  // of a text, the best first

Atom propertyForAnswer(Display* display) {
    constexpr unsigned mostRequests = 100;  // at a time; then the names start again, as the server keeps them for good
    static unsigned count = 0;
    return XInternAtom(display, ("ZEVRA_SELECTION_" + std::to_string(count++ % mostRequests)).c_str(), False);
}

// Deletes itself when the text has come, when the other program has refused every form, or when it does not answer.
class Request {
public:
    Request(Widget asker, Atom selection, std::function<void(const char*)> receive)
        : asker_(asker), selection_(selection), receive_(std::move(receive)) {
        XtAddEventHandler(asker_, PropertyChangeMask, True, onEvent, this);
        ask();
    }
    Request(const Request&) = delete;

private:
    ~Request() { XtRemoveEventHandler(asker_, PropertyChangeMask, True, onEvent, this); }

    Atom atom(const char* name) const { return XInternAtom(display_, name, False); }

    void ask() {
        XConvertSelection(display_, selection_, atom(forms[form_]), property_, XtWindow(asker_), time_);
        awaitAnswer();
    }
    void awaitAnswer() {
        const XtAppContext context = XtWidgetToApplicationContext(asker_);
        const auto giveUp = [](XtPointer request, XtIntervalId*) { delete static_cast<Request*>(request); };
        timer_ = XtAppAddTimeOut(context, XtAppGetSelectionTimeout(context), giveUp, this);
    }

    bool isAnsweredBy(const XEvent& event) const {
        const XSelectionEvent& reply = event.xselection;
        const XPropertyEvent& change = event.xproperty;
        if (event.type == SelectionNotify)
            return reply.selection == selection_ && reply.time == time_ &&
                   (!reply.property || reply.property == property_);
        return event.type == PropertyNotify && isInParts_ && change.atom == property_ &&
               change.state == PropertyNewValue;
    }

    // Returns whether more is to come. A long text comes in parts, and the last one is empty.
    bool takeAnswer() {
        XTextProperty part{};
        unsigned long rest = 0;
        constexpr long everything = std::numeric_limits<int>::max() / 4;  // in units of four bytes
        XGetWindowProperty(display_, XtWindow(asker_), property_, 0, everything, True, AnyPropertyType, &part.encoding,
                           &part.format, &part.nitems, &rest, &part.value);
        const std::unique_ptr<unsigned char, int (*)(void*)> value(part.value, XFree);
        if (part.encoding == atom("INCR")) return isInParts_ = true;
        if (part.format == 8 && part.nitems > 0) {
            encoding_ = part.encoding;
            text_.append(reinterpret_cast<char*>(part.value), part.nitems);
        }
        return isInParts_ && part.nitems > 0;
    }

    void deliver() {
        XTextProperty answer{reinterpret_cast<unsigned char*>(text_.data()), encoding_, 8, text_.size()};
        char** texts = nullptr;
        int count = 0;
        if (Xutf8TextPropertyToTextList(display_, &answer, &texts, &count) >= Success && count > 0) receive_(texts[0]);
        XFreeStringList(texts);
    }

    static void onEvent(Widget, XtPointer data, XEvent* event, Boolean* goOn) {
        auto* request = static_cast<Request*>(data);
        if (!request->isAnsweredBy(*event)) return;
        *goOn = False;  // other requests have handlers, too, and may end while this one's text is received
        XtRemoveTimeOut(request->timer_);
        const bool isRefused = event->type == SelectionNotify && !event->xselection.property;
        if (isRefused && ++request->form_ < std::size(forms)) return request->ask();
        if (!isRefused && request->takeAnswer()) return request->awaitAnswer();
        request->deliver();
        delete request;
    }

    const Widget asker_;
    Display* const display_ = XtDisplay(asker_);
    const Atom selection_, property_ = propertyForAnswer(display_);
    const Time time_ = XtLastTimestampProcessed(display_);
    const std::function<void(const char*)> receive_;
    size_t form_ = 0;
    XtIntervalId timer_ = 0;
    bool isInParts_ = false;
    Atom encoding_ = None;
    std::string text_;
};

}  // namespace

void requestSelection(zjrDisplayInformation* display, Atom selection, std::function<void(const char*)> receive) {
    new Request(display->appShell(), selection, std::move(receive));
}
