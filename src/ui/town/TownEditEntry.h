// A card of the town editor: a building that can be dragged into the town.
#pragma once

#include "ui/army/TokenView.h"

namespace qorv {

class PointerData;

class TownEditEntry : public TokenView {
  QORV_TYPE(TownEditEntry, TokenView)
 public:
  // Said by the icon by which it is dragged.
  void OnItemBeginDrag(PointerData& a_data);
  void OnItemDrag(PointerData& a_data);
  void OnItemEndDrag(PointerData& a_data);
};

}  // namespace qorv
