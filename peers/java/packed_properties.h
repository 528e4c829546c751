// The arguments of "initializePeerProperty", with which a new peer receives all its properties in one call:
//
//   PackedProperties().add(enable).add(separator).add(visible).addText(tooltip).send(*this, initialize, cdata);
//
// The other end is PackedProperties.java, which takes the names of the numbers in the same order.
#pragma once

#include <vector>

#include "peers/java/peer_call.h"
#include "platform/core/string_list.h"

namespace qv::javaPeers {

class PackedProperties {
public:
    explicit PackedProperties(TextUse use = TextUse::plain) : use_(use) {}

    // Each adds one property to the doubles: the count of its values, then the values.
    PackedProperties& add(std::span<const double>);
    PackedProperties& add(double value) { return add({&value, 1}); }
    PackedProperties& addColor(const Color_tag*);  // no values for null
    // Size, angle and weight as three properties, and the family as the next text.
    PackedProperties& addFont(const dqFont&, double points);

    PackedProperties& addText(const char*);  // "" for null
    PackedProperties& addTexts(const NStrings&);

    java::Ref doubles() const { return doublesOf(numbers_); }
    java::Ref strings() const { return stringsOf(texts_, use_); }
    // Calls a method that takes (doubles, strings, pixels, width, height).
    void send(JavaViewContainer&, java::Method&, const dqArray_tag* cdata = nullptr) const;

private:
    TextUse use_;
    std::vector<double> numbers_;
    NStrings texts_;
};

}  // namespace qv::javaPeers
