// The order of menus among their siblings. They are shown in the reverse order of the child list.
#pragma once

#include <vector>

#include "object_model/object_ref.h"

int uimenuGetDerivedPosition(GObject_tag* menu);  // what Position reads; -1 without a parent
int uimenuGetPosition(GObject_tag* menu);         // as stored
void uimenuSetPositionRaw(GObject_tag* menu, int position);

// Moves a menu to its stored Position, and resets that to derivedPosition if the menu reaches it. Unless keepPeers is
// true, the peers of the menus that move are recreated.
void positionMenuAmongSiblings(GObject_tag* menu, bool keepPeers);

namespace qv::ui {
bool isPlaced(GObject_tag* menu);  // has reached its stored Position; a menu that has not gets no peer
std::vector<ObjectRef> menusInDisplayOrder(GObject_tag* parent);
}  // namespace qv::ui
