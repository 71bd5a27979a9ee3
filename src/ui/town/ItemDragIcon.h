// The part of a TownEditEntry card by which it can be dragged. Tutorials can disable it.
#pragma once

#include "engine/screen/PointerEvents.h"

namespace qorv {

class TownEditEntry;

class ItemDragIcon : public Component,
                     public PointerDownHandler,
                     public DragBeginHandler,
                     public DragHandler,
                     public DragEndHandler {
  QORV_TYPE(ItemDragIcon, Component)
 public:
  void OnDragBegin(PointerData& a_data) override;
  void OnDrag(PointerData& a_data) override;
  void OnDragEnd(PointerData& a_data) override;
  void OnPointerDown(PointerData& /*a_data*/) override {}

 private:
  Ref<TownEditEntry> m_itemCard;
};

}  // namespace qorv
