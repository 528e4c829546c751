// How a family of peers receives the input of qvPostInput:
//
//   bool workMenu(GObject_tag* object, const PostedInput&);  // false: not a menu, or one without a widget
//   const qv::PostedInputSlot slot(workMenu);
#pragma once

#include "include/posted_input.h"

struct GObject_tag;

namespace qv {

class PostedInputSlot {
public:
    using Receiver = bool(GObject_tag*, const PostedInput&);
    explicit PostedInputSlot(Receiver*);  // receivers are asked in turn until one returns true
};

}  // namespace qv
