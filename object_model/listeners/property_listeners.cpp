// Reactions to property changes: how tables of them are attached to a class, and those that many classes share.
#include "object_model/listeners/property_listeners.h"

#include <deque>

#include "bridges/dictionary_bridge.h"
#include "bridges/dictionary_values.h"
#include "include/internal/figure_services.h"
#include "object_model/graphics_object.h"
#include "object_model/listeners/fixed_color.h"
#include "object_model/redraw.h"

namespace qv {
namespace {

// One reaction to one property of one class. It serves every object of the class.
class ReactionListener : public QBListener {
public:
    // The form is settled once from the property's storage kind, and later decodes the new value
    // of each event.
    ReactionListener(Reaction* reaction, PropertyRecord* record)
        : reaction_(reaction), record_(record), form_(propStorageKind(record)) {}

    bool eventFired(QBEvent* e) override {
        const auto& event = static_cast<const QBPropertySetEvent&>(*e);
        auto* object = static_cast<GObject_tag*>(event.getSource()->getObject());
        if (!object) return false;
        // Nothing is read yet: the value is fetched when the reaction first asks for it. It is
        // declared outside the call so that it is released only after the reaction has returned.
        const ReadValue current(event.getSource(), record_);
        reaction_({object, current, form_.read(event.getNewValue()), event.isFromSet(), record_});
        return true;
    }

private:
    // Reads the property's stored value on demand, keeps it for further calls, and releases it at
    // the end. Reactions that never look at the current value cost no read.
    class ReadValue final : public CurrentValue {
    public:
        ReadValue(QBInterface* source, PropertyRecord* record) : record_(record), source_(source) {}
        ~ReadValue() {
            // Only a value that was really read is released. The object passed along is null if
            // the reaction has deleted it, so a release function must cope with that.
            if (isRead_ && record_->release) record_->release(value_, record_, object());
        }
        ReadValue(const ReadValue&) = delete;
        PropertyValue get() const override {
            // After the first read the object is left null on purpose, so that the kept value is
            // returned and rawGet is not called twice. Without an object or a rawGet, the result
            // is a default PropertyValue, and nothing is released.
            GObject_tag* object = isRead_ ? nullptr : this->object();
            if (object && record_->rawGet) {
                value_ = record_->rawGet(object, record_);
                isRead_ = true;
            }
            return value_;
        }

    private:
        GObject_tag* object() const { return static_cast<GObject_tag*>(source_->getObject()); }

        PropertyRecord* record_;
        QBInterface* source_;  // held by the event; its object is null after the reaction has deleted it
        mutable PropertyValue value_;
        mutable bool isRead_ = false;
    };

    Reaction* reaction_;
    PropertyRecord* record_;
    const ValueForm form_;
};

void attach(QBClass* dictionaryClass, QBPropInfo* property, QBEventInfo* event, Reaction* reaction) {
    // The class keeps the addresses of these listeners. A deque leaves its elements in place when
    // it grows at the end, whereas a vector would move them.
    static auto& listeners = *new std::deque<ReactionListener>;  // never freed, like the classes
    // A binding may have a reaction for just one of the two events; the other is null and adds no
    // listener.
    if (reaction)
        dictionaryClass->addListener(property, event, &listeners.emplace_back(reaction, qbdPropInfoRecord(property)));
}

QBPropInfo* propertyOf(QBClass* dictionaryClass, const char* name, const char* badPropertyId) {
    try {
        QBPropInfo* property = dictionaryClass->getProperty(name);
        // A property without a record counts as unknown, because ReactionListener reads the record
        // as soon as it is constructed.
        if (!property || !qbdPropInfoRecord(property))
            throw new InvalidPropertyException(name, dictionaryClass->getName());
        return property;
    } catch (Exception* e) {
        // No value is returned after this call, so it must not come back.
        raiseAsHostError(e, badPropertyId ? badPropertyId : "ZEVRA:qv:g_object:BadProperty");
    }
}

}  // namespace

void attachListeners(QBClass* dictionaryClass, std::span<const ListenerBinding> bindings, const char* badPropertyId) {
    // Bindings are attached one by one. If the third names a bad property, the error is raised
    // with the first two already attached.
    for (const ListenerBinding& binding : bindings) {
        QBPropInfo* property = propertyOf(dictionaryClass, binding.property, badPropertyId);
        attach(dictionaryClass, property, QBPropInfo::propertyPreSetEvent(), binding.before);
        attach(dictionaryClass, property, QBPropInfo::propertyPostSetEvent(), binding.after);
    }
}

void undraw(const PropertyChange& change) { GO_InvalObject(change.object); }
void redraw(const PropertyChange& change) { GO_RequestRedraw(change.object, REDRAW_WITH_CHILDREN); }

void eraseModeCheck(const PropertyChange& change) {
    // The field is written before the object is invalidated, so that GO_InvalObject already finds
    // the normal mode. Any other new mode leaves the field alone here.
    if (change.next.asInt() == ERASE_NORMAL) change.object->eraseMode = ERASE_NORMAL;
    GO_InvalObject(change.object);
}

namespace {

using ChangeFixedColors = void(WinRec*, Color_tag* const*, int count, Colortable_tag*);

// Fixed colours are allocated in the colour table of the object's figure.
void changeFixedColor(GObject_tag* object, Color_tag* color, bool isAllocated, ChangeFixedColors* change) {
    // isAllocated is the state that the colour must be in beforehand: false to allocate, true to
    // free. Allocating twice, or freeing what was not allocated, therefore never reaches the
    // colour table.
    if (!color || gotten(color) != isAllocated) return;
    GObject_tag* figure = get_parent_figure(object);
    if (Colortable_tag* table = figure ? figure_get_ColortablePtr(figure) : nullptr)
        change(gf_window(figure), &color, 1, table);
}

Color_tag* meshColor(const PropertyChange& change) {
    // Here the property holds a ColorSpec that wraps the colour. A missing one gives null, which
    // changeFixedColor ignores.
    const auto* spec = change.current.as<ColorSpec>();
    return spec ? spec->color : nullptr;
}

}  // namespace

// These four work on the current value, not the next. A release therefore has to be bound before
// the set, while the old colour is still stored, and an allocation after it.
void allocateColor(const PropertyChange& change) { allocateFixedColor(change.object, change.current.as<Color_tag>()); }
void releaseColor(const PropertyChange& change) { deallocateFixedColor(change.object, change.current.as<Color_tag>()); }
void allocateMeshColor(const PropertyChange& change) { allocateFixedColor(change.object, meshColor(change)); }
void releaseMeshColor(const PropertyChange& change) { deallocateFixedColor(change.object, meshColor(change)); }

// Copies the stored value, so it has to be bound after the set; before it, the old setting would
// be copied.
void lineSmoothingChanged(const PropertyChange& change) { change.object->transparent = change.current.asInt(); }

}  // namespace qv

void allocateFixedColor(GObject_tag* object, Color_tag* color) {
    qv::changeFixedColor(object, color, false, wm_AllocateFixedColors);
}
void deallocateFixedColor(GObject_tag* object, Color_tag* color) {
    qv::changeFixedColor(object, color, true, wm_DeallocateFixedColors);
}
