#include "ui/town/ItemDragIcon.h"

#include "foundation/types/Describe.h"
#include "ui/town/TownEditEntry.h"

namespace qorv {

QORV_DESCRIBE(ItemDragIcon) {
  QORV_FIELDS(m_itemCard);
}

void ItemDragIcon::OnDragBegin(PointerData& a_data) {
  if (m_itemCard) m_itemCard->OnItemBeginDrag(a_data);
}
void ItemDragIcon::OnDrag(PointerData& a_data) {
  if (m_itemCard) m_itemCard->OnItemDrag(a_data);
}
void ItemDragIcon::OnDragEnd(PointerData& a_data) {
  if (m_itemCard) m_itemCard->OnItemEndDrag(a_data);
}

}  // namespace qorv
